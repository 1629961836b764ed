#include "screens/widgets/TabPane.h"

#include "base/number.h"
#include "screens/NewSoundControl.h"
#include "screens/panels/rules.h"
#include "screens/panels/SystemOpen.h"
#include "screens/widgets/AddTishi.h"
#include "script/Extension.h"
#include "script/Offer.h"
#include "script/PackageRule.h"
#include "velm/anew.h"
#include "velm/UIButton.h"
#include "velm/View.h"

namespace {

// Whether the player can select the tab with this button. False for null.
bool canSelect(const UIButton* button) {
    return button && button->visible() && !button->disabled() && button->mouseEnabled;
}

// The key of the panel to which the button belongs.
std::string keyOf(const UIButton& button) { return button.parent() ? button.parent()->name : ""; }

const PackageRule tabClick("ScriptViewUtil", "TabClick");

// The red dot of a tab. Without a rule for the tab it is left alone, because the window may show a dot there itself.
enum DotState { NoRule, Off, On };
DotState dotOf(const UIButton& button, int tab) {
    std::string panel = keyOf(button);
    if (!RedDot::isKnown(panel, tab)) return NoRule;
    return RedDot::isOn(panel, tab) ? On : Off;
}

// The pages as an array for scripts, which create a page when its tab is selected:
//   if (!tabs.getAllComponent()[1]) tabs.getAllComponent()[1] = new Notes();
struct Pages : ScriptObject {
    explicit Pages(TabPane& tabs) : tabs(tabs.self()) {}
    TabPane* there() const { return static_cast<TabPane*>(tabs.lock().get()); }
    ScriptValue get(const std::string& name) override {
        if (!there()) return {};
        if (name == "length") return there()->length();
        return toScript(there()->getCom(toInt(toNumber(name, -1))));
    }
    void set(const std::string& name, const ScriptValue& page) override {
        if (there()) there()->setCom(toInt(toNumber(name, -1)), fromScript<std::shared_ptr<UIBase3D>>(page));
    }
    const std::weak_ptr<Node3D> tabs;
};

}  // namespace

TabPane::TabPane(Callback handler, bool exeOpen)
    : handler_(handler.alive() ? std::move(handler) : then(&TabPane::tellPage)), exeOpen_(exeOpen) {
    name = "tabpane";
}

// Adds a tab whose page is a part of the window's layout. The page is taken out of the window until its tab is
// selected.
void TabPane::additem(UIButton& button, UIBase3D& page) {
    auto view = std::static_pointer_cast<UIBase3D>(page.self());
    bool isShown = getCom(index_) == &page;  // several tabs may share a page
    if (!isShown) page.removeSelf();
    addTab(button, {view, nullptr});
}

void TabPane::addBtnArr(const std::vector<UIButton*>& buttons) {
    for (UIButton* button : buttons) additem(*button);
}

// Adds a tab with a new button for each label. The buttons stand side by side in `parent`.
void TabPane::addRow(UIBase3D& parent, const std::vector<std::string>& labels) {
    constexpr double gap = 12;
    double x = 0;
    for (const std::string& label : labels) {
        auto& button = parent.add<UIButton>();
        button.skin("png.comp.btn.btn_yeqian");
        button.label(label);
        button.labelSize(20);
        button.x(x);
        x += button.width() + gap;
        additem(button);
    }
}

// Adds a tab for a button. If the tabs belong to a panel (`exeOpen_`), the button shows a red dot while the feature's
// rule for this tab says so.
void TabPane::addTab(UIButton& button, Page page) {
    auto index = static_cast<int64_t>(tabs_.size());
    tabs_.push_back({&button, button.visible(), std::move(page)});
    button.scaleEffect = false;
    button.clickHandler(then([this, index] { tapped(index); }));
    if (!exeOpen_) return;
    auto dotState = [tab = &button, index] { return dotOf(*tab, static_cast<int>(index)); };
    follow(button, dotState).tell([tab = &button](DotState dot) {
        if (dot != NoRule) showTishi(*tab, dot == On, tab->width() - 24, -2);
    });
}

void TabPane::tapped(int64_t tapped) {
    int index = static_cast<int>(tapped);
    if (exeOpen_ && !mayOpen(index)) return setselected(index_);
    if (index != index_) {
        NewSoundControl::getInstance().playAudio("tabclick");
        startOver(index);
    }
    setindex(index);
}

// Whether a tab is open for the player. Both checks tell him what he lacks.
bool TabPane::mayOpen(int index) const {
    std::string key = keyOf(*tabs_[index].button);
    bool isReached = SystemOpen::PageOpen(key, index, Aloud), isAllowed = OpenRule::allows(key, index);
    return isReached && isAllowed;
}

// Resets the player's choices in the window around the tabs, and on the new page if that is visible already because
// several tabs share it. Other pages are reset when they come onto the stage.
void TabPane::startOver(int index) {
    Node3D* window = parent();
    while (window && !dynamic_cast<View*>(window)) window = window->parent();
    if (window) static_cast<View*>(window)->startOver();
    if (UIBase3D* page = getCom(index); page && page->scene()) View::startAll(*page);
}

// Selects a tab, shows its page and calls the handler. If the tab is selected already, the handler is called only with
// `exe` or after doubleClick(true).
void TabPane::setindex(int index, bool exe) {
    bool isWrong = index >= static_cast<int>(tabs_.size()) || (exe && index < 0);  // for example in a link
    if (isWrong) index = 0;
    bool keepsTab = isShownAnew && canSelect(getBut(index_));  // the window is only refreshed
    if (keepsTab) index = index_;
    bool isNew = index != index_;
    setselected(index);
    std::optional<FromTop> top;
    if (isNew) {
        top.emplace();  // the lists on the new page begin at their top
        showPage();
    }
    if (isNew || exe || isDoubleClick_) handler_(index);
    // A script of the downloaded package may also want to know the new tab. It is called later, because the window may
    // still be under construction now.
    if (isNew && tabClick.isThere()) callLater(&TabPane::tellPackage);
}

void TabPane::tellPackage() { tabClick(getCom(index_), index_, static_cast<UIBase3D*>(this)); }

void TabPane::setselected(int index) {
    index_ = index;
    for (int i = 0; i < static_cast<int>(tabs_.size()); ++i) tabs_[i].button->selected(i == index);
}

// Shows the page of the selected tab, which is created if necessary. If the previous tab has the same page, it stays.
void TabPane::showPage() {
    UIBase3D* page = nullptr;
    if (index_ >= 0 && index_ < static_cast<int>(tabs_.size())) {
        Page& selected = tabs_[index_].page;
        if (!selected.view && selected.make) selected.view = selected.make();
        if (!selected.view && selected.other) selected.view = selected.other->fresh();
        page = selected.view.get();
    }
    for (int i = numChildren() - 1; i >= 0; --i)
        if (getChildAt(i) != page) removeChildAt(i);
    if (page && !page->parent()) addChild(*page);
}

void TabPane::tellPage(int index) {
    if (UIBase3D* page = getCom(index)) tell(*page, index);
}

void TabPane::tell(UIBase3D& page, int index) {
    page.dataSource(index);
    Extension::goOn(page, "tag", {index});
}

UIButton* TabPane::getBut(int index) const {
    return index < 0 || index >= static_cast<int>(tabs_.size()) ? nullptr : tabs_[index].button;
}

UIBase3D* TabPane::getCom(int index) const {
    return index < 0 || index >= static_cast<int>(tabs_.size()) ? nullptr : tabs_[index].page.view.get();
}

void TabPane::setCom(int index, std::shared_ptr<UIBase3D> page) {
    if (index < 0 || index >= length()) return;
    tabs_[index].page.view = std::move(page);
    if (index == index_) showPage();
}

// Hides the buttons of tabs that don't exist yet for the player, and moves the others together, so that there are no
// gaps. Buttons that were hidden in the layout stay hidden.
void TabPane::refreashButton() {
    // At the first call the buttons are still at their places in the layout.
    if (places_.empty())
        for (const TabButton& tab : tabs_)
            if (tab.wasVisible) places_.push_back({tab.button->x(), tab.button->y()});
    auto nextPlace = places_.begin();
    for (int i = 0; i < static_cast<int>(tabs_.size()); ++i) {
        UIButton& button = *tabs_[i].button;
        bool isVisible = tabs_[i].wasVisible && SystemOpen::PageBtn(keyOf(button), i, Silently);
        button.visible(isVisible);
        if (!isVisible) continue;
        button.setPosition(nextPlace->x, nextPlace->y);
        ++nextPlace;
    }
}

void TabPane::setBtnVis(bool on) {
    for (const TabButton& tab : tabs_)
        if (tab.wasVisible) tab.button->visible(on);
}

// Keeps a button alive that a script has created: without a parent nothing else would.
static void keep(TabPane& tabs, UIButton& button) { Extension::of(tabs).functions.insert(button.self()); }
static constexpr auto addButtons = [](TabPane& tabs, std::vector<UIButton*> buttons) {
    std::erase(buttons, nullptr);
    for (UIButton* button : buttons) keep(tabs, *button);
    tabs.addBtnArr(buttons);
};
static const OfferAs tabsForScripts(
    "TabPane.new",
    [](Callback chosen, int, bool exeOpen) -> std::shared_ptr<Owner> { return make<TabPane>(chosen, exeOpen); },
    nullptr, 0, true);
static const OfferProperty chosenTab("index", &TabPane::index, [](TabPane& tabs, int index) { tabs.setindex(index); });
static const OfferProperty buttonsOfTabs("getButArr", [](TabPane& tabs) {
    std::vector<UIButton*> all;
    while (UIButton* button = tabs.getBut(static_cast<int>(all.size()))) all.push_back(button);
    return all;
});
static const OfferMember tabMembers[] = {
    {"additem",
     [](TabPane& tabs, UIButton* button, UIBase3D* page) {
         if (button) {
             keep(tabs, *button);
             page ? tabs.additem(*button, *page) : tabs.additem(*button);
         }
     },
     nullptr},
    {"addItemArr", addButtons},
    {"addBtnArr", addButtons},
    {"setClickHandler", &TabPane::setClickHandler},
    {"setindex", &TabPane::setindex, false},
    {"setselected", &TabPane::setselected},
    {"doubleClick", &TabPane::doubleClick},
    {"getBut", &TabPane::getBut},
    {"getCom", &TabPane::getCom},
    {"getAllComponent", [](TabPane& tabs) -> ScriptValue { return std::make_shared<Pages>(tabs); }},
    {"get_Component", &TabPane::getCom},
    {"getSelectComponent", &TabPane::getSelectComponent},
    {"refreashButton", &TabPane::refreashButton},
    {"FreashBtn", &TabPane::refreashButton},
    {"setBtnVis", &TabPane::setBtnVis},
};
