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

// The way to the goal of the first task. Nothing when the player has done this task.
std::optional<AutoRouteVO> firstWay() {
    constexpr int32_t firstTask = 100000001;
    const TaskTrackItemVO* task = session<TaskDataManager>().getTaskByID(firstTask);
    return task ? task->autoRoute() : std::nullopt;
}

// The window that welcomes a new player. After a tap, or after some seconds, his first task begins.
class HuanyingView : public huanyingUI {
public:
    HuanyingView() {
        constexpr double scale = .74;
        heroAnimation.scale(scale);
        heroAnimation.setSourcedata("neiguan", modelOf(myself().faction, myself().gender), true);
        clickHandler(then(&HuanyingView::setOut));  // is also called for taps on the button
    }
    void opened() override { startCountdown(); }
    void removedFromStage() override {
        clearTimer(&HuanyingView::startCountdown);
        clearTimer(&HuanyingView::setOut);
    }

private:
    // Waits until the loading screen is gone, and then gives the player time to read.
    void startCountdown() {
        constexpr int timeToRead = 7000, checkInterval = 100;  // in milliseconds
        if (session<ScenceLoading>().scene()) doOnce(checkInterval, &HuanyingView::startCountdown);
        else doOnce(timeToRead, &HuanyingView::setOut);
    }
    void setOut() {
        if (auto way = firstWay()) SendEvent(Events::player_automove, *way);
        close();
        Bug::sendBug(Bug::startgame);
    }
};

// Opens the window in the first scene of a session, if the player hasn't done his first task.
struct Welcome : Owner {
    bool isFirstScene = true;
    Welcome() {
        addEvent(Events::changemapmoster, [this] {
            bool isFirst = isFirstScene;
            isFirstScene = false;
            if (isFirst && firstWay()) UIopenManager::Open({"huanying"});
        });
    }
};

const Registered<HuanyingView> huanying("huanying", BesideTheWorld);
const Controller<Welcome> welcome;

}  // namespace
