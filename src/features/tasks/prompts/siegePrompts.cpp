#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/events.h"
#include "screens/panels/NpcService.h"
#include "screens/panels/room.h"
#include "screens/TaskDataManager.h"
#include "screens/widgets/Countdown.h"
#include "script/session.h"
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
    void daojishi(int32_t task) {
        task_ = task;
        this->show();
        count();
    }
    void removedFromStage() override { left_.stop(), leaveTurn(this->then(&SiegePrompt::count)); }

private:
    void count() { left_.start(5); }
    // He may have opened a window on his way to the guard: when he has closed it, the seconds begin anew.
    void goIn() {
        if (isTurn(Turn::Story, this->then(&SiegePrompt::count), this)) enter();
    }
    void enter() {
        SendEvent(Events::s_jinrufuben, battleOf(task_).i("enter_id"));
        this->close();
    }
    int32_t task_ = 0;
    Countdown left_;
};
using TiShi_TolVeK = SiegePrompt<tishi_tolvekUI>;
// There are several places to defend behind the gate.
struct TiShi_KeLuMen : SiegePrompt<tishi_kelumenUI> {
    void daojishi(int32_t task) {
        if (const Value& battle = battleOf(task); !battle.isNull()) wenzi.text(language(battle.i("enter_id")));
        SiegePrompt::daojishi(task);
    }
};
struct NpcDraVeCunView : SiegePrompt<tishi_dravecunUI> {
    NpcDraVeCunView() : SiegePrompt(Countdown::inSeconds) {}
};

template <class Prompt> void warn(int32_t) {
    int32_t task = session<TaskDataManager>().getTaskid();
    if (battleOf(task).i("type") == 2) session<Prompt>().daojishi(task);
}

const NpcService castle(360, warn<TiShi_TolVeK>), gate(361, warn<TiShi_KeLuMen>), village(379, warn<NpcDraVeCunView>);

}  // namespace
