/*
 * Turns the state of red dots into marks on the menu. The constructor follows one condition for
 * each entry of menuButtons and one for each entry of ways. A change in a button's condition goes
 * through show(), which first records the name in lit_ and then lets showGroups() work out the
 * dots of the groups from that set. The ways bypass lit_ and are only announced with an event.
 */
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

// A way to become stronger, and the tab of a panel where it is. When the tab has a red dot, the list of these ways
// shows it.
struct Way {
    GameStatic::Strength way;
    const char* key;
    // PanelRule::Whole stands here instead of a number where no single tab is meant.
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

// The position is counted from the button's width, so a button 80 wide gets its dot at x = 58.
void dot(UIBase3D& button, bool on) { showTishi(button, on, button.width() - 22, -4); }

// True if the way's tab has a red dot, and the player can already open its panel.
bool isAvailable(const Way& way) {
    // The string_view makes this compare the characters of the keys, not the addresses of two C
    // strings.
    auto opensPanel = [&](const MenuButton& button) { return way.key == std::string_view(button.key); };
    auto* button = std::ranges::find_if(menuButtons, opensPanel);
    // A way whose panel has no button in the menu is never available. This must be checked before
    // `button` is dereferenced below.
    if (button == std::end(menuButtons)) return false;
    return RedDot::isOn(way.key, way.tab) && SystemOpen::OpenMobuleBoo(button->name, Silently);
}

}  // namespace

MenuDots::MenuDots(zhukongUI& panel) : panel_(panel) {
    // The callbacks outlive the loop, so they keep pointers to the entries of the tables, which
    // stay in place.
    for (const MenuButton& entry : menuButtons)
        follow(*this, [button = &entry] {
            return RedDot::isOn(button->key) && SystemOpen::OpenMobuleBoo(button->name, Silently);
        }).tell([this, button = &entry](bool on) { show(*button, on); });
    for (const Way& entry : ways)
        follow(*this, [way = &entry] { return isAvailable(*way); }).tell([way = &entry](bool on) {
            // Sent with false too, so that a way can be taken back.
            SendEvent(Events::upzhukong_singered, static_cast<int32_t>(way->way), on);
        });
}

void MenuDots::show(const MenuButton& button, bool on) {
    if (on) lit_.insert(button.name);
    else lit_.erase(button.name);
    View* rows[] = {&panel_.equipmentRow, &panel_.growthRow, &panel_.socialRow, &panel_.menuBar};  // as MenuButton::Row
    if (UIBase3D* part = rows[button.row]->getComp(button.name)) dot(*part, on);
    // The groups are computed anew from the whole set: if two buttons light a row and one goes
    // out, the row keeps its dot.
    showGroups();
}

// Updates the dots on the buttons that unfold rows, and on the arrows beside the globe.
void MenuDots::showGroups() {
    auto isLit = [this](MenuButton::Row row) {
        return any(menuButtons, [&](const MenuButton& button) {
            // A button without lightsRow can have a dot of its own without lighting the one that
            // unfolds its row.
            return button.row == row && button.lightsRow && lit_.contains(button.name);
        });
    };
    bool equipment = isLit(MenuButton::Equipment), growth = isLit(MenuButton::Growth),
         social = isLit(MenuButton::Social);
    dot(panel_.menuBar.equipmentButton, equipment);
    dot(panel_.menuBar.growthButton, growth);
    dot(panel_.menuBar.socialButton, social);
    // These three light an arrow directly, whatever their row or lightsRow says.
    bool character = lit_.contains("but_js"), hero = lit_.contains("but_zs"), guild = lit_.contains("but_hh");
    dot(panel_.leftArrowButton, equipment || growth || character || hero);
    dot(panel_.rightArrowButton, social || guild);
}
