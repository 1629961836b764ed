// What scripts find behind App: timers, the log, texts of their own, and the sheets on which windows stand.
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

// App.addStageEvent("resize", arrange); touches come from App.stage.
void addStageEvent(std::string type, Callback hears) {
    static const std::map<std::string_view, Input::Kind> kinds = {{"resize", Input::Resize},
                                                                  {"activate", Input::Activate},
                                                                  {"deactivate", Input::Deactivate},
                                                                  {"keyDown", Input::KeyDown},
                                                                  {"keyUp", Input::KeyUp}};
    auto known = kinds.find(type);
    if (known == kinds.end()) throw ScriptError("no event of the stage is called " + type);
    App::addStageEvent(known->second, hears);
}

ScriptValue manager(const char* name) { return Script::getDef(name); }
// Hears of all touches, and knows where the last one was.
ScriptValue stage() {
    ScriptValue all = manager("UIMouseMgr").get("stage");
    DevicePoint finger = UIMouseMgr::place(UIMouseMgr::last);
    all.object()->set("mouseX", finger.x);
    all.object()->set("mouseY", finger.y);
    all.object()->set("frameRate", Config::GAME_FPS);
    return all;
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
    // What stands beside the world without a window: new UI3D(), createView("test/youjian.xml"), addToStage().
    {"UI3D.new", []() -> std::shared_ptr<Owner> { return make<View>(); }},
};
const OfferProperty rootOfView("rootui", [](View& view) { return &view; });
const OfferProperty partsOfView("vars", [](View& view) { return &view; });  // by their names
const OfferMember sheets[] = {
    {"addToStage",
     [](View& view, bool beneath) {
         UIBase3D& screens = UI3D::wrapperMainui();
         screens.addChildAt(view.self(), beneath ? 0 : screens.numChildren());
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

// Timers go by the function: asking again replaces the time, unless `cover` is false. What is answered ends that one;
// -1 when it has run already.
template <bool repeats, bool frames> ScriptValue wait(int delay, ScriptValue function,
                                                      std::optional<std::vector<ScriptValue>> args,
                                                      std::optional<bool> cover) {
    ScriptArgs method{function};
    if (!cover.value_or(true)) function = Script::getDef("Handler").object()->construct(method);
    auto listener = ScriptListener::kept(function);
    listener->timerArguments = args.value_or(ScriptArgs());
    TimerManager::create(delay, repeats, frames, listener->then(&ScriptListener::runTimer));
    return delay < 1 ? ScriptValue(-1) : function;
}
const Offer<&TimerManager::timeDelay, &TimerManager::_currFrame> passes;
const OfferAs timers[] = {
    {"TimerManager.count", Told{&TimerManager::count}},
    {"TimerManager.doOnce", wait<false, false>},
    {"TimerManager.doLoop", wait<true, false>},
    {"TimerManager.doFrameOnce", wait<false, true>},
    {"TimerManager.doFrameLoop", wait<true, true>},
    {"TimerManager.clearTimer",
     [](ScriptValue key) {
         bool isTimer = key.object() && key.object()->isFunction();  // there may be none yet
         if (isTimer) TimerManager::clearTimer(ScriptListener::of(key)->then(&ScriptListener::runTimer));
     }},
};

// App.loader.loadTXT("assets/notes.txt", read), or among many, the most urgent first: App.mloader.loadTXT(url, 0,
// read). What is loaded is text or values; a UILoader shows pictures.
template <LoaderManager::Type type> void load(std::string url, Callback complete, Callback progress, Callback error) {
    LoaderManager::load(url, type, complete, progress, error);
}
template <LoaderManager::Type type>
void loadOneOfMany(std::string url, int priority, Callback complete, Callback progress, Callback error) {
    MassLoaderManager::load(url, type, priority, complete, progress, error);
}
LoaderManager::Type fileType(int number) {
    return static_cast<LoaderManager::Type>(std::clamp<int>(number, LoaderManager::BMD, LoaderManager::DB));
}
// App.mloader.loadAssets(["assets/a.txt", {url: "assets/b.db", type: ResLoader.DB, size: 20, priority: 1}], over)
std::vector<LoaderManager::Item> itemsOf(const std::vector<ScriptValue>& given) {
    std::vector<LoaderManager::Item> items;
    for (const ScriptValue& one : given) {
        auto number = [&](const char* name, int otherwise) {
            return one.get(name).isNumber() ? one.get(name).whole() : otherwise;
        };
        if (!one.object()) items.push_back({one.text()});
        else
            items.push_back({one.get("url").text(), fileType(number("type", LoaderManager::TXT)), number("size", 1),
                             number("priority", 0)});
    }
    return items;
}
template <auto load> void loadAssets(std::vector<ScriptValue> items, Callback complete, Callback progress) {
    load(itemsOf(items), complete, progress);
}
const bool valuesAreShown = [] {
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
    {"MassLoaderManager.loadTXT", loadOneOfMany<LoaderManager::TXT>, 1, nullptr, nullptr, nullptr},
    {"MassLoaderManager.loadAMF", loadOneOfMany<LoaderManager::AMF>, 1, nullptr, nullptr, nullptr},
    {"MassLoaderManager.loadDB", loadOneOfMany<LoaderManager::DB>, 1, nullptr, nullptr, nullptr},
};
const Offer<&MassLoaderManager::maxLoader, &LoaderManager::tryToCloseLoad, &AssetManager::destroyClips,
            &AssetManager::clearAllBmd>
    loaders;
const OfferAs atOnce("MassLoaderManager.maxLoader=",
                     [](int loads) { MassLoaderManager::maxLoader = std::max(loads, 1); });
// What a script puts there is found before anything is loaded.
ScriptValue getResLoaded(std::string url) {
    const ResLoader::Content* content = ResLoader::getResLoaded(url);
    if (!content) return nullptr;
    auto* text = std::get_if<std::string>(content);
    auto* value = std::get_if<Value>(content);
    return text ? ScriptValue(*text) : value ? fromValue(*value) : nullptr;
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
// Pictures by their names are in PackMgr, and none are here.
const OfferAs pictures[] = {
    {"AssetManager.getAsset", [](std::string) { return nullptr; }},
    {"AssetManager.getBitmapData", [](std::string) { return nullptr; }},
    {"AssetManager.hasClass", [](std::string) { return false; }},
};

// These count ticks, and are shared by their names: FrameTimerManager.getTimer().add(5, 0, look).
struct OwnTickers : Owner {  // they tick on when the script has let go of them
    std::vector<std::shared_ptr<Owner>> all;
};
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
         return session<OwnTickers>().all.emplace_back(timer).get();
     },
     false, 1000},
};
const OfferMember ticks[] = {
    {"add", [](FrameTimer& timer, int delay, int repeat, Callback f,
               std::optional<Callback> over) { timer.add(delay, repeat, f, over.value_or(Callback())); }},
    {"remove", &FrameTimer::remove},
    {"dispose", &FrameTimer::dispose},
};

// A clock of their own, that tells "timer": new GameTimer(1000, 3).
struct GameTimer : Owner {
    int delay = 0, repeatCount = 0, fired = 0;
    bool running = false;
    Listeners timer;

    void start() {
        if (delay <= 0) return;
        if (!std::exchange(running, true) && hasSession()) session<OwnTickers>().all.push_back(shared_from_this());
        doLoop(delay, &GameTimer::fire);
    }
    void stop() {
        running = false;
        clearTimer(&GameTimer::fire);
        if (hasSession()) drop(session<OwnTickers>().all, [this](const auto& one) { return one.get() == this; });
    }
    void restart() {
        if (running) start();
    }
    void reset() {
        fired = 0;
        restart();
    }
    void fire() {
        if (++fired >= repeatCount && repeatCount > 0) stop();
        timer.send("timer");
    }
};
const OfferAs clockOfTheirOwn(
    "GameTimer.new",
    [](int delay, int repeatCount) -> std::shared_ptr<Owner> {
        auto clock = make<GameTimer>();
        clock->delay = delay;
        clock->repeatCount = repeatCount;
        return clock;
    },
    0);
const OfferProperty ofClocks[] = {
    {"delay", [](GameTimer& clock) { return clock.delay; },
     [](GameTimer& clock, int delay) {
         clock.delay = delay;
         clock.restart();
     }},
    {"running", [](GameTimer& clock) { return clock.running; }},
};
const OfferMember clockMembers[] = {
    {"addEventListener", [](GameTimer& clock, std::string, Callback f) { clock.timer.add(f); }},
    {"removeEventListener", [](GameTimer& clock, std::string, Callback f) { clock.timer.remove(f); }},
    {"start", &GameTimer::start},
    {"stop", &GameTimer::stop},
    {"reset", &GameTimer::reset},
};

std::string said(const ScriptArgs& args) { return std::make_shared<ScriptList>(args)->text(); }
std::string getOut(std::string text) {
    DY::Place place = DY::place();
    return Log::getOut(text, place.owner, place.method);
}
template <Log::Severity severity> ScriptValue write(const ScriptArgs& args) {
    if (severity != Log::Info || Log::level >= Log::LOG_LEVEL) Log::put(severity, getOut(said(args)));
    return {};
}
// Of App.log, which names the kind of each line.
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
    {"LogManager.clear", [] {}},  // it keeps none
    {"Log.getOut", getOut},
    {"Log.debug",
     [](const ScriptArgs& args) -> ScriptValue {
         Log::alert(getOut(said(args)));
         return {};
     }},
    {"Log.level=", [](int level) { Log::level = level; }},
};
const Offer<&Log::level, &Log::LOG_LEVEL> gate;

// App.lang.data = {lost: "{0} is lost"}, App.lang.getLang("lost", name). A code without a text stands for itself.
ScriptValue getLang(const ScriptArgs& args) {
    if (args.empty()) return "";
    ScriptValue data = manager("LangManager").get("data");
    ScriptValue known = data.object() ? data.get(args[0].text()) : ScriptValue();
    std::string text = (known.truthy() ? known : args[0]).text();
    for (size_t i = 1; i < args.size(); ++i) {
        std::string place = "{" + std::to_string(i - 1) + "}";
        if (size_t at = text.find(place); at != text.npos) text.replace(at, place.size(), args[i].text());
    }
    return text;
}
const OfferAs texts("LangManager.getLang", getLang);

}  // namespace
