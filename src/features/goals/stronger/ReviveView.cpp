#include "bianqiang_tishiUI.h"
#include "gamedata/Definitions.h"
#include "gamedata/rowIds.h"
#include "screens/panels/room.h"
#include "screens/panels/SystemOpen.h"
#include "screens/widgets/TaskUtil.h"
#include "velm/Button.h"

namespace {

// For whoever has lost a fight: ways to become stronger that suit his level, and how to beat the one who did it, whose
// number is the tag.
class ReviveView : public bianqiang_tishiUI {
public:
    ReviveView() {
        closesWithScene(*this);
        for (Image* frame : item_) {
            auto& way = add<Button>();
            way.set("stateNum", "1");
            way.setPosition(frame->x() + 3, frame->y() + 3);
            click(way, [this, place = buttons_.size()] { follow(place); });
            buttons_.push_back(&way);
        }
        click(but_tuichu, [this] { close("close"); });
    }
    // Whoever has followed one way finds the others still there.
    void close(const std::string& type = {}) override {
        if (type != "other") bianqiang_tishiUI::close(type);
    }
    void show() override {
        tips_ = row();
        if (tips_.isNull()) return;
        closeOther = false;
        bianqiang_tishiUI::show();
        auto* killer = std::any_cast<int32_t>(&tag);
        std::string words = table("robot")[killer ? *killer : 0].s("killbook");
        lab_1.text(words.empty() ? usual_ : words);
        for (size_t i = 0; i < buttons_.size(); ++i) {
            std::string icon = tips_["icon"][static_cast<int64_t>(i)].s();
            std::string tip = wayOf(i).empty() ? words : "";  // a picture that leads nowhere tells them too
            bool isUseful = !icon.empty() && (!wayOf(i).empty() || !tip.empty());
            if (isUseful) {
                buttons_[i]->skin(icon);
                buttons_[i]->setSize(66, 66);
            }
            buttons_[i]->toolTip(tip);
            showIf(isUseful, *item_[static_cast<int64_t>(i)], *buttons_[i]);
        }
        centreWays();
    }

private:
    void centreWays() {
        constexpr double pitch = 80, gap = 8;
        auto shown = std::ranges::count_if(item_, [](const Image* frame) { return frame->visible(); });
        double x = (width() - pitch * static_cast<double>(shown) + gap) / 2;
        for (size_t i = 0; i < buttons_.size(); ++i, x += pitch) {
            item_[static_cast<int64_t>(i)]->x(x);
            buttons_[i]->x(x + 3);
        }
    }
    // The highest one that he has reached.
    static Value row() {
        int32_t best = 0;
        for (int32_t level : rowIds(table("dead_tips")))
            if (reachLvl(level, Silently)) best = level;
        return table("dead_tips")[best];
    }
    std::string wayOf(size_t place) const { return tips_["link"][static_cast<int64_t>(place)][0].s(); }
    void follow(size_t place) { TaskUtil::exeStr(wayOf(place)); }

    const std::string usual_ = lab_1.text();
    std::vector<Button*> buttons_;
    Value tips_;
};
const Registered<ReviveView> reviveView;

}  // namespace
