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

constexpr int32_t callRow = 19;  // of the table "pet_level": what calling them takes

const Value& callingRow() { return table("pet_level")[callRow]; }

template <class Test> bool anyHero(Test test) {
    return any(myself().heroId, [&](const auto& hero) { return hero && test(*hero); });
}
template <class Test> bool anyUnlocked(Test test) {
    for (int slot = 0; slot < XinheroMange::slots; ++slot)
        if (auto hero = XinheroMange::heroAt(slot); hero && XinheroMange::isUnlocked(slot) && test(*hero)) return true;
    return false;
}
bool isAlive(const PetData& hero) { return hero.hp > 0; }
bool rests(const PetData& hero) { return hero.gjstate <= 0; }

// Clothes lie in pairs, a man's and a woman's, weapons one for each class.
Pet::Look lookOf(const Value& clothes, const Value& weapons, int32_t gender, int32_t faction) {
    return {clothes[faction * 2 - (gender == 1 ? 2 : 1)].i(), weapons[faction - 1].i()};
}
Pet::Look wingedLook(int32_t wing, int32_t gender, int32_t faction) {
    const Value& row = table("pet_quality")[wing][0];
    return lookOf(row["yifu"], row["wuqi"], gender, faction);
}
Pet::Look plainLook(const Value& row, int32_t gender, int32_t faction) {
    return lookOf(row["equip"][0], row["equip"][1], gender, faction);
}

// The greatest key of a table of levels.
int32_t topOf(const Value& levels) {
    int32_t top = 0;
    for (const Value::Field& field : levels.fields()) top = std::max(top, field.key.i());
    return top;
}

const Value& titleRow() { return table("other_activity")[XinHuoDongGanS::ChengHaoId][0]; }

}  // namespace

XinheroMange::XinheroMange() {
    // They come back into a scene in full life, and leave it when the player falls.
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
void XinheroMange::cheakHD(int64_t id, int32_t shield, int32_t most) {
    auto hero = herodata(id);
    if (!hero) return;
    hero->hudun = shield;
    hero->maxhudun = most;
    SendEvent(upherodun);
}
void XinheroMange::isheroChangeS() {
    for (const auto& hero : myself().heroId)
        if (hero) hero->gjstate = 0;
}

bool XinheroMange::isUnlocked(int slot) { return SystemOpen::PageOpen("but_czz", slot, Silently); }

bool XinheroMange::IsCanChuzhan(Tell tell) {
    bool isForbidden = table("scene")[MapUtil::here()].i("in_godwar") == 1;
    if (isForbidden && tell) alertLanguage(215393);
    return !isForbidden;
}
bool XinheroMange::isdie() { return anyHero(isAlive); }
bool XinheroMange::zhuantai() {
    return anyHero([](const PetData& hero) { return isAlive(hero) && !rests(hero); });
}
bool XinheroMange::isState(int32_t faction) {
    auto hero = heroAt(faction - 1);
    return hero && isAlive(*hero) && !rests(*hero);
}
bool XinheroMange::isCanChuZhanBoo() { return anyUnlocked(rests); }
bool XinheroMange::isZhaoHuanBoo() {
    return anyHero([](const PetData& hero) { return !isAlive(hero); });
}
bool XinheroMange::isCanTishi() {
    return anyHero([](const PetData&) { return true; }) && !anyUnlocked(isAlive);
}
bool XinheroMange::isZidongZhaoHuan() {
    int resting = 0;
    for (int slot = 0; slot < slots; ++slot)
        if (auto hero = heroAt(slot)) resting += isUnlocked(slot) && rests(*hero);
    return resting >= Setting::challenge;
}

int32_t XinheroMange::calls() { return myself().hrzhNum; }
int32_t XinheroMange::haveMaxNum() {
    const Value& row = callingRow();
    return row.isNull() ? 0 : row.i("back_num") + session<UserData>().getCurrVip().i("back_num");
}
int32_t XinheroMange::ZhanItemId() { return callingRow().i("back_item"); }

int32_t XinheroMange::JNmaxLvl() { return topOf(table("pet_skill")); }
bool XinheroMange::singlePetBoo(int slot) {
    auto hero = heroAt(slot);
    if (!hero) return false;
    const Value &row = table("pet_skill")[hero->jmlvl], &next = table("pet_skill")[hero->jmlvl + 1];
    return !row.isNull() && !next.isNull() && hasReached(row.i("level")) && myself().jmexp >= row.i("yuanqi");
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
// His clothes get better with his level.
Pet::Look XinheroMange::dunpai(const PetData& hero) {
    if (int32_t wing = myself().hrwinid) return wingedLook(wing, hero.gender, hero.faction);
    const Value* worn = &callingRow();
    int32_t best = 0;
    for (const Value::Field& field : table("pet_level").fields())
        if (int32_t level = field.key.i(); level <= hero.lvl && level > best && level != callRow) {
            best = level;
            worn = &field.value;
        }
    return plainLook(*worn, hero.gender, hero.faction);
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
    if (!heldOf(ZhanItemId())) return Prompts::showKuaiJie("yingxiongzhaohuan");
    ask();
}
void XinheroMange::ask() {
    auto calling = []() -> Asking {
        bool isFree = session<XinheroMange>().MaxZhNum() > 0;  // since midnight
        return {isFree ? "" : language(215477), [] { session<XinheroMange>().begin(); }};
    };
    MessageAlert(calling, {.cancel = true, .id = Again::CallHero});
}
void XinheroMange::begin() {
    if (session<NewHeroZhaoHuan>().showView([] { session<XinheroMange>().call(); }, NewHeroZhaoHuan::Summon, 3,
                                            NewHeroZhaoHuan::Stays))
        UIopenManager::closeDialog("hero");
}
// Meanwhile he may have fallen, or have gone where they have come along.
void XinheroMange::call() {
    constexpr int again = 500;
    if (!session<MapData>().sceneReady) return doOnce(again, &XinheroMange::call);
    if (isCanChuZhanBoo() && myself().hp > 0 && IsCanChuzhan(Aloud)) SendEvent(Events::send_hero_zhaohuan);
}

bool XinheroMange::isZidong() { return ChengHaoBoo() && Setting::challenge > 0; }
void XinheroMange::isDiesZidongZhaoh() {
    constexpr int again = 500;
    if (!isZidong() || !isZhaoHuanBoo() || !isZidongZhaoHuan() || !IsCanChuzhan(Silently)) return;
    if (session<FightControl>().isAtWork) return doOnce(again, &XinheroMange::isDiesZidongZhaoh);
    if (MaxZhNum() > 0) begin();
    else if (heldOf(ZhanItemId()) && !shownMessageAlert()) ask();
}

// Once for each that falls, whatever comes of it.
void XinheroMange::cheakTishi() {
    constexpr int32_t fallen = Again::FallenHero;
    if (isZidong()) return isDiesZidongZhaoh();
    if (noTishi(fallen) || !isCanTishi() || !IsCanChuzhan(Silently)) return;
    MyAlert(fallen, [] { session<XinheroMange>().offer(); }, {.ok = "确认", .no = "取消", .id = fallen});
}
void XinheroMange::offer() {
    if (!IsCanChuzhan(Aloud)) return;
    if (!isCanChuZhanBoo()) return alertLanguage(215398);
    sendChuZhanData();
}

namespace {

using Unused = int32_t;

const OnFight life(1, [](int64_t id, int64_t, int64_t hp) {
    if (auto hero = XinheroMange::herodata(id)) session<XinheroMange>().cheakPetHp(id, hp, hero->maxhp);
});
const OnFight most(8, [](int64_t id, int64_t maxhp) {
    auto hero = XinheroMange::herodata(id);
    if (!hero) return;
    hero->maxhp = maxhp;
    hero->hp = std::min(hero->hp, maxhp);
    SendEvent(Events::upherohp);
    SendEvent(Events::heroprochange);
});
const OnFight practised(15, [](int64_t id, int32_t skill, Unused, int32_t lvl, int32_t exp) {
    auto hero = XinheroMange::herodata(id);
    if (!hero) return;
    for (const auto& known : hero->hrSkill)
        if (known->id == skill) {
            known->lvl = lvl;
            known->exp = exp;
        }
    SendEvent(Events::hero_skill_change);
});
// The player's energy for all of them, or how far one of them is.
const OnFight meridians(21, [](int64_t id, Unused, Unused, int32_t value, int32_t energy) {
    auto hero = XinheroMange::herodata(id);
    if (hero) {
        hero->jmlvl = value;
        hero->jmexp = energy;
    } else if (id == myself().id) myself().jmexp = value;
    else return;
    SendEvent(Events::up_hero_jnlevel);
});
const OnFight dressed(24, [](Animal& who) {
    if (XinheroMange::herodata(who.key.id)) who.LoadBody();
});
// Some servers name the hero, others the player himself.
const OnFight experience(31, [](int64_t id, int32_t gain, Unused, Unused, Unused, int32_t source) {
    constexpr int32_t byItself = 5;
    if (id != myself().id && !XinheroMange::herodata(id)) return;
    if (gain > 0) Prompts::received(language(21099, gain));
    if (source != byItself && ExpRollView::isLarge(gain)) ExpRollView::getView("heroExp").gundong(gain);
    SendEvent(Events::uphero_exp);
});
const OnFight level(32, [](int64_t id, int32_t lvl) {
    auto hero = XinheroMange::herodata(id);
    if (!hero) return;
    auto* figure = dynamic_cast<Pet*>(ThingUtil::getAnimalById(id));
    if (figure && hero->lvl < lvl) figure->herolvlup();
    hero->lvl = lvl;
});
const OnFight shield(33, [](int64_t id, int32_t, int32_t now, int32_t most) { XinheroMange::cheakHD(id, now, most); });

const OnFight attributes(9, [](int64_t id, const FightValues& now) {
    auto hero = XinheroMange::herodata(id);
    if (!hero) return;
    now.apply(*hero);
    SendEvent(Events::heroprochange);
});

const Controller<XinheroMange> xinheroMange;
const Calling toBattle(21, []() -> int64_t {
    return !UIopenManager::isOpen("hero") && (XinheroMange::isCanChuZhanBoo() || XinheroMange::isZhaoHuanBoo());
});
const Answer clothes(Pet::pethudun, XinheroMange::pethudun);

// For scripts.
const Offer<&XinheroMange::herodata, &XinheroMange::zhuantai, &XinheroMange::isState, &XinheroMange::isCanChuZhanBoo,
            &XinheroMange::isZhaoHuanBoo, &XinheroMange::isCanTishi, &XinheroMange::isZidongZhaoHuan,
            &XinheroMange::MaxZhNum, &XinheroMange::haveMaxNum, &XinheroMange::JNmaxLvl, &XinheroMange::singlePetBoo,
            &XinheroMange::zhanqiJie, &XinheroMange::sendChuZhanData, &XinheroMange::isDiesZidongZhaoh,
            &XinheroMange::cheakTishi, &XinheroMange::cheakPetHp, &XinheroMange::cheakHD, &XinheroMange::isheroChangeS>
    questions;
struct OneHero {
    int64_t id;
};
bool isTrainable() { return RedDot::isOn("hero", 1); }  // as the tab says, when it is open
const OfferAs others[] = {
    {"XinheroMange.dunpai",
     [](OneHero one) {
         auto hero = XinheroMange::herodata(one.id);
         return hero ? std::optional(XinheroMange::dunpai(*hero)) : std::nullopt;
     }},
    {"XinheroMange.IsCanChuzhan", &XinheroMange::IsCanChuzhan, true},
    {"XinheroMange.ZhanItemId", Told{&XinheroMange::ZhanItemId}},
    {"XinheroMange.brackItemId", Told{&XinheroMange::ZhanItemId}},
    {"XinheroMange.pethudun",
     [](int32_t wing, int32_t gender, int32_t faction, bool isWinged) {
         return XinheroMange::pethudun(isWinged ? wing : 0, gender, faction);
     }},
    {"GameStatic.dieNum", Told{[] { return session<XinheroMange>().dieNum; }}},
    {"GameStatic.dieNum=", [](int32_t fallen) { session<XinheroMange>().dieNum = fallen; }},
    {"ItemDataManager.changePetSkill", [] { SendEvent(Events::hero_skill_change); }},
    {"NheroGan.isheroboo", [] { return RedDot::isOn("hero"); }},
    {"NheroGan.isJingboo", [] { return false; }},  // the server raises their rebirths by itself
    {"NheroGan.isNskillboo", isTrainable},
    {"XinheroMange.jingmaiBoo", isTrainable},
    {"NheroGan.isChiboo", [] { return RedDot::isOn("hero", 2); }},
};
// The call to battle and the button of the skill that he and his heroes share follow all this by themselves.
const ScriptEvent<> up_herochuastates("up_herochuastates"), r_chenge_hero_zs_level("r_chenge_hero_zs_level");
// The one that is with him.
const OfferAs onBlackboard("GlobalVar.heroData", Told{[]() -> std::shared_ptr<PetData> {
                               for (int slot = 0; slot < XinheroMange::slots; ++slot)
                                   if (auto hero = XinheroMange::heroAt(slot); hero && hero->gjstate == 1) return hero;
                               return nullptr;
                           }});

}  // namespace
