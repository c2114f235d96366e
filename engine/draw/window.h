#pragma once

#include "engine/base/geometry.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

// What the player does: touches (a mouse is one finger), keys and typed text.
struct InputEvent {
    enum class Kind {
        TouchBegan,
        TouchMoved,
        TouchEnded,
        FocusLost,
        Wheel,
        Text,
        Composing,
        Key,
        Back,
        Resized,
        Quit
    };
    Kind kind;
    // Where, in pixels of the window from its lower left corner.
    Vec2 point{};
    // Typed characters, the unfinished word of an input method, or the key's name ("Backspace", "Return",
    // "Left"). Ctrl with C, X, V and A comes as "Copy", "Cut", "Paste" and "Select".
    std::string text{};
    // How far a wheel was turned, in notches: up and to the right are above 0.
    Vec2 notches{};
};

// The window with its OpenGL ES context; without a display it draws into memory. On a desktop the player may
// resize it, and F11 fills the screen with it.
class Window {
public:
    // Fails with an Error that says what is missing.
    Window(const std::string& title, Size pixels, bool visible);
    ~Window();

    Size getPixels() const;
    // Hands over what happened since the last call.
    std::vector<InputEvent> takeEvents();
    // Shows what was drawn.
    void present();
    // Whether somebody may see the next frame. Where not, nothing may be drawn: a phone shows another
    // program, or the window is minimised.
    bool wantsFrame() const;

    // What the player has copied, here or in another program.
    std::string getClipboard() const;
    void setClipboard(const std::string& text);

    // Opens and closes text input (the phone's keyboard, the desktop's input method), which stands beside the
    // place that it was told last. A secret is typed past the input method, which would show it.
    void placeTextInput(Rect place);
    void startTextInput(bool isSecret);
    // Shows a phone's keyboard that the player has put away meanwhile.
    void showKeyboard();
    void stopTextInput();

private:
    struct Handle;
    std::unique_ptr<Handle> handle;
};

// Where a window opens: the corner of its frame, from the display's upper left one, and its size without the
// frame. It lies in the middle of the room that panels leave and has the display's shape, so that no bands
// are left when it fills the screen, unless that is narrower. On dense displays it is larger than asked, and
// smaller where there is no room. Whoever manages the windows finds a place of his own for that size.
Rect openingPlace(Size asked, Size display, Rect room);

// Where a picture of that shape lies in a window: in the middle, as large as it fits.
Rect fitted(Size shape, Size window);
