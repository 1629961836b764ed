// The changes of a character that the server sends as `appearanceChanged`: names, titles, looks, guild, team, mount and
// so on. See OnUpdate. A row that begins with `own` is for the player himself; it mostly tells the windows that show
// the value.
#include "base/HtmlUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/EqConst.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/events.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/Prompts.h"
#include "gamedata/UserData.h"
#include "screens/alerts/alerts.h"
#include "screens/panels/UIopenManager.h"
#include "screens/widgets/events.h"
#include "world/entities/Pet.h"
#include "world/entities/ThingUtil.h"
#include "world/entities/User.h"
#include "world/events.h"
#include "world/notices/events.h"
#include "world/replication/events.h"
#include "world/replication/updates.h"

namespace {

const OnInfo titles(1, [](User& user, int32_t rank, const std::vector<int32_t>& titles) {
    user.usData().chenghao = rank;
    user.usData().tilte = titles;
    user.upDateTitle();
    user.sprite.upDateName();
});
const OnInfo ownTitles(1, [](PlayerData&) {
    SendEvent(Events::r_gongxun);
    SendEvent(Events::r_chenghaocheng);
    SendEvent(Events::guangzhi_shengji_chenggong);
});

// The player wears other equipment, or his transformation (`shape`) or his weapon spirits have changed. The values are
// the ids of the equipment; 0 for none.
const OnInfo looks(2, [](User& user, int32_t weapon, int32_t clothes, int32_t fashion, int32_t wings, int32_t shield,
                         int32_t ring, int32_t shape, int32_t hat, int32_t spirit) {
    UsData& data = user.usData();
    for (auto [part, cid] : {std::pair(EqConst::WEAPON, weapon),
                             {EqConst::CLOTHING, clothes},
                             {EqConst::SHIZ, fashion},
                             {EqConst::WING, wings},
                             {EqConst::HUDUN, shield},
                             {EqConst::DOULI, hat}})
        data.equips[part] = cid;
    data.tejie2 = ring;
    data.zhenbao = shape;
    data.qilinglvl = spirit;
    user.updataequips();
    user.showBeams();
});
const OnInfo ownLooks(2, [](PlayerData& me) {
    SendEvent(Events::player_bodycaheng);
    SendEvent(Events::r_shizhuang);
    SendEvent(Events::up_qiling_level_myself, me.qilinglvl);
});

// Changes the owner's name over all pets or carts of a player.
template <class Owned> void renameOwner(AnKind::Kind kind, const std::string& before, const std::string& name) {
    for (Thing* thing : ThingUtil::getThingsByKind(kind)) {
        auto& owned = static_cast<Owned&>(thing->data());
        if (owned.ownerName != before) continue;
        owned.ownerName = name;
        thing->sprite.upDateName();
    }
}
const OnInfo name(3, [](User& user, const std::string& name) {
    std::string before = std::exchange(user.usData().nickname, name);
    user.sprite.upDateName();
    renameOwner<PetData>(AnKind::PET, before, name);
    renameOwner<DartData>(AnKind::DART, before, name);
});
const OnInfo ownName(3, [](PlayerData&) {
    SendEvent(Events::playernamechange);
    SendEvent(Events::s_rolechangename);
});

const OnInfo privilege(4, [](User& user, int32_t level) { user.usData().tequanLvl = level; });
const OnInfo ownPrivilege(4, [](PlayerData&) {
    SendEvent(Events::zuoshangvip1);
    SendEvent(Events::change_tequanlvl);
    int32_t usualSlots = table("init")[1].i("pack_num");
    int32_t slotsOfPrivilege = session<UserData>().getCurrTeQuan().i("add_pack");
    session<ItemDataManager>().upDatebagLen(usualSlots + slotsOfPrivilege);
    SendEvent(Events::updabaodata_tequanlvl);
});

// Writes the names of all other players anew. Their colours depend on the player's guild and on whom he attacks.
void updateOtherNames() {
    for (Thing* thing : ThingUtil::getThingsByKind(AnKind::USER)) thing->sprite.upDateName();
}

const OnInfo fightState(5, [](User& user, int32_t mode) {
    user.usData().fightState = mode;
    user.sprite.upDateName();
});
const OnInfo ownFightState(5, [](PlayerData&, int32_t mode) {
    updateOtherNames();
    SendEvent(Events::player_fightstate, mode);
});

const OnInfo stall(7, [](User& user, int32_t isOpen, int32_t, const std::string& name) {
    user.usData().stalling = isOpen;
    user.usData().stallName = name;
    user.upDateBaitan();
});

// Tells the player that he has joined a guild, and offers to open its window.
void welcome(const std::string& guild) {
    SendEvent(Events::s_sendonlinetimenum);
    if (UIopenManager::isOpen("hanghui")) return;
    auto greeting = [](const std::string& guild) -> Asking {
        constexpr int32_t joinedGuild = 180808;
        if (guild != myself().familyName) return {};  // he has left the guild since then
        return {Html::of(language(joinedGuild, Html(guild).markup)), [] { Prompts::openPanel("hanghui", 0); }};
    };
    MyAlert({greeting, guild});
}

// The player himself has another guild, or none any more. Then `name` is empty.
const OnInfo ownFamily(9, [](PlayerData& own, int64_t id, const std::string& name) {
    bool joins = own.familyName.empty() && !name.empty(), leaves = !own.familyName.empty() && name.empty();
    own.familyId = id;
    own.familyName = name;
    updateOtherNames();
    if (joins) {
        bool isFounder = session<UserData>().foundsGuild;  // he needs no welcome
        session<UserData>().foundsGuild = false;
        if (!isFounder) welcome(name);
    }
    if (joins || leaves) SendEvent(Events::s_familychange);
});
const OnInfo family(9, [](User& user, int64_t id, const std::string& name) {
    user.usData().familyId = id;
    user.usData().familyName = name;
    user.sprite.upDateName();
});

const OnInfo ridesOn(10, [](User& user, int32_t id) {
    if (user.usData().mountsid != id) user.addZuoqi(id);
});
const OnInfo ownMount(10, [](PlayerData&, int32_t id, int32_t outfit) {
    session<ItemDataManager>().addToOtherBody(EqConst::MOUNT_SHIZ, asEquip(MoreUtil::getVobycid(outfit)));
    SendEvent(Events::r_shizhuang);
    SendEvent(Events::r_addmounts, id);
});

const OnInfo divineWeapon(11, [](User& user, int32_t weapon) {
    user.usData().vmqlvl = weapon;
    user.showBeams();
});

const OnInfo team(12, [](User& user, int32_t kind, int64_t id) {
    user.usData().teamKind = kind;
    user.usData().teamId = id;
});
const OnInfo escort(13, [](User& user, int32_t state) { user.usData().isDart = state; });
const OnInfo times(14, [](User& user, int32_t forSource, int32_t forMap) {
    user.usData().benyuanTime = forSource;
    user.usData().go_mapTime = forMap;
    SendEvent(Events::BENYUNANTIME_UPDATE);
});
const OnInfo stars(21, [](PlayerData&, int32_t dragon, int32_t tiger, int32_t turtle, int32_t bird, int32_t unicorn) {
    for (int32_t star : {dragon, tiger, turtle, bird, unicorn})
        if (star) session<ItemDataManager>().addEquByCid(star);
    SendEvent(Events::updatexingchen);
});
const OnInfo vip(20, [](User& user, int32_t level) { user.usData().vip = level; });
const OnInfo ownVip(20, [](PlayerData& me, int32_t level) {
    constexpr int32_t huntsOfVip = 3;
    me.vipLeftTime = 0;  // he has the VIP level for good, not only on trial
    // Claims the treasure hunts that come with the VIP level.
    if (level > 0) SendEvent(Events::S_receiveBenyuan, huntsOfVip);
    SendEvent(Events::playervipchange);
    SendEvent(Events::zuoshangvip1);
    if (level > 0) UIopenManager::Open({.type = "vipshengji", .action = MenuParams::OPEN, ._isCloseOther = false});
});
const OnInfo season(22, [](User& user, int32_t level) {
    user.usData().bluelvl = level;
    user.sprite.upDateName();
});
const OnInfo trail(23, [](User& user, int32_t effect) { user.usData().tejie1 = effect; });
const OnInfo anyTrail(23, [](int64_t) { SendEvent(Events::r_shizhuang); });

// A hero wears another fashion or other wings, or his wings have another level.
const OnInfo hero(24, [](int64_t id, int32_t fashion, int32_t wings, int32_t wingsLevel) {
    auto* pet = dynamic_cast<Pet*>(ThingUtil::getThingById(id));
    if (!pet) return;
    PetData& data = pet->petData();
    data.equips[EqConst::SHIZ] = fashion;
    data.equips[EqConst::WING] = data.hrwinid = wings;
    data.hrwinlvl = wingsLevel;
    pet->LoadBody();
    pet->sprite.upDateName();
});

}  // namespace
