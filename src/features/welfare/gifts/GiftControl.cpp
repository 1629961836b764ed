#include "features/activities/frame/events.h"
#include "features/character/levels/messages.h"
#include "features/welfare/gifts/events.h"
#include "features/welfare/gifts/messages.h"
#include "gamedata/DateUtil.h"
#include "gamedata/events.h"
#include "gamedata/Offers.h"
#include "net/ScriptRows.h"
#include "screens/panels/buttons.h"
#include "screens/panels/events.h"
#include "screens/panels/rules.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/Countdown.h"
#include "screens/widgets/setAwaditem.h"
#include "script/Offer.h"
#include "velm/ObjFilterUtil.h"
#include "world/entities/events.h"
#include "xianshilibaoUI.h"

namespace {

using All = XinHuoDongGanS;

// A pack for the day of the server, and one for the player's level. Both are there for whoever buys ingots.
struct GiftKind {
    int32_t id = 0;
    std::optional<All::Row> (*now)();
};
constexpr GiftKind giftKinds[] = {
    {All::XianShiId, Offers::XianShiData},
    {All::DengjiId, Offers::dengjiGift},
};

int32_t stateOf(const GiftKind& kind) {
    auto pack = kind.now();
    constexpr int32_t taken = XinHuoDong::Taken;  // so says whatever is higher
    return pack && session<All>().ActivityHave(kind.id) ? std::min(session<All>().stateOf(kind.id, pack->kindex), taken)
                                                        : taken;
}
// Whoever has looked at a pack is called again only when he can take it, or when there is another one.
template <int kind> int64_t calls() {
    int32_t state = stateOf(giftKinds[kind]);
    if (state == XinHuoDong::Taken) return 0;
    return 1 + state + 10 * (giftKinds[kind].now()->kindex + int64_t{1000} * DateUtil::kfDayNum());
}
int64_t secondsLeft() { return DateUtil::shenyutimeNums(1, 1); }

class GiftControl : public BaseControl {
public:
    GiftControl() {
        addEvent({Events::return_xinhuodonglist, Events::playerlvlup},
                 [this] { doOnce(100, [] { SendEvent(Events::updaygiftbut); }); });
        addEvent(Events::return_hdawarddata, [](int32_t, int32_t, bool) { SendEvent(Events::updaygiftbut); });
        addEvent(Events::zeroclear_event, [this] {
            constexpr int32_t endOfDay = 2;
            if (stateOf(giftKinds[1]) != XinHuoDong::Taken) con.Send(askBonfire, endOfDay, 0);
        });
        reply(Events::s_dayTime, [](const std::vector<DayTime>&) { SendEvent(Events::updaygiftbut); });
    }
};

class GiftPackView : public xianshilibaoUI {
public:
    explicit GiftPackView(const GiftKind& kind) : kind_(kind) {
        items_.targetObj(0, width());
        click(btn_cz, [this] { claim(); });
        addEvent(Events::updaygiftbut, &GiftPackView::redraw);
    }
    void opened() override { redraw(); }

private:
    void redraw() {
        int32_t state = stateOf(kind_);
        if (state == XinHuoDong::Taken) return close();  // or there is none
        const Value row = kind_.now()->row;
        biaoti.skin(row.s("special_condition_desc"));
        left_.start(secondsLeft());
        clip_chongzhi.fillIn(row.s("special_condition"));
        setAwaditem(items_, row["award_items"], row["award_num"]);
        bool isDue = state == XinHuoDong::Claimable;
        showIf(!isDue, clip_chongzhi);
        btn_cz.disabled(!isDue);
        btn_cz.label(isDue ? "领取" : "未达成");
        ObjFilterUtil::showEffect(btn_cz, isDue);
    }
    void claim() {
        if (auto pack = kind_.now()) All::sendDatas(kind_.id, pack->kindex, 2);
    }

    const GiftKind& kind_;
    Countdown left_{lab_time, [](int64_t seconds) { return "剩余时间 " + DateUtil::getPeriodTimes(seconds); }};
    BaseBoxpanel& items_ = addOver<BaseBoxpanel>(item1, 6, 1, SlotLook{.offx = 12});
};
struct DayGiftView : GiftPackView {
    DayGiftView() : GiftPackView(giftKinds[0]) {}
};
// Heroes are reminded of it in another frame.
struct LvlgiftView : GiftPackView {
    LvlgiftView() : GiftPackView(giftKinds[1]) {}
    void show() override {
        auto* frame = std::any_cast<int>(&tag);
        showIf(frame && *frame, bj2);
        GiftPackView::show();
    }
};

const Controller<GiftControl> giftControl;
const Registered<DayGiftView> ofDay("dayGift");
const Registered<LvlgiftView> ofLevel("temai");
const Running dayRuns("dayGift", [] { return stateOf(giftKinds[0]) != XinHuoDong::Taken; });
const Running levelRuns("temai", [] { return stateOf(giftKinds[1]) != XinHuoDong::Taken; });
const RedDot dayDot("dayGift", [] { return stateOf(giftKinds[0]) == XinHuoDong::Claimable; });
const RedDot levelDot("temai", [] { return stateOf(giftKinds[1]) == XinHuoDong::Claimable; });
const Calling toDayPack(20, calls<0>), toLevelPack(18, calls<1>);
const ButtonCaption dayLeft("dayGift", [] { return ButtonCaption::timeLeft(secondsLeft()); });
const ButtonCaption levelLeft("temai", [] { return ButtonCaption::timeLeft(secondsLeft()); });

// The pack of the day, as long as he hasn't taken it.
struct DayGift {
    int32_t id;
    Value data;
    int64_t offTime;
    ScriptValue xin;  // the activity as scripts know it
};
const OfferAs packs[] = {
    {"GiftControl.upDateObj", [] { SendEvent(Events::updaygiftbut); }},
    {"GiftControl.s_dayTime", [](int32_t type, int32_t id) { SendEvent(Events::s_dayTime, type, id); }},
    {"GiftControl.DayGift", Told{[] { return std::string("dayGift"); }}},
};
const OfferAs ofToday("GiftControl.dayGifObj", Told{[]() -> std::optional<DayGift> {
                          const GiftKind& kind = giftKinds[0];
                          if (stateOf(kind) == XinHuoDong::Taken) return {};
                          const auto& all = ScriptOffers::statics().at("XinHuoDongGanS");
                          Value pack = fromScript<Value>(all.at("XianShiData").call({}));
                          return DayGift{kind.id, pack, secondsLeft(), all.at("getAwartdBySounInd").call({kind.id})};
                      }});
const OfferAs levelTime("GlobalVar.lvlgiftTime",
                        Told{[] { return stateOf(giftKinds[1]) == XinHuoDong::Taken ? 0 : secondsLeft(); }});
const ScriptNews<> looksAgain("updaterightgift", EventOf<>{{"uplevelgift_info"}});
// For scripts: its prompt comes back while it is there. The heroes' one has no time.
const OnScript<int32_t> reminder("lvl_gifttishi", [](int32_t ofHeroes) {
    constexpr int32_t prompt = 18;
    if (!ofHeroes && stateOf(giftKinds[1]) != XinHuoDong::Taken) SendEvent(Events::zhutishi, prompt);
});

}  // namespace
