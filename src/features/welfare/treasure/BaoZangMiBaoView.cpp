#include "baozhang_mibaoUI.h"
#include "features/welfare/treasure/BaozangGan.h"
#include "features/welfare/treasure/events.h"
#include "gamedata/DateUtil.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/UserData.h"
#include "mibao_listUI.h"
#include "screens/panels/MenuParams.h"
#include "screens/panels/UIopenManager.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/setAwaditem.h"
#include "velm/ObjFilterUtil.h"
#include "velm/Tween.h"

namespace {

using Rules = MibaoMangeMain;

// A reward for so many points. They aren't spent by it.
struct Mibaoxunlistitem : mibao_listUI {
    const std::string wanted = shuliang.text(), leads = duihuan.label();
    int32_t count = 0;
    BaseBoxpanel& awards = add<BaseBoxpanel>(3, 1, SlotLook{.offx = 3, .autohide = true});

    Mibaoxunlistitem() {
        awards.setPosition(item1.x(), item1.y());
        click(duihuan, [this] {
            if (Rules::singleBoogan(count)) SendEvent(Events::send_mibaoxunaward_info, count);
            else UIopenManager::Open({.type = MenuParams::Baozang, .action = MenuParams::OPEN});
        });
    }
    void dataSource(const Value& row) override {
        count = row.i("count");
        shuliang.text(fillIn(wanted, {row.s("count")}));
        setAwaditem(awards, row["award_item"], row["award_num"]);
        bool isTaken = Rules::singleOver(count), isDue = !isTaken && Rules::singleBoogan(count);
        showIf(isTaken, yilingqu), showIf(!isTaken, duihuan);
        duihuan.label(isDue ? language(20025) : leads);
        ObjFilterUtil::showEffect(duihuan, isDue);
    }
};

// A wheel that the points of the hunt turn.
struct BaoZangMiBaoView : baozhang_mibaoUI {
    static constexpr int noTurn = 215414, allWon = 215529, sendsAt = 100;
    static constexpr double perFrame = 20, perSlot = 45;
    const std::string turns = lab_juan.text(), own = lab_cs.text(), price = xunbaocishu.text();
    std::vector<Basebox*> slots;
    double rota = 0;
    int frames = 0;

    BaoZangMiBaoView() {
        for (UIBase3D* place : yuanbao_) slots.push_back(&place->add<Basebox>());
        click(btn_cj, &BaoZangMiBaoView::chouJian_click);
        addEvent(Events::upmibao_btnsdatas_info, &BaoZangMiBaoView::showDate);
        doLoop(1000, &BaoZangMiBaoView::tick);
    }
    void dataSource(const Value&) override { showDate(); }
    // A turn that isn't asked for yet costs nothing.
    void removedFromStage() override {
        baozhang_mibaoUI::removedFromStage();
        if (frames < sendsAt) showItemNum();
    }

    void showDate() {
        // A turn whose answer was lost with the connection ends here.
        if (!frames || frames > sendsAt) showItemNum();
        std::vector<Value> rows;
        for (const Value& row : Rules::xunbData().items()) rows.push_back(row);
        sortBy(rows, [](const Value& row) { return Rules::singleOver(row.i("count")); });
        list_xunbao.array<Mibaoxunlistitem>(std::move(rows));
        tick();
    }
    void showItemNum() {
        clearTimer(&BaoZangMiBaoView::turn);
        frames = 0;
        if (!Rules::mibao()) return;
        const auto& items = Rules::mibao()->swItemArr;
        for (size_t i = 0; i < std::min(items.size(), slots.size()); ++i) {
            slots[i]->show(items[i].cid, items[i].count);
            slots[i]->itemSelect(Rules::isgou(items[i].cid));
        }
        bool isOver = Rules::iszuidaMax();
        btn_cj.disabled(isOver);
        ObjFilterUtil::showEffect(btn_cj, !isOver && Rules::cnums() > 0);
        lab_juan.text(isOver ? language(allWon) : fillIn(turns, {std::to_string(Rules::cnums())}));
        lab_cs.text(fillIn(own, {std::to_string(myself().ChoujiangJifen)}));
        xunbaocishu.text(fillIn(price, {Rules::zhuanData()[0].s("sub_point")}));
        std::string picture = Rules::picture(1);
        showIf(!picture.empty(), zb_1);
        if (!picture.empty()) zb_1.skin(picture);
    }
    void tick() {
        if (!scene()) return;
        int32_t day = Rules::day() % 7;
        time.text(DateUtil::getPeriodTimes_b(DateUtil::shenyutimeNums(day ? day : 7, 7)));
    }

    void chouJian_click() {
        if (Rules::cnums() <= 0) return AlertCode(noTurn);
        if (session<ItemDataManager>().isBagfallAndMessage()) return;
        btn_cj.disabled(true);
        ObjFilterUtil::showEffect(btn_cj, false);
        frames = 0;
        doFrameLoop(1, &BaoZangMiBaoView::turn);
    }
    void turn() {
        if (++frames == sendsAt) return SendEvent(Events::send_mibaoaward_info);
        rota += perFrame;
        point();
    }
    void point() { zhen.point(rota); }
    void returnAwards(const TreasureWon& won) {
        clearTimer(&BaoZangMiBaoView::turn);
        auto& secret = Rules::mibao();
        if (!secret) return;
        secret->lunNum = won.turns, secret->awarAll.push_back(won.cid);
        const auto& items = secret->swItemArr;
        auto slot = std::ranges::find(items, won.cid, &ItemCount::cid) - items.begin();
        constexpr double round = 360;
        Tween::count(std::fmod(rota, round), static_cast<double>(slot) * perSlot + round, 1, then([this](double angle) {
                         rota = angle;
                         point();
                     }),
                     then(&BaoZangMiBaoView::showItemNum));
        SendEvent(Events::up_mibaogantanhao);
    }

    void returnXunAward(Asked<int32_t> count) {
        if (auto& secret = Rules::mibao()) secret->xunbaorr.push_back(count);
        showDate();
        SendEvent(Events::mibaoduihuan_boo);
    }

    struct Control : BaseControl {
        explicit Control(BaoZangMiBaoView& page) {
            request(Events::send_mibaoaward_info, 102614);
            request(Events::send_mibaoxunaward_info, 102609);
            reply(502614, page, &BaoZangMiBaoView::returnAwards);
            refused(502614, [page = &page] { page->showItemNum(); });
            reply(502609, page, &BaoZangMiBaoView::returnXunAward);
        }
    } control{*this};
};

const Registered<BaoZangMiBaoView> baoZangMiBaoView;

}  // namespace
