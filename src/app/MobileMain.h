#pragma once
#include "base/owner.h"
#include "base/value.h"
#include "engine/core/Engine3D.h"
#include "engine/io/IO.h"
#include "platform/Window.h"

class WebMain;

// The program: owns the window and the engine, and runs all work of a frame in its order.
class MobileMain {
public:
    // If the game can't start, throws an exception whose text can be shown to the player.
    explicit MobileMain(const Value& launchParameters);
    ~MobileMain();

    // Runs one frame. `milliseconds` is the time since the program's start. Returns false when the game is to end.
    bool frame(double milliseconds);

    // Adapts the canvas to the current size of the window.
    void measure();

    Window window;
    BasicEngine3D engine;
    IO io;
    std::shared_ptr<WebMain> web;

private:
    bool handle(const Input& input);
    void draw();
};

// Reads the launch parameters from command line arguments such as "width=800". An argument without "=" gets the value
// "true".
Value readLaunchParameters(int count, char** arguments);
