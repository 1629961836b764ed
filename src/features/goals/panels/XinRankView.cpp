#include "features/activities/frame/events.h"
#include "features/goals/panels/events.h"
#include "gamedata/UserData.h"
#include "screens/panels/ActivityRowsPanel.h"
#include "screens/panels/RankedPlace.h"
#include "script/session.h"
#include "tehui_chongzhipaimingUI.h"

namespace {

using All = XinHuoDongGanS;

// Who did the most of something, and what each place brings.
class XinRankView : public tehui_chongzhipaimingUI, public ActivityRowsPanel {
public:
    XinRankView() {
        addEvent({Events::retd_xinhdrankdata, Events::up_hefurank_huodong, Events::up_zhuanxiang_huodong},
                 [this](int32_t hid) {
                     if (hid == hid_) redraw();
                 });
    }
    void setDate(int32_t hid, int32_t ptype) override {
        ActivityRowsPanel::setDate(hid, ptype);
        introduce(shuoming, time, true);
        ask();
    }
    // A new list of activities leaves none of their rankings.
    void returnAward(int32_t, int32_t, bool) override { ask(); }

private:
    void ask() const {
        if (activity()) SendEvent(Events::send_xinhdrankdata, 0, hid_);
    }
    void redraw() override {
        auto all = session<All>().getOtherHDArr(hid_);
        int32_t least = all.empty() ? 0 : all[0].row.i("special_condition");
        std::vector<std::string> names = ranked(least);
        auto own = std::ranges::find(names, myself().nickname);
        paiming.text(placeText(own == names.end() ? 0 : own - names.begin() + 1));
        std::vector<RankedPlace> places;
        for (const ShownRow& row : mergeRows())
            places.push_back({row.data["award_items"], row.data["award_num"],
                              places.size() < names.size() ? names[places.size()] : ""});
        if (!places.empty()) showPlaces(list_xz, places);
    }
    // Those who have enough for a place.
    std::vector<std::string> ranked(int32_t least) const {
        const All::Ranking* ranking = session<All>().getRanks(hid_);
        if (!ranking) return {};
        std::vector<std::string> names = ranking->arrname;
        names.resize(std::min(names.size(), ranking->arrdata.size()));
        for (size_t i = 0; i < names.size(); ++i)
            if (ranking->arrdata[i] < least) names[i].clear();
        return names;
    }
};
const ActivityKind<XinRankView> xinRankView(54);

}  // namespace
