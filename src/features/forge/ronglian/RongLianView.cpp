#include "base/calendar.h"
#include "features/forge/ronglian/events.h"
#include "features/forge/ronglian/messages.h"
#include "features/forge/ronglian/RongLianDataControl.h"
#include "features/opsactivities/window/ActivityControlS.h"
#include "gamedata/DateUtil.h"
#include "gamedata/events.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/MoreUtil.h"
#include "net/Exchange.h"
#include "ronglianlu_ronglianUI.h"
#include "screens/Deal.h"
#include "screens/whyDear.h"
#include "screens/widgets/BaseBoxpanel.h"
#include "screens/widgets/ListItemPanel.h"
#include "screens/widgets/UIeffadd.h"

namespace {

// The page shows copies of the items in the bag: on the left those that the player can still choose, and in the furnace
// those that he has chosen. The tips of an item have different buttons in each place, and find out by its id where it
// is. So the id of a copy is the slot in the bag plus one of these two numbers.
constexpr int32_t chosenOffset = SequenceUtil::furnace - SequenceUtil::sBag,
                  listOffset = SequenceUtil::furnaceBag - SequenceUtil::sBag;

using Item = std::shared_ptr<DragVO>;

Item copyOf(const DragVO& item, int32_t id, int64_t count) {
    Item copy = MoreUtil::getVobycid(item.cid);
    copy->id = id;
    copy->counts = count;
    return copy;
}
// A time as a text: "03月05日20时30分".
std::string timeText(int64_t seconds) {
    Calendar date(seconds * 1000);
    auto twoDigits = DateUtil::formatShow;
    return twoDigits(date.month) + "月" + twoDigits(date.day) + "日" + twoDigits(date.hours) + "时" +
           twoDigits(date.minutes) + "分";
}
Item* find(std::vector<Item>& items, int32_t id) {
    return findIn(items, id, [](const Item& item) { return item->id; });
}
// Large amounts are shortened.
std::string amountText(int64_t amount) { return MoneyUtil::getMoneyShowStr(static_cast<double>(amount)); }

// The page in which the player chooses items from his bag and smelts them.
class RongLianView : public ronglianlu_ronglianUI {
public:
    RongLianView() {
        chosen_.targetObj(chosenBox.x(), chosenBox.width());
        pointsBar.bg.visible(false);  // this bar lies over another one, which has a background already
        for (Basebox* slot : chosen_.getitemArr()) slot->itemFrom = "ronglianbag";
        priceLabel.text(RongLianDataControl::rules("fire")[Smelting::Advanced].s("sub_num"));
        for (Label* label : {&moneyLabel, &levelLabel, &pointsLabel})
            label->text("");  // until the server has sent the state
        pointsBar.value(0);
        newPointsBar.value(0);
        UIeffadd::addEffect(737, 206, "ronglianchenggong_huoyan", this)->mouseEnabled = false;
        click(fillButton, &RongLianView::fill);
        click(smeltButton, [this] { smelt(Smelting::Ordinary); });
        click(advancedButton, [this] { smelt(Smelting::Advanced); });
        addEvent(Events::ronglianadd, [this](int32_t id, int32_t count) {
            if (chosenItems_.empty()) isFilled_ = false;
            putIn(id, count);
        });
        addEvent(Events::ronglianjian, &RongLianView::takeOut);
        redrawOn(Events::r_rongliandata, &RongLianView::bagChanged);
        redrawOn(Events::eqdata_update, &RongLianView::bagChanged);
        addEvent(Events::r_ronglian, &RongLianView::smelted);
        server_.reply(smeltItems, *this, [this](int32_t, const Asked<Smelting>& smelted) {
            for (const SlotCount& item : smelted->items) takeOut(usualSlot(item.id.told) + chosenOffset, item.counts);
        });
    }
    void startOver() override { chosenItems_.clear(); }
    void dataSource(const Value&) override {
        const ActivityVO* activity = session<ActivityControlS>().find(ActivityVO::Smelting);
        periodLabel.text(activity ? timeText(activity->awardTime) + " 到 " + timeText(activity->overTime) : "");
        bagChanged();
        control_.s_Data();
    }

private:
    bool isMax() const { return control_.state && control_.state->lvl >= RongLianDataControl::highestLevel(); }

    // Lists all items in the bag that can be smelted, and chooses none.
    void rebuild() {
        listedItems_.clear();
        chosenItems_.clear();
        for (const auto& item : session<ItemDataManager>().itemarr()) {
            bool canSmelt = item && table("item")[item->cid]["ronglian"].size();
            if (canSmelt) listedItems_.push_back(copyOf(*item, item->id + listOffset, item->counts));
        }
        redraw();
    }
    // Reads the bag again. Items that the player has chosen stay chosen if they are still there.
    void bagChanged() {
        auto chosenBefore = chosenItems_;
        rebuild();
        for (const Item& item : chosenBefore) {
            Item* listed = find(listedItems_, item->id + chosenOffset);
            bool isSameKind = listed && (*listed)->cid == item->cid;
            if (isSameKind) putIn((*listed)->id, static_cast<int32_t>(std::min((*listed)->counts, item->counts)));
        }
    }
    void redraw() {
        std::vector<Hooks::Item> itemsLeft;
        for (const Item& item : listedItems_)
            if (item->counts > 0) itemsLeft.push_back(item);
        bag_.setData(itemsLeft);
        chosen_.setData({chosenItems_.begin(), chosenItems_.end()});
        showIf(!isMax() && chosenItems_.empty(), fillButton);
        showIf(!isMax() && !chosenItems_.empty(), smeltButton, advancedButton, priceCaption, priceLabel, ingotsIcon);
        showIf(isMax(), highestLevelImage);
        showYield();
    }

    // Shows the money and the points that the chosen items would give.
    void showYield() {
        const Value& rates = RongLianDataControl::rules("fire")[Smelting::Ordinary];
        int64_t money = 0, points = 0;
        for (const Item& item : chosenItems_) {
            const Value& yield = table("item")[item->cid]["ronglian"];
            points += yield[0].i() * item->counts * rates.i("point_rate") / 100;
            money += yield[1].i() * item->counts * rates.i("money_rate") / 100;
        }
        yieldLabel.text(amountText(money));
        if (!control_.state) return;
        showLevel(*control_.state, points);
        showPoints(*control_.state, points);
    }
    // Shows the level that the furnace would reach with `newPoints` more points. If it is a new level, it is green.
    void showLevel(const FurnaceRecord& record, int64_t newPoints) {
        constexpr uint32_t green = 0x00FF00, orange = 0xFF9933;
        const Value& levels = RongLianDataControl::rules("level");
        int32_t level = record.lvl;
        int64_t pointsLeft = record.jifen + newPoints;
        while (level < RongLianDataControl::highestLevel() && pointsLeft >= levels[level].i("point")) {
            pointsLeft -= levels[level].i("point");
            ++level;
        }
        levelLabel.fillIn(level + 1);
        levelLabel.color(level > record.lvl ? green : orange);
    }
    // Shows the points for the next level as a text and as two bars: one for the present points, and behind it one that
    // also has the new points.
    void showPoints(const FurnaceRecord& record, int64_t newPoints) {
        moneyLabel.text(amountText(record.money));
        newPointsBar.value(0);
        if (isMax()) {
            pointsBar.value(1);
            return pointsLabel.text("max");
        }
        int32_t needed = std::max(RongLianDataControl::rules("level")[record.lvl].i("point"), 1);
        pointsBar.value(std::min(1., 1. * record.jifen / needed));
        if (newPoints) newPointsBar.value(std::min(1., static_cast<double>(record.jifen + newPoints) / needed));
        Html gain = newPoints > 0 ? colored("#00ff00", "+" + std::to_string(newPoints)) : Html("");
        pointsLabel.text(Html(std::to_string(record.jifen)) + gain + "/" + std::to_string(needed));
    }

    // Moves items from the list into the furnace. `id` is that of the copy in the list. If fewer than `count` are left
    // there, all of them are moved.
    void putIn(int32_t id, int32_t count) {
        constexpr int32_t isHighestLevel = 180207, furnaceIsFull = 180202;
        if (isMax()) return alertLanguage(isHighestLevel);
        Item* listed = find(listedItems_, id);
        if (!listed) return;
        int32_t chosenId = id - chosenOffset;
        int64_t added = std::min<int64_t>(count, (*listed)->counts);
        Item* chosen = find(chosenItems_, chosenId);
        if (chosen) (*chosen)->counts += added;
        else if (chosenItems_.size() >= maxItems) return alertLanguage(furnaceIsFull);
        else chosenItems_.push_back(copyOf(**listed, chosenId, added));
        (*listed)->counts -= added;
        redraw();
    }
    // Moves items from the furnace back into the list. `id` is that of the copy in the furnace.
    void takeOut(int32_t id, int32_t count) {
        Item* chosen = find(chosenItems_, id);
        if (!chosen) return;
        int64_t removed = std::min<int64_t>(count, (*chosen)->counts);
        (*chosen)->counts -= removed;
        Item* listed = find(listedItems_, id + chosenOffset);
        if (listed) (*listed)->counts += removed;
        std::erase_if(chosenItems_, [](const Item& item) { return item->counts <= 0; });
        redraw();
    }
    // Fills the furnace with the first items of the list. Items that are valuable to the player are left out.
    void fill() {
        constexpr int32_t nothingToSmelt = 180206;
        rebuild();
        for (const Item& item : listedItems_) {
            if (chosenItems_.size() == maxItems) break;
            auto itemInBag = session<ItemDataManager>().getVobyseq(item->id - listOffset);
            if (!whyDear(*itemInBag).empty()) continue;
            chosenItems_.push_back(copyOf(*item, item->id - chosenOffset, item->counts));
            item->counts = 0;
        }
        isFilled_ = true;
        if (listedItems_.empty()) alertLanguage(nothingToSmelt);
        else if (chosenItems_.empty()) Alert("剩下的都用得着，要熔炼请自己放入");
        redraw();
    }

    void smelt(Smelting::Type type) {
        constexpr int32_t putItemsInFirst = 180200;
        if (chosenItems_.empty()) return alertLanguage(putItemsInFirst);
        // Until the answer to the last command comes, the furnace still shows items that may be used up.
        if (Exchange::isAwaited(wire::answerTo(smeltItems))) return;
        Smelting smelting{type, {}};
        for (const Item& item : chosenItems_) {
            OwnSlot slot = DragVO(item->cid, item->id - chosenOffset);
            smelting.items.push_back({slot.of(item->counts), static_cast<int32_t>(item->counts)});
        }
        MyAlert({askToSmelt, smelting, isFilled_}, {.id = type ? 0 : Again::Furnace});
    }
    // If the game has chosen the items, the question names all of them, and otherwise only the valuable ones.
    static Asking askToSmelt(const Smelting& smelting, bool isFilled) {
        constexpr int32_t askToPay = 180204;
        const Value& rates = RongLianDataControl::rules("fire")[smelting.type];
        Deal deal{.costs = {{MoneyUtil::Yuanbao, rates.i("sub_num")}}, .namesAll = isFilled};
        for (const SlotCount& item : smelting.items) deal.things.push_back(item.id);
        std::string question = "{0}熔炼后就没有了，确定吗？";
        if (smelting.type) question = language(askToPay, Deal::sum, rates.i("point_rate"), rates.i("money_rate"));
        auto smelt = [](const Smelting& smelting) { session<RongLianDataControl>().ronglian(smelting); };
        return deal.asking(question, {smelt, smelting});
    }
    void smelted(int32_t hasNewLevel, std::optional<int32_t> type) {
        bool isAdvanced = type.value_or(Smelting::Ordinary) != Smelting::Ordinary;
        const char* effect = isAdvanced ? "ronglianchenggong_2" : "ronglianchenggong_1";
        if (hasNewLevel) effect = "ronglianshengji";
        UIeffadd::playOnceEff(effect, *this, 737, 206);
    }

    static constexpr size_t maxItems = 5;

    BaseControl server_;
    RongLianDataControl& control_ = session<RongLianDataControl>();
    ListItemPanel& bag_ =
        addOver<ListItemPanel>(bagBox, "ronglianbag", ListItemPanel::Look{.row = 5, .col = 20, .listY = 6.3});
    BaseBoxpanel& chosen_ = addOver<BaseBoxpanel>(chosenBox, 5, 1, SlotLook{.offx = 14});
    bool isFilled_ = false;          // the game has chosen the items with fill(), and not the player
    std::vector<Item> listedItems_;  // copies of the items in the bag, without those that are chosen
    std::vector<Item> chosenItems_;  // copies of the chosen items
};

const Registered<RongLianView> rongLianView;

}  // namespace
