#pragma once
#include "base/owner.h"
#include "gamedata/Cell.h"

#include <vector>

class Image3D;
class Layer;
class Node3D;

// The ground of a scene: one picture, cut into square tiles. Those are loaded that one sees or is about to see; until a
// tile is there, its part of a small picture of the whole map stands for it.
class MapLayer : public Owner {
public:
    explicit MapLayer(Layer& rootmap);
    ~MapLayer() override;

    // The ground of a scene that is entered. Once the loading screen has said so, "sceneenter" is sent with the scene.
    void changeID(int32_t map, int32_t scene);
    // Another ground for the same scene; 0 is none.
    void restId(int32_t map);
    // Where the upper left corner of the map lies on the screen.
    void setViewCenter(MapPoint view);

private:
    struct Tile {
        Image3D& picture;
        Image3D& mosaicImage;  // what stands for it
        int32_t map = 0;       // 0 while the tile isn't needed
        Cell place;            // column and row
    };
    // Tiles of a map, from the first to behind the last.
    struct Part {
        int32_t map = 0;
        Cell begin, end;
        int vx = 1, vy = 1;  // where the map moves to on the screen: -1 is left or up
        bool operator==(const Part&) const = default;

        bool has(const Tile& tile) const;
        int farthest() const { return (end.x - begin.x + end.y - begin.y) / 2 + 10; }
        int loadIndex(Cell place) const;
    };

    void update();
    Part seen() const;
    void changeTiles();
    void show(Cell place);
    void loadAhead() const;
    void sweepMosaics();

    Layer& rootmap_;
    const std::shared_ptr<Node3D> mosaics_, pictures_;
    std::vector<Tile> tiles_;
    int32_t map_ = 0, scene_ = 0;
    MapPoint view_;
    int vx_ = 1, vy_ = 1;
    Part part_;
};
