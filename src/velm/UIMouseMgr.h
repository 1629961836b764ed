#pragma once
#include "velm/StageObj.h"
#include "velm/UIEvent.h"

#include <vector>

struct Input;
class Node3D;
class UIBase3D;
struct Rectangle;

struct UIMouseEvent {
    UIEvent type;
    int touchPointID = 0;  // 0 is the mouse
    DevicePoint place;
    double delta = 0;  // notches of the wheel, away from the person
    bool shift = false, control = false;
    UIBase3D* hit = nullptr;     // the component under the finger
    UIBase3D* target = nullptr;  // the one that hears of it: the same, or one that it stands in

    // Within its size, or an area of its own, whatever lies above it there. A finger that came down on it stays there:
    // it may fling a list beyond the edge.
    bool isOver(const UIBase3D& part) const;
    bool isOver(const UIBase3D& part, const Rectangle& area) const;
    // Whether it was for something that lies over the part, as a question does.
    bool isAbove(const UIBase3D& part) const;
};

// Finds the component under a finger and tells it and all that it stands in.
struct UIMouseMgr {
    // Hears of everything after the components did, wherever it happened.
    static Signals stage;
    // The root of the tree that is searched.
    static std::weak_ptr<Node3D> wrapper;

    // True when it belongs to the interface, so that the scene must leave it alone. A finger belongs until it is lifted
    // to whoever took its press.
    static bool handle(const Input& input);
    static UIBase3D* hitAt(DevicePoint at);  // the component that a finger finds there
    static DevicePoint middleOf(const UIBase3D& part);
    // Whether a finger that aims there finds it: nothing lies over it, and no list hides it.
    static bool isInReach(const UIBase3D& part);
    static bool isInReach(const UIBase3D& part, DevicePoint at);
    // What such a finger would do.
    static void tap(UIBase3D& part);
    // For who finds out that the finger drags: lifting it is no tap any more.
    static void cancelClick(int touchPointID);
    // What has taken this press is gone by it: the finger may drag what lies there, and lifting it is no tap.
    static void dragBelow(UIMouseEvent press);
    static bool isTap(int touchPointID);
    static bool isStill(int touchPointID);  // it is, or was lifted, where it came down: farther away it drags
    static bool isDown(int touchPointID);
    static double distance(DevicePoint from, DevicePoint to);  // in units of the canvas
    static bool isTouched();                                   // by any finger, or a key is held
    static double untouchedFor();  // milliseconds since he has touched anything, or pressed a key
    // Where a finger is, or was last.
    static DevicePoint place(int touchPointID);
    static inline int last = 0;  // the finger that did something last

    // All components under the last finger, each followed by those that it stands in; the topmost first.
    static std::vector<UIBase3D*> getObjectsUnderPoint();
    // After the tree was replaced.
    static void forget();
};
