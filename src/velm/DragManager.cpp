#include "velm/DragManager.h"

#include "velm/UI3D.h"
#include "velm/UIBase3D.h"
#include "velm/UIMouseMgr.h"

namespace {

constexpr double beside = 20;  // the picture lies so far above the finger and left of it, to be seen

struct Drag : Owner {
    std::shared_ptr<Node3D> initiator, image;
    std::any data;
    int finger = -1;

    void begin(int by, std::shared_ptr<Node3D> from, std::shared_ptr<Node3D> shown, std::any what) {
        takeAway();
        initiator = std::move(from);
        image = std::move(shown);
        data = std::move(what);
        finger = by;
        if (image && !image->parent()) UI3D::main().addChild(image);
        if (image) follow(*image);
        UIMouseMgr::stage.add(UIEvent::mouseMove, then(&Drag::move));
        UIMouseMgr::stage.add(UIEvent::mouseUp, then(&Drag::drop));
    }
    void takeAway() {
        if (image) image->removeSelf();
    }
    void follow(Node3D& node) const {
        auto* sheet = dynamic_cast<UIBase3D*>(node.parent());
        if (!sheet) return;
        UIPoint at = sheet->mouse(finger);
        node.x(at.x - beside);
        node.y(at.y - beside);
    }
    void move(const UIMouseEvent& event) {
        if (event.touchPointID != finger) return;
        if (!UIMouseMgr::isStill(finger)) UIMouseMgr::cancelClick(finger);
        follow(image ? *image : *initiator);
    }
    void drop(const UIMouseEvent& event) {
        if (event.touchPointID != finger) return;
        UIMouseMgr::stage.remove(UIEvent::mouseMove, then(&Drag::move));
        UIMouseMgr::stage.remove(UIEvent::mouseUp, then(&Drag::drop));
        takeAway();
        std::shared_ptr<Node3D> from = std::exchange(initiator, nullptr);
        DragEvent dropped{static_cast<UIBase3D*>(from.get()), std::move(data), nullptr};
        image = nullptr;
        data = {};
        for (UIBase3D* under : UIMouseMgr::getObjectsUnderPoint())
            if (!dropped.dropTarget && under->hasEventListener(UIEvent::dragDrop)) dropped.dropTarget = under;
        if (dropped.dropTarget) dropped.dropTarget->sendEvent(UIEvent::dragDrop, dropped);
        else UIMouseMgr::stage.send(UIEvent::dragDrop, dropped);
        dropped.dragInitiator->sendEvent(UIEvent::dragComplete, dropped);
    }
} drag;

}  // namespace

void DragManager::doDrag(int finger, UIBase3D& initiator, std::shared_ptr<Node3D> image, std::any data) {
    drag.begin(finger, initiator.self(), std::move(image), std::move(data));
}
