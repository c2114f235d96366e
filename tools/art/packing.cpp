#include "packing.h"

#include <cstdio>
#include <memory>
#include <stdexcept>
#include <vector>

#include <png.h>

namespace {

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

void writePng(const Surface& surface, const std::filesystem::path& file) {
    cairo_surface_flush(surface.get());
    const int width = cairo_image_surface_get_width(surface.get()),
              height = cairo_image_surface_get_height(surface.get()),
              stride = cairo_image_surface_get_stride(surface.get());
    const uint8_t* const data = cairo_image_surface_get_data(surface.get());
    const std::unique_ptr<FILE, int (*)(FILE*)> out(std::fopen(file.c_str(), "wb"), std::fclose);
    if (!out) throw std::runtime_error("can't write " + file.string());
    Png png;
    png_init_io(png.writer, out.get());
    // Packing is half of all the work of drawing. Two steps less than usual take half the time for it, and
    // make files larger by a twentieth.
    png_set_compression_level(png.writer, 4);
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
}
