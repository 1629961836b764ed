#pragma once

class List;
class Node3D;
class UIBase3D;
struct DevicePoint;
struct UIMouseEvent;
struct UIPoint;

// Something else stands there by now: it has come, or shows another thing. No tap means that yet: a second one was
// still for what was there, and of what comes by itself he knows nothing for a moment. A button that opens and closes
// in turns is a clickTurn: else a second tap would take the first one back.
constexpr double momentToSee = 400, momentToRead = 1000;  // milliseconds; a price is read, also by who taps on and on
void appeared(const Node3D& part, double toSee = momentToSee);

// He is through with the row that was chosen, and the next one is chosen for him: what stands beside the list is still
// for the last one.
void moveOn(List& list, int row);

// It is seen on its way out: until then no tap on the place where it stood is for the ground behind it.
void leaves(const UIBase3D& window);
bool wasForLeaver(const UIPoint& place);

// He taps on and on at this place.
bool isInRun(DevicePoint place);

// What his last tap was for has come late: a tap in the next moment still belongs to that one.
void waited();

// What has taken this press is gone by it: the finger may drag what lies there, and lifting it is no tap.
void dragBelow(UIMouseEvent press);
