#include "config/GlobalConfig.h"
#include "features/opsactivities/window/ActivityPage.h"
#include "gamedata/timeLeft.h"
#include "screens/panels/RankedPlace.h"
#include "screens/widgets/Countdown.h"
#include "tehui_chongzhipaimingUI.h"

namespace {

// Who is how far, and what each place brings. The prizes come by mail when it is over.
struct ActivityType3View : ActivityPage<tehui_chongzhipaimingUI> {
    Countdown left{shengyutime1, [](int64_t seconds) { return seconds ? "剩余 " + timeLeft(seconds) : "活动已结束"; }};

    void redraw() override {
        time.text(ActivityUtil::period(activity)), shuoming.text(activity.desc);
        left.start(GlobalConfig::daojishi(activity.overTime));
        if (activity.itemObjArr.empty()) return;
        const ActivityItemOV& last = activity.itemObjArr.back();
        bool isRanked = last.myInfo1 > 0 && last.myInfo2 >= last.info2;
        paiming.text(placeText(isRanked ? last.myInfo1 : 0));
        std::vector<RankedPlace> places;
        for (const ActivityItemOV& row : activity.itemObjArr) {
            auto [items, counts] = listsOf(row.items);
            places.push_back({items, counts, std::string(placeIn(activity, places.size())[0])});
        }
        showPlaces(list_xz, places);
    }
};
const ActivityTab<ActivityType3View> ranking(201, 299);

}  // namespace
