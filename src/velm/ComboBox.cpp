#include "velm/ComboBox.h"

#include "base/text.h"
#include "velm/anew.h"
#include "velm/Dialog.h"
#include "velm/Image.h"
#include "velm/Panel.h"
#include "velm/Properties.h"
#include "velm/UI3D.h"
#include "velm/UIMouseMgr.h"

ComboBox::ComboBox() {
    click(*this, &ComboBox::toggleMenu);
    arrow_.isHideMissImage = true;
    arrow_.skin("png.comp.clip_zhankai");
    arrow_.setUVRect(0, .5, 1, .5);  // the lower half of the picture is the arrow that points down
}

void ComboBox::placeLabel(double scale) {
    constexpr double margin = 10;
    Button::placeLabel(scale);
    arrow_.setPosition(width() - arrow_.width() - margin, (height() - arrow_.height()) / 2);
}

static const Properties<ComboBox> comboBoxProperties{
    {"labels", &ComboBox::labels}, {"selectedIndex", &ComboBox::selectedIndex, &ComboBox::selectedIndex}};

void ComboBox::labels(std::string_view labels) {
    labels_.clear();
    for (std::string_view label : split(labels, ',')) labels_.emplace_back(label);
    selectedIndex(selectedIndex_);
}

void ComboBox::selectedIndex(int index) {
    if (isShownAnew && selectedIndex_ >= 0) index = selectedIndex_;  // a refreshed window keeps the player's choice
    bool hasChanged = selectedIndex_ != index;
    selectedIndex_ = index;
    bool hasLabel = index >= 0 && index < static_cast<int>(labels_.size());
    if (hasLabel) label(labels_[index]);
    if (hasChanged) select_(index);
}

void ComboBox::toggleMenu() {
    if (menu_) close();
    else open();
}

// The menu is added to the window that contains the box. So it lies above the other parts of this window, and below
// windows that are opened later.
void ComboBox::open() {
    UIBase3D* window = &UI3D::main();
    for (Node3D* ancestor = parent(); ancestor; ancestor = ancestor->parent())
        if (auto* dialog = dynamic_cast<Dialog*>(ancestor)) window = dialog;
    auto menu = makeMenu();
    menu_ = menu;
    placeMenu(*menu, *window);
    window->addChild(menu);
    menu->vScrollBarSkin("1");                     // lets the menu scroll
    menu->scrollTo(0, height() * selectedIndex_);  // to the selected button
    UIMouseMgr::stage.add(UIEvent::click, then(&ComboBox::tapped));
}

// Creates a column of buttons that look like the box itself, on a black background.
std::shared_ptr<Panel> ComboBox::makeMenu() {
    constexpr double transparentEdge = 3;  // of a button's picture, through which the background must not be visible
    auto menu = make<Panel>();
    auto& background = menu->addChild<Image>("1");  // a plain area
    background.color(0);
    background.setPosition(transparentEdge, transparentEdge);
    background.setSize(width() - 2 * transparentEdge, menuHeight() - 2 * transparentEdge);
    for (size_t i = 0; i < labels_.size(); ++i) {
        auto& button = menu->addChild<Button>(skin(), labels_[i]);
        button.setSize(width(), height());
        button.y(height() * static_cast<double>(i));
        button.clickHandler(then([this, i] { choose(static_cast<int>(i)); }));
    }
    return menu;
}

// Called when the player taps a button of the menu.
void ComboBox::choose(int index) {
    selectedIndex(index);
    close();
}

// Places the menu below the box, or above it if it doesn't fit below and there is more room above. A menu that is
// higher than the room can be scrolled.
void ComboBox::placeMenu(Panel& menu, UIBase3D& window) const {
    UIPoint box = StageObj::toUI(devicePlace(0, 0)), windowCorner = StageObj::toUI(window.devicePlace(0, 0));
    double roomAbove = box.y, roomBelow = StageObj::stageHeight() - box.y - height();
    bool isBelow = menuHeight() <= roomBelow || roomBelow >= roomAbove;
    double visibleHeight = std::min(menuHeight(), isBelow ? roomBelow : roomAbove);
    double menuTop = isBelow ? box.y + height() : box.y - visibleHeight;
    menu.setSize(width(), visibleHeight);
    menu.setPosition(box.x - windowCorner.x, menuTop - windowCorner.y);
}

// Closes the menu when the player taps anything but the box itself.
void ComboBox::tapped(const UIMouseEvent& event) {
    const Node3D* hit = event.hit;
    while (hit && hit != this) hit = hit->parent();
    bool isOnBox = hit != nullptr;
    if (!isOnBox) close();
}

void ComboBox::close() {
    if (!menu_) return;
    UIMouseMgr::stage.remove(UIEvent::click, then(&ComboBox::tapped));
    std::exchange(menu_, nullptr)->removeSelf();
}
