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

// The question before the player opens a chest that costs something. It shows the price and the player's money.
class KaiqiQueRenKuang : public kaiqiquerenUI {
public:
    KaiqiQueRenKuang() {
        closeOther = false;
        closesWithScene(*this);
        auto heldMoney = [this] { return MoneyUtil::haveMoenyNum(question_.cost.price().currency); };
        follow(*this, heldMoney).tell([this](int64_t held) {
            heldLabel.text(MoneyUtil::getMoneyShowStr(static_cast<double>(held)));
        });
        click(openButton, [this] {
            if (!question_.cost.checkMoney()) return;
            close("ok");
            agree(question_.text, rule_);
        });
    }
    void ask(const Rule& rule) {
        rule_ = rule;
        question_ = rule();
        Price price = question_.cost.price();
        for (Clip* icon : moneyIcon) icon->index(MoneyUtil::MoneyIconIndex(price.currency));
        priceLabel.text(MoneyUtil::getMoneyShowStr(price.amount));
        popup();
    }

private:
    Rule rule_;
    Asking question_;
};

}  // namespace

CangbaotuControl::CangbaotuControl() {
    addEvent(Events::S_OpenBox, [this](int32_t isPaid, int32_t npc) {
        ++opened_;  // the next chest already has its new price, even if the answer is late
        con.Send(openTreasureChest, isPaid, npc);
    });
    failed(openTreasureChest, [this] { --opened_; });
    addEvent(Events::S_UseCangbaotu, &CangbaotuControl::use);
    addEvent(Events::changemapmoster, &CangbaotuControl::changeScene);
    reply(readTreasureMap, *this, &CangbaotuControl::keepSpot);
    reply(digForTreasure, [this](int32_t dungeon) {  // the player enters the cave
        opened_ = 0;
        openChests_.clear();
        pending = {};
        SendEvent(Events::show_changbaopanel, false);
        SendEvent(Events::s_jinrufuben, dungeon);
    });
    reply(openTreasureChest, *this, &CangbaotuControl::keepChest);
    reply(openTreasureChest, [this](Asked<int32_t>, Asked<int32_t> npc) {
        openChests_.insert(npc);
        openLids();
    });
}

const Value& CangbaotuControl::nextPrice() const { return table("treasure")["reward"][opened_ + 1]["price"]; }

bool CangbaotuControl::priceBoo(int32_t opened) { return !table("treasure")["reward"][opened + 1]["price"].size(); }

bool CangbaotuControl::isCanUser() {
    constexpr int treasureScene = 25;  // the row with the scene for treasure maps
    return MapUtil::here() == table("fight_sundry")[treasureScene][0].i();
}

std::optional<AutoRouteVO> CangbaotuControl::place() const {
    const Value& position = table("treasure")["info"][pending.mapIndex]["map_position"];
    if (position.isNull()) return {};
    int32_t scene = position[0].i(), x = position[2].i(), y = position[3].i();
    return AutoRouteVO{.sceneId = scene, .cell = Cell{x, y}};
}

bool CangbaotuControl::isThere() const {
    auto goal = place();
    return goal && goal->sceneId == MapUtil::here() && goal->cell == avatar().pathPosition;
}

void CangbaotuControl::use(const OwnSlot& slot) {
    constexpr int32_t otherSceneText = 103121;
    if (!isCanUser()) return alertLanguage(otherSceneText);
    auto map = slot.find();
    if (!map) return;
    UIopenManager::Open({.type = "beibao", .action = MenuParams::CLOSE});
    con.Send(readTreasureMap, slot, Aside{map->cid});
}

void CangbaotuControl::keepSpot(const TreasureSpot& spot, const Asked<OwnSlot>&, Asked<int32_t> map) {
    pending = spot;
    map_ = map;
    grade_ = ItemUses::treasureGrade(map);
    SendEvent(Events::show_changbaopanel, true);
}

// When the player leaves the scene for treasure maps, the place of the used map is forgotten.
void CangbaotuControl::changeScene() {
    if (!isCanUser()) {
        pending = {};
        SendEvent(Events::show_changbaopanel, false);
    }
    openLids();
}

// The used map may lie in another slot of the bag by now. If it is gone, another map of the same kind is used up.
void CangbaotuControl::dig() {
    if (!isThere()) return;
    auto spot = place();
    auto& bag = session<ItemDataManager>();
    auto map = bag.getVobyseq(pending.bagIndex);
    if (!map || map->cid != map_) map = bag.getVoByCid(map_);
    int32_t slot = map ? map->id : pending.bagIndex;
    con.Send(digForTreasure, TreasureDig{slot, spot->cell->x, spot->cell->y, spot->sceneId});
}

bool CangbaotuControl::isHalfOpen() const {
    bool isChestLeft = !table("treasure")["reward"][opened_ + 1].isNull();
    return opened_ && isChestLeft && priceBoo(opened_);
}

// The first chests are free. For the others the player is asked.
void CangbaotuControl::openChest(int32_t npc) {
    auto opening = [](int32_t npc) -> Asking {
        const Value& price = session<CangbaotuControl>().nextPrice();
        if (!price.size()) return {.yes = {Events::S_OpenBox, 0, npc}};
        return paying(price, "确定花费{0}开启宝箱吗？", {Events::S_OpenBox, 1, npc});
    };
    if (priceBoo(opened_)) SendEvent(Events::S_OpenBox, 0, npc);
    else session<KaiqiQueRenKuang>().ask({opening, npc});
}

// Shows what was in a chest. The server also sends the opened chests when the player comes back into the cave.
void CangbaotuControl::keepChest(const TreasureChest& chest) {
    opened_ = chest.opened;
    openChests_.insert(chest.npc);
    openLids();
    SendEvent(Events::CangbaotuNumChange);
    std::vector<ItemCount> won;
    for (const auto& [item, count] : chest.items)
        if (!ItemUtil::isItemJopOrSex(item)) won.push_back({item, count});
    if (!won.empty()) UIopenManager::Open({"CangbaotuAward", 0, MenuParams::OPEN, won, false});
}

// Shows the opened chests as open: their figures have an open lid when they have no life.
void CangbaotuControl::openLids() const {
    for (int32_t npc : openChests_) {
        auto* chest = dynamic_cast<Animal*>(session<ThingSprite>().getThing({AnKind::T_THING, npc}));
        if (chest && chest->anData().hp) {
            chest->anData().hp = 0;
            chest->LoadBody();
        }
    }
}

static const Controller<CangbaotuControl> cangbaotuControl;
// A player who wants to leave the cave is asked if there are free chests left.
static const AtStake freeChests([] { return MapUtil::here() == MAP_CANGBAOTU; },
                                [] {
                                    return session<CangbaotuControl>().isHalfOpen() ? language(Texts::askToLoseReward)
                                                                                    : "";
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
         int32_t map = session<CangbaotuControl>().unshownMap();
         return map ? std::optional(UsedMap{map}) : std::nullopt;
     }}},
    {"GlobalVar.cangBaoAward=",  // a script sets it to null when it has shown the possible items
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
