#include "baoxiangUI.h"
#include "features/dungeons/xiuluo/XiuluoChest.h"
#include "gamedata/DragVO.h"
#include "gamedata/Scenes.h"
#include "gamedata/UserData.h"
#include "screens/Deal.h"
#include "screens/panels/NpcService.h"
#include "screens/panels/room.h"
#include "screens/panels/UIopenManager.h"
#include "screens/texts.h"
#include "screens/widgets/events.h"
#include "screens/widgets/RunningLight.h"
#include "screens/widgets/ToolFlyUtlis.h"
#include "script/Offer.h"
#include "session/events.h"
#include "session/hud/events.h"
#include "velm/ObjFilterUtil.h"
#include "velm/Taps.h"
#include "world/events.h"
#include "world/map/MapUtil.h"
#include "world/notices/events.h"
#include "world/notices/messages.h"

namespace {

constexpr const char* key = "xiuluochest";

// The window in which the player opens the treasure chest. A frame runs over the prizes until it stops at the one that
// the server has drawn.
class ShenmiBaoxiang : public baoxiangUI {
public:
    // Connects the button, the running light that draws a prize, and the server's answers.
    ShenmiBaoxiang() {
        closeOther = false;
        closesWithScene(*this);
        for (ShenmiBaoxiangItem* cell : prizeSlot) light_.addCell(*cell);
        addEvent(Events::drawAgreed, &ShenmiBaoxiang::spin);
        light_.stopHandler(then(&ShenmiBaoxiang::stopped));
        click(openButton, &ShenmiBaoxiang::open);
        // The server sends what the player has drawn today, and the prize of each new draw.
        addEvent(Events::UPDATE_OPEN_TIME, [this](int32_t opens, const std::vector<int32_t>& won) {
            m_nCount_ = opens;
            awarItemId_ = won;
            showCells();
            showAward();
        });
        addEvent(Events::GETCHESTITEM, [this](int32_t opens, int32_t item, int32_t) { won(opens, item); });
        redrawOn(Events::setshenmiaward, &ShenmiBaoxiang::showCells);
        addEvent(Events::player_money_update, &ShenmiBaoxiang::showMoney);
    }
    void opened() override {
        showCells();
        showMoney();
        if (light_.isRunning()) return;
        openButton.disabled(true);  // until the server has sent how often the player has opened the chest
        SendEvent(Events::REQ_OPEN_TIEM);
    }
    void close(const std::string& type = {}) override {
        light_.cancel();
        drawnPrizeSlot.clear();
        baoxiangUI::close(type);
    }

private:
    static const Value& rows() { return XiuluoChest::today(); }
    const Value& cost() const { return rows()[m_nCount_]; }  // the row with the price of the next opening

    void showCells() {
        const Value& prizes = rows()[0];
        for (size_t i = 0; i < prizeSlot.size(); ++i) {
            auto place = static_cast<int64_t>(i);
            prizeSlot[i]->setItem(prizes["item"][place].i(), prizes["item_num"][place].i());
            light_.skip(static_cast<int>(i), false);
        }
    }
    void showMoney() {
        ingotsLabel.text(std::to_string(myself().yb));
        boundIngotsLabel.text(std::to_string(myself().bdyuanbao));
        giftsLabel.text(std::to_string(myself().gift));
    }
    // Marks the prizes that the player has drawn, and shows the price of the next opening.
    void showAward() {
        for (size_t i = 0; i < prizeSlot.size(); ++i) {
            bool isDrawn = has(awarItemId_, rows()[0]["item"][static_cast<int64_t>(i)].i());
            if (!isDrawn) continue;
            prizeSlot[i]->receiveAward();
            light_.skip(static_cast<int>(i), true);  // each prize can be drawn only once
        }
        int32_t openingsLeft = std::max(0, static_cast<int32_t>(rows().size()) - m_nCount_);
        int32_t price = cost().i("use_money");
        showIf(openingsLeft > 0, openButton, priceLabel, openingsLeftLabel);
        showIf(openingsLeft > 0 && price > 0, moneyIcon);
        showIf(!openingsLeft, allOpenedLabel);
        moneyIcon.index(std::max(cost().i("money_type") - 1, 0));
        priceLabel.text(price ? std::to_string(price) : language(Texts::freeOfCharge));
        openingsLeftLabel.fillIn(openingsLeft);
        openButton.disabled(false);
        ObjFilterUtil::showEffect(openButton, openingsLeft > 0);
    }

    void open() {
        if (!light_.isRunning()) MessageAlert(askToOpen);
    }
    static Asking askToOpen() {
        constexpr int32_t openForMoneyText = 21486;
        const auto* window = dynamic_cast<const ShenmiBaoxiang*>(UIopenManager::getDiaog(key));
        const Value& cost = window ? window->cost() : Value();
        if (cost.isNull()) return {};
        Order draw{Events::drawAgreed, Order(Events::OPENXIULUOCHEST)};
        Deal deal{.costs = {{cost.i("money_type"), cost.i("use_money")}}, .isEveryday = true};
        return deal.asking(language(openForMoneyText), draw);
    }
    void spin(const Order& draw) {
        ObjFilterUtil::showEffect(openButton, false);
        openButton.disabled(true);
        drawnPrizeSlot.clear();
        light_.start(draw);
    }
    // The running light has stopped. The icon of the prize flies from its cell to the large slot in the middle. If
    // nothing was drawn, the connection may have been lost, so the server is asked again.
    void stopped(int cell) {
        showAward();
        Taps::appeared(openButton, momentToRead);
        if (cell == RunningLight::none) return SendEvent(Events::REQ_OPEN_TIEM);
        auto placeOf = [](const UIBase3D& part) { return StageObj::toUI(part.devicePlace(0, 0)); };
        const Basebox& slot = prizeSlot[static_cast<size_t>(cell)]->itemSlot;
        ToolFlyUtlis::flyImgBuySkin(slot.icon(), placeOf(slot), placeOf(drawnPrizeSlot),
                                    then(&ShenmiBaoxiang::showDrawnPrize), slot.width(), slot.height());
    }
    void showDrawnPrize() {
        if (won_) drawnPrizeSlot.show(won_);
        won_ = 0;
    }
    void won(int32_t opens, int32_t item) {
        m_nCount_ = opens;
        won_ = item;
        awarItemId_.push_back(item);
        light_.won(indexOf(rows()[0]["item"].items(), item, [](const Value& cid) { return cid.i(); }));
    }

    RunningLight light_{highlightImage, {.fast = 50, .slow = 90, .least = 10, .ask = 5}, openXiuluo};
    std::vector<int32_t> awarItemId_;  // the prizes that the player has drawn today
    int32_t m_nCount_ = 0;             // how often he has opened the chest today
    int32_t won_ = 0;                  // the prize that was drawn just now, until the large slot shows it
};

const Registered<ShenmiBaoxiangItem> cell;
const Registered<ShenmiBaoxiang> xiuluochest(key);
// The chest in the temple. In other scenes it can be opened at any time.
const NpcService chestKeeper(299, [](int32_t) {
    bool isGuarded = MapUtil::here() == MAP_XIULUO && !session<XiuluoChest>().isOpen();
    if (isGuarded) AlertCode(Texts::chestIsClosed);
    else UIopenManager::Open({.type = key});
});

// For scripts, which have chests of their own.
const OfferMember cellMembers[] = {
    {"setItem",
     [](ShenmiBaoxiangItem& cell, std::shared_ptr<const DragVO> item) {
         if (item) cell.setItem(item->cid, static_cast<int32_t>(item->counts));
     }},
    {"getItemData", [](ShenmiBaoxiangItem& cell) { return cell.itemSlot.data(); }},
    {"receiveAward", [](ShenmiBaoxiangItem& cell) { cell.receiveAward(); }},
};

}  // namespace
