/*
 * Lists an activity's rows as outfit offers. Each redraw hands the rows to the list, and an entry
 * keeps a copy of its row, so that a later tap claims the row it showed last. The outfit is looked
 * up from the row's first item.
 */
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

// A pack with an outfit. The player's figure is shown in the outfit.
struct ActivityType29ListItem : houtai_shizhuang1UI {
    ActivityRow shown{};

    ActivityType29ListItem() {
        click(claimButton, [this] { shown.claim(); });
    }
    void dataSource(const ActivityRow& row) {
        shown = row;
        ingotsLabel.fillIn(row.row.info1);
        showState(row);
        // The ingots and the button are already up to date here. Without items, the name and the
        // figure stay as they were.
        if (row.row.items.empty()) return;
        int32_t outfit = outfitOf(row.row.items[0].cid);
        nameLabel.text(table("item")[outfit].s("name"));
        outfitPodium.show(AnCategory::getUserShiZhuang(outfit));
    }
    void showState(const ActivityRow& row) {
        // The two counts decide, not row.state(): 2 against 1 is claimable, 1 against 1 is not.
        // Only Done from row.state() overrides the result.
        bool isEarned = row.row.myInfo2 > row.row.myNum;
        auto state = isEarned ? ActivityUtil::Claimable : ActivityUtil::Unreached;
        if (row.state() == ActivityUtil::Done) state = ActivityUtil::Done;
        showClaim(claimButton, claimedImage, state);
        if (isEarned) claimButton.label(language(Texts::claim));
    }
    // The outfit in a pack for the player's gender. `pack` itself is the outfit if it isn't a pack.
    static int32_t outfitOf(int32_t pack) {
        const Value& outfits = table("gamegift")[pack]["award"][0]["award_item"];
        // Gender counts from 1, so gender 2 reads outfits[1].
        return outfits.isNull() ? pack : outfits[myself().gender - 1].i();
    }
};

struct ActivityType29View : ActivityPage<houtai_shizhuangUI> {
    void redraw() override {
        activityHead.show(activity);
        outfitList.array<ActivityType29ListItem>(rowsOf(activity));
    }
};

const ActivityTab<ActivityType29View> outfits(ActivityVO::Outfits);
const OfferRow<ActivityType29ListItem, ActivityRow> outfitRow;

}  // namespace
