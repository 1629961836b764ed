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

// The two gift packs that the player can claim when he has bought ingots: one for today, and one for his level.
struct GiftKind {
    int32_t id = 0;                         // the activity
    std::optional<All::Row> (*findPack)();  // the present pack, or nothing
};
enum { DayPack, LevelPack };
constexpr GiftKind giftKinds[] = {
    {All::XianShiId, Offers::XianShiData},
    {All::DengjiId, Offers::dengjiGift},
};

// The XinHuoDong::State of the present pack. `Taken` also means that there is no pack.
int32_t stateOf(const GiftKind& kind) {
    constexpr int32_t taken = XinHuoDong::Taken;
    auto pack = kind.findPack();
    if (!pack || !session<All>().ActivityHave(kind.id)) return taken;
    return std::min(session<All>().stateOf(kind.id, pack->kindex), taken);  // servers also send higher numbers
}
bool isAvailable(const GiftKind& kind) { return stateOf(kind) != XinHuoDong::Taken; }
// Returns 0 when there is no pack. Any other number shows the pack's button on the main screen. When the player has
// tapped the button, it comes back only with another number: when he can claim the pack, or when there is another pack.
template <int kind> int64_t callingCause() {
    int32_t state = stateOf(giftKinds[kind]);
    if (state == XinHuoDong::Taken) return 0;
    int64_t packNumber = giftKinds[kind].findPack()->kindex + int64_t{1000} * DateUtil::kfDayNum();
    return 1 + state + 10 * packNumber;
}
// Until the end of the day.
int64_t secondsLeft() { return DateUtil::shenyutimeNums(1, 1); }

// Tells the buttons and windows of the gift packs when a pack may have changed.
class GiftControl : public BaseControl {
public:
    GiftControl() {
        addEvent({Events::return_xinhuodonglist, Events::playerlvlup},
                 [this] { doOnce(100, [] { SendEvent(Events::updaygiftbut); }); });
        addEvent(Events::return_hdawarddata, [](int32_t, int32_t, bool) { SendEvent(Events::updaygiftbut); });
        addEvent(Events::zeroclear_event, [this] {
            constexpr int32_t endOfDay = 2;
            if (isAvailable(giftKinds[LevelPack])) con.Send(askBonfire, endOfDay, 0);
        });
        reply(Events::s_dayTime, [](const std::vector<DayTime>&) { SendEvent(Events::updaygiftbut); });
    }
};

// The window with a gift pack.
class GiftPackView : public xianshilibaoUI {
public:
    explicit GiftPackView(const GiftKind& kind) : kind_(kind) {
        items_.targetObj(0, width());
        click(claimButton, [this] { claim(); });
        addEvent(Events::updaygiftbut, &GiftPackView::redraw);
    }
    void opened() override { redraw(); }

private:
    // Shows the pack and its goal. The window closes when the player has claimed the pack.
    void redraw() {
        if (!isAvailable(kind_)) return close();
        const Value row = kind_.findPack()->row;
        bool isClaimable = stateOf(kind_) == XinHuoDong::Claimable;
        titleImage.skin(row.s("special_condition_desc"));
        timeLeft_.start(secondsLeft());
        setAwaditem(items_, row["award_items"], row["award_num"]);
        goalLabel.fillIn(row.s("special_condition"));
        showIf(!isClaimable, goalLabel);
        claimButton.disabled(!isClaimable);
        claimButton.label(isClaimable ? "领取" : "未达成");
        ObjFilterUtil::showEffect(claimButton, isClaimable);
    }
    void claim() {
        constexpr int32_t panelType = All::Opening;
        if (auto pack = kind_.findPack()) All::sendDatas(kind_.id, pack->kindex, panelType);
    }

    const GiftKind& kind_;
    Countdown timeLeft_{timeLeftLabel, [](int64_t seconds) { return "剩余时间 " + DateUtil::getPeriodTimes(seconds); }};
    BaseBoxpanel& items_ = addOver<BaseBoxpanel>(itemSlotImage, 6, 1, SlotLook{.offx = 12});
};
struct DayGiftView : GiftPackView {
    DayGiftView() : GiftPackView(giftKinds[DayPack]) {}
};
struct LvlgiftView : GiftPackView {
    LvlgiftView() : GiftPackView(giftKinds[LevelPack]) {}
    // The reminder for heroes opens the window with `tag` 1, and then it has another background.
    void show() override {
        auto* isForHeroes = std::any_cast<int>(&tag);
        showIf(isForHeroes && *isForHeroes, backgroundImage);
        GiftPackView::show();
    }
};

const Controller<GiftControl> giftControl;
const Registered<DayGiftView> ofDay("dayGift");
const Registered<LvlgiftView> ofLevel("temai");
const Running dayRuns("dayGift", [] { return isAvailable(giftKinds[DayPack]); });
const Running levelRuns("temai", [] { return isAvailable(giftKinds[LevelPack]); });
const RedDot dayDot("dayGift", [] { return stateOf(giftKinds[DayPack]) == XinHuoDong::Claimable; });
const RedDot levelDot("temai", [] { return stateOf(giftKinds[LevelPack]) == XinHuoDong::Claimable; });
const Calling dayPackButton(20, callingCause<DayPack>), levelPackButton(18, callingCause<LevelPack>);
const ButtonCaption dayLeft("dayGift", [] { return ButtonCaption::timeLeft(secondsLeft()); });
const ButtonCaption levelLeft("temai", [] { return ButtonCaption::timeLeft(secondsLeft()); });

// The record of today's pack for scripts.
struct DayGift {
    int32_t id;
    Value data;
    int64_t offTime;
    ScriptValue xin;  // the record of its activity
};
const OfferAs packs[] = {
    {"GiftControl.upDateObj", [] { SendEvent(Events::updaygiftbut); }},
    {"GiftControl.s_dayTime", [](int32_t type, int32_t id) { SendEvent(Events::s_dayTime, type, id); }},
    {"GiftControl.DayGift", Told{[] { return std::string("dayGift"); }}},
};
const OfferAs ofToday("GiftControl.dayGifObj", Told{[]() -> std::optional<DayGift> {
                          const GiftKind& kind = giftKinds[DayPack];
                          if (!isAvailable(kind)) return {};
                          const auto& all = ScriptOffers::statics().at("XinHuoDongGanS");
                          Value pack = fromScript<Value>(all.at("XianShiData").call({}));
                          return DayGift{kind.id, pack, secondsLeft(), all.at("getAwartdBySounInd").call({kind.id})};
                      }});
const OfferAs levelTime("GlobalVar.lvlgiftTime",
                        Told{[] { return isAvailable(giftKinds[LevelPack]) ? secondsLeft() : 0; }});
const ScriptNews<> packChanged("updaterightgift", EventOf<>{{"uplevelgift_info"}});
// A script asks for the prompt of the level's pack on the main screen. The pack for heroes has no prompt.
const OnScript<int32_t> reminder("lvl_gifttishi", [](int32_t ofHeroes) {
    constexpr int32_t prompt = 18;
    if (!ofHeroes && isAvailable(giftKinds[LevelPack])) SendEvent(Events::zhutishi, prompt);
});

}  // namespace
