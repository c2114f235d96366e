#pragma once

#include "engine/base/error.h"

#include <cstdint>
#include <future>
#include <memory>
#include <string>

struct zip;

// The device takes no more, and the pack is as good as before.
class CantWrite : public Error {
    using Error::Error;
};

// A fetched update pack: a zip file of data, pictures and sounds. Whatever names the archive gives, its files
// end up inside the pack's own folder, and anything else in it is left out.
class UpdatePack {
public:
    // Opens the archive, and clears the folder of what an earlier try has left unless this goes on in it.
    // Fails with an Error when the file is damaged.
    UpdatePack(const std::string& file, std::string folder, bool goesOn = false);
    ~UpdatePack();

    // Unpacks for about that many seconds. True when everything is there, also after a power cut; fails with
    // an Error that names what is damaged, too large or can't be written.
    bool unpack(double seconds);

private:
    void unpackFile(const std::string& name, uint64_t size);

    std::string folder;
    zip* archive;
    int64_t next = 0;
    uint64_t unpacked = 0;
    std::future<void> kept;
};
