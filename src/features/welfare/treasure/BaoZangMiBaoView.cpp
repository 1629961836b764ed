#include "baozhang_mibaoUI.h"
#include "features/welfare/treasure/BaozangGan.h"
#include "features/welfare/treasure/events.h"
#include "gamedata/DateUtil.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/UserData.h"
#include "mibao_listUI.h"
#include "screens/panels/MenuParams.h"
#include "screens/panels/UIopenManager.h"
#include "screens/texts.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/Countdown.h"
#include "screens/widgets/setAwaditem.h"
#include "screens/widgets/Spin.h"
#include "script/Offer.h"
#include "velm/ObjFilterUtil.h"

namespace {

using Rules = MibaoMangeMain;

// A reward for so many points. They aren't spent by it.
struct Mibaoxunlistitem : mibao_listUI {
    const std::string leads = duihuan.label(), leading = duihuan.skin();
    int32_t count = 0;
    BaseBoxpanel& awards = addOver<BaseBoxpanel>(item1, 3, 1, SlotLook{.offx = 3});

    Mibaoxunlistitem() {
        click(duihuan, [this] {
            if (Rules::singleBoogan(count)) SendEvent(Events::send_mibaoxunaward_info, count);
            else UIopenManager::Open({.type = "baozang", .action = MenuParams::OPEN});
        });
    }
    void dataSource(const Value& told) override {
        const Value& row = told["data"].isNull() ? told : told["data"];  // as scripts know it
        count = row.i("count");
        shuliang.fillIn(row.s("count"));
        setAwaditem(awards, row["award_item"], row["award_num"]);
        bool isTaken = Rules::singleOver(count), isDue = !isTaken && Rules::singleBoogan(count);
        showIf(isTaken, yilingqu);
        showIf(!isTaken, duihuan);
        duihuan.label(isDue ? language(Texts::claim) : leads);
        duihuan.skin(isDue ? "png.comp.btn.btn_tongyong6" : leading);
        ObjFilterUtil::showEffect(duihuan, isDue);
    }
};

// What lies in a place of the wheel, and whether he has won it.
struct MiBaoListItem : Basebox {
    void setDates(int32_t cid, int32_t count) {
        show(cid, count);
        itemSelect(Rules::isgou(cid));
    }
};

struct BaoZangMibaoControl : BaseControl {
    BaoZangMibaoControl() {
        reply(Events::send_mibaoaward_info, [](const TreasureWon& won) {
            if (auto& secret = Rules::mibao()) {
                secret->lunNum = won.turns;
                secret->awarAll.push_back(won.cid);
            }
            SendEvent(Events::up_mibaogantanhao);
        });
        reply(Events::send_mibaoxunaward_info, [](Asked<int32_t> count) {
            if (auto& secret = Rules::mibao()) secret->xunbaorr.push_back(count);
            SendEvent(Events::mibaoduihuan_boo);
        });
    }
};

// A wheel that the points of the hunt turn.
struct BaoZangMiBaoView : baozhang_mibaoUI {
    static constexpr int noTurn = 215414, allWon = 215529;
    std::vector<MiBaoListItem*> slots;
    Spin spin{then(&BaoZangMiBaoView::point)};
    Countdown left{time, DateUtil::getPeriodTimes_b};

    BaoZangMiBaoView() {
        for (UIBase3D* place : yuanbao_) slots.push_back(&place->add<MiBaoListItem>());
        click(btn_cj, &BaoZangMiBaoView::chouJian_click);
        addEvent({Events::upmibao_btnsdatas_info, Events::mibaoduihuan_boo}, &BaoZangMiBaoView::showDate);
        server_.reply(Events::send_mibaoaward_info, *this, &BaoZangMiBaoView::returnAwards);
        server_.failed(Events::send_mibaoaward_info, [this] { showItemNum(); });
    }
    void dataSource(const Value&) override { showDate(); }
    void removedFromStage() override { spin.leave(); }

    void showDate() {
        if (!spin.isRunning()) showItemNum();
        std::vector<Value> rows;
        for (const Value& row : Rules::xunbData().items()) rows.push_back(row);
        sortBy(rows, [](const Value& row) { return Rules::singleOver(row.i("count")); });
        list_xunbao.array<Mibaoxunlistitem>(std::move(rows));
        left.start(Rules::secondsLeft());
    }
    void showItemNum() {
        spin.halt();
        if (!Rules::mibao()) return;
        const auto& items = Rules::mibao()->swItemArr;
        for (MiBaoListItem* slot : slots) slot->clear();
        for (size_t i = 0; i < std::min(items.size(), slots.size()); ++i)
            slots[i]->setDates(items[i].itemId, items[i].itemnum);
        bool isOver = Rules::iszuidaMax();
        btn_cj.disabled(isOver);
        ObjFilterUtil::showEffect(btn_cj, !isOver && Rules::cnums() > 0);
        isOver ? lab_juan.text(language(allWon)) : lab_juan.fillIn(Rules::cnums());
        lab_cs.fillIn(myself().ChoujiangJifen);
        xunbaocishu.fillIn(Rules::zhuanData()[0].s("sub_point"));
        std::string picture = Rules::picture(1);
        showIf(!picture.empty(), zb_1);
        if (!picture.empty()) zb_1.skin(picture);
    }

    void chouJian_click() {
        if (Rules::cnums() <= 0) return AlertCode(noTurn);
        if (session<ItemDataManager>().isBagfallAndMessage()) return;
        btn_cj.disabled(true);
        ObjFilterUtil::showEffect(btn_cj, false);
        spin.run(Events::send_mibaoaward_info);
    }
    void point(double angle) { zhen.point(angle); }
    void returnAwards(const TreasureWon& won) {
        if (!Rules::mibao()) return spin.halt();
        int slot = indexOf(Rules::mibao()->swItemArr, won.cid, &MiBaoVo::Prize::itemId);
        spin.stopOn(std::max(slot, 0), then(&BaoZangMiBaoView::showItemNum));
    }
    BaseControl server_;
};

const Controller<BaoZangMibaoControl> wheel;
const Registered<BaoZangMiBaoView, MiBaoListItem> baoZangMiBaoView;
const Offer<&MiBaoListItem::setDates> placeOfWheel;  // for scripts

}  // namespace
