#pragma once

#include "engine/draw/texture.h"

#include <functional>
#include <map>
#include <string_view>

class Files;

// Every picture in memory. A file is loaded once, now or in the background, and dropped by a purge when
// nothing shows it. Sheets are loaded by name and count who loaded them; their frames are found by "#name".
class Pictures {
public:
    explicit Pictures(const Files& files);
    ~Pictures();

    // The picture for a name: "#alert/strip.png" stands on a loaded sheet, unless no sheet knows it or there
    // is a file res/alert/strip.png that is no older; then it is that file, as is anything else. A missing
    // one gives a plain tile and is logged once. "", or a folder without a name behind it ("res/icon/"), says
    // that there is none: nothing shows.
    Frame get(std::string_view name);
    // The same, but an empty Frame (no texture) when there is none; nothing is logged.
    Frame find(std::string_view name);

    // Loads a file in the background and answers exactly once, on the game thread, also for a missing file
    // (nothing) and for one that is there already.
    void load(const std::string& file, std::function<void(TexturePtr)> answer);
    // Hands over what was loaded meanwhile; called once a frame.
    void poll();
    // Whether an answer is still due.
    bool isLoading() const;
    // What `get` and `find` give has its size at once, while its pixels are still being read. Waits for them,
    // so many seconds at most; true when they are all there.
    bool finish(double seconds = 3600);

    // Loads the sheet res/X.png with res/X.json ("ui/alert0"), or counts one more user of it. One that nobody
    // holds is dropped by a purge as soon as nothing shows its frames.
    void loadSheet(std::string_view name, bool held = true);
    // One user less; the last one takes the frames away.
    void unloadSheet(std::string_view name);
    bool hasSheet(std::string_view name) const;

    // Keeps a picture through every purge until it is let go.
    void hold(const std::string& file);
    void letGo(const std::string& file);
    // Drops the textures that nothing shows and no sheet holds.
    void purge();
    // Finds every name anew from now on, also the frames of the sheets that are loaded: newer files have
    // come.
    void forget();
    // How much memory all textures together take.
    double megabytes() const;

private:
    struct Loader;
    struct Sheet;
    void read(const std::string& name, Sheet& sheet);
    std::string pathOf(const std::string& name);
    // The single file that takes the place of a picture on the sheet, or "".
    std::string fileFor(std::string_view name, const Sheet& sheet);
    Loader& loading();
    void fill(const struct LoadedPicture& read);
    TexturePtr textureAt(const std::string& path);

    const Files& files;
    // By the path of the file; one that holds no picture is remembered as nothing.
    std::map<std::string, TexturePtr, std::less<>> textures;
    std::map<std::string, TexturePtr, std::less<>> held;
    std::map<std::string, std::unique_ptr<Sheet>, std::less<>> sheets;
    // Where names were found, until the next purge.
    std::map<std::string, std::string, std::less<>> paths;
    TexturePtr tile;
    std::unique_ptr<Loader> loader;
};
