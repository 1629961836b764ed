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

// Where the main task is fought out.
const Value& battleOf(int32_t task) { return table("loop_boss")[task]; }

// A guard sends the player into the battle of his main task: at once, or in some seconds by itself.
template <class Layout> class SiegePrompt : public Layout {
public:
    explicit SiegePrompt(Countdown::Format format = DateUtil::getPeriodTimes) : left_(this->lab_daojishi, format) {
        this->closeOther = false;
        closesWithScene(*this);
        left_.overHandler(this->then(&SiegePrompt::goIn));
        this->click(this->but_1, [this] { enter(); });
    }
    virtual void daojishi() {
        this->show();
        count();
    }
    void removedFromStage() override {
        left_.stop();
        leaveTurn(this->then(&SiegePrompt::count));
    }
    int32_t TaskCid = 0;

private:
    // He may have opened a window on his way to the guard: the seconds begin when he has closed it.
    void count() {
        if (takeTurn(Turn::Story, this->then(&SiegePrompt::count), this)) left_.start(5);
    }
    void goIn() { hasRoom(*this) && !UIopenManager::isOpenModule() ? enter() : count(); }
    void enter() {
        if (int32_t battle = battleOf(TaskCid).i("enter_id")) SendEvent(Events::s_jinrufuben, battle);
        this->close();
    }
    Countdown left_;
};
struct TiShi_TolVeK : SiegePrompt<tishi_tolvekUI> {};
// There are several places to defend behind the gate.
struct TiShi_KeLuMen : SiegePrompt<tishi_kelumenUI> {
    void daojishi() override {
        if (const Value& battle = battleOf(TaskCid); !battle.isNull()) wenzi.text(language(battle.i("enter_id")));
        SiegePrompt::daojishi();
    }
};
struct NpcDraVeCunView : SiegePrompt<tishi_dravecunUI> {
    NpcDraVeCunView() : SiegePrompt(Countdown::inSeconds) {}
};

template <class Prompt> void warn(int32_t) {
    int32_t task = session<TaskDataManager>().getTaskid();
    if (battleOf(task).i("type") == 2) {
        session<Prompt>().TaskCid = task;
        session<Prompt>().daojishi();
    }
}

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
