#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

class Files;
struct Effect;

// One program of the graphics card: the vertex program that all share with one fragment program.
struct Program {
    unsigned id = 0;
    // Where its settings lie: the part of the world it shows, and the size of the picture it draws.
    int view = -1, pictureSize = -1;
    std::map<std::string, int, std::less<>> parameters;
    // What its parameters were last set from, and which view it has.
    const Effect* effect = nullptr;
    unsigned viewNumber = 0;

    int place(const std::string& parameter);
};

// The programs in res/shader/, each compiled at its first use. A fragment program (NAME.fsh) finds declared:
//   varying vec4 color        the sprite's colour, premultiplied
//   varying vec2 spot         where in the picture
//   uniform sampler2D picture the picture, premultiplied
class Programs {
public:
    explicit Programs(const Files& files) : files(files) {}
    ~Programs();

    // The program of that name. One that is broken is reported once, with its file and line, and gives the
    // plain one from then on. Fails with an Error when the plain one itself is broken.
    Program& get(const std::string& name);

private:
    std::unique_ptr<Program> build(const std::string& name);
    const Files& files;
    std::map<std::string, std::unique_ptr<Program>, std::less<>> programs;
};
