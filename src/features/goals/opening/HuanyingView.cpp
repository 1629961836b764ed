#include "config/Bug.h"
#include "gamedata/events.h"
#include "gamedata/modelOf.h"
#include "gamedata/UserData.h"
#include "huanyingUI.h"
#include "screens/panels/UIopenManager.h"
#include "screens/TaskDataManager.h"
#include "world/events.h"
#include "world/map/ScenceLoading.h"

namespace {

// Where the first task leads; nothing for whoever has done it.
std::optional<AutoRouteVO> firstWay() {
    constexpr int32_t firstTask = 100000001;
    const TaskTrackItemVO* task = session<TaskDataManager>().getTaskByID(firstTask);
    return task ? task->autoRoute() : std::nullopt;
}

// Greets a newcomer. A tap sends him on his way, and so does a moment's rest.
class HuanyingView : public huanyingUI {
public:
    HuanyingView() {
        constexpr double scale = .74;
        view_clip.scale(scale);
        view_clip.setSourcedata("neiguan", modelOf(myself().faction, myself().gender), true);
        clickHandler(then(&HuanyingView::setOut));  // hears of taps on the button, too
    }
    void opened() override { rest(); }
    void removedFromStage() override {
        clearTimer(&HuanyingView::rest);
        clearTimer(&HuanyingView::setOut);
    }

private:
    // From when it can be read: the first picture stays a moment longer than the loading.
    void rest() {
        constexpr int toRead = 7000, again = 100;
        if (session<ScenceLoading>().scene()) doOnce(again, &HuanyingView::rest);
        else doOnce(toRead, &HuanyingView::setOut);
    }
    void setOut() {
        if (auto way = firstWay()) SendEvent(Events::player_automove, *way);
        close();
        Bug::sendBug(Bug::startgame);
    }
};

// In the first scene of a session.
struct Welcome : Owner {
    bool isOver = false;
    Welcome() {
        addEvent(Events::changemapmoster, [this] {
            if (!std::exchange(isOver, true) && firstWay()) UIopenManager::Open({"huanying"});
        });
    }
};

const Registered<HuanyingView> huanying("huanying", BesideTheWorld);
const Controller<Welcome> welcome;

}  // namespace
