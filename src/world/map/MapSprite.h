#pragma once
#include "base/lists.h"
#include "base/Rows.h"
#include "world/map/MapLayer.h"
#include "world/map/MapMove.h"

struct DevicePoint;
struct Input;
struct UIPoint;

// A condition under which a tap on the map is ignored, although no part of the interface lies at this place. Features
// define such conditions, for example for the gaps between the buttons of skills.
struct TouchGuard : ManyRows<TouchGuard, bool (*)(const UIPoint& place)> {
    using ManyRows::ManyRows;
};

// A condition under which a tap on the map doesn't let the player walk, for example while he uses the joystick. Other
// effects of the tap, such as closing a window, remain.
struct WalkGuard : ManyRows<WalkGuard, bool (*)()> {
    using ManyRows::ManyRows;
    static bool isHeld() {
        return any(all(), [](auto guards) { return guards(); });
    }
};

// The current scene on the screen: its ground and its camera. It also loads the next scene, and turns taps on the map
// into orders for the player's character.
class MapSprite : public Owner {
public:
    MapSprite();
    void start() override;

    // Leaves the current scene and begins to load the one into which the server has put the player. Until it is ready,
    // MapData::sceneReady is false, and nobody moves.
    void sceneChange(int32_t scene);
    // Begins the game in the new scene. Called when the client is connected with the scene's server.
    void changeOver();

    // The point of the map that is shown at this place of the display.
    MapPoint getClickPoint(DevicePoint place) const;

    MapLayer maplayer2;
    MapMove mapMove;
    // The cell that was tapped last. Empty again when the player walks by keys or joystick.
    std::optional<Cell> mousePoint;

private:
    void follow();
    void touched(const Input& input);
    void tapMap(MapPoint point, bool isRightClick, bool isRepeated);
    void prepareForChange(int32_t scene);
    void load();
    void loadFailed();
    void closeLoading();

    MapPoint followed_;     // the player's position that the camera has shown last
    int32_t lastid_ = 0;    // the scene that was entered last
    double lastClick_ = 0;  // when a tap last gave the player an order, in milliseconds of CacheTimer::time
};
