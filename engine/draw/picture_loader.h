#pragma once

#include "engine/draw/texture.h"

#include <condition_variable>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

// The pixels of a picture file, ready for a texture: premultiplied, the top row first.
struct Pixels {
    int width = 0, height = 0;
    std::vector<uint8_t> bytes;
};

// Reads a picture file; its content says which format it has. Empty when there is no picture in it. Works on
// any thread.
Pixels readPicture(const std::string& path);
// Keeps what is read for the next time, up to so many bytes: for programs that start the game again and again.
// With 0 everything is read anew.
void keepPictures(size_t bytes);

// Reads picture files on threads of its own. What is asked for comes back exactly once.
class PictureLoader {
public:
    PictureLoader() = default;
    ~PictureLoader();

    void ask(const std::string& path);
    struct Loaded {
        std::string path;
        Pixels pixels;
    };
    // Hands over one picture that is ready. False when there is none.
    bool take(Loaded& loaded);

private:
    void work();
    std::mutex lock;
    std::condition_variable asked;
    std::vector<std::string> waiting;
    std::vector<Loaded> ready;
    std::vector<std::thread> threads;
    bool ending = false;
};
