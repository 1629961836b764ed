#pragma once
#include "base/owner.h"
#include "base/value.h"
#include "engine/core/Engine3D.h"
#include "engine/io/IO.h"
#include "platform/Window.h"

class WebMain;

// The program: its window, and the order of work in a frame.
class MobileMain {
public:
    // Throws a sentence for the player when the game can't start.
    explicit MobileMain(const Value& launchParameters);
    ~MobileMain();

    // One frame, at this time since the program's start. False when the player has closed the window.
    bool frame(double milliseconds);

    // The canvas takes over the window's size.
    void measure();

    Window window;
    BasicEngine3D engine;
    IO io;
    std::shared_ptr<WebMain> web;

private:
    bool handle(const Input& input);
    void draw();
};

// key=value arguments, as the platform would hand them over.
Value readLaunchParameters(int count, char** arguments);
