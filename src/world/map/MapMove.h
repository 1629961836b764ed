#pragma once
#include "base/owner.h"
#include "gamedata/Cell.h"

class BasicEngine3D;
class MapLayer;
class Node3D;

// The camera of a scene: moves the ground, and all that lies and stands on it.
class MapMove : public Owner {
public:
    MapMove(BasicEngine3D& engine, MapLayer& ground);

    // Shows this place in the middle, or as near to it as the edges of the map allow: at once, or after a ride of 20
    // frames. Whoever is followed asks for it whenever he moves.
    void adjust(MapPoint point, bool buffer = false);
    // Shakes the ground for half a second, unless the player dislikes it.
    void MapDou();

    // Where the upper left corner of the map lies on the screen.
    MapPoint view() const { return view_; }

    // A part of the interface that lies on the map, like names, and goes with it.
    void lay(const std::shared_ptr<Node3D>& overlay);
    void takeOff(const std::shared_ptr<Node3D>& overlay) { std::erase(overlays_, overlay); }

private:
    void update();
    void shake();
    void show(MapPoint view);

    BasicEngine3D& engine_;
    MapLayer& ground_;
    std::vector<std::shared_ptr<Node3D>> overlays_;
    MapPoint point_, view_;
    MapPoint from_, to_;  // of the ride
    int step_ = 0;        // 0 when there is none
    int tick_ = 0;        // the same for the shaking
    int stage_ = 0;       // display for which it was done
};
