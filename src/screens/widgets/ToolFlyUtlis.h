#pragma once
#include "base/callback.h"
#include "velm/StageObj.h"

#include <string>
#include <vector>

class Basebox;
class UIBase3D;
class UIButton;

// An icon that flies from one point to another.
struct ToolFlyVo {
    std::string target;  // the address of the picture
    UIPoint startPoint, EndPoint;
    bool big = false;
};

// Animations that show the player where something goes: the icon of an item flies into the bag, or that of a skill onto
// its button.
struct ToolFlyUtlis {
    // Lets the icons of these slots fly to a point, one after the other. Currencies, which don't lie in the bag, are
    // left out unless `all` is true.
    static void flyBuyitemArr(const std::vector<Basebox*>& slots, UIPoint end, bool big = false, bool all = false);
    static void flyIntoBag(const std::vector<Basebox*>& slots);  // to the button of the bag on the main screen
    // Lets a picture of the interface fly. Without a width it keeps its own size.
    static void flyImgBuySkin(const std::string& skin, UIPoint start, UIPoint end, Callback done = {}, double width = 0,
                              double height = 0);
    // Lets the picture of a piece of equipment fly from one component to another, see showPart().
    static void flyPart(int32_t part, const UIBase3D& from, const UIBase3D& to);

    // The following functions are only called by scripts. They let icons fly over the screen. `overHandler` is called
    // each time an icon has arrived.
    static void flyArr(const std::vector<ToolFlyVo>& flights, Callback overHandler = {});
    static void flyOneRole(Basebox& slot, UIPoint end, bool big = false) { flyBuyitemArr({&slot}, end, big, true); }
    static void flyOneImgBut(UIButton& button, UIPoint end);
};
