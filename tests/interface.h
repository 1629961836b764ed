#pragma once
#include "pictures.h"
#include "velm/DialogManager.h"
#include "velm/StageObj.h"
#include "velm/TipManager.h"
#include "velm/UI3D.h"

// The interface on a small engine of its own, with skins drawn in memory, operated as a person would.
struct Interface : Pictures {
    explicit Interface(int width = 1280, int height = 720);
    ~Interface() override;

    // One frame of the game: what happened, timers, what was put off, drawing.
    void frame(int count = 1);
    void press(double x, double y, int finger = 1);
    void move(double x, double y, int finger = 1);
    void release(double x, double y, int finger = 1);
    void tap(double x, double y);    // he looks first: what takes none yet gets another one
    void tap(const UIBase3D& part);  // in its middle
    // Along a line, a frame for each step.
    void drag(DevicePoint from, DevicePoint to, int steps = 10);
    void type(const std::string& text);
    void key(Key key, bool shift = false, bool control = false);

    UIBase3D& screen;
    DialogManager& dialogs;
    void happen(const Input& input);
    void resize(int width, int height);

private:
    UIBase3D& setUp();
};
