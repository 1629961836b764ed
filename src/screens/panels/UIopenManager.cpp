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

constexpr int voiceGap = 2000, dayCheckFrames = 60;
constexpr int qifuId = 1010, lianzhi = 1012;  // the prayer and the training, among the activities of the welfare window

// Panels of activities open only while the main screen has their button.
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

// The windows by their keys. Scripts may name others, as long as they live: ScriptApp.uicladic.arena = "ArenaView".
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
    // What can't be opened in a place doesn't stay open there either, and what was offered elsewhere would be in his
    // way.
    sceneLeft().add(then([this] {
        for (const auto& [key, panel] : std::map(DialogDic_))
            if (panel->isPopup() && (panel->isOffered || !OpenRule::allows(key))) panel->close();
    }));
}

void UIopenManager::Open(const MenuParams& request) {
    auto& self = session<UIopenManager>();
    Dialog* panel = getDiaog(request.type);
    bool isShown = panel && panel->isPopup();
    if (request.action == MenuParams::CLOSE || (request.action == MenuParams::ACTION_AUTO && isShown)) {
        if (panel) panel->close();
        else self.create(request.type);  // the chat is there before it is ever shown
    } else if (checkRules(request)) {
        self.open(request);
    }
}

void UIopenManager::open(const MenuParams& request) {
    if (request.type == "tenmoney") return MoneyUtil::chongzhi(request.index);
    if (request.type == "pray") return open({"fuli", 0, MenuParams::OPEN, ActivityTag{qifuId}});
    if (request.type == "suffer") return open({"fuli", 0, MenuParams::OPEN, ActivityTag{lianzhi}});
    if (Dialog* window = insurance.made(); window && window->isPopup()) window->close();
    Dialog* panel = getDiaog(request.type);
    if (!panel) panel = create(request.type);
    if (panel) show(*panel, request);
    Asker nobody(nullptr);
    session<Unanswered>().askAgain(ConnectionManager::getConnection());
}

Dialog* UIopenManager::create(const std::string& key) {
    ScriptValue view = uicladic()->get(key);
    if (!view.truthy()) return nullptr;
    std::shared_ptr<Dialog> panel;
    guarded("panel " + key, [&] {
        // The session's own, so that whoever asks for it by its class means the one that the player sees. Only what
        // opens under a second key as well is made again.
        auto* own = dynamic_cast<Dialog*>(session().getInstanceScript(view.text()));
        bool isTaken = any(DialogDic_, [&](const auto& entry) { return entry.second.get() == own; });
        if (own) panel = std::dynamic_pointer_cast<Dialog>(isTaken ? runScript(view.text()) : own->shared_from_this());
    });
    if (!panel) {
        Log::warn("panel " + key + ": no Dialog is made by", view.text());
        return nullptr;
    }
    addDiaog(key, panel);
    return panel.get();
}

void UIopenManager::addDiaog(const std::string& key, std::shared_ptr<Dialog> panel) {
    panel->name = key;
    session<UIopenManager>().DialogDic_[key] = std::move(panel);
}

void UIopenManager::show(Dialog& panel, const MenuParams& request) {
    if (!panel.isPopup()) {
        NewSoundControl::getInstance().playAudio("open");
        if (CacheTimer::time - lastPlayTime_ > voiceGap) {
            lastPlayTime_ = CacheTimer::time;
            Hooks::playPanelVoice(request.type);
        }
        if (isModule(panel)) SendEvent(Events::panelComes);
    }
    bool closes = panel.closeOther;  // some stand beside others whoever opens them
    panel.closeOther = closes && request._isCloseOther && !isOpen("wakuang");
    panel.index = request.index;
    panel.tag = request.tag;
    Taps::appeared(panel);
    bool outer = std::exchange(isShowing_, true);  // what closes for it doesn't bring the main screen back
    {
        Asker asker(panel.self());
        FromTop top;
        guarded("panel " + request.type, [&] { panel.show(); });
    }
    isShowing_ = outer;
    panel.closeOther = closes;
    if (isModule(panel)) panel.uirect = Rectangle{0, 0, panel.width(), panel.height()};
    tellMainScreen();
}

// Its pages begin as if they came on the stage now.
static void beginAnew(Node3D& part) {
    if (dynamic_cast<View*>(&part)) part.addedToStage();
    auto all = part.children();
    for (const auto& child : all)
        if (child->parent() == &part) beginAnew(*child);
}

void UIopenManager::showAnew() {
    constexpr int again = 200;
    auto& self = session<UIopenManager>();
    bool isInHand = TextInput::focused() || UIMouseMgr::isTouched();
    if (isInHand || session<Unanswered>().awaits()) return self.doOnce(again, [] { showAnew(); });
    ShownAnew anew;
    for (const auto& window : openWindows()) {
        auto panel = std::dynamic_pointer_cast<Dialog>(window);
        if (!panel || !panel->isPopup() || panel->closing) continue;
        Asker asker(panel);
        guarded("panel " + panel->name, [&] {
            beginAnew(*panel);
            panel->opened();
            Extension::goOn(*panel, "show");
        });
    }
}

void UIopenManager::tellMainScreen() {
    bool open = any(DialogDic_, [](auto& entry) { return entry.second->isPopup() && isModule(*entry.second); });
    if (isShowing_ || isOpenModule_ == open) return;
    isOpenModule_ = open;
    if (!open) NewSoundControl::getInstance().playAudio("close");
    SendEvent(Events::mobiletask_show, !open);
}

bool UIopenManager::isOpen(std::string_view key) {
    Dialog* panel = getDiaog(key);
    return panel && panel->isPopup();
}

Dialog* UIopenManager::getDiaog(std::string_view key) {
    return valueIn(session<UIopenManager>().DialogDic_, key).get();
}

void UIopenManager::closeDialog(std::string_view key) {
    if (Dialog* panel = getDiaog(key)) panel->close();
}

bool UIopenManager::isOpenModule() { return session<UIopenManager>().isOpenModule_; }

void UIopenManager::addDisclose(int64_t id, const std::string& key, int cells) {
    if (!id) return;
    auto& self = session<UIopenManager>();
    drop(self.closeArr_, [&](const Watch& watch) { return watch.key == key; });
    self.closeArr_.push_back({id, key, cells});
    self.doFrameLoop(dayCheckFrames, &UIopenManager::checkDistances);
}

void openAt(int32_t npc, const MenuParams& panel) {
    UIopenManager::Open(panel);
    UIopenManager::addDisclose(npc, panel.type);
}

void UIopenManager::checkDistances() {
    auto watched = closeArr_;
    for (const Watch& watch : watched)
        if (isOpen(watch.key) && !Hooks::isInview(watch.id, watch.cells)) closeDialog(watch.key);
    drop(closeArr_, [](const Watch& watch) { return !isOpen(watch.key); });
    if (closeArr_.empty()) clearTimer(&UIopenManager::checkDistances);
}

static const Answer opens(Prompts::openPanel, [](const std::string& key, int tab) {
    UIopenManager::Open({key, tab, MenuParams::OPEN});
});
