#pragma once
#include "base/Tell.h"
#include "gamedata/AutoRouteVO.h"
#include "net/BaseControl.h"

#include <string>

// Takes the player to another scene at once. He either flies to a cell, or uses a station (传送): a row of the table
// "post", which leads to one or more scenes. A station may cost money or items, or require an achievement.
class FlyControl : public BaseControl {
public:
    FlyControl();

    // How the server chooses the place where the player lands: the usual one, the given cell, or any place.
    enum How : int32_t { Freely, OnWay, Anywhere };
    // Flies to the scene of the goal. From there the player walks to `onward`, or to the goal itself. `isLed` is true
    // if a link or a task has sent him: then he is asked first if the way costs something.
    void Fly(const AutoRouteVO& goal, How how = Freely, const std::optional<AutoRouteVO>& onward = {},
             bool isLed = false);
    // Whether the player has to answer a question before he flies to the scene, because it costs something or he would
    // lose something by leaving the current scene.
    static bool asks(int32_t scene);
    // Uses a station. `index` is the scene among those to which the station leads, and from there the player walks
    // along `route`. Returns false if he may not use it; then he is told why.
    bool chuansong(int32_t station, int index = 0, int32_t item = 0, std::optional<AutoRouteVO> route = {});
    // Sends the command for that without any checks or questions.
    void sendCs(int32_t station, int index = 0, int32_t item = 0, const std::optional<AutoRouteVO>& route = {});
};

// Checks whether the player may use a station. `index` is the scene among those to which it leads. With Aloud he is
// told what is missing.
struct FlyToMapControl {
    // Whether the player can pay the price, or has achieved what the station requires.
    static bool chuansongBoo(int32_t station, int index, Tell tell);
    // Whether the player meets one condition. `code` is a currency, an item or a code of stations.cpp, and `amount` the
    // required number.
    static bool chuansBoo(int32_t code, int32_t amount, Tell tell);
    // The price as a text, such as "2个勇者卷轴". Empty if the player pays nothing, for example because he has achieved
    // what makes it free.
    static std::string tollOf(int32_t station, int index);
    // Whether the player's level, his power and the day allow it.
    static bool isOpen(int32_t station, int index, Tell tell);
};
