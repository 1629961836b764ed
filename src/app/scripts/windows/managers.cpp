// Offers the members of App to scripts: the stage with its events, timers, loaders, the log, texts, and the layers on
// which windows are shown.
#include "base/FrameTimer.h"
#include "base/listeners.h"
#include "base/lists.h"
#include "base/Log.h"
#include "base/timers.h"
#include "config/Config.h"
#include "engine/io/Version.h"
#include "script/Offer.h"
#include "script/Script.h"
#include "velm/App.h"
#include "velm/AssetManager.h"
#include "velm/DialogManager.h"
#include "velm/Image.h"
#include "velm/LoaderManager.h"
#include "velm/MassLoaderManager.h"
#include "velm/ResLoader.h"
#include "velm/TipManager.h"
#include "velm/UI3D.h"
#include "velm/UIMouseMgr.h"
#include "velm/View.h"

namespace {

// Adds a listener for an event of the window or the keyboard, as in `App.addStageEvent("resize", arrange)`. Touches are
// events of App.stage instead.
void addStageEvent(std::string type, Callback listener) {
    static const std::map<std::string_view, Input::Kind> kinds = {{"resize", Input::Resize},
                                                                  {"activate", Input::Activate},
                                                                  {"deactivate", Input::Deactivate},
                                                                  {"keyDown", Input::KeyDown},
                                                                  {"keyUp", Input::KeyUp}};
    auto known = kinds.find(type);
    if (known == kinds.end()) throw ScriptError("no event of the stage is called " + type);
    App::addStageEvent(known->second, listener);
}

ScriptValue manager(const char* name) { return Script::getDef(name); }
// The object App.stage. Scripts add listeners for all touches to it, and read the position of the last touch.
ScriptValue stage() {
    ScriptValue stage = manager("UIMouseMgr").get("stage");
    DevicePoint lastTouch = UIMouseMgr::place(UIMouseMgr::last);
    stage.object()->set("mouseX", lastTouch.x);
    stage.object()->set("mouseY", lastTouch.y);
    stage.object()->set("frameRate", Config::GAME_FPS);
    return stage;
}
const OfferAs managers[] = {
    {"App.timer", Told{[] { return manager("TimerManager"); }}},
    {"App.render", Told{[] { return manager("RenderManager"); }}},
    {"App.log", Told{[] { return manager("LogManager"); }}},
    {"App.lang", Told{[] { return manager("LangManager"); }}},
    {"App.tip", Told{[] { return App::tip.get(); }}},
    {"App.dialog", Told{[] { return App::dialog.get(); }}},
    {"App.main", Told{[] { return &UI3D::main(); }}},
    {"App.stage", Told{stage}},
    {"App.addStageEvent", addStageEvent},
    {"App.getBottom", [] { return &App::getBottom(); }},
    {"App.centerView",
     [](UIBase3D* view) {
         if (view) App::centerView(*view);
     }},
    {"App.getResPath",
     [](std::optional<std::string> name, bool filter) {
         return name ? std::optional(App::getResPath(*name, filter)) : std::nullopt;
     },
     true},
    {"App.version", &Version::add},
    {"App.loader", Told{[] { return manager("LoaderManager"); }}},
    {"App.mloader", Told{[] { return manager("MassLoaderManager"); }}},
    {"App.asset", Told{[] { return manager("AssetManager"); }}},
    {"App.drag", Told{[] { return manager("DragManager"); }}},
    {"App.upDateBgsize",
     [](Image* picture) {
         if (picture) App::upDateBgsize(*picture);
     }},
    {"UI3D.wrapperMainui", Told{[] { return &UI3D::wrapperMainui(); }}},
    // A view that is shown directly on the screen, outside of any window: a script creates a UI3D, calls
    // createView("test/youjian.xml") and then addToStage().
    {"UI3D.new", []() -> std::shared_ptr<Owner> { return make<View>(); }},
};
const OfferProperty rootOfView("rootui", [](View& view) { return &view; });
const OfferProperty partsOfView("vars", [](View& view) { return &view; });  // a view has its parts as members
const OfferMember sheets[] = {
    {"addToStage",
     [](View& view, bool atBottom) {
         UIBase3D& screens = UI3D::wrapperMainui();
         screens.addChildAt(view.self(), atBottom ? 0 : screens.numChildren());
     },
     false},
    {"removeFromStage", [](View& view) { view.removeSelf(); }},
    {"closeAll", &DialogManager::closeAll},
    {"getTopBox", [](DialogManager& windows) { return &windows.getTopBox(); }},
    {"dispose",
     [](DialogManager& windows) {
         windows.getTopBox().removeAllChild();
         windows.closeAll();
     }},
    {"closeAll", &TipManager::closeAll},
    {"setDataOBJ", &TipManager::setDataOBJ},
};
const OfferProperty tipOf(
    "target", [](TipManager&) { return TipManager::target.lock().get(); },
    [](TipManager&, Node3D* target) { TipManager::target = target ? target->self() : nullptr; });
const Offer<&App::changeframeRate> pace;

// Starts a timer that calls `function` after `delay` milliseconds, or frames if `frames` is set. A function has only
// one timer, and a second call restarts it. If `cover` is false, a new function object is created that calls
// `function`, so that it gets a timer of its own. Returns the function with which clearTimer() ends the timer, or -1 if
// the delay is 0 and the function has already run.
template <bool repeats, bool frames> ScriptValue startTimer(int delay, ScriptValue function,
                                                            std::optional<std::vector<ScriptValue>> args,
                                                            std::optional<bool> cover) {
    bool replacesTimer = cover.value_or(true);
    ScriptArgs method{function};
    if (!replacesTimer) function = Script::getDef("Handler").object()->construct(method);
    auto listener = ScriptListener::kept(function);
    listener->timerArguments = args.value_or(ScriptArgs());
    TimerManager::create(delay, repeats, frames, listener->then(&ScriptListener::runTimer));
    return delay < 1 ? ScriptValue(-1) : function;
}
const Offer<&TimerManager::timeDelay, &TimerManager::_currFrame> passes;
const OfferAs timers[] = {
    {"TimerManager.count", Told{&TimerManager::count}},
    {"TimerManager.doOnce", startTimer<false, false>},
    {"TimerManager.doLoop", startTimer<true, false>},
    {"TimerManager.doFrameOnce", startTimer<false, true>},
    {"TimerManager.doFrameLoop", startTimer<true, true>},
    {"TimerManager.clearTimer",
     [](ScriptValue function) {
         // Scripts also call this before they have started the timer, with null or -1.
         if (!function.object() || !function.object()->isFunction()) return;
         TimerManager::clearTimer(ScriptListener::of(function)->then(&ScriptListener::runTimer));
     }},
};

// Scripts load texts and tables with App.loader, as in `App.loader.loadTXT("assets/notes.txt", read)`. App.mloader
// loads several files one after the other, in the order of their priorities. Pictures are loaded by a UILoader.
template <LoaderManager::Type type> void load(std::string url, Callback complete, Callback progress, Callback error) {
    LoaderManager::load(url, type, complete, progress, error);
}
template <LoaderManager::Type type>
void loadInQueue(std::string url, int priority, Callback complete, Callback progress, Callback error) {
    MassLoaderManager::load(url, type, priority, complete, progress, error);
}
LoaderManager::Type fileType(int number) {
    return static_cast<LoaderManager::Type>(std::clamp<int>(number, LoaderManager::BMD, LoaderManager::DB));
}
// Reads a script's list of files. A file is given by its path or by a record: ["assets/a.txt", {url: "assets/b.db",
// type: ResLoader.DB, size: 20, priority: 1}].
std::vector<LoaderManager::Item> itemsOf(const std::vector<ScriptValue>& files) {
    std::vector<LoaderManager::Item> items;
    for (const ScriptValue& file : files) {
        if (!file.object()) {
            items.push_back({file.text()});
            continue;
        }
        auto number = [&](const char* field, int otherwise) {
            return file.get(field).isNumber() ? file.get(field).whole() : otherwise;
        };
        LoaderManager::Type type = fileType(number("type", LoaderManager::TXT));
        items.push_back({file.get("url").text(), type, number("size", 1), number("priority", 0)});
    }
    return items;
}
template <auto load> void loadAssets(std::vector<ScriptValue> items, Callback complete, Callback progress) {
    load(itemsOf(items), complete, progress);
}
const bool loadedValuesAreConverted = [] {
    ScriptListener::shapes[&Arg::of<Value>] = [](const void* loaded) {
        return fromValue(*static_cast<const Value*>(loaded));
    };
    return true;
}();
const OfferAs loads[] = {
    {"LoaderManager.load",
     [](std::string url, int type, Callback complete, Callback progress, Callback error) {
         LoaderManager::load(url, fileType(type), complete, progress, error);
     },
     nullptr, nullptr, nullptr},
    {"LoaderManager.loadAssets", loadAssets<&LoaderManager::loadAssets>, nullptr, nullptr},
    {"MassLoaderManager.loadAssets", loadAssets<&MassLoaderManager::loadAssets>, nullptr, nullptr},
    {"LoaderManager.loadTXT", load<LoaderManager::TXT>, nullptr, nullptr, nullptr},
    {"LoaderManager.loadAMF", load<LoaderManager::AMF>, nullptr, nullptr, nullptr},
    {"LoaderManager.loadDB", load<LoaderManager::DB>, nullptr, nullptr, nullptr},
    {"MassLoaderManager.loadTXT", loadInQueue<LoaderManager::TXT>, 1, nullptr, nullptr, nullptr},
    {"MassLoaderManager.loadAMF", loadInQueue<LoaderManager::AMF>, 1, nullptr, nullptr, nullptr},
    {"MassLoaderManager.loadDB", loadInQueue<LoaderManager::DB>, 1, nullptr, nullptr, nullptr},
};
const Offer<&MassLoaderManager::maxLoader, &LoaderManager::tryToCloseLoad, &AssetManager::destroyClips,
            &AssetManager::clearAllBmd>
    loaders;
const OfferAs atOnce("MassLoaderManager.maxLoader=",
                     [](int loads) { MassLoaderManager::maxLoader = std::max(loads, 1); });
// Returns the content of a file that is already loaded, or null. Scripts can also store a content themselves with
// setResLoaded(). Then the game uses that instead of loading the file.
ScriptValue getResLoaded(std::string url) {
    const ResLoader::Content* content = ResLoader::getResLoaded(url);
    if (!content) return nullptr;
    if (auto* text = std::get_if<std::string>(content)) return *text;
    if (auto* value = std::get_if<Value>(content)) return fromValue(*value);
    return nullptr;
}
const OfferAs loaded[] = {
    {"ResLoader.getResLoaded", getResLoaded},
    {"LoaderManager.getResLoaded", getResLoaded},
    {"MassLoaderManager.getResLoaded", getResLoaded},
    {"ResLoader.clearResLoaded", &ResLoader::clearResLoaded},
    {"LoaderManager.clearResLoaded", &ResLoader::clearResLoaded},
    {"MassLoaderManager.clearResLoaded", &ResLoader::clearResLoaded},
    {"ResLoader.setResLoaded",
     [](std::string url, ScriptValue content) {
         if (content.isText()) ResLoader::setResLoaded(url, content.text());
         else ResLoader::setResLoaded(url, toValue(content));
     }},
};
// AssetManager never has pictures. All of them are found by their names in PackMgr.
const OfferAs pictures[] = {
    {"AssetManager.getAsset", [](std::string) { return nullptr; }},
    {"AssetManager.getBitmapData", [](std::string) { return nullptr; }},
    {"AssetManager.hasClass", [](std::string) { return false; }},
};

// The timers that scripts have created. They are kept here until the session ends, because they must run on when the
// script has no reference to them any more.
struct ScriptTimers : Owner {
    std::vector<std::shared_ptr<Owner>> all;
};
// Timers that count ticks and are shared by their names, as in `FrameTimerManager.getTimer().add(5, 0, update)`.
const OfferAs tickers[] = {
    {"FrameTimerManager.getInstance", [](std::string name) { return &FrameTimerManager::getInstance(name); },
     "default"},
    {"FrameTimerManager.getTimer", [](std::string name) { return &FrameTimerManager::getTimer(name); }, "default"},
    {"FrameTimerManager.freeInstance", &FrameTimerManager::freeInstance, "default"},
    {"FrameTimerManager.freeTimer", &FrameTimerManager::freeTimer, "default"},
    {"FrameTimerManager.getAntiSleepTimer", [] { return &FrameTimerManager::getAntiSleepTimer(); }},
    {"FrameTimer.new",
     [](bool countsPeriods, int period) -> Owner* {
         auto timer = make<FrameTimer>(countsPeriods ? FrameTimer::Periods : FrameTimer::Frames, std::max(period, 1));
         return session<ScriptTimers>().all.emplace_back(timer).get();
     },
     false, 1000},
};
const OfferMember ticks[] = {
    {"add", [](FrameTimer& timer, int delay, int repeat, Callback f,
               std::optional<Callback> over) { timer.add(delay, repeat, f, over.value_or(Callback())); }},
    {"remove", &FrameTimer::remove},
    {"dispose", &FrameTimer::dispose},
};

// A timer object for scripts: `new GameTimer(1000, 3)` raises the event "timer" three times, once a second. With a
// `repeatCount` of 0 it runs until stop().
struct GameTimer : Owner {
    int delay = 0, repeatCount = 0, fired = 0;
    bool running = false;
    Listeners timer;

    void start() {
        if (delay <= 0) return;
        if (!running && hasSession()) session<ScriptTimers>().all.push_back(shared_from_this());
        running = true;
        doLoop(delay, &GameTimer::fire);
    }
    void stop() {
        running = false;
        clearTimer(&GameTimer::fire);
        if (hasSession()) drop(session<ScriptTimers>().all, [this](const auto& kept) { return kept.get() == this; });
    }
    void restart() {
        if (running) start();
    }
    void reset() {
        fired = 0;
        restart();
    }
    void fire() {
        ++fired;
        bool wasLast = repeatCount > 0 && fired >= repeatCount;
        if (wasLast) stop();
        timer.send("timer");
    }
};
const OfferAs gameTimer(
    "GameTimer.new",
    [](int delay, int repeatCount) -> std::shared_ptr<Owner> {
        auto clock = make<GameTimer>();
        clock->delay = delay;
        clock->repeatCount = repeatCount;
        return clock;
    },
    0);
const OfferProperty gameTimerProperties[] = {
    {"delay", [](GameTimer& clock) { return clock.delay; },
     [](GameTimer& clock, int delay) {
         clock.delay = delay;
         clock.restart();
     }},
    {"running", [](GameTimer& clock) { return clock.running; }},
};
const OfferMember gameTimerMembers[] = {
    {"addEventListener", [](GameTimer& clock, std::string, Callback f) { clock.timer.add(f); }},
    {"removeEventListener", [](GameTimer& clock, std::string, Callback f) { clock.timer.remove(f); }},
    {"start", &GameTimer::start},
    {"stop", &GameTimer::stop},
    {"reset", &GameTimer::reset},
};

std::string joined(const ScriptArgs& args) { return std::make_shared<ScriptList>(args)->text(); }
// Adds the class and the method of the running script to a line of the log.
std::string getOut(std::string text) {
    DY::Place place = DY::place();
    return Log::getOut(text, place.owner, place.method);
}
template <Log::Severity severity> ScriptValue write(const ScriptArgs& args) {
    bool isLogged = severity != Log::Info || Log::level >= Log::LOG_LEVEL;
    if (isLogged) Log::put(severity, getOut(joined(args)));
    return {};
}
// The functions of App.log write the kind of the line before its text, as in "[warn] no such item".
ScriptValue print(const std::string& kind, const ScriptArgs& args) {
    std::string text = "[" + kind + "]";
    for (const ScriptValue& arg : args) text += " " + arg.text();
    auto writes = kind == "error" ? write<Log::Error> : kind == "warn" ? write<Log::Warning> : write<Log::Info>;
    return writes({text});
}
const OfferAs log[] = {
    {"LogManager.info", [](const ScriptArgs& args) { return print("info", args); }},
    {"LogManager.echo", [](const ScriptArgs& args) { return print("echo", args); }},
    {"LogManager.debug", [](const ScriptArgs& args) { return print("debug", args); }},
    {"LogManager.warn", [](const ScriptArgs& args) { return print("warn", args); }},
    {"LogManager.error", [](const ScriptArgs& args) { return print("error", args); }},
    {"Log.log", write<Log::Info>},
    {"Log.warn", write<Log::Warning>},
    {"Log.error", write<Log::Error>},
    {"Log.alert", Log::alert},
    {"LogManager.print", [](std::string kind, std::vector<ScriptValue> args) { return print(kind, args); }},
    {"LogManager.clear", [] {}},  // the lines aren't stored, so there is nothing to clear
    {"Log.getOut", getOut},
    {"Log.debug",
     [](const ScriptArgs& args) -> ScriptValue {
         Log::alert(getOut(joined(args)));
         return {};
     }},
    {"Log.level=", [](int level) { Log::level = level; }},
};
const Offer<&Log::level, &Log::LOG_LEVEL> gate;

// Texts of scripts. After App.lang.data = {lost: "{0} is lost"} the call App.lang.getLang("lost", "Anna") returns "Anna
// is lost". If there is no text for a code, the result is the code itself.
ScriptValue getLang(const ScriptArgs& args) {
    if (args.empty()) return "";
    const ScriptValue& code = args[0];
    ScriptValue data = manager("LangManager").get("data");
    ScriptValue known = data.object() ? data.get(code.text()) : ScriptValue();
    std::string text = (known.truthy() ? known : code).text();
    for (size_t i = 1; i < args.size(); ++i) {
        std::string placeholder = "{" + std::to_string(i - 1) + "}";
        size_t position = text.find(placeholder);
        if (position != text.npos) text.replace(position, placeholder.size(), args[i].text());
    }
    return text;
}
const OfferAs texts("LangManager.getLang", getLang);

}  // namespace
