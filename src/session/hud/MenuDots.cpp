#include "session/hud/MenuDots.h"

#include "combat/events.h"
#include "combat/skills/events.h"
#include "gamedata/events.h"
#include "gamedata/GameStatic.h"
#include "gamedata/UserData.h"
#include "screens/panels/rules.h"
#include "screens/panels/SystemOpen.h"
#include "screens/widgets/AddTishi.h"
#include "session/hud/events.h"
#include "session/hud/menuButtons.h"
#include "world/entities/events.h"
#include "world/replication/events.h"
#include "zhukongUI.h"

namespace {

constexpr int together = 150;  // milliseconds: much changes at once

// What tells that there may be something new behind a panel's button.
struct Cause {
    Event event;
    const char* key;
};
constexpr Cause causes[] = {
    {Events::updataCurrShieldExp, "juese"},
    {Events::upzhaunsehng_redpoint, "juese"},
    {Events::uptianfu_gan, "juese"},
    {Events::up_lunhui_gantan, "juese"},
    {Events::renturnchangetranlvl, "juese"},
    {Events::up_hero_showgan, "hero"},
    {Events::return_jinengtupo, "jineng"},
    {Events::skill_tupo_showgan, "jineng"},
    {Events::skill_isuplevelshow, "jineng"},
    {Events::upherodaojudata, "jineng"},
    {Events::upherodaojudata, "chibang"},
    {Events::upherodaojudata, "zb_zhuzao"},
    {Events::upDateYiChuTishi, "yichu"},
    {Events::player_money_update, "zb_zhuzao"},
    {Events::updateproconts, "zb_zhuzao"},
    {Events::upmezhukong_redpoint, "zb_zhuzao"},
    {Events::S_BeastSoulIsTrue, "zb_zhuzao"},
    {Events::r_hunshigantan, "zb_zhuzao"},
    {Events::updatexingchen, "xingchen"},
    {Events::updateZuoShangTiShi, "xingchen"},
    {Events::r_gongxun, "guanzhi"},
    {Events::up_gongxundata, "guanzhi"},
    {Events::updateZuoShangTiShi, "guanzhi"},
    {Events::upshengwangdata, "shengwang"},
    {Events::updateZuoShangTiShi, "shengwang"},
    {Events::updateZuoShangTiShi, "chibang"},
    {Events::upmezhukong_redpoint, "chibang"},
    {Events::upmezhukong_redpoint, "tejie"},
    {Events::updateproconts, "tejie"},
    {Events::player_money_update, "tejie"},
    {Events::upmezhukong_redpoint, "bossjifen"},
    {Events::upshenshi_gan, "bossjifen"},
    {Events::upzuoqi_showtishigan, "zuoqi"},
    {Events::updateShengLingLvInfo_ZhuKongView, "shengling"},
    {Events::updateproconts, "shengling"},
    {Events::player_money_update, "shengling"},
    {Events::upmezhukong_redpoint, "shengling"},
    {Events::showShenBingGan, "shenbinglu"},
    {Events::up_yuanshentujiantishi, "yuanshen"},
    {Events::return_shengxing_gantanhao, "yuanshen"},
    {Events::upyuanshen_xing, "yuanshen"},
    {Events::shoucangtishi, "shoucang"},
    {Events::updateChengjiuTishi, "chengjiu"},
    {Events::r_getYaoList, "hanghui"},
    {Events::r_h_tuteng, "hanghui"},
    {Events::s_familychange, "hanghui"},
    {Events::friendsenddaata, "haoyou"},
    {Events::return_email_gantanhao, "youjian"},
    {Events::team_stateupdate, "zudui"},
};

// What the list of ways to become stronger is told, by panel and tab.
struct Way {
    GameStatic::Strength way;
    const char* key;
    int tab;
};
constexpr Way ways[] = {
    {GameStatic::NEIGONG, "juese", 2},
    {GameStatic::ZHUANSHENG, "juese", 3},
    {GameStatic::TIANFU, "juese", 4},
    {GameStatic::JINENG, "jineng", 0},
    {GameStatic::TUPO, "jineng", 1},
    {GameStatic::LONGYU, "xingchen", 0},
    {GameStatic::LONGLIN, "xingchen", 1},
    {GameStatic::LONGJING, "xingchen", 2},
    {GameStatic::LONGDAN, "xingchen", 3},
    {GameStatic::LONGWEN, "xingchen", 4},
    {GameStatic::DUANZAO, "zb_zhuzao", 0},
    {GameStatic::LIANJIN, "zb_zhuzao", 1},
    {GameStatic::BAOSHI, "zb_zhuzao", 2},
    {GameStatic::DAZAO, "zb_zhuzao", 3},
    {GameStatic::SHENSHI, "bossjifen", 0},
    {GameStatic::CHIBANG, "chibang", 0},
    {GameStatic::DAMO, "tejie", 1},
    {GameStatic::ZUOQI, "zuoqi", 0},
    {GameStatic::GUANZHI, "guanzhi", PanelRule::Whole},
    {GameStatic::SHENGWANG, "shengwang", PanelRule::Whole},
    {GameStatic::SHOUCANG, "shoucang", 0},
    {GameStatic::XUNZHANG, "chengjiu", 1},
    {GameStatic::ZHANQI, "hero", 2},
    {GameStatic::JINGMAI, "hero", 1},
};

void dot(UIBase3D& button, bool on) { showTishi(button, on, button.width() - 22, -4); }

// What waits on a page that isn't open yet doesn't count.
bool isDue(const MenuButton& button) {
    constexpr int mostTabs = 10;
    if (button.key == std::string_view("hanghui") && !myself().familyId) return false;
    bool waits = RedDot::isOn(button.key, PanelRule::Whole);
    for (int tab = 0; tab < mostTabs && !waits; ++tab)
        waits = RedDot::isOn(button.key, tab) && SystemOpen::PageOpen(button.key, tab, false);
    return waits && SystemOpen::OpenMobuleBoo(button.name, false);
}

bool isDue(const Way& way) {
    auto leads = [&](const MenuButton& button) { return way.key == std::string_view(button.key); };
    auto* button = std::ranges::find_if(menuButtons, leads);
    return RedDot::isOn(way.key, way.tab) && button != std::end(menuButtons) &&
           SystemOpen::OpenMobuleBoo(button->name, false) &&
           (way.tab == PanelRule::Whole || SystemOpen::PageOpen(way.key, way.tab, false));
}

}  // namespace

MenuDots::MenuDots(zhukongUI& panel) : panel_(panel) {
    for (const Cause& cause : causes) addEvent(cause.event, [this, key = cause.key] { ask(key); });
    addEvent(Events::playerlvlup, &MenuDots::askAll);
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
        if (button.key == std::string_view("zb_zhuzao") && on) SendEvent(Events::upqianghua_gan);
        if (UIBase3D* part = homes[button.row]->getComp(button.name)) dot(*part, on);
    }
    for (const Way& way : ways)
        if (asked.contains(way.key)) SendEvent(Events::upzhukong_singered, static_cast<int32_t>(way.way), isDue(way));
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
