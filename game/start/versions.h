#pragma once

#include "engine/base/value.h"
#include "engine/scene/stage.h"

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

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

private:
    struct Pack {
        std::string name;
        double size;
    };
    void checkUpdate();
    void offer(const Value& answer);
    void fetch();
    void open();
    void unpack();
    void install();
    void complete();
    void fail(const std::string& why);
    void ask(const std::string& text, std::function<void()> confirmed);
    void showProgress(double percentOfPack);
    // Where the next pack goes; the archive lies beside it for a while.
    std::string folder() const;

    Layout* progress;
    std::string directory;
    // By version: those that are still to be fetched, and how many have been.
    std::map<int, Pack> versions;
    size_t finished = 0;
    std::unique_ptr<UpdatePack> archive;
};

// The updates that lie over this package, oldest first.
std::vector<int> installedVersions();