#include "velm/View.h"

#include "base/lists.h"
#include "base/Log.h"
#include "velm/anew.h"
#include "velm/Dialog.h"
#include "velm/Properties.h"
#include "velm/ViewBuilder.h"

static const Properties<View> viewProperties{{"show_height", &View::show_height}};

View::View(std::string_view layout, std::initializer_list<Class> own) : layout_(layout) {
    if (auto document = Layouts::of(layout_)) ViewBuilder(document, layout_, own).build(*this);
    else Log::warn("no layout " + layout_);
}

UIBase3D* View::getComp(std::string_view name) const {
    auto last = std::ranges::find(parts_.rbegin(), parts_.rend(), name, &decltype(parts_)::value_type::first);
    return last == parts_.rend() ? nullptr : last->second.get();
}

UIBase3D& View::standIn(const char* name, std::string_view kind, UIBase3D* part) {
    Log::warn("layout " + layout_ + " has no " + std::string(kind) + " " + name);
    parts_.emplace_back(name, std::static_pointer_cast<UIBase3D>(hold(part)));
    return *part;
}

void View::applyRest() {
    for (const auto& [property, value] : std::exchange(rest_, {}))
        if (!set(property, value)) Log::warn("layout " + layout_ + ": its outermost element has no " + property);
}

void View::startAll(Node3D& part) {
    for (int i = part.numChildren(); i-- > 0;) {
        bool stillExists = i < part.numChildren();  // startOver() may have removed children
        if (stillExists) startAll(*part.getChildAt(i));
    }
    if (auto* view = dynamic_cast<View*>(&part)) {
        view->isStarted_ = true;
        view->startOver();
    }
}

static bool isInDialog(const Node3D* node) {
    while (node && !dynamic_cast<const Dialog*>(node)) node = node->parent();
    return node != nullptr;
}

// Called when the view is shown, and with null when it is hidden. A view in a window receives events only while it is
// shown.
void View::setScene(Scene3D* scene) {
    bool isShown = scene != nullptr, wasShown = this->scene() != nullptr;
    bool isOpened = isShown && !wasShown && !isShownAnew;
    if (isShown && inWindow_) hears(true);
    if (isOpened && !isStarted_) startAll(*this);  // unless the window that contains the view has done that already
    isStarted_ = false;
    Box::setScene(scene);
    if (isShown) {
        inWindow_ = isInDialog(this);
        for (const Callback& redraw : std::exchange(stale_, {})) redraw();
    } else if (inWindow_) {
        hearsAnswers();  // only those to requests that were sent while it was shown
    }
}

void View::redrawOnceShown(Callback redraw) {
    if (!has(stale_, redraw)) stale_.push_back(std::move(redraw));
}
