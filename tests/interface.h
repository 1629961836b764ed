#pragma once
#include "pictures.h"
#include "velm/DialogManager.h"
#include "velm/StageObj.h"
#include "velm/TipManager.h"
#include "velm/UI3D.h"

// The components of the interface without a game. Their pictures are simple ones that the test draws itself. The test
// taps, drags and types as a player would. Each of these actions also runs a frame.
struct Interface : Pictures {
    explicit Interface(int width = 1280, int height = 720);
    ~Interface() override;

    // Runs frames: each handles the input and the timers, updates the components and draws them.
    void frame(int count = 1);
    void press(double x, double y, int finger = 1);
    void move(double x, double y, int finger = 1);
    void release(double x, double y, int finger = 1);
    // Taps a place. A component that has just appeared takes no tap yet: then this waits half a second and taps again.
    void tap(double x, double y);
    void tap(const UIBase3D& part);  // taps the middle of a component
    // Moves a finger along a line, with a frame for each step.
    void drag(DevicePoint from, DevicePoint to, int steps = 10);
    void type(const std::string& text);
    void key(Key key, bool shift = false, bool control = false);

    UIBase3D& screen;        // tests add their components here
    DialogManager& dialogs;  // the windows
    void happen(const Input& input);
    void resize(int width, int height);  // changes the size of the display

private:
    UIBase3D& setUp();
};
