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

// The page of an activity in which the player can get a title (称号) for some days. It shows the attributes of the
// title, and how long the player will still have it.
class XinChengHaoHuoDongView : public huodong_chenghaoUI, public ActivityRowsPanel {
public:
    XinChengHaoHuoDongView() {
        titleClip.scale(2.2);
        titleClip.mouseEnabled = false;
        addEvent(Events::TitleChange, &XinChengHaoHuoDongView::redraw);
    }
    void clears() override { countdown_.stop(); }

private:
    void redraw() override {
        auto row = introduce(descriptionLabel, timeLabel);
        if (!row) return;
        std::string title = row->data.s("special_condition_desc");
        titleClip.setSourcedata("effect", title, true);
        attributes_.setData(getNeedProArr(table("title")["title"][title]["property"], myself().faction));
        showTimeLeft(title);
    }
    void showTimeLeft(const std::string& titleId) {
        constexpr int32_t permanent = 10021;
        const auto& ownTitles = session<OwnTitles>().all;
        auto title =
            std::ranges::find_if(ownTitles, [&](const OwnTitle& title) { return std::to_string(title.id) == titleId; });
        bool isOwned = title != ownTitles.end();
        countdown_.stop();
        showIf(isOwned, ownedImage);
        if (!isOwned) timeLeftLabel.text(language(Texts::notActive));
        else if (!title->time) timeLeftLabel.text(language(permanent));
        else countdown_.start(GlobalConfig::daojishi(title->time));
    }

    ProPanlView& attributes_ = add<ProPanlView>(attributesBox);
    Countdown countdown_{timeLeftLabel, &DateUtil::getPeriodTimes3};
};
const ActivityKind<XinChengHaoHuoDongView> xinChengHaoHuoDongView(49);
// The activity has a red dot until the player owns the title.
const ActivityRule titleIsMissing(XinHuoDongGanS::ChengHaoId, [] {
    auto rows = session<XinHuoDongGanS>().getOtherHDArr(XinHuoDongGanS::ChengHaoId);
    return !rows.empty() && !session<OwnTitles>().has(rows[0].row.i("special_condition_desc"));
});

}  // namespace
