// The things of a scene as scripts see them: their properties, such as player.x and animal.isDied, and their functions.
// Functions that have the same name and form in the game are offered in the files of their classes.
#include "animations/AnConst.h"
#include "base/clock.h"
#include "base/lists.h"
#include "base/number.h"
#include "engine/core/Engine3D.h"
#include "engine/effects/EffectUtil.h"
#include "gamedata/MoreUtil.h"
#include "screens/widgets/Color.h"
#include "script/Offer.h"
#include "script/Script.h"
#include "velm/Box.h"
#include "velm/Image.h"
#include "velm/Label.h"
#include "velm/UIMouseMgr.h"
#include "world/entities/ClinetAnimal.h"
#include "world/entities/Pet.h"
#include "world/entities/SmallMaps.h"
#include "world/entities/ThingSprite.h"
#include "world/entities/ThingUtil.h"
#include "world/entities/User.h"
#include "world/map/MapSprite.h"
#include "world/map/MapUtil.h"
#include "world/player/Fight.h"

namespace {

// The key for an id of scripts, such as "1_5k": the type, an underscore and the number.
ThingKey keyOf(const std::string& id) {
    auto type = static_cast<AnKind::Type>(toInt(toNumber(id)));
    return {type, idFromText(std::string_view(id).substr(id.find('_') + 1))};
}

// `thing.sprite` in scripts: the name and the health bar over a thing's head. Its functions do nothing once the thing
// has been deleted.
struct OverHead : Owner {
    explicit OverHead(Thing& thing) : thing(std::static_pointer_cast<Thing>(thing.shared_from_this())) {}
    const std::weak_ptr<Thing> thing;
};
// Calls a function of Thing2d. One that takes a bool gets true if the script leaves the argument out.
template <auto method> constexpr auto over = [](OverHead& head, std::optional<bool> on) {
    auto thing = head.thing.lock();
    if (!thing) return;
    if constexpr (std::is_invocable_v<decltype(method), Thing2d&, bool>) (thing->sprite.*method)(on.value_or(true));
    else (thing->sprite.*method)();
};
constexpr auto showMarks = [](OverHead& head) {
    if (auto thing = head.thing.lock()) thing->showMarks();
};
constexpr auto doNothing = [](OverHead&) {};  // for functions that only other editions of the game have
const OfferMember overHead[] = {
    {"ShowName", over<&Thing2d::ShowName>},
    {"setVisible", over<&Thing2d::setVisible>},
    {"upDateName", over<&Thing2d::upDateName>},
    {"upDateNamePos", over<&Thing2d::upDatePos>},
    {"upDatePos", over<&Thing2d::upDatePos>},
    {"updataBar", over<&Thing2d::updataBar>},
    {"updataNeiGongBar", over<&Thing2d::updataBar>},
    {"ShowBar", over<&Thing2d::updataBar>},
    {"showDesc", doNothing},
    {"showVip", doNothing},
    {"ShowSolVan", doNothing},
    {"ShowCoBrel", doNothing},
    {"upDateVipTiyan", doNothing},
    {"isChiBaoRen", doNothing},
    {"showDiseff", doNothing},
    {"upHeroZhan", over<&Thing2d::upDateName>},
    {"getNameheight",
     [](OverHead& head) {
         auto thing = head.thing.lock();
         return thing ? thing->sprite.getNameheight() : 0;
     }},
    {"showZhenYing", showMarks},
    {"showjuanz", showMarks},
    {"showZhenYingEff",
     [](OverHead& head, std::string name, bool on, double x, double y) {
         if (auto thing = head.thing.lock()) thing->body->addeffBuyName("zhenying", on ? name : "", false, x, y);
     },
     0, 0},
};

constexpr auto directionOf = [](Animal& animal) { return animal.Dir(); };
constexpr auto actionOf = [](Animal& animal) { return animal.Action(); };
template <MulitBody::Slot slot> constexpr auto partOfBody = [](Thing& thing) { return thing.body->getPart(slot); };

// Properties that scripts can only read.
const OfferProperty whatTheyAre[] = {
    {"id", [](Thing& thing) { return SmallMaps::idOf(thing.key); }},
    {"otherId", [](Thing& thing) { return thing.key.id; }},
    {"data", [](Thing& thing) -> const ThingData* { return &thing.data(); }},
    {"body", [](Thing& thing) { return thing.body.get(); }},
    {"muiltBody", [](Thing& thing) { return thing.body.get(); }},
    {"sprite", [](Thing& thing) -> std::shared_ptr<Owner> { return make<OverHead>(thing); }},
    {"CurrPoint", &Thing::CurrPoint},
    {"disposed", [](Thing& thing) { return session<ThingSprite>().getThing(thing.key) != &thing; }},
    {"anData", [](Animal& animal) { return &std::as_const(animal.anData()); }},
    {"usData", [](User& user) -> const AnData* { return &user.usData(); }},
    {"petData", [](Pet& pet) -> const AnData* { return &pet.petData(); }},
    {"isDied", &Animal::isDied},
    {"Action", actionOf},
    {"currAction", actionOf},
    {"direction", directionOf},
    {"Speed", [](Animal& animal) { return animal.anData().spd; }},
    {"firePoint",
     [](Animal& animal) {
         return MapPoint{animal.x(), animal.y()};
     }},
    {"walkEnding", &Animal::walkEnding},
    {"walkingPath", [](Animal& animal) { return animal.animalMove.walkingPath; }},
    {"walkingStepLeft", [](Animal& animal) { return animal.animalMove.walkingStepLeft; }},
    {"moving", [](Animal& animal) { return animal.animalMove.moving; }},
    {"isAttack", [](Animal& animal) { return animal.attack.isAttack(); }},
    {"fightStand", [](Animal& animal) { return animal.Action() == AnConst::TOFIGHT; }},
    {"attackPlaying", [](Animal& animal) { return animal.attack.isPlaying(); }},
    {"lastAtttimer", [](Animal& animal) { return animal.attack.startedAt; }},
    {"isMoints", [](User& user) { return user.usData().mountsid > 0; }},
    {"ClipBody", partOfBody<MulitBody::BODY>},
    {"Clipwuqi", partOfBody<MulitBody::WUQI>},
    {"ClipDunPai", partOfBody<MulitBody::DUNPAI>},
    {"ClipDouLi", partOfBody<MulitBody::DOULI>},
    {"ClipDouli", partOfBody<MulitBody::DOULI>},
    {"owner", &Pet::owner},
};
// Properties that scripts can read and write.
const OfferProperty whereTheyAre[] = {
    {"x", &Thing::x,
     [](Thing& thing, double x) {
         thing.setPlace({x, thing.y()});
     }},
    {"y", &Thing::y,
     [](Thing& thing, double y) {
         thing.setPlace({thing.x(), y});
     }},
    {"Dir", directionOf, [](Animal& animal, int direction) { animal.Dir(direction); }},
    {"alpha",
     [](Thing& thing) {
         const GameClip3D* shown = thing.body->getPart(MulitBody::BODY);
         return shown ? shown->a() : 1;
     },
     [](Thing& thing, double value) {
         thing.body->alpha(value);
         thing.sprite.alpha(value);
     }},
    {"wakuang", [](User& user) { return user.Action() == AnConst::waKuang; }, &User::wakuang},
};

// A node that a script has passed. Empty if the script has passed null.
using Part = std::optional<std::shared_ptr<Node3D>>;
constexpr auto showEffect = [](MulitBody& body, Part effect, bool under) {
    if (effect) body.addeffect(*effect, under);
};
constexpr auto playClip = [](MulitBody& body, std::string name, bool once, bool behind, int direction, int frameTime) {
    return &body.addEffdat(name, once, behind, direction, frameTime);
};
// Scripts write for example: avatar.addeffect(EffectUtil.getEffect("levelup"))
const OfferAs particles[] = {
    {"EffectUtil.getEffect", [](std::string name) -> std::shared_ptr<Owner> { return EffectUtil::getEffect(name); }},
    {"EffectUtil.addEffect",
     [](Node3D* layer, std::string name, double x, double y, double z) -> std::shared_ptr<Owner> {
         auto effect = layer ? EffectUtil::getEffect(name) : nullptr;
         if (effect) {
             effect->setPosition(x, y, z);
             layer->add(effect);
         }
         return effect;
     }},
    {"EffectUtil.addEff", &EffectUtil::addEff},
};
// The functions of things.
const OfferMember whatTheyDo[] = {
    {"isInView", [](Thing& thing) { return ThingSprite::isInview(thing.pathPosition, thing.getRemoveDis()); }},
    {"setPathPosition",
     [](Thing& thing, int x, int y) {
         thing.setPathPosition({x, y});
     }},
    {"setBodyColor", [](Thing& thing, double r, double g, double b) { thing.body->setRGB(r, g, b); }},
    {"restColor",
     [](Thing& thing) {
         thing.body->setRGB(1, 1, 1);
         thing.enterCell(thing.pathPosition);  // calculates its opacity anew: behind a building it is translucent
     }},
    {"setAction", &Animal::setAction, false, nullptr},
    {"addWalkSteps", [](Animal& animal, std::vector<Cell> cells) { animal.addWalkSteps(cells); }},
    {"fly", &Animal::fly, false, AnConst::DOWN},
    {"changeBody", &Animal::changeBody, ""},
    {"canSendTime", [](Animal& animal, int time) { return CacheTimer::time - animal.attack.startedAt >= time; }},
    {"viseff", [](Animal& animal, bool on) { animal.body->visEff(on); }},
    {"set2Dvis",
     [](Animal& animal, bool on) {
         if (!animal.isDied()) animal.sprite.setVisible(on);
     }},
    {"updateBar", [](Animal& animal) { animal.sprite.updataBar(); }},
    {"addUiState",
     [](Animal& animal, Part view, double above) {
         if (!view) return;
         (*view)->y(2 * animal.outline.height + above);
         animal.body->addUi(*view, -2);
     },
     250},
    {"addeffect", [](Animal& animal, Part effect, bool under) { showEffect(*animal.body, effect, under); }, false},
    {"addEffdat",
     [](Animal& animal, std::string name, bool once, int direction, bool behind, int frameTime) {
         return playClip(*animal.body, name, once, behind, direction, frameTime);
     },
     false, -1, false, 0},
};
// Calls the functions of a script's object that follows an animal, its leader: onTargetMoved when the leader makes a
// step, onTargetDead when it dies, and onTargetGone when it is removed.
struct Follower : Owner {
    Follower(Animal& leader, ScriptValue object) : leader(leader), object(std::move(object)) {
        leader.onTargetMoved.add(then([this] { tell("onTargetMoved"); }));
        leader.onTargetDead.add(then([this] { tell("onTargetDead"); }));
        leader.onTargetGone.add(then([this] {
            auto keptAlive = shared_from_this();  // the script may call removeFollower in its onTargetGone
            tell("onTargetGone");
            stop(this->leader, this->object);
        }));
    }
    static void stop(const Animal& leader, ScriptValue object);
    // Calls this function of the script's object, if the object has it.
    void tell(const char* function) const {
        ScriptArgs args{toScript(&leader)};
        ScriptValue follower = object, called = follower.get(function);
        if (called.object()) called.object()->call(follower, args);
    }

    Animal& leader;
    const ScriptValue object;
};
struct Followers : Owner {
    std::vector<std::shared_ptr<Follower>> followers;
};
void Follower::stop(const Animal& leader, ScriptValue object) {
    auto isMeant = [&](const std::shared_ptr<Follower>& follower) {
        return &follower->leader == &leader && follower->object.looselyEquals(object);
    };
    drop(session<Followers>().followers, isMeant);
}
const OfferMember following[] = {
    {"addFollower",
     [](Animal& leader, ScriptValue object) {
         Follower::stop(leader, object);
         session<Followers>().followers.push_back(make<Follower>(leader, object));
     }},
    {"removeFollower", [](Animal& leader, ScriptValue object) { Follower::stop(leader, object); }},
    {"notifyFollowers", [](Animal& leader) { leader.onTargetMoved.send("step of a leader", leader.key.id); }},
};
// The functions of `thing.body`.
const OfferMember bodies[] = {
    {"getPart",
     [](MulitBody& body, uint32_t slot) {
         return slot <= MulitBody::DOULI ? body.getPart(static_cast<MulitBody::Slot>(slot)) : nullptr;
     }},
    {"setAction", &MulitBody::setAction, false, nullptr},
    {"setDir", &MulitBody::setDir},
    {"setFarmeSpeed", &MulitBody::setFarmeSpeed},
    {"setStop", &MulitBody::setStop},
    {"setRGB", &MulitBody::setRGB},
    {"visEff", &MulitBody::visEff},
    {"changeClipYing", &MulitBody::changeClipYing},
    {"chengeTitle", &MulitBody::chengeTitle},
    {"setTitleVis", &MulitBody::setTitleVis},
    {"updateTitlePos", &MulitBody::updateTitlePos},
    {"addeffect", showEffect, false},
    {"addclipeff",
     [](MulitBody& body, Part effect, bool behind) {
         if (effect) body.addclipeff(*effect, behind);
     },
     false},
    {"addEffdat", playClip, true, false, -1, 80},
    {"addeffBuyName",
     [](MulitBody& body, std::string key, std::string id, bool on, bool, std::optional<MapPoint> middle, bool below) {
         MapPoint from = middle.value_or(MapPoint());
         body.addeffBuyName(key, on ? id : "", below, from.x, from.y);
     },
     true, false, nullptr, false},
    {"addUi",
     [](MulitBody& body, Part view, double scaleY) {
         if (view) body.addUi(*view, scaleY);
     },
     -2},
};

// Adds a character whom only this client knows, and returns him. A character of the kind C_PET accompanies the player,
// all others stand on the cell.
constexpr auto addClientAnimal = [](ThingSprite& things, int32_t cid, Cell cell, AnKind::Kind kind,
                                    int32_t faction) -> Animal* {
    auto& pets = session<ClientPets>();
    if (kind == AnKind::C_PET) {
        pets.addClientAnimal(cid);
        auto companions = ThingUtil::getThingsByKind(kind);
        // All companions have just been created anew, and the last one has the highest id.
        auto newest = std::ranges::max_element(companions, {}, [](const Thing* pet) { return pet->key.id; });
        return newest == companions.end() ? nullptr : static_cast<Animal*>(*newest);
    }
    auto data = pets.record(cid, cell, kind);
    data->faction = faction;
    return &things.addAnimal(data);
};

// Copies these fields from a record of a script into `data`. Fields that the script has left empty keep their values.
template <auto... fields, class T> void take(const ScriptValue& record, T& data) {
    auto copy = [&record](std::string_view name, auto& field) {
        ScriptValue given = record.get(std::string(name));
        if (given.truthy()) field = fromScript<std::remove_reference_t<decltype(field)>>(given);
    };
    (copy(::nameOf<fields>(), data.*fields), ...);
}
// Creates the data of a character from a record of a script, such as `new NpcData()`. Everything that the script has
// left empty comes from the character's row in the table "robot".
template <class T> std::shared_ptr<T> dataFrom(const ScriptValue& record) {
    if (!record.object()) shapes::wrong(record, "a record");
    auto data = std::make_shared<T>();
    take<&AnData::cid>(record, *data);
    MoreUtil::robot(*data, false);
    take<&AnData::id, &AnData::kind, &AnData::nickname, &AnData::gender, &AnData::faction, &AnData::px, &AnData::py,
         &AnData::dir, &AnData::lvl, &AnData::hp, &AnData::maxhp, &AnData::spd>(record, *data);
    data->maxhp = std::max({data->hp, data->maxhp, int64_t{1}});
    if (!data->hp) data->hp = data->maxhp;
    return data;
}

// Adds a thing that isn't alive: a plant, an item on the ground or a wall of fire. `add` is the function of ThingSprite
// for it.
template <auto add> constexpr auto addLifeless = [](ThingSprite& things, ScriptValue record) {
    if (!record.object()) shapes::wrong(record, "a record");
    auto data = std::make_shared<ThingData>();
    take<&ThingData::id, &ThingData::cid, &ThingData::nickname, &ThingData::px, &ThingData::py, &ThingData::index,
         &ThingData::actiontype, &ThingData::pickID, &ThingData::time>(record, *data);
    (things.*add)(data);
    return ThingUtil::getThingById(data->id);
};

// All things of one kind in the scene.
template <AnKind::Kind kind> constexpr auto all = [](ThingSprite&) { return ThingUtil::getThingsByKind(kind); };
const OfferProperty inTheScene[] = {
    {"things", [](ThingSprite&) { return Script::getDef("ThingMap"); }},
    {"thingList", &ThingSprite::thingList},
    {"exits", all<AnKind::EXIT>},
    {"shibeiArr", all<AnKind::SHIBEI>},
    {"player", [](ThingSprite& things) -> Thing* { return things.player(); }},
    // The position of the map relative to the screen.
    {"x", [](ThingSprite&) { return session<MapSprite>().mapMove.view().x; }},
    {"y", [](ThingSprite&) { return session<MapSprite>().mapMove.view().y; }},
};
// The layer for texts and pictures of scripts that lie on the map and move with it.
struct CellCanvas : Box {
    void start() override {
        mouseEnabled = mouseChildren = false;
        BasicEngine3D::current->newui.add(std::static_pointer_cast<GameObject3D>(self()));
        session<MapSprite>().mapMove.lay(self());
    }
};
constexpr auto addToMap = [](ThingSprite&, Part view) {
    if (view) session<CellCanvas>().addChild(*view);
};
const OfferAs canvas("MapSprite.cellCanvas", Told{[]() -> Owner* { return &session<CellCanvas>(); }});
using Effect3D = std::optional<std::shared_ptr<GameObject3D>>;
const OfferMember sceneOfThings[] = {
    {"addTexteff", addToMap},
    {"addChild2D", addToMap},
    {"getThing",
     [](ThingSprite& things, AnKind::Type type, int64_t id) {
         return things.getThing({type, id});
     }},
    {"isInview",
     [](ThingSprite&, Cell cell, int range, int rows) {
         return MapUtil::isNotRemoveSc() || MapUtil::isInview(cell, range, rows ? rows : range);
     },
     0},
    {"delAnimal", [](ThingSprite& things, int64_t id, int) { things.delAnimal(id); }, 0},
    {"removeThing",
     [](ThingSprite& things, Thing* thing, int) {
         if (thing && thing != things.player()) things.removeThing(*thing);
     },
     0},
    {"thingMove",
     [](ThingSprite& things, int64_t id, std::vector<Cell> path, int speed) { things.thingMove(id, path, speed); }},
    {"playUserLianZhi", &ThingSprite::playUserLianZhi},
    {"updateInViewState", &ThingSprite::updateInViewState},
    {"visExit", &ThingSprite::visExit},
    {"visTolveKexit", &ThingSprite::visTolveKexit},
    {"addeff",
     [](ThingSprite&, Effect3D effect, bool isOver) {
         if (effect) (isOver ? BasicEngine3D::current->eff3d : BasicEngine3D::current->eff3d0).add(*effect);
     },
     false},
    {"addChildObj",
     [](ThingSprite&, Effect3D effect) {
         if (effect) BasicEngine3D::current->root3d.add(*effect);
     }},
    {"addEffdat",
     [](ThingSprite& things, std::string name, double x, double y, bool once, bool isUnder, int direction) {
         return &things.addEffdat(name, {x, y}, once, isUnder, direction);
     },
     false, false, -1},
    {"addUI",
     [](ThingSprite&, Effect3D effect) {
         if (effect) BasicEngine3D::current->ui.add(*effect);
     }},
    {"addClientAnimal", addClientAnimal, 0},
    {"addAnimal",
     [](ThingSprite& things, ScriptValue record) {
         auto data = dataFrom<AnData>(record);
         if (data->kind != AnKind::NPC) data->kind = AnKind::MONSTER;
         things.addAnimal(data);
         return ThingUtil::getThingById(data->id);  // the player himself, if the script has used his id
     }},
    {"addUser",
     [](ThingSprite& things, ScriptValue record) {
         auto data = dataFrom<UsData>(record);
         take<&UsData::familyName, &UsData::vip, &UsData::fightState>(record, *data);
         things.addUser(data);
         return ThingUtil::getThingById(data->id);
     }},
    {"addPet",
     [](ThingSprite& things, ScriptValue record) {
         auto data = dataFrom<PetData>(record);
         take<&PetData::PetType, &PetData::ownerId, &PetData::ownerName, &PetData::sid>(record, *data);
         data->kind = AnKind::PET;
         things.addPet(data);
         return ThingUtil::getThingById(data->id);
     }},
    {"addPro", addLifeless<&ThingSprite::addPro>},
    {"addToolThing", addLifeless<&ThingSprite::addToolThing>},
    {"addhuoThing", addLifeless<&ThingSprite::addhuoThing>},
    {"removeClientAnimal", [](ThingSprite&) { session<ClientPets>().removeClientAnimal(); }},
};

// The layers of the picture, from the ground up. Scripts write for example: GlobalVar.engine.ui.addChild(rain). They
// get a node of their own inside the layer, so that they can't change the nodes of the game. The node is created at the
// first call, and again when the game has cleared the layer.
template <auto layer> Node3D* nodeForScripts() {
    static std::weak_ptr<GameObject3D> lastNode;
    auto node = lastNode.lock();
    if (!node || !node->parent()) {
        node = make<GameObject3D>();
        lastNode = node;
        (BasicEngine3D::current->*layer).add(node);
    }
    return node.get();
}
const OfferAs layers[] = {
    {"BasicEngine3D.rootbg", Told{nodeForScripts<&BasicEngine3D::rootbg>}},
    {"BasicEngine3D.rootmap", Told{nodeForScripts<&BasicEngine3D::rootmap>}},
    {"BasicEngine3D.eff3d0", Told{nodeForScripts<&BasicEngine3D::eff3d0>}},
    {"BasicEngine3D.root3d", Told{nodeForScripts<&BasicEngine3D::root3d>}},
    {"BasicEngine3D.eff3d", Told{nodeForScripts<&BasicEngine3D::eff3d>}},
    {"BasicEngine3D.screen", Told{nodeForScripts<&BasicEngine3D::screen>}},
    {"BasicEngine3D.ui", Told{nodeForScripts<&BasicEngine3D::ui>}},
    {"BasicEngine3D.top3d", Told{nodeForScripts<&BasicEngine3D::top3d>}},
    {"BasicEngine3D.newui", Told{nodeForScripts<&BasicEngine3D::newui>}},
    {"BasicEngine3D.newui2", Told{nodeForScripts<&BasicEngine3D::newui2>}},
    {"ThingSprite.root3d", Told{nodeForScripts<&BasicEngine3D::root3d>}},
    {"GlobalVar.engine", Told{[] { return Script::getDef("BasicEngine3D"); }}},
};

Thing* getThing(AnKind::Type type, int64_t id) { return session<ThingSprite>().getThing({type, id}); }
const ThingData* getDataById(int64_t id) {
    const Thing* thing = ThingUtil::getThingById(id);
    return thing ? &thing->data() : nullptr;
}
// Creates the symbol for a thing on a small map: a dot in the colour of its kind, with the name above it unless that is
// empty.
std::shared_ptr<Owner> getShap(int32_t kind, std::string name) {
    constexpr int32_t chest = 100;  // a kind that only scripts use
    constexpr const char *blue = "lan", *red = "hong", *green = "lv", *purple = "zi";
    static const std::map<int32_t, std::string> skins = {{AnKind::PLAYER, "myjiantou"},
                                                         {AnKind::NPC, green},
                                                         {AnKind::PET, purple},
                                                         {AnKind::USER, blue},
                                                         {AnKind::EXIT, "chukou"},
                                                         {chest, "xiaobaoxiang"},
                                                         {0, blue}};
    auto mark = make<Box>();
    mark->mouseEnabled = mark->mouseChildren = false;
    auto skin = skins.find(kind);
    Image& icon = mark->addChild<Image>("png.comp." + (skin == skins.end() ? red : skin->second));
    icon.name = "icon";
    icon.offsetX(.5);
    icon.offsetY(.5);
    if (name.empty()) return mark;
    Label& label = mark->addChild<Label>(name);
    label.color(Color::GREEN);
    label.size(16);
    label.setPosition(-label.textWidth() / 2, -25);
    return mark;
}
const Offer<getDataById, getShap> utilities("ThingUtil");
int count() {
    int things = 0;
    session<ThingSprite>().eachThing([&](Thing&) { ++things; });
    return things;
}
const OfferAs lookups[] = {
    {"MapSprite.hitThing",
     [](const Thing* thing) {
         return thing && thing->hoverTest(session<MapSprite>().getClickPoint(UIMouseMgr::place(UIMouseMgr::last)));
     }},
    {"Thing.STEPS", &MapUtil::STEPS},
    {"ClinetAnimal.AnimalArr", Told{[] { return ThingUtil::getThingsByKind(AnKind::C_PET); }}},
    {"ThingUtil.getExitById", [](int64_t id) { return getThing(AnKind::T_EXIT, id); }},
    {"ThingUtil.getAnDataById",
     [](int64_t id) -> const AnData* {
         const Animal* animal = ThingUtil::getAnimalById(id);
         return animal ? &animal->anData() : nullptr;
     }},
    {"ThingUtil.getNameById",
     [](int64_t id) -> std::optional<std::string> {
         const ThingData* data = getDataById(id);
         return data ? std::optional(data->nickname) : std::nullopt;
     }},
    {"ThingUtil.getMonster",
     [](std::string cid, bool all) { return fight().prey(all || cid == "all" ? 0 : toInt(toNumber(cid))); }, false},
    {"ThingUtil.getProBase", [](std::optional<int32_t> cid) { return ThingUtil::getProBase(cid.value_or(0)); }},
    {"ThingUtil.OnlyshowName", [](const ThingData* thing) { return thing && ThingUtil::OnlyshowName(*thing); }},
    {"ThingUtil.getThings", [] { return Script::getDef("ThingMap"); }},
    {"ThingMap.get", [](std::string id) { return session<ThingSprite>().getThing(keyOf(id)); }},
    {"ThingMap.getListByKind", ThingUtil::getThingsByKind},
    {"ThingMap.getByName", ThingUtil::getThingByName},
    {"ThingMap.length", Told{count}},
    {"ThingMap.size", Told{count}},
    {"ThingMap.eachValue",
     [](ScriptValue f) {
         session<ThingSprite>().eachThing([&](Thing& thing) {
             ScriptArgs args{toScript(&thing)};
             if (f.object()) f.object()->call({}, args);
         });
     }},
};

}  // namespace
