#pragma once
#include "velm/UIBase3D.h"

class Image;
class TextField;

// What a frame costs. It counts frames also while it is hidden.
class Stats : public UIBase3D {
public:
    enum Form { Corner, Panel };  // white on the picture, out of reach; on white paper, to be dragged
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
