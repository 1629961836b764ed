#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

// Keys as the game numbers them: letters and digits by their capital character.
enum class Key : int32_t {
    None = 0,
    Backspace = 8,
    Tab = 9,
    Enter = 13,
    Shift = 16,
    Control = 17,
    Escape = 27,
    Space = 32,
    PageUp = 33,
    PageDown = 34,
    End = 35,
    Home = 36,
    Left = 37,
    Up = 38,
    Right = 39,
    Down = 40,
    Delete = 46,
    F1 = 112,
    F12 = 123,
    Back = 0x1000016  // of the phone
};

// What a person or the system did. Places are in device pixels, y down.
struct Input {
    enum Kind : uint8_t {
        Press,
        Move,
        Release,     // a finger; the mouse is finger 0, and moves also while it isn't pressed
        RightClick,  // of the mouse
        Wheel,       // y: notches, up is positive
        KeyDown,
        KeyUp,
        Text,       // typed, pasted or chosen from an input method
        Composing,  // what an input method shows until it is chosen
        Resize,
        Activate,
        Deactivate,
        Background,
        Foreground,
        Opened,  // text: an address that the system hands over, since it is the game's
        Quit
    };
    Kind kind;
    int finger = 0;
    float x = 0, y = 0;
    Key key = Key::None;
    bool shift = false, control = false;
    std::string text;
};

// The window on the screen, or a picture in memory where there is no display, with an OpenGL ES 3.0 context. While it
// is open the screen stays awake.
class Window {
public:
    // Throws a sentence for the player when there is no such context.
    Window(const std::string& title, int width, int height);
    ~Window();

    // All that happened since the last call.
    std::vector<Input> poll();
    // As though it had happened: it comes back from poll() like the real thing.
    void happen(const Input& input);
    void present();

    // Whether all that was drawn with is gone, as after a reset of the device's driver.
    bool isContextLost() const;
    // Begins anew. False as long as the device can't.
    bool renewContext();
    // As though it had happened.
    void loseContext();

    int width() const;
    int height() const;
    void resize(int width, int height);
    // In the middle of the screen. False when there is no room for it.
    bool center(int width, int height);

    // Opens the keyboard or input method, with its candidates beside this place.
    void startTextInput(int x, int y, int width, int height);
    void stopTextInput();
    std::string clipboard() const;
    void clipboard(const std::string& text);
    void buttonCursor(bool on);  // the mouse has the shape for what can be pressed

    // Says why the game can't start, without a window or files of its own. Returns when the player has read it.
    static void alert(const std::string& title, const std::string& sentence);

private:
    struct Device;
    std::unique_ptr<Device> device_;
};
