#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

// The numbers of the keys. A letter or digit has the code of its character, letters that of the capital one: 'A' is 65.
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
    Back = 0x1000016  // the back button of a phone
};

// An event from the player or the system. Places are in pixels of the window, from its upper left corner.
struct Input {
    enum Kind : uint8_t {
        // A finger touches the screen, moves, or leaves it. The mouse is finger 0, and sends Move even while no button
        // is pressed.
        Press,
        Move,
        Release,
        RightClick,
        Wheel,  // `y` is the number of notches, positive upwards
        KeyDown,
        KeyUp,
        Text,       // `text` was typed, pasted or chosen from an input method
        Composing,  // an input method shows `text`, which the player hasn't confirmed yet
        Resize,
        Activate,    // the window has got the keyboard's focus
        Deactivate,  // the window has lost the keyboard's focus
        Background,  // the window was minimised, or the player has switched to another app
        Foreground,  // the opposite of Background
        Opened,      // `text` is an address that the system has opened with the game
        Quit
    };
    Kind kind;
    int finger = 0;
    float x = 0, y = 0;
    Key key = Key::None;
    bool shift = false, control = false;
    std::string text;
};

// The game's window with its OpenGL ES 3.0 context. Without a display it is drawn in memory. As long as the window
// exists the device doesn't switch its screen off.
class Window {
public:
    // Throws an error with a message for the player if there is no such context.
    Window(const std::string& title, int width, int height);
    ~Window();

    // All events since the last call.
    std::vector<Input> poll();
    // Simulates an event, for tests: the next poll() returns it like a real one.
    void happen(const Input& input);
    // Shows on the screen what was drawn.
    void present();

    // Whether the drawing context was lost together with all textures and buffers, for example because the graphics
    // driver was reset.
    bool isContextLost() const;
    // Makes a new drawing context. Returns false if that isn't possible yet.
    bool renewContext();
    // Deletes the drawing context. Tests simulate a lost context with it.
    void loseContext();

    int width() const;
    int height() const;
    void resize(int width, int height);
    // Resizes the window and moves it to the middle of the screen. Returns false if the screen is too small.
    bool center(int width, int height);

    // Opens the screen's keyboard or the input method. The rectangle is the place of the text cursor in pixels. The
    // suggestions of the input method are shown next to it.
    void startTextInput(int x, int y, int width, int height);
    void stopTextInput();
    std::string clipboard() const;
    void clipboard(const std::string& text);
    void buttonCursor(bool on);  // gives the mouse pointer the shape of a hand, or the usual shape

    // Shows an error message, for example when the game can't start. It needs neither the game's window nor its files.
    // Returns when the player has closed the message.
    static void alert(const std::string& title, const std::string& sentence);

private:
    struct Device;
    std::unique_ptr<Device> device_;
};
