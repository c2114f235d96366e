#include "engine/draw/window.h"

#include "engine/base/error.h"
#include "engine/base/log.h"

#include <SDL.h>

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <cstring>
#include <optional>

// The driver that draws into memory.
static constexpr const char* IN_MEMORY = "offscreen";
// Below that nobody could read a window any more.
static constexpr int SMALLEST_WIDTH = 480, SMALLEST_HEIGHT = 320;

struct Window::Handle {
    SDL_Window* window = nullptr;
    SDL_GLContext context = nullptr;
    // The finger that counts; others are ignored until it is lifted.
    std::optional<SDL_FingerID> finger;
    Vec2 last;

    ~Handle() {
        if (context) SDL_GL_DeleteContext(context);
        if (window) SDL_DestroyWindow(window);
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
    }

    Size pixels() const {
        int width = 0, height = 0;
        SDL_GL_GetDrawableSize(window, &width, &height);
        return {static_cast<float>(width), static_cast<float>(height)};
    }
    // How many pixels one of the window system's points has, which is 2 on dense screens.
    float density() const {
        int width = 0;
        SDL_GetWindowSize(window, &width, nullptr);
        return width > 0 ? pixels().width / static_cast<float>(width) : 1;
    }
    Vec2 fromPoints(int x, int y) const {
        return {static_cast<float>(x) * density(), pixels().height - static_cast<float>(y) * density()};
    }
    std::optional<InputEvent> read(const SDL_Event& event);
    std::optional<InputEvent> touch(InputEvent::Kind kind, SDL_FingerID id, Vec2 point);
    std::optional<InputEvent> cancelTouch();
    void toggleFullScreen() {
        bool isFull = SDL_GetWindowFlags(window) & SDL_WINDOW_FULLSCREEN;
        SDL_SetWindowFullscreen(window, isFull ? 0 : SDL_WINDOW_FULLSCREEN_DESKTOP);
    }
};

// As high as asked, and as wide as leaves no bands when it fills the screen; smaller where that has no room.
static Size inShapeOfDisplay(Size pixels) {
    // For the window's own frame.
    constexpr float MARGIN = 40;
    SDL_DisplayMode display;
    SDL_Rect room;
    if (SDL_GetDesktopDisplayMode(0, &display) != 0 || SDL_GetDisplayUsableBounds(0, &room) != 0)
        return pixels;
    const float shape = static_cast<float>(display.w) / static_cast<float>(display.h);
    pixels.width = std::max(pixels.width, std::round(pixels.height * shape));
    const Size free{static_cast<float>(room.w) - MARGIN, static_cast<float>(room.h) - MARGIN};
    if (pixels.width <= free.width && pixels.height <= free.height) return pixels;
    const Rect place = fitted(pixels, free);
    return {place.width, place.height};
}

// A finger of its own for the mouse, which no touch screen uses.
static constexpr SDL_FingerID MOUSE = -100;

std::optional<InputEvent> Window::Handle::touch(InputEvent::Kind kind, SDL_FingerID id, Vec2 point) {
    if (kind == InputEvent::Kind::TouchBegan) {
        if (finger) return {};
        finger = id;
    } else if (finger != id)
        return {};
    if (kind == InputEvent::Kind::TouchEnded) finger.reset();
    last = point;
    return InputEvent{kind, point, {}};
}

std::optional<InputEvent> Window::Handle::cancelTouch() {
    if (!finger) return {};
    finger.reset();
    return InputEvent{InputEvent::Kind::TouchCancelled, last, {}};
}

// What a key does, by the name that keyboards with a key of its own have for it.
static const char* nameOf(const SDL_Keysym& key) {
    const bool isCommand = (key.mod & (KMOD_CTRL | KMOD_GUI)) && !(key.mod & KMOD_ALT);
    if (isCommand && key.sym == SDLK_c) return "Copy";
    if (isCommand && key.sym == SDLK_x) return "Cut";
    if (isCommand && key.sym == SDLK_v) return "Paste";
    if (isCommand && key.sym == SDLK_a) return "Select";
    return SDL_GetKeyName(key.sym);
}

std::optional<InputEvent> Window::Handle::read(const SDL_Event& event) {
    using Kind = InputEvent::Kind;
    Size size = pixels();
    auto fingerPoint = [&] {
        return Vec2{event.tfinger.x * size.width, (1 - event.tfinger.y) * size.height};
    };
    switch (event.type) {
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
        if (event.button.button != SDL_BUTTON_LEFT) return {};
        return touch(event.type == SDL_MOUSEBUTTONDOWN ? Kind::TouchBegan : Kind::TouchEnded, MOUSE,
                     fromPoints(event.button.x, event.button.y));
    case SDL_MOUSEMOTION:
        return touch(Kind::TouchMoved, MOUSE, fromPoints(event.motion.x, event.motion.y));
    case SDL_MOUSEWHEEL: {
        int x = 0, y = 0;
        SDL_GetMouseState(&x, &y);
        return InputEvent{Kind::Wheel, fromPoints(x, y), {}, {event.wheel.preciseX, event.wheel.preciseY}};
    }
    case SDL_FINGERDOWN:
        return touch(Kind::TouchBegan, event.tfinger.fingerId, fingerPoint());
    case SDL_FINGERMOTION:
        return touch(Kind::TouchMoved, event.tfinger.fingerId, fingerPoint());
    case SDL_FINGERUP:
        return touch(Kind::TouchEnded, event.tfinger.fingerId, fingerPoint());
    case SDL_TEXTINPUT:
        return InputEvent{Kind::Text, {}, event.text.text};
    case SDL_TEXTEDITING:
        return InputEvent{Kind::Composing, {}, event.edit.text};
    case SDL_TEXTEDITING_EXT: {
        InputEvent composing{Kind::Composing, {}, event.editExt.text ? event.editExt.text : ""};
        SDL_free(event.editExt.text);
        return composing;
    }
    case SDL_KEYDOWN:
        // Escape stands in for the back key where a keyboard has none.
        if (event.key.keysym.sym == SDLK_AC_BACK || event.key.keysym.sym == SDLK_ESCAPE)
            return InputEvent{Kind::Back, {}, {}};
        if (event.key.keysym.sym == SDLK_F11) return toggleFullScreen(), std::nullopt;
        return InputEvent{Kind::Key, {}, nameOf(event.key.keysym)};
    case SDL_APP_DIDENTERBACKGROUND:
        return InputEvent{Kind::Paused, {}, {}};
    case SDL_APP_WILLENTERFOREGROUND:
        return InputEvent{Kind::Resumed, {}, {}};
    case SDL_WINDOWEVENT:
        switch (event.window.event) {
        case SDL_WINDOWEVENT_FOCUS_LOST:
            return cancelTouch();
        case SDL_WINDOWEVENT_MINIMIZED:
            return InputEvent{Kind::Paused, {}, {}};
        case SDL_WINDOWEVENT_RESTORED:
            return InputEvent{Kind::Resumed, {}, {}};
        case SDL_WINDOWEVENT_SIZE_CHANGED:
            return InputEvent{Kind::Resized, {}, {}};
        }
        return {};
    case SDL_QUIT:
        return InputEvent{Kind::Quit, {}, {}};
    }
    return {};
}

Rect fitted(Size shape, Size window) {
    float scale = std::min(window.width / shape.width, window.height / shape.height);
    float width = std::round(shape.width * scale), height = std::round(shape.height * scale);
    return {std::floor((window.width - width) / 2), std::floor((window.height - height) / 2), width, height};
}

static bool drawsIntoMemory() {
    const char* driver = SDL_GetCurrentVideoDriver();
    return !driver || !std::strcmp(driver, IN_MEMORY) || !std::strcmp(driver, "dummy");
}

static bool isDisplayNamed() {
    auto given = [](const char* name) {
        const char* value = std::getenv(name);
        return value && *value;
    };
    return given("DISPLAY") || given("WAYLAND_DISPLAY");
}

bool hasDisplay() {
    if (SDL_WasInit(SDL_INIT_VIDEO)) return !drawsIntoMemory();
#ifdef __linux__
    // Without a name the platform would take the bare console for a display.
    if (!isDisplayNamed()) return false;
#endif
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) return false;
    bool shown = !drawsIntoMemory();
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
    return shown;
}

Window::Window(const std::string& title, Size pixels, bool visible) {
    // SDL looks at the processor when it is first asked, and isn't safe from several threads then: half an
    // answer would leave the game without sound.
    SDL_SIMDGetAlignment();
    SDL_ClearError();
    if (visible && !hasDisplay()) {
        if (isDisplayNamed() && *SDL_GetError())
            throw Error("the display that DISPLAY or WAYLAND_DISPLAY names can't be reached");
        logInfo("there is no display: nobody will see the game");
        visible = false;
    }
    if (!visible) SDL_SetHint(SDL_HINT_VIDEODRIVER, IN_MEMORY);
    SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
    // One finger must not arrive as a mouse too, nor the other way round.
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    SDL_SetHint(SDL_HINT_IME_SHOW_UI, "1");
    SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");
    SDL_SetHint(SDL_HINT_ANDROID_TRAP_BACK_BUTTON, "1");
    // A phone would turn a window that can be resized.
    SDL_SetHint(SDL_HINT_ORIENTATIONS, "LandscapeLeft LandscapeRight");
    auto fail = [](const char* what) { throw Error(std::string(what) + ": " + SDL_GetError()); };
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) fail("no way to draw on this machine");
    handle = std::make_unique<Handle>();

    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 2);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    SDL_GL_SetAttribute(SDL_GL_STENCIL_SIZE, 8);
    if (visible) pixels = inShapeOfDisplay(pixels);
    uint32_t flags = SDL_WINDOW_OPENGL | SDL_WINDOW_ALLOW_HIGHDPI | SDL_WINDOW_RESIZABLE;
    flags |= visible ? SDL_WINDOW_SHOWN : SDL_WINDOW_HIDDEN;
    handle->window = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED,
                                      static_cast<int>(pixels.width), static_cast<int>(pixels.height), flags);
    if (!handle->window) fail("no window for OpenGL ES 2 (is Mesa's libEGL installed?)");
    SDL_SetWindowMinimumSize(handle->window, SMALLEST_WIDTH, SMALLEST_HEIGHT);
    handle->context = SDL_GL_CreateContext(handle->window);
    if (!handle->context) fail("no OpenGL ES 2 (is Mesa's libGLESv2 installed?)");
    SDL_GL_SetSwapInterval(visible ? 1 : 0);
    SDL_StopTextInput();
}

Window::~Window() = default;

Size Window::getPixels() const {
    return handle->pixels();
}

std::vector<InputEvent> Window::takeEvents() {
    std::vector<InputEvent> events;
    SDL_Event event;
    while (SDL_PollEvent(&event)) {
        auto read = handle->read(event);
        if (!read) continue;
        // A good mouse tells a thousand times a second where it is.
        auto isMove = [](const InputEvent& one) { return one.kind == InputEvent::Kind::TouchMoved; };
        if (isMove(*read) && !events.empty() && isMove(events.back())) events.pop_back();
        events.push_back(std::move(*read));
    }
    return events;
}

void Window::present() {
    SDL_GL_SwapWindow(handle->window);
}

std::string Window::getClipboard() const {
    char* text = SDL_GetClipboardText();
    std::string copied = text ? text : "";
    SDL_free(text);
    return copied;
}

void Window::setClipboard(const std::string& text) {
    SDL_SetClipboardText(text.c_str());
}

void Window::startTextInput(Rect place) {
    float density = handle->density(), top = handle->pixels().height - place.y - place.height;
    SDL_Rect rect{static_cast<int>(place.x / density), static_cast<int>(top / density),
                  static_cast<int>(place.width / density), static_cast<int>(place.height / density)};
    SDL_SetTextInputRect(&rect);
    SDL_StartTextInput();
}

void Window::stopTextInput() {
    SDL_StopTextInput();
}
