#include "base/compress.h"
#include "world/map/Grid.h"

#include <gtest/gtest.h>

namespace {

// A grid from a drawing: "#" is closed, "~" hides who stands there.
Grid drawn(const std::vector<std::string>& rows) {
    Grid grid{static_cast<int>(rows[0].size()), static_cast<int>(rows.size())};
    grid.width = grid.xLen * Grid::cellWidth, grid.height = grid.yLen * Grid::cellHeight;
    for (int x = 0; x < grid.xLen; ++x)
        for (const std::string& row : rows)
            grid.flags += static_cast<char>(row[x] == '#'   ? Grid::FLAG_CLOSE
                                            : row[x] == '~' ? Grid::FLAG_ALPHA
                                                            : Grid::FLAG_WALK);
    return grid;
}

TEST(MapFile, ComesPlainOrDeflated) {
    Grid grid = drawn({"..#", "~.."});
    std::string plain = *inflate(grid.write(), Deflate::Zlib);
    EXPECT_EQ(plain.substr(0, 20), std::string("\0\0\0\0\0\0\0\3\0\0\0\2\0\0\0\xB4\0\0\0\x50", 20));
    EXPECT_EQ(plain.substr(64), std::string("\0\2\0\0\1\0", 6)) << "column by column";
    for (const std::string& file : {plain, grid.write(), plain + "more"}) {
        auto read = Grid::read(file);
        ASSERT_TRUE(read);
        EXPECT_EQ(read->flag({0, 1}), Grid::FLAG_ALPHA);
        EXPECT_FALSE(read->isOpen({2, 0}));
        for (Cell outside : {Cell{3, 0}, {0, 2}, {0, -1}, {-1, 1}}) EXPECT_FALSE(read->isOpen(outside));
    }
}

TEST(MapFile, IsRefusedWhenItIsNotWhole) {
    std::string plain = *inflate(drawn({"..#", "..."}).write(), Deflate::Zlib);
    for (size_t size = 0; size < plain.size(); ++size) EXPECT_FALSE(Grid::read(plain.substr(0, size))) << size;
    for (size_t number : {4, 8, 12, 16}) {
        std::string negative = plain;
        negative[number] = '\xFF';
        EXPECT_FALSE(Grid::read(negative)) << number;
    }
}

}  // namespace
