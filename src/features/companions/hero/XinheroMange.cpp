#include "features/companions/hero/XinheroMange.h"

#include "base/lists.h"
#include "base/number.h"
#include "combat/events.h"
#include "combat/FightControl.h"
#include "config/Setting.h"
#include "features/companions/hero/events.h"
#include "features/companions/hero/messages.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/OwnTitles.h"
#include "gamedata/Prompts.h"
#include "gamedata/rowIds.h"
#include "gamedata/UserData.h"
#include "gamedata/XinHuoDongGanS.h"
#include "screens/alerts/alerts.h"
#include "screens/panels/rules.h"
#include "screens/panels/SystemOpen.h"
#include "screens/panels/UIopenManager.h"
#include "script/Offer.h"
#include "script/ScriptEvents.h"
#include "session/hud/RollViews.h"
#include "session/NewHeroZhaoHuan.h"
#include "world/entities/events.h"
#include "world/entities/ThingUtil.h"
#include "world/map/MapData.h"
#include "world/map/MapUtil.h"
#include "world/notices/events.h"
#include "world/replication/updates.h"

namespace {

// This row of the table "pet_level" isn't for a level. It has the rules for calling heroes, and their usual clothes.
constexpr int32_t callRow = 19;

const Value& callingRow() { return table("pet_level")[callRow]; }

// Whether `test` returns true for any hero of the player.
template <class Test> bool anyHero(Test test) {
    return any(myself().heroId, [&](const auto& hero) { return hero && test(*hero); });
}
// Whether `test` returns true for any hero that the player can already call.
template <class Test> bool anyUnlocked(Test test) {
    for (int slot = 0; slot < XinheroMange::slots; ++slot) {
        auto hero = XinheroMange::heroAt(slot);
        if (hero && XinheroMange::isUnlocked(slot) && test(*hero)) return true;
    }
    return false;
}
bool isAlive(const PetData& hero) { return hero.hp > 0; }
bool isResting(const PetData& hero) { return hero.gjstate <= 0; }

// `clothes` has two numbers for each class, one for men and one for women. `weapons` has one for each class.
Pet::Look lookOf(const Value& clothes, const Value& weapons, int32_t gender, int32_t faction) {
    constexpr int32_t man = 1;
    int32_t classIndex = faction - 1, clothesIndex = classIndex * 2 + (gender == man ? 0 : 1);
    return {clothes[clothesIndex].i(), weapons[classIndex].i()};
}
Pet::Look wingedLook(int32_t wing, int32_t gender, int32_t faction) {
    const Value& row = table("pet_quality")[wing][0];
    return lookOf(row["yifu"], row["wuqi"], gender, faction);
}
Pet::Look plainLook(const Value& row, int32_t gender, int32_t faction) {
    return lookOf(row["equip"][0], row["equip"][1], gender, faction);
}

// The activity in which the player gets the title for automatic calls.
const Value& titleRow() { return table("other_activity")[XinHuoDongGanS::ChengHaoId][0]; }

}  // namespace

XinheroMange::XinheroMange() {
    // The heroes have come into the scene, or have left it because the player has died.
    addEvent(Events::herofuhuo, &XinheroMange::stateChanged);
    addEvent(Events::zhanshenDie, [this] {
        isheroChangeS();
        stateChanged();
    });
}

std::shared_ptr<PetData> XinheroMange::herodata(int64_t id) {
    for (const auto& hero : myself().heroId)
        if (hero && hero->id == id) return hero;
    return nullptr;
}
std::shared_ptr<PetData> XinheroMange::heroAt(int slot) {
    const auto& heroes = myself().heroId;
    return slot >= 0 && static_cast<size_t>(slot) < heroes.size() ? heroes[slot] : nullptr;
}

void XinheroMange::cheakPetHp(int64_t id, int64_t hp, int64_t maxhp) {
    auto hero = herodata(id);
    if (!hero) return;
    hero->hp = hp;
    hero->maxhp = maxhp;
    if (!isAlive(*hero)) {
        hero->gjstate = 0;
        cheakTishi();
    }
    SendEvent(Events::upherohp);
    SendEvent(Events::heroprochange);
}
static const ScriptEvent<> upherodun("upherodun");
void XinheroMange::cheakHD(int64_t id, int32_t shield, int32_t maxShield) {
    auto hero = herodata(id);
    if (!hero) return;
    hero->hudun = shield;
    hero->maxhudun = maxShield;
    SendEvent(upherodun);
}
void XinheroMange::isheroChangeS() {
    for (const auto& hero : myself().heroId)
        if (hero) hero->gjstate = 0;
}

bool XinheroMange::isUnlocked(int slot) { return SystemOpen::PageOpen("but_czz", slot, Silently); }

bool XinheroMange::areAllowedHere(Tell tell) {
    constexpr int32_t noHeroesHere = 215393;
    bool isForbidden = table("scene")[MapUtil::here()].i("in_godwar") == 1;
    if (isForbidden && tell) alertLanguage(noHeroesHere);
    return !isForbidden;
}
bool XinheroMange::isdie() { return anyHero(isAlive); }
bool XinheroMange::zhuantai() {
    return anyHero([](const PetData& hero) { return isAlive(hero) && !isResting(hero); });
}
bool XinheroMange::isState(int32_t faction) {
    auto hero = heroAt(faction - 1);
    return hero && isAlive(*hero) && !isResting(*hero);
}
bool XinheroMange::isCanChuZhanBoo() { return anyUnlocked(isResting); }
bool XinheroMange::isZhaoHuanBoo() {
    return anyHero([](const PetData& hero) { return !isAlive(hero); });
}
bool XinheroMange::isCanTishi() {
    return anyHero([](const PetData&) { return true; }) && !anyUnlocked(isAlive);
}
bool XinheroMange::isZidongZhaoHuan() {
    int restingHeroes = 0;
    for (int slot = 0; slot < slots; ++slot) {
        auto hero = heroAt(slot);
        if (hero && isUnlocked(slot) && isResting(*hero)) ++restingHeroes;
    }
    return restingHeroes >= Setting::challenge;
}

int32_t XinheroMange::calls() { return myself().hrzhNum; }
int32_t XinheroMange::haveMaxNum() {
    const Value& row = callingRow();
    if (row.isNull()) return 0;
    int32_t forVip = session<UserData>().getCurrVip().i("back_num");
    return row.i("back_num") + forVip;
}
int32_t XinheroMange::callingItem() { return callingRow().i("back_item"); }

int32_t XinheroMange::JNmaxLvl() {
    int32_t highest = 0;
    for (const Value::Field& level : table("pet_skill").fields()) highest = std::max(highest, level.key.i());
    return highest;
}
bool XinheroMange::singlePetBoo(int slot) {
    auto hero = heroAt(slot);
    if (!hero) return false;
    const Value &row = table("pet_skill")[hero->jmlvl], &nextRow = table("pet_skill")[hero->jmlvl + 1];
    if (row.isNull() || nextRow.isNull()) return false;
    return hasReached(row.i("level")) && myself().jmexp >= row.i("yuanqi");
}
bool XinheroMange::jingmaiBoo() {
    for (int slot = 0; slot < slots; ++slot)
        if (isUnlocked(slot) && singlePetBoo(slot)) return true;
    return false;
}
int XinheroMange::zhanqiJie(int32_t wing) { return indexOf(rowIds(table("pet_quality")), wing, std::identity()); }

Pet::Look XinheroMange::pethudun(int32_t wing, int32_t gender, int32_t faction) {
    return wing > 0 ? wingedLook(wing, gender, faction) : plainLook(callingRow(), gender, faction);
}
// The clothes and the weapon that a hero shows. Heroes without wings wear the clothes of the highest row in the table
// "pet_level" whose level they have reached.
Pet::Look XinheroMange::dunpai(const PetData& hero) {
    int32_t wing = myself().hrwinid;
    if (wing) return wingedLook(wing, hero.gender, hero.faction);
    const Value* clothes = &callingRow();
    int32_t highestLevel = 0;
    for (const Value::Field& row : table("pet_level").fields()) {
        int32_t level = row.key.i();
        bool isReached = level <= hero.lvl && level != callRow;
        if (!isReached || level <= highestLevel) continue;
        highestLevel = level;
        clothes = &row.value;
    }
    return plainLook(*clothes, hero.gender, hero.faction);
}

bool XinheroMange::ChengHaoBoo() {
    int32_t title = toInt(toNumber(titleRow().s("special_condition_desc")));
    return title && session<OwnTitles>().has(title);
}
bool XinheroMange::ChengHaoIsOpen() {
    const Value& row = table("activity_info")[XinHuoDongGanS::ChengHaoId];
    return !row.isNull() && DateUtil::kfDayNum() + 1 >= row.i("time_begin");
}

void XinheroMange::stateChanged() { SendEvent(Events::return_hero_zhaohuan); }

void XinheroMange::sendChuZhanData() {
    if (MaxZhNum() > 0) return begin();
    if (!heldOf(callingItem())) return Prompts::showKuaiJie("yingxiongzhaohuan");
    ask();
}
// Asks the player whether he wants to use up an item to call his heroes. At midnight he gets new free calls. Then the
// window closes without a question.
void XinheroMange::ask() {
    auto askToUseItem = []() -> Asking {
        constexpr int32_t question = 215477;
        bool isFree = session<XinheroMange>().MaxZhNum() > 0;
        return {isFree ? "" : language(question), [] { session<XinheroMange>().begin(); }};
    };
    MessageAlert(askToUseItem, {.cancel = true, .id = Again::CallHero});
}
// Shows the animation, after which the heroes are called.
void XinheroMange::begin() {
    auto call = [] { session<XinheroMange>().call(); };
    bool isShown = session<NewHeroZhaoHuan>().showView(call, NewHeroZhaoHuan::Summon, 3, NewHeroZhaoHuan::Stays);
    if (isShown) UIopenManager::closeDialog("hero");
}
// Calls the heroes after the animation. The player may have died since, or have entered another scene, so this is
// checked again.
void XinheroMange::call() {
    constexpr int retryAfter = 500;  // milliseconds
    if (!session<MapData>().sceneReady) return doOnce(retryAfter, &XinheroMange::call);
    if (isCanChuZhanBoo() && myself().hp > 0 && areAllowedHere(Aloud)) SendEvent(Events::send_hero_zhaohuan);
}

bool XinheroMange::callsAutomatically() { return ChengHaoBoo() && Setting::challenge > 0; }
void XinheroMange::isDiesZidongZhaoh() {
    constexpr int retryAfter = 500;  // milliseconds
    bool shouldCall = callsAutomatically() && isZhaoHuanBoo() && isZidongZhaoHuan();
    if (!shouldCall || !areAllowedHere(Silently)) return;
    if (session<FightControl>().isAtWork) return doOnce(retryAfter, &XinheroMange::isDiesZidongZhaoh);
    if (MaxZhNum() > 0) begin();
    else if (heldOf(callingItem()) && !shownMessageAlert()) ask();
}

void XinheroMange::cheakTishi() {
    constexpr int32_t question = Again::FallenHero;  // the number of its text, and of its tick box 不再提示
    if (callsAutomatically()) return isDiesZidongZhaoh();
    if (noTishi(question) || !isCanTishi() || !areAllowedHere(Silently)) return;
    MyAlert(question, [] { session<XinheroMange>().offer(); }, {.ok = "确认", .no = "取消", .id = question});
}
void XinheroMange::offer() {
    constexpr int32_t noHeroToCall = 215398;
    if (!areAllowedHere(Aloud)) return;
    if (!isCanChuZhanBoo()) return alertLanguage(noHeroToCall);
    sendChuZhanData();
}

namespace {

// The server sends updates about everybody in the scene. The following functions handle those about the player's
// heroes. The first argument is the kind of the update.
using Unused = int32_t;

const OnFight lifeChanged(1, [](int64_t id, int64_t, int64_t hp) {
    auto hero = XinheroMange::herodata(id);
    if (hero) session<XinheroMange>().cheakPetHp(id, hp, hero->maxhp);
});
const OnFight maxLifeChanged(8, [](int64_t id, int64_t maxhp) {
    auto hero = XinheroMange::herodata(id);
    if (!hero) return;
    hero->maxhp = maxhp;
    hero->hp = std::min(hero->hp, maxhp);
    SendEvent(Events::upherohp);
    SendEvent(Events::heroprochange);
});
const OnFight skillChanged(15, [](int64_t id, int32_t skillId, Unused, int32_t lvl, int32_t exp) {
    auto hero = XinheroMange::herodata(id);
    if (!hero) return;
    for (const auto& skill : hero->hrSkill) {
        if (skill->id != skillId) continue;
        skill->lvl = lvl;
        skill->exp = exp;
    }
    SendEvent(Events::hero_skill_change);
});
// The meridians. For a hero the update has his level and his energy, and for the player the energy with which he trains
// them.
const OnFight meridiansChanged(21, [](int64_t id, Unused, Unused, int32_t levelOrEnergy, int32_t heroEnergy) {
    auto hero = XinheroMange::herodata(id);
    if (!hero && id != myself().id) return;
    if (hero) {
        hero->jmlvl = levelOrEnergy;
        hero->jmexp = heroEnergy;
    } else {
        myself().jmexp = levelOrEnergy;
    }
    SendEvent(Events::up_hero_jnlevel);
});
const OnFight clothesChanged(24, [](Animal& animal) {
    bool isHero = XinheroMange::herodata(animal.key.id) != nullptr;
    if (isHero) animal.LoadBody();
});
// Some servers send this update with the id of the hero, and others with that of the player.
const OnFight experienceGained(31, [](int64_t id, int32_t gain, Unused, Unused, Unused, int32_t source) {
    constexpr int32_t heroGainsExp = 21099, gainedIdly = 5;
    if (id != myself().id && !XinheroMange::herodata(id)) return;
    if (gain > 0) Prompts::received(language(heroGainsExp, gain));
    if (source != gainedIdly && ExpRollView::isLarge(gain)) ExpRollView::getView("heroExp").gundong(gain);
    SendEvent(Events::uphero_exp);
});
const OnFight levelChanged(32, [](int64_t id, int32_t lvl) {
    auto hero = XinheroMange::herodata(id);
    if (!hero) return;
    auto* figure = dynamic_cast<Pet*>(ThingUtil::getAnimalById(id));
    if (figure && hero->lvl < lvl) figure->herolvlup();
    hero->lvl = lvl;
});
const OnFight shieldChanged(33, [](int64_t id, int32_t, int32_t shield, int32_t maxShield) {
    XinheroMange::cheakHD(id, shield, maxShield);
});
const OnFight attributesChanged(9, [](int64_t id, const FightValues& values) {
    auto hero = XinheroMange::herodata(id);
    if (!hero) return;
    values.apply(*hero);
    SendEvent(Events::heroprochange);
});

const Controller<XinheroMange> xinheroMange;
// A button on the main screen reminds the player to call his heroes.
const Calling callsHeroes(21, []() -> int64_t {
    bool canCallHero = XinheroMange::isCanChuZhanBoo() || XinheroMange::isZhaoHuanBoo();
    return canCallHero && !UIopenManager::isOpen("hero");
});
const Answer clothes(Pet::pethudun, XinheroMange::pethudun);

// For scripts.
const Offer<&XinheroMange::herodata, &XinheroMange::zhuantai, &XinheroMange::isState, &XinheroMange::isCanChuZhanBoo,
            &XinheroMange::isZhaoHuanBoo, &XinheroMange::isCanTishi, &XinheroMange::isZidongZhaoHuan,
            &XinheroMange::MaxZhNum, &XinheroMange::haveMaxNum, &XinheroMange::JNmaxLvl, &XinheroMange::singlePetBoo,
            &XinheroMange::zhanqiJie, &XinheroMange::sendChuZhanData, &XinheroMange::isDiesZidongZhaoh,
            &XinheroMange::cheakTishi, &XinheroMange::cheakPetHp, &XinheroMange::cheakHD, &XinheroMange::isheroChangeS>
    heroRules;
struct HeroId {
    int64_t id;
};
std::optional<Pet::Look> lookOfHero(HeroId record) {
    auto hero = XinheroMange::herodata(record.id);
    if (!hero) return {};
    return XinheroMange::dunpai(*hero);
}
std::shared_ptr<PetData> heroWithPlayer() {
    for (int slot = 0; slot < XinheroMange::slots; ++slot) {
        auto hero = XinheroMange::heroAt(slot);
        if (hero && hero->gjstate == 1) return hero;
    }
    return nullptr;
}
bool isTrainable() { return RedDot::isOn("hero", 1); }  // false while the player can't open the tab for the training
const OfferAs moreHeroRules[] = {
    {"XinheroMange.dunpai", lookOfHero},
    {"XinheroMange.IsCanChuzhan", &XinheroMange::areAllowedHere, true},
    {"XinheroMange.ZhanItemId", Told{&XinheroMange::callingItem}},
    {"XinheroMange.brackItemId", Told{&XinheroMange::callingItem}},
    {"XinheroMange.pethudun",
     [](int32_t wing, int32_t gender, int32_t faction, bool isWinged) {
         return XinheroMange::pethudun(isWinged ? wing : 0, gender, faction);
     }},
    {"GameStatic.dieNum", Told{[] { return session<XinheroMange>().fallenNeeded; }}},
    {"GameStatic.dieNum=", [](int32_t fallen) { session<XinheroMange>().fallenNeeded = fallen; }},
    {"ItemDataManager.changePetSkill", [] { SendEvent(Events::hero_skill_change); }},
    {"NheroGan.isheroboo", [] { return RedDot::isOn("hero"); }},
    {"NheroGan.isJingboo", [] { return false; }},  // the player never has to start a rebirth: the server does it
    {"NheroGan.isNskillboo", isTrainable},
    {"XinheroMange.jingmaiBoo", isTrainable},
    {"NheroGan.isChiboo", [] { return RedDot::isOn("hero", 2); }},
    {"GlobalVar.heroData", Told{heroWithPlayer}},
};
// Scripts can send these events, but nothing listens to them: the buttons for the heroes update themselves.
const ScriptEvent<> up_herochuastates("up_herochuastates"), r_chenge_hero_zs_level("r_chenge_hero_zs_level");

}  // namespace
