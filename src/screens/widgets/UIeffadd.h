#pragma once
#include "animations/GameClip2D.h"

// Animations over components.
struct UIeffadd {
    static constexpr const char* JIHUO = "jihuochenggong";      // something was activated
    static constexpr const char* SHENGJI = "shengjichenggong";  // or has become better

    // It plays until whoever asked takes it off. The category may also be "player" or "neiguan".
    static std::shared_ptr<GameClip2D> addEffect(double x, double y, const std::string& name,
                                                 UIBase3D* target = nullptr, const std::string& category = "effect",
                                                 int frameSpeed = 0);
    // The same, from the middle of the target.
    static std::shared_ptr<GameClip2D> addClipEffect(double x, double y, const std::string& name, UIBase3D* target,
                                                     const std::string& category = "player", double width = 0,
                                                     double height = 0);
    // Plays once, and is gone.
    static void playOnceEff(const std::string& name, UIBase3D& target, double x, double y, int frameSpeed = 130);
    // Plays over a button as long as what it stands for is on, so far from its upper side.
    static void glow(std::shared_ptr<GameClip2D>& clip, UIBase3D& button, const std::string& name, bool on,
                     double y = 28);
};
