#include "features/opsactivities/window/ActivityPage.h"
#include "gamedata/AnCategory.h"
#include "gamedata/Definitions.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/UserData.h"
#include "houtai_shizhuang1UI.h"
#include "houtai_shizhuangUI.h"
#include "screens/texts.h"
#include "velm/OfferRow.h"

namespace {

// A pack, and the outfit in it as the player would wear it.
struct ActivityType29ListItem : houtai_shizhuang1UI {
    ActivityRow shown{};

    ActivityType29ListItem() {
        click(btn_cz, [this] { shown.claim(); });
    }
    void dataSource(const ActivityRow& row) {
        shown = row;
        jiage_1.fillIn(row.row.info1);
        bool isDone = row.state() == ActivityUtil::Done, isHis = row.row.myInfo2 > row.row.myNum;
        showClaim(btn_cz, lingqu,
                  isDone  ? ActivityUtil::Done
                  : isHis ? ActivityUtil::Claimable
                          : ActivityUtil::Unreached);
        if (isHis) btn_cz.label(language(Texts::claim));
        if (row.row.items.empty()) return;
        int32_t outfit = outfitOf(row.row.items[0].cid);
        lab_name.text(table("item")[outfit].s("name"));
        moxing.show(AnCategory::getUserShiZhuang(outfit));
    }
    static int32_t outfitOf(int32_t pack) {
        const Value& outfits = table("gamegift")[pack]["award"][0]["award_item"];
        return outfits.isNull() ? pack : outfits[myself().gender - 1].i();
    }
};

struct ActivityType29View : ActivityPage<houtai_shizhuangUI> {
    void redraw() override {
        tou.show(activity);
        list_item.array<ActivityType29ListItem>(rowsOf(activity));
    }
};

const ActivityTab<ActivityType29View> outfits(ActivityVO::Outfits);
const OfferRow<ActivityType29ListItem, ActivityRow> outfitRow;

}  // namespace
