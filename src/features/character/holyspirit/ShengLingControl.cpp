/*
 * Turns the server's answers about spirit levels and infused stones into local state and announces
 * each change by events. Levels come as a whole list or one at a time and are kept in levels_,
 * from which the bonus, the frame and the check for a possible rise are computed. An inlaid or
 * removed stone goes to ItemDataManager as an item update, while its entries are stored in
 * ZhuLingData under the number of its slot. The tip texts join the two by looking up the entries
 * with the stone's id.
 */
#include "features/character/holyspirit/ShengLingControl.h"

#include "base/lists.h"
#include "features/character/holyspirit/events.h"
#include "features/character/holyspirit/messages.h"
#include "features/character/infusion/events.h"
#include "features/character/infusion/messages.h"
#include "gamedata/Definitions.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/events.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/SequenceUtil.h"
#include "net/ScriptRows.h"
#include "screens/alerts/alerts.h"
#include "screens/panels/rules.h"
#include "screens/panels/SystemOpen.h"
#include "script/Offer.h"
#include "script/Screen.h"
#include "velm/UIBase3D.h"

static const Screen<UIBase3D> infusedStone("ZhuLingAlertView");
static const Refusal stones(ByCode, {Events::s_zhulingxq, takeOutInfusion, transferInfusion, composeInfusion});
static const Refusal levels(Silent, {listHolySpirits});

static const ScriptEvent<> shownInEquipment("updateShengLingLvInfo_ShengLingEquipView");
static const ScriptEvent<> shownInUpgrade("updateShengLingLvInfo_ShengLingUpgradeView");
static void sendLevelEvents() {
    SendEvent(shownInEquipment);
    SendEvent(shownInUpgrade);
    SendEvent(Events::updateShengLingLvInfo_ZhuKongView);
}

ShengLingControl::ShengLingControl() {
    reply(listHolySpirits, [this](const std::vector<int32_t>& levels) {
        // Clears all levels first, so a place that a short list leaves out falls back to 0.
        levels_ = {};
        // The list starts at index 0 but places start at 1, so levels[0] goes to levels_[1] and
        // levels_[0] stays unused. Values after the eleventh are ignored.
        for (size_t i = 0; i < std::min<size_t>(levels.size(), places); ++i) levels_[i + 1] = levels[i];
        sendLevelEvents();
    });
    refused(listHolySpirits, [] { sendLevelEvents(); });  // scripts wait for these events, even if there are no levels
    reply(raiseHolySpirit, [this](int32_t place, int32_t level) {
        // The place is used as an array index, so a number outside 1 to 11 is dropped without an
        // event.
        if (place < 1 || place > places) return;
        levels_[place] = level;
        SendEvent(Events::ShengLingUpgradeInfo_ShengLingEquipView, place, level);
        SendEvent(Events::updateShengLingLvInfo_ZhuKongView);
    });
    // The other answers are about infused stones: one has been inlaid, removed, transferred or merged.
    reply(Events::s_zhulingxq, [this](int32_t cid, Asked<int32_t> place, const Asked<OwnSlot>&) {
        // The answer has only the kind of the stone, so a new object is made from it. The place is
        // turned into a slot number here, whereas takeOutInfusion below already works with slot
        // numbers.
        setZhuLingEqVo(SequenceUtil::sZhenbao + place, std::dynamic_pointer_cast<PropsVO>(MoreUtil::getVobycid(cid)));
    });
    reply(takeOutInfusion, [this](Asked<int32_t> seq) { setZhuLingEqVo(seq, nullptr); });
    // The event is sent after a failure too, so that an open page checks its chosen stones again.
    reply(transferInfusion, [](int32_t succeeded) {
        Alert(succeeded ? "转移成功" : "转移失败");
        SendEvent(Events::r_zhulinghc);
    });
    reply(composeInfusion, [] { SendEvent(Events::r_zhulinghc); });
    reply(newInfusion, *this, &ShengLingControl::r_zhulingdata);
}

const Value& ShengLingControl::rowOf(int32_t level) { return table("shengling")["level"][level]; }

// Level 9 gives no frame, 10 to 19 give number 1, 25 gives 2, and from 100 on the number stays at
// 10.
std::string ShengLingControl::tierOf(int32_t level) {
    constexpr int32_t levelsPerFrame = 10, frameCount = 10;
    if (level < levelsPerFrame) return "";
    return "png.shengling.gezi" + std::to_string(std::min(level / levelsPerFrame, frameCount));
}

// The price stands in the row of the next level, in a list that starts at 0 for place 1. A null
// row means that there is no higher level.
bool ShengLingControl::canRise(int32_t place) const {
    const Value& next = rowOf(levelOf(place) + 1);
    return !next.isNull() && heldOf(next.i("sub_item")) >= next["sub_num"][place - 1].i();
}

bool ShengLingControl::checkShengLingCanUpgrade() const {
    for (int32_t place = 1; place <= places; ++place)
        if (place != without && canRise(place)) return true;
    return false;
}

// Each place reads its own column of add_rate in the row of its present level, so places with
// equal levels can add different amounts.
int32_t ShengLingControl::share() const {
    int32_t sum = 0;
    for (int32_t place = 1; place <= places; ++place)
        if (place != without) sum += rowOf(levelOf(place))["add_rate"][place - 1].i();
    return sum;
}

// Puts a stone into the slot `seq`. Null removes the stone that lies there.
void ShengLingControl::setZhuLingEqVo(int32_t seq, const std::shared_ptr<PropsVO>& stone) {
    // The id has to be the slot number, because the entries of a stone are looked up by it.
    if (stone) stone->id = seq;
    session<ItemDataManager>().update({stone ? ItemUpdateVO::ADD : ItemUpdateVO::DEL, {}, seq, 1, stone});
}

void ShengLingControl::r_zhulingdata(const Infused& infused) {
    // Replaces the entries of the slots in this message and leaves those of other slots as they
    // are. This comes before the window is shown, since that looks up the entries by `seq`.
    for (const Infused::Slot& slot : infused.slots) infused_.zhuilingData[slot.seq] = slot.entries;
    if (infused.cid && infused.isShown) {
        // The last slot in the message is taken as that of the new stone, or 0 if there are no
        // slots.
        int32_t newSlot = infused.slots.empty() ? 0 : infused.slots.back().seq;
        made_ = Value::object({{"cid", infused.cid}, {"seq", newSlot}});
        doFrameOnce(1, [this] { infusedStone.shared().dataSource(made_); });
    }
    SendEvent(Events::eqZhuLingChange);
}

// A text with the entries of all inlaid stones. Equal attributes of several stones are added up. Effects, whose numbers
// begin with 100, are listed one by one.
Html ShengLingControl::getZhuLingPro() const {
    constexpr int32_t firstEffect = 100, title = 180315;
    if (!SystemOpen::PageOpen("shengling", 1, Silently)) return "";
    std::vector<Washed> sum;
    for (const auto& stone : session<ItemDataManager>().getContainer(SequenceUtil::sZhenbao)) {
        if (!stone) continue;
        for (const Washed& entry : infused_.of(stone->id)) {
            // Values 30 and 20 of part 5 become one entry with 50, but two entries of part 101
            // stay separate.
            Washed* sameAttribute = entry.part < firstEffect ? findIn(sum, entry.part, &Washed::part) : nullptr;
            if (sameAttribute) sameAttribute->value += entry.value;
            else sum.push_back(entry);
        }
    }
    // Sorting by number also puts the attributes before the effects.
    sortBy(sum, [](const Washed& entry) { return entry.part; });
    return "\n" + language(title) + "\n" + (sum.empty() ? Html("无") : ZhuLingData::getZhulingTextByArr(sum));
}

Html ShengLingControl::getShengLingAddRateDec() const {
    return colored("#34bffe", "部位圣灵") +
           "\n当前圣灵部位总加成:" + colored("#00ff00", std::to_string(share()) + "%") + getZhuLingPro();
}

namespace {

const RedDot spiritsWait("shengling", 0, [] { return session<ShengLingControl>().checkShengLingCanUpgrade(); });
const Controller<ShengLingControl> shengLingControl;

}  // namespace

// For scripts.
static const ScriptNews<int32_t, int32_t> rises("ShengLingUpgradeInfo_ShengLingUpgradeView", {raiseHolySpirit});
static const Offer<&ShengLingControl::checkShengLingCanUpgrade, &ShengLingControl::req_ShengLingInfo,
                   &ShengLingControl::req_ShengLingUpgrade, &ShengLingControl::s_xiexia, &ShengLingControl::hecheng>
    spirits;
// The values fill EntryTransfer by position, so their order has to match its fields.
static const OfferAs transfers("ShengLingControl.s_zhuanyi",
                               [](OwnSlot seq, int32_t entry, OwnSlot target, int32_t targetEntry, int32_t charms) {
                                   session<ShengLingControl>().transfer({seq, entry, target, targetEntry, charms});
                               });

// For scripts that show tips: the texts about infused stones, and the numbers of all places.
static const OfferAs infusion[] = {
    {"ShengLingControl.getZhuLingPro", &ShengLingControl::getZhuLingPro},
    {"ShengLingControl.getShengLingAddRateDec", &ShengLingControl::getShengLingAddRateDec},
    {"ShengLingControl.equipPos", Told{[] {
         // Gives 1 to 11, including place 10, which share() and the upgrade check leave out.
         std::vector<int32_t> places;
         for (int32_t place = 1; place <= ShengLingControl::places; ++place) places.push_back(place);
         return places;
     }}},
};
