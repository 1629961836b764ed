#pragma once
#include "base/owner.h"
#include "gamedata/Cell.h"

#include <vector>

class Image3D;
class Layer;
class Node3D;

// Draws the ground of a scene. Its picture is stored as square tiles, and only the tiles on the screen and the next
// ones are loaded. Until a tile is loaded, its part of a small picture of the whole map is shown instead.
class MapLayer : public Owner {
public:
    explicit MapLayer(Layer& rootmap);
    ~MapLayer() override;

    // Shows the ground of a scene that the player enters. Two frames later, when the loading screen was drawn, it
    // raises Events::sceneenter.
    void changeID(int32_t map, int32_t scene);
    // Shows another ground in the same scene. 0 shows none.
    void restId(int32_t map);
    // Moves the ground. `view` is the place of the map's upper left corner on the screen, in pixels.
    void setViewCenter(MapPoint view);

private:
    struct Tile {
        Image3D& picture;
        Image3D& mosaicImage;  // the coarse picture that is shown while `picture` is loaded
        int32_t map = 0;       // 0 while the tile isn't needed
        Cell place;            // column and row
    };
    // The tiles of a map that are on the screen.
    struct Part {
        int32_t map = 0;
        Cell begin, end;     // the column and row of the first tile, and those behind the last tile
        int vx = 1, vy = 1;  // the direction in which the map moves on the screen: -1 is left or up
        bool operator==(const Part&) const = default;

        bool has(const Tile& tile) const;
        int farthest() const { return (end.x - begin.x + end.y - begin.y) / 2 + 10; }
        int loadIndex(Cell place) const;
    };

    void update();
    Part visiblePart() const;
    void changeTiles();
    void show(Cell place);
    void loadAhead() const;
    void hideMosaics();

    Layer& rootmap_;
    const std::shared_ptr<Node3D> mosaics_, pictures_;
    std::vector<Tile> tiles_;
    int32_t map_ = 0, scene_ = 0;
    MapPoint view_;
    int vx_ = 1, vy_ = 1;  // see Part
    Part part_;
};
