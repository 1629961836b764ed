// How scripts see what has no plain fields: items, skills, players and orders.
#include "base/lists.h"
#include "base/order.h"
#include "combat/SkillStore.h"
#include "gamedata/Definitions.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/OwnSlot.h"
#include "gamedata/ThingData.h"
#include "gamedata/UserData.h"
#include "gamedata/ViewedPlayer.h"
#include "screens/panels/MenuParams.h"
#include "screens/panels/NpcService.h"
#include "script/Offer.h"
#include "world/entities/Animal.h"
#include "world/entities/ThingUtil.h"

namespace {

using Item = ItemDataManager::Item;

// Sets one entry for each listed field, under the field's own name, so renaming a field in C++
// also renames it for scripts. It takes only data members, not methods.
template <auto... fields, class T> void add(ScriptMap& record, const T& from) {
    (record.set(std::string(nameOf<fields>()), toScript(from.*fields)), ...);
}

// What stones have worked into them, by the level of that.
std::vector<double> zhulProperty(int32_t cid, int32_t level) {
    // The result has as many entries as the row has properties, and they stay 0 at level 0. Levels
    // count from 1 and the lists in the table from 0, so level 3 reads position 2.
    const Value& row = table("item")[cid];
    std::vector<double> all(row["property"].size());
    for (int i = 0; level > 0 && i < static_cast<int>(all.size()); ++i) all[i] = row["property_zhul"][i][level - 1].i();
    return all;
}

// Describes a thing as it is now; a script that writes into the record doesn't change the thing.
// The casts are separate tests and not alternatives, so a thing that fits several classes gets the
// fields of all of them. Where two classes set the same name, the later one stays.
ScriptValue recordOf(const std::shared_ptr<const DragVO>& thing) {
    if (!thing) return nullptr;
    auto record = std::make_shared<ScriptMap>();
    add<&DragVO::id, &DragVO::cid, &DragVO::counts, &DragVO::bind, &DragVO::icon, &DragVO::url, &DragVO::tipstr,
        &DragVO::property>(*record, *thing);
    if (auto* item = dynamic_cast<const PropsVO*>(thing.get()))
        add<&PropsVO::name, &PropsVO::des, &PropsVO::uselvl, &PropsVO::color, &PropsVO::type, &PropsVO::part,
            &PropsVO::suit, &PropsVO::sex, &PropsVO::job, &PropsVO::price, &PropsVO::batch, &PropsVO::cool,
            &PropsVO::lastTime, &PropsVO::item_copper, &PropsVO::juanxian, &PropsVO::jump_name, &PropsVO::jump_list,
            &PropsVO::huishou, &PropsVO::huishouNum, &PropsVO::exp_qiu, &PropsVO::exp_ci, &PropsVO::exp_vipci,
            &PropsVO::qiu_san, &PropsVO::other>(*record, *item);
    if (auto* forged = dynamic_cast<const ForgedVO*>(thing.get()))
        add<&ForgedVO::reglvl, &ForgedVO::regnum, &ForgedVO::regmaxnum, &ForgedVO::lucky, &ForgedVO::jianding,
            &ForgedVO::jielvl, &ForgedVO::equip_lvl, &ForgedVO::maxzhul, &ForgedVO::naijiu, &ForgedVO::never,
            &ForgedVO::chongzhu>(*record, *forged);
    // The entry is missing below level 1, so a script has to expect a record without it.
    if (auto* gem = dynamic_cast<const GemVO*>(thing.get()); gem && gem->jianding > 0)
        record->set("zhulingProperty", toScript(zhulProperty(gem->cid, gem->jianding)));
    if (auto* equip = dynamic_cast<const EquipVO*>(thing.get()))
        add<&EquipVO::qlvl, &EquipVO::basouIndex, &EquipVO::chuan>(*record, *equip);
    if (auto* skill = dynamic_cast<const SkillVO*>(thing.get()))
        add<&SkillVO::name, &SkillVO::huode, &SkillVO::lvl, &SkillVO::exp, &SkillVO::use_lvl, &SkillVO::cool,
            &SkillVO::type, &SkillVO::needmp, &SkillVO::attacktype, &SkillVO::attackDis, &SkillVO::range, &SkillVO::num,
            &SkillVO::state, &SkillVO::tejies, &SkillVO::xinchen>(*record, *skill);
    return ScriptValue(std::move(record));
}

// One of the player's things: by the number of its slot, or by the record that a script has got of it. If something
// else lies there by now, that one isn't meant.
Item itemOf(const ScriptValue& given) {
    // Of a record only the id is used to find the thing. Its other fields may be out of date.
    auto item =
        session<ItemDataManager>().getByserProvse(fromScript<int32_t>(given.object() ? given.get("id") : given));
    // An empty slot is tested first, so `item->cid` is never read from null. Suppose a record says
    // id 12 and cid 500: if slot 12 holds cid 501 by now, this throws instead of acting on the
    // wrong item. A bare number has no cid to compare and means whatever lies there.
    if (!item || (given.object() && given.get("cid").number() != item->cid))
        throw ScriptError("what is named doesn't lie there");
    return item;
}
// Never returns null: either the slot holds a thing of the wanted class, or one of the two errors
// is thrown.
template <class T> std::shared_ptr<T> thingOf(const ScriptValue& given) {
    auto thing = std::dynamic_pointer_cast<T>(itemOf(given));
    if (!thing) throw ScriptError("something else lies there");
    return thing;
}

// What is only shown may be nobody's: MoreUtil.getVobycid(cid).
std::shared_ptr<const DragVO> shownThing(const ScriptValue& given) {
    // Only a real null means nobody's thing. An undefined value goes on to `thingOf`, which finds
    // something or throws, so a forgotten argument isn't taken for an intended null.
    if (given.isNothing() && !given.isUndefined()) return nullptr;
    // A number, or a record with an id other than 0, means something the player has. A record
    // without an id is only a kind of thing, and a new one is made from its cid.
    if (!given.object() || given.get("id").truthy()) return thingOf<const DragVO>(given);
    auto made = MoreUtil::getVobycid(fromScript<int32_t>(given.get("cid")));
    // A thing made from its cid alone doesn't know the number that the record shows, so it is
    // carried over.
    if (made) made->counts = fromScript<int64_t>(given.get("counts"));
    return made;
}

// A template, so that it matches the pointer type of each shape below; all of them end in the same
// kind of record.
template <class T> ScriptValue shown(const std::shared_ptr<T>& thing) { return recordOf(thing); }
// The shapes differ in what they accept from a script. This one allows null and things that are
// made up; `items` takes only what the player has, and the next two also demand the class. A
// function thus gets a valid pointer of the type it declares, and a wrong thing ends in an error
// before the function is called.
const ScriptShape<std::shared_ptr<const DragVO>> anything(shown, shownThing);
const ScriptShape<Item> items(shown, itemOf);
const ScriptShape<std::shared_ptr<EquipVO>> equipment(shown, thingOf<EquipVO>);
const ScriptShape<std::shared_ptr<GemVO>> gems(shown, thingOf<GemVO>);
// One of the player's, by its id or its record.
const ScriptShape<std::shared_ptr<SkillVO>> skills(shown, [](const ScriptValue& given) {
    // Goes by the id alone, so a record with an outdated level still leads to the skill as it is
    // now.
    auto skill = session<SkillStore>().getSkillVoByAll(fromScript<int32_t>(given.object() ? given.get("id") : given));
    if (!skill) throw ScriptError("none of his classes has this skill");
    return skill;
});

const OfferAs anyThing[] = {
    {"MoreUtil.getVobycid", [](int32_t cid) -> std::shared_ptr<const DragVO> { return MoreUtil::getVobycid(cid); }},
    {"MoreUtil.zhulProperty", zhulProperty},
    // As it was shown in the chat.
    {"TooTipsUtil.getVobyStr",
     [](int32_t cid, std::string state) -> std::shared_ptr<const DragVO> {
         // If nothing is made, the cast gives null too and null is returned. The text is applied
         // only to things that can be forged and is ignored for others.
         auto made = MoreUtil::getVobycid(cid);
         if (auto* forged = dynamic_cast<ForgedVO*>(made.get())) forged->fromString(state);
         return made;
     }},
};

const ScriptShape<OwnSlot> slots([](const OwnSlot& slot) -> ScriptValue { return slot.told; },
                                 [](const ScriptValue& given) {
                                     // A record goes through `itemOf`, which checks that the same
                                     // kind still lies there. A number is used as it is, without
                                     // looking whether the slot holds anything.
                                     return given.object() ? OwnSlot(*itemOf(given))
                                                           : OwnSlot(fromScript<int32_t>(given));
                                 });

// What lies at numbers of which many are empty.
const ScriptShape<std::map<int32_t, int32_t>> countsByNumber([](const std::map<int32_t, int32_t>& all) -> ScriptValue {
    // A record instead of a list: for {2: 5, 900: 1} it has two entries, where a list would need
    // 901. The numbers become texts, since names of fields are texts.
    auto record = std::make_shared<ScriptMap>();
    for (auto [number, value] : all) record->set(std::to_string(number), value);
    return ScriptValue(std::move(record));
});

// The row of what no table has.
const ScriptShape<std::shared_ptr<const Value>> rows(
    [](const std::shared_ptr<const Value>& row) { return row ? fromValue(*row) : nullptr; },
    [](const ScriptValue& given) {
        // Makes a copy of its own, so the row doesn't depend on the script's object any longer.
        return given.isNothing() ? nullptr : std::make_shared<const Value>(toValue(given));
    });

// What lies on the ground.
std::shared_ptr<ScriptMap> thingOnGround(const ThingData& one) {
    // Returns the map and not a finished value, because `livingOne` starts with these fields and
    // adds its own.
    auto record = std::make_shared<ScriptMap>();
    add<&ThingData::id, &ThingData::kind, &ThingData::cid, &ThingData::nickname, &ThingData::gender,
        &ThingData::faction, &ThingData::px, &ThingData::py, &ThingData::dir, &ThingData::index, &ThingData::actiontype,
        &ThingData::pickID, &ThingData::time>(*record, one);
    return record;
}

// A player, a boss, or who goes with a player.
ScriptValue livingOne(const AnData* one) {
    // Null is let through for all the shapes below, which may have nobody to show.
    if (!one) return nullptr;
    // Goes from the general class to the special ones. An entry that a later block sets again,
    // such as hrwinid, has the later value.
    auto record = thingOnGround(*one);
    add<&AnData::lvl, &AnData::trangeLvl, &AnData::hp, &AnData::maxhp, &AnData::mp, &AnData::maxmp, &AnData::NeiGong,
        &AnData::tequanLvl, &AnData::tilte, &AnData::boss, &AnData::killer, &AnData::customDesc, &AnData::monstername,
        &AnData::self, &AnData::spd, &AnData::crime, &AnData::fighting, &AnData::isfly, &AnData::maxNeiGongMP,
        &AnData::hudun, &AnData::maxhudun, &AnData::npcType, &AnData::npcKind, &AnData::personCidArr, &AnData::winId,
        &AnData::shibeiid, &AnData::shibeistate, &AnData::shibeiname>(*record, *one);
    if (auto* player = dynamic_cast<const UsData*>(one))
        add<&UsData::sceneId, &UsData::worldLevel, &UsData::zhandou, &UsData::chenghao, &UsData::familyId,
            &UsData::familyName, &UsData::familyLvl, &UsData::familyState, &UsData::teamId, &UsData::vip,
            &UsData::teamKind, &UsData::eqvoarr, &UsData::baoshiPart, &UsData::mountsid, &UsData::weiMingLvl,
            &UsData::vmqlvl>(*record, *player);
    // The leader comes from a method, which `add` can't read, so it is set by hand.
    if (auto* player = dynamic_cast<const UsData*>(one)) record->set("leader", player->leader());
    if (auto* own = dynamic_cast<const PlayerData*>(one))
        add<&PlayerData::exp, &PlayerData::maxexp, &PlayerData::yb, &PlayerData::bdyuanbao, &PlayerData::money,
            &PlayerData::gift, &PlayerData::lunlvl, &PlayerData::fightState, &PlayerData::vipLeftTime,
            &PlayerData::teamname, &PlayerData::hlvl, &PlayerData::nhlvl, &PlayerData::heroId, &PlayerData::hrwinid,
            &PlayerData::hrwinlvl, &PlayerData::hrwinexp, &PlayerData::hrzhNum, &PlayerData::hrgjmoshi,
            &PlayerData::jmexp>(*record, *own);
    if (auto* pet = dynamic_cast<const PetData*>(one))
        add<&PetData::PetType, &PetData::ownerId, &PetData::gjstate, &PetData::jmlvl, &PetData::hrwinid,
            &PetData::hrwinlvl>(*record, *pet);
    return ScriptValue(std::move(record));
}
// On the way back only the id counts, and it is searched among those present on the map. The
// result is null if he has left. The pointer isn't owned, so it mustn't be kept beyond the call.
const ScriptShape<const AnData*> chosenOnes([](const AnData* const& one) { return livingOne(one); },
                                            [](const ScriptValue& given) -> const AnData* {
                                                if (given.isNothing()) return nullptr;
                                                auto id = fromScript<int64_t>(given.get("id"));
                                                const Animal* animal = ThingUtil::getAnimalById(id);
                                                return animal ? &animal->anData() : nullptr;
                                            });
// Whoever is living gets the full record and anything else the short one. A null pointer also
// takes the first way, where it becomes null.
const ScriptShape<const ThingData*> anyOnes([](const ThingData* const& one) -> ScriptValue {
    auto* living = dynamic_cast<const AnData*>(one);
    return living || !one ? livingOne(living) : thingOnGround(*one);
});
const ScriptShape<std::shared_ptr<PetData>> heroes([](const std::shared_ptr<PetData>& hero) {
    return livingOne(hero.get());
});
const ScriptShape<std::shared_ptr<UsData>> players([](const std::shared_ptr<UsData>& player) {
    return livingOne(player.get());
});

// Whom a page shows. He may be gone by the next picture, and the one whom the player has looked at isn't here at all.
const ScriptShape<std::shared_ptr<const UsData>> shownPlayers(
    [](const std::shared_ptr<const UsData>& player) { return livingOne(player.get()); },
    [](const ScriptValue& given) -> std::shared_ptr<const UsData> {
        if (given.isNothing()) return nullptr;
        const auto& viewed = session<LastViewed>().player;
        // The viewed player is compared first, since he needn't be on the map. He is shared and
        // not copied.
        if (viewed && viewed->id == fromScript<int64_t>(given.get("id"))) return viewed;
        auto* player = dynamic_cast<const UsData*>(fromScript<const AnData*>(given));
        // The one on the map may vanish while the page is open, so the page gets a copy. It holds
        // just the UsData part, even if he is of a more special class.
        return player ? std::make_shared<UsData>(*player) : nullptr;
    });

// The entries with Told are worked out when a script reads them. `UserData.data` is a new record
// each time, so writing into it changes nothing in the game, and one that was kept grows old.
// `setPk` is what changes the fight state itself.
const OfferAs ownRecord[] = {
    {"UserData.data", Told{[] { return livingOne(&myself()); }}},
    {"UserData.userId", Told{[] { return myself().id; }}},
    {"UserData.currSceneId", Told{[] { return myself().sceneId; }}},
    {"UserData.allMoney", Told{[] { return myself().gift + myself().money; }}},
    {"UserData.vipNum", Told{[] { return session<UserData>().vipNum(); }}},
    {"UserData.getFunIndex", [] { return indexOf(session<UserData>().funArr, myself().faction, std::identity()); }},
    {"UserData.setPk", [](int32_t mode) { myself().fightState = mode; }},
    {"UserData.getLongChengIndex", [] { return myself().getLongChengIndex(); }},
};
const Offer<&UserData::line, &UserData::funArr, &UserData::hcData, &UserData::fangAwardState, &UserData::getBaseFun,
            &UserData::getCurrVip, &UserData::getCurrTeQuan>
    ownRows;

// What a window is to show. Numbers and texts are what most take, and an activity goes by its `hid`.
template <class... T> ScriptValue anyOf(const std::any& tag) {
    // Stays null if the tag is empty or holds a type that isn't listed.
    ScriptValue found = nullptr;
    // any_cast needs the exact type, so int32_t and int64_t, or std::string and const char*, must
    // each be listed. The fold stops at the first match, and the `, true` makes a match count
    // whatever the converted value is.
    static_cast<void>(((std::any_cast<T>(&tag) && (found = toScript(*std::any_cast<T>(&tag)), true)) || ...));
    return found;
}
const ScriptShape<std::any> tags(anyOf<ScriptValue, int32_t, int64_t, std::string, const char*, Value, ActivityTag,
                                       NpcTag, Item, std::shared_ptr<const DragVO>, std::shared_ptr<UsData>>,
                                 [](const ScriptValue& given) -> std::any {
                                     if (given.isNothing()) return {};
                                     // Numbers come back as int32_t and texts as std::string, even
                                     // if the tag was an int64_t or a const char* before. Code
                                     // that reads a tag from a script has to ask for these types.
                                     if (given.isNumber()) return fromScript<int32_t>(given);
                                     if (given.isText()) return given.text();
                                     // An object is told by its fields: `hid` makes it an activity
                                     // and, failing that, `npcid` an NPC. Any other object stays a
                                     // script's value, so an item's record comes back as a record
                                     // and not as an Item.
                                     if (!given.get("hid").isUndefined()) return fromScript<ActivityTag>(given);
                                     if (!given.get("npcid").isUndefined()) return fromScript<NpcTag>(given);
                                     return given;
                                 });

// What a yes sets going.
const ScriptShape<Order> orders([](const Order&) -> ScriptValue { return nullptr; },
                                [](const ScriptValue& given) -> Order {
                                    // Null or undefined gives an empty order, with nothing to do.
                                    if (given.isNothing()) return {};
                                    // The first part does no more than call what it is handed, the
                                    // second is the script's function. In the other direction an
                                    // order is always null, so scripts can give orders but not
                                    // read them.
                                    return {[](const Callback& yes) { yes(); }, ScriptListener::callback(given)};
                                });

}  // namespace
