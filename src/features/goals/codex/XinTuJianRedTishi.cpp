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

using All = XinHuoDongGanS;

constexpr int32_t goOn = 215284;

// The activity that gives them: the one with their page.
int32_t activity() {
    constexpr int32_t page = 23;
    for (const Value::Field& field : table("activity_info").fields())
        if (field.value.i("ui_type") == page) return field.key.i();
    return All::tjhongb;
}

// Of a day's red packets so many are left. The server counts those that were opened.
int32_t ishaveTujianRedNum() {
    int32_t limit = table("activity_info")[activity()].i("total_cnt_limit");
    return std::max(0, limit - session<All>().special(All::PacketsOpened));
}

// Packets that monsters of the codex have dropped. They wait on the main screen until somebody opens them.
class TujianRedControl : public BaseControl {
public:
    TujianRedControl() {
        reply(packetsWait, [this](int32_t waiting) {
            TujianredNum = waiting;
            tell();
        });
        reply(codexItemCame, [this](int32_t cid) {
            TujianItem = cid;
            SendEvent(Events::showred_tujianitem);
        });
        addEvent(Events::return_xinhuodonglist, &TujianRedControl::tell);
        addEvent(Events::showred_tujianredbag, [this](std::optional<int32_t> waiting) {
            if (!waiting) tell();  // a script doesn't count them
        });
        addEvent(Events::return_zhuanxiangdata, [this](int32_t hid, int32_t, bool isClaimed) {
            if (isClaimed && hid == activity()) {
                TujianredNum = std::max(0, TujianredNum - 1);
                tell();
            }
        });
    }
    int32_t waiting() const { return std::min(TujianredNum, ishaveTujianRedNum()); }
    int32_t TujianredNum = 0;
    int32_t TujianItem = 0;  // what was in the last one

private:
    void tell() {
        SendEvent(Events::showred_tujianredbag, GongnengIsOpen::isYijingkaiqi("yuanshen", Silently) ? waiting() : 0);
    }
};
const Controller<TujianRedControl> codexControl;
// They call on the main screen: on the activity's page there is nothing to take.
const ActivityRule noDot(All::tjhongb, [] { return false; });

class XinTuJianRedTishi : public RedPacketView {
public:
    XinTuJianRedTishi() : RedPacketView("图鉴红包") {
        addEvent({Events::showred_tujianitem, Events::send_tujianredbag}, &XinTuJianRedTishi::updataS);
        redrawOn(Events::showred_tujianredbag, &XinTuJianRedTishi::showLeft);
    }

private:
    static TujianRedControl& packets() { return session<TujianRedControl>(); }
    void open() override { All::sendDatas(activity(), 0, All::Exclusive); }
    void next() override { packets().waiting() ? open() : close(); }
    void updataS() {
        int32_t cid = packets().TujianItem;
        showOpened(cid, 1, table("item")[cid].s("name"));
        showLeft();
    }
    void showPacket() override { showLeft(); }
    void showLeft() {
        bool hasMore = packets().waiting() > 0;
        lab_num.text("今日还可领取" + std::to_string(ishaveTujianRedNum()) + "个红包");
        nextButton.label(hasMore ? language(goOn) : "知道了");
        ObjFilterUtil::showEffect(nextButton, hasMore);
    }
};
const Offer<ishaveTujianRedNum> packetsLeft("XinHuoDongGanS");
const Registered<XinTuJianRedTishi> xinTuJianRedTishi;
const Offer<&TujianRedControl::TujianItem, &TujianRedControl::TujianredNum> onBlackboard("GlobalVar");

}  // namespace
