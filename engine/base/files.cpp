/*
 * Looks names up along the search folders, reads files in one piece, and writes them under a
 * second name that is then renamed into place. Locks between processes rest on flock. Whether
 * writing waits for the disk also hangs on one switch for the whole process, which is set once and
 * not taken back.
 */
#include "engine/base/files.h"

#include "engine/base/error.h"

#include <atomic>
#include <cerrno>
#include <cstdio>
#include <cstdlib>
#include <fcntl.h>
#include <filesystem>
#include <fstream>
#include <functional>
#include <sys/file.h>
#include <unistd.h>

namespace fs = std::filesystem;

std::string Files::find(std::string_view name) const {
    std::error_code ignored;
    if (name.empty()) return {};
    if (name.front() == '/') return fs::is_regular_file(name, ignored) ? std::string(name) : std::string();
    for (const std::string& folder : searchPaths) {
        // Joined without a slash, since the folder brings its own: "art/" and "res/a.png" give
        // "art/res/a.png". The folder "" leaves the name relative to the working directory.
        std::string path = folder + std::string(name);
        if (fs::is_regular_file(path, ignored)) return path;
    }
    return {};
}

std::vector<std::string> Files::findAll(std::string_view name) const {
    std::vector<std::string> found;
    std::error_code ignored;
    // For an absolute name one empty folder stands in for the search paths, so the same loop tries
    // the name unchanged, once.
    for (const std::string& folder : name.starts_with('/') ? std::vector<std::string>{""} : searchPaths)
        if (std::string path = folder + std::string(name); fs::is_regular_file(path, ignored))
            found.push_back(std::move(path));
    return found;
}

static std::optional<std::string> readPath(const std::string& path) {
    std::ifstream file;
    // Read in one piece, the file needs no buffer of its own.
    file.rdbuf()->pubsetbuf(nullptr, 0);
    // Opened at its end, so that the position gives the size for the string before going back to
    // the start.
    file.open(path, std::ios::binary | std::ios::ate);
    if (!file) return std::nullopt;
    std::string bytes(static_cast<size_t>(file.tellg()), '\0');
    file.seekg(0);
    if (!file.read(bytes.data(), static_cast<std::streamsize>(bytes.size()))) return std::nullopt;
    return bytes;
}

std::optional<std::string> Files::read(std::string_view name) const {
    std::string path = find(name);
    return path.empty() ? std::nullopt : readPath(path);
}

std::string Files::require(std::string_view name) const {
    auto bytes = read(name);
    if (!bytes) throw Error("file missing: " + std::string(name));
    return std::move(*bytes);
}

size_t Files::sizeOf(std::string_view name) const {
    std::error_code error;
    // A file that isn't found gives the path "", on which file_size reports an error, and that
    // becomes 0.
    auto size = fs::file_size(find(name), error);
    return error ? 0 : static_cast<size_t>(size);
}

std::string userFolder() {
    // A variable that is set to nothing says nothing.
    for (auto [name, below] : {std::pair("XDG_DATA_HOME", "/"), std::pair("HOME", "/.local/share/")})
        if (const char* folder = std::getenv(name); folder && *folder) return std::string(folder) + below;
    return "./.local/share/";
}

FileLock::FileLock(const std::string& path, Busy busy) {
    std::error_code ignored;
    fs::create_directories(fs::path(path).parent_path(), ignored);
    // The lock belongs to the open file; O_CLOEXEC keeps a program started from here from
    // inheriting it and holding the lock on.
    file = open(path.c_str(), O_CREAT | O_RDWR | O_CLOEXEC, 0600);
    // If the file couldn't be opened, flock fails on -1 with EBADF, which leaves both held and
    // taken false.
    held = flock(file, busy == Busy::Wait ? LOCK_EX : LOCK_EX | LOCK_NB) == 0;
    taken = !held && errno == EWOULDBLOCK;
}

FileLock::~FileLock() {
    if (file >= 0) close(file);
}

static std::atomic<bool> isInHaste = false;

void writeInHaste() {
    isInHaste = true;
}

// The folders, too: they keep the names.
static void eachIn(const std::string& folder, const std::function<void(int file)>& visit) {
    auto open = [&](const fs::path& path) {
        const int file = ::open(path.c_str(), O_RDONLY | O_CLOEXEC);
        if (file < 0) return;
        visit(file);
        close(file);
    };
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(folder)) open(entry.path());
    // The recursive walk leaves out the folder it starts from, so that one is visited by itself.
    open(folder);
}

void waitForDisk(const std::string& folder) {
    if (isInHaste) return;
#ifdef POSIX_FADV_DONTNEED
    // Once all are on their way, each takes a fraction of the time.
    eachIn(folder, [](int file) { posix_fadvise(file, 0, 0, POSIX_FADV_DONTNEED); });
#endif
    eachIn(folder, [](int file) { fsync(file); });
}

bool writeFile(const std::string& path, std::string_view bytes, Disk disk) {
    std::error_code error;
    fs::create_directories(fs::path(path).parent_path(), error);
    // It lies beside the target and so in the same folder, where a rename replaces the old file in
    // one step.
    std::string next = path + ".new";
    std::FILE* file = std::fopen(next.c_str(), "wb");
    if (!file) return false;
    // The device may keep the name before the bytes.
    const bool waits = disk == Disk::Wait && !isInHaste;
    // The order matters: fflush hands the buffered bytes to the system, and only then can fsync
    // bring them to the disk.
    const bool isKept = std::fwrite(bytes.data(), 1, bytes.size(), file) == bytes.size() &&
                        std::fflush(file) == 0 && (!waits || fsync(fileno(file)) == 0);
    // fclose comes first in the condition, so that the file is closed also when writing failed.
    // Returning before the rename leaves the old file as it was.
    if (std::fclose(file) != 0 || !isKept) return false;
    fs::rename(next, path, error);
    return !error;
}
