#include "features/tooltips/TipsTeXiao.h"

#include "script/Offer.h"
#include "script/registry.h"

constexpr int32_t honour = 12;  // the type of titles, whose picture is an effect
constexpr double high = 270, low = 246, feet = 232, middle = 138;

TipsTeXiao::TipsTeXiao() : clip_(add<GameClip2D>()) {
    mouseEnabled = false;
    clip_.x(width() / 2);
}

void TipsTeXiao::showOtherClip(const std::string& name, bool plays, double size, int32_t type) {
    bool isEffect = type == honour;
    setRoom(isEffect ? low : high);
    visAll();
    clip_.y(isEffect ? middle : feet);
    clip_.scale(size);
    clip_.setSourcedata(isEffect ? "effect" : "neiguan", plays ? name : "", plays);
}

void TipsTeXiao::ShowClip(const std::string& name, bool plays) {
    setRoom(low);
    clip_.y(middle);
    clip_.setSourcedata("effect", plays ? name : "", plays);
}

void TipsTeXiao::visAll() {
    st.text("预览");
    showIf(false, clip_num);
}

void TipsTeXiao::setJieLvl(int32_t tier) {
    clip_num.text(std::to_string(tier));
    showIf(true, clip_num);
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
