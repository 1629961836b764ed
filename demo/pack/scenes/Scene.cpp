#include "scenes/Scene.h"

#include "base/text.h"
#include "Step.h"

namespace {

constexpr int tileWidth = 64, tileHeight = 32;
constexpr int rowsBelow =
    3;  // added at the lower edge of a scene, where the buttons of the main screen lie over the ground
// Numbers of tile pictures. Grass and water have 16 pictures that fit each other as a square of 4 x 4.
constexpr int grass = 16, water = 176, paving = 32, pavings = 12;
constexpr int planks[] = {202, 202, 198, 204}, firstPlank = 194;

// Numbers of the pictures for tiles at a shore, two for each combination of land (L) and water (W) at the corners: top,
// right, bottom, left.
const std::map<std::string, std::array<int, 2>> shores{
    {"LWWL", {144, 148}}, {"LLWW", {145, 149}}, {"WLLW", {146, 150}}, {"WWLL", {147, 151}},
    {"LLWL", {152, 156}}, {"LLLW", {153, 157}}, {"WLLL", {154, 158}}, {"LWLL", {155, 159}},
    {"LWWW", {160, 164}}, {"WLWW", {161, 165}}, {"WWLW", {162, 166}}, {"WWWL", {163, 167}},
};

// Returns a random whole number for a tile. Each purpose has its own seed.
unsigned randomNumber(Tile tile, uint32_t seed) {
    return static_cast<unsigned>((noise(static_cast<float>(tile.i), static_cast<float>(tile.j), seed) + 1) * 4096);
}
// Returns a random number from 0 to 1 for a tile. Each purpose has its own seed.
float chance(Tile tile, uint32_t seed) { return static_cast<float>(randomNumber(tile, seed) % 1024) / 1024; }

// Joins all shapes into a single one.
Shape anyOf(const std::vector<Shape>& shapes) {
    return [shapes](Point p) {
        float nearest = 1e9f;
        for (const Shape& shape : shapes) nearest = std::min(nearest, shape(p));
        return nearest;
    };
}

// Lightens the water and draws waves. In the free art it is so dark that it looks like ground on a small screen. Other
// pixels of the tile, such as the shore, stay as they are. A `colour` with an alpha above 0 replaces the colour of the
// water.
Colour withWaves(Colour pixel, Colour colour, float x, float y) {
    float shareOfWater = std::clamp((pixel[2] - pixel[0]) * 30, 0.f, 1.f);
    float wave = noise(x / 26, y / 7, 41) + .6f * noise(x / 11, y / 4, 42);
    if (colour[3] > 0) return mix(pixel, colour * (.75f + .5f * wave), shareOfWater);
    Colour lit = pixel * Colour{1.1f, 1.5f, 1.75f, 1} + rgb(0x5AA0B8) * (.06f + .22f * std::max(0.f, wave - .55f));
    lit[3] = 1;
    return mix(pixel, lit, shareOfWater);
}

}  // namespace

Scene::Scene(const Plan& plan)
    : plan_(plan),
      rows_(plan.rows + rowsBelow),
      width_(static_cast<int>(std::lround(plan.columns * cellWidth))),
      height_(static_cast<int>(std::lround(rows_ * cellHeight))) {
    std::vector<Shape> clearings, paved;
    for (const Plan::Way& way : plan.ways) {
        std::vector<Point> points;
        for (Point point : way.points) points.push_back(onGround(point));
        if (points.size() == 1) points.push_back(points[0]);
        clearings.push_back(stroke(points, way.width * static_cast<float>(cellWidth)));
        if (way.isPaved) paved.push_back(clearings.back());
    }
    ways_ = anyOf(clearings);
    paved_ = anyOf(paved);
    addTiles();
    addWater();
    for (const Plan::Place& place : plan.things) {
        Point ground = onGround({place.x, place.y});
        float radius = .5f + .5f * static_cast<float>(findThing(place.thing, 0).parts.size());
        clearings.push_back(disc(ground, radius * static_cast<float>(cellWidth)));
        Tile tile = tileAt(ground.x, ground.y / 2);
        addThing(place.thing, tile, randomNumber(tile, 5));
    }
    clearings_ = anyOf(clearings);
    addPlants();
    std::sort(standing_.begin(), standing_.end(), [](const Standing& a, const Standing& b) {
        return std::tuple(a.depth, a.place.i, a.picture) < std::tuple(b.depth, b.place.i, b.picture);
    });
}

void Scene::addTiles() {
    constexpr int rowsForTrees = 12;  // below the lower edge, from where trees still reach into the picture
    int columns = width_ / tileWidth + 3, rows = height_ / (tileHeight / 2) + rowsForTrees;
    for (int row = -3; row < rows; ++row)
        for (int column = -columns; column <= columns; ++column) {
            bool isTile = (row + column) % 2 == 0;  // the tiles are diamonds: every second row is moved by half a tile
            if (isTile) tiles_.push_back({(row + column) / 2, (row - column) / 2});
        }
}

Point Scene::centre(Tile tile) const {
    return {static_cast<float>(width_ / 2 + (tile.i - tile.j) * tileWidth / 2),
            static_cast<float>((tile.i + tile.j + 1) * tileHeight / 2)};
}

Tile Scene::tileAt(double x, double y) const {
    double column = (x - width_ / 2) / (tileWidth / 2), row = y / (tileHeight / 2);
    return {static_cast<int>(std::floor((row + column) / 2)), static_cast<int>(std::floor((row - column) / 2))};
}

// The four corners of a tile, each as the tile whose upper corner it is: top, right, bottom, left.
static std::array<Tile, 4> cornersOf(Tile tile) {
    auto [i, j] = tile;
    return {Tile{i, j}, {i + 1, j}, {i + 1, j + 1}, {i, j + 1}};
}

std::string Scene::shore(Tile tile) const {
    std::string letters;
    for (Tile corner : cornersOf(tile)) letters += isWater(corner) ? 'W' : 'L';
    return letters;
}

// Finds the corners of tiles that lie in water, and closes the tiles that are wet.
void Scene::addWater() {
    std::vector<Shape> lakes;
    for (const auto& lake : plan_.water) {
        std::vector<Point> points;
        for (Point point : lake) points.push_back(onGround(point));
        lakes.push_back(polygon(points));
    }
    Shape water = anyOf(lakes);
    // The shore of the plan is smooth. Random numbers make it irregular.
    for (Tile tile : tiles_) {
        Point corner = groundOf(tile);
        corner.y -= tileHeight;
        float irregularity = 30 * noise(corner.x / 120, corner.y / 120, 11);
        if (water(corner) < irregularity) waterCorners_.insert(tile);
    }
    for (Point start : plan_.piers) addPier(start);
    // The art has no pictures for tiles with land at two opposite corners only. They become water, which may lead to
    // new tiles of this kind, so it is repeated until none is left.
    bool isFinished = false;
    while (!isFinished) {
        isFinished = true;
        for (Tile tile : tiles_) {
            std::string corners = shore(tile);
            if (corners != "LWLW" && corners != "WLWL") continue;
            for (Tile corner : cornersOf(tile)) waterCorners_.insert(corner);
            isFinished = false;
        }
    }
    for (Tile tile : tiles_)
        if (shore(tile) != "LLLL" && !piers_.contains(tile)) blocked_.insert(tile);
}

// Adds a pier, two planks wide, from the shore into the water to the upper left. At its end it is four planks wide. The
// shore is made straight there, so that the pier fits.
void Scene::addPier(Point start) {
    constexpr int length = 6;
    Point ground = onGround(start);
    Tile shore = tileAt(ground.x, ground.y / 2);
    while (!isWater(shore) && shore.i > -height_) --shore.i;  // the next water to the upper left
    // A straight shore: water on this side of it, land on the other.
    for (int j = -1; j <= 3; ++j) {
        for (int i = -length - 1; i <= 0; ++i) waterCorners_.insert({shore.i + i, shore.j + j});
        for (int i = 1; i <= 3; ++i) waterCorners_.erase({shore.i + i, shore.j + j});
    }
    // The pier, and the wider platform at its end.
    for (int i = 0; i < length; ++i)
        for (int j = 0; j < 2; ++j) piers_.insert({shore.i - i, shore.j + j});
    for (int j = -1; j < 3; ++j) piers_.insert({shore.i - length, shore.j + j});
}

// Whether something can stand on the tile.
bool Scene::isFree(Tile tile) const { return !blocked_.contains(tile) && !piers_.contains(tile); }

void Scene::addThing(const std::string& name, Tile place, unsigned variant) {
    constexpr int belowEverything = -1000;
    Thing thing = findThing(name, variant);
    for (const Thing::Part& part : thing.parts) {
        Tile tile{place.i + part.place.i, place.j + part.place.j};
        int depth = tile.i + tile.j + (thing.isFlat ? belowEverything : part.depth);
        standing_.push_back({depth, tile, part.picture});
    }
    if (thing.isFlat) return;
    for (int i = thing.footFrom.i; i <= thing.footTo.i; ++i)
        for (int j = thing.footFrom.j; j <= thing.footTo.j; ++j) blocked_.insert({place.i + i, place.j + j});
}

// A tree needs free tiles all around it, so that characters can walk between the trees. And it must not hide a clearing
// behind it.
bool Scene::hasRoomForTree(Tile tile) const {
    constexpr float treeHeight = 130, leastDistance = .8f;
    Point ground = groundOf(tile);
    bool isInClearing = clearings_(ground) / static_cast<float>(cellWidth) <= leastDistance;
    bool hidesClearing = clearings_({ground.x, ground.y - treeHeight}) <= 0;
    if (isInClearing || hidesClearing) return false;
    for (int i = -1; i <= 1; ++i)
        for (int j = -1; j <= 1; ++j)
            if (!isFree({tile.i + i, tile.j + j})) return false;
    return true;
}

// Adds trees away from the ways, and small plants and stones everywhere.
void Scene::addPlants() {
    constexpr float walkableForest = 4;  // cells; nobody can walk deeper into the forest
    std::vector<std::string> trees;
    for (std::string_view tree : split(plan_.trees, ' ')) trees.emplace_back(tree);
    std::vector<Tile> deepForest;
    for (Tile tile : tiles_) {
        Point ground = groundOf(tile);
        float distance = clearings_(ground) / static_cast<float>(cellWidth);  // to the next clearing, in cells
        if (distance > plan_.forest + walkableForest) deepForest.push_back(tile);
        float density = noise(ground.x / 260, ground.y / 260, 21);
        float treeChance = std::clamp((distance - plan_.forest) / 4 + density * .5f, 0.f, .5f);
        float plantChance = plan_.flowers * (1 + density);
        if (hasRoomForTree(tile) && chance(tile, 22) < treeChance) {
            float kind = (noise(ground.x / 420, ground.y / 420, 23) + 1) * .999f * trees.size() / 2;
            addThing(trees[static_cast<size_t>(kind)], tile, randomNumber(tile, 24));
        } else if (isFree(tile) && distance > .3f && chance(tile, 25) < plantChance) {
            addThing(chance(tile, 26) < .15f ? "stone" : "plant", tile, randomNumber(tile, 27));
        }
    }
    blocked_.insert(deepForest.begin(), deepForest.end());
}

// The number of the tile picture for the ground.
int Scene::groundPicture(Tile tile) const {
    int placeInSquare = (tile.j & 3) * 4 + (tile.i & 3);
    std::string corners = shore(tile);
    if (piers_.contains(tile)) {
        if (corners == "WLLW") return firstPlank;
        if (corners == "WWWW") return planks[randomNumber(tile, 31) % std::size(planks)];
    }
    if (corners == "WWWW") return water + placeInSquare;
    if (corners != "LLLL") return shores.at(corners)[randomNumber(tile, 32) % 2];
    bool isPaved = paved_(groundOf(tile)) < 0 && chance(tile, 33) < .92f;  // some stones of the paving are missing
    return isPaved ? paving + static_cast<int>(randomNumber(tile, 34) % pavings) : grass + placeInSquare;
}

float Scene::earth(Point ground) const {
    float irregularity = 16 * noise(ground.x / 28, ground.y / 28, 51) + 7 * noise(ground.x / 9, ground.y / 9, 52);
    return std::clamp((10 - ways_(ground) + irregularity) / 26, 0.f, 1.f);
}

void Scene::drawTile(Picture& picture, int number, Tile place) const {
    const TilePicture& tile = tilePicture(number, plan_.land.isSnowy);
    Point middle = centre(place);
    picture.draw(tile.picture, static_cast<int>(middle.x) - tile.x, static_cast<int>(middle.y) - tile.y);
}

// Changes the colours of a row of pixels from those of the tile pictures to those of the plan: water with waves, the
// soil of the land, and the ways.
void Scene::colourRow(Picture& picture, int y) const {
    const Land& land = plan_.land;
    for (int x = 0; x < width_; ++x) {
        Colour& pixel = picture.row(y)[x];
        Point ground{static_cast<float>(x), static_cast<float>(y) * 2};
        Tile tile = tileAt(x, y);
        bool isLand = shore(tile) == "LLLL";
        if (!isLand) {
            if (!piers_.contains(tile)) pixel = withWaves(pixel, land.water, ground.x, ground.y);
            continue;
        }
        // Larger lighter and darker areas, so that the player doesn't notice how the grass repeats itself.
        float light = .16f * noise(ground.x / 150, ground.y / 150, 61) + .09f * noise(ground.x / 50, ground.y / 50, 62);
        float grey = (pixel[0] + pixel[1] + pixel[2]) / 3;
        Colour dust = land.dust * grey;
        pixel = land.ground * (2.4f * grey) + pixel * (1 - land.ground[3]);
        pixel = mix(pixel * (Colour{1, 1, 1, 1} + Colour{1.25f, 1, .6f, 0} * light), dust, earth(ground) * .72f);
        pixel[3] = 1;
    }
}

Picture Scene::paint() const {
    Picture picture(width_, height_, rgb(0x1A2418));
    for (Tile tile : tiles_) drawTile(picture, groundPicture(tile), tile);
    runInParallel(static_cast<size_t>(height_), [&](size_t y) { colourRow(picture, static_cast<int>(y)); });
    for (const Standing& thing : standing_) drawTile(picture, thing.picture, thing.place);
    for (Colour& pixel : picture.pixels) pixel *= plan_.land.light;
    return picture;
}

// Whether all neighbours of a cell are closed, so that nobody could reach it.
static bool isEnclosed(const Grid& grid, Cell cell) {
    for (int x = cell.x - 1; x <= cell.x + 1; ++x)
        for (int y = cell.y - 1; y <= cell.y + 1; ++y)
            if (Cell{x, y} != cell && grid.isOpen({x, y})) return false;
    return true;
}

Grid Scene::grid() const {
    Grid grid{plan_.columns, rows_, plan_.columns * Grid::cellWidth, rows_ * Grid::cellHeight, {}};
    // The cells in which the middle of a blocked tile lies. They are closed even if the thing on the tile is small.
    std::set<std::pair<int, int>> blockedCells;
    for (Tile tile : blocked_)
        blockedCells.emplace(static_cast<int>(std::floor(centre(tile).x / cellWidth)),
                             static_cast<int>(std::floor(centre(tile).y / cellHeight)));
    grid.flags.resize(static_cast<size_t>(plan_.columns) * static_cast<size_t>(rows_));
    runInParallel(static_cast<size_t>(plan_.columns), [&](size_t i) {
        int column = static_cast<int>(i);
        for (int row = 0; row < rows_; ++row)
            grid.flags[grid.index({column, row})] = static_cast<char>(flagOf(column, row, blockedCells));
    });
    for (int x = 0; x < grid.xLen; ++x)
        for (int y = 0; y < grid.yLen; ++y)
            if (isEnclosed(grid, {x, y})) grid.flags[grid.index({x, y})] = Grid::FLAG_CLOSE;
    return grid;
}

// The cells along the edge of a scene are closed, because the map doesn't scroll any further there: a character would
// be covered by the buttons at the edge of the screen. Only ways lead closer to the edge.
bool Scene::isBorder(int column, int row) const {
    constexpr int borderWidth = 4, borderOnWays = 2;
    constexpr double besideWays = 2 * cellWidth;
    int distance = std::min({column, row, plan_.columns - 1 - column, plan_.rows - 1 - row});
    Point ground = onGround({static_cast<float>(column) + .5f, static_cast<float>(row) + .5f});
    bool isAtWay = ways_(ground) <= besideWays;
    return distance < (isAtWay ? borderOnWays : borderWidth);
}

// Whether a character at this point of the picture is hidden behind something: at least a third of him, or most of his
// feet. With hidden feet he would seem to stand on the roof of a house.
bool Scene::isCharacterHidden(double x, double y) const {
    constexpr int figureWidth = 24, figureHeight = 57, feetHeight = 8;
    constexpr int toLowerEdge = 7;                // from the middle of his cell to the lower edge of his picture
    constexpr int smallestThing = 40;             // lower things hide nobody
    Picture covering(figureWidth, figureHeight);  // what is drawn in front of the character
    int left = static_cast<int>(x) - figureWidth / 2, top = static_cast<int>(y) + toLowerEdge - figureHeight;
    for (const Standing& thing : standing_) {
        const TilePicture& tile = tilePicture(thing.picture);
        bool isInFront = (thing.depth + 1) * tileHeight / 2 > y;
        if (tile.picture.height <= smallestThing || !isInFront) continue;
        Point middle = centre(thing.place);
        covering.draw(tile.picture, static_cast<int>(middle.x) - tile.x - left,
                      static_cast<int>(middle.y) - tile.y - top);
    }
    auto areCovered = [&](int lowestRows, int percent) {
        int pixels = lowestRows * figureWidth;
        auto covered = std::count_if(covering.pixels.end() - pixels, covering.pixels.end(),
                                     [](Colour pixel) { return pixel[3] > .8f; });
        return covered > pixels * percent / 100;
    };
    return areCovered(figureHeight, 35) || areCovered(feetHeight, 80);
}

// Whether characters can walk on a cell, and whether the client draws them half transparent there because something
// hides them.
Grid::Flag Scene::flagOf(int column, int row, const std::set<std::pair<int, int>>& blockedCells) const {
    double x = (column + .5) * cellWidth, y = (row + .5) * cellHeight;
    Tile tile = tileAt(x, y);
    bool isBlocked = blocked_.contains(tile) || (blockedCells.contains({column, row}) && !piers_.contains(tile));
    if (isBlocked || isBorder(column, row)) return Grid::FLAG_CLOSE;
    return isCharacterHidden(x, y) ? Grid::FLAG_ALPHA : Grid::FLAG_WALK;
}
