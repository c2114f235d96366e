// draw_art ART_FILE... --out FOLDER: draws every line of the art files. README.md tells how a line is
// written.
#include <algorithm>
#include <atomic>
#include <cstdlib>
#include <exception>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <map>
#include <mutex>
#include <set>
#include <sstream>
#include <thread>

#include "../words.h"
#include "beast_figure.h"
#include "effect.h"
#include "figure.h"
#include "kinds.h"
#include "people.h"
#include "sheet.h"
#include "sound.h"

namespace {

// What can't be used yet: a picture in which only a trace of its colours is left, as behind mist.
void grey(const Surface& picture) {
    cairo_surface_flush(picture.get());
    uint8_t* data = cairo_image_surface_get_data(picture.get());
    const int size =
        cairo_image_surface_get_stride(picture.get()) * cairo_image_surface_get_height(picture.get());
    constexpr double LEFT = 0.26, COOL[] = {1.1, 1.0, 0.94};
    for (int i = 0; i < size; i += 4) {
        const double light = (data[i] * 29 + data[i + 1] * 150 + data[i + 2] * 77) / 256.0;
        const double mist = data[i + 3] * 0.1;
        for (int part = 0; part < 3; ++part) {
            const double mixed = light * COOL[part] * (0.9 - LEFT) + data[i + part] * LEFT + mist;
            data[i + part] = static_cast<uint8_t>(std::min<double>(mixed, data[i + 3]));
        }
    }
    cairo_surface_mark_dirty(picture.get());
}

Surface draw(const Piece& piece) {
    const auto painter = painters().find(piece.kind);
    if (painter == painters().end()) throw ArtError(piece.place, "no kind is called " + piece.kind);
    if (piece.width == 0) throw ArtError(piece.place, "the size of " + piece.name + " is missing");
    try {
        const auto& [paint, scale] = painter->second;
        Brush brush(piece.width, piece.height, scale);
        paint(brush, piece);
        const Surface picture = scale > 1 ? halved(brush.surface()) : brush.surface();
        if (piece.is("greyed")) grey(picture);
        return picture;
    } catch (const ArtError&) {
        throw;
    } catch (const std::exception& error) {
        throw ArtError(piece.place, piece.name + ": " + error.what());
    }
}

std::string hashed(std::string_view text) {
    uint64_t hash = 14695981039346656037u;
    for (unsigned char c : text) hash = (hash ^ c) * 1099511628211u;
    return std::to_string(hash);
}

// Knows which lines of an art file are drawn already, so that a changed line costs one picture and not all of
// them.
class Memory {
public:
    // `program` is this program's file: one that was changed may draw everything differently.
    Memory(std::filesystem::path place, const std::string& program)
        : place(std::move(place)), build(program) {
        std::ifstream in(this->place);
        for (std::string name, hash; in >> hash >> name;) known[name] = hash;
        // Who is interrupted or fails leaves nothing that a later build would trust.
        std::error_code ignored;
        std::filesystem::remove(this->place, ignored);
    }

    bool holds(const Entry& entry) const {
        const auto found = known.find(entry.piece.name);
        return found != known.end() && found->second == hashOf(entry);
    }
    void keep(const Entry& entry) { drawn[entry.piece.name] = hashOf(entry); }
    // When all is drawn: the file also tells the build so.
    void save() const {
        std::string text;
        for (const auto& [name, hash] : drawn) text += hash + " " + name + "\n";
        saveText(text, place);
    }

private:
    std::string hashOf(const Entry& entry) const { return hashed(build + entry.source); }

    const std::filesystem::path place;
    const std::string build;
    std::map<std::string, std::string> known, drawn;
};

// The file that an entry writes last.
std::filesystem::path resultOf(const Entry& entry, const std::filesystem::path& out) {
    const std::filesystem::path name = entry.piece.name;
    if (entry.keyword == "sheet") return out / (entry.piece.name + ".json");
    if (entry.keyword == "picture" || entry.keyword == "sound") return out / name;
    return out / "animations" / name / (name.filename().string() + ".json");
}

void drawEntry(const Entry& entry, const std::filesystem::path& out) {
    if (entry.keyword == "sheet") {
        std::vector<Drawn> frames;
        for (const Piece& frame : entry.frames) frames.push_back({frame, draw(frame)});
        saveSheet(std::move(frames), out / entry.piece.name);
    } else if (entry.keyword == "picture") {
        savePicture(draw(entry.piece), out / entry.piece.name);
    } else if (entry.keyword == "figure") {
        const Beast* const beast = beastOf(described(entry.piece));
        beast ? saveBeast(*beast, entry.piece, out / "animations")
              : saveFigure(entry.piece, out / "animations");
    } else if (entry.keyword == "effect") {
        saveEffect(entry.piece, out / "animations");
    } else if (entry.keyword == "sound") {
        saveSound(entry.piece, out / entry.piece.name);
    }
}

std::string contentOf(const std::string& file) {
    std::ifstream in(file, std::ios::binary);
    std::stringstream content;
    if (!(content << in.rdbuf())) throw std::runtime_error("can't read " + file);
    return content.str();
}

// A name stands once in all art files of a folder: two lines would write into one file at the same time, and
// the game finds a frame by its name alone, whichever sheet it is on.
void refuseSecondNames(const std::filesystem::path& folder) {
    std::map<std::string, std::string> places;
    const auto claim = [&](const std::string& name, const Piece& piece) {
        const auto [first, isNew] = places.emplace(name, piece.place);
        if (!isNew) throw ArtError(piece.place, piece.name + " stands already in " + first->second);
    };
    std::set<std::filesystem::path> files;
    for (const auto& file : std::filesystem::directory_iterator(folder))
        if (file.path().extension() == ".art") files.insert(file.path());
    for (const auto& file : files)
        for (const Entry& entry : readArt(contentOf(file), file)) {
            claim(resultOf(entry, {}), entry.piece);
            for (const Piece& frame : entry.frames) claim('#' + frame.name, frame);
        }
}

void drawFile(const std::string& file, const std::filesystem::path& out, const std::string& program) {
    refuseSecondNames(std::filesystem::absolute(file).parent_path());
    const std::vector<Entry> entries = readArt(contentOf(file), file);
    Memory memory(out / ".drawn" / std::filesystem::path(file).stem(), program);
    // A few at a time: one room's landscapes would else be what the whole build waits for.
    std::atomic<size_t> next = 0;
    std::mutex guard;
    std::exception_ptr failure;
    const auto work = [&] {
        for (size_t i = next++; i < entries.size(); i = next++) {
            try {
                if (!memory.holds(entries[i]) || !std::filesystem::exists(resultOf(entries[i], out)))
                    drawEntry(entries[i], out);
                std::lock_guard lock(guard);
                memory.keep(entries[i]);
            } catch (...) {
                std::lock_guard lock(guard);
                if (!failure) failure = std::current_exception();
                next = entries.size();
            }
        }
    };
    {
        std::vector<std::jthread> helpers;
        for (unsigned i = 1; i < std::min(4u, std::thread::hardware_concurrency()); ++i)
            helpers.emplace_back(work);
        work();
    }
    if (failure) std::rethrow_exception(failure);
    memory.save();
}

} // namespace

int main(int count, char** given) {
    constexpr const char* USAGE = "draw_art ART_FILE... --out FOLDER";
    std::vector<std::string> files = readWords(count, given, USAGE, 3, ANY_NUMBER, "--out");
    const auto option = std::ranges::find(files, "--out");
    if (files.end() - option < 2) showUsage(USAGE);
    // On a Chinese desktop fonts would go by their Chinese names.
    setenv("FC_LANG", "en", 1);
    const std::filesystem::path out = option[1];
    files.erase(option, option + 2);
    try {
        const std::string program = hashed(contentOf(given[0]));
        for (const std::string& file : files) drawFile(file, out, program);
    } catch (const std::exception& error) {
        std::cerr << error.what() << "\n";
        return 1;
    }
    return 0;
}
