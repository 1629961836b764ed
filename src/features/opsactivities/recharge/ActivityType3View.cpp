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

// Who is how far, and what each place brings. The prizes come by mail when it is over.
struct ActivityType3View : ActivityPage<tehui_chongzhipaimingUI> {
    Countdown left{shengyutime1, [](int64_t seconds) { return seconds ? "剩余 " + timeLeft(seconds) : "活动已结束"; }};

    void redraw() override {
        time.text(ActivityUtil::period(activity));
        shuoming.text(activity.desc);
        left.start(GlobalConfig::daojishi(activity.overTime));
        if (activity.itemObjArr.empty()) return;
        const ActivityItemOV& last = activity.itemObjArr.back();
        bool isRanked = last.myInfo1 > 0 && last.myInfo2 >= last.info2;
        paiming.text(placeText(isRanked ? last.myInfo1 : 0));
        list_xz.array<Activity3itemView>(rowsOf(activity));
    }
};
const ActivityTab<ActivityType3View> ranking(201, 299);
const OfferRow<Activity3itemView, ActivityRow> placeRow;

}  // namespace
