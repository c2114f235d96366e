#pragma once

#include "engine/base/value.h"
#include "engine/scene/stage.h"

#include <deque>
#include <functional>
#include <memory>
#include <string>
#include <vector>

class FileLock;
class Layout;
class UpdatePack;

// The start screen, which brings the game up to date before the login. It asks the login centre for packs of
// newer files, fetches one after the other, and has them used at once; then the game starts. What a pack
// brings lies in a folder of its own, and counts from the moment in which "version-paths" lists it.
class Versions : public Scene {
public:
    Versions();
    ~Versions() override;

    // Looks for updates, except on Windows and for developers, and starts the game in the end.
    void run();
    // A pack was fetched and isn't all there yet, which takes real time.
    bool isUnpacking() const { return archive != nullptr; }

private:
    struct Pack {
        int version;
        std::string name;
        double size;
        // Whether an earlier one belongs to the same version, and where its archive goes.
        bool goesOn = false;
        std::string archive{};
    };
    void checkUpdate();
    void offer(const Value& answer);
    void fetch();
    void open();
    void unpack();
    void install();
    void complete();
    // `isFull`: there is no room for what would be as good as any.
    void fail(const std::string& why, bool isFull = false);
    void leaveOutInstalled();
    void ask(const std::string& text, std::function<void()> confirmed);
    void showProgress(double percentOfPack);

    Layout* progress;
    std::string directory;
    // Those that are still to be fetched, the oldest version first, and how many have been.
    std::deque<Pack> packs;
    size_t finished = 0;
    std::unique_ptr<UpdatePack> archive;
    // One window updates at a time.
    std::unique_ptr<FileLock> turn;
};

// The updates that lie over this package, oldest first.
std::vector<int> installedVersions();
