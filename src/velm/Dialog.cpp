/*
 * Lets a window act through the current DialogManager, which shows, stacks and removes it. Each of
 * show(), popup() and close() calls the manager first, and Extension last. In between, show()
 * calls opened(), and close() calls the close callback, which therefore finds the window already
 * removed.
 */
#include "velm/Dialog.h"

#include "script/Extension.h"
#include "velm/Button.h"
#include "velm/DialogManager.h"
#include "velm/Properties.h"
#include "velm/UIMouseMgr.h"

Dialog::Dialog(std::string_view layout, std::initializer_list<Class> own) : View(layout, own) {
    hearsOnlyShown();
    applyRest();
    // The layout may lack this button. The tap calls the virtual close(), so a subclass's version
    // runs.
    if (auto* button = dynamic_cast<Button*>(getChildByName("close"))) click(*button, [this] { close("close"); });
}

static const Properties<Dialog> dialogProperties{{"popupCenter", &Dialog::popupCenter, &Dialog::popupCenter}};

void Dialog::show() {
    DialogManager::current().show(*this, closeOther);
    opened();
    Extension::goOn(*this, "show");
}

void Dialog::popup(double alpha) {
    DialogManager::current().popup(*this, alpha);
    Extension::goOn(*this, "popup");
}

void Dialog::onClick(const UIMouseEvent& event) {
    constexpr std::string_view closingNames[] = {"close", "cancel", "sure", "no", "ok", "yes"};
    // Null when something other than a Button was hit; then nothing closes.
    auto* button = dynamic_cast<Button*>(event.hit);
    bool closesWindow = button && std::ranges::count(closingNames, button->name) > 0;
    if (closesWindow) close(std::string(button->name));
}

void Dialog::close(const std::string& type) {
    DialogManager::current().close(*this);
    closed_(type);
    Extension::goOn(*this, "close", type.empty() ? ScriptArgs() : ScriptArgs{type});
}
