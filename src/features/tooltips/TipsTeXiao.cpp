/*
 * Places one clip in a picture and sets the picture's height to suit it. showOtherClip() resets
 * the label and hides the tier through visAll(), so setType() and setJieLvl() have to come after
 * it. ShowClip() leaves both as they are, so they can be set before it.
 */
#include "features/tooltips/TipsTeXiao.h"

#include "script/Offer.h"
#include "script/registry.h"

constexpr double figureHeight = 270, effectHeight = 246;  // the height of the picture
constexpr double feet = 232, middle = 138;                // where the clip stands in it

TipsTeXiao::TipsTeXiao() : clip_(add<GameClip2D>()) {
    mouseEnabled = false;
    clip_.x(width() / 2);
}

void TipsTeXiao::showOtherClip(const std::string& name, bool plays, double size, int32_t type) {
    constexpr int32_t titles = 12;
    bool isEffect = type == titles;
    setRoom(isEffect ? effectHeight : figureHeight);
    visAll();
    clip_.y(isEffect ? middle : feet);
    // The size applies only here. ShowClip() doesn't reset the scale, so an effect played later in
    // the same picture keeps it.
    clip_.scale(size);
    clip_.setSourcedata(isEffect ? "effect" : "neiguan", plays ? name : "", plays);
}

void TipsTeXiao::ShowClip(const std::string& name, bool plays) {
    setRoom(effectHeight);
    clip_.y(middle);
    clip_.setSourcedata("effect", plays ? name : "", plays);
}

void TipsTeXiao::visAll() {
    kindLabel.text("预览");
    showIf(false, tierClip);
}

void TipsTeXiao::setJieLvl(int32_t tier) {
    tierClip.text(std::to_string(tier));
    showIf(true, tierClip);
}

namespace {

const Registered<TipsTeXiao> tipsTeXiao;

// For scripts.
const OfferMember looks[] = {
    {"showOtherClip", &TipsTeXiao::showOtherClip, 1, 1},
    {"ShowClip", &TipsTeXiao::ShowClip},
    {"visAll", &TipsTeXiao::visAll},
    {"setType", &TipsTeXiao::setType},
    {"setJieLvl", &TipsTeXiao::setJieLvl},
};

}  // namespace
