// Shows the mount and the wings of another player.
#include "features/companions/tiers/Tiers.h"
#include "features/companions/tiers/wingSkill.h"
#include "gamedata/Definitions.h"
#include "gamedata/ViewedPlayer.h"
#include "other_peiyangUI.h"
#include "script/session.h"
#include "velm/ViewBuilder.h"

namespace {

// One view serves both kinds; the two small types below only pass the description and the layout.
// dataSource fetches the player, and the gear buttons later draw from the same player_.
class OtherTierView : public other_peiyangUI {
public:
    OtherTierView(const Tiers& tiers, const char* document) : other_peiyangUI(document), tiers_(tiers) {
        // For mounts these labels stay hidden, since only wings reach showWingSkill.
        showIf(false, skillNameLabel, skillTextLabel);
        nameLabel.text("");
        click(firstGearButton, [this] { showGear(0); });
        click(secondGearButton, [this] { showGear(1); });
    }
    // Shows the player whose equipment has been viewed last.
    void dataSource(const Value&) override {
        player_ = session<LastViewed>().player;
        auto worn = player_ ? player_->wornAt(tiers_.part) : nullptr;
        // The gear is drawn before the test for a worn item, so the view returns to the first set
        // even if nothing is worn.
        showGear(0);
        showIf(worn != nullptr, modelPodium, nameLabel);
        if (!worn) return showIf(false, skillNameLabel, skillTextLabel);
        int32_t cid = worn->cid;
        modelPodium.show(std::to_string(cid));
        nameLabel.text(table("item")[cid].s("name") + " " + std::to_string(Tiers::tierOf(cid)) + "阶");
        // This compares addresses, so tiers_ has to refer to Tiers::wings itself.
        if (&tiers_ == &Tiers::wings) showWingSkill(cid, skillNameLabel, skillTextLabel);
    }

private:
    // There are two sets of gear, and a button for each.
    void showGear(int set) {
        firstGearButton.selected(set == 0);
        secondGearButton.selected(set == 1);
        // Without a viewed player only the buttons change.
        if (player_) gearView.showOther(tiers_, set, *player_);
    }

    const Tiers& tiers_;
    // Shared ownership keeps the player's data alive for later clicks on the gear buttons.
    std::shared_ptr<const UsData> player_;
};

struct OtherWing : OtherTierView {
    OtherWing() : OtherTierView(Tiers::wings, "other_chibang") {}
};
struct otherZuoQi : OtherTierView {
    otherZuoQi() : OtherTierView(Tiers::mounts, "other_zuoqi") {}
};
const LayoutInstead othersDocuments[] = {{"other_chibang", "other_peiyang"}, {"other_zuoqi", "other_peiyang"}};
const Registered<OtherWing, otherZuoQi> otherWing;

}  // namespace
