/*
 * Builds shader programs by name and keeps them until the end. get looks a name up and calls build
 * the first time; build compiles the shared vertex file and the fragment file, links them and
 * looks up the common uniforms. A compile or link error is thrown as an Error. For an effect it
 * ends in a stored null, which makes get fall back to the plain program.
 */
#include "engine/draw/programs.h"

#include "engine/base/error.h"
#include "engine/base/files.h"

#include <SDL_opengles2.h>

static constexpr const char* PLAIN = "plain";

// Remembers the answer, even the -1 for a name the program doesn't use; GL ignores values set at
// -1.
int Program::place(const std::string& parameter) {
    auto found = parameters.find(parameter);
    if (found == parameters.end())
        found = parameters.emplace(parameter, glGetUniformLocation(id, parameter.c_str())).first;
    return found->second;
}

// Broken effects are stored as null. The GL context must still be there.
Programs::~Programs() {
    for (auto& [name, program] : programs)
        if (program) glDeleteProgram(program->id);
}

// Drivers write "0:LINE(COLUMN): ..." or "ERROR: 0:LINE: ...".
static std::string lineOf(const std::string& complaint) {
    size_t at = complaint.find("0:");
    if (at == std::string::npos) return {};
    size_t end = complaint.find_first_not_of("0123456789", at + 2);
    return ", line " + complaint.substr(at + 2, end - at - 2);
}

// The caller owns the shader that comes back; a broken one is deleted before the throw.
static unsigned compile(unsigned kind, const std::string& file, const std::string& source) {
    unsigned shader = glCreateShader(kind);
    const char* text = source.c_str();
    glShaderSource(shader, 1, &text, nullptr);
    glCompileShader(shader);
    int good = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &good);
    if (good) return shader;
    char complaint[1024] = "";
    glGetShaderInfoLog(shader, sizeof complaint, nullptr, complaint);
    glDeleteShader(shader);
    throw Error("broken shader: " + file + lineOf(complaint) + ": " + complaint);
}

std::unique_ptr<Program> Programs::build(const std::string& name) {
    std::string vertexFile = "res/shader/plain.vsh", fragmentFile = "res/shader/" + name + ".fsh";
    // Stands on the first line of the file, so that the driver's line numbers are right.
    int range[2], precision = 0;
    // A precision of 0 means that the card has no highp in fragment programs, where naming it
    // could fail to compile.
    glGetShaderPrecisionFormat(GL_FRAGMENT_SHADER, GL_HIGH_FLOAT, range, &precision);
    std::string declared = precision ? "precision highp float; " : "precision mediump float; ";
    declared += "varying vec4 color; varying vec2 spot; uniform sampler2D picture; ";

    unsigned vertex = compile(GL_VERTEX_SHADER, vertexFile, files.require(vertexFile));
    unsigned fragment = compile(GL_FRAGMENT_SHADER, fragmentFile, declared + files.require(fragmentFile));
    auto program = std::make_unique<Program>();
    program->id = glCreateProgram();
    glAttachShader(program->id, vertex);
    glAttachShader(program->id, fragment);
    const char* attributes[] = {"position", "place", "tint"};
    // Locations only take effect at the next link, so they are bound before it. Each program thus
    // has position at 0, place at 1 and tint at 2.
    for (unsigned i = 0; i < std::size(attributes); i++) glBindAttribLocation(program->id, i, attributes[i]);
    glLinkProgram(program->id);
    // Attached shaders are only marked here; GL frees them together with the program.
    glDeleteShader(vertex);
    glDeleteShader(fragment);
    int good = 0;
    glGetProgramiv(program->id, GL_LINK_STATUS, &good);
    if (!good) {
        char complaint[1024] = "";
        glGetProgramInfoLog(program->id, sizeof complaint, nullptr, complaint);
        glDeleteProgram(program->id);
        throw Error("broken shader: " + fragmentFile + ": " + complaint);
    }
    program->view = glGetUniformLocation(program->id, "view");
    program->pictureSize = glGetUniformLocation(program->id, "pictureSize");
    return program;
}

// When an effect fails, built stays null and is stored, so it isn't compiled again. An error in
// the plain program goes to the caller instead, which also keeps the last line from calling itself
// without end.
Program& Programs::get(const std::string& name) {
    auto found = programs.find(name);
    if (found == programs.end()) {
        std::unique_ptr<Program> built;
        if (name == PLAIN)
            built = build(name);
        else
            guarded("effect " + name, [&] { built = build(name); });
        found = programs.emplace(name, std::move(built)).first;
    }
    return found->second ? *found->second : get(PLAIN);
}
