#pragma once
#include "base/value.h"
#include "engine/core/GameObject3D.h"
#include "velm/RenderManager.h"
#include "velm/UIEvent.h"

#include <optional>

struct UIMouseEvent;
struct DevicePoint;
struct UIPoint;

// The base class of all components and windows of the interface. Its size is that of its children, unless a derived
// class has a size of its own.
class UIBase3D : public GameObject3D {
public:
    // Sets a property by its name in layout documents. Returns false when the component has no property of this name.
    bool set(std::string_view property, std::string_view value);

    // Replaces a placeholder of the layout by a new child at the same position: addOver<Basebox>(item1).
    template <class T, class... A> T& addOver(Node3D& placeholder, A&&... a) {
        T& child = add<T>(std::forward<A>(a)...);
        child.setPosition(placeholder.x(), placeholder.y());
        placeholder.removeSelf();
        return child;
    }

    // Called when a layout document has created all children of this component and has set all its properties.
    virtual void initItems() {}

    // The area that takes touches, in the component's own coordinates. A component without one can't be touched itself,
    // but its children can.
    std::optional<Rectangle> uirect;

    double width() const override;
    double height() const override;
    // Scales the component so that it gets this width or height.
    void width(double value) override;
    void height(double value) override;
    virtual void setSize(double w, double h) {
        width(w);
        height(h);
    }
    // The size that layout boxes such as HBox reserve for the component.
    virtual double measureWidth() const;
    virtual double measureHeight() const;

    double scale() const { return scaleX(); }
    void scale(double value) { setScale(value, value, value); }
    double top() const { return y(); }
    double left() const { return x(); }
    void top(double value) { y(value); }
    void left(double value) { x(value); }
    // The distances from the right and lower edge of the canvas. When the display's size changes, the component moves
    // so that they stay the same.
    int bottom() const { return bottom_; }
    int right() const { return right_; }
    void bottom(int distance);
    void right(int distance);
    virtual void updateLayout();

    // Opacity and greyness also apply to the component's children. Children keep their own `alpha` and `gray` beside
    // it.
    double alpha() const override { return alpha_; }
    void alpha(double value) override {
        alpha_ = value;
        spread();
    }
    bool gray() const { return gray_; }
    void gray(bool on) {
        gray_ = on;
        spread();
    }
    // Setting the colour also replaces the colours of all children.
    uint32_t color() const { return color_; }
    void color(uint32_t value) override;

    // A disabled component is drawn grey, and neither it nor its children can be touched.
    bool disabled() const { return disabled_; }
    virtual void disabled(bool on);
    bool selected() const { return selected_; }
    virtual void selected(bool on) { selected_ = on; }
    // With `toggle` each tap selects or deselects the component.
    bool toggle() const { return toggle_; }
    void toggle(bool on) { toggle_ = on; }
    // A quick component is made for fast tapping: each tap counts, also one that would pass for a double tap elsewhere.
    bool quick() const { return quick_; }
    void quick(bool on) { quick_ = on; }

    // Sets the callback for taps. Windows use the shorter click(btn_ok, [this] { ... }).
    void clickHandler(Callback handler) { click_ = std::move(handler); }
    bool hasClickHandler() const { return click_.alive(); }
    // The text that appears when the component is tapped. If the component has a listener for UIEvent::showTip, the
    // listener is called and the text isn't shown.
    const std::string& toolTip() const { return toolTip_; }
    void toolTip(std::string_view text);

    // The record that a row of a list shows. Row classes of the game have an overload that takes their own record type.
    const Value& dataSource() const { return dataSource_; }
    virtual void dataSource(const Value& record);
    Value viewData;  // any value that the owner of the component keeps with it

    void addEventListener(UIEvent event, Callback callback) { signals_.add(event, std::move(callback)); }
    bool hasEventListener(UIEvent event) const { return signals_.has(event); }
    template <class... T> void sendEvent(UIEvent event, const T&... values) { signals_.send(event, values...); }
    // Handles a touch or mouse event on this component or on one of its children.
    virtual void receive(const UIMouseEvent& event);

    // The position of a finger in this component's own coordinates. mouseX() and mouseY() are for the finger that was
    // used last.
    UIPoint mouse(int touchPointID) const;
    double mouseX() const;
    double mouseY() const;

    // Converts a point from this component's coordinates to pixels of the display, by the last drawn frame.
    DevicePoint devicePlace(double x, double y) const;

    void setScene(Scene3D* scene) override;
    void update(double) override {}  // components are animated by timers, not by frame updates

protected:
    template <class F> void click(UIBase3D& part, F f) { part.clickHandler(then(f)); }
    template <class F> void listen(UIBase3D& part, UIEvent event, F f) { part.addEventListener(event, then(f)); }
    template <class F> void callLater(F f) { RenderManager::callLater(then(f)); }
    template <class F> void exeCallLater(F f) { RenderManager::exeCallLater(then(f)); }

    // The opacity and greyness with which the component is drawn: its own combined with those of its ancestors.
    double shownAlpha() const { return alpha_ * alphaAbove_; }
    bool shownGray() const { return gray_ || grayAbove_; }
    // Called when shownAlpha(), shownGray() or color() has changed. Pictures and texts pass them on to what they draw.
    virtual void paint() {}

    // Called when the component's size has changed. Sends UIEvent::resize and calls childResized() of the parent.
    virtual void resized();
    virtual void childResized() {}

    // Calls `f` with each child that is a UIBase3D. Other nodes, such as effects, are left out.
    template <class F> void eachComponent(F f) const {
        for (const auto& child : children())
            if (auto* component = dynamic_cast<UIBase3D*>(child.get())) f(*component);
    }

private:
    void clicked();
    void showTip();
    void spread();
    void spreadTo(UIBase3D& child) const;

    Signals signals_;
    Callback click_;
    std::string toolTip_;
    Value dataSource_;
    double alpha_ = 1, alphaAbove_ = 1;  // its own, and the product of its ancestors'
    uint32_t color_ = 0;
    int bottom_ = 0, right_ = 0;
    int scaleSeen_ = 0;  // StageObj::SCALEV when the component was placed last
    bool gray_ = false, grayAbove_ = false, selected_ = false, toggle_ = false, disabled_ = false, quick_ = false;
};

// Shows or hides several components at once.
template <class... Part> void showIf(bool on, Part&... parts) { (parts.visible(on), ...); }
