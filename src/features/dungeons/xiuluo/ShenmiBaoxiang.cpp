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

// The chest itself: a light runs over the prizes until it rests on the one that the server drew.
class ShenmiBaoxiang : public baoxiangUI {
public:
    ShenmiBaoxiang() {
        closeOther = false;
        closesWithScene(*this);
        for (ShenmiBaoxiangItem* cell : view_) light_.addCell(*cell);
        addEvent(Events::drawAgreed, &ShenmiBaoxiang::spin);
        light_.stopHandler(then(&ShenmiBaoxiang::stopped));
        click(but_kaiqi, &ShenmiBaoxiang::open);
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
        but_kaiqi.disabled(true);  // until the server says which draw is next
        SendEvent(Events::REQ_OPEN_TIEM);
    }
    void close(const std::string& type = {}) override {
        light_.cancel();
        item1.clear();
        baoxiangUI::close(type);
    }

private:
    static const Value& rows() { return XiuluoChest::today(); }
    const Value& cost() const { return rows()[m_nCount_]; }

    void showCells() {
        const Value& prizes = rows()[0];
        for (size_t i = 0; i < view_.size(); ++i) {
            auto place = static_cast<int64_t>(i);
            view_[i]->setItem(prizes["item"][place].i(), prizes["item_num"][place].i());
            light_.skip(static_cast<int>(i), false);
        }
    }
    void showMoney() {
        lab_yuanbao.text(std::to_string(myself().yb));
        lab_wabao.text(std::to_string(myself().bdyuanbao));
        lab_jifen.text(std::to_string(myself().gift));
    }
    void showAward() {
        for (size_t i = 0; i < view_.size(); ++i)
            if (has(awarItemId_, rows()[0]["item"][static_cast<int64_t>(i)].i())) {
                view_[i]->receiveAward();
                light_.skip(static_cast<int>(i), true);
            }
        auto left = std::max(0, static_cast<int32_t>(rows().size()) - m_nCount_);
        int32_t price = cost().i("use_money");
        showIf(left > 0, but_kaiqi, yb_lab, lab_xhby);
        showIf(left > 0 && price > 0, yb_icon);
        showIf(!left, lab_num);
        yb_icon.index(std::max(cost().i("money_type") - 1, 0));
        yb_lab.text(price ? std::to_string(price) : language(Texts::freeOfCharge));
        lab_xhby.fillIn(left);
        but_kaiqi.disabled(false);
        ObjFilterUtil::showEffect(but_kaiqi, left > 0);
    }

    void open() {
        if (!light_.isRunning()) MessageAlert(opening);
    }
    static Asking opening() {
        constexpr int32_t sure = 21486;
        const auto* window = dynamic_cast<const ShenmiBaoxiang*>(UIopenManager::getDiaog(key));
        const Value& cost = window ? window->cost() : Value();
        if (cost.isNull()) return {};
        Order draw{Events::drawAgreed, Order(Events::OPENXIULUOCHEST)};
        return Deal{.costs = {{cost.i("money_type"), cost.i("use_money")}}, .isEveryday = true}.asking(language(sure),
                                                                                                       draw);
    }
    void spin(const Order& draw) {
        ObjFilterUtil::showEffect(but_kaiqi, false);
        but_kaiqi.disabled(true);
        item1.clear();
        light_.start(draw);
    }
    // What was won flies from its cell to the large slot. The next one costs something else.
    void stopped(int cell) {
        showAward();
        Taps::appeared(but_kaiqi, momentToRead);
        if (cell < 0) return SendEvent(Events::REQ_OPEN_TIEM);  // over a lost link it may have been drawn all the same
        auto placeOf = [](const UIBase3D& part) { return StageObj::toUI(part.devicePlace(0, 0)); };
        const Basebox& slot = view_[static_cast<size_t>(cell)]->yuan;
        ToolFlyUtlis::flyImgBuySkin(slot.icon(), placeOf(slot), placeOf(item1), then([this] {
                                        if (won_) item1.show(std::exchange(won_, 0));
                                    }),
                                    slot.width(), slot.height());
    }
    void won(int32_t opens, int32_t item) {
        m_nCount_ = opens;
        won_ = item;
        awarItemId_.push_back(item);
        light_.won(indexOf(rows()[0]["item"].items(), item, [](const Value& cid) { return cid.i(); }));
    }

    RunningLight light_{xuanzhong, {.fast = 50, .slow = 90, .least = 10, .ask = 5}, openXiuluo};
    std::vector<int32_t> awarItemId_;
    int32_t m_nCount_ = 0, won_ = 0;
};

const Registered<ShenmiBaoxiangItem> cell;
const Registered<ShenmiBaoxiang> xiuluochest(key);
const NpcService chestKeeper(299, [](int32_t) {
    if (MapUtil::here() == MAP_XIULUO && !session<XiuluoChest>().isOpen()) AlertCode(Texts::chestIsClosed);
    else UIopenManager::Open({.type = key});
});

// For scripts, which have chests of their own.
const OfferMember cellMembers[] = {
    {"setItem",
     [](ShenmiBaoxiangItem& cell, std::shared_ptr<const DragVO> item) {
         if (item) cell.setItem(item->cid, static_cast<int32_t>(item->counts));
     }},
    {"getItemData", [](ShenmiBaoxiangItem& cell) { return cell.yuan.data(); }},
    {"receiveAward", [](ShenmiBaoxiangItem& cell) { cell.receiveAward(); }},
};

}  // namespace
