#pragma once
#include "base/owner.h"
#include "world/map/AStar.h"
#include "world/map/Grid.h"

class UIBase3D;

// A character in the scene that blocks the way of others.
struct Standing {
    enum Kind : uint8_t { User, Hero, Other };
    Cell pathPosition, walkEnding;  // the cell on which it is now, and the cell on which its walk will end
    Kind kind;
};

// The map of the scene that the player is in: on which cells characters can walk, and the paths between them.
class MapData : public Owner {
public:
    int32_t currSceneId = 0;
    // When the player has entered the scene, in seconds of the server's time. It doesn't change when he comes back
    // after a lost connection.
    int32_t since = 0;
    Cell currPoint;           // the player's cell. During a step it is already the cell that the step leads to
    bool sceneReady = false;  // false while a scene is loaded. Nobody moves then
    int32_t dangguan = 0;     // the floor of the tower (通天塔) that the player fights on or is to enter next

    // Returns the living characters in view that block the way, without the player himself. ThingSprite, which owns
    // them, sets this function.
    std::span<const Standing> (*standing)() = [] { return std::span<const Standing>(); };
    // Cells that a battle has closed. They are open again in the next scene.
    std::vector<Cell> barriers;

    // Loads the grid file of a scene. Returns false, and changes nothing, if the file is damaged.
    bool setPathDataBa(std::string_view file);
    const Grid& grid() const { return grid_; }

    bool isWalkData(Cell cell) const { return grid_.isOpen(cell); }  // whether the map itself leaves the cell open
    bool isWalkpoint(Cell cell) const;                               // whether no character blocks the cell
    bool isWalk(Cell cell) const { return isWalkData(cell) && isWalkpoint(cell); }
    bool isAlpha(Cell cell) const { return grid_.flag(cell) == Grid::FLAG_ALPHA; }
    // A random cell that can be walked on. Empty if none was found within 1000 attempts.
    std::optional<Cell> getWalkRandom() const;

    // All cells of the path, including both ends. If the goal can't be reached, the path leads to the cell nearest to
    // it. It is empty if the start is closed. `maxStep` limits the search, see AStar::findPath.
    std::vector<Cell> findPath(Cell from, Cell to, int maxStep = 0);
    std::vector<Cell> petFindPath(Cell from, Cell to) { return findPath(from, to, 100); }

    // Draws a red square on each closed cell around the player, for developers.
    void drawrect(UIBase3D& canvas) const;

private:
    std::vector<Cell> closedCells() const;

    Grid grid_;
    AStar finder_{grid_};
};
