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

// Shows made-up announcements from time to time, so that a new server with few players seems busy. The tables have
// texts for each day after the opening of the server, and random names are filled into them.
class ClientNotices : public Owner {
public:
    ClientNotices() {
        addEvent(Events::upyoushangrongyao, [this] {
            startOrStop("Clientgonggao", &ClientNotices::announce);
            startOrStop("new_Clientgonggao", &ClientNotices::announceWithServer);
        });
    }

private:
    // The row of today, or a null value if the table has no texts for today.
    static const Value& rowOfToday(const char* tableName) { return table(tableName)[DateUtil::kfDayNum() + 1]; }
    void startOrStop(const char* tableName, void (ClientNotices::*announce)()) {
        const Value& row = rowOfToday(tableName);
        if (row.isNull()) clearTimer(announce);
        else doLoop(std::max(row.i("time"), 1000), announce);
    }
    // A random name, but never the player's own one.
    static std::string randomName() {
        std::string name = RoleName::randomNanme();
        return name == myself().nickname ? randomName() : name;
    }
    void announce() { show("Clientgonggao", randomName()); }
    void announceWithServer() { show("new_Clientgonggao", "s." + std::to_string(myself().Isp()) + randomName()); }

    static void show(const char* tableName, const std::string& name) {
        std::string textsOfToday = rowOfToday(tableName).s("str");
        if (textsOfToday.empty()) return;  // a new day has begun, and the timer hasn't been stopped yet
        auto texts = split(textsOfToday, '|');
        size_t choice = std::min(static_cast<size_t>(chance() * texts.size()), texts.size() - 1);
        std::string text = replaceAll(std::string(texts[choice]), "{0}", inColour(NoticeColour::Player, name).markup);
        ChatObjVO line;
        line.cont = inColour(NoticeColour::Plain, Html::of(TaskUtil::regView(text, "#00FF00"))).markup;
        SendEvent(Events::addchat, line);
        NewErrFangDa::push(centerGong(line.cont));
    }
};

const Controller<ClientNotices> clientNotices;

}  // namespace
