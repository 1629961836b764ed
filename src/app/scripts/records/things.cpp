// Converts objects for scripts that aren't plain structs: items, skills, players, monsters, dungeons and callbacks.
// Scripts get them as records.
#include "app/scripts/records/Fields.h"
#include "base/lists.h"
#include "base/order.h"
#include "combat/SkillStore.h"
#include "gamedata/Definitions.h"
#include "gamedata/DupVo.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/ItemSuits.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/OwnSlot.h"
#include "gamedata/Scenes.h"
#include "gamedata/SkillConst.h"
#include "gamedata/TeamDataManager.h"
#include "gamedata/ThingAttackVO.h"
#include "gamedata/ThingData.h"
#include "gamedata/UserData.h"
#include "gamedata/ViewedPlayer.h"
#include "screens/panels/ItemTag.h"
#include "screens/panels/MenuParams.h"
#include "screens/panels/NpcService.h"
#include "script/Offer.h"
#include "script/Script.h"
#include "world/entities/Animal.h"
#include "world/entities/ThingUtil.h"
#include "world/WarVar.h"

namespace {

using Item = ItemDataManager::Item;

// The attributes that an item has gained by infusion, up to this level of it. At level 0 all of them are 0.
std::vector<double> zhulProperty(int32_t cid, int32_t level) {
    const Value& row = table("item")[cid];
    std::vector<double> attributes(row["property"].size());
    if (level < 1) return attributes;
    for (int i = 0; i < static_cast<int>(attributes.size()); ++i)
        attributes[i] = row["property_zhul"][i][level - 1].i();
    return attributes;
}

// Adds the fields that all items have, from the item itself and from its row in the table.
void addItem(Fields& record, const PropsVO& item) {
    record.of<&PropsVO::name, &PropsVO::des, &PropsVO::uselvl, &PropsVO::tranLvl, &PropsVO::color, &PropsVO::type,
              &PropsVO::part, &PropsVO::suit, &PropsVO::sex, &PropsVO::job, &PropsVO::price, &PropsVO::batch,
              &PropsVO::cool, &PropsVO::lastTime, &PropsVO::item_copper, &PropsVO::juanxian, &PropsVO::jump_name,
              &PropsVO::jump_list, &PropsVO::huishou, &PropsVO::huishouNum, &PropsVO::exp_qiu, &PropsVO::exp_ci,
              &PropsVO::exp_vipci, &PropsVO::qiu_san, &PropsVO::other, &PropsVO::conform>(item);
    const Value& row = table("item")[item.cid];
    record.set("yuanshenExp", item.item_copper);
    record.set("item_exp", row.i("item_exp", item.item_copper));
    for (const char* field : {"sell_exp", "buy_exp", "xuefu", "hudun", "baoshi", "hunzhu"})
        record.set(field, row.i(field));
    record.set("buyExp", row.i("buy_exp"));
    record.set("chongzhuMaxnum", row.i("randnum"));
    record.set("canuse", row.i("off") != 0);
    record.set("chanchutujing", fromValue(row["way"]));
    record.set("itemProperty", fromValue(row["property"]));
}

ScriptValue animalRecord(const AnData* animal, std::string_view only = {});
// The player who wears a piece of equipment. Each field is only converted when a script reads it. A complete record
// would contain his equipment, which contains him again, without end.
struct Wearer : ScriptObject {
    explicit Wearer(const std::weak_ptr<UsData>& player) : player(player) {}
    ScriptValue get(const std::string& name) override { return animalRecord(player.lock().get(), name).get(name); }

    const std::weak_ptr<UsData> player;
};
std::weak_ptr<UsData> wearerOf(const ScriptValue& thing) {
    auto* wearer = dynamic_cast<Wearer*>(thing.get("userData").object());
    return wearer ? wearer->player : std::weak_ptr<UsData>();
}

std::shared_ptr<const DragVO> shownThing(const ScriptValue& given);
// The record of an item or a skill. If a script changes the level, the fields that follow from it change as well.
struct ThingRecord : Fields {
    ScriptValue get(const std::string& name) override;
    void set(const std::string& name, const ScriptValue& value) override;
};
// The record of an item or a skill. Each class adds its fields to those of its base class.
ScriptValue recordOf(const std::shared_ptr<const DragVO>& thing) {
    if (!thing) return nullptr;
    auto record = std::make_shared<ThingRecord>();
    record->of<&DragVO::id, &DragVO::cid, &DragVO::counts, &DragVO::bind, &DragVO::icon, &DragVO::url, &DragVO::tipstr,
               &DragVO::property>(*thing);
    if (auto* item = dynamic_cast<const PropsVO*>(thing.get())) addItem(*record, *item);
    if (auto* forged = dynamic_cast<const ForgedVO*>(thing.get()))
        record->of<&ForgedVO::reglvl, &ForgedVO::regnum, &ForgedVO::regmaxnum, &ForgedVO::lucky, &ForgedVO::jianding,
                   &ForgedVO::jielvl, &ForgedVO::equip_lvl, &ForgedVO::maxzhul, &ForgedVO::naijiu, &ForgedVO::never,
                   &ForgedVO::chongzhu, &ForgedVO::regproperty>(*forged);
    if (auto* gem = dynamic_cast<const GemVO*>(thing.get()); gem && gem->jianding > 0)
        record->set("zhulingProperty", toScript(zhulProperty(gem->cid, gem->jianding)));
    if (auto* equip = dynamic_cast<const EquipVO*>(thing.get())) {
        record->of<&EquipVO::qlvl, &EquipVO::basouIndex, &EquipVO::chuan>(*equip);
        if (!equip->userData.expired()) record->set("userData", std::make_shared<Wearer>(equip->userData));
    }
    if (auto* skill = dynamic_cast<const SkillVO*>(thing.get())) {
        record->set("atiemr", SkillConst::atiemr(table("skill")[skill->cid]["limit"]));
        record->of<&SkillVO::name, &SkillVO::huode, &SkillVO::desc, &SkillVO::lvl, &SkillVO::exp, &SkillVO::maxexp,
                   &SkillVO::use_lvl, &SkillVO::cool, &SkillVO::type, &SkillVO::needmp, &SkillVO::attacktype,
                   &SkillVO::attackDis, &SkillVO::isnear, &SkillVO::isclick, &SkillVO::range, &SkillVO::num,
                   &SkillVO::multi, &SkillVO::bufid, &SkillVO::bufidState, &SkillVO::state, &SkillVO::tejies,
                   &SkillVO::xinchen>(*skill);
    }
    return ScriptValue(std::move(record));
}

ScriptValue ThingRecord::get(const std::string& name) {
    ScriptValue self(shared_from_this());
    if (name == "clone")  // copies only these five fields
        return scriptFunction([self](const ScriptValue&, ScriptArgs&) {
            ScriptArgs args;
            for (const char* field : {"id", "cid", "counts", "url", "tipstr"}) args.push_back(self.get(field));
            return Script::getDef("DragVO").object()->construct(args);
        });
    if (name == "toString")
        return scriptFunction([self](const ScriptValue&, ScriptArgs&) -> ScriptValue {
            auto item = std::dynamic_pointer_cast<const PropsVO>(shownThing(self));
            return item ? item->toString() : "";
        });
    return Fields::get(name);
}
void ThingRecord::set(const std::string& name, const ScriptValue& value) {
    bool isLevel = name == "lvl" || name == "reglvl";
    bool isChanged = has(name) && !Fields::get(name).looselyEquals(value);
    Fields::set(name, value);
    if (!isLevel || !isChanged) return;
    auto thing = MoreUtil::getVobycid(fromScript<int32_t>(get("cid")));
    if (auto* skill = dynamic_cast<SkillVO*>(thing.get())) {
        skill->lvl = value.whole();
        Fields::set("maxexp", skill->maxexp());
        Fields::set("desc", skill->desc());
    }
    if (auto* forged = dynamic_cast<ForgedVO*>(thing.get())) {
        forged->reglvl = value.whole();
        Fields::set("regproperty", toScript(forged->regproperty()));
    }
}

// Finds one of the player's items. A script gives the number of its slot or the item's record. It is an error if the
// slot is empty, or if it now contains another item than the record.
Item itemOf(const ScriptValue& given) {
    bool isRecord = given.object() != nullptr;
    auto slot = fromScript<int32_t>(isRecord ? given.get("id") : given);
    auto item = session<ItemDataManager>().getByserProvse(slot);
    bool isOther = item && isRecord && given.get("cid").number() != item->cid;
    if (!item || isOther) throw ScriptError("what is named doesn't lie there");
    return item;
}
template <class T> std::shared_ptr<T> thingOf(const ScriptValue& given) {
    auto thing = std::dynamic_pointer_cast<T>(itemOf(given));
    if (!thing) throw ScriptError("something else lies there");
    return thing;
}

// Finds or creates an item that the game only shows. It needn't belong to the player: a script can have made the
// record, or got it from a message about another player. For such a record a new object is created with the record's
// values. Null gives null.
std::shared_ptr<const DragVO> shownThing(const ScriptValue& given) {
    bool isNull = given.isNothing() && !given.isUndefined();
    if (isNull) return nullptr;
    if (!given.object()) return thingOf<const DragVO>(given);
    ScriptValue id = given.get("id"), cid = given.get("cid");
    Item own = id.truthy() ? session<ItemDataManager>().getByserProvse(id.whole()) : nullptr;
    if (own && cid.number() == own->cid) return own;
    auto made = MoreUtil::getVobycid(fromScript<int32_t>(cid));
    if (!made) return nullptr;
    takeBack<&DragVO::counts, &DragVO::bind, &DragVO::tipstr>(*made, given);
    if (auto* item = dynamic_cast<PropsVO*>(made.get()))
        takeBack<&PropsVO::exp_qiu, &PropsVO::exp_ci, &PropsVO::exp_vipci, &PropsVO::qiu_san, &PropsVO::other,
                 &PropsVO::conform>(*item, given);
    if (auto* forged = dynamic_cast<ForgedVO*>(made.get()))
        takeBack<&ForgedVO::reglvl, &ForgedVO::regnum, &ForgedVO::lucky, &ForgedVO::jianding, &ForgedVO::naijiu,
                 &ForgedVO::never, &ForgedVO::chongzhu>(*forged, given);
    if (auto* equip = dynamic_cast<EquipVO*>(made.get())) {
        takeBack<&EquipVO::qlvl, &EquipVO::basouIndex, &EquipVO::chuan>(*equip, given);
        equip->userData = wearerOf(given);
    }
    if (auto* skill = dynamic_cast<SkillVO*>(made.get())) takeBack<&SkillVO::lvl, &SkillVO::exp>(*skill, given);
    return made;
}

template <class T> ScriptValue shown(const std::shared_ptr<T>& thing) { return recordOf(thing); }
// A function that takes a const item only reads it. So the item needn't belong to the player, and can be null.
template <class T> std::shared_ptr<const T> readOnlyThing(const ScriptValue& given) {
    return std::dynamic_pointer_cast<const T>(shownThing(given));
}
const ScriptShape<std::shared_ptr<const DragVO>> readOnlyThings(shown, shownThing);
const ScriptShape<std::shared_ptr<const PropsVO>> readOnlyItems(shown, readOnlyThing<PropsVO>);
const ScriptShape<std::shared_ptr<const EquipVO>> readOnlyEquipment(shown, readOnlyThing<EquipVO>);
// A function that takes a changeable item gets one of the player's own. Scripts can't pass a DragVO of this kind.
const ScriptShape<std::shared_ptr<DragVO>> things(shown);
const ScriptShape<Item> items(shown, itemOf);
const ScriptShape<std::shared_ptr<EquipVO>> equipment(shown, thingOf<EquipVO>);
const ScriptShape<ItemSuits::AsTold> worn(nullptr, [](const ScriptValue& given) {
    ItemSuits::AsTold all;
    for (const auto& thing : fromScript<std::vector<std::shared_ptr<const DragVO>>>(given))
        all.push_back(std::const_pointer_cast<EquipVO>(std::dynamic_pointer_cast<const EquipVO>(thing)));
    return all;
});
const ScriptShape<std::shared_ptr<GemVO>> gems(shown, thingOf<GemVO>);
// A skill of the player. Scripts give its id or its record.
const ScriptShape<std::shared_ptr<SkillVO>> skills(shown, [](const ScriptValue& given) {
    auto skill = session<SkillStore>().getSkillVoByAll(fromScript<int32_t>(given.object() ? given.get("id") : given));
    if (!skill) throw ScriptError("none of his classes has this skill");
    return skill;
});

// Creates a record for `new PropsVO(0, cid)`. The item doesn't belong to the player.
template <class T> ScriptValue newThing(int32_t id, std::optional<int32_t> cid) {
    return recordOf(std::make_shared<T>(cid.value_or(0), id));
}
// Copies the fields of `source` into a script's record, except for the number of items and for empty fields.
void fill(const ScriptValue& record, const ScriptValue& source) {
    if (source.isNothing()) return;
    for (const std::string& field : source.object()->keys())
        if (field != "counts" && source.get(field).truthy()) record.object()->set(field, source.get(field));
}
// Adds to a script's record what the tables say about its `cid`.
void fillThing(ScriptValue record) {
    fill(record, recordOf(MoreUtil::getVobycid(fromScript<int32_t>(record.get("cid")))));
}

const OfferAs anyThing[] = {
    {"DragVO.new",
     [](int32_t id, std::optional<int32_t> cid, int64_t counts, std::string url, std::string tipstr) {
         DragVO thing(cid.value_or(0), id);
         thing.counts = counts;
         thing.url = url;
         thing.tipstr = tipstr;
         return recordOf(std::make_shared<DragVO>(thing));
     },
     0, nullptr, 1, "", ""},
    {"PropsVO.new", newThing<PropsVO>, 0, nullptr},
    {"EquipVO.new", newThing<EquipVO>, 0, nullptr},
    {"GemVO.new", newThing<GemVO>, 0, nullptr},
    {"SkillVO.new", [](int32_t id) { return recordOf(std::make_shared<SkillVO>(id)); }, 0},
    {"MoreUtil.getVobycid", [](int32_t cid) -> std::shared_ptr<const DragVO> { return MoreUtil::getVobycid(cid); }},
    {"MoreUtil.props", fillThing},
    {"MoreUtil.equip", fillThing},
    {"MoreUtil.gem", fillThing},
    {"MoreUtil.skill", fillThing},
    {"MoreUtil.zhulProperty", zhulProperty},
    // Creates the item that a player has shown in the chat. `state` is the text in which the chat transmits it.
    {"TooTipsUtil.getVobyStr",
     [](int32_t cid, std::string state) -> std::shared_ptr<const DragVO> {
         auto made = MoreUtil::getVobycid(cid);
         if (auto* forged = dynamic_cast<ForgedVO*>(made.get())) forged->fromString(state);
         return made;
     }},
    {"ItemDataManager.cloneVO",
     [](ScriptValue thing) -> ScriptValue {
         if (!thing.object()) return nullptr;
         auto copy = std::make_shared<ScriptMap>();
         for (const std::string& field : thing.object()->keys()) copy->set(field, thing.get(field));
         return copy;
     }},
    {"MoreUtil.equipproperty",
     [](int32_t cid) {
         auto all = table("item")[cid]["property"].items();
         return std::vector<Value>(all.begin(), all.end());
     }},
    {"MoreUtil.addPro",  // adds the numbers of `more` to those in the list `base`
     [](ScriptValue base, Value more) {
         ScriptList* list = shapes::listOf(base);
         if (!list) return;
         Value sum = toValue(base);
         MoreUtil::addPro(sum, more);
         list->items = shapes::listOf(fromValue(sum))->items;
     }},
};

const ScriptShape<OwnSlot> slots([](const OwnSlot& slot) -> ScriptValue { return slot.told; },
                                 [](const ScriptValue& given) {
                                     return given.object() ? OwnSlot(*itemOf(given))
                                                           : OwnSlot(fromScript<int32_t>(given));
                                 });

// A record that has the form of a table's row, but is in no table.
const ScriptShape<std::shared_ptr<const Value>> rows(
    [](const std::shared_ptr<const Value>& row) { return row ? fromValue(*row) : nullptr; },
    [](const ScriptValue& given) {
        return given.isNothing() ? nullptr : std::make_shared<const Value>(toValue(given));
    });
const ScriptShape<const Value*> tableRows([](const Value* const& row) { return row ? fromValue(*row) : nullptr; });

// A map of numbers becomes a record with the keys as the names of its fields.
const ScriptShape<std::map<int32_t, int32_t>> numbersByKey([](const std::map<int32_t, int32_t>& map) -> ScriptValue {
    auto record = std::make_shared<ScriptMap>();
    for (auto [key, value] : map) record->set(std::to_string(key), value);
    return ScriptValue(std::move(record));
});

// The record of anything in a scene. For things on the ground these are all fields.
std::shared_ptr<Fields> sceneRecord(const ThingData& thing, std::string_view only = {}) {
    auto record = std::make_shared<Fields>(only);
    record->of<&ThingData::id, &ThingData::kind, &ThingData::cid, &ThingData::nickname, &ThingData::gender,
               &ThingData::faction, &ThingData::px, &ThingData::py, &ThingData::dir, &ThingData::index,
               &ThingData::actiontype, &ThingData::pickID, &ThingData::time>(thing);
    if (!thing.model.empty()) record->add("cid", [&] { return thing.model; });
    return record;
}

// The level to which the player has enhanced each part of his equipment.
std::vector<EquptPart> enhancedParts(const UsData& player) {
    if (&player == &myself()) return session<ItemDataManager>().EquptPartArr;
    std::vector<EquptPart> all;
    if (auto* viewed = dynamic_cast<const ViewedPlayer*>(&player))
        for (const auto& part : viewed->qianhuaPart)
            all.push_back({.part = static_cast<int32_t>(all.size()) + 1, .reglvl = part.reglvl});
    return all;
}

const OfferRecord<EquptPart> placeRecord;

// The fields of all players and monsters, of all players, and of the player himself. Scripts can write them for the
// player himself, because a script's class can replace the controller that updates them.
using OfLiving =
    Of<&AnData::lvl, &AnData::trangeLvl, &AnData::uselvl, &AnData::hp, &AnData::maxhp, &AnData::mp, &AnData::maxmp,
       &AnData::NeiGong, &AnData::maxNeiGongMP, &AnData::hudun, &AnData::maxhudun, &AnData::spd, &AnData::crime,
       &AnData::tequanLvl, &AnData::attmin, &AnData::attmax, &AnData::magicmin, &AnData::magicmax, &AnData::daomin,
       &AnData::daomax, &AnData::defmin, &AnData::defmax, &AnData::magdefmin, &AnData::magdefmax, &AnData::mingzhong,
       &AnData::shanbi, &AnData::cirt, &AnData::cirtlv, &AnData::renxing, &AnData::gedang, &AnData::fanshang,
       &AnData::lucky, &AnData::shenyou, &AnData::shihun, &AnData::attadd, &AnData::attmian, &AnData::shensheng,
       &AnData::heromian, &AnData::baolv, &AnData::fighting, &AnData::isfly, &AnData::tilte, &AnData::npcType,
       &AnData::npcKind, &AnData::boss, &AnData::killer, &AnData::customDesc, &AnData::personCidArr, &AnData::winId,
       &AnData::shibeiid, &AnData::shibeistate, &AnData::shibeiname, &AnData::monstername>;
using OfPlayers =
    Of<&UsData::Isp, &UsData::sceneId, &UsData::worldLevel, &UsData::zhandou, &UsData::fightState, &UsData::chenghao,
       &UsData::familyId, &UsData::familyName, &UsData::familyLvl, &UsData::familyState, &UsData::teamId,
       &UsData::teamKind, &UsData::leader, &UsData::vip, &UsData::isHorL, &UsData::hlvl, &UsData::nhlvl,
       &UsData::bluelvl, &UsData::nbluelvl, &UsData::stalling, &UsData::stallName, &UsData::dartState, &UsData::isDart,
       &UsData::equips, &UsData::eqvoarr, &UsData::baoshiPart, &UsData::mountsid, &UsData::zhenbao, &UsData::qilinglvl,
       &UsData::tejie1, &UsData::tejie2, &UsData::vmqlvl, &UsData::weiMing, &UsData::weiMingLvl, &UsData::eqJifen,
       &UsData::benyuanTime, &UsData::go_mapTime, &UsData::otherJop, &UsData::zhiyz, &UsData::zhidk>;
using OfHimself =
    Of<&PlayerData::exp, &PlayerData::maxexp, &PlayerData::yb, &PlayerData::bdyuanbao, &PlayerData::money,
       &PlayerData::gift, &PlayerData::lunlvl, &PlayerData::lunexp, &PlayerData::lunpoin, &PlayerData::trangeXW,
       &PlayerData::currTranXW, &PlayerData::tranNum, &PlayerData::NeiGongLvl, &PlayerData::NeiGongExp, &PlayerData::tf,
       &PlayerData::gongxunzhi, &PlayerData::DrinkerNum, &PlayerData::vipLeftTime, &PlayerData::chuanhui,
       &PlayerData::teamname, &PlayerData::ZhenYing, &PlayerData::hook, &PlayerData::resvenum,
       &PlayerData::ChoujiangJifen, &PlayerData::baonum, &PlayerData::tanbaoState, &PlayerData::cttime,
       &PlayerData::heroId, &PlayerData::hrshenId, &PlayerData::hrwinid, &PlayerData::hrwinlvl, &PlayerData::hrwinexp,
       &PlayerData::hrzhNum, &PlayerData::hrgjmoshi, &PlayerData::loginNum, &PlayerData::jmexp>;

// The record of a player, a monster, a pet or a cart. With `only` it contains just this field.
ScriptValue animalRecord(const AnData* animal, std::string_view only) {
    if (!animal) return nullptr;
    auto record = sceneRecord(*animal, only);
    record->of<&AnData::self>(*animal);
    record->of(OfLiving(), *animal);
    record->add("chenghaoNum", [&] { return animal->tilte.size(); });
    record->add("attacking", [&] { return animal->attacking ? std::optional(*animal->attacking) : std::nullopt; });
    record->add("sizePoint", [&] { return Cell{animal->select_w, animal->select_h}; });
    if (auto* player = dynamic_cast<const UsData*>(animal)) {
        record->add("qianhuaPart", [&] { return enhancedParts(*player); });
        record->add("teamNumber", [&] { return session<WarVar>().getCamp(player->id); });
        record->add("getLongChengIndex", [&] {
            return scriptFunction(
                [side = player->getLongChengIndex()](const ScriptValue&, ScriptArgs&) -> ScriptValue { return side; });
        });
        record->of(OfPlayers(), *player);
    }
    if (auto* own = dynamic_cast<const PlayerData*>(animal)) record->of(OfHimself(), *own);
    if (auto* pet = dynamic_cast<const PetData*>(animal))
        record->of<&PetData::PetType, &PetData::ownerId, &PetData::ownerName, &PetData::sid, &PetData::mxId,
                   &PetData::gjstate, &PetData::dietime, &PetData::jmexp, &PetData::jmlvl, &PetData::hrwinid,
                   &PetData::hrwinlvl, &PetData::equips, &PetData::nyequptarr, &PetData::hrSkill>(*pet);
    if (auto* cart = dynamic_cast<const DartData*>(animal))
        record->of<&DartData::ownerId, &DartData::familyId, &DartData::ownerName, &DartData::familyName,
                   &DartData::dartColor, &DartData::sceneId>(*cart);
    return ScriptValue(std::move(record));
}
// If `name` is one of the fields, writes it for the player himself and returns true.
template <auto... fields> bool write(Of<fields...>, const std::string& name, const ScriptValue& value) {
    auto take = [&](auto field) {
        if constexpr (!std::is_member_object_pointer_v<decltype(field)>) return false;
        else {
            myself().*field = fromScript<std::remove_reference_t<decltype(myself().*field)>>(value);
            return true;
        }
    };
    return ((name == nameOf<fields>() && take(fields)) || ...);
}
// The player himself. A script can keep this object, because each field has the current value when it is read.
struct Myself : ScriptObject {
    ScriptValue get(const std::string& name) override { return animalRecord(&myself(), name).get(name); }
    void set(const std::string& name, const ScriptValue& value) override {
        if (!write(OfLiving(), name, value) && !write(OfPlayers(), name, value) && !write(OfHimself(), name, value))
            ScriptObject::set(name, value);
    }
    std::vector<std::string> keys() override { return animalRecord(&myself()).object()->keys(); }
};
template <class T> ScriptValue emptyRecord() {
    T animal;
    return animalRecord(&animal);
}
const OfferAs animals[] = {
    {"ThingData.new", [] { return ScriptValue(sceneRecord({})); }},
    {"AnData.new", emptyRecord<AnData>},
    {"UsData.new", emptyRecord<UsData>},
    {"PlayerData.new", emptyRecord<PlayerData>},
    {"PetData.new", emptyRecord<PetData>},
    {"DartData.new", emptyRecord<DartData>},
    {"NpcData.new", emptyRecord<NpcData>},
    {"MoreUtil.robot",
     [](ScriptValue record, bool isLife) {
         AnData known;
         known.cid = fromScript<int32_t>(record.get("cid"));
         MoreUtil::robot(known, isLife);
         fill(record, animalRecord(&known));
     },
     true},
};
// A script changes its own record of a hero, and calls this function with it. Then the changed fields are written into
// the player's hero.
const OfferAs heroChanged("XinheroMange.changePetd", [](ScriptValue record) {
    for (const auto& hero : myself().heroId)
        if (hero && hero->id == fromScript<int64_t>(record.get("id")))
            takeBack<&PetData::lvl, &PetData::hp, &PetData::maxhp, &PetData::hudun, &PetData::maxhudun,
                     &PetData::gjstate, &PetData::dietime, &PetData::jmexp, &PetData::jmlvl, &PetData::hrwinid,
                     &PetData::hrwinlvl>(*hero, record);
});
const Offer<PlayerData::REVIVE_TOWN, PlayerData::REVIVE_LOCAL, PlayerData::REVIVE_RANDOM, PlayerData::REVIVE_DUP,
            PlayerData::REVIVE_ROM_ONE, PlayerData::REVIVE_ROM_TWO, PlayerData::REVIVE_LOCAL_NONE,
            PetData::Type_zhaohuan, PetData::Type_zhanshen>
    revivals;
ScriptValue animalOrMyself(const AnData* animal) {
    return animal == &myself() ? std::make_shared<Myself>() : animalRecord(animal);
}
const ScriptShape<const AnData*> animalsInScene([](const AnData* const& animal) { return animalOrMyself(animal); },
                                                [](const ScriptValue& given) -> const AnData* {
                                                    if (given.isNothing()) return nullptr;
                                                    auto id = fromScript<int64_t>(given.get("id"));
                                                    const Animal* animal = ThingUtil::getAnimalById(id);
                                                    return animal ? &animal->anData() : nullptr;
                                                });
const ScriptShape<const ThingData*> thingsInScene([](const ThingData* const& thing) -> ScriptValue {
    if (!thing) return nullptr;
    auto* animal = dynamic_cast<const AnData*>(thing);
    return animal ? animalOrMyself(animal) : sceneRecord(*thing);
});
const ScriptShape<std::shared_ptr<PetData>> heroes([](const std::shared_ptr<PetData>& hero) {
    return animalRecord(hero.get());
});
const ScriptShape<std::shared_ptr<UsData>> players([](const std::shared_ptr<UsData>& player) {
    return animalRecord(player.get());
});

// A player that a window shows. A script gives his record. He can be the one whom the player has viewed last, somebody
// in the scene, or a member of the team who is in another scene. The result is a copy, because he can leave the scene
// while the window is open.
const ScriptShape<std::shared_ptr<const UsData>> shownPlayers(
    [](const std::shared_ptr<const UsData>& player) { return animalRecord(player.get()); },
    [](const ScriptValue& given) -> std::shared_ptr<const UsData> {
        if (given.isNothing()) return nullptr;
        const auto& viewed = session<LastViewed>().player;
        auto id = fromScript<int64_t>(given.get("id"));
        if (viewed && viewed->id == id) return viewed;
        auto* player = dynamic_cast<const UsData*>(fromScript<const AnData*>(given));
        if (!player) player = session<TeamDataManager>().getData(id);
        return player ? std::make_shared<UsData>(*player) : nullptr;
    });

const OfferAs ownRecord[] = {
    {"UserData.data", Told{[]() -> ScriptValue { return std::make_shared<Myself>(); }}},
    {"UserData.userId", Told{[] { return myself().id; }}},
    {"UserData.currSceneId", Told{[] { return myself().sceneId; }}},
    {"UserData.allMoney", Told{[] { return myself().gift + myself().money; }}},
    {"UserData.vipNum", Told{[] { return session<UserData>().vipNum(); }}},
    {"UserData.getFunIndex", [] { return indexOf(session<UserData>().funArr, myself().faction, std::identity()); }},
    {"UserData.setPk", [](int32_t mode) { myself().fightState = mode; }},
    {"UserData.getLongChengIndex", [] { return myself().getLongChengIndex(); }},
};
const Offer<&UserData::line, &UserData::funArr, &UserData::hcData, &UserData::wallow, &UserData::fangAwardState,
            &UserData::getBaseFun, &UserData::getCurrVip, &UserData::getCurrTeQuan>
    ownRows;

ScriptValue recordOfDungeon(const DupVo& dungeon) {
    auto record = std::make_shared<Fields>();
    record->of<&DupVo::id, &DupVo::name, &DupVo::desc, &DupVo::needLvl, &DupVo::saodang, &DupVo::maxnum, &DupVo::num,
               &DupVo::gold, &DupVo::addgold, &DupVo::yuanbao, &DupVo::hava, &DupVo::indexType, &DupVo::awad,
               &DupVo::awadnum, &DupVo::awarlvl, &DupVo::saodants, &DupVo::clbuynum>(dungeon);
    record->set("clsort", dungeon.indexType + 1);
    for (const char* list : {"awad", "awadnum", "awarlvl", "saodants", "clbuynum"})
        if (record->get(list).isNothing()) record->set(list, std::make_shared<ScriptList>());
    return ScriptValue(std::move(record));
}
const ScriptShape<DupVo> dungeons(recordOfDungeon);
const OfferAs newDungeon[] = {
    {"DupVo.new", [](int32_t id) { return DupVo(id); }},
    {"FubenDataControl.getDupVo", [] { return DupVo(MAP_FENGMO); }},
};

// The value that is passed to a window when it is opened. It can be of several types. A record from a script is
// converted by its fields: one with a `hid` belongs to an activity, one with a `pro` to an item, and one with an
// `npcid` to an NPC.
template <class... T> ScriptValue anyOf(const std::any& tag) {
    ScriptValue result = nullptr;
    auto convert = [&result](const auto* value) {
        if (value) result = toScript(*value);
    };
    (convert(std::any_cast<T>(&tag)), ...);  // the pointer is null if `tag` has another type
    return result;
}
const ScriptShape<std::any> tags(anyOf<ScriptValue, int32_t, int64_t, std::string, const char*, Value, ActivityTag,
                                       NpcTag, ItemTag, Item, std::shared_ptr<const DragVO>, std::shared_ptr<UsData>>,
                                 [](const ScriptValue& given) -> std::any {
                                     if (given.isNothing()) return {};
                                     if (given.isNumber()) return fromScript<int32_t>(given);
                                     if (given.isText()) return given.text();
                                     if (!given.get("hid").isUndefined()) return fromScript<ActivityTag>(given);
                                     if (!given.get("pro").isUndefined()) return fromScript<ItemTag>(given);
                                     if (!given.get("npcid").isUndefined()) return fromScript<NpcTag>(given);
                                     return given;
                                 });

// The function that a script wants to be called after the player's yes.
const ScriptShape<Order> orders([](const Order&) -> ScriptValue { return nullptr; },
                                [](const ScriptValue& given) -> Order {
                                    if (given.isNothing()) return {};
                                    return {[](const Callback& yes) { yes(); }, ScriptListener::callback(given)};
                                });

}  // namespace
