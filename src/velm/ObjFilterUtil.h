#pragma once
#include "base/Hook.h"
#include "engine/core/Node3D.h"

class UIButton;

// The glow over a button that waits for the player: claim, upgrade, go.
struct ObjFilterUtil {
    static void showEffect(Node3D& dis, bool on);
    // `second` is another glow, which comes and goes by itself.
    static void addEffect1(UIButton& button, bool on, bool second = false);

    // Nothing of ours calls it: any other effect in the button's middle.
    static void addEffect2(UIButton& button, bool on, const std::string& name = "tanbao_kuang");

    // Makes the animated picture of a name. Whoever can draw these enters it.
    static inline Hook<std::shared_ptr<Node3D>(const std::string& name)> makeEffect{"makeEffect"};
};
