#pragma once
#include "velm/UIBase3D.h"

class Image;
class TextField;

// What a frame costs, in a corner of the screen. It counts frames also while it is hidden.
class Stats : public UIBase3D {
public:
    Stats();

private:
    void count();
    std::string describe() const;

    Image& ground_;
    TextField& lines_;
    int fps = 0, fpsCounter = 0;
    double lastTime = -10000;
    int maxMem = 0;
};
