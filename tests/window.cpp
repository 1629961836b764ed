#include "platform/Window.h"
#include "base/lists.h"
#include "patiently.h"

#include <GLES3/gl3.h>
#include <gtest/gtest.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

namespace {

// Starts a display without a monitor, on which windows behave as on a real one.
class Screen {
public:
    // Starts the display server and waits for the number of its display.
    Screen() {
        int ready[2];
        if (pipe(ready)) return;
        server_ = fork();
        if (!server_) {  // the new process becomes the display server, and writes its number into the pipe
            execlp("Xvfb", "Xvfb", "-displayfd", std::to_string(ready[1]).c_str(), "-screen", "0", "1280x720x24",
                   "-nolisten", "tcp", nullptr);
            _exit(1);
        }
        close(ready[1]);
        char number[16] = ":";
        EXPECT_GT(read(ready[0], number + 1, sizeof number - 2), 0) << "Xvfb doesn't start";
        close(ready[0]);
        setenv("DISPLAY", std::string(number, strcspn(number, "\n")).c_str(), 1);
        setenv("SDL_VIDEODRIVER", "x11", 1);
        setenv("DBUS_SESSION_BUS_ADDRESS", "disabled:", 1);  // no desktop services are needed
    }
    ~Screen() {
        setenv("SDL_VIDEODRIVER", "offscreen", 1);
        kill(server_, SIGTERM);
        waitpid(server_, nullptr, 0);
    }

private:
    pid_t server_ = 0;
};

// Waits for an event of this kind. Returns false if it doesn't arrive.
bool waitFor(Window& window, Input::Kind kind) {
    auto isIt = [&](const Input& input) { return input.kind == kind; };
    return patiently([&] { return any(window.poll(), isIt); }, [] {});
}

// The window sends events through the system's queue, and they must arrive unchanged.
TEST(DeviceWindow, WhatHappensComesBackAsItWas) {
    Window window("test", 640, 360);
    window.poll();
    const std::string line = "一行很长的文字，比一个事件能装下的还要长";
    const std::vector<Input> sent = {{Input::Press, 2, 64, 36},
                                     {Input::Move, 0, 320, 180},
                                     {Input::Release, 0, 10, 350},
                                     {Input::RightClick, 0, 20, 40},
                                     {Input::Wheel, 0, 0, -1},
                                     {.kind = Input::KeyDown, .key = Key('W'), .control = true},
                                     {.kind = Input::KeyUp, .key = Key::Back},
                                     {.kind = Input::Composing, .text = line},
                                     {Input::Background},
                                     {Input::Foreground},
                                     {Input::Quit}};
    for (const Input& input : sent) window.happen(input);
    std::vector<Input> received = window.poll();
    ASSERT_EQ(received.size(), sent.size());
    for (size_t i = 0; i < sent.size(); ++i) {
        EXPECT_EQ(received[i].kind, sent[i].kind) << i;
        EXPECT_EQ(received[i].finger, sent[i].finger) << i;
        EXPECT_NEAR(received[i].x, sent[i].x, 0.01) << i;
        EXPECT_NEAR(received[i].y, sent[i].y, 0.01) << i;
        EXPECT_EQ(received[i].key, sent[i].key) << i;
        EXPECT_EQ(received[i].control, sent[i].control) << i;
        EXPECT_EQ(received[i].text, sent[i].text) << i;
    }
    window.happen({.kind = Input::Press, .control = true});
    EXPECT_TRUE(window.poll().at(0).control) << "the control key is held during the click";
    window.happen({.kind = Input::Text, .text = line});
    std::string typed;
    for (const Input& input : window.poll()) typed += input.text;
    EXPECT_EQ(typed, line);
}

// Resizes a real window, checks that it is drawn up to its new corner, and copies a text.
TEST(DeviceWindow, ResizesOnAScreenAndSharesItsClipboard) {
    Screen screen;
    Window window("test", 640, 360);
    window.poll();
    window.resize(1000, 500);
    EXPECT_TRUE(waitFor(window, Input::Resize));
    EXPECT_EQ(window.width(), 1000);
    EXPECT_EQ(window.height(), 500);
    window.present();
    glClearColor(0, 1, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT);
    uint8_t corner[4] = {};
    glReadPixels(999, 499, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, corner);
    EXPECT_EQ(corner[1], 255) << "the new part of the window is drawn, too";
    EXPECT_FALSE(window.center(100000, 360));
    EXPECT_TRUE(window.center(640, 360));
    EXPECT_TRUE(waitFor(window, Input::Resize));
    EXPECT_EQ(window.width(), 640);
    window.clipboard("剑");
    EXPECT_EQ(window.clipboard(), "剑");
}

}  // namespace
