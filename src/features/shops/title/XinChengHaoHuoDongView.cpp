#include "config/GlobalConfig.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/OwnTitles.h"
#include "gamedata/UserData.h"
#include "gamedata/XinHuoDongGanS.h"
#include "huodong_chenghaoUI.h"
#include "screens/panels/ActivityRowsPanel.h"
#include "screens/texts.h"
#include "screens/widgets/Countdown.h"
#include "screens/widgets/ProPanlView.h"
#include "world/notices/events.h"

namespace {

constexpr int32_t forEver = 10021;

// A title that one can earn for some days, and how long the player still has it.
class XinChengHaoHuoDongView : public huodong_chenghaoUI, public ActivityRowsPanel {
public:
    XinChengHaoHuoDongView() {
        view_clip.scale(2.2);
        view_clip.mouseEnabled = false;
        addEvent(Events::TitleChange, &XinChengHaoHuoDongView::redraw);
    }
    void clears() override { left_.stop(); }

private:
    void redraw() override {
        auto row = introduce(tiaojian, time);
        if (!row) return;
        std::string title = row->data.s("special_condition_desc");
        view_clip.setSourcedata("effect", title, true);
        attributes_.setData(getNeedProArr(table("title")["title"][title]["property"], myself().faction));
        showTimeLeft(title);
    }
    void showTimeLeft(const std::string& title) {
        const auto& owned = session<OwnTitles>().all;
        auto own = std::ranges::find_if(owned, [&](const OwnTitle& one) { return std::to_string(one.id) == title; });
        left_.stop();
        showIf(own != owned.end(), yigoumai);
        if (own == owned.end()) lab_cx.text(language(Texts::notActive));
        else if (!own->time) lab_cx.text(language(forEver));
        else left_.start(GlobalConfig::daojishi(own->time));
    }

    ProPanlView& attributes_ = add<ProPanlView>(view_sx);
    Countdown left_{lab_cx, &DateUtil::getPeriodTimes3};
};
const ActivityKind<XinChengHaoHuoDongView> xinChengHaoHuoDongView(49);
// Whoever has the title needs no reminder.
const ActivityRule isLeft(XinHuoDongGanS::ChengHaoId, [] {
    auto rows = session<XinHuoDongGanS>().getOtherHDArr(XinHuoDongGanS::ChengHaoId);
    return !rows.empty() && !session<OwnTitles>().has(rows[0].row.i("special_condition_desc"));
});

}  // namespace
