// The names of tables as scripts write them: Definitions.ITEM is "item".
#include "base/text.h"
#include "script/Offer.h"

namespace {

// The loop at the end writes these in capitals for scripts, so "skill_effect" is offered as
// SKILL_EFFECT while the table keeps its small letters. The pieces of text are joined without
// anything between them, so each line but the last must end with a space, or two names would run
// together. Spellings have to stay as they are, because they are the names of the tables.
constexpr std::string_view inCapitals =
    "effect lizidata scene robot drop toast item prop skill bloodline state suit mounts newdialog goal equip "
    "guard soul soul_exchange map_tips skill_effect skill_up signed promote mystrong strong newbie skill_desc "
    "sundry equip_shield shield_level scene_boss question escort elite random title treasure mall activity_gift "
    "activity lianzhao post transmigration translate_limit buy_exp yellow gamegift activity_hefu xiaotishi "
    "tongguan xinshi league_battle activity_info sign_in recharge_everyday other_activity fighting_exp "
    "lucky_award award_show backstage_recharge right_button_open recharge_bag zaxiang offline kill_boss cheap_buy "
    "lianxu_chognzhi consume_rank worship_hero cheap_gift backstage equip_lianti new_title equip_illustrations "
    "equip_illustrations_refine equip_illustrations_level equip_illustrations_inherit union score_store andian "
    "jifen_random goal_award xilian lunhui cszb back_gaosheng back_baozang qiling yjbaozang";
// The name and the table are the same here, with the same letters. "buy_exp" is in both lists on
// purpose of neither replacing the other: scripts find the table as BUY_EXP and as buy_exp.
constexpr std::string_view asTheyAre =
    "VIP realm part_refine pet_quality pet_level pet_zhuanzhi pet_skill pet_trans equip_seal fight_sundry "
    "duplicate loop_award battle league back hook_desc achievement shield scene_elite buy_exp shenlu script "
    "loop_boss activity_dbqb activity_swy title_point activity_hssr paodian boss_point weiwang create_fujuese "
    "gouhuo_task";
// Pairs of the name for scripts and the table, for names that neither rule gives. Several names
// may lead to one table, as `duihuan` and `SHANGCHENG` do to "mall", which is also MALL. Take care
// when moving entries: CHANGE means "change_career", so the table "change", here `changDui`, can't
// go into the list for capitals.
constexpr std::pair<const char*, const char*> underOthers[] = {
    {"ERROR", "client_error"},
    {"LANG", "client_lang"},
    {"PRO_ROBOT", "grass"},
    {"CHANGE", "change_career"},
    {"TOUHUISHOU", "toulu_huishou"},
    {"HUOYUE", "active_info"},
    {"SYSTEMOPEN", "system_open"},
    {"DuplicatePoint", "scriptpach"},
    {"SkillProp", "skill_prop"},
    {"Evalution", "evalution"},
    {"TROUTINE", "t_routine"},
    {"RBRACE", "t_branch"},
    {"TTRUCK", "t_truck"},
    {"GONGFUKING", "gongfu_king"},
    {"TLOOP", "t_loop"},
    {"TEscort", "t_escort"},
    {"MONSTER", "monstertype"},
    {"SCENCE_effect", "scene_effect"},
    {"FaceHead", "face_head"},
    {"ForgeHc", "foundry"},
    {"Wing", "wing_level"},
    {"Eqlvlsuit", "equiplvl_suit"},
    {"medal", "achievement_award"},
    {"Shop", "shop"},
    {"Shoping", "shoping"},
    {"Token", "token"},
    {"Entrust", "entrust"},
    {"duihuan", "mall"},
    {"kaohuo", "toast"},
    {"smmall", "sm_mall"},
    {"Downlvl", "down_level"},
    {"Language", "language_client"},
    {"newBieopen", "newdialog"},
    {"shenLuJiaCheng", "shenlu_ex"},
    {"changDui", "change"},
    {"TaFang", "new_tafang"},
    {"TaFangYinDao", "new_tafang_yindao"},
    {"Baoduihuan", "exchange"},
    {"SHANGCHENG", "mall"},
    {"mobaichengzhu", "activity_worship"},
    {"LEAGUETAFABG", "league_tafang"},
    {"LEAGUEBUILD", "league_build"},
    {"levelsuit", "level_suit"},
    {"KLMEN", "klmen_scene"},
    {"kfbattle", "kf_battle"},
    {"SHIZHUANG", "clothes"},
    {"GUOZHANDENGJI", "guojia"},
    {"Fetter", "fetter"},
    {"BattleDrum", "league_zhangu"},
    {"NEWTalent", "new_talent"},
    {"SUPERDAN", "super_dan"},
    {"EQUIP_ILLUSTRATIONS_GONGMING", "equip_illustrations_resonance"},
};

// The lambda keeps only a view of the table's name, so `table` must point to text that lasts as
// long as the program, as the literals above do. The name is copied into a new string and may be
// temporary. Nothing keeps the OfferAs itself, since constructing it is enough.
void offerName(const std::string& name, std::string_view table) {
    OfferAs("Definitions." + name, Told{[table] { return std::string(table); }});
}
// The variable exists for its initializer, which runs the loops once; its value is of no use. The
// lists above are constants, so they are ready by then.
const bool areNamed = [] {
    for (std::string_view table : split(asTheyAre, ' ')) offerName(std::string(table), table);
    for (std::string_view table : split(inCapitals, ' ')) {
        std::string name(table);
        // `toupper` leaves underscores alone and returns an int, hence the cast. The names must
        // stay plain ASCII, as a negative char isn't allowed there.
        for (char& letter : name) letter = static_cast<char>(std::toupper(letter));
        offerName(name, table);
    }
    for (auto [name, table] : underOthers) offerName(name, table);
    return true;
}();

}  // namespace
