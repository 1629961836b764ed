#include "screens/panels/UIopenManager.h"

#include "base/clock.h"
#include "base/Log.h"
#include "base/maps.h"
#include "base/report.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/Prompts.h"
#include "net/ConnectionManager.h"
#include "net/Unanswered.h"
#include "screens/hooks.h"
#include "screens/NewSoundControl.h"
#include "screens/panels/events.h"
#include "screens/panels/NpcService.h"
#include "screens/panels/room.h"
#include "screens/panels/rules.h"
#include "screens/panels/SystemOpen.h"
#include "screens/screen.h"
#include "screens/texts.h"
#include "script/Extension.h"
#include "script/Offer.h"
#include "script/Screen.h"
#include "velm/anew.h"
#include "velm/Asker.h"
#include "velm/Dialog.h"
#include "velm/DialogManager.h"
#include "velm/StageObj.h"
#include "velm/Taps.h"
#include "velm/TextInput.h"
#include "velm/UIMouseMgr.h"

namespace {

const Screen<Dialog> insurance("EqTouBaoView");

constexpr int voiceGap = 2000, distanceCheckFrames = 60;
constexpr int prayerActivity = 1010, trainingActivity = 1012;  // two pages of the welfare window

// Whether the main screen has the button that a panel needs. If not, the player is told so.
bool checkButton(const std::string& key) {
    if (key == "xinshouchong" && Hooks::buttonOver(key)) {
        AlertCode(Texts::notYetOpen);
        return false;
    }
    return Hooks::isHaveOpenBut(key);
}

bool checkRules(const MenuParams& request) {
    return SystemOpen::OpenMobuleBoo(request.type, Aloud) &&
           (!request.index || SystemOpen::PageOpen(request.type, request.index, Aloud)) &&
           OpenRule::allows(request.type) && checkButton(request.type);
}

// The class name of each panel by its key. Scripts may add panels or replace them: ScriptApp.uicladic.arena =
// "ArenaView".
const std::shared_ptr<ScriptMap>& uicladic() {
    static const auto all = std::make_shared<ScriptMap>();
    if (all->keys().empty())
        for (const PanelKey& panel : panels()) all->set(std::string(panel.key), std::string(panel.view.name));
    return all;
}
const OfferAs windowsByKeys("ScriptApp.uicladic", Told{[]() -> ScriptValue { return uicladic(); }});

}  // namespace

UIopenManager::UIopenManager() {
    DialogManager::current().addEventListener(UIEvent::DialogClose, then(&UIopenManager::tellMainScreen));
    sceneLeft().add(then(&UIopenManager::closeForNewScene));
}

// Closes panels that the game has opened by itself, and those that can't be opened in the new scene.
void UIopenManager::closeForNewScene() {
    auto panels = panels_;  // closing one may open or add others
    for (const auto& [key, panel] : panels)
        if (panel->isPopup() && (panel->isOffered || !OpenRule::allows(key))) panel->close();
}

void UIopenManager::Open(const MenuParams& request) {
    auto& self = session<UIopenManager>();
    Dialog* panel = getDiaog(request.type);
    bool isShown = panel && panel->isPopup();
    bool closes = request.action == MenuParams::CLOSE || (request.action == MenuParams::ACTION_AUTO && isShown);
    if (closes) {
        if (panel) panel->close();
        else self.create(request.type);  // the chat is created in this way before it is shown for the first time
    } else if (checkRules(request)) {
        self.open(request);
    }
}

void UIopenManager::open(const MenuParams& request) {
    if (request.type == "tenmoney") return MoneyUtil::chongzhi(request.index);
    if (request.type == "pray") return open({"fuli", 0, MenuParams::OPEN, ActivityTag{prayerActivity}});
    if (request.type == "suffer") return open({"fuli", 0, MenuParams::OPEN, ActivityTag{trainingActivity}});
    if (Dialog* window = insurance.made(); window && window->isPopup()) window->close();
    Dialog* panel = getDiaog(request.type);
    if (!panel) panel = create(request.type);
    if (panel) show(*panel, request);
    Asker nobody(nullptr);  // these requests aren't caused by the player's tap
    session<Unanswered>().askAgain(ConnectionManager::getConnection());
}

// Creates the panel with this key. Null when there is no such panel.
Dialog* UIopenManager::create(const std::string& key) {
    ScriptValue view = uicladic()->get(key);
    if (!view.truthy()) return nullptr;
    std::string windowClass = view.text();
    std::shared_ptr<Dialog> panel;
    guarded("panel " + key, [&] {
        // Uses the session's object of this class, so that session<T>() returns the window that the player sees. A
        // second object is made only when the first one already belongs to another key.
        auto* shared = dynamic_cast<Dialog*>(session().getInstanceScript(windowClass));
        if (!shared) return;
        bool hasOtherKey = any(panels_, [&](const auto& entry) { return entry.second.get() == shared; });
        std::shared_ptr<Owner> window = hasOtherKey ? runScript(windowClass) : shared->shared_from_this();
        panel = std::dynamic_pointer_cast<Dialog>(window);
    });
    if (!panel) {
        Log::warn("panel " + key + ": no Dialog is made by", windowClass);
        return nullptr;
    }
    addDiaog(key, panel);
    return panel.get();
}

void UIopenManager::addDiaog(const std::string& key, std::shared_ptr<Dialog> panel) {
    panel->name = key;
    session<UIopenManager>().panels_[key] = std::move(panel);
}

// Shows a panel with the tab and the data of the request. A panel that is open already is shown again with them.
void UIopenManager::show(Dialog& panel, const MenuParams& request) {
    if (!panel.isPopup()) {
        NewSoundControl::getInstance().playAudio("open");
        bool isVoiceAllowed = CacheTimer::time - lastPlayTime_ > voiceGap;
        if (isVoiceAllowed) {
            lastPlayTime_ = CacheTimer::time;
            Hooks::playPanelVoice(request.type);
        }
        if (isModule(panel)) SendEvent(Events::panelComes);
    }
    bool usuallyClosesOther = panel.closeOther;
    panel.closeOther = usuallyClosesOther && request._isCloseOther && !isOpen("wakuang");  // the mine stays open
    panel.index = request.index;
    panel.tag = request.tag;
    Taps::appeared(panel);  // a quick second tap was meant for what the panel covers now, so the panel ignores it
    // Opening this panel closes others. Until it is done, the main screen isn't told, or it would appear for a moment.
    bool wasShowing = isShowing_;
    isShowing_ = true;
    {
        Asker asker(panel.self());  // the panel shows a waiting circle if its data take long
        FromTop top;                // its lists begin at their top
        guarded("panel " + request.type, [&] { panel.show(); });
    }
    isShowing_ = wasShowing;
    panel.closeOther = usuallyClosesOther;
    if (isModule(panel)) panel.uirect = Rectangle{0, 0, panel.width(), panel.height()};  // takes taps everywhere
    tellMainScreen();
}

// Calls addedToStage() again for a window and all pages in it. That may add or remove children, so the loop goes over a
// copy.
static void beginAnew(Node3D& part) {
    if (dynamic_cast<View*>(&part)) part.addedToStage();
    auto children = part.children();
    for (const auto& child : children)
        if (child->parent() == &part) beginAnew(*child);
}

// Fills all open windows again, after the connection was lost or another day has begun. This waits while the player is
// using a window, and while the data of the session are still arriving.
void UIopenManager::showAnew() {
    constexpr int retryDelay = 200;  // milliseconds
    bool isPlayerBusy = TextInput::focused() || UIMouseMgr::isTouched();
    bool areDataMissing = session<Unanswered>().awaits();
    if (isPlayerBusy || areDataMissing) return session<UIopenManager>().doOnce(retryDelay, [] { showAnew(); });
    ShownAnew anew;  // tells the windows to keep their tab and what the player has selected
    for (const auto& window : openWindows()) {
        auto panel = std::dynamic_pointer_cast<Dialog>(window);
        bool isShown = panel && panel->isPopup() && !panel->closing;
        if (!isShown) continue;
        Asker asker(panel);  // the panel shows a waiting circle if the server takes long
        guarded("panel " + panel->name, [&] {
            beginAnew(*panel);
            panel->opened();
            Extension::goOn(*panel, "show");
        });
    }
}

// Hides or shows the main screen when the first panel has opened or the last one has closed.
void UIopenManager::tellMainScreen() {
    bool open = any(panels_, [](auto& entry) { return entry.second->isPopup() && isModule(*entry.second); });
    if (isShowing_ || isOpenModule_ == open) return;
    isOpenModule_ = open;
    if (!open) NewSoundControl::getInstance().playAudio("close");
    SendEvent(Events::mobiletask_show, !open);
}

bool UIopenManager::isOpen(std::string_view key) {
    Dialog* panel = getDiaog(key);
    return panel && panel->isPopup();
}

Dialog* UIopenManager::getDiaog(std::string_view key) { return valueIn(session<UIopenManager>().panels_, key).get(); }

void UIopenManager::closeDialog(std::string_view key) {
    if (Dialog* panel = getDiaog(key)) panel->close();
}

bool UIopenManager::isOpenModule() { return session<UIopenManager>().isOpenModule_; }

void UIopenManager::addDisclose(int64_t id, const std::string& key, int cells) {
    if (!id) return;
    auto& self = session<UIopenManager>();
    drop(self.watches_, [&](const Watch& watch) { return watch.key == key; });
    self.watches_.push_back({id, key, cells});
    self.doFrameLoop(distanceCheckFrames, &UIopenManager::checkDistances);
}

void openAt(int32_t npc, const MenuParams& panel) {
    UIopenManager::Open(panel);
    UIopenManager::addDisclose(npc, panel.type);
}

void UIopenManager::checkDistances() {
    auto watched = watches_;
    for (const Watch& watch : watched)
        if (isOpen(watch.key) && !Hooks::isInview(watch.id, watch.cells)) closeDialog(watch.key);
    drop(watches_, [](const Watch& watch) { return !isOpen(watch.key); });
    if (watches_.empty()) clearTimer(&UIopenManager::checkDistances);
}

static const Answer opens(Prompts::openPanel, [](const std::string& key, int tab) {
    UIopenManager::Open({key, tab, MenuParams::OPEN});
});
