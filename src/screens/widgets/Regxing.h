#pragma once
#include "velm/Image.h"

// A row of equal marks, such as the stars of a level: stars.show(3, 10) lights three of ten.
class Regxing : public UIBase3D {
public:
    explicit Regxing(std::string_view lit = "png.comp.tipsxing", std::string_view dark = "png.comp.tipsxinghui",
                     double pitch = 26)
        : lit_(lit), dark_(dark), pitch_(pitch) {}

    void skin(std::string_view lit) { lit_ = lit; }
    void skin(std::string_view lit, std::string_view dark) { lit_ = lit, dark_ = dark; }
    void show(int lit, int all) {
        while (numChildren() < all) {
            auto& mark = add<Image>();
            mark.x(pitch_ * (numChildren() - 1));
        }
        for (int i = 0; i < numChildren(); ++i) {
            auto& mark = static_cast<Image&>(*children()[static_cast<size_t>(i)]);
            mark.visible(i < all);
            mark.skin(i < lit ? lit_ : dark_);
        }
    }

private:
    std::string lit_, dark_;
    double pitch_;
};
