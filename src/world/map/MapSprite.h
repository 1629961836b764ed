#pragma once
#include "base/lists.h"
#include "base/Rows.h"
#include "world/map/MapLayer.h"
#include "world/map/MapMove.h"

struct DevicePoint;
struct Input;
struct UIPoint;

// Whether a finger at this place isn't meant for the map, though nothing of the interface took it.
struct TouchGuard : ManyRows<TouchGuard, bool (*)(const UIPoint& place)> {
    using ManyRows::ManyRows;
};

// The same for the last thing that a finger does there: to lead the player.
struct WalkGuard : ManyRows<WalkGuard, bool (*)()> {
    using ManyRows::ManyRows;
    static bool isHeld() {
        return any(all(), [](auto guards) { return guards(); });
    }
};

// The scene that the player is in, as he sees it: its ground, what stands there, and the camera. It leads him from
// scene to scene, and his finger to a place on the map.
class MapSprite : public Owner {
public:
    MapSprite();
    void start() override;

    // The server has put the player into this scene. Until it is ready nobody moves: see sceneReady in MapData.
    void sceneChange(int32_t scene);
    // The scene's server is there.
    void changeOver();

    // A place of the display on the map.
    MapPoint getClickPoint(DevicePoint place) const;

    MapLayer maplayer2;
    MapMove mapMove;
    std::optional<Cell> mousePoint;  // where a finger was last, until he walks by the stick

private:
    void follow();
    void touched(const Input& input);
    void tellOfChange(int32_t scene);
    void load();
    void loadFailed();
    void closeLoading();

    MapPoint followed_;     // where the player was seen last
    int32_t lastid_ = 0;    // the scene that was entered last
    double lastClick_ = 0;  // when a finger last made the player move
};
