#pragma once
#include "base/Tell.h"
#include "gamedata/AutoRouteVO.h"
#include "net/BaseControl.h"

#include <string>

// Brings the player to another place at once: straight to a cell, or through a station, a row of the table "post" which
// leads to one or more scenes for a price or to those who have achieved something.
class FlyControl : public BaseControl {
public:
    FlyControl();

    enum How : int32_t { Freely, OnWay, Anywhere };
    // From there he walks to `onward`, or else to the goal itself. Who is led there by a link or a task hasn't read
    // what the way takes, and is asked.
    void Fly(const AutoRouteVO& goal, How how = Freely, const std::optional<AutoRouteVO>& onward = {},
             bool isLed = false);
    // Whether he reads something before he gets there: what he loses here, or what the way takes.
    static bool asks(int32_t scene);
    // `index` is the scene among those of the station; `route` is walked from there. False when he may not, and he has
    // been told why.
    bool chuansong(int32_t station, int index = 0, int32_t item = 0, std::optional<AutoRouteVO> route = {});
    // Without asking whether he may.
    void sendCs(int32_t station, int index = 0, int32_t item = 0, const std::optional<AutoRouteVO>& route = {});
};

// The conditions of a station.
struct FlyToMapControl {
    static bool chuansongBoo(int32_t station, int index, Tell tell);
    // One condition by its code, with the amount that it takes.
    static bool chuansBoo(int32_t code, int32_t amount, Tell tell);
    // What it takes from him, in words. Some take it only from those who haven't achieved something.
    static std::string tollOf(int32_t station, int index);
    // All that a station asks for besides those.
    static bool isOpen(int32_t station, int index, Tell tell);
};
