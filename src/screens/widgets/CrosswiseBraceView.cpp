#include "screens/widgets/CrosswiseBraceView.h"

#include "script/Offer.h"
#include "script/registry.h"
#include "velm/UIMouseMgr.h"

void CrosswiseBraceView::size(double w, double h) {
    shangchen_laxianUI::width(w);
    trackImage.setSize(w, h);
    filledBar.setSize(w - 8, h - 8);
    trackImage.y((dotButton.height() - h) / 2);
    filledBar.setPosition(4, trackImage.y() + 4);
    value(value_);
}

void CrosswiseBraceView::value(double share) {
    value_ = std::clamp(share, 0.0, 1.0);
    filledBar.value(value_);
    dotButton.x(value_ * trackImage.width() - dotButton.width() / 2);
}

void CrosswiseBraceView::setProValue(double curr, double max, bool isexecute) {
    value(max > 0 ? curr / max : 0);
    if (isexecute) changed_(value_);
}

void CrosswiseBraceView::receive(const UIMouseEvent& event) {
    if (event.type == UIEvent::mouseDown) {
        finger_ = event.touchPointID;
        UIMouseMgr::stage.add(UIEvent::mouseMove, then(&CrosswiseBraceView::follow));
        UIMouseMgr::stage.add(UIEvent::mouseUp, then(&CrosswiseBraceView::release));
        follow();
    }
    shangchen_laxianUI::receive(event);
}

void CrosswiseBraceView::follow() {
    setProValue(mouse(finger_).x, trackImage.width(), false);
    changed_(value_, static_cast<UIBase3D*>(&dotButton));
}

void CrosswiseBraceView::release(const UIMouseEvent& event) {
    if (event.touchPointID != finger_) return;
    UIMouseMgr::stage.remove(UIEvent::mouseMove, then(&CrosswiseBraceView::follow));
    UIMouseMgr::stage.remove(UIEvent::mouseUp, then(&CrosswiseBraceView::release));
}

static const OfferAs sliderForScripts(
    "CrosswiseBraceView.new",
    [](std::string dot, std::string bar, std::string track) -> std::shared_ptr<Owner> {
        auto made = make<CrosswiseBraceView>();
        made->dotButton.skin(dot);
        made->filledBar.skin(bar);
        made->trackImage.skin(track);
        return made;
    },
    "png.comp.btn.btn_yuandian", "png.comp.bar.shangchen", "png.comp.bar.shangchendi");
static const OfferMember sliderMembers[] = {
    {"size", &CrosswiseBraceView::size},
    {"setProValue", &CrosswiseBraceView::setProValue, true},
    {"resetButPos", &CrosswiseBraceView::resetButPos},
};
static const Registered<ShangChengHengLaTiao> isMadeByName;
static const OfferProperty sliderProperties[] = {
    {"button", [](CrosswiseBraceView& slider) { return &slider.dotButton; }},
    {"value", [](CrosswiseBraceView& slider) { return slider.value(); },
     [](CrosswiseBraceView& slider, double value) { slider.value(value); }},
    {"callBackHan", nullptr, [](CrosswiseBraceView& slider, Callback moved) { slider.callBackHan(moved); }},
};
