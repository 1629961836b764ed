// How long the game takes to find ways, beside libtcod, and in the worst scenes that we could think of.
#include "world/map/AStar.h"
#include "world/map/Grid.h"

#include <benchmark/benchmark.h>
#ifdef PEERS
#include <libtcod.hpp>
#endif

#include <random>

namespace {

Grid emptyGrid(int size) { return {size, size, size * 60, size * 40, std::string(size * size, Grid::FLAG_WALK)}; }

// Three cells of ten are closed.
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
// Places that a way leads between.
std::vector<Route> routesIn(const Grid& grid) {
    std::mt19937 random(2);
    auto anywhere = [&] { return Cell{int(random() % grid.xLen), int(random() % grid.yLen)}; };
    AStar finder(grid);
    std::vector<Route> routes;
    while (routes.size() < 200)
        if (Route route{anywhere(), anywhere()}; finder.findPath(route.from, route.to)) routes.push_back(route);
    return routes;
}

void Wood(benchmark::State& state) {
    Grid grid = wood(int(state.range(0)));
    std::vector<Route> routes = routesIn(grid);
    AStar finder(grid);
    for (size_t i = 0; auto _ : state) {
        finder.findPath(routes[i % 200].from, routes[i % 200].to);
        ++i;
    }
}
BENCHMARK(Wood)->Arg(200)->Arg(400)->Arg(1000)->Unit(benchmark::kMicrosecond);

#ifdef PEERS
void WoodWithLibtcod(benchmark::State& state) {
    Grid grid = wood(int(state.range(0)));
    std::vector<Route> routes = routesIn(grid);
    TCODMap map(grid.xLen, grid.yLen);
    for (int x = 0; x < grid.xLen; ++x)
        for (int y = 0; y < grid.yLen; ++y) map.setProperties(x, y, true, grid.isOpen({x, y}));
    TCODPath finder(&map);
    for (size_t i = 0; auto _ : state) {
        const auto& [from, to] = routes[i++ % 200];
        finder.compute(from.x, from.y, to.x, to.y);
    }
}
BENCHMARK(WoodWithLibtcod)->Arg(200)->Arg(400)->Arg(1000)->Unit(benchmark::kMicrosecond);
#endif

// Everything between the two places is closed, but for one cell at the far end, or not even that.
void Wall(benchmark::State& state) {
    int size = int(state.range(0));
    Grid grid = emptyGrid(size);
    for (int y = int(state.range(1)); y < size; ++y) grid.flags[grid.index({size / 2, y})] = Grid::FLAG_CLOSE;
    AStar finder(grid);
    for (auto _ : state) finder.findPath({0, size - 1}, {size - 1, size - 1});
}
BENCHMARK(Wall)->ArgsProduct({{200, 400, 1000}, {0, 1}})->ArgNames({"size", "gap"})->Unit(benchmark::kMillisecond);

// To and fro between walls, from one corner to the other.
void Maze(benchmark::State& state) {
    int size = int(state.range(0));
    Grid grid = emptyGrid(size);
    for (int x = 1; x < size; x += 2)
        for (int y = 1; y < size; ++y) grid.flags[grid.index({x, x % 4 == 1 ? y : y - 1})] = Grid::FLAG_CLOSE;
    AStar finder(grid);
    for (auto _ : state) finder.findPath({0, 0}, {size - 2, size - 1});
}
BENCHMARK(Maze)->Arg(200)->Arg(400)->Arg(1000)->Unit(benchmark::kMillisecond);

}  // namespace
