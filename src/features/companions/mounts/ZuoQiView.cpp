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

// The mount of the player, from the first moment on: the main screen has a button to ride it.
struct MountsControl : BaseControl {
    MountsControl() {
        reply(askMounts, [](const Message& message, const MountState& state) {
            if (!message.body.empty()) have(state.mcid);
        });
        reply(raiseMount, [](const MountTrained& trained) { have(trained.mcid); });
        addEvent(Events::jihuozuoqi, [](int32_t cid) { have(cid); });
    }
    void start() override { con.Send(askMounts); }
    static void have(int32_t cid) {
        session<GameStatic>().mcid = cid;
        SendEvent(Events::r_addmountsshu);
    }
};

class ZuoQiView : public TierView {
public:
    ZuoQiView()
        : TierView(Tiers::mounts, {"坐骑", "zuoqi", "第一个伙伴已经在等你了", 215448, 10271, true, "juese_zuoqi"}) {
        showIf(false, lab_skill, lab_skill2, lenxue_1, lab_lenxue, shiwei_1, lab_shiwei);
        click(btn_shangxia, [] {
            if (MapUtil::isCanAddzuoji()) SendEvent(Events::s_addmounts);
            else AlertCode(215192);
        });
        click(zidongshangma, [this] {
            FuzhuDatacontrol::arr[FuzhuDatacontrol::autoZuoJi] = zidongshangma.selected();
            SendEvent(Events::s_savefuzhudata);
        });
        redrawOn(Events::r_addmounts, &ZuoQiView::showMore);
        redrawOn(Events::r_addmountsshu, &ZuoQiView::redraw);
        server_.reply(askMounts, [this](const MountState& state) { luckyIs(state.lucky); });
        server_.reply(raiseMount, [this](const MountTrained& now, Asked<int32_t> mount) {
            if (now.mcid == mount) trained(now.lucky);
        });
        server_.reply(raiseMount, [this](const MountTrained& now) { luckyIs(now.lucky); });
        server_.refused(raiseMount, [this] { refused(); });
        server_.unknown(raiseMount, [this] { lost(); });
    }

private:
    void ask() override { server_.con.Send(askMounts); }
    Order training() const override {
        return {[](int32_t mount) { session<MountsControl>().con.Send(raiseMount, Aside{mount}); }, tiers_.own()};
    }
    void showMore() override {
        bool isOwn = tiers_.tier() && page_ == tiers_.tier();
        showIf(isOwn, btn_shangxia);
        showIf(tiers_.tier(), zidongshangma);
        btn_shangxia.label(myself().mountsid ? "下马" : "上马");
        zidongshangma.selected(FuzhuDatacontrol::arr[FuzhuDatacontrol::autoZuoJi]);
    }

    BaseControl server_;
};

// Who leaves a fight mounts again, if he wants that and hasn't begun to gather something.
const OnFight peace(11, [](PlayerData& me, int32_t isFighting) {
    bool mounts = !isFighting && session<GameStatic>().mcid && !me.mountsid && !fight().gathers();
    if (mounts && FuzhuDatacontrol::arr[FuzhuDatacontrol::autoZuoJi]) SendEvent(Events::s_addmounts);
});

const RedDot mountsWait("zuoqi", 0, [] { return Tiers::mounts.canTrain() || Tiers::mounts.canBegin(); });
const Controller<MountsControl> control;

const OfferAs forScripts[] = {
    {"MountsControl.s_data", [] { session<MountsControl>().con.Send(askMounts); }},
    {"MountsControl.sendMountsUpLvl", [](std::optional<int32_t>) { session<MountsControl>().con.Send(raiseMount); }},
    {"MountsControl.s_Zhuangbeimaju",
     [](int32_t gear, int32_t takesOff) { SendEvent(Events::s_zhuangbeimaju, gear, takesOff); }},
    {"MountsControl.getUptishi", [] { return RedDot::isOn("zuoqi", 0); }},
    {"MountsControl.maxNum", Told{[] { return Tiers::mounts.ids().size(); }}},
    {"MountsControl.need_id", Told{[] { return Tiers::mounts.levelOf(Tiers::mounts.own()).i("item_id"); }}},
    {"ItemDataManager.majuDic", Told{[] {  // what the mount wears, by its type
         Value gear = Value::object({});
         for (const auto& piece : myself().eqvoarr)
             if (piece && EqConst::isMajuType(piece->type)) gear.set(std::to_string(piece->type), piece->cid);
         return gear;
     }}},
};

const Registered<ZuoQiView> zuoqi("zuoqi");

}  // namespace
