#include "base/maps.h"
#include "features/opsactivities/exchange/BackChange.h"
#include "features/opsactivities/exchange/messages.h"
#include "features/opsactivities/window/ActivityPage.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/ItemUtil.h"
#include "gamedata/UserData.h"
#include "screens/Deal.h"
#include "screens/hooks.h"
#include "screens/texts.h"
#include "screens/widgets/Color.h"
#include "screens/widgets/ListItemPanel.h"
#include "script/Offer.h"
#include "zhuangbei_duihuanUI.h"

namespace {

const Refusal exchanged(Never, {listPartExchanges});

// The second class that the player has learned, or 0.
int32_t secondClass() {
    const auto& classes = session<UserData>().funArr;
    return classes.size() > 1 ? classes[1] : 0;
}
std::string nameOf(int32_t cid) { return table("item")[cid].s("name"); }

// Keeps how often the player has exchanged equipment, and sends exchanges to the server.
struct ExchangeControl : BaseControl {
    std::map<int32_t, int32_t> duhuanArr;  // the number of exchanges for each part of the body

    ExchangeControl() {
        reply(listPartExchanges, [this](const std::vector<PartExchanges>& counts) {
            duhuanArr.clear();
            for (const PartExchanges& part : counts) duhuanArr[part.part] = part.count;
            session<ActivityControlS>().reportChange();
        });
        reply(exchangeParts, [this] { start(); });
        addEvent(Events::houtaihuodong_duanxian, [this] { start(); });
    }
    void start() override { con.Send(listPartExchanges); }
    void duiHuan(int32_t cid) { con.Send(exchangeParts, cid); }

    static BackChange::Target getCanUse(const DragVO& piece) {
        return BackChange::getCanUse(piece.cid, secondClass(), myself().gender);
    }
    // How often the player can still get a piece for this part of the body.
    int32_t timesLeft(const BackChange::Target& target) const {
        return target.limit - valueIn(duhuanArr, table("item")[target.cid].i("part"));
    }
    static bool isExchangeable(const DragVO& piece) {
        return BackChange::isExchangeable(piece.cid, secondClass(), myself().gender);
    }
    // The pieces in the bag that can be exchanged.
    static std::vector<Hooks::Item> pieces() {
        std::vector<Hooks::Item> found;
        for (const auto& item : session<ItemDataManager>().itemarr())
            if (item && isExchangeable(*item)) found.push_back(item);
        return found;
    }
    // Whether the activity has a red dot, because the player can exchange a piece.
    bool duihuanTishi() const {
        return any(pieces(), [this](const Hooks::Item& piece) { return timesLeft(getCanUse(*piece)) > 0; });
    }
};
ExchangeControl& exchangeControl() { return session<ExchangeControl>(); }

// Whether a piece should be kept when the player recycles his equipment, because he can exchange it for a piece that he
// needs. If he has several pieces for the same part, this is true only for the best one that no collection needs.
bool canDuiHuan(const DragVO& item) {
    auto* piece = dynamic_cast<const EquipVO*>(&item);
    if (!piece || !ExchangeControl::isExchangeable(item) || !Hooks::runsActivity(ActivityVO::Equipment)) return false;
    auto target = ExchangeControl::getCanUse(item);
    if (!target.cid || exchangeControl().timesLeft(target) <= 0) return false;
    if (!ItemUtil::isNeeded(EquipVO(target.cid, INT32_MAX))) return false;
    // A piece with a higher level is better. Of two pieces with the same level the one with the smaller id is kept.
    auto isBetter = [&](const PropsVO& other) {
        return other.part == piece->part && ExchangeControl::isExchangeable(other) &&
               std::pair(other.uselvl, -other.id) > std::pair(piece->uselvl, -piece->id) &&
               !Hooks::isGanShouCang(other);
    };
    return !ItemUtil::countOthers(*piece, isBetter);
}
const Answer exchangeable(Hooks::canDuiHuan, canDuiHuan);

// For scripts.
struct Exchange {
    int32_t id, num;
};
const OfferAs exchangesForScripts[] = {
    {"ActivityControlS.duhuanArr", &ExchangeControl::duhuanArr},
    {"ActivityControlS.duihuanTishi", Told{&ExchangeControl::duihuanTishi}},
    {"ActivityControlS.s_duihuanData", &ExchangeControl::start},
    {"ActivityControlS.duiHuan", &ExchangeControl::duiHuan},
    {"ActivityControlS.getPartNum", [](int32_t part) { return valueIn(exchangeControl().duhuanArr, part); }},
    {"ActivityControlS.getCanUse",
     [](Hooks::Item piece) -> std::optional<Exchange> {
         auto target = piece ? ExchangeControl::getCanUse(*piece) : BackChange::Target();
         if (!target.cid) return {};
         return Exchange{target.cid, target.limit};
     }},
    {"ActivityControlS.canDuiHuan",
     [](Hooks::Item piece) { return piece && exchangeControl().timesLeft(ExchangeControl::getCanUse(*piece)) > 0; }},
    {"ActivityControl.getPartLvlMin", [](int32_t part) { return table("back_change")[part][0]["level"][0].i(9999); }},
    {"ActivityControl.getPartLvlmax",
     [](int32_t part) {
         const Value& rows = table("back_change")[part];
         return rows[static_cast<int64_t>(rows.size()) - 1]["level"][1].i();
     }},
};

// The page on which the player exchanges equipment of his second class for better equipment.
class ActivityTypeJueXingView : public ActivityPage<zhuangbei_duihuanUI> {
public:
    ActivityTypeJueXingView() {
        grid_.showTips = false;
        grid_.setClickhander(then([this](ListItem* cell) {
            select(cell->data);
            if (cell->data && !targetSlot.data()) Alert("激活第二职业后兑换");
        }));
        click(exchangeButton, &ActivityTypeJueXingView::ask);
    }
    void removedFromStage() override { select(nullptr); }

private:
    void redraw() override {
        activityHead.show(activity);
        std::vector<Hooks::Item> pieces = ExchangeControl::pieces();
        showIf(pieces.empty(), noEquipmentLabel);
        grid_.setData(pieces);
        bool isStillThere = placeOf(keyOf(givenSlot.data()), pieces) >= 0;
        select(isStillThere ? givenSlot.data() : nullptr);
    }
    // Shows the selected piece and what the player gets for it. Null clears both slots.
    void select(Hooks::Item piece) {
        auto target = piece ? ExchangeControl::getCanUse(*piece) : BackChange::Target();
        int32_t timesLeft = target.cid ? exchangeControl().timesLeft(target) : 0;
        givenSlot.data(piece);
        showIf(target.cid, targetLabel, timesLabel);
        exchangeButton.disabled(timesLeft <= 0);
        if (!target.cid) return targetSlot.clear();
        targetSlot.show(target.cid);
        targetLabel.text(nameOf(target.cid));
        timesLabel.fillIn(std::max(timesLeft, 0));
        timesLabel.color(timesLeft > 0 ? Color::GREEN : Color::RED);
    }
    void ask() {
        if (!givenSlot.data() || !targetSlot.data()) return;
        MyAlert({exchanging, givenSlot.data()->cid});
    }
    // The question before the player gives the piece away.
    static Asking exchanging(int32_t given) {
        auto target = BackChange::getCanUse(given, secondClass(), myself().gender);
        if (!heldOf(given)) {
            AlertCode(Texts::itemIsMissing);
            return Asking();
        }
        return Deal{{{given, 1}}, {{target.cid, 1}}}.asking(
            language(Texts::askToExchange, Deal::sum, Deal::name, nameOf(target.cid)),
            {[](int32_t given) { exchangeControl().duiHuan(given); }, given});
    }

    ListItemPanel& grid_ = addOver<ListItemPanel>(
        gridSlotImage, "zhuangbeiduihuan", ListItemPanel::Look{.row = 5, .col = 5, .offx = 2, .offy = 2, .listY = 5.5});
};

const ActivityTab<ActivityTypeJueXingView> activityTypeJueXingView(ActivityVO::Equipment, [](const ActivityVO&) {
    return exchangeControl().duihuanTishi();
});

}  // namespace
