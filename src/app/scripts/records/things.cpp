// How scripts see what has no plain fields: items, skills, players and orders.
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

// What stones have worked into them, by the level of that.
std::vector<double> zhulProperty(int32_t cid, int32_t level) {
    const Value& row = table("item")[cid];
    std::vector<double> all(row["property"].size());
    for (int i = 0; level > 0 && i < static_cast<int>(all.size()); ++i) all[i] = row["property_zhul"][i][level - 1].i();
    return all;
}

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

ScriptValue livingOne(const AnData* one, std::string_view only = {});
// Who wears something. He isn't listed field by field: his equipment would lead back to him.
struct Wearer : ScriptObject {
    explicit Wearer(const std::weak_ptr<UsData>& player) : player(player) {}
    ScriptValue get(const std::string& name) override { return livingOne(player.lock().get(), name).get(name); }

    const std::weak_ptr<UsData> player;
};
std::weak_ptr<UsData> wearerOf(const ScriptValue& thing) {
    auto* wearer = dynamic_cast<Wearer*>(thing.get("userData").object());
    return wearer ? wearer->player : std::weak_ptr<UsData>();
}

std::shared_ptr<const DragVO> shownThing(const ScriptValue& given);
// What scripts have of a thing. What follows from its level does so when they write that.
struct ThingRecord : Fields {
    ScriptValue get(const std::string& name) override;
    void set(const std::string& name, const ScriptValue& value) override;
};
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
    if (name == "clone")  // all that has a slot of its own doesn't come along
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
    bool isChange = has(name) && !Fields::get(name).looselyEquals(value);
    Fields::set(name, value);
    if (!isChange || (name != "lvl" && name != "reglvl")) return;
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

// One of the player's things: by the number of its slot, or by the record that a script has got of it. If something
// else lies there by now, that one isn't meant.
Item itemOf(const ScriptValue& given) {
    auto item =
        session<ItemDataManager>().getByserProvse(fromScript<int32_t>(given.object() ? given.get("id") : given));
    if (!item || (given.object() && given.get("cid").number() != item->cid))
        throw ScriptError("what is named doesn't lie there");
    return item;
}
template <class T> std::shared_ptr<T> thingOf(const ScriptValue& given) {
    auto thing = std::dynamic_pointer_cast<T>(itemOf(given));
    if (!thing) throw ScriptError("something else lies there");
    return thing;
}

// What is only shown may be nobody's, MoreUtil.getVobycid(cid), or another player's, as a message tells it: that has a
// number as well, but nothing of his own lies there.
std::shared_ptr<const DragVO> shownThing(const ScriptValue& given) {
    if (given.isNothing() && !given.isUndefined()) return nullptr;
    ScriptValue id = given.get("id"), cid = given.get("cid");
    if (!given.object()) return thingOf<const DragVO>(given);
    if (Item own = id.truthy() ? session<ItemDataManager>().getByserProvse(id.whole()) : nullptr;
        own && cid.number() == own->cid)
        return own;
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
const ScriptShape<std::shared_ptr<const DragVO>> anything(shown, shownThing);
const ScriptShape<std::shared_ptr<DragVO>> anyOfHis(shown);
// What is only asked about may be nobody's as well, or none.
template <class T> std::shared_ptr<const T> askedThing(const ScriptValue& given) {
    return std::dynamic_pointer_cast<const T>(shownThing(given));
}
const ScriptShape<std::shared_ptr<const PropsVO>> askedItems(shown, askedThing<PropsVO>);
const ScriptShape<std::shared_ptr<const EquipVO>> askedEquipment(shown, askedThing<EquipVO>);
const ScriptShape<Item> items(shown, itemOf);
const ScriptShape<std::shared_ptr<EquipVO>> equipment(shown, thingOf<EquipVO>);
const ScriptShape<ItemSuits::AsTold> worn(nullptr, [](const ScriptValue& given) {
    ItemSuits::AsTold all;
    for (const auto& thing : fromScript<std::vector<std::shared_ptr<const DragVO>>>(given))
        all.push_back(std::const_pointer_cast<EquipVO>(std::dynamic_pointer_cast<const EquipVO>(thing)));
    return all;
});
const ScriptShape<std::shared_ptr<GemVO>> gems(shown, thingOf<GemVO>);
// One of the player's, by its id or its record.
const ScriptShape<std::shared_ptr<SkillVO>> skills(shown, [](const ScriptValue& given) {
    auto skill = session<SkillStore>().getSkillVoByAll(fromScript<int32_t>(given.object() ? given.get("id") : given));
    if (!skill) throw ScriptError("none of his classes has this skill");
    return skill;
});

// new PropsVO(0, cid): what a script makes by itself is nobody's.
template <class T> ScriptValue made(int32_t id, std::optional<int32_t> cid) {
    return recordOf(std::make_shared<T>(cid.value_or(0), id));
}
// Gives a record of theirs what the tables know of its `cid`.
void fill(const ScriptValue& record, const ScriptValue& known) {
    if (known.isNothing()) return;
    for (const std::string& field : known.object()->keys())
        if (field != "counts" && known.get(field).truthy()) record.object()->set(field, known.get(field));
}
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
    {"PropsVO.new", made<PropsVO>, 0, nullptr},
    {"EquipVO.new", made<EquipVO>, 0, nullptr},
    {"GemVO.new", made<GemVO>, 0, nullptr},
    {"SkillVO.new", [](int32_t id) { return recordOf(std::make_shared<SkillVO>(id)); }, 0},
    {"MoreUtil.getVobycid", [](int32_t cid) -> std::shared_ptr<const DragVO> { return MoreUtil::getVobycid(cid); }},
    {"MoreUtil.props", fillThing},
    {"MoreUtil.equip", fillThing},
    {"MoreUtil.gem", fillThing},
    {"MoreUtil.skill", fillThing},
    {"MoreUtil.zhulProperty", zhulProperty},
    // As it was shown in the chat.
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
    {"MoreUtil.addPro",  // adds to the list itself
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

// The row of what no table has.
const ScriptShape<std::shared_ptr<const Value>> rows(
    [](const std::shared_ptr<const Value>& row) { return row ? fromValue(*row) : nullptr; },
    [](const ScriptValue& given) {
        return given.isNothing() ? nullptr : std::make_shared<const Value>(toValue(given));
    });
const ScriptShape<const Value*> tableRows([](const Value* const& row) { return row ? fromValue(*row) : nullptr; });

// What lies at numbers of which many are empty.
const ScriptShape<std::map<int32_t, int32_t>> numbered([](const std::map<int32_t, int32_t>& all) -> ScriptValue {
    auto record = std::make_shared<ScriptMap>();
    for (auto [number, value] : all) record->set(std::to_string(number), value);
    return ScriptValue(std::move(record));
});

// What lies on the ground.
std::shared_ptr<Fields> thingOnGround(const ThingData& one, std::string_view only = {}) {
    auto record = std::make_shared<Fields>(only);
    record->of<&ThingData::id, &ThingData::kind, &ThingData::cid, &ThingData::nickname, &ThingData::gender,
               &ThingData::faction, &ThingData::px, &ThingData::py, &ThingData::dir, &ThingData::index,
               &ThingData::actiontype, &ThingData::pickID, &ThingData::time>(one);
    if (!one.model.empty()) record->add("cid", [&] { return one.model; });
    return record;
}

// How far each part of his body is enhanced.
std::vector<EquptPart> enhancedParts(const UsData& player) {
    if (&player == &myself()) return session<ItemDataManager>().EquptPartArr;
    std::vector<EquptPart> all;
    if (auto* viewed = dynamic_cast<const ViewedPlayer*>(&player))
        for (const auto& part : viewed->qianhuaPart)
            all.push_back({.part = static_cast<int32_t>(all.size()) + 1, .reglvl = part.reglvl});
    return all;
}

const OfferRecord<EquptPart> placeRecord;

// What is told of them. A package's controllers keep it up to date for the player himself, as the game's do.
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

// A player, a boss, or who goes with a player.
ScriptValue livingOne(const AnData* one, std::string_view only) {
    if (!one) return nullptr;
    auto record = thingOnGround(*one, only);
    record->of<&AnData::self>(*one);
    record->of(OfLiving(), *one);
    record->add("chenghaoNum", [&] { return one->tilte.size(); });
    record->add("attacking", [&] { return one->attacking ? std::optional(*one->attacking) : std::nullopt; });
    record->add("sizePoint", [&] { return Cell{one->select_w, one->select_h}; });
    if (auto* player = dynamic_cast<const UsData*>(one)) {
        record->add("qianhuaPart", [&] { return enhancedParts(*player); });
        record->add("teamNumber", [&] { return session<WarVar>().getCamp(player->id); });
        record->add("getLongChengIndex", [&] {
            return scriptFunction(
                [side = player->getLongChengIndex()](const ScriptValue&, ScriptArgs&) -> ScriptValue { return side; });
        });
        record->of(OfPlayers(), *player);
    }
    if (auto* own = dynamic_cast<const PlayerData*>(one)) record->of(OfHimself(), *own);
    if (auto* pet = dynamic_cast<const PetData*>(one))
        record->of<&PetData::PetType, &PetData::ownerId, &PetData::ownerName, &PetData::sid, &PetData::mxId,
                   &PetData::gjstate, &PetData::dietime, &PetData::jmexp, &PetData::jmlvl, &PetData::hrwinid,
                   &PetData::hrwinlvl, &PetData::equips, &PetData::nyequptarr, &PetData::hrSkill>(*pet);
    if (auto* cart = dynamic_cast<const DartData*>(one))
        record->of<&DartData::ownerId, &DartData::familyId, &DartData::ownerName, &DartData::familyName,
                   &DartData::dartColor, &DartData::sceneId>(*cart);
    return ScriptValue(std::move(record));
}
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
// The player's own, as he is whenever a script looks.
struct Myself : ScriptObject {
    ScriptValue get(const std::string& name) override { return livingOne(&myself(), name).get(name); }
    void set(const std::string& name, const ScriptValue& value) override {
        if (!write(OfLiving(), name, value) && !write(OfPlayers(), name, value) && !write(OfHimself(), name, value))
            ScriptObject::set(name, value);
    }
    std::vector<std::string> keys() override { return livingOne(&myself()).object()->keys(); }
};
template <class T> ScriptValue nobody() {
    T one;
    return livingOne(&one);
}
const OfferAs livingOnes[] = {
    {"ThingData.new", [] { return ScriptValue(thingOnGround({})); }},
    {"AnData.new", nobody<AnData>},
    {"UsData.new", nobody<UsData>},
    {"PlayerData.new", nobody<PlayerData>},
    {"PetData.new", nobody<PetData>},
    {"DartData.new", nobody<DartData>},
    {"NpcData.new", nobody<NpcData>},
    {"MoreUtil.robot",
     [](ScriptValue record, bool isLife) {
         AnData known;
         known.cid = fromScript<int32_t>(record.get("cid"));
         MoreUtil::robot(known, isLife);
         fill(record, livingOne(&known));
     },
     true},
};
// Of his heroes a script has a record of its own, and gives it back when something in it has changed.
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
ScriptValue whoever(const AnData* one) { return one == &myself() ? std::make_shared<Myself>() : livingOne(one); }
const ScriptShape<const AnData*> chosenOnes([](const AnData* const& one) { return whoever(one); },
                                            [](const ScriptValue& given) -> const AnData* {
                                                if (given.isNothing()) return nullptr;
                                                auto id = fromScript<int64_t>(given.get("id"));
                                                const Animal* animal = ThingUtil::getAnimalById(id);
                                                return animal ? &animal->anData() : nullptr;
                                            });
const ScriptShape<const ThingData*> anyOnes([](const ThingData* const& one) -> ScriptValue {
    auto* living = dynamic_cast<const AnData*>(one);
    return living || !one ? whoever(living) : thingOnGround(*one);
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
        auto id = fromScript<int64_t>(given.get("id"));
        if (viewed && viewed->id == id) return viewed;
        auto* player = dynamic_cast<const UsData*>(fromScript<const AnData*>(given));
        if (!player) player = session<TeamDataManager>().getData(id);  // wherever he is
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

// A dungeon.
ScriptValue dungeon(const DupVo& one) {
    auto record = std::make_shared<Fields>();
    record->of<&DupVo::id, &DupVo::name, &DupVo::desc, &DupVo::needLvl, &DupVo::saodang, &DupVo::maxnum, &DupVo::num,
               &DupVo::gold, &DupVo::addgold, &DupVo::yuanbao, &DupVo::hava, &DupVo::indexType, &DupVo::awad,
               &DupVo::awadnum, &DupVo::awarlvl, &DupVo::saodants, &DupVo::clbuynum>(one);
    record->set("clsort", one.indexType + 1);
    for (const char* list : {"awad", "awadnum", "awarlvl", "saodants", "clbuynum"})
        if (record->get(list).isNothing()) record->set(list, std::make_shared<ScriptList>());
    return ScriptValue(std::move(record));
}
const ScriptShape<DupVo> dungeons(dungeon);
const OfferAs newDungeon[] = {
    {"DupVo.new", [](int32_t id) { return DupVo(id); }},
    {"FubenDataControl.getDupVo", [] { return DupVo(MAP_FENGMO); }},
};

// What a window is to show. Numbers and texts are what most take, and an activity goes by its `hid`.
template <class... T> ScriptValue anyOf(const std::any& tag) {
    ScriptValue found = nullptr;
    auto take = [&found](const auto* held) {
        if (held) found = toScript(*held);
    };
    (take(std::any_cast<T>(&tag)), ...);
    return found;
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

// What a yes sets going.
const ScriptShape<Order> orders([](const Order&) -> ScriptValue { return nullptr; },
                                [](const ScriptValue& given) -> Order {
                                    if (given.isNothing()) return {};
                                    return {[](const Callback& yes) { yes(); }, ScriptListener::callback(given)};
                                });

}  // namespace
