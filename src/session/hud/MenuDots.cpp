#include "session/hud/MenuDots.h"

#include "gamedata/GameStatic.h"
#include "gamedata/UserData.h"
#include "screens/panels/rules.h"
#include "screens/panels/SystemOpen.h"
#include "screens/widgets/AddTishi.h"
#include "session/hud/menuButtons.h"
#include "zhukongUI.h"

// Whatever an event brings along.
struct Anything {};
template <> struct Taken<Anything> {
    static Anything from(Args, size_t) { return {}; }
};

namespace {

constexpr int together = 150;  // milliseconds: much changes at once

// What tells that there may be something new behind a panel's button.
struct Cause {
    Event event;
    const char* key;
};
constexpr Cause causes[] = {
    {"updataCurrShieldExp", "juese"},
    {"upzhaunsehng_redpoint", "juese"},
    {"uptianfu_gan", "juese"},
    {"up_lunhui_gantan", "juese"},
    {"renturnchangetranlvl", "juese"},
    {"up_hero_showgan", "hero"},
    {"return_jinengtupo", "jineng"},
    {"skill_tupo_showgan", "jineng"},
    {"skill_isuplevelshow", "jineng"},
    {"upherodaojudata", "jineng"},
    {"upherodaojudata", "chibang"},
    {"upherodaojudata", "zb_zhuzao"},
    {"upDateYiChuTishi", "yichu"},
    {"player_money_update", "zb_zhuzao"},
    {"updateproconts", "zb_zhuzao"},
    {"upmezhukong_redpoint", "zb_zhuzao"},
    {"S_BeastSoulIsTrue", "zb_zhuzao"},
    {"r_hunshigantan", "zb_zhuzao"},
    {"updatexingchen", "xingchen"},
    {"upmezhukong_redpoint", "chibang"},
    {"upmezhukong_redpoint", "tejie"},
    {"updateproconts", "tejie"},
    {"player_money_update", "tejie"},
    {"upmezhukong_redpoint", "bossjifen"},
    {"upshenshi_gan", "bossjifen"},
    {"upzuoqi_showtishigan", "zuoqi"},
    {"updateShengLingLvInfo_ZhuKongView", "shengling"},
    {"showShenBingGan", "shenbinglu"},
    {"up_yuanshentujiantishi", "yuanshen"},
    {"return_shengxing_gantanhao", "yuanshen"},
    {"upyuanshen_xing", "yuanshen"},
    {"showshengwangtishi", "shengwang"},
    {"showguanzhitishi", "guanzhi"},
    {"shoucangtishi", "shoucang"},
    {"updateChengjiuTishi", "chengjiu"},
    {"r_getYaoList", "hanghui"},
    {"r_h_tuteng", "hanghui"},
    {"r_h_tuteng1", "hanghui"},
    {"friendsenddaata", "haoyou"},
    {"return_email_gantanhao", "youjian"},
    {"team_stateupdate", "zudui"},
};

// What the list of ways to become stronger is told, by panel and tab.
struct Way {
    GameStatic::Strength way;
    const char* key;
    int tab;
};
constexpr Way ways[] = {
    {GameStatic::NEIGONG, "juese", 2},       {GameStatic::ZHUANSHENG, "juese", 3},
    {GameStatic::TIANFU, "juese", 4},        {GameStatic::JINENG, "jineng", 0},
    {GameStatic::TUPO, "jineng", 1},         {GameStatic::DUANZAO, "zb_zhuzao", 0},
    {GameStatic::LIANJIN, "zb_zhuzao", 1},   {GameStatic::BAOSHI, "zb_zhuzao", 2},
    {GameStatic::DAZAO, "zb_zhuzao", 3},     {GameStatic::SHENSHI, "bossjifen", 0},
    {GameStatic::CHIBANG, "chibang", 0},     {GameStatic::DAMO, "tejie", 1},
    {GameStatic::ZUOQI, "zuoqi", 0},         {GameStatic::GUANZHI, "guanzhi", 0},
    {GameStatic::SHENGWANG, "shengwang", 0}, {GameStatic::SHOUCANG, "shoucang", 0},
    {GameStatic::XUNZHANG, "chengjiu", 1},   {GameStatic::ZHANQI, "hero", 2},
    {GameStatic::JINGMAI, "hero", 1},
};

void dot(UIBase3D& button, bool on) { showTishi(button, on, button.width() - 22, -4); }

bool isDue(const MenuButton& button) {
    if (button.key == std::string_view("hanghui") && !myself().familyId) return false;
    return RedDot::isOn(button.key) && SystemOpen::OpenMobuleBoo(button.name, false);
}

bool isDue(const Way& way) {
    auto leads = [&](const MenuButton& button) { return way.key == std::string_view(button.key); };
    auto* button = std::ranges::find_if(menuButtons, leads);
    return RedDot::isOn(way.key, way.tab) && button != std::end(menuButtons) &&
           SystemOpen::OpenMobuleBoo(button->name, false) && SystemOpen::PageOpen(way.key, way.tab, false);
}

}  // namespace

MenuDots::MenuDots(zhukongUI& panel) : panel_(panel) {
    for (const Cause& cause : causes)
        addEvent(cause.event, [this, key = cause.key](Anything, Anything, Anything) { ask(key); });
    addEvent("playerlvlup", &MenuDots::askAll);
    askAll();
}

void MenuDots::ask(std::string_view key) {
    asked_.insert(key);
    doOnce(together, &MenuDots::refresh);
}

void MenuDots::askAll() {
    for (const MenuButton& button : menuButtons) ask(button.key);
}

void MenuDots::refresh() {
    auto asked = std::exchange(asked_, {});
    View* homes[] = {&panel_.view_zb, &panel_.view_btn, &panel_.view_sj, &panel_.mob_btn};
    for (const MenuButton& button : menuButtons) {
        if (!asked.contains(button.key)) continue;
        bool on = isDue(button);
        if (on) lit_.insert(button.name);
        else lit_.erase(button.name);
        if (UIBase3D* part = homes[button.row]->getComp(button.name)) dot(*part, on);
    }
    for (const Way& way : ways)
        if (asked.contains(way.key)) SendEvent("upzhukong_singered", static_cast<int32_t>(way.way), isDue(way));
    showGroups();
}

void MenuDots::showGroups() {
    auto isLit = [this](MenuButton::Row row) {
        return any(menuButtons, [&](const MenuButton& button) {
            return button.row == row && button.lightsRow && lit_.contains(button.name);
        });
    };
    bool equipment = isLit(MenuButton::Equipment), growth = isLit(MenuButton::Growth),
         social = isLit(MenuButton::Social);
    dot(panel_.mob_btn.btn_zb, equipment), dot(panel_.mob_btn.but_chengzhang, growth);
    dot(panel_.mob_btn.btn_shejiao, social);
    dot(panel_.btn_zhukongzuo, equipment || growth || lit_.contains("but_js") || lit_.contains("but_zs"));
    dot(panel_.btn_zhukongyou, social || lit_.contains("but_hh"));
}
