// Measures the search for paths: in a forest compared with libtcod, and in scenes that are as difficult as possible.
#include "world/map/AStar.h"
#include "world/map/Grid.h"

#include <benchmark/benchmark.h>
#ifdef PEERS
#include <libtcod.hpp>
#endif

#include <random>

namespace {

Grid emptyGrid(int size) { return {size, size, size * 60, size * 40, std::string(size * size, Grid::FLAG_WALK)}; }

// A scene in which 30 % of the cells are closed at random.
Grid wood(int size) {
    Grid grid = emptyGrid(size);
    std::mt19937 random(1);
    for (char& flag : grid.flags)
        if (random() % 10 < 3) flag = Grid::FLAG_CLOSE;
    return grid;
}

struct Route {
    Cell from, to;
};
// 200 pairs of random cells that are connected by a path.
constexpr size_t routeCount = 200;
std::vector<Route> routesIn(const Grid& grid) {
    std::mt19937 random(2);
    auto randomCell = [&] { return Cell{int(random() % grid.xLen), int(random() % grid.yLen)}; };
    AStar finder(grid);
    std::vector<Route> routes;
    while (routes.size() < routeCount) {
        Route route{randomCell(), randomCell()};
        if (finder.findPath(route.from, route.to)) routes.push_back(route);
    }
    return routes;
}

void Wood(benchmark::State& state) {
    Grid grid = wood(int(state.range(0)));
    std::vector<Route> routes = routesIn(grid);
    AStar finder(grid);
    for (size_t i = 0; auto _ : state) {
        const auto& [from, to] = routes[i % routeCount];
        finder.findPath(from, to);
        ++i;
    }
}
BENCHMARK(Wood)->Arg(200)->Arg(400)->Arg(1000)->Unit(benchmark::kMicrosecond);

#ifdef PEERS
// Searches for the paths of the benchmark Wood, in the same random forest, with libtcod, to compare the speed.
void WoodWithLibtcod(benchmark::State& state) {
    Grid grid = wood(int(state.range(0)));
    std::vector<Route> routes = routesIn(grid);
    TCODMap map(grid.xLen, grid.yLen);
    for (int x = 0; x < grid.xLen; ++x)
        for (int y = 0; y < grid.yLen; ++y) map.setProperties(x, y, true, grid.isOpen({x, y}));
    TCODPath finder(&map);
    for (size_t i = 0; auto _ : state) {
        const auto& [from, to] = routes[i % routeCount];
        finder.compute(from.x, from.y, to.x, to.y);
        ++i;
    }
}
BENCHMARK(WoodWithLibtcod)->Arg(200)->Arg(400)->Arg(1000)->Unit(benchmark::kMicrosecond);
#endif

// A wall divides the scene. With 1 as the second argument it has a gap, at the end that is farthest from both places.
// With 0 there is no path.
void Wall(benchmark::State& state) {
    int size = int(state.range(0)), gap = int(state.range(1));
    Grid grid = emptyGrid(size);
    for (int y = gap; y < size; ++y) grid.flags[grid.index({size / 2, y})] = Grid::FLAG_CLOSE;
    AStar finder(grid);
    for (auto _ : state) finder.findPath({0, size - 1}, {size - 1, size - 1});
}
BENCHMARK(Wall)->ArgsProduct({{200, 400, 1000}, {0, 1}})->ArgNames({"size", "gap"})->Unit(benchmark::kMillisecond);

// Parallel walls, with a gap alternately at the lower and the upper end. The path leads to and fro between all of them.
void Maze(benchmark::State& state) {
    int size = int(state.range(0));
    Grid grid = emptyGrid(size);
    for (int x = 1; x < size; x += 2)
        for (int y = 1; y < size; ++y) {
            bool isGapAbove = x % 4 == 1;
            grid.flags[grid.index({x, isGapAbove ? y : y - 1})] = Grid::FLAG_CLOSE;
        }
    AStar finder(grid);
    for (auto _ : state) finder.findPath({0, 0}, {size - 2, size - 1});
}
BENCHMARK(Maze)->Arg(200)->Arg(400)->Arg(1000)->Unit(benchmark::kMillisecond);

}  // namespace
