/*
 * Turns picture files into premultiplied RGBA bytes, either at once through readPicture or on two
 * threads that start with the first ask. A path travels from ask through the waiting list to work,
 * which decodes it and puts the result on the ready list for take. The loader's lock guards both
 * lists, while a separate one guards the kept pictures, which all loaders share. readPictureSize
 * stands apart and looks only at the headers of PNG and JPEG files.
 */
#include "engine/draw/picture_loader.h"

#include <SDL.h>
#include <SDL_image.h>

#include <chrono>
#include <fstream>
#include <map>
#include <new>

// Two are enough to keep decoding while one waits for the disk.
static constexpr size_t THREADS = 2;
// The smallest limit among the cards of phones in use.
static constexpr int LARGEST_SIDE = 4096;

// Adding 127 before the division rounds to the nearest value: 200 at alpha 128 gives 25727 / 255,
// so 100.
static void premultiply(std::vector<uint8_t>& bytes) {
    for (size_t i = 0; i < bytes.size(); i += 4) {
        unsigned alpha = bytes[i + 3];
        if (alpha == 255) continue;
        for (size_t c = i; c < i + 3; c++) bytes[c] = static_cast<uint8_t>((bytes[c] * alpha + 127) / 255);
    }
}

// Every failure ends in empty Pixels, and so does a picture with a side above LARGEST_SIDE.
static Pixels decode(const std::string& path) {
    SDL_RWops* file = SDL_RWFromFile(path.c_str(), "rb");
    if (!file) return {};
    // The 1 lets SDL_image close the file, even when loading fails.
    SDL_Surface* read = IMG_Load_RW(file, 1);
    if (!read) return {};
    // RGBA32 means the byte order R, G, B, A on every machine, so premultiply finds alpha in the
    // fourth byte.
    SDL_Surface* picture = SDL_ConvertSurfaceFormat(read, SDL_PIXELFORMAT_RGBA32, 0);
    SDL_FreeSurface(read);
    if (!picture) return {};
    Pixels pixels;
    if (picture->w <= LARGEST_SIDE && picture->h <= LARGEST_SIDE) {
        pixels.width = picture->w;
        pixels.height = picture->h;
        size_t row = static_cast<size_t>(picture->w) * 4;
        pixels.bytes.reserve(row * static_cast<size_t>(picture->h));
        for (int y = 0; y < picture->h; y++) {
            // Rows of a surface may be padded, so they are copied one by one by the pitch.
            auto* from = static_cast<const uint8_t*>(picture->pixels) + y * picture->pitch;
            pixels.bytes.insert(pixels.bytes.end(), from, from + row);
        }
        premultiply(pixels.bytes);
    }
    SDL_FreeSurface(picture);
    return pixels;
}

std::pair<int, int> readPictureSize(const std::string& path) {
    std::ifstream file(path, std::ios::binary);
    auto number = [&](int bytes) {
        // Highest byte first: 0x01 0x02 gives 258. Past the end the bytes count as 0xff, but then
        // the stream has failed and known gives 0.
        int read = 0;
        while (bytes-- > 0) read = read << 8 | (file.get() & 0xff);
        return read;
    };
    auto known = [&](int width, int height) {
        const bool fits = file && width > 0 && height > 0 && width <= LARGEST_SIDE && height <= LARGEST_SIDE;
        return fits ? std::pair(width, height) : std::pair(0, 0);
    };
    const int start = number(2);
    if (start == 0x8950) { // PNG
        // Skips the signature of 8 bytes and the length and type of the first chunk, 4 each.
        file.seekg(16);
        const int width = number(4), height = number(4);
        return known(width, height);
    }
    if (start != 0xffd8) return {};
    // JPEG: pieces with their lengths; the size stands in the one that describes the picture.
    while (file) {
        const int kind = number(2), length = number(2);
        // These three lie in the range of the frame headers but mark other things, such as Huffman
        // tables.
        if (kind >= 0xffc0 && kind <= 0xffcf && kind != 0xffc4 && kind != 0xffc8 && kind != 0xffcc) {
            // One byte of sample precision comes before the height, which JPEG puts ahead of the
            // width.
            file.get();
            const int height = number(2), width = number(2);
            return known(width, height);
        }
        if (kind < 0xffc0 || length < 2) break;
        // The length counts its own two bytes, already read: 16 means 14 more to skip.
        file.seekg(length - 2, std::ios::cur);
    }
    return {};
}

static std::mutex keeping;
static std::map<std::string, Pixels> kept;
static size_t roomToKeep = 0;

// roomToKeep is what is left, not the whole limit, so a new limit only counts while nothing is
// kept.
void keepPictures(size_t bytes) {
    std::lock_guard guard(keeping);
    if (bytes == 0) kept.clear();
    if (kept.empty()) roomToKeep = bytes;
}

Pixels readPicture(const std::string& path) {
    {
        std::lock_guard guard(keeping);
        if (auto known = kept.find(path); known != kept.end()) return known->second;
    }
    // Decoded without the lock, so two threads may read the same file; emplace keeps the first
    // result and only that one takes up room.
    Pixels pixels = decode(path);
    std::lock_guard guard(keeping);
    if (const size_t size = pixels.bytes.size();
        size > 0 && size <= roomToKeep && kept.emplace(path, pixels).second)
        roomToKeep -= size;
    return pixels;
}

PictureLoader::~PictureLoader() {
    {
        std::lock_guard guard(lock);
        ending = true;
    }
    // Paths still waiting are dropped, but a picture being decoded is finished before join
    // returns.
    asked.notify_all();
    for (std::thread& thread : threads) thread.join();
}

// The list of threads is not under the lock, so only one thread at a time may call this.
void PictureLoader::ask(const std::string& path) {
    if (threads.empty())
        for (size_t i = 0; i < THREADS; i++) threads.emplace_back([this] { work(); });
    {
        std::lock_guard guard(lock);
        waiting.push_back(path);
    }
    asked.notify_one();
}

// Pictures come in the order they were finished, which with two threads need not be the order of
// asking.
bool PictureLoader::take(LoadedPicture& loaded, double seconds) {
    std::unique_lock guard(lock);
    if (seconds > 0)
        done.wait_for(guard, std::chrono::duration<double>(seconds), [this] { return !ready.empty(); });
    if (ready.empty()) return false;
    loaded = std::move(ready.front());
    ready.erase(ready.begin());
    return true;
}

void PictureLoader::work() {
    std::unique_lock guard(lock);
    while (true) {
        asked.wait(guard, [this] { return ending || !waiting.empty(); });
        // SDL keeps the last error of every thread, and doesn't know when one that isn't its own ends.
        if (ending) return SDL_TLSCleanup();
        LoadedPicture loaded{std::move(waiting.front()), {}};
        waiting.erase(waiting.begin());
        // Decoding runs unlocked, so that ask, take and the other thread go on meanwhile.
        guard.unlock();
        try {
            loaded.pixels = readPicture(loaded.path);
        } catch (const std::bad_alloc&) {
            // The answer is due all the same: no picture.
        }
        guard.lock();
        ready.push_back(std::move(loaded));
        done.notify_one();
    }
}
