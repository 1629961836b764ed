// What scripts find behind App: timers, the log, texts of their own, and the sheets on which windows stand.
#include "base/Log.h"
#include "base/timers.h"
#include "script/Offer.h"
#include "script/Script.h"
#include "velm/App.h"
#include "velm/DialogManager.h"
#include "velm/LoaderManager.h"
#include "velm/TipManager.h"

namespace {

// Registers, while the program starts, the names that scripts reach through App. Some lead to
// classes that getDef() finds by name, others to the game's own objects, and the look-up waits in
// a lambda until it is needed. A timer request passes from wait() through the listener kept for
// the script's function to TimerManager, and clearTimer takes the same path to end it. getLang()
// fills in texts that it reads from LangManager's data.
ScriptValue manager(const char* name) { return Script::getDef(name); }
const OfferAs managers[] = {
    {"App.timer", Told{[] { return manager("TimerManager"); }}},
    {"App.render", Told{[] { return manager("RenderManager"); }}},
    {"App.log", Told{[] { return manager("LogManager"); }}},
    {"App.lang", Told{[] { return manager("LangManager"); }}},
    {"App.tip", Told{[] { return App::tip.get(); }}},
    {"App.loader", Told{[] { return manager("LoaderManager"); }}},
    {"App.dialog", Told{[] { return App::dialog.get(); }}},
    {"App.getBottom", [] { return &App::getBottom(); }},
    {"App.addChild", [](std::shared_ptr<Node3D> part) { App::addChild(part); }},
};
// No class is named here: it follows from the member pointer or from the lambda's first parameter,
// which keeps the two closeAll entries apart.
const OfferMember sheets[] = {
    {"closeAll", &DialogManager::closeAll},
    {"getTopBox", [](DialogManager& windows) { return &windows.getTopBox(); }},
    {"closeAll", &TipManager::closeAll},
};

// Timers go by the function: asking again replaces the time, unless `cover` is false. What is answered ends that one.
template <bool repeats, bool frames> ScriptValue wait(int delay, ScriptValue function,
                                                      std::optional<std::vector<ScriptValue>> args,
                                                      std::optional<bool> cover) {
    ScriptArgs method{function};
    // The Handler is a new object, and both kept() and the returned value use it instead of the
    // bare function, so this timer stays separate from one on the function itself.
    if (!cover.value_or(true)) function = Script::getDef("Handler").object()->construct(method);
    auto listener = ScriptListener::kept(function);
    // Omitted arguments become an empty list, so those of an earlier request can't remain in the
    // listener.
    listener->given = args.value_or(ScriptArgs());
    TimerManager::create(delay, repeats, frames, listener->then(&ScriptListener::due));
    return function;
}
const OfferAs timers[] = {
    {"TimerManager.doOnce", wait<false, false>},
    {"TimerManager.doLoop", wait<true, false>},
    {"TimerManager.doFrameOnce", wait<false, true>},
    {"TimerManager.doFrameLoop", wait<true, true>},
    {"TimerManager.clearTimer",
     [](ScriptValue function) {
         // The callback must be made just as in wait(), because the timer is found by it.
         TimerManager::clearTimer(ScriptListener::kept(function)->then(&ScriptListener::due));
     }},
};

// App.loader.loadTXT("assets/notes.txt", read)
const OfferAs loads(
    "LoaderManager.loadTXT",
    [](std::string url, Callback complete, Callback progress, Callback error) {
        LoaderManager::load(url, LoaderManager::TXT, complete, progress, error);
    },
    nullptr, nullptr, nullptr);

template <Log::Severity severity> ScriptValue say(const ScriptArgs& args) {
    // Indexed by the severity, so the order must follow the values of Log::Severity.
    constexpr const char* kinds[] = {"[info]", "[warn]", "[error]"};
    std::string text = kinds[severity];
    for (const ScriptValue& arg : args) text += " " + arg.text();
    if (severity == Log::Info) Log::log(text);
    else if (severity == Log::Warning) Log::warn(text);
    else Log::error(text);
    return {};
}
const OfferAs log[] = {
    {"LogManager.info", say<Log::Info>},    {"LogManager.echo", say<Log::Info>},   {"LogManager.debug", say<Log::Info>},
    {"LogManager.warn", say<Log::Warning>}, {"LogManager.error", say<Log::Error>},
};

// App.lang.data = {lost: "{0} is lost"}, App.lang.getLang("lost", name). A code without a text stands for itself.
ScriptValue getLang(const ScriptArgs& args) {
    if (args.empty()) return "";
    ScriptValue data = manager("LangManager").get("data");
    ScriptValue known = data.object() ? data.get(args[0].text()) : ScriptValue();
    std::string text = (known.truthy() ? known : args[0]).text();
    // The code is args[0], so args[1] fills {0}: "{0} of {1}" with 2 and 5 becomes "2 of 5". Each
    // argument replaces just the first place with its number, and one without a place is ignored.
    for (size_t i = 1; i < args.size(); ++i) {
        std::string place = "{" + std::to_string(i - 1) + "}";
        if (size_t at = text.find(place); at != text.npos) text.replace(at, place.size(), args[i].text());
    }
    return text;
}
const OfferAs texts("LangManager.getLang", getLang);

}  // namespace
