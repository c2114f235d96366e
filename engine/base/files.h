#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Finds and reads files through an ordered list of folders: a file is looked up in each in turn, the first
// hit wins.
class Files {
public:
    // Each path ends in "/".
    void setSearchPaths(std::vector<std::string> paths) { searchPaths = std::move(paths); }
    const std::vector<std::string>& getSearchPaths() const { return searchPaths; }

    // Where the client may write; ends in "/".
    void setWritablePath(std::string path) { writable = std::move(path); }
    const std::string& getWritablePath() const { return writable; }

    // Every path that holds a file of that name, the first hit first.
    std::vector<std::string> findAll(std::string_view name) const;
    // The full path of a file, or "" when no search path holds it.
    std::string find(std::string_view name) const;
    bool exists(std::string_view name) const { return !find(name).empty(); }
    // The bytes of a file, or nothing when it isn't there.
    std::optional<std::string> read(std::string_view name) const;
    // The bytes of a file that must be there: fails with an Error that names it.
    std::string require(std::string_view name) const;
    // The size in bytes, 0 when it isn't there.
    size_t sizeOf(std::string_view name) const;

private:
    std::vector<std::string> searchPaths{""};
    std::string writable;
};

// Where this user's programs keep what they own; ends in "/".
std::string userFolder();

// As long as it stands, no other window of the game gets past a lock of the same name. For what several of
// them write.
class FileLock {
public:
    // Waits for its turn, or comes back without the lock.
    enum class Busy { Wait, GiveUp };
    explicit FileLock(const std::string& path, Busy busy = Busy::Wait);
    ~FileLock();
    FileLock(const FileLock&) = delete;
    bool isHeld() const { return held; }
    // Another window has it. Without either of the two there can be no lock here.
    bool isTaken() const { return taken; }

private:
    int file;
    bool held, taken;
};

// Writes a whole file so that a crash or a power cut leaves the old one or the new one, never half of it.
// False when it can't. Whoever writes many waits for the disk once, behind the last of them.
enum class Disk { Wait, Later };
bool writeFile(const std::string& path, std::string_view bytes, Disk disk = Disk::Wait);
// Returns when all that lies in a folder is on the disk, whatever else the machine is writing.
void waitForDisk(const std::string& folder);
// From now on no power cut is expected, and writing doesn't wait for the disk: for programs that throw away
// what they have written.
void writeInHaste();
