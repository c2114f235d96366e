#include "game/start/update_pack.h"

#include "engine/base/error.h"
#include "engine/base/files.h"
#include "engine/base/log.h"

#include <algorithm>
#include <chrono>
#include <filesystem>
#include <string_view>
#include <thread>
#include <zip.h>

namespace fs = std::filesystem;

// A pack that claims more than this is no update.
static constexpr uint64_t LARGEST_FILE = 64 << 20, LARGEST_PACK = 1 << 30;
// What the game reads as data. Programs and shaders come with the package only.
static constexpr std::string_view KINDS[] = {".json", ".png", ".jpg", ".mp3", ".ogg", ".wav", ".txt"};

UpdatePack::UpdatePack(const std::string& file, std::string folder, bool goesOn)
    : folder(std::move(folder)), archive(zip_open(file.c_str(), ZIP_RDONLY, nullptr)) {
    if (!archive) throw Error("damaged update pack: " + file);
    std::error_code ignored;
    if (!goesOn) fs::remove_all(this->folder, ignored);
    // It stands for the update, also for one that brings nothing.
    fs::create_directories(this->folder, ignored);
}

UpdatePack::~UpdatePack() {
    zip_discard(archive);
}

static bool isWelcome(const fs::path& name) {
    return !name.has_root_path() && std::ranges::find(name, "..") == name.end() &&
           std::ranges::find(KINDS, name.extension()) != std::end(KINDS);
}

bool UpdatePack::unpack(double seconds) {
    const auto until = std::chrono::steady_clock::now() + std::chrono::duration<double>(seconds);
    for (const int64_t count = zip_get_num_entries(archive, 0); next < count; next++) {
        if (std::chrono::steady_clock::now() > until) return false;
        zip_stat_t entry;
        if (zip_stat_index(archive, static_cast<uint64_t>(next), 0, &entry) != 0)
            throw Error("damaged update pack: " + folder);
        const std::string name = entry.name;
        if (name.ends_with('/')) continue;
        if (isWelcome(name))
            unpackFile(name, entry.size);
        else
            logInfo("left out of the update: " + name);
    }
    if (!kept.valid()) {
        // A slow disk doesn't keep the window from closing.
        std::packaged_task<void()> wait([folder = folder] { waitForDisk(folder); });
        kept = wait.get_future();
        std::thread(std::move(wait)).detach();
    }
    return kept.wait_until(until) == std::future_status::ready;
}

void UpdatePack::unpackFile(const std::string& name, uint64_t size) {
    unpacked += size;
    if (size > LARGEST_FILE || unpacked > LARGEST_PACK) throw Error("too large for an update: " + name);
    std::unique_ptr<zip_file_t, int (*)(zip_file_t*)> file(
        zip_fopen_index(archive, static_cast<uint64_t>(next), 0), zip_fclose);
    std::string bytes(size, '\0');
    char beyond;
    // The checksum is looked at only where the file ends.
    if (!file || zip_fread(file.get(), bytes.data(), size) != static_cast<int64_t>(size) ||
        zip_fread(file.get(), &beyond, 1) != 0)
        throw Error("damaged in the update pack: " + name);
    // This makes plain files only: a link in the archive is none here.
    if (!writeFile(folder + name, bytes, Disk::Later)) throw CantWrite("can't write " + folder + name);
}
