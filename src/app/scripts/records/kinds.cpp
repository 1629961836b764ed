// Functions and constants that only scripts use: the kinds of monsters, models and items, the paths of their files, and
// mathematics.
#include "animations/AnConst.h"
#include "base/lists.h"
#include "base/number.h"
#include "base/random.h"
#include "config/ServerConfig.h"
#include "engine/io/Version.h"
#include "gamedata/AnCategory.h"
#include "gamedata/AnKind.h"
#include "gamedata/ColorUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/DragVO.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/ItemConst.h"
#include "gamedata/ItemUtil.h"
#include "gamedata/SequenceUtil.h"
#include "gamedata/UrlManager.h"
#include "gamedata/UserData.h"
#include "script/Offer.h"

#include <bit>
#include <cmath>
#include <set>

namespace {

// The number in the column "boss" of a monster's row. isBoss1, isBoss2, isDupBoss, needAddSound
// and getBossName each compare it with values of their own, so a new number in the table has no
// effect on them until it is added there.
int32_t bossClass(int32_t cid) { return table("robot")[cid].i("boss"); }
bool isOneOf(int32_t number, std::initializer_list<int32_t> all) { return std::ranges::count(all, number) > 0; }

const Offer<AnKind::NPC, AnKind::PET, AnKind::USER, AnKind::MOUNTS, AnKind::MONSTER, AnKind::PLAYER, AnKind::C_USER,
            AnKind::C_MONSTER, AnKind::C_PET, AnKind::PRODUCE, AnKind::TOOL, AnKind::FAC_FLAG, AnKind::DART,
            AnKind::HUOQIANG, AnKind::GOUHUO, AnKind::CHEST, AnKind::SHIBEI, AnKind::EFFECT, AnKind::SIGN,
            AnKind::ANQUAN, AnKind::EXIT, &AnKind::getType>
    thingKinds;
const Offer<&AnCategory::NPC, &AnCategory::MONSTER, &AnCategory::USER, &AnCategory::PET, &AnCategory::EFFECT,
            &AnCategory::NEIGUAN, &AnCategory::PRODUCE>
    categories;
const Offer<AnConst::UP, AnConst::RIGHT_UP, AnConst::RIGHT, AnConst::RIGHT_DOWN, AnConst::DOWN, AnConst::LEFT_DOWN,
            AnConst::LEFT, AnConst::LEFT_UP, &AnConst::getYrot>
    directions;
const Offer<AnConst::STAND, AnConst::WALK, AnConst::RUN, AnConst::DIE, AnConst::HURT, AnConst::TOFIGHT, AnConst::ATTACK,
            AnConst::Magic, AnConst::FLY, AnConst::Creat, AnConst::waKuang, AnConst::YUNXUAN, &AnConst::isAttack,
            &AnConst::isMoving, AnConst::STAND_M, AnConst::WALK_M, AnConst::RUN_M, AnConst::RUN_RM, AnConst::RUN_RM16>
    actions;
const Offer<&AnKind::isBoss, &AnKind::isBoss3, &AnKind::isBoss14, &AnKind::isKanggong, &AnKind::notName> monsters;
// The empty first entry makes the class of a boss its index here, so class 1 finds the text 90027.
// The list is built anew at each call.
std::vector<std::string> bossNames() {
    return {"", language(90027), language(900271), language(900272), language(900273)};
}
const OfferAs bosses[] = {
    {"AnKind.B_NAMES", Told{bossNames}},
    {"AnKind.isBoss1",
     [](int32_t cid) {
         // Classes 2 and 3 are those that getBossName names with the texts 900271 and 900272.
         return isOneOf(bossClass(cid), {2, 3});
     }},
    {"AnKind.isBoss2", [](int32_t cid) { return bossClass(cid) == 1; }},
    {"AnKind.isDupBoss", [](int32_t cid) { return bossClass(cid) == 4; }},
    {"AnKind.needAddSound",
     [](int32_t cid) {
         return isOneOf(bossClass(cid), {11, 12});
     }},
    {"AnKind.getBossName",
     [](int32_t cid) -> std::optional<std::string> {
         // Only classes 1 to 4 have a name. The check has to come before the cast, because a
         // negative class would become a huge index, and classes such as 11 lie behind the end of
         // the list.
         int32_t boss = bossClass(cid);
         if (boss < 1 || boss > 4) return {};
         return bossNames()[static_cast<size_t>(boss)];
     }},
    {"AnKind.isJiang",
     [](int32_t cid) {
         constexpr int32_t generals = 35000;
         // A monster belongs to this group if some entry of the battle's list "monster_info" has
         // its id. The list is searched at each call, so the table alone decides.
         return any(table("battle")[generals]["monster_info"].items(),
                    [&](const Value& one) { return one.i("monster") == cid; });
     }},
    {"AnKind.getCategory",
     [](int32_t kind) {
         // Several kinds share a category: monsters, pets and mounts all get that of NPCs. A kind
         // that none of these lines names ends up as an effect.
         if (isOneOf(kind, {AnKind::NPC, AnKind::MONSTER, AnKind::PET, AnKind::MOUNTS})) return AnCategory::NPC;
         if (isOneOf(kind, {AnKind::USER, AnKind::PLAYER})) return AnCategory::USER;
         return kind == AnKind::PRODUCE ? AnCategory::PRODUCE : AnCategory::EFFECT;
     }},
    {"AnCategory.getUserlib",
     [](int32_t faction, int32_t sex) -> std::string {
         constexpr const char* userLib[] = {"man1", "man1", "man2", "man3", "man4"};
         // Faction 1 uses the sex itself as the index, and the other factions start two places
         // later. Faction 1 with sex 1 gives "man1", and faction 2 with sex 1 gives index 3,
         // "man3". A negative sum becomes a huge number in the cast, so the one comparison below
         // catches it as well and returns "".
         auto at = static_cast<size_t>(faction == 1 ? sex : sex + 2);
         return at < std::size(userLib) ? userLib[at] : "";
     }},
    {"AnCategory.isJXR",
     [](std::string category) { return category == AnCategory::EFFECT || category == AnCategory::NEIGUAN; }},
};

// Three sets of monsters that only scripts use. Each has three functions, such as AnKind.addDefense(id),
// AnKind.removeDefense(id) and AnKind.isDefense(id). The first two also take a list of ids.
const bool setsAreOffered = [] {
    // The loop runs once, while this constant is initialized. Each pass creates a separate set,
    // and the lambdas of that pass hold copies of the pointer to it. So the three functions of one
    // name work on the same set, and it outlives the pass.
    for (std::string name : {"Defense", "DefenseId", "UnDispose"}) {
        auto ids = std::make_shared<std::set<std::string>>();
        // Turns both forms of the argument into one: a list gives its items, and a single id
        // becomes a list of one. The result is a copy, so the loops below don't depend on the
        // script's list.
        auto idsIn = [](const ScriptValue& given) {
            const ScriptList* list = shapes::listOf(given);
            return list ? list->items : ScriptArgs{given};
        };
        OfferAs("AnKind.add" + name, [ids, idsIn](ScriptValue given) {
            // Ids are kept as texts because the function that looks them up takes its id as a
            // text. An id that is added twice is stored once, so removing it once is enough.
            for (const ScriptValue& id : idsIn(given)) ids->insert(id.text());
        });
        OfferAs("AnKind.remove" + name, [ids, idsIn](ScriptValue given) {
            for (const ScriptValue& id : idsIn(given)) ids->erase(id.text());
        });
        OfferAs("AnKind.is" + name, [ids](std::string id) { return ids->contains(id); });
    }
    return true;
}();

// The effect of a camp fire, which grows with the number of players around it.
Value getKaohuo(int32_t npc, int32_t heads) {
    // Searches from the end for the last threshold in "effect_val" that the number of players
    // reaches, so the thresholds have to ascend. With 1, 3, 5 and 4 players, index 2 fails and
    // index 1 fits, which selects the second effect.
    const Value& row = table("toast")[npc];
    // The loop stops at index 0 without testing it, so fewer players than the first threshold
    // still get the first effect. An empty list makes `last` -1, and the maximum below turns that
    // into 0.
    auto last = static_cast<int>(row["effect_val"].size()) - 1;
    while (last > 0 && heads < row["effect_val"][last].i()) --last;
    return row["effect_id"][std::max(last, 0)];
}

const Offer<&ColorUtil::getStrByColor, &ColorUtil::getColorStr> colors;
// The part of an item's record that the functions below need: the id of its kind.
struct Kind {
    int32_t cid;
};

const Offer<&ItemUtil::getProColorStr, &ItemUtil::canUse, &ItemUtil::isItemJopOrSex> itemRules;
// Those functions that take a Kind build a PropsVO from its id, so the properties come from there
// and not from the script's record.
const OfferAs itemKinds[] = {
    {"ItemUtil.isEqupetJop", [](Kind item, bool second) { return ItemUtil::isEqupetJop(PropsVO(item.cid), second); },
     false},
    {"ItemUtil.isEquJob",
     [](Kind item) {
         // True means that the item is for a job other than the one getBaseFun() gives. Job 0
         // always gives false, so such an item never counts as one for another job.
         int32_t job = PropsVO(item.cid).job;
         return job && job != session<UserData>().getBaseFun();
     }},
    {"ItemUtil.isEqupetSex", [](Kind item) { return ItemUtil::isEqupetSex(PropsVO(item.cid)); }},
    {"ItemUtil.getItemCool", [](int32_t cid) { return PropsVO(cid).cool; }},
    {"ItemUtil.getKaohuo", getKaohuo},
    {"ItemUtil.geteqColorStr",
     [](int32_t quality, int32_t level, bool big) {
         // Below this level the quality decides, and from it on only the level does. The pictures
         // are numbered from 0: level 8 ends in "_0", and level 10 with `big` gives
         // "png.comp.gezi60.tx_qh_2".
         constexpr int32_t firstWithFrame = 8;  // from this level on each level has a frame of its own
         if (level < firstWithFrame) return ItemUtil::getProColorStr(quality);
         return "png.comp.gezi" + std::string(big ? "60" : "40") + ".tx_qh_" + std::to_string(level - firstWithFrame);
     },
     false},
    {"ItemUtil.getItemLen",
     [](int32_t container) {
         // These are the numbers of places in the two containers that are known here. For every
         // other container the answer is 0.
         if (container == SequenceUtil::sBag) return 35;
         return container == SequenceUtil::sBody ? 8 : 0;
     }},
    {"ItemUtil.CanDarghotkey", [](int32_t kind) { return kind < ItemConst::SKILL; }},
};

// Lists of words, such as the names of attributes. The words come from the texts with these numbers, each of which can
// contain several words with commas between them.
template <int32_t... texts> std::vector<std::string> wordsOf() {
    // The words are appended in the order of the template arguments, and scripts get one flat
    // list. If a text gains or loses a comma, all words after it move to another index. A number
    // that is given twice, such as 10079 in TooTipsUtil.needDesc, adds its words twice.
    std::vector<std::string> all;
    for (const std::string& text : {language(texts)...})
        for (std::string_view word : split(text, ',')) all.emplace_back(word);
    return all;
}
const OfferAs wordLists[] = {
    {"ColorUtil.EQCOLORNAME", Told{wordsOf<10117>}},
    {"ItemConst.ItamAddarr", Told{wordsOf<10171>}},
    {"ItemConst.ItamDelarr", Told{wordsOf<10172>}},
    {"TipConst.ShuXingNamearr", Told{wordsOf<101248>}},
    {"TipConst.ShuXingNamearr1", Told{wordsOf<101248>}},
    {"TipConst.ShuXingNamearr2", Told{wordsOf<1012482>}},
    {"TipConst.XiLianShuXingNamerr", Told{wordsOf<1012483>}},
    {"TipConst.EQtypeNamearr", Told{wordsOf<10116>}},
    {"TipConst.EQPart", Told{wordsOf<10116>}},
    {"TipConst.sexArr", Told{wordsOf<10110, 10004, 10005>}},
    {"TipConst.Fanarr", Told{wordsOf<10110, 10072, 10073, 10074>}},
    {"TooTipsUtil.eqdescArr", Told{wordsOf<1012481>}},
    {"TooTipsUtil.needDesc", Told{wordsOf<10109, 10111, 10079, 10079, 10100, 10100, 10101, 10101, 10075, 10075, 10076,
                                          10076, 10099, 10103, 10104, 10107, 10105, 10106, 101041, 101042>}},
    {"ChatUtil.chatTypestrArr", Told{wordsOf<10187>}},
    {"TipConst.shenqiArr", Told{wordsOf<215528>}},
    {"ItemUtil.SuperItemNamearr", Told{wordsOf<10118>}},
};

// The ending of a model's file: 1 is its shape, 2 an animation and 3 a texture.
std::string endingOf(int32_t type) {
    // The first entry is a filler so that the type serves as the index. A type outside 1 to 3
    // gives no ending.
    constexpr const char* endings[] = {"", ".mesh", ".anim", ".png"};
    return type > 0 && type < 4 ? endings[type] : "";
}
// A pet's id is the name of its folder, while others look theirs up in the column "jid". Only
// animations have files named after `key`; the shape and the texture are both called "beast". So
// type 2 with the key "run" ends in "/run.anim", and type 1 in "/beast.mesh". Without a folder the
// result is "", so that no address with a gap is made.
std::string getBaseUrl(const std::string& category, const std::string& cid, const std::string& key, int32_t type) {
    std::string folder = category == AnCategory::PET ? cid : table("robot")[cid].s("jid");
    std::string file = type == 2 ? key : "beast";
    return folder.empty() ? ""
                          : Version::add(UrlManager::playerURL + category + "/" + folder + "/" + file + endingOf(type));
}
// An animation has no look in its name, so all looks of a part share it. Shapes and textures get
// the item's "jid", or "normal" if the id is 0: the name "body" with id 0 and type 3 gives
// "body_normal.png".
std::string get3DCategory(const std::string& library, const std::string& name, int32_t cid, int32_t type) {
    std::string look = type == 2 ? "" : "_" + (cid ? table("item")[cid].s("jid") : "normal");
    return Version::add(UrlManager::playerURL + library + "/" + name + look + endingOf(type));
}
const Offer<&UrlManager::resURL, &UrlManager::iconURL, &UrlManager::imgURL, &UrlManager::soundURL,
            &UrlManager::playerURL, &UrlManager::mapURL, &UrlManager::modalURL, &UrlManager::getPackName,
            &UrlManager::getAudioMusic, &UrlManager::getModuleSound, &UrlManager::getNpcMusic,
            &UrlManager::getScenceMusic, &UrlManager::getOtherDat, &UrlManager::getNPCnameImg, &UrlManager::init>
    roots;
// Reads resURL at each call, so the result follows a later change of it.
std::string effecturl() { return UrlManager::resURL + "jxr/effect/"; }
const OfferAs places[] = {
    {"UrlManager.mapDir", Told{&UrlManager::mapDir}},
    {"UrlManager._mapDir", Told{&UrlManager::mapDir}},
    {"UrlManager.getCompPng", &UrlManager::getCompPng, false},
    {"UrlManager.getURL",
     [](std::string category, std::string name, int32_t action, std::optional<std::string> ending) {
         // A negative action or a user means that the name is already the one of the file.
         // Otherwise getjid determines it from the row in "robot". Without a given ending the file
         // ends in "dat".
         bool isWhole = action < 0 || category == AnCategory::USER;
         return UrlManager::getURL(category, isWhole ? name : AnCategory::getjid(table("robot")[name], name), action,
                                   ending.value_or("dat"));
     },
     nullptr},
    {"UrlManager.getYuanTou",
     [](std::string cid) { return UrlManager::resURL + UrlManager::getPackName("icon") + "/" + cid + ".atf"; }},
    {"UrlManager.getUIaesst", [](std::string name) { return UrlManager::resURL + "ui_m/" + name + ".mui"; }},
    {"UrlManager.getUIXMLaesst", [](std::string name) { return UrlManager::resURL + "uixml/" + name + ".xml"; }},
    {"UrlManager.getEffectTex", effecturl},
    {"UrlManager.effecturl", Told{effecturl}},
    {"UrlManager.getModule",
     [](std::string) { return Version::add(ServerConfig::res + "Module/"); }},  // modules have no files any more
    {"UrlManager.moduleURL", Told{[] { return "Module/"; }}},
    {"UrlManager.getBaseUrl", getBaseUrl},
    {"UrlManager.get3DCategory", get3DCategory},
    {"UrlManager.getNewIcomImg", [](std::string name) { return "png.xingongneng." + name; }},
    {"UrlManager.getUserHead",
     [](std::string faction, std::string sex) { return "png.zuoshang." + faction + "_" + sex; }},
    {"UrlManager.getMouseCursorSkin", [](std::string name) { return "png.comp.mouse.mouse_" + name; }},
};

// getCDInfo gives points relative to the middle of the square. drawCD calculates with such points
// too, and moves them to their place only at the end.
struct BorderPoint {
    double x, y;
};
// The point in which a ray from the middle of a square meets the border. The angle is measured from the right, and y
// points downwards.
BorderPoint getCDInfo(double degrees, double side) {
    // Angles from 0 to 360 are expected. The diagonals divide the square into four parts, one for
    // each side. On the left and right x is fixed and y follows from the slope, and at the top and
    // bottom it is the other way round. This keeps the slope small where it is a factor and at
    // least about 1 where it is a divisor, so nothing is divided by zero. With side 60, 45 degrees
    // give the corner (30, 30), and 180 degrees give (-30, 0).
    double half = side / 2, slope = std::tan(degrees * M_PI / 180);
    if (degrees < 45 || degrees > 315) return {half, half * slope};
    if (degrees < 135) return {half / slope, half};
    return degrees < 225 ? BorderPoint{-half, -half * slope} : BorderPoint{-half / slope, -half};
}
// The outline of a sector of a square with its middle at x and y. Scripts draw the rest of a cooldown with it. The
// outline goes from the middle to the border, along the corners between both angles, and back to the middle.
std::vector<BorderPoint> drawCD(double x, double y, double side, double start, double end) {
    // Adding 100 turns also makes negative angles positive.
    auto withinCircle = [](double degrees) { return std::fmod(degrees + 36000, 360); };
    // Corner 0 is the one at the bottom right, at 45 degrees. The others follow clockwise.
    auto firstCornerBehind = [](double degrees) { return static_cast<int>((degrees + 45) / 90); };
    // Both angles have to lie within one turn before they are compared below. For example, -90
    // becomes 35910, and the remainder is 270.
    start = withinCircle(start);
    end = withinCircle(end);
    std::vector<BorderPoint> outline{{0, 0}, getCDInfo(start, side)};
    // An end before the start means that the sector passes 0 degrees, so the end is counted one
    // turn further. From 270 to 180 the start gives 3 and the end, as 540, gives 6. The loop then
    // adds the corners 3, 0 and 1: top right, bottom right and bottom left.
    int endCorner = firstCornerBehind(end < start ? end + 360 : end);
    for (int i = firstCornerBehind(start); i < endCorner; ++i) {
        // After a whole turn `i` goes on with 4 for the corner at the bottom right, so the
        // remainder leads back to 0 to 3.
        int corner = i % 4;
        bool isRight = corner == 0 || corner == 3, isBottom = corner < 2;
        outline.push_back({isRight ? side / 2 : -side / 2, isBottom ? side / 2 : -side / 2});
    }
    outline.push_back(getCDInfo(end, side));
    outline.push_back({0, 0});
    // All points, including the middle at both ends, are moved together, since up to here the
    // middle was at 0, 0.
    for (BorderPoint& point : outline) {
        point.x += x;
        point.y += y;
    }
    return outline;
}
const OfferAs sectors[] = {{"Utils.getCDInfo", getCDInfo}, {"Utils.drawCD", drawCD}};

// The result of Utils.Arrto3D. Scripts read the four numbers by these names.
struct Vector3D {
    double x, y, z, w;
};
const OfferAs numbers[] = {
    {"Utils.Arrto3D",
     [](std::optional<std::vector<double>> list) -> std::optional<Vector3D> {
         if (!list) return {};
         // The indexes below need four entries. A shorter list is filled up with zeros, and
         // numbers after the fourth are dropped. Only a missing list gives no vector at all.
         list->resize(4);  // a missing fourth number is 0
         return Vector3D{(*list)[0], (*list)[1], (*list)[2], (*list)[3]};
     }},
    {"Utils.getArray",  // sorts the list by its numbers, and returns the same list
     [](ScriptValue given) {
         // The list is sorted in place, so the script sees the new order through its own variable
         // too. Entries with equal numbers keep their order, and a value that isn't a list is
         // returned as it is.
         if (ScriptList* list = shapes::listOf(given)) std::ranges::stable_sort(list->items, {}, &ScriptValue::whole);
         return given;
     }},
    {"MathUtil.getNextPow2", [](int32_t size) { return std::bit_ceil(static_cast<uint32_t>(std::max(size, 1))); }},
};

// The type of the parameter selects the version for `double` among the overloads of functions such
// as std::fabs, which can't be passed by name alone.
template <double (*f)(double)> double ofOne(double number) { return f(number); }
// Calculates the largest or smallest of any number of arguments.
template <double (*f)(double, double)> ScriptValue ofAll(const ScriptArgs& args) {
    // Without arguments the result is NaN. Otherwise the first number is the start, and comparing
    // it with itself in the loop changes nothing. std::fmax and std::fmin prefer a number to NaN,
    // so NaN among other numbers is passed over.
    double result = args.empty() ? NAN : args[0].number();
    for (const ScriptValue& more : args) result = f(result, more.number());
    return result;
}
// Math.round rounds halves upwards, as scripts expect: -2.5 becomes -2, whereas std::round would
// give -3.
const OfferAs arithmetic[] = {
    {"Math.PI", Told{[] { return M_PI; }}},
    {"Math.abs", ofOne<std::fabs>},
    {"Math.ceil", ofOne<std::ceil>},
    {"Math.floor", ofOne<std::floor>},
    {"Math.round", [](double number) { return std::floor(number + .5); }},
    {"Math.sqrt", ofOne<std::sqrt>},
    {"Math.sin", ofOne<std::sin>},
    {"Math.cos", ofOne<std::cos>},
    {"Math.atan2", [](double y, double x) { return std::atan2(y, x); }},
    {"Math.pow", [](double number, double power) { return std::pow(number, power); }},
    {"Math.max", ofAll<std::fmax>},
    {"Math.min", ofAll<std::fmin>},
    {"Math.random", [] { return chance(); }},
};

// Identifies a player, monster or thing in a scene.
struct Identity {
    int32_t kind;
    int64_t id;
    // Both fields have to agree, so the same id with another kind is something else.
    bool operator==(const Identity&) const = default;
};
// Two missing identities would be equal as optionals. The test of `first` makes the answer false
// for them.
bool isSame(std::optional<Identity> first, std::optional<Identity> second) { return first && first == second; }
// In getUserIdStr the first argument has no effect. getThingName takes the sex first but writes
// the faction first: sex "1" and faction "2" give "u21".
const OfferAs identities[] = {
    {"Utils.getThingId", [](int32_t type, int64_t id) { return std::to_string(type) + "_" + idText(id); }},
    {"Utils.getUserIdStr", [](std::string, std::string sex) { return "u" + sex; }},
    {"Utils.getThingName", [](std::string sex, std::string faction) { return "u" + faction + sex; }},
    {"Utils.equalsAnData", isSame},
    {"Utils.equalsThingData", isSame},
};

}  // namespace
