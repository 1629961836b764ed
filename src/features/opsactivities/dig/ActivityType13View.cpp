#include "features/opsactivities/dig/events.h"
#include "features/opsactivities/dig/messages.h"
#include "features/opsactivities/lottery/XinYunGouHaoLiJiLuView.h"
#include "features/opsactivities/window/HostedPage.h"
#include "screens/panels/buttons.h"
#include "screens/panels/UIopenManager.h"
#include "screens/Watcher.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/setAwaditem.h"
#include "script/Offer.h"
#include "tanbao_wupinUI.h"

namespace {

const Refusal digs(Silent, {Events::send_tanbao_huanxinfo, listDigRecords});

// Keeps the state of the common dig while an activity with it is running.
struct TreasureDig : BaseControl {
    DigState tanbaoVo;  // empty while no such activity is running

    TreasureDig() {
        // Asks for the state when an activity with a common dig begins, and clears it when the activity ends.
        follow(*this, runs).tell([this](bool isRunning) {
            if (isRunning) start();
            else keep({});
        });
        reply(Events::send_tanbao_huanxinfo, [this](const DigState& state) { keep(runs() ? state : DigState()); });
        refused(Events::send_tanbao_huanxinfo, [this] { keep({}); });
        // The window of the treasure hunt shows the progress, too.
        addEvent(Events::waBaoChange, [this] { SendEvent(Events::dugByAll, tanbaoVo.currnum, tanbaoVo.maxnum); });
        reply(listDigRecords, [](const std::vector<DigRecord>& records) { showRecords(records); });
    }
    static void showRecords(const std::vector<DigRecord>& records) {
        std::vector<std::string> lines;
        for (const DigRecord& record : records)
            lines.push_back(record.name + "挖到了" + table("item")[record.cid].s("name"));
        session<XinYunGouHaoLiJiLuView>().setData("获奖记录", lines);
    }
    void start() override {
        if (runs()) SendEvent(Events::send_tanbao_huanxinfo);
    }
    void s_waBaojilu() { con.Send(listDigRecords); }
    static bool runs() {
        return session<ActivityControlS>().find(ActivityVO::Digging) ||
               session<XinHuoDongGanS>().ActivityHave(XinHuoDongGanS::TanBaoXinId);
    }

private:
    void keep(const DigState& state) {
        tanbaoVo = state;
        tanbaoVo.currnum = std::min(state.currnum, state.maxnum);
        SendEvent(Events::waBaoChange);
    }
};
TreasureDig& dig() { return session<TreasureDig>(); }

// The page of the common dig: the prizes that players can find in addition while they hunt for treasures, and the hunts
// that the next prize needs.
class ActivityType13View : public HostedPage<tanbao_wupinUI> {
public:
    ActivityType13View() {
        click(huntButton, [] { UIopenManager::Open({"baozang", 0, MenuParams::OPEN}); });
        click(recordsButton, [] { dig().s_waBaojilu(); });
        addEvent(Events::waBaoChange, [this] { build(); });
    }

    // The server doesn't report the hunts of other players, so the page asks for them each time it opens.
    void addedToStage() override { SendEvent(Events::send_tanbao_huanxinfo); }

private:
    // Shows the prizes, marks those that players have found, and shows how many hunts the next one needs.
    void build() override {
        const DigState& state = dig().tanbaoVo;
        std::vector<ItemCount> items;
        std::vector<int32_t> found;
        for (const DigPrize& prize : state.prizes) {
            items.push_back({prize.cid, prize.count});
            if (prize.isFound) found.push_back(prize.cid);
        }
        setAwaditem(prizes_, items);
        markItems(prizes_, found);
        digsLabel.text(share(state.currnum, state.maxnum));
        digsBar.value(state.maxnum ? static_cast<double>(state.currnum) / state.maxnum : 0);
    }

    BaseBoxpanel& prizes_ = addOver<BaseBoxpanel>(prizeSlotImage, 6, 2, SlotLook{.offx = 14, .offy = 12, .big = true});
};

const Controller<TreasureDig> digControl;
const ButtonSign digSign("baozang", {"png.zhukong.you.teshu", TreasureDig::runs});

// For scripts.
const OfferAs digForScripts[] = {
    {"ActivityControl.tanbaoVo", Told{[]() -> std::optional<DigState> {
         if (!TreasureDig::runs()) return {};
         return dig().tanbaoVo;
     }}},
    {"ActivityControlS.s_waBaoData", [] { SendEvent(Events::send_tanbao_huanxinfo); }},
    {"ActivityControlS.s_waBaojilu", &TreasureDig::s_waBaojilu},
};
const ActivityTab<ActivityType13View> activityType13View(ActivityVO::Digging);
const ActivityKind<ActivityType13View> digPage(60);

}  // namespace
