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
const ScriptEvent<int32_t> FuBenIntoanniu("FuBenIntoanniu");  // the server has refused to finish the fight at once

// The window with the result of the fight at the seal. The player claims the reward later, from the guard of the seal.
class FengMoTongGuan : public fubentongguaiUI {
public:
    FengMoTongGuan() {
        click(claimButton, [] { session<WayOut>().take(); });
    }
    // Shows the number of killed demons, the experience and the fragments for them, and how much the player has missed.
    // If he has paid for a perfect result, `perfectView` shows the rewards instead of the usual labels.
    void setData(int32_t kills, int64_t exp) {
        constexpr int secondsToRead = 15;
        const Value& terms = FengMoControl::terms();
        bool isPerfect = *session<FengMoControl>().wanMei;
        int32_t escaped = std::max(terms.i("maxkill") - kills, 0);  // with summoned demons there can be more kills
        int64_t lostExperience = std::max<int64_t>(FengMoControl::maxExp() - exp, 0);
        killsLabel.text(std::to_string(kills));
        experienceLabel.text(std::to_string(exp));
        escapedLabel.text(std::to_string(escaped));
        lossLabel.text(std::to_string(lostExperience));
        fragmentsLabel.text(std::to_string(FengMoControl::fragmentsFor(kills)));
        perfectView.experienceLabel.text(experienceLabel.text());
        perfectView.fragmentsLabel.text(fragmentsLabel.text());
        perfectView.lossLabel.text(lossLabel.text());
        showIf(isPerfect, perfectView);
        showIf(!isPerfect, killsLabel, experienceLabel, escapedLabel, lossLabel, fragmentsLabel);
        showIf(!isPerfect, killsCaption, experienceCaption, escapedCaption, lossCaption, fragmentsCaption, titleLabel);
        session<WayOut>().open(*this, secondsToRead, Events::s_exitfuben, timeLabel);
    }
};

}  // namespace

// Connects the commands and messages of the seal: starting the fight, summoning demons, the progress, and the reward.
FengMoControl::FengMoControl() {
    // The player starts the fight. The button then becomes the one for leaving, also when the server refuses because
    // the fight is running already.
    reply(startDefence, [] { SendEvent(Events::changeButLabel); });
    refused(startDefence, [](int32_t) { SendEvent(Events::changeButLabel); });

    // The player finishes the fight at once, for ingots.
    addEvent(Events::S_FengMoYiJianWanCheng, [this](int32_t type, int32_t) { con.Send(skipDefenceWaves, type); });
    reply(skipDefenceWaves, [] { SendEvent(Events::s_getfubennum, MAP_FENGMO); });
    refused(skipDefenceWaves, [](int32_t, Asked<int32_t> type) { SendEvent(FuBenIntoanniu, type); });
    refused(finishDefence, [this] { *wanMei = false; });

    // The player uses a scroll that summons more demons.
    addEvent(Events::S_UseItemFengMo, [this](int32_t item) {
        session<ItemDataManager>().takes(item, 1);
        con.Send(summonDefender, item);
    });
    reply(summonDefender, [this] {
        ++*zhaoHuanShuliang;
        SendEvent(Events::fengmonunchange);
    });

    // The server reports each wave, the progress and the end.
    reply(newDefenceWave, [](int32_t wave) {
        int32_t dungeon = FubenDataControl::dungeonOf(MapUtil::here());
        if (dungeon == MAP_FENGMO || dungeon == MAP_TASKFENGMO) session<FubenJiShiView>().showText(wave);
        SendEvent(Events::returnfengmobo, wave);
    });
    reply(newDefenceProgress, [](const DefenceProgress& progress) {
        SendEvent(Events::updatefengmoexp, scaled(progress.exp), progress.losses, progress.kills);
    });
    reply(defenceEnded, [](const DefenceOver& over) {
        session<FengMoTongGuan>().setData(over.kills, scaled(over.exp));
        SendEvent(Events::s_getfubennum, MAP_FENGMO);
    });
    // The player has claimed the reward.
    reply(Events::s_awadFengMo, [] {
        SendEvent(Events::s_getfubennum, MAP_FENGMO);
        SendEvent(r_fengmoawad);
    });
}

bool FengMoControl::isOver() { return session<WayOut>().isOpen(); }

// Finishes the fight with a perfect result, for ingots. The server answers only when it refuses.
void FengMoControl::finishAtOnce() {
    if (isOver()) return Alert("已通关");
    con.Post(finishDefence);
    *wanMei = true;
}

int64_t FengMoControl::scaled(int64_t amount) {
    double rateToday = Period::rate(terms()["double"], terms()["kaifuday"], DateUtil::Mydays());
    return MoreUtil::times(static_cast<double>(amount), rateToday);
}

int32_t FengMoControl::getAwardNum(int32_t kills) {
    int32_t count = 0;
    for (int i = 0; i < static_cast<int>(terms()["kill_num"].size()); ++i)
        if (kills >= terms()["kill_num"][i].i()) count = terms()["item_num"][i].i();
    return count;
}
int64_t FengMoControl::fragmentsFor(int32_t kills, int32_t rate) { return scaled(int64_t{getAwardNum(kills)} * rate); }

int64_t FengMoControl::maxExp() {
    const Value& termsOfTask = table("new_tafang_yindao")["other"];
    bool isForTask = isGuided() && !termsOfTask.isNull();
    return scaled((isForTask ? termsOfTask : terms()).i("maxExp"));
}

bool FengMoControl::isShowFengmoExp() { return myself().lvl < terms().i("level"); }

// Returns the main task if it is about the seal, otherwise null.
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
    {"GameStatic.zhaoHuanShuliang=", [](int32_t summoned) { *session<FengMoControl>().zhaoHuanShuliang = summoned; }},
    {"FengMoTongGuan.wanMei", Told{[] { return *session<FengMoControl>().wanMei; }}},
    {"FengMoTongGuan.wanMei=", [](bool on) { *session<FengMoControl>().wanMei = on; }},
};
