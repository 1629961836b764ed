#include "session/hud/MenuDots.h"

#include "combat/events.h"
#include "gamedata/GameStatic.h"
#include "screens/panels/rules.h"
#include "screens/panels/SystemOpen.h"
#include "screens/Watcher.h"
#include "screens/widgets/AddTishi.h"
#include "session/hud/menuButtons.h"
#include "zhukongUI.h"

namespace {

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

bool isDue(const Way& way) {
    auto leads = [&](const MenuButton& button) { return way.key == std::string_view(button.key); };
    auto* button = std::ranges::find_if(menuButtons, leads);
    return button != std::end(menuButtons) && RedDot::isOn(way.key, way.tab) &&
           SystemOpen::OpenMobuleBoo(button->name, Silently);
}

}  // namespace

MenuDots::MenuDots(zhukongUI& panel) : panel_(panel) {
    for (const MenuButton& entry : menuButtons)
        follow(*this, [button = &entry] {
            return RedDot::isOn(button->key) && SystemOpen::OpenMobuleBoo(button->name, Silently);
        }).tell([this, button = &entry](bool on) { show(*button, on); });
    for (const Way& entry : ways)
        follow(*this, [way = &entry] { return isDue(*way); }).tell([way = &entry](bool on) {
            SendEvent(Events::upzhukong_singered, static_cast<int32_t>(way->way), on);
        });
}

void MenuDots::show(const MenuButton& button, bool on) {
    if (on) lit_.insert(button.name);
    else lit_.erase(button.name);
    View* homes[] = {&panel_.view_zb, &panel_.view_btn, &panel_.view_sj, &panel_.mob_btn};
    if (UIBase3D* part = homes[button.row]->getComp(button.name)) dot(*part, on);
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
    dot(panel_.mob_btn.btn_zb, equipment);
    dot(panel_.mob_btn.but_chengzhang, growth);
    dot(panel_.mob_btn.btn_shejiao, social);
    dot(panel_.btn_zhukongzuo, equipment || growth || lit_.contains("but_js") || lit_.contains("but_zs"));
    dot(panel_.btn_zhukongyou, social || lit_.contains("but_hh"));
}
