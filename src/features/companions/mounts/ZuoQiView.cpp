/*
 * Keeps the kind of the player's mount and runs the window in which he trains it. MountsControl
 * writes the kind to GameStatic and announces it with r_addmountsshu; the window redraws on that
 * event and reads the blessing from the server's answers itself. TierView carries out the steps
 * and the automatic training, and calls ask(), training() and showMore() here. Outside the window,
 * the end of a fight can make the player mount, and scripts use the same commands.
 */
#include "features/companions/mounts/events.h"
#include "features/companions/mounts/messages.h"
#include "features/companions/tiers/TierView.h"
#include "gamedata/DragVO.h"
#include "gamedata/EqConst.h"
#include "gamedata/GameStatic.h"
#include "gamedata/UserData.h"
#include "net/BaseControl.h"
#include "screens/alerts/alerts.h"
#include "screens/panels/rules.h"
#include "script/Offer.h"
#include "world/events.h"
#include "world/map/MapUtil.h"
#include "world/notices/events.h"
#include "world/player/events.h"
#include "world/player/Fight.h"
#include "world/player/FuzhuDatacontrol.h"
#include "world/replication/updates.h"

namespace {

const Refusal mountState(Never, {askMounts});

// Keeps the kind of the player's mount. It is asked for after the login, because the main screen has a button to ride
// it.
struct MountsControl : BaseControl {
    MountsControl() {
        // An answer without a body means that the player has no mount. Then the stored kind stays
        // as it is, and no event goes out.
        reply(askMounts, [](const Message& message, const MountState& state) {
            bool hasMount = !message.body.empty();
            if (hasMount) setMount(state.mcid);
        });
        reply(raiseMount, [](const MountTrained& result) { setMount(result.mcid); });
        addEvent(Events::jihuozuoqi, [](int32_t cid) { setMount(cid); });
    }
    void start() override { con.Send(askMounts); }
    // Stores the kind before it sends the event, so that listeners find the new one in GameStatic.
    // The old kind isn't compared, so the event also follows a training step that only adds
    // blessing.
    static void setMount(int32_t cid) {
        session<GameStatic>().mcid = cid;
        SendEvent(Events::r_addmountsshu);
    }
};

// The window in which the player trains his mount (坐骑).
class ZuoQiView : public TierView {
    static constexpr int32_t tooLittleMaterial = 215448, newTierReached = 10271;

public:
    ZuoQiView()
        : TierView(Tiers::mounts, {.title = "坐骑",
                                   .resource = "zuoqi",
                                   .noneYet = "第一个伙伴已经在等你了",
                                   .tooLittle = tooLittleMaterial,
                                   .newTier = newTierReached,
                                   .tellsEach = true,
                                   .document = "juese_zuoqi"}) {
        showIf(false, skillNameLabel, skillTextLabel, coldBloodIcon, coldBloodLabel, devourIcon, devourLabel);
        click(mountButton, [] {
            constexpr int32_t notInThisScene = 215192;
            if (MapUtil::isCanAddzuoji()) SendEvent(Events::s_addmounts);
            else AlertCode(notInThisScene);
        });
        click(autoMountCheckBox, [this] {
            FuzhuDatacontrol::arr[FuzhuDatacontrol::autoZuoJi] = autoMountCheckBox.selected();
            SendEvent(Events::s_savefuzhudata);
        });
        redrawOn(Events::r_addmounts, &ZuoQiView::showMore);
        redrawOn(Events::r_addmountsshu, &ZuoQiView::redraw);
        server_.reply(askMounts, [this](const MountState& state) { luckyIs(state.lucky); });
        // trained() shows how much blessing the step has brought. A mount of a new kind has reached the next tier and
        // begins without blessing, so only luckyIs() is called.
        server_.reply(raiseMount, [this](const MountTrained& result, Asked<int32_t> oldMount) {
            // This must run before the luckyIs() below, which overwrites the old blessing that
            // trained() needs for the gain. If the blessing goes from 40 to 55 and the kind stays,
            // trained() shows 15, and luckyIs(55) then finds nothing lower. If a new kind comes
            // with 0, luckyIs(0) sees the drop and stops the automatic training.
            if (result.mcid == oldMount) trained(result.lucky);
        });
        server_.reply(raiseMount, [this](const MountTrained& result) { luckyIs(result.lucky); });
        server_.refused(raiseMount, [this] { refused(); });
        // An unknown outcome doesn't end the automatic training: lost() plans the next step after
        // the usual pause.
        server_.unknown(raiseMount, [this] { lost(); });
    }

private:
    void ask() override { server_.con.Send(askMounts); }
    // fillUp() may ask the player about a price before it uses this order. So the function
    // captures nothing of the window and sends through MountsControl. The present kind goes along
    // as an aside and comes back as `oldMount`.
    Order training() const override {
        auto train = [](int32_t mount) { session<MountsControl>().con.Send(raiseMount, Aside{mount}); };
        return {train, tiers_.own()};
    }
    void showMore() override {
        // The button to ride appears only on the page of the player's own tier: with tier 3 it is
        // hidden on pages 2 and 4. The first test matters because `page_` and the tier can both be
        // 0.
        bool showsOwnMount = tiers_.tier() && page_ == tiers_.tier();
        showIf(showsOwnMount, mountButton);
        showIf(tiers_.tier(), autoMountCheckBox);
        mountButton.label(myself().mountsid ? "下马" : "上马");
        autoMountCheckBox.selected(FuzhuDatacontrol::arr[FuzhuDatacontrol::autoZuoJi]);
    }

    BaseControl server_;
};

// After a fight the player mounts automatically, if he has switched this on and isn't gathering something.
const OnFight fightStateChanged(11, [](PlayerData& me, int32_t isFighting) {
    if (!FuzhuDatacontrol::arr[FuzhuDatacontrol::autoZuoJi]) return;
    // The window's button sends s_addmounts for dismounting too, so a player who already rides
    // must be left out here.
    bool canMount = session<GameStatic>().mcid && !me.mountsid;
    if (!isFighting && canMount && !fight().gathers()) SendEvent(Events::s_addmounts);
});

const RedDot mountsWait("zuoqi", 0, [] { return Tiers::mounts.canTrain() || Tiers::mounts.canBegin(); });
const Controller<MountsControl> control;

// The kinds of gear that the mount wears, by the type of the gear.
Value gearByType() {
    Value gear = Value::object({});
    for (const auto& piece : myself().eqvoarr)
        if (piece && EqConst::isMajuType(piece->type)) gear.set(std::to_string(piece->type), piece->cid);
    return gear;
}
const OfferAs forScripts[] = {
    {"MountsControl.s_data", [] { session<MountsControl>().con.Send(askMounts); }},
    {"MountsControl.sendMountsUpLvl", [](std::optional<int32_t>) { session<MountsControl>().con.Send(raiseMount); }},
    {"MountsControl.s_Zhuangbeimaju",
     [](int32_t gear, int32_t takesOff) { SendEvent(Events::s_zhuangbeimaju, gear, takesOff); }},
    {"MountsControl.getUptishi", [] { return RedDot::isOn("zuoqi", 0); }},
    {"MountsControl.maxNum", Told{[] { return Tiers::mounts.ids().size(); }}},
    {"MountsControl.need_id", Told{[] { return Tiers::mounts.levelOf(Tiers::mounts.own()).i("item_id"); }}},
    {"ItemDataManager.majuDic", Told{gearByType}},
};

const Registered<ZuoQiView> zuoqi("zuoqi");

}  // namespace
