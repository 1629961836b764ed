#pragma once
#include "script/registry.h"
#include "velm/Box.h"

// A component whose children are created from a layout document. The build generates a class NAMEUI for each document
// NAME.xml, with the document's named parts as members. The view owns these parts, also while they are removed from
// their parent.
//
// A window and the pages in it receive events and the server's answers only while they are shown, so they request
// their data each time they are shown. Code that has to receive events all the time belongs into a Controller.
class View : public Box {
public:
    View() = default;
    // `own` are the classes that the document refers to by its `runtime` attributes.
    explicit View(std::string_view layout, std::initializer_list<Class> own = {});

    // The height that layout boxes reserve for the view; 0: the height of its children.
    double show_height = 0;
    double measureHeight() const override { return show_height ? show_height : Box::measureHeight(); }

    // The part with this `var` name in the document, or null.
    UIBase3D* getComp(std::string_view name) const;
    const std::string& layout() const { return layout_; }
    void setScene(Scene3D* scene) override;

    // Resets what the player has chosen in the view. It is called when he opens the window or taps its tab, and not
    // when an open window is only refreshed. No other function may reset his choices: his next tap would then apply to
    // something that he hasn't chosen.
    virtual void startOver() {}
    static void startAll(Node3D& part);  // calls startOver() of all views in `part`, children first

protected:
    // Calls `redraw` after each of these events. While the view is hidden the call is put off: `redraw` then runs a
    // single time when the view is shown again.
    template <class C> void redrawOn(Event event, void (C::*redraw)()) {
        Owner::listen(event, Code(Method<C>{static_cast<C*>(this), redraw}, &View::redrawNow<C>));
    }
    template <class C> void redrawOn(std::initializer_list<Event> events, void (C::*redraw)()) {
        for (Event event : events) redrawOn(event, redraw);
    }
    // From now on the view receives events and answers only while it is shown.
    void hearsOnlyShown() {
        inWindow_ = true;
        hears(false);
    }

    // Initializes the members of the generated classes: Button& btn_ok = part("btn_ok"). It converts to the type of the
    // member.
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

    // Sets the attributes of the document's root element that View itself doesn't have, such as those of Dialog. The
    // constructor of the derived class that has them calls it.
    void applyRest();

private:
    friend class ViewBuilder;

    template <class C> static void redrawNow(Code::Call call, const void* captured, const void*) {
        const auto& redraw = *static_cast<const Method<C>*>(captured);
        if (call) redraw();
        else static_cast<View*>(redraw.self)->redrawOnceShown(redraw.self->then(redraw));
    }
    void redrawOnceShown(Callback redraw);

    // Keeps `part` as an invisible substitute for a part that the document doesn't have, or has with another type. So a
    // window still works with a layout that was patched.
    UIBase3D& standIn(const char* name, std::string_view kind, UIBase3D* part);

    std::string layout_;
    std::vector<std::pair<std::string, std::shared_ptr<UIBase3D>>> parts_;  // by their `var` names
    std::vector<std::pair<std::string, std::string>> rest_;                 // attributes for applyRest()
    std::vector<Callback> stale_;  // the redraws that were put off until the view is shown
    bool inWindow_ = false;        // when the view was shown last, it was in a Dialog
    bool isStarted_ = false;       // startAll() of an ancestor has already called startOver()
};
