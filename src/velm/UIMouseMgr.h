#pragma once
#include "velm/StageObj.h"
#include "velm/UIEvent.h"

#include <vector>

struct Input;
class Node3D;
class UIBase3D;
struct Rectangle;

// A touch or mouse event, as components and listeners receive it.
struct UIMouseEvent {
    UIEvent type;
    int touchPointID = 0;  // the number of the finger; 0 is the mouse
    DevicePoint place;
    double delta = 0;  // turned notches of the wheel; positive: away from the player
    bool shift = false, control = false;
    UIBase3D* hit = nullptr;     // the topmost component under the finger, or null
    UIBase3D* target = nullptr;  // the component that receives the event: `hit` or one of its ancestors

    // Whether the finger is within the bounds of `part`, or within `area` in its coordinates. Components that cover the
    // part don't matter. It also counts if the finger was only pressed there, because the player may drag a list beyond
    // its edge.
    bool isOver(const UIBase3D& part) const;
    bool isOver(const UIBase3D& part, const Rectangle& area) const;
    // Whether `hit` is drawn over `part`, as a question is over the window that asks it.
    bool isAbove(const UIBase3D& part) const;
};

// Finds the component under a finger or the mouse, and sends the event to it and its ancestors.
struct UIMouseMgr {
    // Listeners for all touch and mouse events, wherever they happen. They are called after the components.
    static Signals stage;
    // The root of the component tree in which components are searched.
    static std::weak_ptr<Node3D> wrapper;

    // Returns true when the event belongs to the interface, so that the game world must ignore it. If the interface has
    // taken the press of a finger, it also gets all further events of this finger until it is lifted.
    static bool handle(const Input& input);
    // The topmost component that takes touches at this place, or null.
    static UIBase3D* hitAt(DevicePoint at);
    static DevicePoint middleOf(const UIBase3D& part);
    // Whether a touch at the middle of the component, or at `at`, would reach it. It wouldn't if another component
    // covers it there, or if that place is scrolled out of its list.
    static bool isInReach(const UIBase3D& part);
    static bool isInReach(const UIBase3D& part, DevicePoint at);
    // Sends a click to the component as if the player had tapped its middle, if it can be reached there.
    static void tap(UIBase3D& part);
    // Called when a pressed finger turns out to be dragging: lifting it then doesn't send a click.
    static void cancelClick(int touchPointID);
    // Called for a press whose component has disappeared because of it. The press is sent to the component that lies
    // there now, so that the finger can drag it. Lifting the finger doesn't send a click.
    static void dragBelow(UIMouseEvent press);
    static bool isTap(int touchPointID);    // lifting the finger will send a click, or has sent one
    static bool isStill(int touchPointID);  // the finger has moved so little since the press that it isn't dragging
    static bool isDown(int touchPointID);
    static double distance(DevicePoint from, DevicePoint to);  // in units of the canvas
    static bool isTouched();                                   // any finger is down or any key is held
    static double untouchedFor();  // milliseconds since the last touch or key; 0 while isTouched()
    // The current position of a finger, or the last one if it was lifted.
    static DevicePoint place(int touchPointID);
    static inline int last = 0;  // the finger that has caused the last event

    // All components under the finger `last`, from the topmost down. Each is followed by its ancestors.
    static std::vector<UIBase3D*> getObjectsUnderPoint();
    // Forgets fingers, keys and taps, after all components were replaced.
    static void forget();
};
