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

constexpr double openY = 45, closedY = 177, slideTime = .5;
constexpr int closeAfter = 10000;
constexpr double beside = 4, between = 2;  // the orb, and two buttons
constexpr double firstX = 22, space = 15, lastRoom = 100, pointerHalf = 21;

// Rows of the features that have a button here, the ones that open early first.
std::vector<Value> features() {
    std::vector<Value> rows;
    for (const Value::Field& field : table("newdialog").fields())
        if (field.value.i("type") == 1) rows.push_back(field.value);
    sortBy(rows, [](const Value& row) { return row.i("open_lvl"); });
    return rows;
}

// The level in these rows counts in its own way: from a task, a rebirth, or by the player's own level.
bool showButLevel(const Value& row) {
    if (DateUtil::kfDayNum() + 1 < row["table_day"][0].i()) return false;
    int32_t level = row.i("level");
    if (level > 100000000) return session<TaskDataManager>().getTaskid() >= level;
    if (level >= 100000 || level == 1000) return false;
    if (level >= 10000) return true;
    return level > 1000 ? myself().trangeLvl >= level % 1000 : myself().lvl >= level;
}

const MenuButton* find(std::string_view name) { return findIn(menuButtons, name, &MenuButton::name); }

}  // namespace

MenuRow::MenuRow(zhukongUI& panel, MZhuTishi3DS& prompts)
    : panel_(panel),
      prompts_(prompts),
      features_(features()),
      rows_{{panel.view_zb, panel.view_zb.btndi, panel.view_zb.jiao, 0},
            {panel.view_btn, panel.view_btn.btndi, panel.view_btn.jiao, 0},
            {panel.view_sj, panel.view_sj.btndi, panel.view_sj.jiao, 0}} {
    for (size_t i = 0; i < std::size(menuButtons); ++i) {
        const MenuButton& entry = menuButtons[i];
        View& home = entry.row == MenuButton::Main ? panel.mob_btn : rows_[entry.row].view;
        UIBase3D* button = home.getComp(entry.name);
        if (!button) continue;
        button->name = entry.name;
        button->clickHandler(then([this, i] { openView(i); }));
        if (entry.row != MenuButton::Main) button->removeSelf();
    }
    UIBase3D* openers[] = {&panel.mob_btn.btn_zb, &panel.mob_btn.but_chengzhang, &panel.mob_btn.btn_shejiao};
    for (size_t row : {MenuButton::Equipment, MenuButton::Growth, MenuButton::Social})
        openers[row]->clickHandler(then([this, row] { openRow(row); }));
    for (UIBase3D* part : {static_cast<UIBase3D*>(&panel.qiugai), static_cast<UIBase3D*>(&panel.btn_zhukongzuo),
                           static_cast<UIBase3D*>(&panel.btn_zhukongyou)})
        part->clickHandler(then(&MenuRow::toggle));
    closeRows();
    closeRanks();
    for (size_t i = 0; i < rows_.size(); ++i)
        rows_[i].centre = panel.mob_btn.x() + openers[i]->x() + openers[i]->width() / 2;
    panel.mob_btn.y(closedY);
    panel.mob_btn.removeSelf();
    // It would hide the skills where he may need them at once.
    addEvent(Events::minmapChangeid, [this](int32_t) {
        if (menubutVis_) sheButVis(false);
    });
    follow(*this, [this] { return unlocked(); }).tell([this](const Buttons& shown) { fillRows(shown); });
}

// From the orb outwards. A screen that this build doesn't have needs no button.
void MenuRow::closeRanks() {
    double leftX = panel_.qiudi.x() - beside, rightX = panel_.qiudi.x() + panel_.qiudi.width() + beside;
    std::vector<UIBase3D*> left, right;
    for (const auto& child : std::vector(panel_.mob_btn.children())) {
        auto& button = static_cast<UIBase3D&>(*child);
        const MenuButton* entry = find(button.name);
        if (entry && !findPanel(entry->key)) button.removeSelf();
        else (button.x() < leftX ? left : right).push_back(&button);
    }
    sortBy(left, [](const UIBase3D* button) { return -button->x(); });
    sortBy(right, [](const UIBase3D* button) { return button->x(); });
    for (UIBase3D* button : left) {
        leftX -= button->width() + between;
        button->x(leftX);
    }
    for (UIBase3D* button : right) {
        button->x(rightX);
        rightX += button->width() + between;
    }
}

void MenuRow::sheButVis(bool expand, bool tween) {
    menubutVis_ = expand;
    showIf(!expand, panel_.but_buff, panel_.combo_pindao);
    if (expand) {
        panel_.addAt(panel_.mob_btn.self(), panel_.getChildIndex(panel_.jingyan_bar));
        stayOpen();
    } else {
        clearTimer(&MenuRow::toggle);
        closeRows();
    }
    Tween::to(panel_.mob_btn, tween ? slideTime : 0, {.y = expand ? openY : closedY}, then([this] {
                  if (!menubutVis_) panel_.mob_btn.removeSelf();
              }));
    session<HudModes>().openMenu(expand);
    SendEvent(Events::s_liaotianshow, !expand);
}

void MenuRow::toggle() {
    if (!MapUtil::notClickMap(MapUtil::here())) sheButVis(!menubutVis_);
}

void MenuRow::stayOpen() { doOnce(closeAfter, &MenuRow::toggle); }

void MenuRow::panelShown(bool on) {
    clearTimer(&MenuRow::toggle);
    if (on && menubutVis_) stayOpen();
}

void MenuRow::closeRows() {
    for (SubRow& row : rows_) row.view.removeSelf();
    prompts_.coveredBy(false);
}

// Those of the rows that the player may see.
MenuRow::Buttons MenuRow::unlocked() const {
    Buttons shown;
    for (const Value& feature : features_) {
        const MenuButton* entry = find(feature.s("exe"));
        if (entry && !has(shown, entry) && entry->row != MenuButton::Main && findPanel(entry->key) &&
            showButLevel(feature))
            shown.push_back(entry);
    }
    return shown;
}

void MenuRow::fillRows(const Buttons& shown) {
    for (SubRow& row : rows_) row.count = 0;
    for (const MenuButton& entry : menuButtons)
        if (entry.row != MenuButton::Main && !has(shown, &entry))
            if (UIBase3D* button = rows_[entry.row].view.getComp(entry.name)) button->removeSelf();
    for (const MenuButton* entry : shown)
        if (UIBase3D* button = rows_[entry->row].view.getComp(entry->name)) place(rows_[entry->row], *button);
}

// To the right of those that are there.
void MenuRow::place(SubRow& row, UIBase3D& button) {
    button.x(firstX + row.count++ * (button.width() + space));
    double width = button.x() + lastRoom;
    row.view.addChild(button);
    row.view.width(width);
    row.ground.width(width);
}

// An NPC who speaks stands above the menu.
bool MenuRow::isCovered(const SubRow& row) const {
    Rectangle place = areaOf(row.view);
    place.x += panel_.x();
    place.y += panel_.y();
    return any(openWindows(), [&](const auto& window) { return window->visible() && covers(areaOf(*window), place); });
}

void MenuRow::openRow(size_t index) {
    if (index == MenuButton::Social && MapUtil::isKFmap()) return alertLanguage(1001400);
    stayOpen();
    SubRow& row = rows_[index];
    if (!row.count) {
        for (const Value& feature : features_)
            if (const MenuButton* entry = find(feature.s("exe")); entry && entry->row == index)
                return void(reachLvl(feature.i("open_lvl"), Aloud));
        return Alert("未达到开启等级");
    }
    bool wasSeen = row.view.parent() && !isCovered(row);
    closeRows();
    if (wasSeen) return;
    double least = std::min(besideStick() - panel_.x(), row.centre - 2 * pointerHalf);  // its pointer stands in it
    row.view.x(std::max(row.centre - row.view.width() / 2, least));
    row.pointer.x(row.centre - row.view.x() - pointerHalf);
    panel_.addChild(row.view);
    if (isCovered(row)) DialogManager::current().closeAll();
    prompts_.coveredBy(true);
}

void MenuRow::openView(size_t index) {
    const MenuButton& entry = menuButtons[index];
    stayOpen();
    if (entry.closesRows && SystemOpen::OpenMobuleBoo(entry.key, Silently)) closeRows();
    SystemOpen::OpenMobule(entry.name, entry.key);
}
