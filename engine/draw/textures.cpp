/*
 * Finds, loads and keeps pictures by the path of their file. A name with '#' is looked for on the
 * loaded sheets first; others go through pathOf to a file, for which textureAt gives one shared
 * texture, usually with its size known before its pixels are read. poll and finish hand over what
 * the loaders have read. The number of shared pointers decides what a purge drops, so whoever
 * keeps a Frame keeps its texture too.
 */
#include "engine/draw/textures.h"

#include "engine/base/error.h"
#include "engine/base/files.h"
#include "engine/base/json.h"
#include "engine/base/log.h"
#include "engine/draw/picture_loader.h"
#include "engine/draw/sheet_picture.h"

#include <algorithm>
#include <chrono>
#include <optional>
#include <unordered_map>
#include <vector>

// Textures are handed to the card for this long a frame, so that the game goes on smoothly meanwhile.
static constexpr std::chrono::milliseconds UPLOAD_TIME{8};
static constexpr int TILE_SIDE = 64;

struct Pictures::Sheet {
    struct Hash {
        using is_transparent = void;
        // Together with is_transparent this lets `frames` be searched by a string_view without
        // building a string.
        size_t operator()(std::string_view text) const { return std::hash<std::string_view>()(text); }
    };
    struct Picture {
        // Without its texture, whose number of users tells whether the sheet is shown.
        Frame frame;
        // The file that takes its place, or "". Looked for when somebody first wants to see it.
        std::optional<std::string> file;
    };
    // Loads that hold the sheet, less the unloads; 0 for one that was loaded without being held.
    int users = 0;
    std::string path;
    TexturePtr texture;
    std::unordered_map<std::string, Picture, Hash, std::equal_to<>> frames;
    // Takes them from that file. Fails with an Error where it is damaged.
    void readFrames(const std::string& file);
};

struct Pictures::Loader {
    using Answer = std::function<void(TexturePtr)>;
    // Reads what is shown already, by its path.
    PictureLoader atOnce;
    // Weak, so that a picture still being read doesn't count as in use when a purge looks at its
    // users.
    std::map<std::string, std::weak_ptr<Texture>> shown;
    // Reads what will be needed.
    PictureLoader reader;
    // Everyone who asked for a path while it is being read; one read answers them all.
    std::map<std::string, std::vector<Answer>> waiting;
    // Answers to what was there already, or isn't at all.
    std::vector<std::pair<Answer, TexturePtr>> due;
};

Pictures::Pictures(const Files& files) : files(files) {}
// Stands here because Sheet and Loader must be complete types where their unique_ptrs are
// destroyed.
Pictures::~Pictures() = default;

static TexturePtr upload(const Pixels& pixels) {
    if (pixels.bytes.empty()) return nullptr;
    return std::make_shared<Texture>(pixels.width, pixels.height, pixels.bytes.data());
}

// Every file with that picture, the newest first. Its ending may be left out.
static std::vector<std::string> findPictures(const Files& files, const std::string& name) {
    // A dot counts as an ending only behind the last slash: "res/a.b/icon" has none, so icon.png
    // and then icon.jpg are tried after the plain name.
    const size_t folder = name.rfind('/'), dot = name.rfind('.');
    const bool hasEnding = dot != std::string::npos && (folder == std::string::npos || dot > folder);
    std::vector<std::string> all = files.findAll(name);
    for (const char* ending : {".png", ".jpg"})
        if (all.empty() && !hasEnding) all = files.findAll(name + ending);
    return all;
}

std::string Pictures::pathOf(const std::string& name) {
    auto known = paths.find(name);
    if (known != paths.end()) return known->second;
    const std::vector<std::string> all = findPictures(files, name);
    // A miss isn't remembered, so a file that comes later is found without a purge.
    if (all.empty()) return {};
    // What an update has damaged is taken as it was before.
    const auto isReadable = [](const std::string& path) { return readPictureSize(path).first > 0; };
    // A single file is taken unchecked. Where several are there but none is readable, the newest
    // is taken, and textureAt finds out that it holds nothing.
    const auto best = all.size() > 1 ? std::ranges::find_if(all, isReadable) : all.begin();
    return paths.emplace(name, best == all.end() ? all.front() : *best).first->second;
}

TexturePtr Pictures::textureAt(const std::string& path) {
    if (path.empty()) return nullptr;
    auto known = textures.find(path);
    if (known != textures.end()) return known->second;
    TexturePtr texture;
    // Its size is enough to go on with.
    if (const auto [width, height] = readPictureSize(path); width > 0) {
        texture = std::make_shared<Texture>(width, height);
        loading().shown.insert_or_assign(path, texture);
        loading().atOnce.ask(path);
    } else {
        texture = upload(readPicture(path));
    }
    // Nothing is stored too, so that a damaged file isn't read again at every request until a
    // purge drops the entry.
    textures.emplace(path, texture);
    return texture;
}

// Another size stretches the borders with the picture.
static Frame inPlaceOf(const Frame& frame, TexturePtr texture) {
    const Size size = texture->getSize();
    // A frame 100 wide with a left border of 10, replaced by a file 200 wide, gets x = 2 and a
    // left border of 20.
    const float x = size.width / frame.rect.width, y = size.height / frame.rect.height;
    const Frame::Borders& b = frame.borders;
    return {std::move(texture),
            {0, 0, size.width, size.height},
            {b.left * x, b.top * y, b.right * x, b.bottom * y}};
}

// Goes through the folders from the newest to the one the sheet came from. That one is still
// looked into before the loop ends, so a single file beside the sheet wins over the sheet.
std::string Pictures::fileFor(std::string_view name, const Sheet& sheet) {
    for (const std::string& folder : files.getSearchPaths()) {
        const std::string file = folder + "res/" + std::string(name);
        if (Files().exists(file)) {
            if (textureAt(file)) return file;
            logError(file + " holds no picture; an older one takes its place");
        }
        // What comes now is older than the sheet.
        if (sheet.path.starts_with(folder + "res/")) break;
    }
    return {};
}

Frame Pictures::find(std::string_view name) {
    std::string path(name);
    if (name.starts_with('#')) {
        name.remove_prefix(1);
        for (auto& [sheetName, sheet] : sheets) {
            // Where several sheets know the name, the first in the order of the sheets' names
            // wins.
            auto found = sheet->frames.find(name);
            if (found == sheet->frames.end()) continue;
            auto& [frame, file] = found->second;
            if (!file) file = fileFor(name, *sheet);
            // Only the path was remembered, so a purge may have dropped the texture; then this
            // loads it again. An empty path gives nothing, and the sheet's own frame is used.
            if (TexturePtr texture = textureAt(*file)) return inPlaceOf(frame, std::move(texture));
            Frame onSheet = frame;
            // This copy is one more user of the texture, which is how purge sees that the sheet is
            // shown.
            onSheet.texture = sheet->texture;
            return onSheet;
        }
        path = "res/" + std::string(name);
    }
    TexturePtr texture = textureAt(pathOf(path));
    if (!texture) return {};
    Size size = texture->getSize();
    return {texture, {0, 0, size.width, size.height}, {}};
}

Frame Pictures::get(std::string_view name) {
    if (name.empty() || name.ends_with('/')) return {};
    Frame frame = find(name);
    if (frame.texture) return frame;
    reportMissing("picture missing: " + std::string(name));
    if (!tile) {
        std::vector<uint32_t> pixels(TILE_SIDE * TILE_SIDE);
        for (int i = 0; i < TILE_SIDE * TILE_SIDE; i++) {
            int x = i % TILE_SIDE, y = i / TILE_SIDE;
            // The edge is 2 pixels wide and lies within the borders of 4, so it keeps its width
            // when the tile is stretched.
            bool edge = x < 2 || y < 2 || x >= TILE_SIDE - 2 || y >= TILE_SIDE - 2;
            pixels[static_cast<size_t>(i)] = edge ? 0xffa0a0a0 : 0xff606060;
        }
        tile = std::make_shared<Texture>(TILE_SIDE, TILE_SIDE, pixels.data());
    }
    return {tile, {0, 0, TILE_SIDE, TILE_SIDE}, {4, 4, 4, 4}, true};
}

// --- Loading in the background

Pictures::Loader& Pictures::loading() {
    if (!loader) loader = std::make_unique<Loader>();
    return *loader;
}

// Gives a waiting texture its pixels. Callers make sure that there is a loader.
void Pictures::fill(const LoadedPicture& read) {
    // It may have gone since, or been read twice.
    const auto shown = loader->shown.extract(read.path);
    const TexturePtr texture = shown ? shown.mapped().lock() : nullptr;
    if (!texture) return;
    const Size size{static_cast<float>(read.pixels.width), static_cast<float>(read.pixels.height)};
    // Pixels that couldn't be read, or a file that changed since its size was taken, don't fit the
    // size already given out; the texture then stays transparent.
    if (size != texture->getSize()) return reportMissing("picture damaged: " + read.path);
    texture->fill(read.pixels.bytes.data());
}

bool Pictures::finish(double seconds) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::duration<double>(seconds);
    LoadedPicture read;
    // Entries whose texture has gone are waited for as well; fill takes them off the list and
    // drops their pixels.
    while (loader && !loader->shown.empty()) {
        const std::chrono::duration<double> left = end - std::chrono::steady_clock::now();
        if (!loader->atOnce.take(read, left.count())) return false;
        fill(read);
    }
    return true;
}

// Never answers from within the call: what is known already goes to `due`, and the next poll
// answers it. So a caller can finish its own work before the answer comes.
void Pictures::load(const std::string& file, std::function<void(TexturePtr)> answer) {
    loading();
    std::string path = pathOf(file);
    auto known = textures.find(path);
    if (path.empty() || known != textures.end()) {
        loader->due.emplace_back(std::move(answer), path.empty() ? nullptr : known->second);
        return;
    }
    auto& waiting = loader->waiting[path];
    // An empty list was made just now by the line above, so only the first to ask starts a read.
    if (waiting.empty()) loader->reader.ask(path);
    waiting.push_back(std::move(answer));
}

void Pictures::poll() {
    if (!loader) return;
    // The list is taken out first, since an answer may call load and add to it; what it adds is
    // answered by the next poll.
    for (auto& [answer, texture] : std::exchange(loader->due, {}))
        guarded("answer to a loaded picture", [&] { answer(texture); });

    // Both loops share this end, so pictures already shown come first and the others get the time
    // that is left. It is checked before each picture, so the last one may run over.
    auto end = std::chrono::steady_clock::now() + UPLOAD_TIME;
    LoadedPicture loaded;
    while (std::chrono::steady_clock::now() < end && loader->atOnce.take(loaded)) fill(loaded);
    while (std::chrono::steady_clock::now() < end && loader->reader.take(loaded)) {
        // It may have been loaded at once meanwhile.
        auto known = textures.find(loaded.path);
        if (known == textures.end()) known = textures.emplace(loaded.path, upload(loaded.pixels)).first;
        TexturePtr texture = known->second;
        // Taken out before anybody is answered: an answer that loads the same file finds it in
        // `textures` and goes to `due`.
        auto answers = loader->waiting.extract(loaded.path);
        for (auto& answer : answers.mapped()) guarded("answer to " + loaded.path, [&] { answer(texture); });
    }
}

// Counts only requests made with load; pictures that are shown while their pixels are still
// missing are what finish waits for.
bool Pictures::isLoading() const {
    return loader && (!loader->waiting.empty() || !loader->due.empty());
}

// --- Sheets

static std::string sheetFile(std::string_view name) {
    return name.starts_with("res/") ? std::string(name) : "res/" + std::string(name);
}

// Needs the sheet's texture, if only for its size. An Error may leave some frames behind; read
// clears them or tries the next sheet.
void Pictures::Sheet::readFrames(const std::string& file) {
    frames.clear();
    const Size size = texture->getSize();
    const Value description = readJson(Files().require(file), file);
    for (const Value::Entry& field : description["frames"].fields()) {
        auto number = [](const Value& list, int i) { return static_cast<float>(list[i].number()); };
        const Value slice = field.value["slice"];
        const SheetPicture place(field.value);
        const Rect& inked = place.inked;
        // Only the inked part must lie on the sheet, as the whole may reach beyond its rim. Asked
        // as a negation, so that a NaN would be refused too.
        if (!(inked.x >= 0 && inked.y >= 0 && inked.width >= 0 && inked.height >= 0 &&
              inked.x + inked.width <= size.width && inked.y + inked.height <= size.height))
            throw Error(file + ": " + std::string(field.name()) + " lies beside the sheet");
        Frame frame;
        frame.rect = place.whole;
        if (place.isCut()) frame.inked = inked;
        frame.borders = {number(slice, 0), number(slice, 1), number(slice, 2), number(slice, 3)};
        frames.emplace(field.name(), Picture{frame, {}});
    }
}

// A picture and the places on it go together: where an update has damaged one, both are as they were before.
void Pictures::read(const std::string& name, Sheet& sheet) {
    const std::string file = sheetFile(name);
    std::string damage;
    // Each round leaves out the newest folder that is left, so the picture and its places are both
    // looked for again among older ones.
    for (auto folders = files.getSearchPaths(); !folders.empty(); folders.erase(folders.begin())) {
        Files from;
        from.setSearchPaths(folders);
        const std::vector<std::string> pictures = findPictures(from, file);
        const std::string places = from.find(file + ".json");
        // What isn't in these folders can't be in fewer of them, so going on would be useless.
        if (pictures.empty() || places.empty()) break;
        try {
            sheet.path = pictures.front();
            sheet.texture = textureAt(sheet.path);
            if (!sheet.texture) throw Error(sheet.path + " holds no picture");
            sheet.readFrames(places);
            if (!damage.empty()) logError(damage + "; an older sheet takes its place");
            return;
        } catch (const Error& error) {
            // The first damage is the one in the newest sheet, and the one to be told.
            if (damage.empty()) damage = error.what();
        }
    }
    sheet.texture.reset();
    sheet.frames.clear();
    reportMissing(damage.empty() ? "sheet missing: " + file : damage);
}

void Pictures::loadSheet(std::string_view name, bool isHeld) {
    auto known = sheets.find(name);
    if (known == sheets.end()) {
        auto sheet = std::make_unique<Sheet>();
        read(std::string(name), *sheet);
        // A sheet that couldn't be read is kept without frames, so it isn't read again at each
        // load, and its names fall through to single files.
        known = sheets.emplace(name, std::move(sheet)).first;
    }
    if (isHeld) known->second->users++;
}

void Pictures::unloadSheet(std::string_view name) {
    auto known = sheets.find(name);
    // With 2 users the sheet stays with 1; at 0 it goes. Frames given out before keep the texture
    // alive by their own pointers.
    if (known != sheets.end() && --known->second->users <= 0) sheets.erase(known);
}

bool Pictures::hasSheet(std::string_view name) const {
    return sheets.find(name) != sheets.end();
}

// --- Memory

void Pictures::hold(const std::string& file) {
    std::string path = pathOf(file);
    // This second pointer keeps the count above the 1 at which purge drops a texture. Holds aren't
    // counted: one letGo ends several.
    if (TexturePtr texture = textureAt(path)) held[path] = texture;
}

void Pictures::letGo(const std::string& file) {
    held.erase(pathOf(file));
}

void Pictures::purge() {
    // Besides its frames in use, a sheet's texture is known to the sheet and to the list of textures.
    std::erase_if(sheets, [](auto& known) {
        const Sheet& sheet = *known.second;
        // Sheets go before textures: a dropped sheet gives up its pointer, so its texture falls
        // from 2 users to 1 and goes in the same purge.
        return sheet.users <= 0 && sheet.texture.use_count() <= 2;
    });
    std::erase_if(textures, [](auto& known) { return known.second.use_count() <= 1; });
    paths.clear();
}

void Pictures::forget() {
    paths.clear();
    // Read into the same Sheet, so the number of users stays. The purge behind it drops textures
    // that only the former frames needed.
    for (auto& [name, sheet] : sheets) read(name, *sheet);
    purge();
}

double Pictures::megabytes() const {
    double sum = 0;
    // Reckoned from the sizes, so a picture whose pixels are still being read counts in full: 1024
    // by 1024 is 4.
    for (auto& [path, texture] : textures)
        if (texture) sum += texture->megabytes();
    return sum;
}
