/*
 * Fills four gear slots for a mount or for wings, either the player's own or those of another
 * player. show() stores whose gear it is and which set, and partOf() turns a slot into a part
 * number from that: slot 2 of set 1 is `firstGear` + 6. Changes to the worn gear redraw only the
 * player's own.
 */
#include "features/companions/tiers/MaJuView.h"

#include "gamedata/events.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/Prompts.h"
#include "gamedata/ViewedPlayer.h"
#include "script/Offer.h"

// Each slot has a plus, which shows the player where he gets gear, and a lock, which tells him the tier that opens the
// slot.
MaJuView::MaJuView() {
    for (size_t i = 0; i < count; ++i) {
        slots_[i] = &add<Basebox>();
        slots_[i]->setPosition(backgroundClip[i]->x() + 1, backgroundClip[i]->y() + 1);
        slots_[i]->itemFrom = "juese";
        addChild(*plusImage[i]);
        addChild(*lockImage[i]);
        showIf(false, *plusImage[i], *lockImage[i], *unlockLabel[i]);
        click(*plusImage[i], &MaJuView::openWay);
        click(*lockImage[i], [this, i] {
            constexpr int32_t mountTierNeeded = 215223, wingTierNeeded = 215222;
            // The text and the tier are chosen at the tap, so they fit the set shown then.
            // `tiers_` isn't null, because only refresh() shows a lock.
            int32_t text = tiers_ == &Tiers::mounts ? mountTierNeeded : wingTierNeeded;
            Alert(language(text, Tiers::tierFor(partOf(i))));
        });
    }
    redrawOn(Events::add_bodyitem, &MaJuView::refresh);
    redrawOn(Events::delete_bodyitem, &MaJuView::refresh);
}

void MaJuView::openWay() {
    if (tiers_) Prompts::showKuaiJie(tiers_ == &Tiers::mounts ? "zuoqizb" : "chibangzb");
}

void MaJuView::show(const Tiers& tiers, int set, bool isOwn) {
    tiers_ = &tiers;
    isOwn_ = isOwn;
    set_ = set;
    for (Clip* background : backgroundClip) background->index(set);
}

void MaJuView::showOwn(const Tiers& tiers, int set) {
    show(tiers, set, true);
    refresh();
}

void MaJuView::refresh() {
    // The events can arrive before any gear is shown. `isOwn_` becomes true only in show(),
    // together with `tiers_`, so this test also keeps a null `tiers_` from being used below.
    if (!isOwn_) return;
    for (size_t i = 0; i < count; ++i) {
        auto worn = wornAt(partOf(i));
        int neededTier = Tiers::tierFor(partOf(i));
        // A worn piece is never covered by a lock, and without a mount or wings (tier 0) empty
        // slots show the plus. If a slot needs tier 3, it is locked at tier 2 and shows the plus
        // at tier 3.
        bool isLocked = !worn && tiers_->tier() && tiers_->tier() < neededTier;
        slots_[i]->data(worn);
        showIf(!worn && !isLocked, *plusImage[i]);
        showIf(isLocked, *lockImage[i], *unlockLabel[i]);
        unlockLabel[i]->text(std::to_string(neededTier) + "阶解锁");
    }
}

void MaJuView::showOther(const Tiers& tiers, int set, const UsData& player) {
    show(tiers, set, false);
    for (size_t i = 0; i < count; ++i) {
        auto worn = player.wornAt(partOf(i));
        slots_[i]->data(worn);
        showIf(!worn, *plusImage[i]);
        // Hides locks that an earlier showOwn() may have left.
        showIf(false, *lockImage[i], *unlockLabel[i]);
    }
}

void MaJuView::sheEqData(bool isOwn) {
    const auto& otherPlayer = session<LastViewed>().player;
    // If no other player has been viewed yet, the slots stay as they are.
    if (isOwn) showOwn(Tiers::mounts, set_);
    else if (otherPlayer) showOther(Tiers::mounts, set_, *otherPlayer);
}

void MaJuView::upDateType(int set) {
    set_ = set;
    sheEqData(isOwn_);
}

static const Registered<MaJuView> maJuView;
static const Offer<&MaJuView::upDateType> choosesSet;
static const OfferMember shows("sheEqData", [](MaJuView& gear, ScriptValue, bool isOwn) { gear.sheEqData(isOwn); });
