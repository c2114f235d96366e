/*
 * Plays single frames of the running engine and tells how much processor time this thread spent on
 * them outside the graphics driver. The OpenGL functions defined here stand before the driver's
 * own, pass each call on and add its time to one shared sum. ownMilliseconds() takes that sum off
 * the thread's clock, and playFrame() compares two such readings.
 */
#include "bench/frames.h"

#include "game/session/session.h"
#include "game/stage/texture_loader.h"

#include <SDL_opengles2.h>
#include <benchmark/benchmark.h>
#include <dlfcn.h>

#include <chrono>
#include <cstdlib>
#include <ctime>
#include <thread>

// Milliseconds, growing over the whole run; only differences between two readings mean something.
// It has no lock, so the drawing calls have to come from one thread.
static double inDriver = 0;

// Counts only while this thread computes, so sleeping and the work of other threads cost nothing.
static double threadMilliseconds() {
    timespec time;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) * 1e-6;
}

double ownMilliseconds() {
    // With 12 ms computed and 9 of them in the driver, 3 are left.
    return threadMilliseconds() - inDriver;
}

// The calls in which a driver works, in place of its own: each goes on to the driver and counts the time
// there. The linker finds these first.
template <class... Given>
static void drive(const char* name, Given... given) {
    const double start = threadMilliseconds();
    // RTLD_NEXT skips the function of the same name in this program, which would otherwise call
    // itself without end. The argument types make up the signature of the cast, so callers must
    // pass exactly the types that OpenGL declares.
    reinterpret_cast<void (*)(Given...)>(dlsym(RTLD_NEXT, name))(given...);
    inDriver += threadMilliseconds() - start;
}
void glBufferData(GLenum target, GLsizeiptr size, const void* data, GLenum usage) {
    drive("glBufferData", target, size, data, usage);
}
void glDrawElements(GLenum mode, GLsizei count, GLenum type, const void* indices) {
    // Where only the way there matters, nobody waits for the pictures.
    static const bool draws = !std::getenv("ZQ_DRAW_NOTHING");
    // The variable is looked up once, at the first draw, and counts as set even when it is empty.
    if (draws) drive("glDrawElements", mode, count, type, indices);
}
void glClear(GLbitfield what) {
    drive("glClear", what);
}
void glBindFramebuffer(GLenum target, GLuint framebuffer) {
    drive("glBindFramebuffer", target, framebuffer);
}
void glLinkProgram(GLuint program) {
    drive("glLinkProgram", program);
}
void glCompileShader(GLuint shader) {
    drive("glCompileShader", shader);
}
void glTexImage2D(GLenum target, GLint level, GLint format, GLsizei width, GLsizei height, GLint border,
                  GLenum given, GLenum type, const void* pixels) {
    drive("glTexImage2D", target, level, format, width, height, border, given, type, pixels);
}
void glTexSubImage2D(GLenum target, GLint level, GLint x, GLint y, GLsizei width, GLsizei height,
                     GLenum given, GLenum type, const void* pixels) {
    drive("glTexSubImage2D", target, level, x, y, width, height, given, type, pixels);
}
void glDeleteTextures(GLsizei count, const GLuint* textures) {
    drive("glDeleteTextures", count, textures);
}

double playFrame(const std::function<void()>& act) {
    // What is read ahead gets the time that it has in the game between two frames.
    if (auto* loader = session().peek<TextureLoader>(); loader && loader->isLoading())
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
    const double start = ownMilliseconds();
    if (act) act();
    // The game moves on by a thirtieth of a second, however long the frame really takes.
    engine().advance(1. / 30);
    engine().renderer.begin(engine().stage.getSize(), {0, 0, 0, 255});
    engine().stage.draw(engine().renderer);
    // Read before the renderer ends the frame, so what end() does is not counted.
    const double taken = ownMilliseconds() - start;
    engine().renderer.end();
    return taken;
}

std::vector<double> playFrames(int frames, const std::function<void(int frame)>& act) {
    std::vector<double> times;
    for (int frame = 0; frame < frames; frame++) times.push_back(playFrame([&] { act(frame); }));
    return times;
}
