#pragma once
#include "velm/Box.h"
#include "velm/Image.h"

// A row of equal pictures, such as the stars of a level. stars.show(3, 10) shows ten stars, of which three are lit.
class Regxing : public Box {
public:
    explicit Regxing(std::string_view lit = "png.comp.tipsxing", std::string_view dark = "png.comp.tipsxinghui",
                     double pitch = 26)
        : lit_(lit), dark_(dark), grey_("png.comp.tipsxinghui"), pitch_(pitch) {
        mouseEnabled = mouseChildren = false;  // taps go to the component behind the stars
    }

    void skin(std::string_view lit) { lit_ = lit; }
    void skin(std::string_view lit, std::string_view dark, std::string_view grey = "png.comp.tipsxinghui") {
        lit_ = lit;
        dark_ = dark;
        grey_ = grey;
    }
    void JianJu(double pitch) { pitch_ = pitch; }
    void show(int lit, int all) { show(lit, all, all); }
    // Stars that the player can't reach yet are grey.
    void show(int lit, int reachable, int all) {
        constexpr int most = 100;  // the number may come from the server, and be wrong
        all = std::min(all, most);
        while (numChildren() < all) add<Image>();
        for (int i = 0; i < numChildren(); ++i) {
            auto& mark = static_cast<Image&>(*children()[static_cast<size_t>(i)]);
            mark.x(pitch_ * i);
            mark.visible(i < all);
            mark.skin(i < lit ? lit_ : i < reachable ? dark_ : grey_);
        }
    }

private:
    std::string lit_, dark_, grey_;
    double pitch_;
};
