#pragma once
#include "base/Hook.h"
#include "engine/core/Node3D.h"

class UIButton;

// An animated glow that calls the player's attention to a button, for example when he can claim a reward.
struct ObjFilterUtil {
    // Shows or removes the glow of a button. Does nothing for other components.
    static void showEffect(Node3D& dis, bool on);
    // With `second` it is a different glow, which doesn't replace the first one. Both can be shown at once.
    static void addEffect1(UIButton& button, bool on, bool second = false);

    // Shows or removes any effect in the middle of the button, by the effect's name.
    static void addEffect2(UIButton& button, bool on, const std::string& name = "tanbao_kuang");

    // Creates the effect with this name. A higher folder, which can draw effects, provides the function.
    static inline Hook<std::shared_ptr<Node3D>(const std::string& name)> makeEffect{"makeEffect"};
};
