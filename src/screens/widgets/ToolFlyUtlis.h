#pragma once
#include "base/callback.h"
#include "velm/StageObj.h"

#include <string>
#include <vector>

class Basebox;
class UIBase3D;
class UIButton;

// An icon on its way, by its address.
struct ToolFlyVo {
    std::string target;
    UIPoint startPoint, EndPoint;
    bool big = false;
};

// Pictures that fly to where what they show has gone: items into the bag, a skill onto its button.
struct ToolFlyUtlis {
    // The icons of these slots, one after the other. Currencies don't go into the bag: they fly only when `all` is set.
    static void flyBuyitemArr(const std::vector<Basebox*>& slots, UIPoint end, bool big = false, bool all = false);
    static void flyIntoBag(const std::vector<Basebox*>& slots);  // to its button on the main screen
    // A picture of the interface, in its own size unless one is given.
    static void flyImgBuySkin(const std::string& skin, UIPoint start, UIPoint end, Callback done = {}, double width = 0,
                              double height = 0);
    // What `showPart` shows there.
    static void flyPart(int32_t part, const UIBase3D& from, const UIBase3D& to);

    // Nothing of ours calls these. The handler is called each time that one has landed.
    static void flyArr(const std::vector<ToolFlyVo>& flights, Callback overHandler = {});
    static void flyOneRole(Basebox& slot, UIPoint end, bool big = false) { flyBuyitemArr({&slot}, end, big, true); }
    static void flyOneImgBut(UIButton& button, UIPoint end);
};
