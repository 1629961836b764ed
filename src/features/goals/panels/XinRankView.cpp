#include "features/activities/frame/events.h"
#include "features/goals/panels/events.h"
#include "gamedata/UserData.h"
#include "screens/panels/ActivityRowsPanel.h"
#include "screens/panels/RankedPlace.h"
#include "script/session.h"
#include "tehui_chongzhipaimingUI.h"

namespace {

using Activities = XinHuoDongGanS;

// The page of an activity with a ranking: the names of the best players, and the reward for each rank.
class XinRankView : public tehui_chongzhipaimingUI, public ActivityRowsPanel {
public:
    XinRankView() {
        // The server has sent the ranking of an activity. `hid` is the id of the activity.
        addEvent({Events::retd_xinhdrankdata, Events::up_hefurank_huodong, Events::up_zhuanxiang_huodong},
                 [this](int32_t hid) {
                     if (hid == hid_) redraw();
                 });
    }
    void setDate(int32_t hid, int32_t ptype) override {
        ActivityRowsPanel::setDate(hid, ptype);
        introduce(shuoming, time, true);
        askForRanking();
    }
    // Asks for the ranking again, because the client forgets the rankings when the server sends a new list of
    // activities.
    void returnAward(int32_t, int32_t, bool) override { askForRanking(); }

private:
    void askForRanking() const {
        if (activity()) SendEvent(Events::send_xinhdrankdata, 0, hid_);
    }
    // Shows the player's own rank, and for each rank the name of the player who has it and the reward.
    void redraw() override {
        auto allRows = session<Activities>().getOtherHDArr(hid_);
        int32_t valueForReward = allRows.empty() ? 0 : allRows[0].row.i("special_condition");
        std::vector<std::string> names = namesByPlace(valueForReward);
        auto own = std::ranges::find(names, myself().nickname);
        auto ownPlace = own == names.end() ? 0 : own - names.begin() + 1;
        paiming.text(placeText(ownPlace));  // the label with the player's own rank
        std::vector<RankedPlace> places;
        // The rewards depend on how often this server was merged with others. mergeRows() returns the rows for the
        // present number of merges.
        for (const ShownRow& row : mergeRows()) {
            std::string name = places.size() < names.size() ? names[places.size()] : "";
            places.push_back({row.data["award_items"], row.data["award_num"], name});
        }
        if (!places.empty()) showPlaces(list_xz, places);
    }
    // The names in the ranking, beginning with the first rank. Players are ranked by a value, such as the money that
    // they have paid. With less than `valueForReward` a player gets no reward, and his name is left empty.
    std::vector<std::string> namesByPlace(int32_t valueForReward) const {
        const Activities::Ranking* ranking = session<Activities>().getRanks(hid_);
        if (!ranking) return {};
        const auto& values = ranking->arrdata;
        std::vector<std::string> names = ranking->arrname;
        names.resize(std::min(names.size(), values.size()));
        for (size_t i = 0; i < names.size(); ++i)
            if (values[i] < valueForReward) names[i].clear();
        return names;
    }
};
const ActivityKind<XinRankView> xinRankView(54);

}  // namespace
