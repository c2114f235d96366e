#include "sheet.h"

#include <algorithm>
#include <fstream>
#include <nlohmann/json.hpp>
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

} // namespace

void savePicture(const Surface& surface, const std::filesystem::path& file) {
    replace(file, [&](const std::filesystem::path& unfinished) {
        const cairo_status_t status = cairo_surface_write_to_png(surface.get(), unfinished.c_str());
        if (status != CAIRO_STATUS_SUCCESS)
            throw std::runtime_error("can't write " + file.string() + ": " + cairo_status_to_string(status));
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
