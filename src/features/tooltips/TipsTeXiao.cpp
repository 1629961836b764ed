#include "features/tooltips/TipsTeXiao.h"

constexpr int32_t honour = 12;  // the type of titles, whose picture is an effect
constexpr double high = 270, low = 246, feet = 232, middle = 138;

TipsTeXiao::TipsTeXiao() : clip_(add<GameClip2D>()) {
    mouseEnabled = false;
    clip_.x(width() / 2);
}

void TipsTeXiao::showOtherClip(const std::string& name, double size, int32_t type) {
    bool isEffect = type == honour;
    setRoom(isEffect ? low : high);
    st.text("预览");
    showIf(false, clip_num);
    clip_.y(isEffect ? middle : feet), clip_.scale(size);
    clip_.setSourcedata(isEffect ? "effect" : "neiguan", name, true);
}

void TipsTeXiao::ShowClip(const std::string& title, const std::string& name, int32_t tier) {
    setRoom(low);
    st.text(title);
    clip_num.text(std::to_string(tier));
    clip_.y(middle);
    clip_.setSourcedata("effect", name, true);
}
