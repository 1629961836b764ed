#include "session/MainSprite.h"

#include "base/report.h"
#include "config/Bug.h"
#include "gamedata/DateUtil.h"
#include "gamedata/UserData.h"
#include "login/events.h"
#include "net/Exchange.h"
#include "net/ScriptRows.h"
#include "screens/alerts/SystemAlert.h"
#include "screens/TaskDataManager.h"
#include "screens/Watcher.h"
#include "script/PackageRule.h"
#include "script/registry.h"
#include "session/events.h"
#include "session/hud/HudModes.h"
#include "session/MainControl.h"
#include "session/messages.h"
#include "velm/App.h"
#include "world/DisplaySettings.h"
#include "world/map/MapSprite.h"
#include "world/map/ScenceLoading.h"
#include "world/replication/MapControl.h"

#include <chrono>

namespace {

// Asks for the server's calendar and the player's tasks as soon as he enters the game. Nearly all features depend on
// them, so the session's other objects are made when both are there.
class FirstAnswers : public BaseControl {
public:
    // Sets `areThere` when both answers have come, or when the client has waited long enough for them.
    FirstAnswers() {
        constexpr int longestWait = 3000;  // milliseconds
        reply(Events::s_opendtimenums, [](const OpenData& dates) { DateUtil::openData() = dates; });
        // The tasks are the second answer, so both are there when they have come.
        reply(listTasks, [this](const std::vector<TaskState>& states) {
            TaskDataManager::Tasks tasks;
            for (const TaskState& task : states) tasks.push_back({task.id, task.state, task.value, task.total});
            session<TaskDataManager>().setTaskdata(tasks);
            areThere = true;
        });
        failed(listTasks, [this] { areThere = true; });
        doOnce(longestWait, [this] { areThere = true; });
        addEvent(Events::entergame, &FirstAnswers::dispatchEarly);
    }
    void start() override {
        SendEvent(Events::s_opendtimenums);
        con.Send(listTasks);
    }

    // Keeps a message that the server has sent before all listeners are made, and returns true. Returns false if all
    // listeners are made, or if the message came over another connection: then it is delivered at once.
    bool keep(const Connection& connection, const Message& message) {
        bool isEarly = !isMade_ && &connection == &con;
        if (isEarly) early_.emplace_back(message, message.body);
        return isEarly;
    }

    bool areThere = false;

private:
    // All listeners are made now, so the kept messages are delivered.
    void dispatchEarly() {
        isMade_ = true;
        for (auto& [message, body] : std::exchange(early_, {})) {
            message.body = body;
            con.dispatch(message);
        }
    }

    bool isMade_ = false;
    std::vector<std::pair<Message, std::string>> early_;  // a message only refers to its body, so the body is kept, too
};

const Controller<FirstAnswers> firstAnswers;
const Answer early(Exchange::isEarly, [](const Connection& connection, const Message& message) {
    auto* firstAnswers = hasSession() ? session().find<FirstAnswers>() : nullptr;
    return firstAnswers && firstAnswers->keep(connection, message);
});

// A function that a downloaded script can have. It adds the script's own parts to the main screen.
const PackageRule addMainOther("ScriptViewUtil", "addMainOther");

constexpr int framesToStart = 20;                     // so that the loading screen appears before the work begins
constexpr std::chrono::milliseconds timePerFrame{2};  // for making the objects of the session

}  // namespace

void MainSprite::start() {
    session<Commands>();
    session<FirstAnswers>();
    App::getBottom().addChild(self());
    session<ScenceLoading>().Show();
    session<ScenceLoading>().showProgress2(0, "初始化地图,请稍等...");
    doFrameOnce(framesToStart, [this] { isStarting_ = true; });
}

bool MainSprite::startOn() {
    if (!isStarting_ || !session<FirstAnswers>().areThere) return false;
    bool isDone = guarded("start of the session", [this] { isStarting_ = initOther(); });
    if (!isDone) {
        isStarting_ = false;
        startFailed();
    }
    return true;
}

// Makes as many objects as the time of a frame allows. Returns false when all are made.
bool MainSprite::initOther() try {
    using Clock = std::chrono::steady_clock;
    auto begin = Clock::now();
    while (Clock::now() - begin < timePerFrame)
        if (!makeNext()) return false;
    return true;
} catch (const std::exception& error) {
    Bug::sendBug("地图初始化报错 " + std::string(error.what()));
    throw;
}

// Makes the next object of the session. Returns false when all are made. The order must not change, because an object
// that is made earlier also hears of each event earlier: first the scene and the player's role, then the features, and
// at last the main screen, which shows what they know.
bool MainSprite::makeNext() {
    if (!hasWorld_) {
        hasWorld_ = true;
        makeWorld();
        return true;
    }
    if (made_ < controllers().size()) {
        const Class& next = controllers()[made_];
        ++made_;
        guarded(next.name, [&] { session().living(next); });
        return true;
    }
    if (!parts_) {  // all features are made, so they can ask the server for their data now
        session().start();
        session<ScriptRows>();
    }
    if (!hasParts_) {
        makeNextPart();
        return true;
    }
    // The new parts show their values for the first time, one in each call.
    if (session<Watcher>().lookAtNewcomer()) return true;
    for (EventOf<> event : {Events::mapinitcomplete, Events::init_hdinfo_show, Events::entergame}) SendEvent(event);
    return false;
}

// Makes the next part of the main screen. After the last one the first scene is loaded.
void MainSprite::makeNextPart() {
    hasParts_ = !HudModes::addPart(*this, parts_);
    ++parts_;
    if (!hasParts_) return;
    addMainOther();
    session<MapSprite>().sceneChange(myself().sceneId);
}

void MainSprite::makeWorld() {
    session<MainControl>();
    session<MapControl>();
    DisplaySettings::apply();
    session<MapSprite>();
    session<ScenceLoading>().showProgress2(0, "正在加载界面...");
}

void MainSprite::startFailed() {
    auto& loading = session<ScenceLoading>();
    std::string text = "地图初始化报错," + loading.getlables();
    loading.showProgress2(0, text);
    App::addChild(make<SystemAlert>(text, then([] { SendEvent(Events::restGame); })));
}
