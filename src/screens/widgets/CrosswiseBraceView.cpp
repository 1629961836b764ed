#include "screens/widgets/CrosswiseBraceView.h"

#include "script/Offer.h"
#include "script/registry.h"
#include "velm/UIMouseMgr.h"

void CrosswiseBraceView::size(double w, double h) {
    shangchen_laxianUI::width(w);
    shangchendi.setSize(w, h);
    pro_shangchen.setSize(w - 8, h - 8);
    shangchendi.y((btn_yuandian.height() - h) / 2);
    pro_shangchen.setPosition(4, shangchendi.y() + 4);
    value(value_);
}

void CrosswiseBraceView::value(double share) {
    value_ = std::clamp(share, 0.0, 1.0);
    pro_shangchen.value(value_);
    btn_yuandian.x(value_ * shangchendi.width() - btn_yuandian.width() / 2);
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
    setProValue(mouse(finger_).x, shangchendi.width(), false);
    changed_(value_, static_cast<UIBase3D*>(&btn_yuandian));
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
        made->btn_yuandian.skin(dot);
        made->pro_shangchen.skin(bar);
        made->shangchendi.skin(track);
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
    {"button", [](CrosswiseBraceView& slider) { return &slider.btn_yuandian; }},
    {"value", [](CrosswiseBraceView& slider) { return slider.value(); },
     [](CrosswiseBraceView& slider, double value) { slider.value(value); }},
    {"callBackHan", nullptr, [](CrosswiseBraceView& slider, Callback moved) { slider.callBackHan(moved); }},
};
