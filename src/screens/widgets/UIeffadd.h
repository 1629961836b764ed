#pragma once
#include "animations/GameClip2D.h"

// Plays animations above components.
struct UIeffadd {
    static constexpr const char* JIHUO = "jihuochenggong";      // the effect after something was activated
    static constexpr const char* SHENGJI = "shengjichenggong";  // the effect after an upgrade

    // Adds an animation to `target`. It is repeated until the caller removes it. The category may also be "player" or
    // "neiguan".
    static std::shared_ptr<GameClip2D> addEffect(double x, double y, const std::string& name,
                                                 UIBase3D* target = nullptr, const std::string& category = "effect",
                                                 int frameSpeed = 0);
    // Adds an animation to `target`. Unlike for addEffect(), `x` and `y` are relative to the middle of the target.
    static std::shared_ptr<GameClip2D> addClipEffect(double x, double y, const std::string& name, UIBase3D* target,
                                                     const std::string& category = "player", double width = 0,
                                                     double height = 0);
    // Plays an animation once and removes it.
    static void playOnceEff(const std::string& name, UIBase3D& target, double x, double y, int frameSpeed = 130);
    // Starts or stops an animation on a button. `clip` is a member of the caller that keeps the animation, and `y` the
    // distance from the upper edge of the button.
    static void glow(std::shared_ptr<GameClip2D>& clip, UIBase3D& button, const std::string& name, bool on,
                     double y = 28);
};
