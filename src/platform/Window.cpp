#include "platform/Window.h"

#include "base/number.h"

#include <malloc.h>
#include <SDL.h>

#include <optional>
#include <stdexcept>

struct Window::Device {
    SDL_Window* window = nullptr;
    SDL_GLContext context = nullptr;
    // Tells whether the context was lost. Null if the driver has no such function.
    unsigned (*resetStatus)() = nullptr;
    SDL_Cursor* cursors[2] = {};  // the usual mouse pointer, and the one for buttons

    ~Device() {
        for (SDL_Cursor* cursor : cursors) SDL_FreeCursor(cursor);
        if (context) SDL_GL_DeleteContext(context);
        if (window) SDL_DestroyWindow(window);
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
    }

    // Makes a context that reports when it is lost. If the driver can't do that, makes one that doesn't.
    bool makeContext() {
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_FLAGS, SDL_GL_CONTEXT_ROBUST_ACCESS_FLAG);
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_RESET_NOTIFICATION, SDL_GL_CONTEXT_RESET_LOSE_CONTEXT);
        context = SDL_GL_CreateContext(window);
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_FLAGS, 0);
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_RESET_NOTIFICATION, SDL_GL_CONTEXT_RESET_NO_NOTIFICATION);
        if (!context) context = SDL_GL_CreateContext(window);
        findResetStatus();
        constexpr int waitForScreen = 1;  // present() then shows at most as many frames as the screen can show
        if (context) SDL_GL_SetSwapInterval(waitForScreen);
        return context;
    }
    void findResetStatus() {
        resetStatus = nullptr;
        for (auto [extension, function] : {std::pair("GL_KHR_robustness", "glGetGraphicsResetStatusKHR"),
                                           std::pair("GL_EXT_robustness", "glGetGraphicsResetStatusEXT")})
            if (context && !resetStatus && SDL_GL_ExtensionSupported(extension))
                resetStatus = reinterpret_cast<unsigned (*)()>(SDL_GL_GetProcAddress(function));
    }
};

namespace {

// Keys that have another number in the game than in the system.
struct KeyPair {
    SDL_Keycode device;
    Key key;
};
constexpr KeyPair keys[] = {
    {SDLK_BACKSPACE, Key::Backspace}, {SDLK_TAB, Key::Tab},           {SDLK_RETURN, Key::Enter},
    {SDLK_KP_ENTER, Key::Enter},      {SDLK_LSHIFT, Key::Shift},      {SDLK_RSHIFT, Key::Shift},
    {SDLK_LCTRL, Key::Control},       {SDLK_RCTRL, Key::Control},     {SDLK_ESCAPE, Key::Escape},
    {SDLK_PAGEUP, Key::PageUp},       {SDLK_PAGEDOWN, Key::PageDown}, {SDLK_END, Key::End},
    {SDLK_HOME, Key::Home},           {SDLK_LEFT, Key::Left},         {SDLK_UP, Key::Up},
    {SDLK_RIGHT, Key::Right},         {SDLK_DOWN, Key::Down},         {SDLK_DELETE, Key::Delete},
    {SDLK_AC_BACK, Key::Back},
};

Key keyOf(SDL_Keycode device) {
    for (const KeyPair& pair : keys)
        if (pair.device == device) return pair.key;
    if (device >= SDLK_a && device <= SDLK_z) return static_cast<Key>(device - 'a' + 'A');
    if (device >= SDLK_F1 && device <= SDLK_F12) return static_cast<Key>(device - SDLK_F1 + static_cast<int>(Key::F1));
    return device < 128 ? static_cast<Key>(device) : Key::None;
}

SDL_Keycode deviceKeyOf(Key key) {
    for (const KeyPair& pair : keys)
        if (pair.key == key) return pair.device;
    auto code = static_cast<int>(key);
    if (code >= 'A' && code <= 'Z') return code - 'A' + 'a';
    if (code >= static_cast<int>(Key::F1) && code <= static_cast<int>(Key::F12))
        return SDLK_F1 + code - static_cast<int>(Key::F1);
    return code;
}

// The system's events for the window and for the whole game, and the kinds of Input that they become. On a computer the
// game counts as being in the background while its window is minimised.
struct Notice {
    Input::Kind kind;
    uint32_t type;
    uint8_t window = 0;  // which of the SDL_WINDOWEVENTs; 0 for events of other types
};
constexpr Notice notices[] = {
    {Input::Resize, SDL_WINDOWEVENT, SDL_WINDOWEVENT_SIZE_CHANGED},
    {Input::Activate, SDL_WINDOWEVENT, SDL_WINDOWEVENT_FOCUS_GAINED},
    {Input::Deactivate, SDL_WINDOWEVENT, SDL_WINDOWEVENT_FOCUS_LOST},
    {Input::Background, SDL_WINDOWEVENT, SDL_WINDOWEVENT_MINIMIZED},
    {Input::Background, SDL_APP_WILLENTERBACKGROUND},
    {Input::Foreground, SDL_WINDOWEVENT, SDL_WINDOWEVENT_RESTORED},
    {Input::Foreground, SDL_APP_DIDENTERFOREGROUND},
    {Input::Quit, SDL_QUIT},
};

const Notice* noticeOf(const SDL_Event& event) {
    for (const Notice& notice : notices)
        if (notice.type == event.type && (!notice.window || notice.window == event.window.event)) return &notice;
    return nullptr;
}

SDL_Event noticeEvent(Input::Kind kind) {
    SDL_Event event{};
    const Notice& notice = *std::ranges::find(notices, kind, &Notice::kind);
    event.type = notice.type;
    if (notice.window) event.window.event = notice.window;
    return event;
}

// Sends a text in several events, because one event can hold only 31 bytes.
void pushText(const std::string& text) {
    SDL_Event event{};
    event.type = SDL_TEXTINPUT;
    for (size_t sent = 0, copied = 1; sent < text.size() && copied; sent += copied) {
        copied = SDL_utf8strlcpy(event.text.text, text.c_str() + sent, sizeof event.text.text);
        SDL_PushEvent(&event);
    }
}

// On displays with a high resolution the system counts the window's size in points, which are several pixels wide.
float pixelsPerPoint(SDL_Window* window) {
    int points = 1, pixels = 1;
    SDL_GetWindowSize(window, &points, nullptr);
    SDL_GL_GetDrawableSize(window, &pixels, nullptr);
    return static_cast<float>(pixels) / static_cast<float>(points);
}

// The next functions convert events of the system into an Input. The system tells the place of the mouse in points, and
// that of a finger as fractions of the window.
Input mouseInput(Input::Kind kind, int x, int y, float scale) {
    Input input{.kind = kind, .x = static_cast<float>(x) * scale, .y = static_cast<float>(y) * scale};
    input.shift = SDL_GetModState() & KMOD_SHIFT;
    input.control = SDL_GetModState() & KMOD_CTRL;
    return input;
}

Input fingerInput(Input::Kind kind, const SDL_TouchFingerEvent& event, SDL_Window* window) {
    int width = 0, height = 0;
    SDL_GL_GetDrawableSize(window, &width, &height);
    return {.kind = kind,
            .finger = static_cast<int>(event.fingerId) + 1,  // 0 is the mouse
            .x = event.x * static_cast<float>(width),
            .y = event.y * static_cast<float>(height)};
}

Input keyInput(Input::Kind kind, const SDL_KeyboardEvent& event) {
    Input input{.kind = kind, .key = keyOf(event.keysym.sym)};
    input.shift = event.keysym.mod & KMOD_SHIFT;
    input.control = event.keysym.mod & KMOD_CTRL;
    return input;
}

// For texts that the program has to free.
Input ownedTextInput(Input::Kind kind, char* text) {
    Input input{.kind = kind, .text = text};
    SDL_free(text);
    return input;
}

// The result is empty for events that the game doesn't need.
std::optional<Input> inputOf(const SDL_Event& event, SDL_Window* window, float scale) {
    const SDL_MouseButtonEvent& button = event.button;
    bool isLeft = button.button == SDL_BUTTON_LEFT, isRight = button.button == SDL_BUTTON_RIGHT;
    switch (event.type) {
        case SDL_FINGERDOWN: return fingerInput(Input::Press, event.tfinger, window);
        case SDL_FINGERMOTION: return fingerInput(Input::Move, event.tfinger, window);
        case SDL_FINGERUP: return fingerInput(Input::Release, event.tfinger, window);
        case SDL_MOUSEBUTTONDOWN:
            if (isLeft) return mouseInput(Input::Press, button.x, button.y, scale);
            if (isRight) return mouseInput(Input::RightClick, button.x, button.y, scale);
            return std::nullopt;
        case SDL_MOUSEBUTTONUP:
            if (isLeft) return mouseInput(Input::Release, button.x, button.y, scale);
            return std::nullopt;
        case SDL_MOUSEMOTION: return mouseInput(Input::Move, event.motion.x, event.motion.y, scale);
        case SDL_MOUSEWHEEL: return Input{.kind = Input::Wheel, .x = event.wheel.preciseX, .y = event.wheel.preciseY};
        case SDL_KEYDOWN: return keyInput(Input::KeyDown, event.key);
        case SDL_KEYUP: return keyInput(Input::KeyUp, event.key);
        case SDL_TEXTINPUT: return Input{.kind = Input::Text, .text = event.text.text};
        case SDL_TEXTEDITING: return Input{.kind = Input::Composing, .text = event.edit.text};
        case SDL_TEXTEDITING_EXT: return ownedTextInput(Input::Composing, event.editExt.text);
        case SDL_DROPFILE: return ownedTextInput(Input::Opened, event.drop.file);
        default: break;
    }
    const Notice* notice = noticeOf(event);
    return notice ? std::optional(Input{.kind = notice->kind}) : std::nullopt;
}

// The next functions do the opposite, for Window::happen().
SDL_Event fingerEvent(SDL_EventType type, const Input& input, SDL_Window* window) {
    int width = 0, height = 0;
    SDL_GL_GetDrawableSize(window, &width, &height);
    SDL_Event event{};
    event.type = type;
    event.tfinger.fingerId = input.finger - 1;
    event.tfinger.x = input.x / static_cast<float>(width);
    event.tfinger.y = input.y / static_cast<float>(height);
    return event;
}

int modifiersOf(const Input& input) { return (input.shift ? KMOD_LSHIFT : 0) | (input.control ? KMOD_LCTRL : 0); }

// The mouse events have no modifiers of their own, so mouseInput() asks for the present ones. These are set here.
SDL_Event buttonEvent(SDL_EventType type, uint8_t button, const Input& input, float scale) {
    SDL_SetModState(static_cast<SDL_Keymod>(modifiersOf(input)));
    SDL_Event event{};
    event.type = type;
    event.button.button = button;
    event.button.x = toInt(input.x / scale);
    event.button.y = toInt(input.y / scale);
    return event;
}

SDL_Event motionEvent(const Input& input, float scale) {
    SDL_Event event{};
    event.type = SDL_MOUSEMOTION;
    event.motion.x = toInt(input.x / scale);
    event.motion.y = toInt(input.y / scale);
    return event;
}

SDL_Event wheelEvent(const Input& input) {
    SDL_Event event{};
    event.type = SDL_MOUSEWHEEL;
    event.wheel.preciseX = input.x;
    event.wheel.preciseY = input.y;
    return event;
}

SDL_Event keyEvent(SDL_EventType type, const Input& input) {
    SDL_Event event{};
    event.type = type;
    event.key.keysym.sym = deviceKeyOf(input.key);
    event.key.keysym.mod = static_cast<uint16_t>(modifiersOf(input));
    return event;
}

SDL_Event composingEvent(const std::string& text) {
    SDL_Event event{};
    event.type = SDL_TEXTEDITING_EXT;
    event.editExt.text = SDL_strdup(text.c_str());
    return event;
}

SDL_Event openedEvent(const std::string& address) {
    SDL_Event event{};
    event.type = SDL_DROPFILE;
    event.drop.file = SDL_strdup(address.c_str());
    return event;
}

SDL_Event eventOf(const Input& input, SDL_Window* window) {
    float scale = pixelsPerPoint(window);
    bool isMouse = input.finger == 0;
    switch (input.kind) {
        case Input::Press:
            if (isMouse) return buttonEvent(SDL_MOUSEBUTTONDOWN, SDL_BUTTON_LEFT, input, scale);
            return fingerEvent(SDL_FINGERDOWN, input, window);
        case Input::Release:
            if (isMouse) return buttonEvent(SDL_MOUSEBUTTONUP, SDL_BUTTON_LEFT, input, scale);
            return fingerEvent(SDL_FINGERUP, input, window);
        case Input::Move: return isMouse ? motionEvent(input, scale) : fingerEvent(SDL_FINGERMOTION, input, window);
        case Input::RightClick: return buttonEvent(SDL_MOUSEBUTTONDOWN, SDL_BUTTON_RIGHT, input, scale);
        case Input::Wheel: return wheelEvent(input);
        case Input::KeyDown: return keyEvent(SDL_KEYDOWN, input);
        case Input::KeyUp: return keyEvent(SDL_KEYUP, input);
        case Input::Composing: return composingEvent(input.text);
        case Input::Opened: return openedEvent(input.text);
        default: return noticeEvent(input.kind);
    }
}

// Keeps freed memory in the program. The next frame needs it again, and getting it from the system takes long.
void keepFreedMemory() {
    mallopt(M_MMAP_THRESHOLD, 32 << 20);
    mallopt(M_TRIM_THRESHOLD, 64 << 20);
}

void setHints() {
    // A touch of the screen must not send mouse events as well, and the mouse must not send events of a finger.
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    SDL_SetHint(SDL_HINT_ORIENTATIONS, "LandscapeLeft LandscapeRight");
    SDL_SetHint(SDL_HINT_IME_SHOW_UI, "1");
    SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");  // otherwise an input method can compose only ten characters
}

// Says which drawing context the next window gets: OpenGL ES 3.0 with depth and stencil, and without alpha.
void chooseContext() {
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    SDL_GL_SetAttribute(SDL_GL_ALPHA_SIZE, 0);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 24);
    SDL_GL_SetAttribute(SDL_GL_STENCIL_SIZE, 8);
}

}  // namespace

Window::Window(const std::string& title, int width, int height) : device_(std::make_unique<Device>()) {
    auto failed = [](const char* what) {
        throw std::runtime_error(std::string(what) + " (" + SDL_GetError() + "). The game needs OpenGL ES 3.0.");
    };
    keepFreedMemory();
    setHints();
    if (SDL_InitSubSystem(SDL_INIT_VIDEO)) failed("No display could be opened");
    chooseContext();
    device_->window = SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height,
                                       SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
    if (!device_->window) failed("No window could be opened");
    if (!device_->makeContext()) failed("No drawing context could be made");
    SDL_StopTextInput();  // the library starts it by itself
}

Window::~Window() = default;

std::vector<Input> Window::poll() {
    std::vector<Input> inputs;
    float scale = pixelsPerPoint(device_->window);
    SDL_Event event;
    while (SDL_PollEvent(&event)) {
        std::optional<Input> input = inputOf(event, device_->window, scale);
        if (input) inputs.push_back(*std::move(input));
    }
    return inputs;
}

void Window::happen(const Input& input) {
    if (input.kind == Input::Text) return pushText(input.text);
    SDL_Event event = eventOf(input, device_->window);
    SDL_PushEvent(&event);
}

void Window::present() { SDL_GL_SwapWindow(device_->window); }

bool Window::isContextLost() const {
    return !device_->context || (device_->resetStatus && device_->resetStatus() != 0);
}

bool Window::renewContext() {
    loseContext();
    return device_->makeContext();
}

void Window::loseContext() {
    if (device_->context) SDL_GL_DeleteContext(std::exchange(device_->context, nullptr));
}

int Window::width() const {
    int width = 0;
    SDL_GL_GetDrawableSize(device_->window, &width, nullptr);
    return width;
}

int Window::height() const {
    int height = 0;
    SDL_GL_GetDrawableSize(device_->window, nullptr, &height);
    return height;
}

void Window::resize(int width, int height) { SDL_SetWindowSize(device_->window, width, height); }

bool Window::center(int width, int height) {
    SDL_Rect screen{};
    int display = SDL_GetWindowDisplayIndex(device_->window);
    if (SDL_GetDisplayBounds(display, &screen) || width > screen.w || height > screen.h) return false;
    resize(width, height);
    SDL_SetWindowPosition(device_->window, SDL_WINDOWPOS_CENTERED_DISPLAY(display),
                          SDL_WINDOWPOS_CENTERED_DISPLAY(display));
    return true;
}

void Window::startTextInput(int x, int y, int width, int height) {
    float scale = pixelsPerPoint(device_->window);
    auto points = [scale](int pixels) { return toInt(static_cast<float>(pixels) / scale); };
    SDL_Rect place{points(x), points(y), points(width), points(height)};
    SDL_SetTextInputRect(&place);
    SDL_StartTextInput();
}

void Window::stopTextInput() { SDL_StopTextInput(); }

std::string Window::clipboard() const {
    char* text = SDL_GetClipboardText();
    std::string copy = text ? text : "";
    SDL_free(text);
    return copy;
}

void Window::clipboard(const std::string& text) { SDL_SetClipboardText(text.c_str()); }

void Window::buttonCursor(bool on) {
    SDL_Cursor*& shape = device_->cursors[on];
    if (!shape) shape = SDL_CreateSystemCursor(on ? SDL_SYSTEM_CURSOR_HAND : SDL_SYSTEM_CURSOR_ARROW);
    SDL_SetCursor(shape);
}

void Window::alert(const std::string& title, const std::string& sentence) {
    SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_ERROR, title.c_str(), sentence.c_str(), nullptr);
}
