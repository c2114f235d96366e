#pragma once

#include <optional>
#include <string>
#include <string_view>

// The game server's byte stream is cut into frames: the length of the body in 4 bytes, highest first, and the
// body.
std::string frame(std::string_view body);

// Puts the stream together again.
class FrameReader {
public:
    void add(std::string_view bytes) { buffer += bytes; }
    // The next whole body, valid until bytes are added; nothing while it isn't complete. Fails with an Error
    // on a length that no frame has: nothing behind it can be read.
    std::optional<std::string_view> next();

private:
    std::string buffer;
    size_t at = 0;
};
