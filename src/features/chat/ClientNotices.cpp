#include "base/random.h"
#include "base/text.h"
#include "features/chat/noticeText.h"
#include "gamedata/ChatObjVO.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/UserData.h"
#include "login/events.h"
#include "login/RoleName.h"
#include "screens/alerts/Toasts.h"
#include "screens/widgets/TaskUtil.h"
#include "session/events.h"

namespace {

// What the client itself announces from time to time, so that a young server feels alive: the texts of the day, with
// names that nobody has.
class ClientNotices : public Owner {
public:
    ClientNotices() {
        addEvent(Events::upyoushangrongyao, [this] {
            begin("Clientgonggao", &ClientNotices::tell);
            begin("new_Clientgonggao", &ClientNotices::tellOfServer);
        });
    }

private:
    static const Value& today(const char* list) { return table(list)[DateUtil::kfDayNum() + 1]; }
    void begin(const char* list, void (ClientNotices::*tell)()) {
        if (today(list).isNull()) clearTimer(tell);
        else doLoop(std::max(today(list).i("time"), 1000), tell);
    }
    // The player may be called like that, too.
    static std::string anybody() {
        std::string name = RoleName::randomNanme();
        return name == myself().nickname ? anybody() : name;
    }
    void tell() { show("Clientgonggao", anybody()); }
    void tellOfServer() { show("new_Clientgonggao", "s." + std::to_string(myself().Isp()) + anybody()); }

    static void show(const char* list, const std::string& name) {
        std::string all = today(list).s("str");
        if (all.empty()) return;  // midnight has just passed
        auto texts = split(all, '|');
        std::string text(texts[std::min(static_cast<size_t>(chance() * texts.size()), texts.size() - 1)]);
        text = replaceAll(text, "{0}", inColour(NoticeColour::Player, name).markup);
        ChatObjVO line;
        line.cont = inColour(NoticeColour::Plain, Html::of(TaskUtil::regView(text, "#00FF00"))).markup;
        SendEvent(Events::addchat, line);
        NewErrFangDa::push(centerGong(line.cont));
    }
};

const Controller<ClientNotices> clientNotices;

}  // namespace
