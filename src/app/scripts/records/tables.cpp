// Offers the game's tables to scripts, which have a separate function for each table.
#include "base/text.h"
#include "gamedata/Cell.h"
#include "gamedata/Definitions.h"
#include "gamedata/reading.h"
#include "script/Offer.h"
#include "script/Script.h"
#include "script/SharedTable.h"

namespace {

// The function `name` returns the table, or a row of it. With a field it returns only this field of the row.
struct Getter {
    // The third name is optional, so the entries of both lists below share this type. The strings
    // are literals, which live as long as the program, so the pointers stay valid in the functions
    // that keep a reference to an entry.
    const char *name, *table, *field = "";
};
// Several functions may lead to one table: getBuyExp and getbuy_exp both give "buy_exp", and
// getShoping and getMallAll both give "mall". Within a session they hand out the same object. Only
// the name and the table of an entry are read here, so a field would have no effect in this list.
constexpr Getter wholeTables[] = {
    {"getYjBaoZang", "yjbaozang"},
    {"getQiLing", "qiling"},
    {"getBackGaoSheng", "back_gaosheng"},
    {"getBackBaoZang", "back_baozang"},
    {"getNewTiltil", "new_title"},
    {"getCsZb", "cszb"},
    {"getLunHui", "lunhui"},
    {"getXiLian", "xilian"},
    {"getZhenFuZhilu", "goal_award"},
    {"getJifenRand", "jifen_random"},
    {"getScorestore", "score_store"},
    {"getAndianData", "andian"},
    {"getXinHuodong", "activity_info"},
    {"getXinSign", "sign_in"},
    {"getLuckAward", "lucky_award"},
    {"getXinEveryDay", "recharge_everyday"},
    {"getXinOtherData", "other_activity"},
    {"getZhanLingDate", "fighting_exp"},
    {"getBackCZ", "backstage_recharge"},
    {"getYouShang", "right_button_open"},
    {"getUnion", "union"},
    {"getNewBossS", "kill_boss"},
    {"getNewXiang", "cheap_buy"},
    {"getNewLianXC", "lianxu_chognzhi"},
    {"getNewXiaoR", "consume_rank"},
    {"getNewCbYX", "worship_hero"},
    {"getNewTeH", "cheap_gift"},
    {"getNewTaLent", "new_talent"},
    {"getGouhuo", "gouhuo_task"},
    {"getOFFLINE", "offline"},
    {"getXinShi", "xinshi"},
    {"getTongGuan", "tongguan"},
    {"getKLMENAll", "klmen_scene"},
    {"getKLMENs", "klmen_scene"},
    {"getXiaotishi", "xiaotishi"},
    {"getHefuData", "activity_hefu"},
    {"getLevelsuit", "level_suit"},
    {"getLEAGUETAFABG", "league_tafang"},
    {"getLEAGUEBUILD", "league_build"},
    {"getGAMEGIFT", "gamegift"},
    {"getShenLuEX", "shenlu_ex"},
    {"getBossPoint", "boss_point"},
    {"getPaodian", "paodian"},
    {"getLOOPBOSS", "loop_boss"},
    {"getChangDui", "change"},
    {"getTitlePoint", "title_point"},
    {"getSWY", "activity_swy"},
    {"getDbqb", "activity_dbqb"},
    {"getDownlvl", "down_level"},
    {"getKaohuo", "toast"},
    {"getJingJianSmmall", "sm_mall"},
    {"getToken", "token"},
    {"getShopData", "shop"},
    {"getShoping", "mall"},
    {"getChengjiu", "chengjiu"},
    {"getLeague", "league"},
    {"getForgeHc", "foundry"},
    {"getscene_effect", "scene_effect"},
    {"getErrorConfig", "client_error"},
    {"getTransData", "transmigration"},
    {"getscene_elite", "scene_elite"},
    {"getLangConfig", "client_lang"},
    {"getEqlvlsuit", "equiplvl_suit"},
    {"getPost", "post"},
    {"getLianzhao", "lianzhao"},
    {"getActivity", "activity"},
    {"getTEscort", "t_escort"},
    {"getTloop", "t_loop"},
    {"getActivity_Gift", "activity_gift"},
    {"getHook", "hook_desc"},
    {"getMallAll", "mall"},
    {"getBack", "back"},
    {"getElite", "elite"},
    {"getEscort", "escort"},
    {"getBattle", "battle"},
    {"getGongFuKing", "gongfu_king"},
    {"getDuplicate", "duplicate"},
    {"getSundryOBJ", "fight_sundry"},
    {"getAwardShowData", "award_show"},
    {"getWingObj", "wing_level"},
    {"getAchievementObj", "achievement"},
    {"getMeadl", "achievement_award"},
    {"getShield", "shield"},
    {"getRefineOBJ", "part_refine"},
    {"getSealOBJ", "equip_seal"},
    {"getJingOBJ", "realm"},
    {"getChanOBJ", "evalution"},
    {"getnewbieOpen", "newdialog"},
    {"getTisheng", "promote"},
    {"getHoistStrongData", "mystrong"},
    {"getHoistData", "strong"},
    {"getHuoyue", "active_info"},
    {"getVIP", "VIP"},
    {"getChageRed", "recharge_bag"},
    {"getToulu", "toulu_huishou"},
    {"getBuyExp", "buy_exp"},
    {"getbuy_exp", "buy_exp"},
    {"getguard", "guard"},
    {"getQuestion", "question"},
    {"getsoul", "soul"},
    {"getsoul_exchange", "soul_exchange"},
    {"getsigned", "signed"},
    {"getYuanShenData", "equip_illustrations"},
    {"getYuanShenDataRefine", "equip_illustrations_refine"},
    {"getYuanShenDataLevel", "equip_illustrations_level"},
    {"getYuanShenDataInherit", "equip_illustrations_inherit"},
    {"getYuanShenGong", "equip_illustrations_resonance"},
    {"getBFskill", "skill"},
    {"getMounts", "mounts"},
    {"getProp", "prop"},
    {"getLineTask", "t_truck"},
    {"getLoopAward", "loop_award"},
    {"getBranchtask1", "t_branch"},
    {"getRandom", "random"},
    {"getGoldData", "goal"},
    {"getnewdialog", "newdialog"},
    {"getLevelObjddd", "title"},
    {"getYellow", "yellow"},
    {"getItemObj", "item"},
    {"getToast1", "toast"},
    {"getPetTran1", "pet_trans"},
    {"getPetLVL", "pet_level"},
    {"getPetZhuanZhi", "pet_zhuanzhi"},
    {"getshieldNY", "equip_shield"},
    {"getDunPaiLvl", "shield_level"},
    {"getWorlBossd", "scene_boss"},
    {"getLeague_bat", "league_battle"},
    {"getPet_skill", "pet_skill"},
    {"getPetPro_Qua1", "pet_quality"},
    {"getGuoZhanDengJi", "guojia"},
    {"getCreateFuJueseData", "create_fujuese"},
    {"getBACKSTEGE", "backstage"},
    {"getEQUIP_LIANTI", "equip_lianti"},
};
// These functions take the id of a row. getSkill with "12" gives row 12 of "skill", while
// getSkill1 with "12" gives only the "fighting" of that row. A new getter for a row or a column
// needs just an entry here, as the loop further down registers whatever the list contains.
constexpr Getter rowsById[] = {
    {"getMobaichengzhu", "activity_worship"},
    {"getSuperDanObj", "super_dan"},
    {"getCurMaplvData", "offline"},
    {"getBattleDrumCurData", "league_zhangu"},
    {"getFettersCurData", "fetter"},
    {"getKLMEN", "klmen_scene"},
    {"getPaodianObj", "paodian"},
    {"getLanguageObj", "language_client"},
    {"getLanguageData", "language_client"},
    {"getSmmall", "sm_mall"},
    {"getfaceHead", "face_head"},
    {"getMONSTER", "monstertype"},
    {"getTransLimitObj", "translate_limit"},
    {"getscene_elite_Obj", "scene_elite"},
    {"getMall", "mall"},
    {"getScriptDates", "script"},
    {"getSkillTip", "skill_prop"},
    {"getnewbieObjOpen", "newdialog"},
    {"getnewbieObj", "newbie"},
    {"getSkilleff", "skill_effect"},
    {"getSkillObj", "skill"},
    {"getSkillVO", "skill"},
    {"getSkill", "skill"},
    {"getSkillUpVo", "skill_up"},
    {"getmaptips", "map_tips"},
    {"getScene", "scene"},
    {"getItem", "item"},
    {"getGem", "item"},
    {"getMountsBycid", "mounts"},
    {"getTokentask", "t_routine"},
    {"getBranchtask", "t_branch"},
    {"getStortAward", "treasure"},
    {"getTransfer", "change_career"},
    {"getDrop", "drop"},
    {"getToast", "toast"},
    {"getRobot", "robot"},
    {"getGrass", "grass"},
    {"getPetTran", "pet_trans"},
    {"getPetBloodline", "bloodline"},
    {"getState", "state"},
    {"getSuitInfo", "suit"},
    {"getCreateFuJueseDataObj", "create_fujuese"},
    {"getShop", "shop"},
    {"getSkillprop", "skill_prop"},
    {"getLoopAwardObject", "loop_award"},
    {"getLanguage", "language_client", "str"},
    {"getSkill1", "skill", "fighting"},
    {"getSkillClass", "skill_effect", "class_name"},
    {"getsystemopen", "system_open", "open_realm"},
    {"getSystemVisible", "system_open", "show"},
    {"getMonsters", "scene", "monster"},
    {"getNPCs", "scene", "npc"},
    {"getItem1", "prop", "limit"},
    {"getItem_b", "prop", "effect"},
    {"getPropH", "prop", "effect"},
};
// The tables that scripts have used so far. All scripts get the same object for a table, so that changes by one script
// are seen by the others, and by the game.
struct ScriptTables : Owner {
    // The key is the name of the table. An entry appears when a script first asks for the table
    // and goes away when renew replaces the table, so that the next request builds a new object
    // from the new rows.
    std::map<std::string, ScriptValue> byName;
};
// Returns a table for scripts. Changes by scripts reach the game when it reads the table the next time.
ScriptValue shown(const std::string& name) {
    // Without a session there is no place to keep a shared object. Each call then converts the
    // table anew, and what a script changes in the result is not passed on to the game.
    if (!hasSession()) return fromValue(table(name));
    // The reference stays valid while entries for other tables are added, because std::map does
    // not move its elements.
    ScriptValue& known = session<ScriptTables>().byName[name];
    // The entry that [] has just created holds no object yet, so it falls through and is filled. A
    // table that gave no object last time is also looked up again, which lets a table that is
    // added later be found.
    if (known.object()) return known;
    // The function passed here handles changes by scripts. It doesn't convert the rows at once but
    // leaves that to the moment before the game reads the table.
    known = sharedTable(table(name), [name] {
        // The capture holds the script's object and not a converted copy of it. The conversion
        // runs later, so it also includes changes made between this call and the next reading.
        beforeReading(name, [name, rows = shown(name)] { replaceTable(name, toValue(rows)); });
    });
    return known;
}
// Returns a row of a table, or a field within it. Null if there is none.
template <class... Name> ScriptValue shown(const std::string& table, const Name&... path) {
    // This calls the plain function above and not this template again, since C++ prefers a
    // function that is no template when both fit equally well. The next line then goes down one
    // name at a time: the path "title", "7", "name" takes the member "title", its row 7 and the
    // name in it.
    ScriptValue value = shown(table);
    ((value = value.get(path)), ...);
    // Only a missing value becomes null here. A 0 or an empty text in the table is returned as it
    // is, unlike in getDef.
    return value.isNothing() ? nullptr : value;
}

// The initialisation of this constant runs the loops once at program start. No table is read at
// that time, only when a script calls one of the functions.
const bool gettersAreOffered = [] {
    // The functions keep a reference to their entry after the loop has ended. That works because
    // the entries are in arrays with static lifetime; a list local to this lambda would leave the
    // references dangling.
    for (const Getter& getter : wholeTables)
        OfferAs("Definitions." + std::string(getter.name), [&getter] { return shown(getter.table); });
    for (const Getter& getter : rowsById)
        OfferAs("Definitions." + std::string(getter.name), [&getter](std::string id) {
            // The first character of the field tells whether the entry names one. getLanguage with
            // "5" therefore reads row 5 of "language_client" and then its "str", whereas
            // getLanguageObj with "5" stops at the row.
            return *getter.field ? shown(getter.table, id, getter.field) : shown(getter.table, id);
        });
    return true;
}();

// Returns the value at a path such as "scene.30600.name". Null if there is none, or if it is 0 or empty.
ScriptValue getDef(const std::string& path) {
    // The first name selects the table, and each further one goes a level deeper.
    // "scene.30600.name" is split into "scene", "30600" and "name"; a path without a dot gives the
    // whole table.
    auto names = split(path, '.');
    ScriptValue value = shown(std::string(names.front()));
    for (size_t i = 1; i < names.size(); ++i) value = value.get(std::string(names[i]));
    // A caller can't tell a stored 0 from a missing entry by this result. Where the difference
    // matters, the last name has to be read separately, as getInt does.
    return value.truthy() ? value : nullptr;
}
// The field is not part of the path, so a stored 0 counts as a value. With the path "item.7", the
// field "price" and 50 as `otherwise`, a price of 0 gives 0, but a row without a price gives 50.
int32_t getInt(const std::string& path, const std::string& field, int32_t otherwise) {
    ScriptValue number = getDef(path).get(field);
    return number.isNothing() ? otherwise : number.whole();
}

// A table that the game itself doesn't have. Packages can bring it.
const Value& tableOfPackage(std::string_view name) { return table(name); }

// The first scene in which this NPC stands, or 0.
int32_t getSceneID(const std::string& npc) {
    // The "npc" column of a scene is looked up by the id of the NPC, so a hit needs no inner loop.
    // The scenes themselves are searched one after another in the order of the table, and the key
    // of the first match is the scene's id.
    for (const Value::Field& scene : table("scene").fields())
        if (!scene.value["npc"][npc].isNull()) return scene.key.i();
    return 0;
}
// The points at which a level of the realm begins, and the points from there to the next level.
std::vector<double> getMaxJJexp(int32_t level) {
    const Value& realm = tableOfPackage("realm");
    // For a level at or beyond the number of rows there is nothing to subtract, so a fixed pair is
    // returned. An empty table gives this pair for level 0 and above.
    if (level >= static_cast<int32_t>(realm.size())) return {-100, 10000};
    // The rows hold running totals, which is why the second number is a difference. If "vitality"
    // is 500 at this level and 800 at the next, the result is 500 and 300.
    double start = realm[level].d("vitality");
    return {start, realm[level + 1].d("vitality") - start};
}
// Collects the rows of one type in the order of the table, or an empty list if no row matches. The
// results are new objects with four of the columns, so scripts don't get the shared table here.
std::vector<Value> getSkilldesc(const std::string& type) {
    std::vector<Value> all;
    for (const Value::Field& field : tableOfPackage("skill_desc").fields()) {
        const Value& row = field.value;
        if (row.s("type") != type) continue;
        all.push_back(Value::object({{"id", row["id"]}, {"desc", row["desc"]}, {"kind", row["kind"]}}));
        all.back().set("name", row["name"]);
    }
    return all;
}
std::vector<MapPoint> getduplicatePoint(const std::string& id) {
    std::vector<MapPoint> points;
    const Value& numbers = tableOfPackage("scriptpach")[id]["pos"];  // x, y, x, y, ...
    // The condition checks the second number of a pair, so a single number left at the end is
    // ignored: five numbers give two points. The size is cast to a signed type to match the index.
    for (int i = 0; i + 1 < static_cast<int>(numbers.size()); i += 2)
        points.push_back({numbers[i].d(), numbers[i + 1].d()});
    return points;
}

// These functions need more than a plain lookup by table, id and column. Some replace unusable
// input or results: getPetPro_Qua takes a quality below 1 as 1, so that 0 and negative numbers
// lead to row 1.
const OfferAs rules[] = {
    {"Definitions.getTaskName", [](int32_t) -> Value { return {}; }},  // always null: the task's record has the name
    {"Definitions.getEntrust",
     [] {
         ScriptValue rows = shown("entrust");
         // Scripts get an empty object instead of null, so they can go through the entries without
         // checking first. This object is made for the one call and is not kept as the table.
         return rows.isNothing() ? std::make_shared<ScriptMap>() : rows;
     }},
    {"Definitions.getTitle", [](std::string id) { return shown("title", "title", id, "name"); }},
    {"Definitions.getTitleObj", [](std::string id) { return shown("title", "title", id); }},
    {"Definitions.getTitletitle", [] { return shown("title", "title"); }},
    {"Definitions.getTitleProperty", [] { return shown("title", "level"); }},
    {"Definitions.getpetcomarr", [] { return shown("sundry", "concen"); }},
    {"Definitions.getpetSkillexp", [] { return shown("sundry", "learn_skill"); }},
    {"Definitions.getValue", [](std::string id) { return shown("prop", id, "effect", "value"); }},
    {"Definitions.getSpeakDesc",
     [](std::string id) {
         ScriptValue desc = shown("robot", id, "desc");
         // An empty description counts as none, so a script has to check only for null.
         return desc.truthy() ? desc : nullptr;
     }},
    {"Definitions.getItemFind", [](std::string id) { return table("prop")[id]["effect"].s("name") == "find"; }},
    {"Definitions.getprice", [](std::string id) { return table("item")[id].i("price"); }},
    {"Definitions.getEquipactionType",
     [](std::string id) {
         const Value& row = table("item")[id];
         // An item whose part is 8 gives 3. An unknown item gives 0, which is also the result for
         // part 5.
         return row.isNull() ? 0 : row.i("part") - 5;
     }},
    {"Definitions.IsMountsbody", [](int32_t id) { return id >= 220540028 && id <= 220540031; }},
    {"Definitions.getItemCool", [] { return 1000; }},  // the cooldown of every item in milliseconds
    {"Definitions.getPetPro_Qua",
     [](int32_t quality) { return shown("pet_quality", std::to_string(std::max(quality, 1))); }},
    {"Definitions.getSceneID", getSceneID},
    {"Definitions.getMaxJJexp", getMaxJJexp},
    {"Definitions.getSkilldesc", getSkilldesc},
    {"Definitions.getduplicatePoint", getduplicatePoint},
};

// Replaces a whole table for the game and for scripts.
void renew(std::string_view name, Value rows) {
    replaceTable(name, std::move(rows));
    // Otherwise scripts would go on getting the object built from the old rows. A script that has
    // kept that object still sees the old rows until it asks for the table again.
    if (hasSession()) session<ScriptTables>().byName.erase(std::string(name));
}
// Adds rows to the table `name`. Without a name `rows` contains whole tables by their names, which replace the game's.
void addAll(const Value& rows, const std::optional<std::string>& name) {
    if (!name) {
        for (const Value::Field& newTable : rows.fields()) renew(newTable.name(), newTable.value);
        return;
    }
    // The changes are made in a copy, and the table is replaced in one step at the end.
    Value changed = table(*name);
    // A row with a known key replaces the old row as a whole; its columns are not merged. Adding
    // rows 2 and 3 to a table with rows 1 and 2 leaves the old row 1 and the new rows 2 and 3.
    for (const Value::Field& row : rows.fields()) changed.set(row.name(), row.value);
    // Rows that come as a list have no keys, so their positions serve as keys, starting at "0".
    for (size_t i = 0; i < rows.items().size(); ++i) changed.set(std::to_string(i), rows.items()[i]);
    // With no rows to add, the table and the object that scripts share are left alone.
    if (rows.size()) renew(*name, changed);
}

// The object GlobalVar.definitions, whose members are the tables: `GlobalVar.definitions.union` is the table "union".
struct Store : ScriptObject {
    ScriptValue get(const std::string& name) override {
        ScriptValue rows = shown(name);
        // Names that are no table lead to the members of Definitions, so its functions can also be
        // called through this object. If a table and a member have the same name, the table wins.
        return rows.isNothing() ? Script::getDef("Definitions").get(name) : rows;
    }
    // An assignment goes to Definitions and doesn't replace a table. Whole tables are replaced
    // through addAll.
    void set(const std::string& name, const ScriptValue& value) override {
        Script::getDef("Definitions").object()->set(name, value);
    }
    static ScriptValue getInstance() {
        // Created at the first call and then kept, so getInstance and GlobalVar.definitions give
        // scripts the same object.
        static const auto one = std::make_shared<Store>();
        return one;
    }
};

const OfferAs file[] = {
    {"Definitions.v", &Definitions::v},
    {"Definitions.mmp", Told{[] { return shown("mmp"); }}},
    {"Definitions.getInstance", &Store::getInstance},
    {"GlobalVar.definitions", Told{&Store::getInstance}},
    {"Definitions.getJson", [](std::string name) { return shown(name); }},
    {"Definitions.getOBJByName", [](std::string name) { return shown(name); }},
    {"Definitions.getDef", getDef},
    {"Definitions.getInt", getInt, 0},
    {"Definitions.getTask",
     [](int32_t id) {
         // The leading digits of a task's id choose its table. For 300012345 the division gives 3,
         // TASK_FILE_NAME has the name of the table under "3", and the row is then looked up by
         // the full id.
         constexpr int32_t idsPerTable = 100000000;
         std::string index = std::to_string(id / idsPerTable);
         ScriptValue table = Script::getDef("TaskConfig").get("TASK_FILE_NAME").get(index);
         return shown(table.text(), std::to_string(id));
     }},
    {"Definitions.addAll", addAll},
    {"Definitions.resolveFile",
     [](std::string json, std::optional<std::string> name) {
         auto read = parseJson(json);
         // Text that can't be parsed ends the call here, before any table has been changed.
         if (!read) throw ScriptError("this is no JSON");
         addAll(*read, name);
     }},
};

}  // namespace
