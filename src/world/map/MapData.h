#pragma once
#include "base/owner.h"
#include "world/map/AStar.h"
#include "world/map/Grid.h"

class UIBase3D;

// A living thing that others have to walk around.
struct Standing {
    enum Kind : uint8_t { User, Hero, Other };
    Cell pathPosition, walkEnding;  // where it is, and where its walk will end
    Kind kind;
};

// The scene that the player is in: where one can walk there, and how one gets from one place to another.
class MapData : public Owner {
public:
    int32_t currSceneId = 0;
    int32_t since = 0;        // when he came, in seconds of the server; a lost line leads back into what has gone on
    Cell currPoint;           // of the player; while he walks, the next one on his way
    bool sceneReady = false;  // nobody moves while a scene is loaded
    int32_t dangguan = 0;     // floor of the tower that he climbs

    // Who lives and can be seen, without the player himself and without steles. The store of things answers.
    std::span<const Standing> (*standing)() = [] { return std::span<const Standing>(); };
    // What a battle closes until the next scene.
    std::vector<Cell> barriers;

    // Takes over a scene's grid file. One that isn't whole changes nothing, and the answer is false.
    bool setPathDataBa(std::string_view file);
    const Grid& grid() const { return grid_; }

    bool isWalkData(Cell cell) const { return grid_.isOpen(cell); }  // whoever may stand there
    bool isWalkpoint(Cell cell) const;                               // nobody stands there whom one can't pass
    bool isWalk(Cell cell) const { return isWalkData(cell) && isWalkpoint(cell); }
    bool isAlpha(Cell cell) const { return grid_.flag(cell) == Grid::FLAG_ALPHA; }
    // Nothing when hardly a cell is free.
    std::optional<Cell> getWalkRandom() const;

    // All cells from the first to the last, or to the nearest that can be reached; none from a closed cell. `maxStep`
    // limits the search as AStar tells.
    std::vector<Cell> findPath(Cell from, Cell to, int maxStep = 0);
    std::vector<Cell> petFindPath(Cell from, Cell to) { return findPath(from, to, 100); }

    // Marks all cells around the player that nobody can walk on, for developers. The canvas lies on the map.
    void drawrect(UIBase3D& canvas) const;

private:
    std::vector<Cell> closedCells() const;

    Grid grid_;
    AStar finder_{grid_};
};
