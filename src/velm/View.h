#pragma once
#include "script/registry.h"
#include "velm/Box.h"

// A component that builds itself from a layout document, and owns the parts that the document names, also while they
// are off the tree. Each document has a class of its own, NAMEUI, with its parts as members.
// Who isn't seen doesn't act: a window and its pages hear events and the server's answers only while they are shown.
// When they are shown they ask for what they need. What must be heard all the time is a Controller.
class View : public Box {
public:
    View() = default;
    // `own` are the classes that the document names.
    explicit View(std::string_view layout, std::initializer_list<Class> own = {});

    // 0: as high as what is in it.
    double show_height = 0;
    double measureHeight() const override { return show_height ? show_height : Box::measureHeight(); }

    // The part of this name, or nothing.
    UIBase3D* getComp(std::string_view name) const;
    const std::string& layout() const { return layout_; }
    void setScene(Scene3D* scene) override;

    // The player has opened it, or tapped its tab: what he had chosen in it is forgotten. Nothing else may forget that,
    // as his next tap would mean something else. Where it is only shown anew, this isn't called.
    virtual void startOver() {}
    static void startAll(Node3D& part);  // with all that is in it, from the inside out

protected:
    // Redraws after an event: at once while it is shown, else a single time when it is shown again.
    template <class C> void redrawOn(Event event, void (C::*redraw)()) {
        Owner::listen(event, Code(Method<C>{static_cast<C*>(this), redraw}, &View::redrawNow<C>));
    }
    template <class C> void redrawOn(std::initializer_list<Event> events, void (C::*redraw)()) {
        for (Event event : events) redrawOn(event, redraw);
    }
    void hearsOnlyShown() {
        inWindow_ = true;
        hears(false);
    }

    class Part {
    public:
        template <class T> operator T&() const {
            auto* part = dynamic_cast<T*>(view.getComp(name));
            return part ? *part : static_cast<T&>(view.standIn(name, className<T>(), new T));
        }
        View& view;
        const char* name;
    };
    Part part(const char* name) { return {*this, name}; }

    // What the outermost element says and View doesn't know: classes between View and the screen apply it.
    void applyRest();

private:
    friend class ViewBuilder;

    template <class C> static void redrawNow(Code::Call call, const void* captured, const void*) {
        const auto& redraw = *static_cast<const Method<C>*>(captured);
        if (call) redraw();
        else static_cast<View*>(redraw.self)->redrawOnceShown(redraw.self->then(redraw));
    }
    void redrawOnceShown(Callback redraw);

    // For a part that the document lacks or has as something else: the screen works on, and nobody sees it.
    UIBase3D& standIn(const char* name, std::string_view kind, UIBase3D* part);

    std::string layout_;
    std::vector<std::pair<std::string, std::shared_ptr<UIBase3D>>> parts_;
    std::vector<std::pair<std::string, std::string>> rest_;
    std::vector<Callback> stale_;  // what is redrawn when it is shown
    bool inWindow_ = false;        // where it was seen last
    bool isStarted_ = false;       // with what it stands in
};
