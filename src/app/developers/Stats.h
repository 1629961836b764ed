#pragma once
#include "velm/UIBase3D.h"

class Image;
class TextField;

// Shows the frame rate, memory, drawn triangles and similar numbers. The frames are also counted while it is hidden.
class Stats : public UIBase3D {
public:
    enum Form {
        Corner,  // white text on the picture, which takes no taps
        Panel,   // black text on white ground, which can be dragged
    };
    explicit Stats(Form form = Corner);

private:
    using Lines = std::vector<std::pair<const char*, std::string>>;
    void count();
    Lines corner() const;
    Lines panel() const;
    void keepWithin();

    Form form_;
    Image& ground_;
    TextField& lines_;
    int fps = 0, fpsCounter = 0;
    double lastTime = -10000;
    int maxMem = 0;
};
