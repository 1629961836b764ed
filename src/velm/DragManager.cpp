#include "velm/DragManager.h"

#include "velm/UI3D.h"
#include "velm/UIBase3D.h"
#include "velm/UIMouseMgr.h"

namespace {

constexpr double distance = 20;  // the picture is drawn so far above and left of the finger, which would cover it

// The current drag. There is only one at a time: a new one replaces the last.
struct Drag : Owner {
    std::shared_ptr<Node3D> initiator, image;
    std::any data;
    int finger = -1;

    // Shows the picture under the finger, if there is one, and waits for the finger to move and to be lifted.
    void begin(int newFinger, std::shared_ptr<Node3D> newInitiator, std::shared_ptr<Node3D> newImage,
               std::any newData) {
        removeImage();
        initiator = std::move(newInitiator);
        image = std::move(newImage);
        data = std::move(newData);
        finger = newFinger;
        if (image && !image->parent()) UI3D::main().addChild(image);
        if (image) moveToFinger(*image);
        UIMouseMgr::stage.add(UIEvent::mouseMove, then(&Drag::move));
        UIMouseMgr::stage.add(UIEvent::mouseUp, then(&Drag::drop));
    }
    void removeImage() {
        if (image) image->removeSelf();
    }
    void moveToFinger(Node3D& node) const {
        auto* parent = dynamic_cast<UIBase3D*>(node.parent());
        if (!parent) return;
        UIPoint place = parent->mouse(finger);
        node.x(place.x - distance);
        node.y(place.y - distance);
    }
    void move(const UIMouseEvent& event) {
        if (event.touchPointID != finger) return;
        if (!UIMouseMgr::isStill(finger)) UIMouseMgr::cancelClick(finger);
        moveToFinger(image ? *image : *initiator);
    }
    // The finger was lifted: gives the data to the component below it that takes dropped data, or else to the listeners
    // for the whole screen. The drag ends first, because a listener may begin another one.
    void drop(const UIMouseEvent& event) {
        if (event.touchPointID != finger) return;
        UIMouseMgr::stage.remove(UIEvent::mouseMove, then(&Drag::move));
        UIMouseMgr::stage.remove(UIEvent::mouseUp, then(&Drag::drop));
        removeImage();
        image = nullptr;
        std::shared_ptr<Node3D> source = std::exchange(initiator, nullptr);
        DragEvent dropped{
            .dragInitiator = static_cast<UIBase3D*>(source.get()),
            .data = std::exchange(data, {}),
            .dropTarget = targetBelow(),
        };
        if (dropped.dropTarget) dropped.dropTarget->sendEvent(UIEvent::dragDrop, dropped);
        else UIMouseMgr::stage.send(UIEvent::dragDrop, dropped);
        dropped.dragInitiator->sendEvent(UIEvent::dragComplete, dropped);
    }
    // The topmost component below the finger that listens to dragDrop, or null.
    static UIBase3D* targetBelow() {
        for (UIBase3D* component : UIMouseMgr::getObjectsUnderPoint())
            if (component->hasEventListener(UIEvent::dragDrop)) return component;
        return nullptr;
    }
} drag;

}  // namespace

void DragManager::doDrag(int finger, UIBase3D& initiator, std::shared_ptr<Node3D> image, std::any data) {
    drag.begin(finger, initiator.self(), std::move(image), std::move(data));
}
