#pragma once

#include "engine/draw/texture.h"

#include <condition_variable>
#include <mutex>
#include <string>
#include <thread>
#include <utility>
#include <vector>

// The pixels of a picture file, ready for a texture: premultiplied, the top row first.
struct Pixels {
    int width = 0, height = 0;
    std::vector<uint8_t> bytes;
};

// Reads a picture file; its content says which format it has. Empty when there is no picture in it. Works on
// any thread.
Pixels readPicture(const std::string& path);
// The size of a picture file, from its first bytes; 0 when they don't tell.
std::pair<int, int> readPictureSize(const std::string& path);
// Keeps what is read for the next time, up to so many bytes: for programs that start the game again and
// again. With 0 everything is read anew.
void keepPictures(size_t bytes);

struct LoadedPicture {
    std::string path;
    Pixels pixels;
};

// Reads picture files on threads of its own. What is asked for comes back exactly once.
class PictureLoader {
public:
    PictureLoader() = default;
    ~PictureLoader();

    void ask(const std::string& path);
    // Hands over one picture, and waits that long until one is ready. False when there is none.
    bool take(LoadedPicture& loaded, double seconds = 0);

private:
    void work();
    std::mutex lock;
    std::condition_variable asked, done;
    std::vector<std::string> waiting;
    std::vector<LoadedPicture> ready;
    std::vector<std::thread> threads;
    bool ending = false;
};
