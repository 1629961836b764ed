// Lets a package replace the chat window of the game by one that it has written as a script.
#include "base/report.h"
#include "features/chat/ChatControl.h"
#include "features/chat/events.h"
#include "liaotianUI.h"
#include "screens/hooks.h"
#include "screens/panels/UIopenManager.h"
#include "script/Offer.h"

namespace {

// Passes the calls for the chat window to the methods of a script's object.
class ChatOfPackage : public Owner, IChat {
public:
    ChatOfPackage() {
        addEvent(Events::flauntpro, [this](const Hooks::Item& item) { callMethod("Xuanyao", {toScript(item)}); });
    }
    void sendChat(const ChatObjVO& line) { control_.sendChat(line); }
    ScriptValue view;  // the script's object

private:
    // Calls a method if the script's object has it.
    void callMethod(const char* name, ScriptArgs args = {}) const {
        ScriptValue method = view.get(name);
        if (method.object()) guarded(name, [&] { method.object()->call(view, args); });
    }
    void Xuanyao(const PropsVO&) override {}  // the event "flauntpro" calls the script's method
    void returnChat(const ChatObjVO& line) override { callMethod("returnChat", {toScript(line)}); }
    void SendAll(const std::string& markup) override { callMethod("SendAll", {markup}); }
    void SendChat() override { callMethod("SendChat"); }
    void giveBack(const std::string&, const std::vector<ShownItem>&) override {}
    void returnLine(bool connected) override { callMethod("returnLine", {int{connected}}); }

    ChatControl control_{*this};
};
const OfferAs chatOfPackage("ChatControl.new", [](ScriptValue view) -> std::shared_ptr<Owner> {
    if (dynamic_cast<liaotianUI*>(UIopenManager::getDiaog("mobileChat")))
        throw ScriptError("the game's own chat would hear and say everything twice");
    auto& chat = session<ChatOfPackage>();
    chat.view = view;
    return chat.shared_from_this();
});
const Offer<&ChatOfPackage::sendChat> forScripts;

}  // namespace
