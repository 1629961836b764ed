#include "features/dungeons/defence/FengMoControl.h"

#include "features/dungeons/defence/events.h"
#include "features/dungeons/events.h"
#include "features/dungeons/FubenDataControl.h"
#include "fubentongguaiUI.h"
#include "gamedata/DateUtil.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/Period.h"
#include "gamedata/Scenes.h"
#include "gamedata/UserData.h"
#include "screens/alerts/FubenJiShiView.h"
#include "screens/TaskDataManager.h"
#include "script/Offer.h"
#include "script/ScriptEvents.h"
#include "script/session.h"
#include "world/map/MapUtil.h"
#include "world/notices/WayOut.h"

namespace {

const Refusal defence(Never, {newDefenceWave, defenceEnded, newDefenceProgress});

const ScriptEvent<> r_fengmoawad("r_fengmoawad");
const ScriptEvent<int32_t> FuBenIntoanniu("FuBenIntoanniu");  // what was to be finished at once

// What the run has brought. The reward waits at the guard of the seal.
class FengMoTongGuan : public fubentongguaiUI {
public:
    FengMoTongGuan() {
        click(btn_sell, [] { session<WayOut>().take(); });
    }
    void setData(int32_t kills, int64_t exp) {
        const Value& terms = FengMoControl::terms();
        bool wanMei = *session<FengMoControl>().wanMei;
        lab_js.text(std::to_string(kills));
        lab_hd.text(std::to_string(exp));
        lab_tt.text(std::to_string(std::max(terms.i("maxkill") - kills, 0)));  // he may have called more
        lab_ss.text(std::to_string(std::max<int64_t>(FengMoControl::maxExp() - exp, 0)));
        lab_hdsp.text(std::to_string(FengMoControl::fragmentsFor(kills)));
        view_wm.lab_hd.text(lab_hd.text());
        view_wm.lab_hdsp.text(lab_hdsp.text());
        view_wm.lab_ss.text(lab_ss.text());
        showIf(wanMei, view_wm);
        showIf(!wanMei, lab_js, lab_hd, lab_tt, lab_ss, lab_hdsp);
        showIf(!wanMei, jisha, jingyan, taotuo, suoshi, suipian, fuben);
        session<WayOut>().open(*this, 15, Events::s_exitfuben, lab_time);
    }
};

}  // namespace

FengMoControl::FengMoControl() {
    addEvent(Events::S_FengMoYiJianWanCheng, [this](int32_t type, int32_t) { con.Send(skipDefenceWaves, type); });
    addEvent(Events::S_UseItemFengMo, [this](int32_t item) {
        session<ItemDataManager>().takes(item, 1);
        con.Send(summonDefender, item);
    });
    reply(startDefence, [] { SendEvent(Events::changeButLabel); });
    refused(startDefence, [](int32_t) { SendEvent(Events::changeButLabel); });  // it runs already: the button leads out
    reply(Events::s_awadFengMo, [] {
        SendEvent(Events::s_getfubennum, MAP_FENGMO);
        SendEvent(r_fengmoawad);
    });
    reply(skipDefenceWaves, [] { SendEvent(Events::s_getfubennum, MAP_FENGMO); });
    refused(skipDefenceWaves, [](int32_t, Asked<int32_t> type) { SendEvent(FuBenIntoanniu, type); });
    reply(summonDefender, [this] {
        ++*zhaoHuanShuliang;
        SendEvent(Events::fengmonunchange);
    });
    reply(newDefenceWave, [](int32_t wave) {
        int32_t dungeon = FubenDataControl::dungeonOf(MapUtil::here());
        if (dungeon == MAP_FENGMO || dungeon == MAP_TASKFENGMO) session<FubenJiShiView>().showText(wave);
        SendEvent(Events::returnfengmobo, wave);
    });
    reply(newDefenceProgress, [](const DefenceProgress& now) {
        SendEvent(Events::updatefengmoexp, scaled(now.exp), now.losses, now.kills);
    });
    refused(finishDefence, [this] { *wanMei = false; });
    reply(defenceEnded, [](const DefenceOver& over) {
        session<FengMoTongGuan>().setData(over.kills, scaled(over.exp));
        SendEvent(Events::s_getfubennum, MAP_FENGMO);
    });
}

bool FengMoControl::isOver() { return session<WayOut>().isOpen(); }

void FengMoControl::finishAtOnce() {
    if (isOver()) return Alert("已通关");
    con.Post(finishDefence);
    *wanMei = true;  // only a refusal is answered
}

int64_t FengMoControl::scaled(int64_t amount) {
    double ofDay = Period::rate(terms()["double"], terms()["kaifuday"], DateUtil::Mydays());
    return MoreUtil::times(static_cast<double>(amount), ofDay);
}

int32_t FengMoControl::getAwardNum(int32_t kills) {
    int32_t count = 0;
    for (int i = 0; i < static_cast<int>(terms()["kill_num"].size()); ++i)
        if (kills >= terms()["kill_num"][i].i()) count = terms()["item_num"][i].i();
    return count;
}
int64_t FengMoControl::fragmentsFor(int32_t kills, int32_t rate) { return scaled(int64_t{getAwardNum(kills)} * rate); }

int64_t FengMoControl::maxExp() {
    const Value& first = table("new_tafang_yindao")["other"];
    return scaled((isGuided() && !first.isNull() ? first : terms()).i("maxExp"));
}

bool FengMoControl::isShowFengmoExp() { return myself().lvl < terms().i("level"); }

static const TaskTrackItemVO* leadingHere() {
    const TaskTrackItemVO* task = session<TaskDataManager>().getTruckTask();
    return task && task->isSuperTask("tafang") ? task : nullptr;
}
bool FengMoControl::isGuided() {
    const TaskTrackItemVO* task = leadingHere();
    return task && task->tState < TaskTrackItemVO::DELIVER;
}
bool FengMoControl::isThanked() {
    const TaskTrackItemVO* task = leadingHere();
    return task && task->tState == TaskTrackItemVO::DELIVER;
}

static const Controller<FengMoControl> fengMoControl;

static const Offer<&FengMoControl::s_Start, &FengMoTongGuan::setData> forScripts;
static const OfferAs ofThisRun[] = {
    {"GameStatic.zhaoHuanShuliang", Told{[] { return *session<FengMoControl>().zhaoHuanShuliang; }}},
    {"GameStatic.zhaoHuanShuliang=", [](int32_t called) { *session<FengMoControl>().zhaoHuanShuliang = called; }},
    {"FengMoTongGuan.wanMei", Told{[] { return *session<FengMoControl>().wanMei; }}},
    {"FengMoTongGuan.wanMei=", [](bool on) { *session<FengMoControl>().wanMei = on; }},
};
