#include "bianqiang_tishiUI.h"
#include "gamedata/Definitions.h"
#include "gamedata/rowIds.h"
#include "screens/panels/room.h"
#include "screens/panels/SystemOpen.h"
#include "screens/widgets/TaskUtil.h"
#include "velm/Button.h"

namespace {

// The window that opens when the player has lost a fight. It shows ways to become stronger, and advice against the
// monster that has defeated him. The tag of the window is the id of this monster.
class ReviveView : public bianqiang_tishiUI {
public:
    ReviveView() {
        closesWithScene(*this);
        for (Image* frame : wayFrame) {
            auto& way = add<Button>();
            way.set("stateNum", "1");
            way.setPosition(frame->x() + 3, frame->y() + 3);
            click(way, [this, index = buttons_.size()] { follow(index); });
            buttons_.push_back(&way);
        }
        click(leaveButton, [this] { close("close"); });
    }
    // The `type` is "other" when another window replaces this one. Then this window stays open, so that the player can
    // choose another way to become stronger afterwards.
    void close(const std::string& type = {}) override {
        if (type != "other") bianqiang_tishiUI::close(type);
    }
    void show() override {
        tips_ = tipsForLevel();
        if (tips_.isNull()) return;
        closeOther = false;
        bianqiang_tishiUI::show();
        auto* killer = std::any_cast<int32_t>(&tag);
        std::string advice = table("robot")[killer ? *killer : 0].s("killbook");
        adviceLabel.text(advice.empty() ? usualAdvice_ : advice);
        for (size_t i = 0; i < buttons_.size(); ++i) showWay(i, advice);
        centreWays();
    }

private:
    // Shows the button of a way. A way without a link is only a picture, and its tip has the advice.
    void showWay(size_t index, const std::string& advice) {
        std::string icon = tips_["icon"][static_cast<int64_t>(index)].s();
        bool hasLink = !linkOf(index).empty();
        bool isShown = !icon.empty() && (hasLink || !advice.empty());
        Button& button = *buttons_[index];
        if (isShown) {
            button.skin(icon);
            button.setSize(66, 66);
        }
        button.toolTip(hasLink ? "" : advice);
        showIf(isShown, *wayFrame[static_cast<int64_t>(index)], button);
    }
    void centreWays() {
        constexpr double slotWidth = 80, gap = 8;
        auto visible = std::ranges::count_if(wayFrame, [](const Image* frame) { return frame->visible(); });
        double x = (width() - slotWidth * static_cast<double>(visible) + gap) / 2;
        for (size_t i = 0; i < buttons_.size(); ++i) {
            wayFrame[static_cast<int64_t>(i)]->x(x);
            buttons_[i]->x(x + 3);
            x += slotWidth;
        }
    }
    // The row for the highest level that the player has reached.
    static Value tipsForLevel() {
        int32_t reachedLevel = 0;
        for (int32_t level : rowIds(table("dead_tips")))
            if (reachLvl(level, Silently)) reachedLevel = level;
        return table("dead_tips")[reachedLevel];
    }
    std::string linkOf(size_t index) const { return tips_["link"][static_cast<int64_t>(index)][0].s(); }
    void follow(size_t index) { TaskUtil::exeStr(linkOf(index)); }

    const std::string usualAdvice_ = adviceLabel.text();
    std::vector<Button*> buttons_;
    Value tips_;
};
const Registered<ReviveView> reviveView;

}  // namespace
