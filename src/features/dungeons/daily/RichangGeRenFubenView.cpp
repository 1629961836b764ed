#include "config/GlobalConfig.h"
#include "features/dungeons/daily/events.h"
#include "features/dungeons/events.h"
#include "features/dungeons/FubenDataControl.h"
#include "features/dungeons/messages.h"
#include "fubengoumaiUI.h"
#include "gamedata/events.h"
#include "gamedata/MoneyUtil.h"
#include "net/Connection.h"
#include "richangfuben_gerenfuben_listUI.h"
#include "richangfuben_gerenfubenUI.h"
#include "screens/Deal.h"
#include "screens/panels/NpcService.h"
#include "screens/panels/SystemOpen.h"
#include "screens/TaskDataManager.h"
#include "screens/texts.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/NewbieControl.h"
#include "screens/widgets/setAwaditem.h"
#include "screens/widgets/ShopNumControl.h"
#include "script/Offer.h"
#include "velm/OfferRow.h"

namespace {

constexpr int32_t canBuyText = 215264, keeperOfDaily = 5;
constexpr const char* guideKey = "jinrufuben";

FubenDataControl& today() { return session<FubenDataControl>(); }

// The window in which the player buys entries to a dungeon.
class FuBenGouMaiView : public fubengoumaiUI {
public:
    FuBenGouMaiView() {
        closeOther = false;
        click(mostButton, [this] { count_.setNum(count_.MaxNum); });
        click(buyButton, &FuBenGouMaiView::buy);
        addEvent(Events::FuBenIntoInfo, [this](int32_t dungeon) {
            if (dungeon == id_ && isPopup()) close("ok");
        });
        server_.unknown(buyDungeonRuns, [this] { close("ok"); });
    }
    // `most` is the number of entries that the player can still buy today.
    void AlertTxt(const DupVo& dungeon, int most) {
        id_ = dungeon.id;
        money_ = dungeon.saodants[0].i();
        price_ = dungeon.saodants[1].i();
        count_.MaxNum = most;
        count_.setNum(1);
        moneyIcon.skin(money_ ? "png.comp.yuanbao" : "png.comp.jinbi");
        showPrice();
        if (!isPopup()) show();
    }

private:
    void showPrice() { priceLabel.text(std::to_string(price_ * count_.getNum())); }
    void buy() { MyAlert({askToBuy, id_, count_.getNum(), GlobalConfig::date()}); }
    // At midnight the number of entries changes, so the question of the day before isn't valid any more.
    static Asking askToBuy(int32_t dungeon, int count, int32_t day) {
        constexpr int32_t buyEntriesText = 215263;
        if (day != GlobalConfig::date()) {
            Alert(Texts::newDay);
            return Asking();
        }
        const Value price = DupVo(dungeon).saodants;
        int32_t money = price[0].i(), amount = price[1].i() * count;
        return paying({money, amount}, language(buyEntriesText, Deal::sum, count),
                      {Events::s_buydupnum, dungeon, count});
    }

    BaseControl server_;
    int32_t id_ = 0, money_ = 0, price_ = 0;
    ShopNumControl count_{moreButton, fewerButton, countInput, then(&FuBenGouMaiView::showPrice)};
};

// A dungeon in the list on the left side.
struct RichangGeRenFubenListView : richangfuben_gerenfuben_listUI {
    void dataSource(const DupVo& dungeon) {
        nameLabel.text(dungeon.name);
        levelLabel.text(std::to_string(dungeon.needLvl) + language(Texts::level));
        const Value& items = dungeon.cailaifuben().items;
        rewardSlot.show(items[std::ssize(items.items()) - 1].i());  // the last item is the rarest
        int32_t entriesForSale = today().entriesForSale(dungeon);
        entriesForSaleLabel.fillIn(entriesForSale);
        const DupInfoVo* record = today().find(dungeon.id);
        bool isCleared = record && record->isfirst;
        showIf(isCleared && entriesForSale > 0, entriesForSaleLabel);
        showIf(today().entriesLeft(dungeon) == 0, doneImage);
    }
};

// The page with the daily dungeons for one player. A dungeon that he has finished once can be swept: he gets the reward
// without a fight.
class RichangGeRenFubenView : public richangfuben_gerenfubenUI {
public:
    // Connects the list, the buttons, and the events after which the page is drawn again.
    RichangGeRenFubenView() {
        dungeonsList.selectHandler(then(&RichangGeRenFubenView::showDungeon));
        click(enterButton, [this] { useEntry(Fight); });
        click(sweepButton, [this] { useEntry(Sweep); });
        click(buyButton, &RichangGeRenFubenView::buyEntries);
        // The server has sent what the player has done in all dungeons today.
        addEvent(Events::return_cailiaofubens, [this] {
            showAll();
            guide();
        });
        // The record of a single dungeon has changed.
        addEvent(Events::FuBenIntoInfo, [this](int32_t) {
            dungeonsList.refresh();
            showDungeon(dungeonsList.selectedIndex());
        });
    }
    void startOver() override { dungeonsList.selectedIndex(-1); }
    void opened() override {
        showAll();
        SendEvent(Events::up_cailiaofubens);
        guide();
    }
    void removedFromStage() override { purchase_->close(); }

private:
    void buyEntries() {
        if (!selectedDungeon()) return;
        int32_t entriesForSale = today().entriesForSale(*selectedDungeon());
        if (entriesForSale > 0) purchase_->AlertTxt(*selectedDungeon(), entriesForSale);
    }
    // While the main task sends a new player into a dungeon, an arrow points at the button, and he can't select another
    // dungeon.
    void guide() {
        if (!isPopup()) return;
        const TaskTrackItemVO* task = session<TaskDataManager>().getTruckTask();
        bool isToDo = task && task->tState < TaskTrackItemVO::DELIVER && enterButton.visible();
        if (!isToDo) session<NewbieControl>().removeFormlast(guideKey);
        bool isGuided = isToDo && session<NewbieControl>().show(guideKey, enterButton);
        dungeonsList.mouseEnabled = !isGuided;
        dungeonsList.mouseChildren = !isGuided;
    }
    void showAll() {
        std::vector<DupVo> dungeons;
        for (int32_t id : FubenDataControl::JingYanArr)
            if (DupVo dungeon(id); !dungeon.name.empty()) dungeons.push_back(dungeon);
        std::ranges::stable_sort(dungeons, {}, &DupVo::needLvl);
        dungeonsList.array<RichangGeRenFubenListView>(dungeons);
        dungeonsList.keep();
    }
    const DupVo* selectedDungeon() const { return dungeonsList.selectedItem<DupVo>(); }

    // Shows the selected dungeon with its reward. Until the player has finished the dungeon once, there is only the
    // button for entering it. Later there are buttons for sweeping it and for buying entries.
    void showDungeon(int) {
        if (!selectedDungeon()) return;
        const DupVo& dungeon = *selectedDungeon();
        nameLabel.text(dungeon.name);
        descriptionLabel.text(dungeon.desc);
        int32_t entriesLeft = today().entriesLeft(dungeon);
        entriesLeftLabel.text(std::to_string(entriesLeft));
        DupVo::Award award = dungeon.cailaifuben();
        setAwaditem(award_, award.items, award.counts, false);

        const DupInfoVo* record = today().find(dungeon.id);
        bool isCleared = record && record->isfirst;
        showIf(!isCleared, enterButton);
        showIf(isCleared, sweepButton);
        showIf(isCleared && today().entriesForSale(dungeon) > 0, buyButton, buyCaption);
        // The price of an entry. It is shown when the player has used an entry today.
        int32_t money = dungeon.saodants[0].i();
        moneyIcon.skin(MoneyUtil::showMoneyIcon(money));
        priceLabel.text(dungeon.saodants[1].s());
        showIf(isCleared && entriesLeft < dungeon.maxnum, moneyIcon, priceLabel, priceImage);
    }
    // Uses one of today's entries: the player fights in the dungeon, or gets the reward without a fight.
    enum Use : uint8_t { Fight, Sweep };
    void useEntry(Use use) {
        if (!selectedDungeon() || !reachLvl(selectedDungeon()->needLvl, Aloud)) return;
        int32_t dungeon = selectedDungeon()->id;
        if (today().entriesLeft(*selectedDungeon()) <= 0) {
            const DupInfoVo* record = today().find(dungeon);
            bool hasBoughtNone = record && record->clbuy <= 0;
            return alertLanguage(use == Sweep && hasBoughtNone ? canBuyText : Texts::noneLeftToday);
        }
        if (use == Sweep) SendEvent(Events::s_saodang, dungeon, 0);
        else SendEvent(Events::s_jinrufuben, dungeon);
    }

    BaseBoxpanel& award_ = addOver<BaseBoxpanel>(rewardSlot, 5, 1, SlotLook{.offx = 10});
    const std::shared_ptr<FuBenGouMaiView> purchase_ = makeObject<FuBenGouMaiView>();
};

const Registered<RichangGeRenFubenView> dungeons("Richangfuben");
const NpcService guide(keeperOfDaily, [](int32_t npc) {
    if (!reachLvl(DupVo(FubenDataControl::JingYanArr[0]).needLvl, Aloud)) return;
    openAt(npc, {.type = "Richangfuben", .action = MenuParams::OPEN});
});

// For scripts.
const OfferRow<RichangGeRenFubenListView> dungeonRow([](const Value& record) { return DupVo(record.i("id")); });
const OfferAs buysEntries(
    "FuBenGouMaiView.AlertTxt",
    [](ScriptValue dungeon, int most) {
        session<FuBenGouMaiView>().AlertTxt(DupVo(fromScript<int32_t>(dungeon.get("id"))), most);
    },
    1);

}  // namespace
