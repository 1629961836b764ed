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

// A row with a reward for a number of points. The player keeps the points.
struct Mibaoxunlistitem : mibao_listUI {
    const std::string usualLabel = claimButton.label(), usualSkin = claimButton.skin();
    int32_t neededPoints = 0;
    BaseBoxpanel& rewards = addOver<BaseBoxpanel>(rewardSlotImage, 3, 1, SlotLook{.offx = 3});

    Mibaoxunlistitem() {
        click(claimButton, [this] {
            if (Rules::singleBoogan(neededPoints)) SendEvent(Events::send_mibaoxunaward_info, neededPoints);
            else UIopenManager::Open({.type = "baozang", .action = MenuParams::OPEN});
        });
    }
    // The button claims the reward. Until the player has the points, it leads to the treasure hunt.
    void dataSource(const Value& record) override {
        const Value& row = record["data"].isNull() ? record : record["data"];  // scripts have the row in `data`
        neededPoints = row.i("count");
        goalLabel.fillIn(row.s("count"));
        setAwaditem(rewards, row["award_item"], row["award_num"]);
        bool isClaimed = Rules::singleOver(neededPoints);
        bool isClaimable = !isClaimed && Rules::singleBoogan(neededPoints);
        showIf(isClaimed, claimedImage);
        showIf(!isClaimed, claimButton);
        claimButton.label(isClaimable ? language(Texts::claim) : usualLabel);
        claimButton.skin(isClaimable ? "png.comp.btn.btn_tongyong6" : usualSkin);
        ObjFilterUtil::showEffect(claimButton, isClaimable);
    }
};

// A prize on the wheel. It is marked when the player has won it.
struct MiBaoListItem : Basebox {
    void setDates(int32_t cid, int32_t count) {
        show(cid, count);
        itemSelect(Rules::isgou(cid));
    }
};

// Counts won prizes and claimed rewards.
struct BaoZangMibaoControl : BaseControl {
    BaoZangMibaoControl() {
        reply(Events::send_mibaoaward_info, [](const TreasureWon& won) {  // the wheel has brought a prize
            if (auto& state = Rules::mibao()) {
                state->lunNum = won.turns;
                state->awarAll.push_back(won.cid);
            }
            SendEvent(Events::up_mibaogantanhao);
        });
        reply(Events::send_mibaoxunaward_info, [](Asked<int32_t> neededPoints) {  // a reward was claimed
            if (auto& state = Rules::mibao()) state->xunbaorr.push_back(neededPoints);
            SendEvent(Events::mibaoduihuan_boo);
        });
    }
};

// The page of the secret treasure (秘宝): a wheel that the player turns with the points of the treasure hunt, and
// rewards for a number of points.
struct BaoZangMiBaoView : baozhang_mibaoUI {
    static constexpr int noTurnText = 215414, allWonText = 215529;
    std::vector<MiBaoListItem*> slots;
    Spin spin{then(&BaoZangMiBaoView::point)};
    Countdown timeLeft{timeLeftLabel, DateUtil::getPeriodTimes_b};

    BaoZangMiBaoView() {
        for (UIBase3D* view : prizeView) slots.push_back(&view->add<MiBaoListItem>());
        click(turnButton, &BaoZangMiBaoView::chouJian_click);
        addEvent({Events::upmibao_btnsdatas_info, Events::mibaoduihuan_boo}, &BaoZangMiBaoView::showDate);
        server_.reply(Events::send_mibaoaward_info, *this, &BaoZangMiBaoView::returnAwards);
        server_.failed(Events::send_mibaoaward_info, [this] { showItemNum(); });
    }
    void dataSource(const Value&) override { showDate(); }
    void removedFromStage() override { spin.leave(); }

    // Shows the wheel and the rewards. Claimed rewards stand last.
    void showDate() {
        if (!spin.isRunning()) showItemNum();
        std::vector<Value> rows;
        for (const Value& row : Rules::xunbData().items()) rows.push_back(row);
        sortBy(rows, [](const Value& row) { return Rules::singleOver(row.i("count")); });
        rewardList.array<Mibaoxunlistitem>(std::move(rows));
        timeLeft.start(Rules::secondsLeft());
    }
    // Stops the wheel, and shows its prizes and the turns that are left.
    void showItemNum() {
        spin.halt();
        if (!Rules::mibao()) return;
        const auto& prizes = Rules::mibao()->swItemArr;
        for (MiBaoListItem* slot : slots) slot->clear();
        for (size_t i = 0; i < std::min(prizes.size(), slots.size()); ++i)
            slots[i]->setDates(prizes[i].itemId, prizes[i].itemnum);
        showTurns();
        pointsLabel.fillIn(myself().ChoujiangJifen);
        turnPriceLabel.fillIn(Rules::zhuanData()[0].s("sub_point"));
        std::string grandPrizeSkin = Rules::picture(Rules::OnPage);
        showIf(!grandPrizeSkin.empty(), grandPrizeImage);
        if (!grandPrizeSkin.empty()) grandPrizeImage.skin(grandPrizeSkin);
    }
    void showTurns() {
        bool isAllWon = Rules::iszuidaMax();
        int32_t turnsLeft = Rules::cnums();
        turnButton.disabled(isAllWon);
        ObjFilterUtil::showEffect(turnButton, !isAllWon && turnsLeft > 0);
        if (isAllWon) turnsLabel.text(language(allWonText));
        else turnsLabel.fillIn(turnsLeft);
    }

    // Turns the wheel.
    void chouJian_click() {
        if (Rules::cnums() <= 0) return AlertCode(noTurnText);
        if (session<ItemDataManager>().isBagfallAndMessage()) return;
        turnButton.disabled(true);
        ObjFilterUtil::showEffect(turnButton, false);
        spin.run(Events::send_mibaoaward_info);
    }
    void point(double angle) { wheelNeedle.point(angle); }
    // The server has drawn a prize: the wheel stops at it.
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
