#pragma once
#include "base/value.h"
#include "engine/core/GameObject3D.h"
#include "velm/RenderManager.h"
#include "velm/UIEvent.h"

#include <optional>

struct UIMouseEvent;
struct DevicePoint;
struct UIPoint;

// Every component and every screen. Without a size of its own it is as large as its children.
class UIBase3D : public GameObject3D {
public:
    // A property by the name and the text that a layout document has for it. False when there is none of that name.
    bool set(std::string_view property, std::string_view value);

    // Makes a child where a part of the layout has kept a place free, which goes: addOver<Basebox>(item1).
    template <class T, class... A> T& addOver(Node3D& place, A&&... a) {
        T& child = add<T>(std::forward<A>(a)...);
        child.setPosition(place.x(), place.y());
        place.removeSelf();
        return child;
    }

    // A layout document has made all children and set all properties.
    virtual void initItems() {}

    // Only components with a hit area are ever touched themselves.
    std::optional<Rectangle> uirect;

    double width() const override;
    double height() const override;
    void width(double value) override;  // scales it
    void height(double value) override;
    virtual void setSize(double w, double h) {
        width(w);
        height(h);
    }
    // The room that it takes up in a layout box.
    virtual double measureWidth() const;
    virtual double measureHeight() const;

    double scale() const { return scaleX(); }
    void scale(double value) { setScale(value, value, value); }
    double top() const { return y(); }
    double left() const { return x(); }
    void top(double value) { y(value); }
    void left(double value) { x(value); }
    // Distances from the canvas's edges; they are kept when the display has another size.
    int bottom() const { return bottom_; }
    int right() const { return right_; }
    void bottom(int distance);
    void right(int distance);
    virtual void updateLayout();

    // Fades and greys all below as well; what is faint or grey by itself stays so when this ends.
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
    // Of all below, whatever they had.
    uint32_t color() const { return color_; }
    void color(uint32_t value) override;

    // Grey, and out of reach with all below.
    bool disabled() const { return disabled_; }
    virtual void disabled(bool on);
    bool selected() const { return selected_; }
    virtual void selected(bool on) { selected_ = on; }
    bool toggle() const { return toggle_; }  // a tap turns `selected` over
    void toggle(bool on) { toggle_ = on; }
    bool quick() const { return quick_; }  // meant for quick taps: each of them counts
    void quick(bool on) { quick_ = on; }

    // What a tap does. In a screen: click(btn_ok, [this] { ... }).
    void clickHandler(Callback handler) { click_ = std::move(handler); }
    bool hasClickHandler() const { return click_.alive(); }
    // Shown by a tap. Who listens to UIEvent::showTip of the component is called instead.
    const std::string& toolTip() const { return toolTip_; }
    void toolTip(std::string_view text);

    // The record that a row shows. Rows of a class of their own take it as what it is.
    const Value& dataSource() const { return dataSource_; }
    virtual void dataSource(const Value& record);
    Value viewData;  // for the screen's own use

    void addEventListener(UIEvent event, Callback callback) { signals_.add(event, std::move(callback)); }
    bool hasEventListener(UIEvent event) const { return signals_.has(event); }
    template <class... T> void sendEvent(UIEvent event, const T&... values) { signals_.send(event, values...); }
    // A finger or the mouse did something on this component or on one below it.
    virtual void receive(const UIMouseEvent& event);

    // A finger's place in this component's own coordinates; the last one's in mouseX and mouseY.
    UIPoint mouse(int touchPointID) const;
    double mouseX() const;
    double mouseY() const;

    // Where a place in this component is seen, as it was drawn last.
    DevicePoint devicePlace(double x, double y) const;

    void setScene(Scene3D* scene) override;
    void update(double) override {}  // components move by timers

protected:
    template <class F> void click(UIBase3D& part, F f) { part.clickHandler(then(f)); }
    template <class F> void listen(UIBase3D& part, UIEvent event, F f) { part.addEventListener(event, then(f)); }
    template <class F> void callLater(F f) { RenderManager::callLater(then(f)); }
    template <class F> void exeCallLater(F f) { RenderManager::exeCallLater(then(f)); }

    // As it is seen, where it stands.
    double shownAlpha() const { return alpha_ * alphaAbove_; }
    bool shownGray() const { return gray_ || grayAbove_; }
    // These or the colour have changed: pictures and texts take them over.
    virtual void paint() {}

    // Its size has changed: it arranges what is in it, and the box in which it stands makes room.
    virtual void resized();
    virtual void childResized() {}

    // The children that are components.
    template <class F> void eachComponent(F f) const {
        for (const auto& child : children())
            if (auto* component = dynamic_cast<UIBase3D*>(child.get())) f(*component);
    }

private:
    void clicked();
    void spread();
    void spreadTo(UIBase3D& child) const;

    Signals signals_;
    Callback click_;
    std::string toolTip_;
    Value dataSource_;
    double alpha_ = 1, alphaAbove_ = 1;
    uint32_t color_ = 0;
    int bottom_ = 0, right_ = 0, scaleSeen_ = 0;
    bool gray_ = false, grayAbove_ = false, selected_ = false, toggle_ = false, disabled_ = false, quick_ = false;
};

template <class... Part> void showIf(bool on, Part&... parts) { (parts.visible(on), ...); }
