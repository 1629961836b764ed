#pragma once
#include "velm/UIBase3D.h"

#include <vector>

class UIClip;

// A number that rolls in from the right, one digit after the other.
class ShuziGunDong : public UIBase3D {
public:
    // Digits like this one, which the layout has for a sample and which goes.
    explicit ShuziGunDong(UIClip& sample) { setClip(sample); }
    ShuziGunDong() = default;  // for scripts, which give it then
    void setClip(UIClip& sample);

    // Each digit turns for so many milliseconds.
    void creatStar(int64_t value, int spin = 100, double spacing = 24);
    void chongzhi();  // shows nothing
    double width() const override { return lastX_; }

private:
    struct Cell {
        UIClip* clip;
        int digit;
    };
    void next();

    std::vector<Cell> cells_;  // the last digit is the first; of longer numbers the end is seen
    size_t count_ = 0, seen_ = 0;
    int spin_ = 0;
    double lastX_ = 0;
};
