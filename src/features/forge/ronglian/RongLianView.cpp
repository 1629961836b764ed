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

// Tips know by the number of a slot where it stands.
constexpr int32_t chosenSlots = SequenceUtil::furnace - SequenceUtil::sBag,
                  gridSlots = SequenceUtil::furnaceBag - SequenceUtil::sBag;
constexpr size_t maxLen = 5;
constexpr uint32_t better = 0x00FF00, same = 0xFF9933;

using Item = std::shared_ptr<DragVO>;

Item copyOf(const DragVO& item, int32_t id, int64_t count) {
    Item copy = MoreUtil::getVobycid(item.cid);
    copy->id = id;
    copy->counts = count;
    return copy;
}
// "03月05日20时30分"
std::string momentOf(int64_t second) {
    Calendar date(second * 1000);
    auto two = DateUtil::formatShow;
    return two(date.month) + "月" + two(date.day) + "日" + two(date.hours) + "时" + two(date.minutes) + "分";
}
Item* find(std::vector<Item>& items, int32_t id) {
    return findIn(items, id, [](const Item& item) { return item->id; });
}
std::string shortOf(int64_t amount) { return MoneyUtil::getMoneyShowStr(static_cast<double>(amount)); }

// What lies in the furnace, and what it would become.
class RongLianView : public ronglianlu_ronglianUI {
public:
    RongLianView() {
        chosen_.targetObj(gezi1.x(), gezi1.width());
        jinengtiao.bg.visible(false);  // one groove is enough for both bars
        for (Basebox* slot : chosen_.getitemArr()) slot->itemFrom = "ronglianbag";
        lab_4.text(RongLianDataControl::rules("fire")[1].s("sub_num"));
        for (Label* label : {&lab_3, &lab_dengji, &lab_shen5}) label->text("");  // until the record comes
        jinengtiao.value(0);
        jinengtiao1.value(0);
        UIeffadd::addEffect(737, 206, "ronglianchenggong_huoyan", this)->mouseEnabled = false;
        click(but_yijian, &RongLianView::fill);
        click(but_ronglian, [this] { smelt(0); });
        click(but_ronglian1, [this] { smelt(1); });
        addEvent(Events::ronglianadd, [this](int32_t id, int32_t count) {
            if (selectList_.empty()) isFilled_ = false;
            putIn(id, count);
        });
        addEvent(Events::ronglianjian, &RongLianView::takeOut);
        redrawOn(Events::r_rongliandata, &RongLianView::bagChanged);
        redrawOn(Events::eqdata_update, &RongLianView::bagChanged);
        addEvent(Events::r_ronglian, &RongLianView::smelted);
        server_.reply(smeltItems, *this, [this](int32_t, const Asked<Smelting>& gone) {
            for (const SlotCount& one : gone->items) takeOut(usualSlot(one.id.told) + chosenSlots, one.counts);
        });
    }
    void startOver() override { selectList_.clear(); }
    void dataSource(const Value&) override {
        const ActivityVO* activity = session<ActivityControlS>().find(ActivityVO::Smelting);
        time.text(activity ? momentOf(activity->awardTime) + " 到 " + momentOf(activity->overTime) : "");
        bagChanged();
        control_.s_Data();
    }

private:
    bool isMax() const { return control_.dataObj && control_.dataObj->lvl >= RongLianDataControl::maxlvl(); }

    void rebuild() {
        listArr_.clear();
        selectList_.clear();
        for (const auto& item : session<ItemDataManager>().itemarr())
            if (item && table("item")[item->cid]["ronglian"].size())
                listArr_.push_back(copyOf(*item, item->id + gridSlots, item->counts));
        redraw();
    }
    // What was chosen stays so, as far as it is still there.
    void bagChanged() {
        auto chosen = selectList_;
        rebuild();
        for (const Item& item : chosen)
            if (Item* from = find(listArr_, item->id + chosenSlots); from && (*from)->cid == item->cid)
                putIn((*from)->id, static_cast<int32_t>(std::min((*from)->counts, item->counts)));
    }
    void redraw() {
        std::vector<Hooks::Item> left;
        for (const Item& item : listArr_)
            if (item->counts > 0) left.push_back(item);
        bag_.setData(left);
        chosen_.setData({selectList_.begin(), selectList_.end()});
        showIf(!isMax() && selectList_.empty(), but_yijian);
        showIf(!isMax() && !selectList_.empty(), but_ronglian, but_ronglian1, lab_2, lab_4, bangyuan1);
        showIf(isMax(), image_1);
        showYield();
    }

    void showYield() {
        const Value& rates = RongLianDataControl::rules("fire")[0];
        int64_t money = 0, points = 0;
        for (const Item& item : selectList_) {
            const Value& yield = table("item")[item->cid]["ronglian"];
            points += yield[0].i() * item->counts * rates.i("point_rate") / 100;
            money += yield[1].i() * item->counts * rates.i("money_rate") / 100;
        }
        lab_1.text(shortOf(money));
        if (control_.dataObj) showLevel(*control_.dataObj, points);
    }
    void showLevel(const FurnaceRecord& record, int64_t points) {
        const Value& levels = RongLianDataControl::rules("level");
        lab_3.text(shortOf(record.money));
        int32_t reached = record.lvl;
        for (int64_t left = record.jifen + points;
             reached < RongLianDataControl::maxlvl() && left >= levels[reached].i("point"); ++reached)
            left -= levels[reached].i("point");
        lab_dengji.fillIn(reached + 1);
        lab_dengji.color(reached > record.lvl ? better : same);
        jinengtiao1.value(0);
        if (isMax()) {
            jinengtiao.value(1);
            return lab_shen5.text("max");
        }
        int32_t needed = std::max(levels[record.lvl].i("point"), 1);
        jinengtiao.value(std::min(1., 1. * record.jifen / needed));
        if (points) jinengtiao1.value(std::min(1., static_cast<double>(record.jifen + points) / needed));
        Html gain = points > 0 ? colored("#00ff00", "+" + std::to_string(points)) : Html("");
        lab_shen5.text(Html(std::to_string(record.jifen)) + gain + "/" + std::to_string(needed));
    }

    void putIn(int32_t id, int32_t count) {
        constexpr int32_t topLevelText = 180207, furnaceFullText = 180202;
        if (isMax()) return alertLanguage(topLevelText);
        Item* from = find(listArr_, id);
        if (!from) return;
        int64_t added = std::min<int64_t>(count, (*from)->counts);  // since the tip came up there may be less
        if (Item* known = find(selectList_, id - chosenSlots)) (*known)->counts += added;
        else if (selectList_.size() >= maxLen) return alertLanguage(furnaceFullText);
        else selectList_.push_back(copyOf(**from, id - chosenSlots, added));
        (*from)->counts -= added;
        redraw();
    }
    void takeOut(int32_t id, int32_t count) {
        Item* from = find(selectList_, id);
        if (!from) return;
        int64_t taken = std::min<int64_t>(count, (*from)->counts);
        (*from)->counts -= taken;
        if (Item* back = find(listArr_, id + chosenSlots)) (*back)->counts += taken;
        std::erase_if(selectList_, [](const Item& item) { return item->counts <= 0; });
        redraw();
    }
    // The first stacks, as they are by now, but for what is dear to him.
    void fill() {
        constexpr int32_t nothing = 180206;
        rebuild();
        for (const Item& item : listArr_) {
            if (selectList_.size() == maxLen) break;
            if (!whyDear(*session<ItemDataManager>().getVobyseq(item->id - gridSlots)).empty()) continue;
            selectList_.push_back(copyOf(*item, item->id - chosenSlots, item->counts));
            item->counts = 0;
        }
        isFilled_ = true;
        if (listArr_.empty()) alertLanguage(nothing);
        else if (selectList_.empty()) Alert("剩下的都用得着，要熔炼请自己放入");
        redraw();
    }

    void smelt(int32_t type) {
        constexpr int32_t nothing = 180200;
        if (selectList_.empty()) return alertLanguage(nothing);
        if (Exchange::isAwaited(wire::answerTo(smeltItems))) return;  // some of it lies in the other fire
        Smelting wanted{type, {}};
        for (const Item& item : selectList_) {
            OwnSlot slot = DragVO(item->cid, item->id - chosenSlots);
            wanted.items.push_back({slot.of(item->counts), static_cast<int32_t>(item->counts)});
        }
        MyAlert({smelting, wanted, isFilled_}, {.id = type ? 0 : Again::Furnace});
    }
    static Asking smelting(const Smelting& wanted, bool isFilled) {
        constexpr int32_t askToSmelt = 180204;
        const Value& fire = RongLianDataControl::rules("fire")[wanted.type];
        Deal deal{.costs = {{MoneyUtil::Yuanbao, fire.i("sub_num")}}, .namesAll = isFilled};
        for (const SlotCount& one : wanted.items) deal.things.push_back(one.id);
        return deal.asking(wanted.type ? language(askToSmelt, Deal::sum, fire.i("point_rate"), fire.i("money_rate"))
                                       : "{0}熔炼后就没有了，确定吗？",
                           {[](const Smelting& wanted) { session<RongLianDataControl>().ronglian(wanted); }, wanted});
    }
    void smelted(int32_t hasRisen, std::optional<int32_t> type) {
        const char* effect = hasRisen           ? "ronglianshengji"
                             : type.value_or(0) ? "ronglianchenggong_2"
                                                : "ronglianchenggong_1";
        UIeffadd::playOnceEff(effect, *this, 737, 206);
    }

    BaseControl server_;
    RongLianDataControl& control_ = session<RongLianDataControl>();
    ListItemPanel& bag_ =
        addOver<ListItemPanel>(gezi2, "ronglianbag", ListItemPanel::Look{.row = 5, .col = 20, .listY = 6.3});
    BaseBoxpanel& chosen_ = addOver<BaseBoxpanel>(gezi1, 5, 1, SlotLook{.offx = 14});
    bool isFilled_ = false;                   // by the button, and not by his choice
    std::vector<Item> listArr_, selectList_;  // what is left of the stacks in the bag, and what is chosen of them
};

const Registered<RongLianView> rongLianView;

}  // namespace
