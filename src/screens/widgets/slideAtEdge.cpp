/*
 * Slides a part horizontally, measured from UILayout::getOff(); sliding out hides it only at the
 * end, while sliding in shows it first.
 */
#include "screens/widgets/slideAtEdge.h"

#include "velm/Tween.h"
#include "velm/UIBase3D.h"
#include "velm/UILayout.h"

static constexpr double slides = .5;  // seconds

void slideOut(UIBase3D& part) {
    if (!part.visible()) return;
    Tween::to(part, slides, {.x = UILayout::getOff() + folded}, part.then([part = &part] { part->visible(false); }));
}

void slideIn(UIBase3D& part, double fromEdge) {
    part.visible(true);
    Tween::to(part, slides, {.x = UILayout::getOff() + fromEdge});
}
