#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/events.h"
#include "screens/panels/NpcService.h"
#include "screens/panels/room.h"
#include "screens/panels/UIopenManager.h"
#include "screens/TaskDataManager.h"
#include "screens/widgets/Countdown.h"
#include "script/Offer.h"
#include "tishi_dravecunUI.h"
#include "tishi_kelumenUI.h"
#include "tishi_tolvekUI.h"

namespace {

// The row of the battle to which a main task leads. It is null if the task has none.
const Value& battleOf(int32_t task) { return table("loop_boss")[task]; }

// A guard warns the player of the battle of his main task. The player enters it with a button, or automatically after
// five seconds.
template <class Layout> class SiegePrompt : public Layout {
public:
    explicit SiegePrompt(Countdown::Format format = DateUtil::getPeriodTimes) : timeLeft_(this->timeLabel, format) {
        this->closeOther = false;
        closesWithScene(*this);
        timeLeft_.overHandler(this->then(&SiegePrompt::timeIsUp));
        this->click(this->enterButton, [this] { enter(); });
    }
    // Shows the warning, and starts the countdown.
    virtual void daojishi() {
        this->show();
        startCountdown();
    }
    void removedFromStage() override {
        timeLeft_.stop();
        leaveTurn(this->then(&SiegePrompt::startCountdown));
    }
    int32_t TaskCid = 0;  // the main task

private:
    // Waits until the player has closed all other windows.
    void startCountdown() {
        constexpr int seconds = 5;
        if (takeTurn(Turn::Story, this->then(&SiegePrompt::startCountdown), this)) timeLeft_.start(seconds);
    }
    // Called at the end of the countdown. If the player has opened a window in the meantime, the countdown begins
    // again.
    void timeIsUp() {
        bool isSeen = hasRoom(*this) && !UIopenManager::isOpenModule();
        if (isSeen) enter();
        else startCountdown();
    }
    void enter() {
        int32_t battle = battleOf(TaskCid).i("enter_id");
        if (battle) SendEvent(Events::s_jinrufuben, battle);
        this->close();
    }
    Countdown timeLeft_;
};
struct TiShi_TolVeK : SiegePrompt<tishi_tolvekUI> {};
// The guard at the gate also says which place the player has to defend. The id of the battle is the number of this
// text.
struct TiShi_KeLuMen : SiegePrompt<tishi_kelumenUI> {
    void daojishi() override {
        const Value& battle = battleOf(TaskCid);
        if (!battle.isNull()) warningLabel.text(language(battle.i("enter_id")));
        SiegePrompt::daojishi();
    }
};
struct NpcDraVeCunView : SiegePrompt<tishi_dravecunUI> {
    NpcDraVeCunView() : SiegePrompt(Countdown::inSeconds) {}
};

// Called when the player talks to the guard. Shows the warning if the main task leads into a battle.
template <class Prompt> void warn(int32_t) {
    constexpr int32_t battleType = 2;
    int32_t task = session<TaskDataManager>().getTaskid();
    if (battleOf(task).i("type") != battleType) return;
    session<Prompt>().TaskCid = task;
    session<Prompt>().daojishi();
}

// The numbers are the types of the guards.
const NpcService castle(360, warn<TiShi_TolVeK>), gate(361, warn<TiShi_KeLuMen>), village(379, warn<NpcDraVeCunView>);

// For scripts.
const Registered<TiShi_TolVeK, TiShi_KeLuMen, NpcDraVeCunView> prompts;
template <class Layout> struct Offered {
    OfferMember counts{"daojishi", &SiegePrompt<Layout>::daojishi};
    OfferProperty task{"TaskCid", &SiegePrompt<Layout>::TaskCid};
};
const Offered<tishi_tolvekUI> atCastle;
const Offered<tishi_kelumenUI> atGate;
const Offered<tishi_dravecunUI> inVillage;
const OfferAs guards[] = {
    {"TiShi_TolVeK.getTolVeK", []() -> Owner* { return &session<TiShi_TolVeK>(); }},
    {"TiShi_KeLuMen.getKeLuMen", []() -> Owner* { return &session<TiShi_KeLuMen>(); }},
};

}  // namespace
