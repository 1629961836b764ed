#include "session/hud/MenuRow.h"

#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/UserData.h"
#include "screens/panels/room.h"
#include "screens/panels/SystemOpen.h"
#include "screens/TaskDataManager.h"
#include "screens/Watcher.h"
#include "session/hud/events.h"
#include "session/hud/HudModes.h"
#include "session/hud/menuButtons.h"
#include "session/hud/MZhuTishi3DS.h"
#include "velm/covers.h"
#include "velm/DialogManager.h"
#include "velm/Tween.h"
#include "world/events.h"
#include "world/map/MapUtil.h"
#include "zhukongUI.h"

namespace {

constexpr double openY = 45, closedY = 177;                                  // where the menu stands
constexpr double slideTime = .5;                                             // seconds
constexpr int closeAfter = 10000;                                            // milliseconds after the last tap
constexpr double gapToGlobe = 4, gapBetweenButtons = 2;                      // in the menu
constexpr double firstX = 22, space = 15, lastRoom = 100, pointerHalf = 21;  // in the rows

// The features that have a button in the menu, sorted by the level that they need.
std::vector<Value> features() {
    constexpr int32_t hasMenuButton = 1;
    std::vector<Value> rows;
    for (const Value::Field& field : table("newdialog").fields())
        if (field.value.i("type") == hasMenuButton) rows.push_back(field.value);
    sortBy(rows, [](const Value& row) { return row.i("open_lvl"); });
    return rows;
}

// True if the player has reached what the feature's button needs. The column "level" has several meanings: a task, a
// rebirth (above 1000), or the player's level. From 10000 on the button is always shown, from 100000 on never.
bool showButLevel(const Value& row) {
    if (DateUtil::kfDayNum() + 1 < row["table_day"][0].i()) return false;
    constexpr int32_t firstTask = 100000000, firstNever = 100000, firstAlways = 10000, rebirths = 1000;
    int32_t level = row.i("level");
    if (level > firstTask) return session<TaskDataManager>().getTaskid() >= level;
    if (level >= firstNever || level == rebirths) return false;
    if (level >= firstAlways) return true;
    if (level > rebirths) return myself().trangeLvl >= level % rebirths;
    return myself().lvl >= level;
}

const MenuButton* find(std::string_view name) { return findIn(menuButtons, name, &MenuButton::name); }

}  // namespace

MenuRow::MenuRow(zhukongUI& panel, MZhuTishi3DS& prompts)
    : panel_(panel),
      prompts_(prompts),
      features_(features()),
      rows_{{panel.equipmentRow, panel.equipmentRow.backgroundImage, panel.equipmentRow.pointerImage, 0},
            {panel.growthRow, panel.growthRow.backgroundImage, panel.growthRow.pointerImage, 0},
            {panel.socialRow, panel.socialRow.backgroundImage, panel.socialRow.pointerImage, 0}} {
    addButtons();
    addOpeners();
    panel.menuBar.y(closedY);
    panel.menuBar.removeSelf();
    // In a new scene the menu is closed, because it hides the player's skills.
    addEvent(Events::minmapChangeid, [this](int32_t) {
        if (menubutVis_) sheButVis(false);
    });
    follow(*this, [this] { return unlocked(); }).tell([this](const Buttons& shown) { fillRows(shown); });
}

// Connects the buttons with their panels. Those of the rows are removed until the player has unlocked them.
void MenuRow::addButtons() {
    for (size_t i = 0; i < std::size(menuButtons); ++i) {
        const MenuButton& entry = menuButtons[i];
        View& parent = entry.row == MenuButton::Main ? panel_.menuBar : rows_[entry.row].view;
        UIBase3D* button = parent.getComp(entry.name);
        if (!button) continue;
        button->name = entry.name;
        button->clickHandler(then([this, i] { openView(i); }));
        if (entry.row != MenuButton::Main) button->removeSelf();
    }
}

// Connects the buttons that unfold the rows, and those that open the menu.
void MenuRow::addOpeners() {
    auto& menu = panel_.menuBar;
    UIBase3D* rowButtons[] = {&menu.equipmentButton, &menu.growthButton, &menu.socialButton};
    for (size_t row : {MenuButton::Equipment, MenuButton::Growth, MenuButton::Social})
        rowButtons[row]->clickHandler(then([this, row] { openRow(row); }));
    for (UIBase3D* part :
         std::initializer_list<UIBase3D*>{&panel_.globeCover, &panel_.leftArrowButton, &panel_.rightArrowButton})
        part->clickHandler(then(&MenuRow::toggle));
    closeRows();
    closeGaps();
    for (size_t i = 0; i < rows_.size(); ++i)
        rows_[i].centre = menu.x() + rowButtons[i]->x() + rowButtons[i]->width() / 2;
}

// Removes the buttons of panels that this edition of the game doesn't have, and closes the gaps: the other buttons
// stand side by side, from the globe to the left and to the right.
void MenuRow::closeGaps() {
    const Image& globe = panel_.globeImage;
    double leftX = globe.x() - gapToGlobe, rightX = globe.x() + globe.width() + gapToGlobe;
    std::vector<UIBase3D*> left, right;
    for (const auto& child : std::vector(panel_.menuBar.children())) {
        auto& button = static_cast<UIBase3D&>(*child);
        const MenuButton* entry = find(button.name);
        bool isMissing = entry && !findPanel(entry->key);
        if (isMissing) button.removeSelf();
        else if (button.x() < leftX) left.push_back(&button);
        else right.push_back(&button);
    }
    sortBy(left, [](const UIBase3D* button) { return -button->x(); });
    sortBy(right, [](const UIBase3D* button) { return button->x(); });
    for (UIBase3D* button : left) {
        leftX -= button->width() + gapBetweenButtons;
        button->x(leftX);
    }
    for (UIBase3D* button : right) {
        button->x(rightX);
        rightX += button->width() + gapBetweenButtons;
    }
}

// Opens or closes the menu. With `tween` it slides. The chat is hidden while the menu is open.
void MenuRow::sheButVis(bool expand, bool tween) {
    menubutVis_ = expand;
    showIf(!expand, panel_.statesButton, panel_.fightModeButton);  // the menu needs their place
    if (expand) {
        panel_.addAt(panel_.menuBar.self(), panel_.getChildIndex(panel_.expBar));
        stayOpen();
    } else {
        clearTimer(&MenuRow::toggle);
        closeRows();
    }
    double seconds = tween ? slideTime : 0;
    Tween::to(panel_.menuBar, seconds, {.y = expand ? openY : closedY}, then(&MenuRow::menuMoved));
    session<HudModes>().openMenu(expand);
    SendEvent(Events::s_liaotianshow, !expand);
}

// The menu has reached its place. A closed menu is taken out of the panel.
void MenuRow::menuMoved() {
    if (!menubutVis_) panel_.menuBar.removeSelf();
}

void MenuRow::toggle() {
    if (!MapUtil::notClickMap(MapUtil::here())) sheButVis(!menubutVis_);
}

// Begins the time anew after which the menu closes by itself.
void MenuRow::stayOpen() { doOnce(closeAfter, &MenuRow::toggle); }

void MenuRow::panelShown(bool on) {
    clearTimer(&MenuRow::toggle);
    if (on && menubutVis_) stayOpen();
}

void MenuRow::closeRows() {
    for (SubRow& row : rows_) row.view.removeSelf();
    prompts_.coveredBy(false);
}

// The buttons of the rows that the player has unlocked.
MenuRow::Buttons MenuRow::unlocked() const {
    Buttons buttons;
    for (const Value& feature : features_) {
        const MenuButton* entry = find(feature.s("exe"));
        bool isNewInRow = entry && !has(buttons, entry) && entry->row != MenuButton::Main;
        if (isNewInRow && findPanel(entry->key) && showButLevel(feature)) buttons.push_back(entry);
    }
    return buttons;
}

void MenuRow::fillRows(const Buttons& shown) {
    for (SubRow& row : rows_) row.count = 0;
    for (const MenuButton& entry : menuButtons) {
        if (entry.row == MenuButton::Main || has(shown, &entry)) continue;
        if (UIBase3D* button = rows_[entry.row].view.getComp(entry.name)) button->removeSelf();
    }
    for (const MenuButton* entry : shown)
        if (UIBase3D* button = rows_[entry->row].view.getComp(entry->name)) place(rows_[entry->row], *button);
}

// Adds a button at the right end of a row.
void MenuRow::place(SubRow& row, UIBase3D& button) {
    button.x(firstX + row.count * (button.width() + space));
    ++row.count;
    double width = button.x() + lastRoom;
    row.view.addChild(button);
    row.view.width(width);
    row.background.width(width);
}

// True if a window covers the row. The talk with an NPC, for example, stands in the same place.
bool MenuRow::isCovered(const SubRow& row) const {
    Rectangle place = areaOf(row.view);
    place.x += panel_.x();
    place.y += panel_.y();
    return any(openWindows(), [&](const auto& window) { return window->visible() && covers(areaOf(*window), place); });
}

// Tells the player from which level on the row has a button.
void MenuRow::tellWhenOpens(size_t row) const {
    for (const Value& feature : features_) {
        const MenuButton* entry = find(feature.s("exe"));
        if (!entry || entry->row != row) continue;
        reachLvl(feature.i("open_lvl"), Aloud);
        return;
    }
    Alert("未达到开启等级");
}

// Unfolds a row, or closes it if the player sees it already.
void MenuRow::openRow(size_t index) {
    constexpr int32_t notAmongServers = 1001400;
    if (index == MenuButton::Social && MapUtil::isKFmap()) return alertLanguage(notAmongServers);
    stayOpen();
    SubRow& row = rows_[index];
    if (!row.count) return tellWhenOpens(index);
    bool wasSeen = row.view.parent() && !isCovered(row);
    closeRows();
    if (wasSeen) return;
    // The row stands over its button, but not over the stick. Its pointer must always be within the row.
    double leftmost = std::min(besideStick() - panel_.x(), row.centre - 2 * pointerHalf);
    row.view.x(std::max(row.centre - row.view.width() / 2, leftmost));
    row.pointer.x(row.centre - row.view.x() - pointerHalf);
    panel_.addChild(row.view);
    if (isCovered(row)) DialogManager::current().closeAll();
    prompts_.coveredBy(true);
}

// Opens the panel of a button.
void MenuRow::openView(size_t index) {
    const MenuButton& entry = menuButtons[index];
    stayOpen();
    bool closes = entry.closesRows && SystemOpen::OpenMobuleBoo(entry.key, Silently);
    if (closes) closeRows();
    SystemOpen::OpenMobule(entry.name, entry.key);
}
