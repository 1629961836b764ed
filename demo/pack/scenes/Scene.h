#pragma once
#include "scenes/Plan.h"
#include "scenes/things.h"
#include "world/map/Grid.h"

#include <set>

// A plan made real: which tile lies where, what stands on it, and where one can walk.
class Scene {
public:
    explicit Scene(const Plan& plan);

    // The whole scene in Flare's size.
    Picture paint() const;
    Grid grid() const;

    // Flare's pixels are enlarged by this for the textures, which are drawn at 0.8.
    static constexpr int scale = 2;
    static constexpr double cellWidth = Grid::cellWidth / .8 / scale, cellHeight = Grid::cellHeight / .8 / scale;

private:
    struct Standing {
        int depth;
        Tile place;
        int picture;
    };
    // Places on the ground as it lies, not as it is seen: both ways have the same measure.
    Point onGround(Point cell) const {
        return {cell.x * static_cast<float>(cellWidth), cell.y * static_cast<float>(cellHeight) * 2};
    }
    Point centre(Tile tile) const;  // in the picture
    Tile tileAt(double x, double y) const;
    Point groundOf(Tile tile) const { return {centre(tile).x, centre(tile).y * 2}; }

    void layWater();
    void layPier(Point start);
    void put(const std::string& name, Tile place, unsigned choice);
    void grow();
    bool isFree(Tile tile) const;
    bool isWater(Tile corner) const { return wet_.contains(corner); }
    std::string shore(Tile tile) const;  // land or water at its corners: top, right, bottom, left
    int groundPicture(Tile tile) const;
    float earth(Point ground) const;  // how much of a way shows, from 0 to 1
    void layTile(Picture& on, int picture, Tile place) const;
    bool isBorder(int column, int row) const;
    Grid::Flag flagOf(int column, int row, const std::set<std::pair<int, int>>& blockedCells) const;

    const Plan& plan_;
    int rows_, width_, height_;
    std::vector<Tile> tiles_;  // all that are seen, from the back
    std::set<Tile> wet_;       // corners of tiles, by the tile whose top they are
    std::set<Tile> piers_, blocked_;
    std::vector<Standing> standing_;
    Shape ways_, paved_, clearings_;  // no tree grows in a clearing
};
