/*
 * Implements what components have in common: their measurements, their place on the canvas,
 * inherited opacity and greyness, and the answer to taps. Opacity and greyness travel down the
 * tree: spread() paints a component and hands the combined values to its child components, and
 * setScene() fetches them from the parent. A change of size travels up instead, from resized() to
 * the parent's childResized(). A tap enters through receive(), which runs clicked() first and the
 * listeners afterwards.
 */
#include "velm/UIBase3D.h"

#include "script/Extension.h"
#include "velm/OfferRow.h"
#include "velm/Properties.h"
#include "velm/scripts/scripted.h"
#include "velm/StageObj.h"
#include "velm/Taps.h"
#include "velm/TipManager.h"
#include "velm/UIMouseMgr.h"

static const Properties<Node3D> nodeProperties{
    {"x", &Node3D::x, &Node3D::x},
    {"y", &Node3D::y, &Node3D::y},
    {"z", &Node3D::z, &Node3D::z},
    {"width", &Node3D::width, &Node3D::width},
    {"height", &Node3D::height, &Node3D::height},
    {"scaleX", &Node3D::scaleX, &Node3D::scaleX},
    {"scaleY", &Node3D::scaleY, &Node3D::scaleY},
    {"scaleZ", &Node3D::scaleZ, &Node3D::scaleZ},
    {"rotationX", &Node3D::rotationX, &Node3D::rotationX},
    {"rotationY", &Node3D::rotationY, &Node3D::rotationY},
    {"rotationZ", &Node3D::rotationZ, &Node3D::rotationZ},
    {"visible", &Node3D::visible, &Node3D::visible},
    {"r", &Node3D::r, &Node3D::r},
    {"g", &Node3D::g, &Node3D::g},
    {"b", &Node3D::b, &Node3D::b},
    {"name", &Node3D::name},
    {"mouseEnabled", &Node3D::mouseEnabled},
    {"mouseChildren", &Node3D::mouseChildren},
};
static const Properties<GameObject3D> object3DProperties{{"alpha", &GameObject3D::alpha, &GameObject3D::alpha},
                                                         {"a", &GameObject3D::alpha, &GameObject3D::alpha}};
static const Properties<UIBase3D> base3DProperties{
    {"left", &UIBase3D::left, &UIBase3D::left},
    {"top", &UIBase3D::top, &UIBase3D::top},
    {"right", &UIBase3D::right, &UIBase3D::right},
    {"bottom", &UIBase3D::bottom, &UIBase3D::bottom},
    {"scale", &UIBase3D::scale, &UIBase3D::scale},
    {"color", &UIBase3D::color, &UIBase3D::color},
    {"gray", &UIBase3D::gray, &UIBase3D::gray},
    {"disabled", &UIBase3D::disabled, &UIBase3D::disabled},
    {"toggle", &UIBase3D::toggle, &UIBase3D::toggle},
    {"quick", &UIBase3D::quick, &UIBase3D::quick},
    {"selected", &UIBase3D::selected, &UIBase3D::selected},
    {"toolTip", &UIBase3D::toolTip, &UIBase3D::toolTip},
};

// A child's x isn't counted: two unscaled children of width 50 at x = 0 and x = 100 give 50.
// Without children the result is 0.
double UIBase3D::width() const {
    double widest = 0;
    eachComponent([&](const UIBase3D& child) { widest = std::max(widest, child.width() * child.scaleX()); });
    return widest;
}

double UIBase3D::height() const {
    double highest = 0;
    eachComponent([&](const UIBase3D& child) { highest = std::max(highest, child.height() * child.scaleY()); });
    return highest;
}

// width() leaves out the component's own scale, so repeated calls don't add up: with content 200
// wide, width(100) sets scaleX to 0.5 each time. An empty component would cause a division by
// zero, so its scale stays as it is and the value isn't remembered.
void UIBase3D::width(double value) {
    if (double now = width(); now != 0) scaleX(value / now);
}

void UIBase3D::height(double value) {
    if (double now = height(); now != 0) scaleY(value / now);
}

// The qualified call measures the children even if a derived class overrides width().
double UIBase3D::measureWidth() const { return UIBase3D::width(); }

// Unlike height(), this counts the child's y: an unscaled child of height 20 at y = 30 gives 50.
double UIBase3D::measureHeight() const {
    double lowest = 0;
    eachComponent(
        [&](const UIBase3D& child) { lowest = std::max(lowest, child.y() + child.height() * child.scaleY()); });
    return lowest;
}

void UIBase3D::resized() {
    sendEvent(UIEvent::resize);
    if (auto* box = dynamic_cast<UIBase3D*>(parent())) box->childResized();
}

// Uses the height of this moment, so the content must have its size already. With a canvas height
// of 600, a height of 50 and a distance of 10, y becomes 540.
void UIBase3D::bottom(int distance) {
    bottom_ = distance;
    y(StageObj::startHeight - height() - distance);
}

void UIBase3D::right(int distance) {
    right_ = distance;
    x(StageObj::startWidth - width() - distance);
}

// Does nothing until SCALEV differs from the value seen last. A distance of 0 counts as not set.
void UIBase3D::updateLayout() {
    if (scaleSeen_ == StageObj::SCALEV) return;
    scaleSeen_ = StageObj::SCALEV;
    if (bottom_) bottom(bottom_);
    if (right_) right(right_);
}

// Draws the component with its new opacity and greyness, and passes them on to the children.
void UIBase3D::spread() {
    paint();
    eachComponent([this](UIBase3D& child) { spreadTo(child); });
}

// Stops at a child whose inherited values are unchanged, which spares its whole subtree. Both
// fields must be set before spread(), because the grandchildren's values are computed from them:
// 0.5 above and an own alpha of 0.5 pass on 0.25.
void UIBase3D::spreadTo(UIBase3D& child) const {
    if (child.alphaAbove_ == shownAlpha() && child.grayAbove_ == shownGray()) return;
    child.alphaAbove_ = shownAlpha();
    child.grayAbove_ = shownGray();
    child.spread();
}

// The component was added to the scene, or removed from it when `scene` is null.
void UIBase3D::setScene(Scene3D* scene) {
    if (auto* parentComponent = dynamic_cast<UIBase3D*>(parent())) parentComponent->spreadTo(*this);
    bool keepsDistance = bottom_ || right_;
    if (scene && keepsDistance) UIBase3D::updateLayout();  // the display's size may have changed in the meantime
    // Compared before the base class receives the new scene, so that scripts are told of real
    // changes only.
    bool isNew = scene != this->scene();
    GameObject3D::setScene(scene);
    if (isNew) tellScripts(*this, scene ? "addedToStage" : "removedFromStage");
}

// Goes through the virtual setter of each child, so overrides can react. Children added later
// don't receive the colour.
void UIBase3D::color(uint32_t value) {
    color_ = value;
    paint();
    eachComponent([&](UIBase3D& child) { child.color(value); });
}

// Overwrites the other flags without remembering them: disabled(false) also ends a greyness set by
// gray(true), and makes the component touchable again.
void UIBase3D::disabled(bool on) {
    disabled_ = on;
    gray(on);
    mouseEnabled = mouseChildren = !on;
}

void UIBase3D::toolTip(std::string_view text) {
    if (toolTip_ == text) return;
    toolTip_ = text;
    // If the tip on display belongs to this component, it is sent again with the new text.
    if (TipManager::target.lock().get() == this) UIMouseMgr::stage.send(UIEvent::showTip, toolTip_);
}

void UIBase3D::dataSource(const Value& record) {
    dataSource_ = record;
    // A package may use a row class of the game. This row takes the game's own record type, to which the package's
    // record is converted.
    const OfferedRows::Row* gameRow = OfferedRows::of(*this);
    if (gameRow && !record.isNull()) gameRow->fill(*this, gameRow->make(record).get());
    if (Extension::isByScript(*this)) Extension::goOn(*this, "dataSource", {fromValue(record)});
}

void UIBase3D::receive(const UIMouseEvent& event) {
    if (event.type == UIEvent::click) clicked();
    signals_.send(event.type, event);
}

// Calls the callback for taps, then shows the tip.
void UIBase3D::clicked() {
    if (hasClickHandler()) {
        // The selection changes before the callback, which can therefore read the new state. The
        // other branch sets the field directly, because an override of selected() may do more:
        // that of UIButton would turn the button into a switch.
        if (toggle_) selected(!selected_);
        else selected_ = true;
        Taps::carryOut(*this, click_);
        // The callback may have opened a window over the component. A tip would cover that window, so none is shown.
        bool isCovered = !UIMouseMgr::isInReach(*this, UIMouseMgr::place(UIMouseMgr::last));
        if (isCovered) return;
    }
    if (!TipManager::isShowTips) showTip();
}

// Lets the component's own listener show a tip. Without a listener the text of toolTip() is shown.
void UIBase3D::showTip() {
    sendEvent(UIEvent::showTip);
    bool hasOwnTip = hasEventListener(UIEvent::showTip);
    if (hasOwnTip || toolTip_.empty()) return;
    // Set before sending, since toolTip() recognises by it whose text is on display.
    TipManager::target = self();
    UIMouseMgr::stage.send(UIEvent::showTip, toolTip_);
}

UIPoint UIBase3D::mouse(int touchPointID) const {
    EnginePoint finger = StageObj::toEngine(UIMouseMgr::place(touchPointID));
    // The fourth coordinate is 1 so that the matrix also applies its translation.
    Vector3D local = inv() * Vector3D{float(finger.x), float(finger.y), 0, 1};
    return {local[0], local[1]};
}

DevicePoint UIBase3D::devicePlace(double x, double y) const {
    Vector3D place = worldMatrix() * Vector3D{float(x), float(y), 0, 1};
    return StageObj::toDevice({place[0], place[1]});
}

double UIBase3D::mouseX() const { return mouse(UIMouseMgr::last).x; }
double UIBase3D::mouseY() const { return mouse(UIMouseMgr::last).y; }
