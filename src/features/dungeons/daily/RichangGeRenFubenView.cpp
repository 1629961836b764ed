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

constexpr int32_t noneBought = 215264, keeperOfDaily = 5;
constexpr const char* way = "jinrufuben";

FubenDataControl& today() { return session<FubenDataControl>(); }

// Entries for ingots or coins.
class FuBenGouMaiView : public fubengoumaiUI {
public:
    FuBenGouMaiView() {
        closeOther = false;
        click(btn_zuidashuliang, [this] { count_.setNum(count_.MaxNum); });
        click(but_goumai, &FuBenGouMaiView::buy);
        addEvent(Events::FuBenIntoInfo, [this](int32_t dungeon) {
            if (dungeon == id_ && isPopup()) close("ok");
        });
        server_.unknown(buyDungeonRuns, [this] { close("ok"); });
    }
    void AlertTxt(const DupVo& dungeon, int most) {
        id_ = dungeon.id;
        money_ = dungeon.saodants[0].i();
        price_ = dungeon.saodants[1].i();
        count_.MaxNum = most;
        count_.setNum(1);
        jifen1.skin(money_ ? "png.comp.yuanbao" : "png.comp.jinbi");
        showPrice();
        if (!isPopup()) show();
    }

private:
    void showPrice() { lab_jiage.text(std::to_string(price_ * count_.getNum())); }
    void buy() {
        auto buying = [](int32_t dungeon, int count, int32_t day) -> Asking {
            if (day != GlobalConfig::date()) {
                Alert(Texts::newDay);
                return Asking();
            }
            const auto terms = DupVo(dungeon).saodants;
            return paying({terms[0].i(), terms[1].i() * count}, language(215263, Deal::sum, count),
                          {Events::s_buydupnum, dungeon, count});
        };
        MyAlert({buying, id_, count_.getNum(), GlobalConfig::date()});
    }

    BaseControl server_;
    int32_t id_ = 0, money_ = 0, price_ = 0;
    ShopNumControl count_{but_jia, but_jiang, text_num, then(&FuBenGouMaiView::showPrice)};
};

struct RichangGeRenFubenListView : richangfuben_gerenfuben_listUI {
    void dataSource(const DupVo& dungeon) {
        clip_name.text(dungeon.name);
        lab_lvl.text(std::to_string(dungeon.needLvl) + language(Texts::level));
        const Value& items = dungeon.cailaifuben().items;
        clip_wuping.show(items[std::ssize(items.items()) - 1].i());  // the rarest of them
        int32_t more = today().entriesForSale(dungeon);
        lab_kegoumai.fillIn(more);
        const DupInfoVo* record = today().find(dungeon.id);
        showIf(record && record->isfirst && more > 0, lab_kegoumai);
        showIf(today().entriesLeft(dungeon) == 0, img_tg);
    }
};

// Dungeons for one, a few times a day. Who has been through one may sweep it.
class RichangGeRenFubenView : public richangfuben_gerenfubenUI {
public:
    RichangGeRenFubenView() {
        list_tu.selectHandler(then(&RichangGeRenFubenView::showDungeon));
        click(but_jrfb, [this] { enter(false); });
        click(but_saodang, [this] { enter(true); });
        click(btn_goumai, [this] {
            if (!chosen()) return;
            if (int32_t more = today().entriesForSale(*chosen()); more > 0) purchase_->AlertTxt(*chosen(), more);
        });
        addEvent(Events::return_cailiaofubens, [this] {
            showAll();
            guide();
        });
        addEvent(Events::FuBenIntoInfo, [this](int32_t) {
            list_tu.refresh();
            showDungeon(list_tu.selectedIndex());
        });
    }
    void startOver() override { list_tu.selectedIndex(-1); }
    void opened() override {
        showAll();
        SendEvent(Events::up_cailiaofubens);
        guide();
    }
    void removedFromStage() override { purchase_->close(); }

private:
    // Who is shown the way in goes to the one that his task wants. Who has been through that one chooses another.
    void guide() {
        if (!isPopup()) return;
        const TaskTrackItemVO* task = session<TaskDataManager>().getTruckTask();
        bool isToDo = task && task->tState < TaskTrackItemVO::DELIVER && but_jrfb.visible();
        if (!isToDo) session<NewbieControl>().removeFormlast(way);
        bool isGuided = isToDo && session<NewbieControl>().show(way, but_jrfb);
        list_tu.mouseEnabled = list_tu.mouseChildren = !isGuided;
    }
    void showAll() {
        std::vector<DupVo> all;
        for (int32_t id : FubenDataControl::JingYanArr)
            if (DupVo dungeon(id); !dungeon.name.empty()) all.push_back(dungeon);
        std::ranges::stable_sort(all, {}, &DupVo::needLvl);
        list_tu.array<RichangGeRenFubenListView>(all);
        list_tu.keep();
    }
    const DupVo* chosen() const { return list_tu.selectedItem<DupVo>(); }

    void showDungeon(int) {
        if (!chosen()) return;
        const DupVo& dungeon = *chosen();
        const DupInfoVo* record = today().find(dungeon.id);
        bool isCleared = record && record->isfirst;
        clip_name.text(dungeon.name);
        lab_sm.text(dungeon.desc);
        lab_shenyu.text(std::to_string(today().entriesLeft(dungeon)));
        DupVo::Award award = dungeon.cailaifuben();
        setAwaditem(award_, award.items, award.counts, false);
        showIf(!isCleared, but_jrfb);
        showIf(isCleared, but_saodang);
        showIf(isCleared && today().entriesForSale(dungeon) > 0, btn_goumai, lab_meiribimai);
        bangyuan1.skin(MoneyUtil::showMoneyIcon(dungeon.saodants[0].i()));
        mfsaodang.text(dungeon.saodants[1].s());
        showIf(isCleared && today().entriesLeft(dungeon) < dungeon.maxnum, bangyuan1, mfsaodang, tiao);
    }
    void enter(bool isSweep) {
        if (!chosen() || !reachLvl(chosen()->needLvl, Aloud)) return;
        const DupInfoVo* record = today().find(chosen()->id);
        if (today().entriesLeft(*chosen()) <= 0)
            return alertLanguage(isSweep && record && record->clbuy <= 0 ? noneBought : Texts::noneLeftToday);
        if (isSweep) return SendEvent(Events::s_saodang, chosen()->id, 0);
        SendEvent(Events::s_jinrufuben, chosen()->id);
    }

    BaseBoxpanel& award_ = addOver<BaseBoxpanel>(item_1, 5, 1, SlotLook{.offx = 10});
    const std::shared_ptr<FuBenGouMaiView> purchase_ = makeObject<FuBenGouMaiView>();
};

const Registered<RichangGeRenFubenView> dungeons("Richangfuben");
const NpcService guide(keeperOfDaily, [](int32_t npc) {
    if (!reachLvl(DupVo(FubenDataControl::JingYanArr[0]).needLvl, Aloud)) return;
    openAt(npc, {.type = "Richangfuben", .action = MenuParams::OPEN});
});

// For scripts.
const OfferRow<RichangGeRenFubenListView> dungeonRow([](const Value& told) { return DupVo(told.i("id")); });
const OfferAs buysEntries(
    "FuBenGouMaiView.AlertTxt",
    [](ScriptValue dungeon, int most) {
        session<FuBenGouMaiView>().AlertTxt(DupVo(fromScript<int32_t>(dungeon.get("id"))), most);
    },
    1);

}  // namespace
