#include "base/random.h"
#include "base/text.h"
#include "gamedata/ChatObjVO.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/UserData.h"
#include "login/RoleName.h"
#include "screens/alerts/Toasts.h"
#include "screens/widgets/HtmlUtil.h"
#include "screens/widgets/TaskUtil.h"
#include "session/session.h"

namespace {

// What the client itself announces from time to time, so that a young server feels alive: the texts of the day, with
// names that nobody has.
class ClientNotices : public Owner {
public:
    ClientNotices() {
        addEvent("upyoushangrongyao", [this] {
            begin("Clientgonggao", &ClientNotices::tell);
            begin("new_Clientgonggao", &ClientNotices::tellOfServer);
        });
    }

private:
    void begin(const char* list, void (ClientNotices::*tell)()) {
        const Value& today = table(list)[DateUtil::kfDayNum() + 1];
        if (today.isNull()) clearTimer(tell);
        else doLoop(std::max(today.i("time"), 1000), tell);
    }
    void tell() { show("Clientgonggao", RoleName::randomNanme()); }
    void tellOfServer() { show("new_Clientgonggao", "s." + std::to_string(myself().Isp()) + RoleName::randomNanme()); }

    static std::string inColour(int colour, const std::string& text) {
        const Value& colours = table("fight_sundry")[13];
        return colours.isNull() ? text : colored(colours[colour].s(), Html::of(text)).markup;
    }
    static void show(const char* list, const std::string& name) {
        std::string all = table(list)[DateUtil::kfDayNum() + 1].s("str");
        auto texts = split(all, '|');
        std::string text(texts[std::min(static_cast<size_t>(chance() * texts.size()), texts.size() - 1)]);
        text = withLinks(replaceAll(text, "{0}", inColour(1, name)));
        ChatObjVO line;
        line.cont = inColour(0, text);
        SendEvent("addchat", line);
        NewErrFangDa::push(inColour(0, text.substr(0, text.find("立即前往："))));  // nothing can be tapped there
    }
    static std::string withLinks(std::string text) {
        auto panels = TaskUtil::getOpenVo(text);
        for (auto panel = panels.rbegin(); panel != panels.rend(); ++panel)
            text.replace(
                panel->at, panel->size,
                hrefAndU(panel->label, "open," + panel->key + "," + std::to_string(panel->index), "#00FF00").markup);
        return text;
    }
};

const Registered<ClientNotices> entered;

}  // namespace
