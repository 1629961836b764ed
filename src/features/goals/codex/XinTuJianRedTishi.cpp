#include "gamedata/Definitions.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/XinHuoDongGanS.h"
#include "net/BaseControl.h"
#include "screens/panels/SystemOpen.h"
#include "session/session.h"
#include "tujian_hongbaodkUI.h"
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
        reply(800322, [this](int32_t waiting) { TujianredNum = waiting, tell(); });
        reply(503503, [this](int32_t cid) {
            TujianItem = cid;
            SendEvent("showred_tujianitem");
        });
        addEvent("return_xinhuodonglist", &TujianRedControl::tell);
    }
    int32_t waiting() const { return std::min(TujianredNum, ishaveTujianRedNum()); }
    int32_t TujianItem = 0;  // what was in the last one

private:
    void tell() { SendEvent("showred_tujianredbag", GongnengIsOpen::isYijingkaiqi("yuanshen") ? waiting() : 0); }
    int32_t TujianredNum = 0;
};
const Registered<TujianRedControl> control;

class XinTuJianRedTishi : public tujian_hongbaodkUI {
public:
    XinTuJianRedTishi() {
        closeOther = false;
        click(btn_c, [] { send_Dates(); });
        click(btn_qianwang, [this] { packets().waiting() ? send_Dates() : close(); });
        addEvent("showred_tujianitem", &XinTuJianRedTishi::updataS);
        addEvent("showred_tujianredbag", [this](int32_t) { showLeft(); });
    }
    void show() override {
        tujian_hongbaodkUI::show();
        look(false);
        showLeft();
    }

private:
    static TujianRedControl& packets() { return session<TujianRedControl>(); }
    static void send_Dates() { All::sendDatas(activity(), 0, All::Exclusive); }
    void look(bool isOpened) {
        showIf(isOpened, item, lab_tjname, btn_qianwang, gongxi);
        showIf(!isOpened, btn_c, clip_hb, img_hongbao);
    }
    void updataS() {
        look(true);
        std::string cid = std::to_string(packets().TujianItem);
        item.show(cid);
        lab_tjname.text(table("item")[cid].s("name"));
        showLeft();
    }
    void showLeft() {
        bool hasMore = packets().waiting() > 0;
        lab_num.text(fillIn(left_, {std::to_string(ishaveTujianRedNum())}));
        btn_qianwang.label(hasMore ? language(goOn) : "知道了");
        ObjFilterUtil::showEffect(btn_qianwang, hasMore);
    }

    const std::string left_ = lab_num.text();
};
const Registered<XinTuJianRedTishi> entered;

}  // namespace
