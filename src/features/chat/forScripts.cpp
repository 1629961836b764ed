// A chat window that a package has written by itself, in place of the game's.
#include "base/report.h"
#include "features/chat/ChatControl.h"
#include "features/chat/events.h"
#include "liaotianUI.h"
#include "screens/hooks.h"
#include "screens/panels/UIopenManager.h"
#include "script/Offer.h"

namespace {

// It is told what the game's own window would be.
class ChatOfPackage : public Owner, IChat {
public:
    ChatOfPackage() {
        addEvent(Events::flauntpro, [this](const Hooks::Item& item) { tell("Xuanyao", {toScript(item)}); });
    }
    void sendChat(const ChatObjVO& line) { control_.sendChat(line); }
    ScriptValue view;

private:
    void tell(const char* method, ScriptArgs args = {}) const {
        ScriptValue f = view.get(method);
        if (f.object()) guarded(method, [&] { f.object()->call(view, args); });
    }
    void Xuanyao(const PropsVO&) override {}  // scripts get it as it was shown
    void returnChat(const ChatObjVO& line) override { tell("returnChat", {toScript(line)}); }
    void SendAll(const std::string& markup) override { tell("SendAll", {markup}); }
    void SendChat() override { tell("SendChat"); }
    void giveBack(const std::string&, const std::vector<ShownItem>&) override {}
    void returnLine(bool connected) override { tell("returnLine", {int{connected}}); }

    ChatControl control_{*this};
};
const OfferAs chatOfPackage("ChatControl.new", [](ScriptValue view) -> std::shared_ptr<Owner> {
    if (dynamic_cast<liaotianUI*>(UIopenManager::getDiaog("mobileChat")))
        throw ScriptError("the game's own chat would hear and say everything twice");
    auto& chat = session<ChatOfPackage>();
    chat.view = view;
    return chat.shared_from_this();
});
const Offer<&ChatOfPackage::sendChat> speaks;

}  // namespace
