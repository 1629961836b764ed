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

// What nearly everything is judged by: the server's calendar, and the player's tasks. Both are asked for as soon as he
// enters the game, and the session's start waits for them.
class FirstAnswers : public BaseControl {
public:
    FirstAnswers() {
        constexpr int patience = 3000;  // milliseconds: better late than never
        reply(Events::s_opendtimenums, [](const OpenData& dates) { DateUtil::openData() = dates; });
        // It comes second.
        reply(listTasks, [this](const std::vector<TaskState>& states) {
            TaskDataManager::Tasks all;
            for (const TaskState& task : states) all.push_back({task.id, task.state, task.value, task.total});
            session<TaskDataManager>().setTaskdata(all);
            areThere = true;
        });
        failed(listTasks, [this] { areThere = true; });
        doOnce(patience, [this] { areThere = true; });
        addEvent(Events::entergame, &FirstAnswers::tellEarly);
    }
    void start() override {
        SendEvent(Events::s_opendtimenums);
        con.Send(listTasks);
    }

    // What the server says by itself until the session is made is for those who aren't there yet.
    bool keep(const Connection& link, const Message& said) {
        bool isEarly = !isMade_ && &link == &con;
        if (isEarly) early_.emplace_back(said, said.body);
        return isEarly;
    }

    bool areThere = false;

private:
    void tellEarly() {
        isMade_ = true;
        for (auto& [said, body] : std::exchange(early_, {})) {
            said.body = body;
            con.dispatch(said);
        }
    }

    bool isMade_ = false;
    std::vector<std::pair<Message, std::string>> early_;  // with their bodies
};

const Controller<FirstAnswers> firstAnswers;
const Answer early(Exchange::isEarly, [](const Connection& link, const Message& said) {
    auto* first = hasSession() ? session().find<FirstAnswers>() : nullptr;
    return first && first->keep(link, said);
});

const PackageRule addMainOther("ScriptViewUtil", "addMainOther");  // what else belongs to the main screen

constexpr int framesToStart = 20;
constexpr std::chrono::milliseconds share{2};  // of a frame, for what is made in it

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
    if (!guarded("start of the session", [this] { isStarting_ = initOther(); })) {
        isStarting_ = false;
        startFailed();
    }
    return true;
}

// As much as a frame has time for. True as long as something is left.
bool MainSprite::initOther() try {
    using Clock = std::chrono::steady_clock;
    auto began = Clock::now();
    while (Clock::now() - began < share)
        if (!makeNext()) return false;
    return true;
} catch (const std::exception& error) {
    Bug::sendBug("地图初始化报错 " + std::string(error.what()));
    throw;
}

// Whoever is made before another hears of each event and message first: the scene and the player before the features,
// and those before what is seen of them.
bool MainSprite::makeNext() {
    if (!std::exchange(hasWorld_, true)) {
        makeWorld();
        return true;
    }
    if (made_ < controllers().size()) {
        const Class& next = controllers()[made_++];
        guarded(next.name, [&] { session().living(next); });
        return true;
    }
    if (!parts_) {
        session().start();
        session<ScriptRows>();
    }
    if (!hasParts_) {
        hasParts_ = !HudModes::addPart(*this, parts_++);
        if (hasParts_) {
            addMainOther();
            session<MapSprite>().sceneChange(myself().sceneId);
        }
        return true;
    }
    if (session<Watcher>().lookAtNewcomer()) return true;
    for (EventOf<> event : {Events::mapinitcomplete, Events::init_hdinfo_show, Events::entergame}) SendEvent(event);
    return false;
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
