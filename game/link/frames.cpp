/*
 * Turns a body into a frame for sending and takes whole bodies out of the received stream, however
 * it was split.
 */
#include "game/link/frames.h"

#include "engine/base/error.h"

#include <cstdint>

// Far above anything the server has to say at once.
static constexpr uint32_t LARGEST_BODY = 16 << 20;

std::string frame(std::string_view body) {
    std::string bytes;
    bytes.reserve(4 + body.size());
    // A body of 300 bytes gives 0, 0, 1, 44.
    for (int shift = 24; shift >= 0; shift -= 8) bytes += static_cast<char>(body.size() >> shift);
    return bytes += body;
}

std::optional<std::string_view> FrameReader::next() {
    uint32_t length = 0;
    if (buffer.size() - at >= 4) {
        for (size_t i = 0; i < 4; i++) length = length << 8 | static_cast<unsigned char>(buffer[at + i]);
        if (length > LARGEST_BODY)
            throw Error("a frame claims " + std::to_string(static_cast<int32_t>(length)) + " bytes");
        if (buffer.size() - at - 4 >= length) {
            // The mark moves first, so the body starts at at - length: for 5 bytes with at 0, at
            // becomes 9 and the view starts at 4.
            at += 4 + length;
            return std::string_view(buffer).substr(at - length, length);
        }
    }
    // Erased once no whole frame is left, so a partial one moves to the front.
    buffer.erase(0, at);
    at = 0;
    return {};
}
