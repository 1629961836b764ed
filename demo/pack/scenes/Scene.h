#pragma once
#include "scenes/Plan.h"
#include "scenes/things.h"
#include "world/map/Grid.h"

#include <set>

// A scene that is built from its plan: it knows the ground of each tile, what stands on it, and where characters can
// walk.
class Scene {
public:
    explicit Scene(const Plan& plan);

    // A picture of the whole scene, in the original size of the free art.
    Picture paint() const;
    // The cells of the scene: which of them are closed, and in which a character is hidden behind something.
    Grid grid() const;

    // The textures of the ground are twice as large as the picture. The client draws them at 0.8 of their size.
    static constexpr int scale = 2;
    // The size of a cell in the picture.
    static constexpr double cellWidth = Grid::cellWidth / .8 / scale, cellHeight = Grid::cellHeight / .8 / scale;

private:
    // A thing, or a part of a larger thing, that stands in the scene.
    struct Standing {
        int depth;  // things with a larger depth are drawn later, in front of the others
        Tile place;
        int picture;
    };
    // The place of a cell on the ground, seen straight from above. The picture shows the ground at an angle, where it
    // is half as high.
    Point onGround(Point cell) const {
        return {cell.x * static_cast<float>(cellWidth), cell.y * static_cast<float>(cellHeight) * 2};
    }
    Point centre(Tile tile) const;          // in the picture
    Tile tileAt(double x, double y) const;  // in the picture
    Point groundOf(Tile tile) const { return {centre(tile).x, centre(tile).y * 2}; }

    void addTiles();
    void addWater();
    void addPier(Point start);
    void addThing(const std::string& name, Tile place, unsigned variant);
    void addPlants();
    bool isFree(Tile tile) const;
    bool hasRoomForTree(Tile tile) const;
    bool isWater(Tile corner) const { return waterCorners_.contains(corner); }
    // Four letters for the corners of a tile, "L" for land and "W" for water: top, right, bottom, left.
    std::string shore(Tile tile) const;
    int groundPicture(Tile tile) const;
    // How much the ground looks like a way: 0 is grass, 1 is bare earth.
    float earth(Point ground) const;
    void drawTile(Picture& picture, int number, Tile place) const;
    void colourRow(Picture& picture, int y) const;
    bool isBorder(int column, int row) const;
    Grid::Flag flagOf(int column, int row, const std::set<std::pair<int, int>>& blockedCells) const;
    bool isCharacterHidden(double x, double y) const;

    const Plan& plan_;
    int rows_, width_, height_;
    std::vector<Tile> tiles_;      // all visible tiles, from the back to the front
    std::set<Tile> waterCorners_;  // corners of tiles that lie in water; a tile stands for its upper corner
    std::set<Tile> piers_, blocked_;
    std::vector<Standing> standing_;
    Shape ways_, paved_;  // all ways, and the paved ones
    Shape clearings_;     // where no tree grows: the ways, and the surroundings of things
};
