/*
 * Scrolls children that need more room than the panel has. They live in an inner box, and each
 * change there, or of the panel's own size, asks for changeScroll(), which runs once before the
 * next frame, measures the children and gives the bars their range. When a bar changes its value
 * it calls scroll(), which shifts the inner box the opposite way.
 */
#include "velm/Panel.h"

#include "velm/HScrollBar.h"
#include "velm/Properties.h"
#include "velm/VScrollBar.h"

Panel::Panel() { setSize(100, 100); }

static const Properties<Panel> panelProperties{{"vScrollBarSkin", &Panel::vScrollBarSkin},
                                               {"hScrollBarSkin", &Panel::hScrollBarSkin}};

void Panel::Content::childrenChanged() {
    if (auto* panel = static_cast<Panel*>(parent())) panel->refresh();
}

void Panel::Content::childResized() { childrenChanged(); }

void Panel::addChild(std::shared_ptr<Node3D> child) { content_.addChild(std::move(child)); }
void Panel::addChildAt(std::shared_ptr<Node3D> child, int index) { content_.addChildAt(std::move(child), index); }
std::shared_ptr<Node3D> Panel::removeChild(Node3D& child) { return content_.removeChild(child); }
std::shared_ptr<Node3D> Panel::removeChildAt(int index) { return content_.removeChildAt(index); }
void Panel::removeAllChild() { content_.removeAllChild(); }

ScrollBar* Panel::makeBar(std::shared_ptr<ScrollBar> bar) {
    // add() puts the bar beside the inner box. addChild() would put it into the box that moves.
    bar->target(*this);
    listen(*bar, UIEvent::change, &Panel::scroll);
    add(std::shared_ptr<Node3D>(bar));
    refresh();
    return bar.get();
}

void Panel::vScrollBarSkin(std::string_view skin) {
    if (!vertical_) vertical_ = makeBar(make<VScrollBar>());
    vertical_->skin(skin);
}

void Panel::hScrollBarSkin(std::string_view skin) {
    if (!horizontal_) horizontal_ = makeBar(make<HScrollBar>());
    horizontal_->skin(skin);
}

void Panel::scrollTo(double x, double y) {
    // A measurement that still waits runs first, so that the bars have the range of the present
    // content before they get a value.
    exeCallLater(&Panel::changeScroll);
    if (vertical_) vertical_->value(y);
    if (horizontal_) horizontal_->value(x);
}

void Panel::resized() {
    Box::resized();
    uirect = Rectangle{0, 0, width(), height()};
    refresh();
}

// Sets how far a bar can scroll, from the size of the panel and the size of its content.
static void setRange(ScrollBar* bar, double panelSize, double contentSize) {
    if (!bar) return;
    // A panel 100 high with content 400 high gets a thumb of 0.25 and a range from 0 to 300.
    bar->thumbPercent = contentSize > 0 ? panelSize / contentSize : 1;
    bar->setScroll(0, contentSize - panelSize, bar->value());
}

// Measures the content, clips it to the panel, and computes how far the panel can scroll.
void Panel::changeScroll() {
    double contentWidth = 0, contentHeight = 0;
    // The farthest edge counts: a child at x 20 that is 50 wide and scaled by 2 needs 120.
    // Children other than UIBase3D aren't measured.
    for (const auto& child : content_.children())
        if (auto* item = dynamic_cast<UIBase3D*>(child.get())) {
            contentWidth = std::max(contentWidth, item->x() + item->width() * item->scaleX());
            contentHeight = std::max(contentHeight, item->y() + item->measureHeight() * item->scaleY());
        }
    content_.setSize(width(), height());
    scrollRect({0, 0, width(), height()});
    setRange(vertical_, height(), contentHeight);
    setRange(horizontal_, width(), contentWidth);
}

void Panel::scroll() {
    if (vertical_) content_.y(-vertical_->value());
    if (horizontal_) content_.x(-horizontal_->value());
}
