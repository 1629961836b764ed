#pragma once
#include "base/owner.h"
#include "gamedata/Cell.h"

class BasicEngine3D;
class MapLayer;
class Node3D;

// The camera of a scene. It moves the ground and all layers on it, so that the player stays in the middle of the
// screen.
class MapMove : public Owner {
public:
    MapMove(BasicEngine3D& engine, MapLayer& ground);

    // Moves the view so that this point of the map is in the middle of the screen, or as near to it as the edges of the
    // map allow. With `buffer` the view glides there within 20 frames.
    void adjust(MapPoint point, bool buffer = false);
    // Shakes the ground for half a second, unless the player has switched that off.
    void MapDou();

    // The place of the map's upper left corner on the screen.
    MapPoint view() const { return view_; }

    // From now on moves the node together with the map. `takeOff` ends that.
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
    MapPoint from_, to_;    // the views between which it glides
    int glideFrame_ = 0;    // counts the frames while the view glides; 0 if it doesn't
    int shakeTick_ = 0;     // counts the ticks while the ground shakes; 0 if it doesn't
    int screenChange_ = 0;  // the value of StageObj::SCALEV for which the view was calculated
};
