#include "features/dungeons/daily/events.h"
#include "features/dungeons/defence/events.h"
#include "features/dungeons/defence/FengMoControl.h"
#include "features/dungeons/events.h"
#include "features/dungeons/FubenDataControl.h"
#include "fengmo_lingjiang_listUI.h"
#include "fengmoUI.h"
#include "gamedata/events.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/Scenes.h"
#include "gamedata/UserData.h"
#include "npc_huodong_fengmo_lingjiangUI.h"
#include "npc_huodong_fengmoUI.h"
#include "screens/Deal.h"
#include "screens/panels/MenuParams.h"
#include "screens/panels/NpcService.h"
#include "screens/panels/SystemOpen.h"
#include "screens/panels/UIopenManager.h"
#include "screens/texts.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/ByItself.h"
#include "screens/widgets/NewbieControl.h"
#include "screens/widgets/setAwaditem.h"
#include "script/Offer.h"
#include "script/ScriptEvents.h"
#include "velm/OfferRow.h"

namespace {

constexpr int32_t keeperOfDefence = 214, notCleared = 10163, times = 215456;
constexpr const char* defenceKey = "fengmo";

const DupInfoVo* record() { return session<FubenDataControl>().find(MAP_FENGMO); }

// The reward once, or several times for ingots; some of it only for VIP players.
struct Option {
    int32_t index, money, rate, vip;
};
struct YouList : fengmo_lingjiang_listUI {
    BaseBoxpanel& award = addOver<BaseBoxpanel>(gezi_x1, 2, 1, SlotLook{.offx = 3});
    Option option{};

    YouList() {
        click(one_receive, [this] {
            bool isStill = option.vip <= session<UserData>().vipNum();  // a lent level may have run out meanwhile
            if (isStill) SendEvent(Events::tafang_lingqujiangli, option.index, option.money);
            else UIopenManager::Open({.type = "viptishi", .action = MenuParams::OPEN});
        });
    }
    void dataSource(const Option& shown) {
        option = shown;
        int32_t rate = std::max(option.rate, 1);
        lab_yb.text(option.money ? std::to_string(option.money) : "免费");
        showIf(option.money, yuanbao1);
        one_receive.label(language(times, rate));
        one_receive.disabled(option.vip > session<UserData>().vipNum());
        showIf(option.vip > session<UserData>().vipNum(), clip_vip);
        clip_vip.index(option.vip - 1);
        const DupInfoVo* done = record();
        if (!done) return;
        std::vector<Value> items{5}, counts{FengMoControl::scaled(int64_t{done->ishave} * rate)};
        if (!FengMoControl::isShowFengmoExp()) {
            items.push_back(FengMoControl::terms()["item_id"]);
            counts.push_back(FengMoControl::fragmentsFor(done->isJingyan, rate));
        }
        setAwaditem(award, items, counts);
    }
};

class FengMoLingJiang : public npc_huodong_fengmo_lingjiangUI {
public:
    FengMoLingJiang() {
        addEvent(Events::tafang_lingqujiangli, [this](int32_t index, int32_t money) {
            Order claim{Events::s_awadFengMo, MAP_FENGMO, index};
            MessageAlert({paying, Price(MoneyUtil::Yuanbao, money), language(Texts::askToUse), claim});
        });
    }
    void showOptions() {
        const Value& terms = FengMoControl::terms();
        std::vector<Option> all{{}};
        for (int32_t i = 0; i < static_cast<int32_t>(terms["gold"].size()); ++i)
            all.push_back({i + 1, terms["gold"][i].i(), terms["rate"][i].i(), terms["vip"][i].i()});
        list_gezi.array<YouList>(all);
        session<NewbieControl>().show("shimushaozhu", static_cast<YouList&>(*list_gezi.getCell(0)).one_receive);
    }
};

// The way in, as often as he may today, and for ingots its end.
struct FengMoJinRu : npc_huodong_fengmoUI {
    const DupVo dungeon{MAP_FENGMO};
    ByItself enters{then(&FengMoJinRu::enter)};
    const std::shared_ptr<NewbieView> arrow = make<NewbieView>();

    FengMoJinRu() {
        click(but_jinru, &FengMoJinRu::enter);
        click(oneFinish, &FengMoJinRu::finish);
    }
    void removedFromStage() override { clearTimes(); }
    void show() {
        left_times.fillIn(std::max(left(), 0));
        yuanbao.fillIn(dungeon.yuanbao);
        oneFinish.disabled(left() <= 0);
        guide();
    }
    // Whoever was sent here by the main line is shown the way, and goes in by himself after a while.
    void guide() {
        constexpr int patience = 10000;
        clearTimes();
        if (!scene() || !FengMoControl::isGuided()) return;
        arrow->showDis(but_jinru, NewbieView::Below);
        enters.in(patience);
    }
    void clearTimes() {
        enters.stop();
        arrow->removeFromParent();
    }
    int32_t left() const { return session<FubenDataControl>().entriesLeft(dungeon); }
    void enter() {
        if (!reachLvl(dungeon.needLvl, Aloud)) return;
        if (left() <= 0) return alertLanguage(Texts::noneLeft);
        SendEvent(Events::s_jinrufuben, MAP_FENGMO);
    }
    void finish() {
        if (!record() || !record()->isfirst) return AlertCode(notCleared);
        Order finish{Events::S_FengMoYiJianWanCheng, 0, 0};
        MessageAlert({paying, Price(MoneyUtil::Yuanbao, dungeon.yuanbao), language(Texts::finishAtOnce), finish});
    }
};

// The guard of the seal lets the player in, or pays him for what he did there.
class FengmoView : public fengmoUI {
public:
    FengmoView() {
        addEvent(Events::FuBenIntoInfo, [this](int32_t id) {
            if (id == MAP_FENGMO) showState();
        });
        addEvent(Events::return_cailiaofubens, &FengmoView::ask);  // a list that says less
        showState();
    }
    void opened() override { ask(); }

private:
    void ask() {
        if (isPopup()) SendEvent(Events::s_getfubennum, MAP_FENGMO);
    }
    void showState() {
        bool waits = record() && record()->buynum > 0;
        showIf(waits, rewards_);
        showIf(!waits, entry_);
        if (waits) {
            entry_.clearTimes();
            rewards_.showOptions();
        } else entry_.show();
        if (isPopup() && FengMoControl::isThanked()) close();  // he has more to say than this window
    }

    FengMoJinRu& entry_ = part("view_jinru");
    FengMoLingJiang& rewards_ = addOver<FengMoLingJiang>(view_lingjiang);
};

const Registered<FengmoView> fengmoView(defenceKey);
const Registered<FengMoJinRu> entry;
const Offer<&FengMoJinRu::show, &FengMoJinRu::clearTimes> entryOfTheirs;  // for scripts
const ScriptRecord claimed({"tafang_lingqujiangli"}, {"index", "money"});
const OfferRow<YouList> rewardRow([](const Value& told) {
    return Option{told.i("name"), told.i("money"), told.i("rate"), told.i("vip")};
});
const NpcService guard(keeperOfDefence, [](int32_t npc) {
    session<FengMoControl>();
    openAt(npc, {.type = defenceKey, .action = MenuParams::OPEN});
});

}  // namespace
