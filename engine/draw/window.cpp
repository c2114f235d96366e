#include "engine/draw/window.h"

#include "engine/base/error.h"
#include "engine/base/log.h"
#include "engine/draw/x11/placing.h"

#include <SDL.h>
#include <SDL_opengles2.h>

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <cstring>
#include <optional>
#include <utility>

// The driver that draws into memory.
static constexpr const char* IN_MEMORY = "offscreen";
// Below that nobody could read a window any more.
static constexpr int SMALLEST_WIDTH = 480, SMALLEST_HEIGHT = 320;
// Wayland tells nobody that his window is minimised: its display lets the frames wait, as a busy one does,
// too. With each in a row that waits longer than this the pause before the next one doubles, up to so many
// milliseconds.
static constexpr uint64_t LONG_WAIT = 40, LONGEST_PAUSE = 2000;
// What the window's own frame takes, most of it above.
static constexpr float FRAME = 40;
// Input methods leave a key alone that is pressed together with this one, and its letter comes all the same.
static constexpr int PAST_INPUT_METHOD = KMOD_LALT;

struct Window::Handle {
    SDL_Window* window = nullptr;
    SDL_GLContext context = nullptr;
    // The finger that counts; others are ignored until it is lifted.
    std::optional<SDL_FingerID> finger;
    // A phone shows another program, or the window is minimised.
    bool isCovered = false;
    // When the display was offered the last frame, and how long it is left alone since then.
    bool canLetWait = false;
    uint64_t offered = 0, pause = 0;
    // A secret is being typed.
    bool isSecret = false;
    const Size asked;
    // Where it stood before it filled the screen.
    SDL_Rect before{};
    bool wasMaximised = false, wasInSight = false;
    // It has made itself as large as the screen, for nobody else may do it.
    bool isStretched = false;

    explicit Handle(Size asked) : asked(asked) {}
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
    bool isHidden() const { return isCovered || pause == LONGEST_PAUSE; }
    void open(const std::string& title, bool visible);
    bool isGarbled() const;
    SDL_Rect openingPlace() const;
    void toggleFullScreen();
    void place(const SDL_Rect& rect) {
        SDL_SetWindowPosition(window, rect.x, rect.y);
        SDL_SetWindowSize(window, rect.w, rect.h);
    }
};

Rect openingPlace(Size asked, Size display, Rect room) {
    asked.width = std::max(asked.width, asked.height * display.width / display.height);
    const float dense = std::min(display.width, display.height) * 2 / 3 / asked.height;
    const float scale = std::min(
        {std::max(1.f, dense), (room.width - FRAME) / asked.width, (room.height - FRAME) / asked.height});
    const float width = std::round(asked.width * scale), height = std::round(asked.height * scale);
    return {room.x + std::floor((room.width - width) / 2),
            room.y + std::floor((room.height - FRAME - height) / 2), width, height};
}

// An SDL that stands on its successor is told by its version.
static bool standsOnSdl3() {
    SDL_version version;
    SDL_GetVersion(&version);
    return version.patch >= 50;
}

SDL_Rect Window::Handle::openingPlace() const {
    SDL_DisplayMode display;
    SDL_Rect room;
    auto number = [](int given) { return static_cast<float>(given); };
    Rect place{0, 0, asked.width, asked.height};
    if (SDL_GetDesktopDisplayMode(0, &display) == 0 && SDL_GetDisplayUsableBounds(0, &room) == 0)
        place = ::openingPlace(asked, {number(display.w), number(display.h)},
                               {number(room.x), number(room.y), number(room.w), number(room.h)});
    // SDL2 puts the frame's corner there, its successor the inside's.
    if (standsOnSdl3()) place.y += FRAME;
    return {static_cast<int>(place.x), static_cast<int>(place.y), static_cast<int>(place.width),
            static_cast<int>(place.height)};
}

// Whether somebody who looks there sees a window.
static bool isInSight(const SDL_Rect& window) {
    const SDL_Point middle{window.x + window.w / 2, window.y + window.h / 2};
    SDL_Rect display;
    return SDL_GetDisplayBounds(SDL_GetPointDisplayIndex(&middle), &display) == 0 &&
           SDL_PointInRect(&middle, &display);
}

void Window::Handle::toggleFullScreen() {
    const uint32_t flags = SDL_GetWindowFlags(window);
    if (flags & SDL_WINDOW_FULLSCREEN || isStretched) {
        SDL_SetWindowFullscreen(window, 0);
        // Its display may have been unplugged meanwhile. Who had pushed it aside finds it there again.
        const bool isLost = wasInSight && !isInSight(before);
        if (std::exchange(isStretched, false) || isLost) place(isLost ? openingPlace() : before);
        if (wasMaximised) SDL_MaximizeWindow(window);
        return;
    }
    wasMaximised = flags & SDL_WINDOW_MAXIMIZED;
    SDL_GetWindowPosition(window, &before.x, &before.y);
    SDL_GetWindowSize(window, &before.w, &before.h);
    wasInSight = isInSight(before);
    // Where nobody has given the window a frame, there may be nobody who makes it larger either. Whoever has
    // maximised it does, and may have taken its frame away.
    int top = 0, left = 0;
    SDL_Rect display;
    isStretched = !wasMaximised && SDL_GetWindowBordersSize(window, &top, &left, nullptr, nullptr) == 0 &&
                  !top && !left && SDL_GetDisplayBounds(SDL_GetWindowDisplayIndex(window), &display) == 0;
    if (isStretched) place(display);
    SDL_SetWindowFullscreen(window, SDL_WINDOW_FULLSCREEN_DESKTOP);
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
    return InputEvent{kind, point, {}};
}

// AltGr makes letters, and may count as Ctrl, too.
static bool isCommand(const SDL_Keysym& key) {
    return (key.mod & (KMOD_CTRL | KMOD_GUI)) && !(key.mod & KMOD_RALT);
}

// What a key does, by the name that keyboards with a key of its own have for it.
static const char* nameOf(const SDL_Keysym& key) {
    // Where a keyboard writes in another script, the key lies where its Latin letter would.
    constexpr SDL_Keycode LAST_LATIN = 0x24f;
    auto isOn = [&](SDL_Keycode letter, SDL_Scancode place) {
        return key.sym == letter || (key.sym > LAST_LATIN && key.scancode == place);
    };
    if (isCommand(key)) {
        if (isOn(SDLK_c, SDL_SCANCODE_C)) return "Copy";
        if (isOn(SDLK_x, SDL_SCANCODE_X)) return "Cut";
        if (isOn(SDLK_v, SDL_SCANCODE_V)) return "Paste";
        if (isOn(SDLK_a, SDL_SCANCODE_A)) return "Select";
    }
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
        return InputEvent{Kind::Key, {}, nameOf(event.key.keysym)};
    case SDL_KEYUP:
        // Not while it is held: where a desktop takes the focus away for a moment, it would begin anew.
        if (event.key.keysym.sym == SDLK_F11) toggleFullScreen();
        return {};
    case SDL_APP_DIDENTERBACKGROUND:
    case SDL_APP_WILLENTERFOREGROUND:
        isCovered = event.type == SDL_APP_DIDENTERBACKGROUND;
        return {};
    case SDL_WINDOWEVENT:
        switch (event.window.event) {
        case SDL_WINDOWEVENT_FOCUS_LOST:
            finger.reset();
            return InputEvent{Kind::FocusLost, {}, {}};
        case SDL_WINDOWEVENT_MINIMIZED:
        case SDL_WINDOWEVENT_RESTORED:
            isCovered = event.window.event == SDL_WINDOWEVENT_MINIMIZED;
            return {};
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
#if defined(__linux__) && !defined(__ANDROID__)
    auto given = [](const char* name) {
        const char* value = std::getenv(name);
        return value && *value;
    };
    return given("DISPLAY") || given("WAYLAND_DISPLAY");
#else
    return true;
#endif
}

static void fail(const char* what) {
    throw Error(std::string(what) + ": " + SDL_GetError());
}

// Without a context where there is no way to draw.
void Window::Handle::open(const std::string& title, bool visible) {
    SDL_ClearError();
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) fail("no way to draw on this machine");
    if (visible && drawsIntoMemory()) {
        if (isDisplayNamed() && *SDL_GetError())
            throw Error("the display that DISPLAY or WAYLAND_DISPLAY names can't be reached");
        logInfo("there is no display: nobody will see the game");
        visible = false;
    }
    canLetWait = !std::strcmp(SDL_GetCurrentVideoDriver(), "wayland");

    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 2);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    SDL_GL_SetAttribute(SDL_GL_STENCIL_SIZE, 8);
    before = {0, 0, static_cast<int>(asked.width), static_cast<int>(asked.height)};
    if (visible) before = openingPlace();
    // Our own place is for where nobody manages the windows, and SDL3 has one for that itself.
    if (visible && standsOnSdl3()) before.x = before.y = static_cast<int>(SDL_WINDOWPOS_UNDEFINED);
    window = SDL_CreateWindow(title.c_str(), before.x, before.y, before.w, before.h,
                              SDL_WINDOW_OPENGL | SDL_WINDOW_ALLOW_HIGHDPI | SDL_WINDOW_RESIZABLE |
                                  SDL_WINDOW_HIDDEN);
    // This moves the window as well, so it comes before anybody else finds a place for it.
    if (window) SDL_SetWindowMinimumSize(window, SMALLEST_WIDTH, SMALLEST_HEIGHT);
    if (window && visible) {
        leavePlaceOpen(window);
        SDL_ShowWindow(window);
    }
    if (window) context = SDL_GL_CreateContext(window);
    if (context) SDL_GL_SetSwapInterval(visible ? 1 : 0);
}

// With EGL SDL draws eight bits a colour, also where the windows of an X server have more or fewer.
bool Window::Handle::isGarbled() const {
    return !std::strcmp(SDL_GetCurrentVideoDriver(), "x11") &&
           SDL_GetWindowPixelFormat(window) != SDL_PIXELFORMAT_RGB888;
}

Window::Window(const std::string& title, Size pixels, bool visible) {
    // SDL looks at the processor when it is first asked, and isn't safe from several threads then: half an
    // answer would leave the game without sound.
    SDL_SIMDGetAlignment();
    // Without a name SDL would take the bare console for a display, unless the player has said what to take.
    if (!visible || !isDisplayNamed())
        SDL_SetHintWithPriority(SDL_HINT_VIDEODRIVER, IN_MEMORY,
                                visible ? SDL_HINT_NORMAL : SDL_HINT_OVERRIDE);
    // Who keeps the screen from resting, and why, as the desktop shows it.
    SDL_SetHint(SDL_HINT_APP_NAME, title.c_str());
    SDL_SetHint(SDL_HINT_SCREENSAVER_INHIBIT_ACTIVITY_NAME, "正在游戏");
    SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
    // One finger must not arrive as a mouse too, nor the other way round.
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    // Who comes back from another window clicks where he means it.
    SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");
    SDL_SetHint(SDL_HINT_IME_SHOW_UI, "1");
    SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");
    SDL_SetHint(SDL_HINT_ANDROID_TRAP_BACK_BUTTON, "1");
    // A phone would turn a window that can be resized.
    SDL_SetHint(SDL_HINT_ORIENTATIONS, "LandscapeLeft LandscapeRight");
    // An X server without GLX, or with an indirect one, ends whoever asks for it: that comes last.
    for (const char* takesEgl : {"1", "0"}) {
        SDL_SetHint(SDL_HINT_VIDEO_X11_FORCE_EGL, takesEgl);
        handle = std::make_unique<Handle>(pixels);
        handle->open(title, visible);
        if (handle->context && !handle->isGarbled()) break;
    }
    if (!handle->window) fail("no window for OpenGL ES 2 (is Mesa's libEGL installed?)");
    if (!handle->context) fail("no OpenGL ES 2 (is Mesa's libGLESv2 installed?)");
    SDL_StopTextInput();
}

Window::~Window() = default;

Size Window::getPixels() const {
    return handle->pixels();
}

std::vector<InputEvent> Window::takeEvents() {
    std::vector<InputEvent> events;
    // Others may have let go of it.
    if (handle->isSecret) SDL_SetModState(static_cast<SDL_Keymod>(SDL_GetModState() | PAST_INPUT_METHOD));
    SDL_Event event;
    bool isCommanded = false;
    while (SDL_PollEvent(&event)) {
        // Whoever looks again is heard of first.
        handle->pause = 0;
        // Letters of other scripts are also written when Ctrl is held.
        if (event.type == SDL_TEXTINPUT && isCommanded) continue;
        isCommanded = event.type == SDL_KEYDOWN && isCommand(event.key.keysym) &&
                      !(event.key.keysym.sym & SDLK_SCANCODE_MASK);
        auto read = handle->read(event);
        if (!read) continue;
        // A good mouse tells a thousand times a second where it is.
        auto isMove = [](const InputEvent& one) { return one.kind == InputEvent::Kind::TouchMoved; };
        if (isMove(*read) && !events.empty() && isMove(events.back())) events.pop_back();
        events.push_back(std::move(*read));
    }
    // Whoever watches a battle touches nothing for a while.
    handle->isHidden() ? SDL_EnableScreenSaver() : SDL_DisableScreenSaver();
    return events;
}

void Window::present() {
    // Only the waiting counts, not the drawing.
    if (handle->pause) glFinish();
    handle->offered = SDL_GetTicks64();
    SDL_GL_SwapWindow(handle->window);
    const bool hasWaited = handle->canLetWait && SDL_GetTicks64() - handle->offered > LONG_WAIT;
    handle->pause = hasWaited ? std::clamp<uint64_t>(2 * handle->pause, 1, LONGEST_PAUSE) : 0;
}

bool Window::wantsFrame() const {
    return !handle->isCovered && SDL_GetTicks64() - handle->offered >= handle->pause;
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

// Phones have no other keys than those of their input method, and SDL3 asks that one first.
static bool canTypePastInputMethod() {
    return !SDL_HasScreenKeyboardSupport() && !standsOnSdl3();
}

void Window::placeTextInput(Rect place) {
    float density = handle->density(), top = handle->pixels().height - place.y - place.height;
    SDL_Rect rect{static_cast<int>(place.x / density), static_cast<int>(top / density),
                  static_cast<int>(place.width / density), static_cast<int>(place.height / density)};
    SDL_SetTextInputRect(&rect);
}

void Window::startTextInput(bool isSecret) {
    handle->isSecret = isSecret && canTypePastInputMethod();
    handle->isSecret ? void(SDL_EventState(SDL_TEXTINPUT, SDL_ENABLE)) : SDL_StartTextInput();
}

void Window::showKeyboard() {
    if (SDL_HasScreenKeyboardSupport()) SDL_StartTextInput();
}

void Window::stopTextInput() {
    SDL_StopTextInput();
    if (std::exchange(handle->isSecret, false))
        SDL_SetModState(static_cast<SDL_Keymod>(SDL_GetModState() & ~PAST_INPUT_METHOD));
}
