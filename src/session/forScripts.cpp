// Gives downloaded scripts access to the session: to events about the player and the scene, and to fields of
// "GlobalVar" and "MainSprite".
#include "base/maps.h"
#include "combat/events.h"
#include "combat/FightControl.h"
#include "combat/Gathering.h"
#include "combat/HookDataControl.h"
#include "combat/messages.h"
#include "config/GlobalVar.h"
#include "config/ServerConfig.h"
#include "config/Setting.h"
#include "gamedata/Battlefield.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/events.h"
#include "gamedata/GameStatic.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/ItemUses.h"
#include "gamedata/Mall.h"
#include "gamedata/OwnTitles.h"
#include "gamedata/rowIds.h"
#include "gamedata/Scenes.h"
#include "gamedata/SequenceUtil.h"
#include "gamedata/Tower.h"
#include "gamedata/UserData.h"
#include "net/ScriptRows.h"
#include "screens/panels/UIopenManager.h"
#include "script/KeptRecord.h"
#include "script/Offer.h"
#include "script/registry.h"
#include "script/Script.h"
#include "script/ScriptDetails.h"
#include "session/hud/events.h"
#include "session/hud/HudModes.h"
#include "session/MainControl.h"
#include "session/MainSprite.h"
#include "velm/App.h"
#include "velm/DialogManager.h"
#include "velm/UILayout.h"
#include "world/DisplaySettings.h"
#include "world/entities/events.h"
#include "world/entities/FightPlay.h"
#include "world/entities/SceneEffect.h"
#include "world/entities/ThingSprite.h"
#include "world/entities/User.h"
#include "world/events.h"
#include "world/map/MapData.h"
#include "world/map/MapUtil.h"
#include "world/notices/events.h"
#include "world/notices/messages.h"
#include "world/player/events.h"
#include "world/player/FuzhuDatacontrol.h"
#include "world/replication/events.h"

namespace {

// The scene that the player is about to enter. Scripts that listen to "mapChange" ask about that one, not about the
// scene that he leaves.
struct NextScene : Owner {
    // Stays 0 until the first mapChange of the session, so isKuaFu and
    // GlobalVar.isDifferentiateTeam ask about scene 0 before that.
    int32_t id = 0;
    NextScene() {
        addEvent(Events::mapChange, [this](int32_t scene) { id = scene; });
    }
};
const Controller<NextScene> nextScene;
// Asks about the scene that NextScene has noted. MapUtil::isKuaFu() without an argument would not
// do for scripts that react to "mapChange".
bool isKuaFu() { return MapUtil::isKuaFu(session<NextScene>().id); }

// Tells scripts only when the player crosses between the two kinds of scene. Going from an
// ordinary scene to a KuaFu one gives false, coming back gives true, and moving between two scenes
// of the same kind gives no value.
const ScriptNews<bool> comesHome("MobileKuaFu", Events::mapChange, [](int32_t scene) -> std::optional<bool> {
    bool isAbroad = MapUtil::isKuaFu(scene);
    // This relies on MapUtil::isKuaFu() still answering for the scene that is being left. If it
    // answered for the new one, both sides would be equal and no crossing would be noticed.
    if (isAbroad == MapUtil::isKuaFu()) return {};
    return !isAbroad;
});
// The scene comes from the event itself. MAP_MOFANGBOSS gives no news, even if isMofang holds for
// it.
const ScriptNews<> entersFloor("mafangmidatanext", Events::minmapChangeid,
                               [](int32_t scene) { return MapUtil::isMofang(scene) && scene != MAP_MOFANGBOSS; });
const ScriptNews<> otherSkills("setskilllist", Events::upPlayerfun);
const ScriptNews<> prestige("playerChangeDouLi", Events::upshengwangshowtishi);
// The value is false at every change, and what playervipchange itself carries is not handed on.
const ScriptNews<bool> otherVip("changeVipMeiRiLiBaoState", Events::playervipchange,
                                [] { return std::optional(false); });
// Levels gained once trangeLvl is 1 or more are not told to scripts.
const ScriptNews<> rises("uplevelgift_info", Events::playerlvlup, [] { return myself().trangeLvl < 1; });

const ScriptNews<> merges("up_herohetidata", {heroPauseChanged});
const ScriptNews<int32_t> treasures("RETURN_DABAO_INFO", {Incoming(Events::REQ_DABAO_INFO)});
const ScriptNews<std::vector<BattleRank>> contest(
    "s_shuiyuzhenlistdatas", newBattleRanks, [](const BattleRanks& list) -> std::optional<std::vector<BattleRank>> {
        // The present scene counts here, not the one in NextScene. In MAP_ZHENGFENG an empty
        // ranking is still handed on as an empty list, while elsewhere there is no value at all.
        if (MapUtil::here() != MAP_ZHENGFENG) return {};
        return list.ranks;
    });

// Adds a field to "GlobalVar", where scripts find values of the whole game. Features add fields there, too.
void offer(std::string_view name, auto shown) { OfferAs("GlobalVar." + std::string(name), shown); }
// Adds a field to "GlobalVar" that scripts can also write. The game then uses the new value.
template <auto place> void offerBoth() {
    // Returns a reference, so that the same function serves to find the type and to assign. For a
    // member pointer the object is looked up at each call, so a write reaches the object that
    // exists then. A pointer to a static variable is simply followed.
    auto at = []() -> auto& {
        if constexpr (std::is_member_pointer_v<decltype(place)>) return ScriptOffers::objectOf(place).*place;
        else return *place;
    };
    using T = std::remove_cvref_t<decltype(at())>;
    // Makes two entries, one for reading and one with "=" added for writing. If nameOf gives
    // "returnRole", they are "GlobalVar.returnRole" and "GlobalVar.returnRole=".
    offer(nameOf<place>(), place);
    offer(std::string(nameOf<place>()) + "=", [at](T value) { at() = value; });
}

// Fields of "GlobalVar" and the classes that they stand for.
constexpr std::pair<std::string_view, const char*> stores[] = {
    {"mapSprite", "MapSprite"},
    {"thingMap", "ThingMap"},
    {"fight", "FightControl"},
    {"fightPlay", "FightPlay"},
    {"itemManagr", "ItemDataManager"},
    {"coolManager", "CoolManager"},
    {"keyControl", "KeyboardControl"},
    {"tolvek", "TolVeK"},
    {"_tolvek", "TolVeK"},
    {"zeroClear", "ZeroClear"},
};
// These names are looked up with the session's getInstanceScript, whereas those in `stores` go
// through Script::getDef. A new name has to go into the table whose lookup knows it.
constexpr std::pair<std::string_view, std::string_view> parts[] = {
    {"mainSprite", "MainSprite"}, {"zhukong", "MZhuKong3D"}, {"mskill3Ds", "MSkill3D"}, {"thingSprite", "ThingSprite"}};
using Fuzhu = FuzhuDatacontrol;
// The left side is the name in scripts, the right side the setting it stands for. Both reading and
// writing go straight to FuzhuDatacontrol, so no second copy of the setting is kept here.
constexpr std::pair<std::string_view, Fuzhu::Sight> sights[] = {
    {"otherBody", Fuzhu::others},    {"isFimely", Fuzhu::guildMates},   {"isShowMosters", Fuzhu::monsters},
    {"isShowChibang", Fuzhu::wings}, {"isTejie", Fuzhu::effects},       {"ZhenPing", Fuzhu::shaking},
    {"isCheng", Fuzhu::titles},      {"isShowPets", Fuzhu::companions},
};
using Slots = SequenceUtil;
// Scripts can read these fields but get no "=" entry for them. The container is fetched anew at
// each read.
constexpr std::pair<std::string_view, Slots::Container> containers[] = {
    {"arrGem", Slots::sZhenbao},      {"arrhun", Slots::hunshi},     {"arrhun_ny", Slots::nybaoshi},
    {"arrShi", Slots::shizhuang},     {"arrYuanBag", Slots::YuanXQ}, {"arrBaozang", Slots::sbaozang},
    {"arrhunbag", Slots::hunshicang},
};
// The constant exists only so that its initializer runs once while the program starts. The tables
// above are constexpr and therefore ready by then.
const bool areOffered = [] {
    // The lambdas capture store, part, what and container by value, because they are called long
    // after these loops have ended. For the same reason the lookups stand inside the lambdas: at
    // this point, during static initialization, there is no session to ask.
    for (auto [name, store] : stores) offer(name, Told{[store] { return Script::getDef(store); }});
    for (auto [name, part] : parts) offer(name, Told{[part] { return session().getInstanceScript(part); }});
    for (auto [name, what] : sights) {
        offer(name, Told{[what] { return Fuzhu::isShown(what); }});
        offer(std::string(name) + "=", [what](bool on) { Fuzhu::show(what, on); });
    }
    for (auto [name, container] : containers)
        offer(name, Told{[container] { return session<ItemDataManager>().getContainer(container); }});
    offerBoth<&GlobalVar::returnRole>();
    offerBoth<&GlobalVar::returnXuanFu>();
    offerBoth<&SceneEffect::isSeteff>();
    offerBoth<&ThingSprite::thingSpvis>();
    offerBoth<&FightPlay::isShowSkill>();
    offerBoth<&FightPlay::isDatEff>();
    // shenweiBoss and shouweiBoss are different fields in different classes, although their names
    // look almost alike.
    offerBoth<&HookDataControl::shenweiBoss>();
    offerBoth<&FightControl::shouweiBoss>();
    offerBoth<&GameStatic::hongbaoIndex>();
    offerBoth<&GameStatic::Hangjieshu>();
    return true;
}();

// How often the player has drunk from a magic bottle today.
ItemUses::Drunk drunk(ItemUses::Bottle type) { return valueIn(*session<ItemUses>().drunk, type); }
// Tests whether there is an entry, not whether its count is 0. A bottle with an entry whose times
// is 0 is no longer untouched, so this can't be replaced by drunk(type).times == 0.
bool isUntouched(ItemUses::Bottle type) { return !session<ItemUses>().drunk->contains(type); }
// The record of a bottle. Scripts get an empty record if the player has no such bottle.
template <auto bottle> ScriptValue recordOfBottle() {
    // `bottle` is a pointer to a member of ItemUses, so one template serves all kinds of bottle
    // and each instance is a plain function that Told can hold.
    const auto& record = session<ItemUses>().*bottle;
    // The empty record is made anew for each call, so what a script writes into it doesn't turn up
    // in a later read.
    return record ? toScript(record) : ScriptValue(std::make_shared<ScriptMap>());
}
// The records of the places where equipment is worn. The highest level that they can be enhanced to is added.
template <auto places> ScriptValue enhancedPlaces() {
    ScriptValue records = toScript(session<ItemDataManager>().*places);
    // The number of entries under "rafine" serves as the highest level: 20 entries give 20. Longer
    // tables thus raise the limit without a change here.
    auto highestLevel = static_cast<double>(table("part_refine")["rafine"].size());
    ScriptDetails::each(records, [highestLevel](ScriptObject& place, int) { place.set("maxReglvl", highestLevel); });
    return records;
}
// The fields ending in ci or vipci are counts, and those ending in First or first tell whether the
// bottle is untouched. zhishengGVo and zhisheTishi give the same record under two names.
const OfferAs bottles[] = {
    {"GlobalVar.exp_ci", Told{[] { return drunk(ItemUses::Experience).times; }}},
    {"GlobalVar.exp_vipci", Told{[] { return drunk(ItemUses::Experience).paid; }}},
    {"GlobalVar.exp_First", Told{[] { return isUntouched(ItemUses::Experience); }}},
    {"GlobalVar.nei_ci", Told{[] { return drunk(ItemUses::Inner).times; }}},
    {"GlobalVar.nei_vipci", Told{[] { return drunk(ItemUses::Inner).paid; }}},
    {"GlobalVar.nei_first", Told{[] { return isUntouched(ItemUses::Inner); }}},
    {"GlobalVar.zhi_ci", Told{[] {
         // This count comes from the bottle's own record, unlike exp_ci and nei_ci, which are read
         // from `drunk`. Without a record there is nothing to pass to today(), so the count is 0.
         const auto& uses = session<ItemUses>();
         return uses.zhishengGVo ? uses.today(*uses.zhishengGVo) : 0;
     }}},
    {"GlobalVar.zhi_first", Told{[] { return isUntouched(ItemUses::ZhiShen); }}},
    {"GlobalVar.chaojiVo", Told{recordOfBottle<&ItemUses::chaojiVo>}},
    {"GlobalVar.chaojiNeiGVo", Told{recordOfBottle<&ItemUses::chaojiNeiGVo>}},
    {"GlobalVar.zhishengGVo", Told{recordOfBottle<&ItemUses::zhishengGVo>}},
    {"GlobalVar.zhisheTishi", Told{recordOfBottle<&ItemUses::zhishengGVo>}},
};

// The state of the tower, as scripts see it.
struct TowerRecord {
    // The order matters: GlobalVar.tongguan fills this struct by position, and because these five
    // are all int32_t, two swapped fields would still compile.
    int32_t dangguan, maxGuan, jointime, guaiwu, saodang;
    std::vector<int32_t> arrkeji;
};
// A function for scripts that sends an event.
template <class... T> auto raises(EventOf<T...> event) {
    // The parameters of the returned function are those of the event, so an EventOf<bool> becomes
    // a function that takes one bool. The event is captured by value because the function outlives
    // this call.
    return [event](T... values) { SendEvent(event, values...); };
}
// Told marks a function that is run to get the value of a field. A name that ends in "=" takes the
// value that a script writes to the field.
const OfferAs blackboard[] = {
    {"GlobalVar.top", Told{[] { return &App::dialog->getTopBox(); }}},
    {"GlobalVar.player", Told{[]() -> User* { return session<ThingSprite>().player(); }}},
    {"GlobalVar.isLvl", Told{[] { return myself().lvl; }}},
    {"GlobalVar.chuanghui", &UserData::foundsGuild},
    {"GlobalVar.caiji", Told{[] { return session<Gathering>().isOn(); }}},
    {"GlobalVar.dir", Told{[] {
         // Inside the game 0 means that no direction is aimed at, but scripts expect -1 for that.
         // Writing goes the other way through the clamp below: -1 becomes 0, 3 stays 3 and 12
         // becomes 8.
         int32_t aimed = session<FightControl>().aimedDir;
         return aimed ? aimed : -1;
     }}},
    {"GlobalVar.dir=", [](int32_t aimed) { session<FightControl>().aimedDir = std::clamp(aimed, 0, 8); }},

    {"GlobalVar.isOpenModule", Told{&UIopenManager::isOpenModule}},
    {"GlobalVar.isJingJian", Told{[] { return session<HudModes>().mode().isJingJian; }}},
    {"GlobalVar.isIntoFuBen", Told{[] { return session<HudModes>().mode().isIntoFuBen; }}},
    {"GlobalVar.isJingJian=", raises(Events::MobileJingJianMoShi)},
    {"GlobalVar.isIntoFuBen=", [](bool on) { SendEvent(Events::MobileIntoFuBenJingJian, on); }},
    {"GlobalVar.isKuaFu", Told{&isKuaFu}},
    {"GlobalVar._isKuaFu", Told{&isKuaFu}},
    {"GlobalVar.isDifferentiateTeam", Told{[] { return session<NextScene>().id == Map_SangShi1; }}},
    {"GlobalVar.tongtiantaLvl", Told{[] { return MapUtil::getScene(MAP_TONGTIAN).i("lvl", 90); }}},

    {"GlobalVar.FPSmodel", Told{&DisplaySettings::getFps}},
    {"GlobalVar.FPSmodel=", &DisplaySettings::setFps},
    {"GlobalVar.isShowScene", &ThingSprite::isShowScene},
    {"GlobalVar.isShowScene=", &DisplaySettings::setShowSceneEff},
    {"GlobalVar.JiaoYiBoo", Told{[] { return Setting::deal == 1; }}},
    {"GlobalVar.JiaoYiBoo=",
     [](bool on) {
         // The bool is stored as 1 or 0, which fits the comparison with 1 in the getter above. It
         // has to be set before s_xitong is sent, so that whoever handles the event finds the new
         // value.
         Setting::deal = on;
         SendEvent(Events::s_xitong);
     }},

    {"GlobalVar.zhanChangObj", Told{[] {
         const auto& battle = session<Battlefield>();
         // Until the battle has been told, scripts get no value, so they can't mistake the initial
         // phase for a real one.
         return battle.isTold() ? std::optional(battle.phase) : std::nullopt;
     }}},
    {"GlobalVar.zhanchangArr", &Battlefield::ranks},
    {"GlobalVar.lcgongxianArr", &Battlefield::contributions},
    {"GlobalVar.tongguan", Told{[] {
         const auto& tower = session<Tower>();
         // The values follow the order of the fields in TowerRecord. dangguan comes from MapData,
         // the other five from Tower.
         TowerRecord now{
             session<MapData>().dangguan, tower.maxGuan, tower.jointime, tower.guaiwu, tower.saodang, tower.arrkeji};
         // Puts a record changed by a script back where its values came from. A new field has to
         // be added in three places: in TowerRecord, in the braces above and here. Otherwise a
         // script's change to it would be lost.
         return kept(now, [](const TowerRecord& state) {
             // Looked up again because the lambda captures nothing, and not const as above because
             // it is written to.
             auto& tower = session<Tower>();
             session<MapData>().dangguan = state.dangguan;
             tower.maxGuan = state.maxGuan;
             tower.jointime = state.jointime;
             tower.guaiwu = state.guaiwu;
             tower.saodang = state.saodang;
             tower.arrkeji = state.arrkeji;
         });
     }}},

    {"GlobalVar.EquptPartArr", Told{enhancedPlaces<&ItemDataManager::EquptPartArr>}},
    {"GlobalVar.NYEquiptPart", Told{enhancedPlaces<&ItemDataManager::heroPartArr>}},
    {"GlobalVar.TeJieDatarr", Told{[] {
         // Only the ids, in the order of OwnTitles::all. Scripts that need the whole entries read
         // TeJieTimeData instead.
         std::vector<int32_t> ids;
         for (const OwnTitle& title : session<OwnTitles>().all) ids.push_back(title.id);
         return ids;
     }}},
    {"GlobalVar.TeJieTimeData", &OwnTitles::all},
    {"GlobalVar.shangGanBoo", &Mall::wasThere},
    {"GlobalVar.shangGanBoo=", [](bool there) { session<Mall>().wasThere = there; }},
    {"GlobalVar.xianshiArr", Told{[] {
         // Turns pairs of id and count into a list of objects: item 7 with 3 left becomes {"cid":
         // 7, "num": 3}. With no limited items the list is empty, not null.
         Value left = Value::list();
         for (auto [cid, count] : session<Mall>().limited) left.push(Value::object({{"cid", cid}, {"num", count}}));
         return left;
     }}},
};
const Offer<&GlobalVar::severObj, &MapData::sceneReady, &ThingSprite::showRange, &ThingSprite::disposeRange,
            &ServerConfig::connetNum, &MainControl::JingYingMoster, &Battlefield::shaluIntegral,
            &GameStatic::chongzhiNum>
    others("GlobalVar");

// The parts of the main screen, which scripts find as GlobalVar.mainSprite.newYouShan and so on.
constexpr std::pair<std::string_view, std::string_view> screenParts[] = {
    {"menu", "MZhuKong3D"},
    {"minmap", "MinMap3d"},
    {"newYouShan", "NewYouShangView"},
    {"mobileSkill", "MSkill3D"},
    {"task", "MobileTaskView"},
    {"taskView", "MobileTaskView"},
    {"bagOpen", "BagOpenView"},
    {"menuLiao", "MenuLiaotianView"},
    {"gamepid", "GamePidView"},
    {"bossView", "MbossShow3DView"},
    {"otherView", "Mother3DView"},
    {"pkdaojishi", "NpcPkdaojishi"},
    {"role", "MRoleView3D"},
    {"kaiqi", "KaiQiYouView"},
    {"channeList", "MliaotianList"},
    {"zuoshangView", "MobileZuoShangTiShi3DView"},
    {"superVippa", "SuperVipView"},
    {"severoll3D", "SeverRollView3D"},
    {"isHdView", "NpcYouDi"},
    {"taskButPane", "TaskButtonPanel"},
    {"receivePrompt", "MobileReceivePromptView"},
    {"cangbaopan", "XinCangBaoTuView"},
    {"cangbaoBtn", "YinCangBaoBtn"},
    {"zhaojibanZ", "HHZhaoJiView"},
    {"map", "MapSprite"},
    {"control", "MainControl"},
};
const bool areParts = [] {
    // Several names may lead to one class, as task and taskView do. The part is looked up when a
    // script reads the field, so the order in which parts are made doesn't matter here.
    for (auto [name, part] : screenParts)
        OfferAs("MainSprite." + std::string(name), Told{[part] { return session().getInstanceScript(part); }});
    return true;
}();
// The part is a template argument so that each instance is a plain function with a single bool,
// which is how scripts call it.
template <Hud part> void shows(bool on) { session<HudModes>().show(part, on); }
// Entries without Told are functions that scripts call, not fields that they read.
const OfferAs screen[] = {
    {"MainSprite.role_visible", shows<Hud::Portrait>},
    {"MainSprite.visBag", shows<Hud::Bag>},
    {"MainSprite.liaotian_visible", shows<Hud::Chat>},
    {"MainSprite.youshang_visible", shows<Hud::Activities>},
    {"MainSprite.xiaoditu_visible", shows<Hud::Minimap>},
    {"MainSprite.zuoshantishi_visible", shows<Hud::Goal>},
    {"MainSprite.getPidIndex", &DisplaySettings::getPidIndex},
    {"MainSprite.setPidIndex", &DisplaySettings::setPidIndex},
    {"MainSprite.getShowSceneEff", &DisplaySettings::getShowSceneEff},
    {"MainSprite.setShowSceneEff", &DisplaySettings::setShowSceneEff},
    {"MainSprite.changeRun_num", &DisplaySettings::changeRun_num},
    {"MainSprite.setFps", &DisplaySettings::setFps},
    {"MainSprite.getOff", &UILayout::getOff},
    {"MainSprite.iS_Teshu", &MapUtil::iS_Teshu},
    {"MainSprite.isArrId", [] { return rowIds(table("loop_boss")); }},
    {"MainSprite.isMapId",
     [] {
         // Walks the same rows in the same order as MainSprite.isArrId, so the entry at a given
         // index in one list belongs to the same index in the other. Scenes that occur in several
         // rows are therefore kept several times.
         std::vector<int32_t> scenes;
         for (int32_t id : rowIds(table("loop_boss"))) scenes.push_back(table("loop_boss")[id].i("enter_id"));
         return scenes;
     }},
    {"MainSprite.jingJianMoShi", raises(Events::MobileJingJianMoShi)},
    {"MainSprite.showLiaotian", raises(Events::s_liaotianshow)},
    {"MainSprite.upChanneldata", raises(Events::channa_updata)},
    {"MainSprite.openChat", raises(Events::s_liaotianshow_bool)},
    {"MainSprite.setotherViewdata", raises(Events::Click_other)},
    {"MainSprite.setBossViewData", raises(Events::Click_Boss)},
    {"MainSprite.changeGuiShuName", raises(Events::changeGuiShuName)},
    {"MainSprite.showZhuKongTiShi", raises(Events::update_huodongtishi)},
    {"MarQuee3D.setTextStr", raises(Events::sendsevergonggao)},
    {"NewYouShangContorl.showGantanhao", raises(Events::youshangshowgantan)},
    // Adds a function that is called when a new day begins: GlobalVar.zeroClear.push(new Handler(refresh)).
    {"ZeroClear.push",
     [](ScriptValue handler) {
         // The handler is registered with the scripts' own EventControl, under the name of the
         // game's zeroclear_event. The name has to come first in the arguments, then the handler.
         ScriptArgs args{std::string(Events::zeroclear_event.name), handler};
         Script::getDef("EventControl").get("pushMeagss").object()->call({}, args);
     }},
};

// Fields of "GlobalVar" that only scripts use. Each session begins with these values.
struct ScriptFields : Owner {
    ScriptFields() {
        ScriptValue globalVar = Script::getDef("GlobalVar");
        // Without a "GlobalVar" object there is nothing to write to, and the fields are left out.
        if (!globalVar.object()) return;
        for (const Value::Field& field : initial->fields())
            globalVar.object()->set(field.key.s(), fromValue(field.value));
    }
    // Parsed once and used for each session. A field that is missing here is not touched by the
    // constructor, so a new field that has to start afresh must be added to this text.
    static inline const auto initial = parseJson(
        R"({"mibaojilu": [], "isYabiaoExp": 0, "MoFangTime": 0, "wakuang": 0,
            "heroLvlgift": 0, "isDouLi": false, "BossXian": false, "Rubang": false,
            "ishanghui": false, "hongbao": false, "CZIsfist": false, "isYong": false, "isShengwang": false,
            "user_skBook": false})");
};
const Controller<ScriptFields> scriptFields;

// A mining window made by a script shows how often the player can still dig today. Each finished gathering reduces that
// number.
const ScriptNews<> mined("r_wakuangcishu", finishGathering, [] {
    ScriptValue globalVar = Script::getDef("GlobalVar");
    // ScriptFields sets this to 0, so nothing is counted until a script has stored a number.
    int32_t left = globalVar.get("wakuang").whole();
    bool counts = left > 0 && UIopenManager::isOpen("vipwakuang");
    // With 3 left and the window open, 2 is stored and the news goes out. With 0 left, or with the
    // window closed, the number stays and the result is false. It is stored before the function
    // returns, so scripts that hear the news already read the reduced number.
    if (counts) globalVar.object()->set("wakuang", left - 1);
    return counts;
});

}  // namespace
