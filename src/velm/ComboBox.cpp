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
    click(*this, &ComboBox::turn);
    arrow_.isHideMissImage = true;
    arrow_.skin("png.comp.clip_zhankai");
    arrow_.setUVRect(0, .5, 1, .5);  // the half that points down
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
    if (isShownAnew && selectedIndex_ >= 0) index = selectedIndex_;
    bool changed = selectedIndex_ != index;
    selectedIndex_ = index;
    if (index >= 0 && index < static_cast<int>(labels_.size())) label(labels_[index]);
    if (changed) select_(index);
}

void ComboBox::turn() { choice_ ? close() : open(); }

// Each choice looks like the box itself. They lie before all else in its window, and what comes above that comes above
// them. Where there is no room for all of them they can be dragged.
void ComboBox::open() {
    constexpr double edge = 3;  // of a button, where one sees through it
    double all = height() * static_cast<double>(labels_.size());
    auto panel = make<Panel>();
    choice_ = panel;
    auto& ground = panel->addChild<Image>("1");
    ground.color(0);
    ground.setPosition(edge, edge);
    ground.setSize(width() - 2 * edge, all - 2 * edge);
    for (size_t i = 0; i < labels_.size(); ++i) {
        auto& button = panel->addChild<Button>(skin(), labels_[i]);
        button.setSize(width(), height());
        button.y(height() * static_cast<double>(i));
        button.clickHandler(then([this, i] {
            selectedIndex(static_cast<int>(i));
            close();
        }));
    }
    UIBase3D* window = &UI3D::main();
    for (Node3D* at = parent(); at; at = at->parent())
        if (auto* dialog = dynamic_cast<Dialog*>(at)) window = dialog;
    UIPoint box = StageObj::toUI(devicePlace(0, 0)), origin = StageObj::toUI(window->devicePlace(0, 0));
    double above = box.y, below = StageObj::stageHeight() - box.y - height();
    bool isBelow = all <= below || below >= above;
    double seen = std::min(all, isBelow ? below : above);
    panel->setSize(width(), seen);
    panel->setPosition(box.x - origin.x, box.y - origin.y + (isBelow ? height() : -seen));
    window->addChild(panel);
    panel->vScrollBarSkin("1");
    panel->scrollTo(0, height() * selectedIndex_);
    UIMouseMgr::stage.add(UIEvent::click, then(&ComboBox::tapped));
}

// Anything else that is tapped closes it.
void ComboBox::tapped(const UIMouseEvent& event) {
    const Node3D* hit = event.hit;
    while (hit && hit != this) hit = hit->parent();
    if (!hit) close();
}

void ComboBox::close() {
    if (!choice_) return;
    UIMouseMgr::stage.remove(UIEvent::click, then(&ComboBox::tapped));
    std::exchange(choice_, nullptr)->removeSelf();
}
