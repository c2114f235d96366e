/*
 * Draws parts of figures to fit, writes pictures and texts, and packs many pictures into one
 * sheet. saveSheet tells pictures apart by their pixels, trims them, tries out widths with pack,
 * then copies the trimmed parts to their places and lists these in JSON. Its keys point into the
 * surfaces' own memory, so the frames must live and stay unchanged until the sheet is drawn. What
 * goes to disk passes through replace.
 */
#include "sheet.h"

#include <algorithm>
#include <climits>
#include <cmath>
#include <fstream>
#include <functional>
#include <map>
#include <nlohmann/json.hpp>
#include <sstream>
#include <string_view>

#include "packing.h"

namespace {

constexpr int GAP = 2, LARGEST = 4096;

// What of a picture goes onto the sheet, all but its empty rims, and where it lies there.
struct Part {
    int left, top, width, height;
    int x = 0, y = 0;
};

// A picture's pixels; pictures that are the same share one place.
using Pixels = std::pair<int, std::string_view>;
Pixels pixelsOf(const Surface& surface) {
    // Cairo may hold drawing back, so it is flushed before the bytes are read directly. The stride
    // is part of the key because the same bytes at another width are another picture.
    cairo_surface_flush(surface.get());
    const int stride = cairo_image_surface_get_stride(surface.get()),
              height = cairo_image_surface_get_height(surface.get());
    const auto* data = reinterpret_cast<const char*>(cairo_image_surface_get_data(surface.get()));
    return {stride, {data, static_cast<size_t>(stride) * static_cast<size_t>(height)}};
}

// One empty pixel stays around what is drawn, for pictures that are shown larger or turned.
Part inkedPart(const Pixels& pixels) {
    const auto& [stride, data] = pixels;
    const int width = stride / 4, height = static_cast<int>(data.size()) / stride;
    // The bounds start inside out, so a picture without ink keeps left > right and gets one empty
    // pixel. With ink in columns 5 to 9 of 20, left becomes 4 and the width min(11, 20) - 4 = 7:
    // columns 4 to 10.
    int left = width, top = height, right = 0, bottom = 0;
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            // The colours are premultiplied, so the fourth part tells it all.
            if (data[static_cast<size_t>(y * stride + x * 4 + 3)] == 0) continue;
            left = std::min(left, x);
            right = std::max(right, x);
            top = std::min(top, y);
            bottom = y;
        }
    if (left > right) return {0, 0, 1, 1};
    left = std::max(left - 1, 0);
    top = std::max(top - 1, 0);
    return {left, top, std::min(right + 2, width) - left, std::min(bottom + 2, height) - top};
}

// Places them one after the other, each as far up as there is room; returns the height used.
int pack(const std::vector<Part*>& parts, int width) {
    // Down to where the sheet is full, from each place on to the next.
    std::map<int, int> full = {{GAP, GAP}};
    int height = 0;
    for (Part* part : parts) {
        const int wide = part->width + GAP;
        std::pair best{INT_MAX, 0};
        for (auto from = full.begin(); from != full.end() && from->first + wide <= width; ++from) {
            int y = 0;
            for (auto next = from; next != full.end() && next->first < from->first + wide; ++next)
                y = std::max(y, next->second);
            // Pairs compare the row first: the highest place wins, and of equal ones the leftmost.
            best = std::min(best, {y, from->first});
        }
        const auto [y, x] = best;
        part->x = x;
        part->y = y;
        // The level at the part's right end has to be read before the erasing, which can remove
        // the entry it comes from.
        const int beyond = std::prev(full.upper_bound(x + wide))->second, below = y + part->height + GAP;
        full.erase(full.lower_bound(x), full.lower_bound(x + wide));
        full[x] = below;
        full.try_emplace(x + wide, beyond);
        height = std::max(height, below);
    }
    return height;
}

std::vector<int> sliceOf(const Piece& piece) {
    std::vector<int> slice;
    std::istringstream in(piece.settings.at("slice"));
    for (std::string side; std::getline(in, side, ',');) slice.push_back(std::atoi(side.c_str()));
    // One number counts for all four sides. In a picture 40 wide and high, 19 leaves two pixels to
    // stretch and 20 is refused.
    if (slice.size() == 1) slice.assign(4, slice[0]);
    if (slice.size() != 4 || slice[0] + slice[2] >= piece.width || slice[1] + slice[3] >= piece.height)
        throw ArtError(piece.place, "slice=LEFT,TOP,RIGHT,BOTTOM leaves no middle to stretch");
    return slice;
}

// Lets a file appear whole or not at all: it is written beside its place and takes it at the end.
template <typename Write>
void replace(const std::filesystem::path& file, Write write) {
    std::filesystem::create_directories(file.parent_path());
    std::filesystem::path unfinished = file;
    unfinished += ".part";
    // If writing throws, the rename is never reached and an older file stays as it was.
    write(unfinished);
    std::filesystem::rename(unfinished, file);
}

} // namespace

FittedPart drawFitted(std::string name, double size, const std::function<void(Brush&)>& draw) {
    const Extent box = extentOf(draw);
    Piece frame;
    frame.name = std::move(name);
    frame.width = static_cast<int>(std::ceil((box.right - box.left) * size)) + 2;
    frame.height = static_cast<int>(std::ceil((box.bottom - box.top) * size)) + 2;
    // One pixel is left free on each side. A box from -3.2 to 4.1 at size 2 gives a width of 15 +
    // 2 = 17 and left = -7.4. The shift is set before the scaling, so it counts in pixels and not
    // in units.
    const double left = box.left * size - 1, top = box.top * size - 1;
    Brush brush(frame.width, frame.height);
    cairo_translate(brush.cr, -left, -top);
    cairo_scale(brush.cr, size, size);
    draw(brush);
    return {{frame, halved(brush.surface())}, left + frame.width / 2.0, top + frame.height / 2.0};
}

void savePicture(const Surface& surface, const std::filesystem::path& file) {
    replace(file, [&](const std::filesystem::path& unfinished) { writePng(surface, unfinished); });
}

void saveText(const std::string& text, const std::filesystem::path& file) {
    replace(file, [&](const std::filesystem::path& unfinished) {
        std::ofstream out(unfinished, std::ios::binary);
        out << text;
        // Throwing here, before the rename, keeps a half-written text from taking the file's
        // place.
        if (!out.flush()) throw std::runtime_error("can't write " + file.string());
    });
}

void saveSheet(const std::vector<Drawn>& frames, const std::filesystem::path& name) {
    std::map<Pixels, Part> parts;
    for (const Drawn& frame : frames) {
        const Pixels pixels = pixelsOf(frame.surface);
        if (!parts.contains(pixels)) parts.emplace(pixels, inkedPart(pixels));
    }
    // A map doesn't move its values, so these pointers hold while the parts are sorted and placed.
    std::vector<Part*> highestFirst;
    int widest = 0;
    for (auto& [pixels, part] : parts) {
        highestFirst.push_back(&part);
        widest = std::max(widest, part.width);
    }
    std::ranges::stable_sort(highestFirst, std::greater(), &Part::height);
    int width = 0, height = 0;
    // The width with the smallest area wins, the narrower one if two are equal. It starts where
    // the widest part just fits between two gaps.
    for (int tried = widest + 2 * GAP; tried <= LARGEST; tried += 32) {
        const int needed = pack(highestFirst, tried);
        if (needed > LARGEST || (width > 0 && tried * needed >= width * height)) continue;
        width = tried;
        height = needed;
    }
    if (width == 0)
        throw std::runtime_error("the sheet " + name.string() + " is too large for one picture; split it");
    // Every trial overwrote the places, so the parts are packed once more at the chosen width.
    pack(highestFirst, width);
    Surface sheet = newSurface(width, height);
    cairo_t* cr = cairo_create(sheet.get());
    nlohmann::ordered_json json;
    json["frames"] = nlohmann::ordered_json::object();
    for (const auto& [piece, surface] : frames) {
        const Part& part = parts.at(pixelsOf(surface));
        cairo_set_source_surface(cr, surface.get(), part.x - part.left, part.y - part.top);
        // SOURCE replaces what is there instead of blending. Pictures that share a place are
        // painted there repeatedly, and their translucent edges would otherwise grow denser.
        cairo_set_operator(cr, CAIRO_OPERATOR_SOURCE);
        cairo_rectangle(cr, part.x, part.y, part.width, part.height);
        cairo_fill(cr);
        auto& entry = json["frames"][piece.name];
        entry["rect"] = {part.x, part.y, part.width, part.height};
        const int right = cairo_image_surface_get_width(surface.get()) - part.left - part.width,
                  bottom = cairo_image_surface_get_height(surface.get()) - part.top - part.height;
        // The rims let a reader restore the full size: 20 columns with 7 kept from column 4 on
        // have 4 cut on the left and 9 on the right.
        if (part.left + part.top + right + bottom > 0) entry["cut"] = {part.left, part.top, right, bottom};
        if (piece.settings.contains("slice")) entry["slice"] = sliceOf(piece);
    }
    cairo_destroy(cr);
    savePicture(sheet, name.string() + ".png");
    saveText(json.dump(1) + "\n", name.string() + ".json");
}
