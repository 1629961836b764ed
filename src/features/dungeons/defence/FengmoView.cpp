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

constexpr int32_t keeperOfDefence = 214, notClearedText = 10163, timesText = 215456;
constexpr const char* defenceKey = "fengmo";

// Returns what the player has done today in the dungeon with the seal of the demons. Null until the server has sent it.
const DupInfoVo* record() { return session<FubenDataControl>().find(MAP_FENGMO); }

// An option for claiming the reward: once for free, or several times for ingots. Some options are only for VIPs.
struct Option {
    int32_t index, money, rate, vip;
};
struct YouList : fengmo_lingjiang_listUI {
    BaseBoxpanel& award = addOver<BaseBoxpanel>(rewardSlot, 2, 1, SlotLook{.offx = 3});
    Option option{};

    YouList() { click(claimButton, &YouList::claim); }
    void dataSource(const Option& shownOption) {
        option = shownOption;
        int32_t rate = std::max(option.rate, 1);
        priceLabel.text(option.money ? std::to_string(option.money) : "免费");
        showIf(option.money, moneyIcon);
        claimButton.label(language(timesText, rate));
        claimButton.disabled(!isAllowed());
        showIf(!isAllowed(), vipClip);
        vipClip.index(option.vip - 1);
        if (record()) showReward(*record(), rate);
    }
    bool isAllowed() const { return option.vip <= session<UserData>().vipNum(); }
    // The VIP level can have ended since the button was drawn.
    void claim() {
        if (isAllowed()) SendEvent(Events::tafang_lingqujiangli, option.index, option.money);
        else UIopenManager::Open({.type = "viptishi", .action = MenuParams::OPEN});
    }
    // The reward is experience, and from a certain level on also fragments.
    void showReward(const DupInfoVo& today, int32_t rate) {
        constexpr int32_t experience = 5;
        std::vector<Value> items{experience}, counts{FengMoControl::scaled(int64_t{today.ishave} * rate)};
        if (!FengMoControl::isShowFengmoExp()) {
            items.push_back(FengMoControl::terms()["item_id"]);
            counts.push_back(FengMoControl::fragmentsFor(today.isJingyan, rate));
        }
        setAwaditem(award, items, counts);
    }
};

// The page on which the player claims the reward for the seal.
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
        std::vector<Option> options{{}};  // the first option is free
        for (int32_t i = 0; i < static_cast<int32_t>(terms["gold"].size()); ++i)
            options.push_back({i + 1, terms["gold"][i].i(), terms["rate"][i].i(), terms["vip"][i].i()});
        optionsList.array<YouList>(options);
        auto& freeOption = static_cast<YouList&>(*optionsList.getCell(0));
        session<NewbieControl>().show("shimushaozhu", freeOption.claimButton);
    }
};

// The page on which the player enters the fight at the seal, or finishes it at once for ingots.
struct FengMoJinRu : npc_huodong_fengmoUI {
    const DupVo dungeon{MAP_FENGMO};
    ByItself enters{then(&FengMoJinRu::enter)};
    const std::shared_ptr<NewbieView> arrow = make<NewbieView>();

    FengMoJinRu() {
        click(enterButton, &FengMoJinRu::enter);
        click(finishButton, &FengMoJinRu::finish);
    }
    void removedFromStage() override { clearTimes(); }
    void show() {
        entriesLeftLabel.fillIn(std::max(left(), 0));
        priceLabel.fillIn(dungeon.yuanbao);
        finishButton.disabled(left() <= 0);
        guide();
    }
    // If the main task has sent the player here, an arrow points at the button. After some seconds without a touch the
    // player enters by himself.
    void guide() {
        constexpr int milliseconds = 10000;
        clearTimes();
        if (!scene() || !FengMoControl::isGuided()) return;
        arrow->showDis(enterButton, NewbieView::Below);
        enters.in(milliseconds);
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
        bool isCleared = record() && record()->isfirst;
        if (!isCleared) return AlertCode(notClearedText);
        Order finish{Events::S_FengMoYiJianWanCheng, 0, 0};
        MessageAlert({paying, Price(MoneyUtil::Yuanbao, dungeon.yuanbao), language(Texts::finishAtOnce), finish});
    }
};

// The window of the guard of the seal. It shows the reward while one is waiting, otherwise the way in.
class FengmoView : public fengmoUI {
public:
    FengmoView() {
        addEvent(Events::FuBenIntoInfo, [this](int32_t id) {
            if (id == MAP_FENGMO) showState();
        });
        // The list of all dungeons has less about the seal, so its full state is asked for again.
        addEvent(Events::return_cailiaofubens, &FengmoView::ask);
        showState();
    }
    void opened() override { ask(); }

private:
    void ask() {
        if (isPopup()) SendEvent(Events::s_getfubennum, MAP_FENGMO);
    }
    void showState() {
        bool hasReward = record() && record()->buynum > 0;
        showIf(hasReward, rewards_);
        showIf(!hasReward, entry_);
        if (hasReward) {
            entry_.clearTimes();
            rewards_.showOptions();
        } else entry_.show();
        // When the player can hand in his task to the guard, this window makes room for the conversation.
        if (isPopup() && FengMoControl::isThanked()) close();
    }

    FengMoJinRu& entry_ = part("view_jinru");
    FengMoLingJiang& rewards_ = addOver<FengMoLingJiang>(rewardsView);
};

const Registered<FengmoView> fengmoView(defenceKey);
const Registered<FengMoJinRu> entry;
const Offer<&FengMoJinRu::show, &FengMoJinRu::clearTimes> entryOfTheirs;  // for scripts
const ScriptRecord claimed({"tafang_lingqujiangli"}, {"index", "money"});
const OfferRow<YouList> rewardRow([](const Value& record) {
    return Option{record.i("name"), record.i("money"), record.i("rate"), record.i("vip")};
});
const NpcService guard(keeperOfDefence, [](int32_t npc) {
    session<FengMoControl>();
    openAt(npc, {.type = defenceKey, .action = MenuParams::OPEN});
});

}  // namespace
