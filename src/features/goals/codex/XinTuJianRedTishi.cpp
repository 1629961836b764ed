#include "features/activities/exclusive/events.h"
#include "features/goals/codex/events.h"
#include "features/goals/codex/messages.h"
#include "gamedata/Definitions.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/XinHuoDongGanS.h"
#include "net/BaseControl.h"
#include "screens/panels/events.h"
#include "screens/panels/RedPacketView.h"
#include "screens/panels/SystemOpen.h"
#include "script/Offer.h"
#include "script/session.h"
#include "session/hud/events.h"
#include "velm/ObjFilterUtil.h"

namespace {

using Activities = XinHuoDongGanS;

// The id of the activity for the red packets of the codex (图鉴). This is the activity whose page shows the codex. If
// the table has no such activity, its default id is returned.
int32_t packetActivity() {
    constexpr int32_t codexPage = 23;
    for (const Value::Field& field : table("activity_info").fields())
        if (field.value.i("ui_type") == codexPage) return field.key.i();
    return Activities::tjhongb;
}

// How many red packets the player can still open today.
int32_t ishaveTujianRedNum() {
    int32_t mostPerDay = table("activity_info")[packetActivity()].i("total_cnt_limit");
    return std::max(0, mostPerDay - session<Activities>().special(Activities::PacketsOpened));
}

// Counts the red packets (红包), which are gifts that monsters of the codex (图鉴) drop. The main screen shows them
// until the player opens them.
class TujianRedControl : public BaseControl {
public:
    // Counts the red packets that the player can open, and tells the main screen whenever their number changes.
    TujianRedControl() {
        // The server has sent how many unopened red packets the player has.
        reply(packetsWait, [this](int32_t waiting) {
            TujianredNum = waiting;
            report();
        });
        // The server has sent the item that was in an opened red packet.
        reply(codexItemCame, [this](int32_t cid) {
            TujianItem = cid;
            SendEvent(Events::showred_tujianitem);
        });
        // The list of activities says how many red packets the player may open in a day.
        addEvent(Events::return_xinhuodonglist, &TujianRedControl::report);
        // Scripts can send this event without a number. Then report() sends it again with the number of red packets.
        addEvent(Events::showred_tujianredbag, [this](std::optional<int32_t> waiting) {
            if (!waiting) report();
        });
        // The player has opened a red packet.
        addEvent(Events::return_zhuanxiangdata, [this](int32_t hid, int32_t, bool isClaimed) {
            if (!isClaimed || hid != packetActivity()) return;
            TujianredNum = std::max(0, TujianredNum - 1);
            report();
        });
    }
    // The number of red packets that the player can open now.
    int32_t waiting() const { return std::min(TujianredNum, ishaveTujianRedNum()); }
    int32_t TujianredNum = 0;  // the red packets that the player has, which can be more than he may open today
    int32_t TujianItem = 0;    // the item that was in the last red packet

private:
    // Tells the main screen how many red packets it shows. It shows none until the player has reached the level for the
    // codex.
    void report() {
        bool isOpen = GongnengIsOpen::isYijingkaiqi("yuanshen", Silently);
        SendEvent(Events::showred_tujianredbag, isOpen ? waiting() : 0);
    }
};
const Controller<TujianRedControl> codexControl;
// The page of this activity has no red dot, because the player opens the red packets on the main screen.
const ActivityRule noDot(Activities::tjhongb, [] { return false; });

// The window in which the player opens the red packets of the codex one after the other.
class XinTuJianRedTishi : public RedPacketView {
public:
    XinTuJianRedTishi() : RedPacketView("图鉴红包") {
        addEvent({Events::showred_tujianitem, Events::send_tujianredbag}, &XinTuJianRedTishi::showItem);
        redrawOn(Events::showred_tujianredbag, &XinTuJianRedTishi::showLeft);
    }

private:
    static TujianRedControl& packets() { return session<TujianRedControl>(); }
    // Opens a red packet by claiming the reward of its activity.
    void open() override { Activities::sendDatas(packetActivity(), 0, Activities::Exclusive); }
    void next() override {
        if (packets().waiting()) open();
        else close();
    }
    // Shows the item that was in the red packet.
    void showItem() {
        int32_t cid = packets().TujianItem;
        showOpened(cid, 1, table("item")[cid].s("name"));
        showLeft();
    }
    void showPacket() override { showLeft(); }
    void showLeft() {
        constexpr int32_t openNext = 215284;
        bool hasMore = packets().waiting() > 0;
        lab_num.text("今日还可领取" + std::to_string(ishaveTujianRedNum()) + "个红包");
        nextButton.label(hasMore ? language(openNext) : "知道了");
        ObjFilterUtil::showEffect(nextButton, hasMore);
    }
};
const Offer<ishaveTujianRedNum> packetsLeft("XinHuoDongGanS");
const Registered<XinTuJianRedTishi> xinTuJianRedTishi;
const Offer<&TujianRedControl::TujianItem, &TujianRedControl::TujianredNum> onBlackboard("GlobalVar");

}  // namespace
