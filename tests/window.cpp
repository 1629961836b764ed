#include "platform/Window.h"
#include "base/lists.h"
#include "patiently.h"

#include <GLES3/gl3.h>
#include <gtest/gtest.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

namespace {

// A screen without a monitor, on which windows are real.
class Screen {
public:
    Screen() {
        int ready[2];
        if (pipe(ready)) return;
        server_ = fork();
        if (!server_) {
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
        setenv("DBUS_SESSION_BUS_ADDRESS", "disabled:", 1);  // else a desktop's services are started for this window
    }
    ~Screen() {
        setenv("SDL_VIDEODRIVER", "offscreen", 1);
        kill(server_, SIGTERM);
        waitpid(server_, nullptr, 0);
    }

private:
    pid_t server_ = 0;
};

bool comes(Window& window, Input::Kind kind) {
    auto isIt = [&](const Input& input) { return input.kind == kind; };
    return patiently([&] { return any(window.poll(), isIt); }, [] {});
}

TEST(DeviceWindow, WhatHappensComesBackAsItWas) {
    Window window("test", 640, 360);
    window.poll();
    const std::string line = "一行很长的文字，比一个事件能装下的还要长";
    const std::vector<Input> done = {{Input::Press, 2, 64, 36},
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
    for (const Input& input : done) window.happen(input);
    std::vector<Input> came = window.poll();
    ASSERT_EQ(came.size(), done.size());
    for (size_t i = 0; i < done.size(); ++i) {
        EXPECT_EQ(came[i].kind, done[i].kind) << i;
        EXPECT_EQ(came[i].finger, done[i].finger) << i;
        EXPECT_NEAR(came[i].x, done[i].x, 0.01) << i;
        EXPECT_NEAR(came[i].y, done[i].y, 0.01) << i;
        EXPECT_EQ(came[i].key, done[i].key) << i;
        EXPECT_EQ(came[i].control, done[i].control) << i;
        EXPECT_EQ(came[i].text, done[i].text) << i;
    }
    window.happen({.kind = Input::Press, .control = true});
    EXPECT_TRUE(window.poll().at(0).control) << "held while he clicks";
    window.happen({.kind = Input::Text, .text = line});
    std::string typed;
    for (const Input& input : window.poll()) typed += input.text;
    EXPECT_EQ(typed, line);
}

TEST(DeviceWindow, ResizesOnAScreenAndSharesItsClipboard) {
    Screen screen;
    Window window("test", 640, 360);
    window.poll();
    window.resize(1000, 500);
    EXPECT_TRUE(comes(window, Input::Resize));
    EXPECT_EQ(window.width(), 1000);
    EXPECT_EQ(window.height(), 500);
    window.present();
    glClearColor(0, 1, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT);
    uint8_t corner[4] = {};
    glReadPixels(999, 499, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, corner);
    EXPECT_EQ(corner[1], 255) << "the picture has grown with the window";
    EXPECT_FALSE(window.center(100000, 360));
    EXPECT_TRUE(window.center(640, 360));
    EXPECT_TRUE(comes(window, Input::Resize));
    EXPECT_EQ(window.width(), 640);
    window.clipboard("剑");
    EXPECT_EQ(window.clipboard(), "剑");
}

}  // namespace
