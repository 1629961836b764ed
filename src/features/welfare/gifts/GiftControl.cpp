#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/UserData.h"
#include "gamedata/XinHuoDongGanS.h"
#include "net/BaseControl.h"
#include "screens/panels/rules.h"
#include "screens/panels/UIopenManager.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/setAwaditem.h"
#include "velm/ObjFilterUtil.h"
#include "xianshilibaoUI.h"

namespace {

using All = XinHuoDongGanS;

// A pack for the day of the server, and one for the player's level. Both are there for whoever buys ingots.
struct Kind {
    int32_t id;
    const char *key, *button, *title;
    int32_t (*now)();
};
constexpr Kind kinds[] = {
    {All::XianShiId, MenuParams::DayGift, "btn_xianshilibao", "限时礼包", [] { return DateUtil::kfDayNum() + 1; }},
    {All::DengjiId, MenuParams::TeMai, "btn_temai", "等级礼包", [] { return myself().lvl; }},
};

// Its row in the activity, or -1 when there is none now.
int32_t placeOf(const Kind& kind) {
    int32_t place = 0;
    for (const Value& row : table("other_activity")[kind.id].items()) {
        const Value& range = row["get_condition1"];
        if (range[0].i() <= kind.now() && kind.now() <= range[1].i()) return place;
        ++place;
    }
    return -1;
}
int32_t stateOf(const Kind& kind) {
    const XinHuoDong* activity = session<All>().getAwartdBySounInd(kind.id);
    int32_t place = placeOf(kind);
    return !activity || place < 0 ? XinHuoDong::Taken : activity->stateOf(place);
}

// Tells the main screen's bar which of them there are.
struct GiftControl : BaseControl {
    GiftControl() {
        for (Event changed : {Event("return_xinhuodonglist"), Event("playerlvlup")})
            addEvent(changed, [this] { doOnce(100, &GiftControl::upDateObj); });
        addEvent("return_hdawarddata", [this](int32_t, int32_t, bool) { upDateObj(); });
    }
    void upDateObj() {
        for (const Kind& kind : kinds) {
            int32_t state = stateOf(kind);
            SendEvent(state == XinHuoDong::Taken ? Event("removeyoushangbut") : Event("showyoushangbut"),
                      std::string(kind.button));
            SendEvent("youshangshowgantan", std::string(kind.key), state == XinHuoDong::Claimable);
            if (state == XinHuoDong::Taken) UIopenManager::closeDialog(kind.key);
        }
        SendEvent("updaygiftbut");
    }
};

class GiftPackView : public xianshilibaoUI {
public:
    explicit GiftPackView(const Kind& kind) : kind_(kind) {
        biaoti.text(kind.title);
        items_.setPosition(item1.x(), item1.y());
        click(btn_cz, [this] { All::sendDatas(kind_.id, placeOf(kind_), 2); });
        redrawOn("updaygiftbut", &GiftPackView::redraw);
        doLoop(1000, &GiftPackView::tick);
    }
    void show() override {
        xianshilibaoUI::show();
        redraw();
        tick();
    }

private:
    void redraw() {
        const Value& row = table("other_activity")[kind_.id][placeOf(kind_)];
        clip_chongzhi.text(fillIn(price_, {row.s("special_condition")}));
        setAwaditem(items_, row["award_items"], row["award_num"]);
        bool isDue = stateOf(kind_) == XinHuoDong::Claimable;
        btn_cz.disabled(!isDue);
        btn_cz.label(isDue ? "领取" : "未达成");
        ObjFilterUtil::showEffect(btn_cz, isDue);
    }
    // The day's pack is gone at midnight.
    void tick() {
        showIf(kind_.id == All::XianShiId, lab_time);
        lab_time.text("剩余时间 " + DateUtil::getPeriodTimes(DateUtil::shenyutimeNums(1, 1)));
    }

    const Kind& kind_;
    const std::string price_ = clip_chongzhi.text();
    BaseBoxpanel& items_ = add<BaseBoxpanel>(6, 1, SlotLook{.offx = 12, .autohide = true});
};
struct DayGiftView : GiftPackView {
    DayGiftView() : GiftPackView(kinds[0]) {}
};
struct LvlgiftView : GiftPackView {
    LvlgiftView() : GiftPackView(kinds[1]) {}
};

const Registered<GiftControl> entered;
const Registered<DayGiftView> ofDay(MenuParams::DayGift);
const Registered<LvlgiftView> ofLevel(MenuParams::TeMai);
const Running dayRuns(MenuParams::DayGift, [] { return stateOf(kinds[0]) != XinHuoDong::Taken; });
const Running levelRuns(MenuParams::TeMai, [] { return stateOf(kinds[1]) != XinHuoDong::Taken; });
const RedDot dayDot(MenuParams::DayGift, [] { return stateOf(kinds[0]) == XinHuoDong::Claimable; });
const RedDot levelDot(MenuParams::TeMai, [] { return stateOf(kinds[1]) == XinHuoDong::Claimable; });

}  // namespace
