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

int32_t secondClass() {
    const auto& classes = session<UserData>().funArr;
    return classes.size() > 1 ? classes[1] : 0;
}
std::string nameOf(int32_t cid) { return table("item")[cid].s("name"); }

// What the player may exchange, and how often he has.
struct ExchangeControl : BaseControl {
    std::map<int32_t, int32_t> duhuanArr;  // by part

    ExchangeControl() {
        reply(listPartExchanges, [this](const std::vector<PartExchanges>& counts) {
            duhuanArr.clear();
            for (const PartExchanges& part : counts) duhuanArr[part.part] = part.count;
            session<ActivityControlS>().changed();
        });
        reply(exchangeParts, [this] { start(); });
        addEvent(Events::houtaihuodong_duanxian, [this] { start(); });
    }
    void start() override { con.Send(listPartExchanges); }
    void duiHuan(int32_t cid) { con.Send(exchangeParts, cid); }

    static BackChange::Target getCanUse(const DragVO& piece) {
        return BackChange::getCanUse(piece.cid, secondClass(), myself().gender);
    }
    int32_t left(const BackChange::Target& target) const {
        return target.limit - valueIn(duhuanArr, table("item")[target.cid].i("part"));
    }
    static bool isExchangeable(const DragVO& piece) {
        return BackChange::isExchangeable(piece.cid, secondClass(), myself().gender);
    }
    static std::vector<Hooks::Item> pieces() {
        std::vector<Hooks::Item> all;
        for (const auto& item : session<ItemDataManager>().itemarr())
            if (item && isExchangeable(*item)) all.push_back(item);
        return all;
    }
    bool duihuanTishi() const {
        return any(pieces(), [this](const Hooks::Item& piece) { return left(getCanUse(*piece)) > 0; });
    }
};
ExchangeControl& exchangeControl() { return session<ExchangeControl>(); }

// Who recycles equipment keeps what becomes a piece that he needs: of several for a part the best one that no
// collection wants.
bool canDuiHuan(const DragVO& item) {
    auto* piece = dynamic_cast<const EquipVO*>(&item);
    if (!piece || !ExchangeControl::isExchangeable(item) || !Hooks::runsActivity(ActivityVO::Equipment)) return false;
    auto target = ExchangeControl::getCanUse(item);
    auto isBefore = [&](const PropsVO& other) {
        return other.part == piece->part && ExchangeControl::isExchangeable(other) &&
               std::pair(other.uselvl, -other.id) > std::pair(piece->uselvl, -piece->id) &&
               !Hooks::isGanShouCang(other);
    };
    return target.cid && exchangeControl().left(target) > 0 && ItemUtil::isNeeded(EquipVO(target.cid, INT32_MAX)) &&
           !ItemUtil::countOthers(*piece, isBefore);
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
     [](Hooks::Item piece) { return piece && exchangeControl().left(ExchangeControl::getCanUse(*piece)) > 0; }},
    {"ActivityControl.getPartLvlMin", [](int32_t part) { return table("back_change")[part][0]["level"][0].i(9999); }},
    {"ActivityControl.getPartLvlmax",
     [](int32_t part) {
         const Value& rows = table("back_change")[part];
         return rows[static_cast<int64_t>(rows.size()) - 1]["level"][1].i();
     }},
};

// Equipment of the second class becomes something better.
class ActivityTypeJueXingView : public ActivityPage<zhuangbei_duihuanUI> {
public:
    ActivityTypeJueXingView() {
        grid_.showTips = false;
        grid_.setClickhander(then([this](ListItem* cell) {
            choose(cell->data);
            if (cell->data && !zhuangbei.data()) Alert("激活第二职业后兑换");
        }));
        click(btn_peiyan, &ActivityTypeJueXingView::ask);
    }
    void removedFromStage() override { choose(nullptr); }

private:
    void redraw() override {
        tou.show(activity);
        std::vector<Hooks::Item> pieces = ExchangeControl::pieces();
        showIf(pieces.empty(), lab_kong);
        grid_.setData(pieces);
        choose(placeOf(keyOf(item2.data()), pieces) < 0 ? nullptr : item2.data());
    }
    void choose(Hooks::Item piece) {
        auto target = piece ? ExchangeControl::getCanUse(*piece) : BackChange::Target();
        item2.data(piece);
        showIf(target.cid, lab_wupin, lab_cishu);
        btn_peiyan.disabled(!target.cid || exchangeControl().left(target) <= 0);
        if (!target.cid) return zhuangbei.clear();
        int32_t left = exchangeControl().left(target);
        zhuangbei.show(target.cid);
        lab_wupin.text(nameOf(target.cid));
        lab_cishu.fillIn(std::max(left, 0));
        lab_cishu.color(left > 0 ? Color::GREEN : Color::RED);
    }
    void ask() {
        if (!item2.data() || !zhuangbei.data()) return;
        MyAlert({exchanging, item2.data()->cid});
    }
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
        item1, "zhuangbeiduihuan", ListItemPanel::Look{.row = 5, .col = 5, .offx = 2, .offy = 2, .listY = 5.5});
};

const ActivityTab<ActivityTypeJueXingView> activityTypeJueXingView(ActivityVO::Equipment, [](const ActivityVO&) {
    return exchangeControl().duihuanTishi();
});

}  // namespace
