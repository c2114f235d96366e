#include "sheet.h"

#include <algorithm>
#include <cstdio>
#include <fstream>
#include <memory>
#include <nlohmann/json.hpp>
#include <png.h>
#include <sstream>

namespace {

constexpr int GAP = 2, LARGEST = 4096;

// Places pictures in rows, highest first; returns the height used.
int pack(const std::vector<Drawn>& frames, int width, std::vector<std::pair<int, int>>& places) {
    int x = GAP, y = GAP, row = 0;
    places.clear();
    for (const Drawn& frame : frames) {
        if (x + frame.piece.width + GAP > width) {
            x = GAP;
            y += row + GAP;
            row = 0;
        }
        places.emplace_back(x, y);
        x += frame.piece.width + GAP;
        row = std::max(row, frame.piece.height);
    }
    return y + row + GAP;
}

std::vector<int> sliceOf(const Piece& piece) {
    std::vector<int> slice;
    std::istringstream in(piece.settings.at("slice"));
    for (std::string side; std::getline(in, side, ',');) slice.push_back(std::atoi(side.c_str()));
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
    write(unfinished);
    std::filesystem::rename(unfinished, file);
}

// A picture on its way into a file. What fails in between ends the writing with an exception.
struct Png {
    png_structp writer = png_create_write_struct(
        PNG_LIBPNG_VER_STRING, nullptr,
        [](png_structp, png_const_charp fault) {
            throw std::runtime_error(std::string("can't write a picture: ") + fault);
        },
        nullptr);
    png_infop info = png_create_info_struct(writer);
    Png() = default;
    ~Png() { png_destroy_write_struct(&writer, &info); }
    Png(const Png&) = delete;
    Png& operator=(const Png&) = delete;
};

bool isOpaque(const uint8_t* data, int width, int height, int stride) {
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
            if (data[static_cast<size_t>(y) * stride + x * 4 + 3] != 255) return false;
    return true;
}

// From cairo's pixels, whose colours are dimmed by their opacity, to red, green, blue and opacity.
void straighten(const uint8_t* from, uint8_t* to, int width, bool opaque) {
    for (int x = 0; x < width; ++x, from += 4) {
        const int alpha = from[3];
        for (int part : {2, 1, 0})
            *to++ = static_cast<uint8_t>(alpha ? (from[part] * 255 + alpha / 2) / alpha : 0);
        if (!opaque) *to++ = static_cast<uint8_t>(alpha);
    }
}

} // namespace

void savePicture(const Surface& surface, const std::filesystem::path& file) {
    cairo_surface_flush(surface.get());
    const int width = cairo_image_surface_get_width(surface.get()),
              height = cairo_image_surface_get_height(surface.get()),
              stride = cairo_image_surface_get_stride(surface.get());
    const uint8_t* const data = cairo_image_surface_get_data(surface.get());
    replace(file, [&](const std::filesystem::path& unfinished) {
        const std::unique_ptr<FILE, int (*)(FILE*)> out(std::fopen(unfinished.c_str(), "wb"), std::fclose);
        if (!out) throw std::runtime_error("can't write " + file.string());
        Png png;
        png_init_io(png.writer, out.get());
        // Packing takes half of all the time; one step less makes files larger by two in a hundred, and saves
        // a third of it.
        png_set_compression_level(png.writer, 5);
        const bool opaque = isOpaque(data, width, height, stride);
        png_set_IHDR(png.writer, png.info, width, height, 8,
                     opaque ? PNG_COLOR_TYPE_RGB : PNG_COLOR_TYPE_RGB_ALPHA, PNG_INTERLACE_NONE,
                     PNG_COMPRESSION_TYPE_DEFAULT, PNG_FILTER_TYPE_DEFAULT);
        png_write_info(png.writer, png.info);
        std::vector<uint8_t> row(static_cast<size_t>(width) * 4);
        for (int y = 0; y < height; ++y) {
            straighten(data + static_cast<size_t>(y) * stride, row.data(), width, opaque);
            png_write_row(png.writer, row.data());
        }
        png_write_end(png.writer, png.info);
        if (std::fflush(out.get()) != 0) throw std::runtime_error("can't write " + file.string());
    });
}

void saveText(const std::string& text, const std::filesystem::path& file) {
    replace(file, [&](const std::filesystem::path& unfinished) {
        std::ofstream out(unfinished, std::ios::binary);
        out << text;
        if (!out.flush()) throw std::runtime_error("can't write " + file.string());
    });
}

void saveSheet(std::vector<Drawn> frames, const std::filesystem::path& name) {
    std::stable_sort(frames.begin(), frames.end(),
                     [](const Drawn& a, const Drawn& b) { return a.piece.height > b.piece.height; });
    int widest = 0;
    for (const Drawn& frame : frames) widest = std::max(widest, frame.piece.width);
    std::vector<std::pair<int, int>> places;
    int width = 0, height = 0;
    for (int tried = widest + 2 * GAP; tried <= LARGEST; tried += 32) {
        const int needed = pack(frames, tried, places);
        if (width > 0 && std::max(tried, needed) >= std::max(width, height)) continue;
        width = tried;
        height = needed;
    }
    if (height > LARGEST || width == 0)
        throw std::runtime_error("the sheet " + name.string() + " is too large for one picture; split it");
    pack(frames, width, places);
    Surface sheet = newSurface(width, height);
    cairo_t* cr = cairo_create(sheet.get());
    nlohmann::ordered_json json;
    json["frames"] = nlohmann::ordered_json::object();
    for (size_t i = 0; i < frames.size(); ++i) {
        const auto [x, y] = places[i];
        const Piece& piece = frames[i].piece;
        cairo_set_source_surface(cr, frames[i].surface.get(), x, y);
        cairo_paint(cr);
        json["frames"][piece.name]["rect"] = {x, y, piece.width, piece.height};
        if (piece.settings.contains("slice")) json["frames"][piece.name]["slice"] = sliceOf(piece);
    }
    cairo_destroy(cr);
    savePicture(sheet, name.string() + ".png");
    saveText(json.dump(1) + "\n", name.string() + ".json");
}
