#include "config/GlobalConfig.h"
#include "features/opsactivities/window/ActivityPage.h"
#include "gamedata/timeLeft.h"
#include "screens/panels/RankItem.h"
#include "screens/widgets/Countdown.h"
#include "tehui_chongzhipaimingUI.h"
#include "velm/OfferRow.h"

namespace {

struct Activity3itemView : RankItem {
    void dataSource(const ActivityRow& row) {
        auto [items, counts] = listsOf(row.row.items);
        auto place = static_cast<size_t>(row.index);
        RankItem::dataSource(Row{{items, counts, std::string(placeIn(*row.activity, place)[0])}, row.index});
    }
};

// The page of a ranking: the players with their ranks, and the prize for each rank. When the activity ends, the server
// sends the prizes by mail.
struct ActivityType3View : ActivityPage<tehui_chongzhipaimingUI> {
    Countdown timeLeftText{shengyutime1,
                           [](int64_t seconds) { return seconds ? "剩余 " + timeLeft(seconds) : "活动已结束"; }};

    void redraw() override {
        time.text(ActivityUtil::period(activity));
        shuoming.text(activity.desc);
        timeLeftText.start(GlobalConfig::daojishi(activity.overTime));
        if (activity.itemObjArr.empty()) return;
        const ActivityItemOV& last = activity.itemObjArr.back();  // every row has the player's own rank and sum
        int32_t ownRank = last.myInfo1, ownSum = last.myInfo2, neededSum = last.info2;
        bool isRanked = ownRank > 0 && ownSum >= neededSum;
        paiming.text(placeText(isRanked ? ownRank : 0));
        list_xz.array<Activity3itemView>(rowsOf(activity));
    }
};
const ActivityTab<ActivityType3View> ranking(201, 299);
const OfferRow<Activity3itemView, ActivityRow> placeRow;

}  // namespace
