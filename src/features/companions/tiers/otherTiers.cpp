// Shows the mount and the wings of another player.
#include "features/companions/tiers/Tiers.h"
#include "features/companions/tiers/wingSkill.h"
#include "gamedata/Definitions.h"
#include "gamedata/ViewedPlayer.h"
#include "other_peiyangUI.h"
#include "script/session.h"
#include "velm/ViewBuilder.h"

namespace {

class OtherTierView : public other_peiyangUI {
public:
    OtherTierView(const Tiers& tiers, const char* document) : other_peiyangUI(document), tiers_(tiers) {
        showIf(false, lab_skill, lab_skill2);
        lab_name.text("");
        click(btn_chibang, [this] { showGear(0); });
        click(btn_chibang1, [this] { showGear(1); });
    }
    // Shows the player whose equipment has been viewed last.
    void dataSource(const Value&) override {
        player_ = session<LastViewed>().player;
        auto worn = player_ ? player_->wornAt(tiers_.part) : nullptr;
        showGear(0);
        showIf(worn != nullptr, view_model, lab_name);
        if (!worn) return showIf(false, lab_skill, lab_skill2);
        int32_t cid = worn->cid;
        view_model.show(std::to_string(cid));
        lab_name.text(table("item")[cid].s("name") + " " + std::to_string(Tiers::tierOf(cid)) + "阶");
        if (&tiers_ == &Tiers::wings) showWingSkill(cid, lab_skill, lab_skill2);
    }

private:
    // There are two sets of gear, and a button for each.
    void showGear(int set) {
        btn_chibang.selected(set == 0);
        btn_chibang1.selected(set == 1);
        if (player_) view_maju.showOther(tiers_, set, *player_);
    }

    const Tiers& tiers_;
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
