#pragma once
#include "velm/UIBase3D.h"

#include <vector>

class UIClip;

// A number whose digits appear one after the other, beginning with the last one. Each digit first runs from 0 to 9.
class ShuziGunDong : public UIBase3D {
public:
    // `sample` is a digit in the layout, which shows how the digits look. It is removed.
    explicit ShuziGunDong(UIClip& sample) { setClip(sample); }
    ShuziGunDong() = default;  // for scripts, which call setClip() afterwards
    void setClip(UIClip& sample);

    // Shows a number. `spinTime` is the time in milliseconds for which each digit runs, `spacing` the distance between
    // digits.
    void creatStar(int64_t value, int spinTime = 100, double spacing = 24);
    void chongzhi();  // hides the number
    double width() const override { return width_; }

private:
    struct Cell {
        UIClip* clip;
        int digit;
    };
    void showNextDigit();

    std::vector<Cell> cells_;  // from the last digit to the first; if there are too few, the first digits are missing
    size_t count_ = 0, shownCount_ = 0;
    int spinTime_ = 0;
    double width_ = 0;
};
