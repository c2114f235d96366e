/*
 * Unpacks and packs whole zlib streams in memory, turning failures of zlib into Errors.
 */
#include "engine/net/deflate.h"

#include "engine/base/error.h"

#include <algorithm>
#include <zlib.h>

std::string inflated(std::string_view packed, size_t largest) {
    z_stream stream{};
    if (inflateInit(&stream) != Z_OK) throw Error("no memory to unpack");
    // Frees zlib's state on the throws below too.
    struct End {
        z_stream& stream;
        ~End() { inflateEnd(&stream); }
    } end{stream};
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(packed.data()));
    stream.avail_in = static_cast<uInt>(packed.size());

    std::string bytes;
    int result = Z_OK;
    while (result == Z_OK) {
        size_t before = bytes.size();
        if (before >= largest) throw Error("unpacks to more than " + std::to_string(largest) + " bytes");
        // Room at least doubles, up to `largest`: 100 packed bytes start with 1024, then 2048.
        bytes.resize(std::min(largest, std::max({before * 2, packed.size() * 4, size_t{1024}})));
        stream.next_out = reinterpret_cast<Bytef*>(bytes.data() + before);
        stream.avail_out = static_cast<uInt>(bytes.size() - before);
        result = inflate(&stream, Z_NO_FLUSH);
        // Drops the unfilled end, so that the next round goes on right behind the last byte
        // written.
        bytes.resize(bytes.size() - stream.avail_out);
    }
    // Input cut short leaves inflate without progress; its error code ends the loop and arrives
    // here.
    if (result != Z_STREAM_END) throw Error("is no whole zlib stream");
    return bytes;
}

std::string deflated(std::string_view bytes) {
    // Room for the worst case; compress then sets `size` to the length used.
    uLongf size = compressBound(static_cast<uLong>(bytes.size()));
    std::string packed(size, '\0');
    if (compress(reinterpret_cast<Bytef*>(packed.data()), &size, reinterpret_cast<const Bytef*>(bytes.data()),
                 static_cast<uLong>(bytes.size())) != Z_OK)
        throw Error("no memory to pack");
    packed.resize(size);
    return packed;
}
