#include "features/welfare/treasuremaps/CangbaotuControl.h"

#include "features/welfare/treasuremaps/events.h"
#include "gamedata/Definitions.h"
#include "gamedata/events.h"
#include "gamedata/ItemCount.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/ItemUses.h"
#include "gamedata/ItemUtil.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/Scenes.h"
#include "kaiqiquerenUI.h"
#include "net/ScriptRows.h"
#include "screens/Deal.h"
#include "screens/panels/NpcService.h"
#include "screens/panels/room.h"
#include "screens/panels/UIopenManager.h"
#include "screens/texts.h"
#include "screens/Watcher.h"
#include "script/Offer.h"
#include "world/events.h"
#include "world/leaving.h"
#include "world/map/MapUtil.h"
#include "world/player/Player.h"

namespace {

// Asks whether a chest may cost so much, beside what the player has.
class KaiqiQueRenKuang : public kaiqiquerenUI {
public:
    KaiqiQueRenKuang() {
        closeOther = false;
        closesWithScene(*this);
        follow(*this, [this] {
            return MoneyUtil::haveMoenyNum(asked_.cost.price().currency);
        }).tell([this](int64_t held) { zongjia.text(MoneyUtil::getMoneyShowStr(static_cast<double>(held))); });
        click(btn_queren, [this] {
            if (asked_.cost.checkMoney()) {
                close("ok");
                agree(asked_.text, rule_);
            }
        });
    }
    void ask(const Rule& rule) {
        rule_ = rule;
        asked_ = rule();
        for (Clip* icon : clip_) icon->index(MoneyUtil::MoneyIconIndex(asked_.cost.price().currency));
        danjia.text(MoneyUtil::getMoneyShowStr(asked_.cost.price().amount));
        popup();
    }

private:
    Rule rule_;
    Asking asked_;
};

}  // namespace

CangbaotuControl::CangbaotuControl() {
    addEvent(Events::S_OpenBox, [this](int32_t isPaid, int32_t npc) {
        ++opened_;  // the next one has its price before the answer comes
        con.Send(openTreasureChest, isPaid, npc);
    });
    failed(openTreasureChest, [this] { --opened_; });
    addEvent(Events::S_UseCangbaotu, &CangbaotuControl::use);
    addEvent(Events::changemapmoster, &CangbaotuControl::sceneChanged);
    reply(readTreasureMap, *this, &CangbaotuControl::spotCame);
    reply(digForTreasure, [this](int32_t dungeon) {
        opened_ = 0;
        open_.clear();
        pending = {};
        SendEvent(Events::show_changbaopanel, false);
        SendEvent(Events::s_jinrufuben, dungeon);
    });
    reply(openTreasureChest, *this, &CangbaotuControl::chestOpened);
    reply(openTreasureChest, [this](Asked<int32_t>, Asked<int32_t> npc) {
        open_.insert(npc);
        openLids();
    });
}

const Value& CangbaotuControl::nextPrice() const { return table("treasure")["reward"][opened_ + 1]["price"]; }

bool CangbaotuControl::priceBoo(int32_t opened) { return !table("treasure")["reward"][opened + 1]["price"].size(); }

bool CangbaotuControl::isCanUser() { return MapUtil::here() == table("fight_sundry")[25][0].i(); }

std::optional<AutoRouteVO> CangbaotuControl::place() const {
    const Value& place = table("treasure")["info"][pending.mapIndex]["map_position"];
    if (place.isNull()) return {};
    return AutoRouteVO{.sceneId = place[0].i(), .cell = Cell{place[2].i(), place[3].i()}};
}

bool CangbaotuControl::isThere() const {
    auto goal = place();
    return goal && goal->sceneId == MapUtil::here() && goal->cell == avatar().pathPosition;
}

void CangbaotuControl::use(const OwnSlot& slot) {
    constexpr int32_t notHere = 103121;
    if (!isCanUser()) return alertLanguage(notHere);
    auto map = slot.find();
    if (!map) return;
    UIopenManager::Open({.type = "beibao", .action = MenuParams::CLOSE});
    con.Send(readTreasureMap, slot, Aside{map->cid});
}

void CangbaotuControl::spotCame(const TreasureSpot& spot, const Asked<OwnSlot>&, Asked<int32_t> map) {
    pending = spot;
    map_ = map;
    grade_ = ItemUses::treasureGrade(map);
    SendEvent(Events::show_changbaopanel, true);
}

// Who leaves the scene forgets where he wanted to dig.
void CangbaotuControl::sceneChanged() {
    if (!isCanUser()) {
        pending = {};
        SendEvent(Events::show_changbaopanel, false);
    }
    openLids();
}

void CangbaotuControl::dig() {
    if (!isThere()) return;
    auto goal = place();
    auto& store = session<ItemDataManager>();
    auto map = store.getVobyseq(pending.bagIndex);
    if (!map || map->cid != map_) map = store.getVoByCid(map_);
    con.Send(digForTreasure,
             TreasureDig{map ? map->id : pending.bagIndex, goal->cell->x, goal->cell->y, goal->sceneId});
}

bool CangbaotuControl::isHalfOpen() const {
    return opened_ && !table("treasure")["reward"][opened_ + 1].isNull() && priceBoo(opened_);
}

// The first ones cost nothing.
void CangbaotuControl::openChest(int32_t npc) {
    auto opening = [](int32_t npc) -> Asking {
        const Value& price = session<CangbaotuControl>().nextPrice();
        if (!price.size()) return {.yes = {Events::S_OpenBox, 0, npc}};
        return paying(price, "确定花费{0}开启宝箱吗？", {Events::S_OpenBox, 1, npc});
    };
    if (priceBoo(opened_)) SendEvent(Events::S_OpenBox, 0, npc);
    else session<KaiqiQueRenKuang>().ask({opening, npc});
}

// Whoever comes back into the cave is told of those that he has opened before.
void CangbaotuControl::chestOpened(const TreasureChest& chest) {
    opened_ = chest.opened;
    open_.insert(chest.npc);
    openLids();
    SendEvent(Events::CangbaotuNumChange);
    std::vector<ItemCount> won;
    for (const auto& [item, count] : chest.items)
        if (!ItemUtil::isItemJopOrSex(item)) won.push_back({item, count});
    if (!won.empty()) UIopenManager::Open({"CangbaotuAward", 0, MenuParams::OPEN, won, false});
}

void CangbaotuControl::openLids() const {
    for (int32_t npc : open_) {
        auto* body = dynamic_cast<Animal*>(session<ThingSprite>().getThing({AnKind::T_THING, npc}));
        if (body && body->anData().hp) {
            body->anData().hp = 0;
            body->LoadBody();
        }
    }
}

static const Controller<CangbaotuControl> cangbaotuControl;
static const AtStake cave([] { return MapUtil::here() == MAP_CANGBAOTU; },
                          [] {
                              return session<CangbaotuControl>().isHalfOpen() ? language(Texts::askToLoseReward) : "";
                          });
static const NpcService chests(298, [](int32_t npc) { session<CangbaotuControl>().openChest(npc); });

// For scripts.
const ScriptCommand digEvent("S_EnterCangbaotu", digForTreasure);
const Offer<&CangbaotuControl::isCanUser, &CangbaotuControl::isShowBtn, &CangbaotuControl::priceBoo> mapRules;
struct UsedMap {
    int32_t item;
};
static const OfferAs onBlackboard[] = {
    {"GlobalVar.CangBaoData", Told{[] {
         const auto& maps = session<CangbaotuControl>();
         return maps.place() ? std::optional(maps.pending) : std::nullopt;
     }}},
    {"GlobalVar.CangBaoData=",
     [](std::optional<TreasureSpot> spot) { session<CangbaotuControl>().pending = spot.value_or(TreasureSpot()); }},
    {"GlobalVar.cangBaoAward", Told{[] {
         int32_t map = session<CangbaotuControl>().untold();
         return map ? std::optional(UsedMap{map}) : std::nullopt;
     }}},
    {"GlobalVar.cangBaoAward=",  // whoever has shown what its cave may hold forgets it
     [](std::optional<UsedMap> used) {
         if (!used) session<CangbaotuControl>().takeGrade();
     }},
};
const OfferAs chestsAndMaps[] = {
    {"MainSprite.CangBaoMapShow", [](bool on) { SendEvent(Events::show_changbaopanel, on); }},
    {"MainSprite.UpCangbaoMapD", [](bool on) { SendEvent(Events::up_cangbaotubtn_show, on); }},
    {"CangbaotuControl.sendUserItem", &ItemUses::useTreasureMap},
    {"NpcTalkUtil.m_nOpenedNum", Told{[] { return session<CangbaotuControl>().opened(); }}},
    {"KaiqiQueRenKuang.alertText",
     [](double amount, int32_t currency, Order yes) {
         session<KaiqiQueRenKuang>().ask({paying, Price(currency, amount), std::string(Deal::sum), yes});
     }},
};
