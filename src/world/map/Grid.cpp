#include "world/map/Grid.h"

#include "base/bytes.h"
#include "base/compress.h"

namespace {

constexpr size_t headSize = 64, largest = 16 << 20;  // bytes

}  // namespace

// Reads the grid file of a scene. It begins with the numbers of columns and rows and the size of the map in pixels, and
// then contains a flag for each cell.
std::optional<Grid> Grid::read(std::string_view file) {
    auto inflated = inflate(file, Deflate::Zlib, largest);
    std::string_view bytes = inflated ? *inflated : file;  // the file may be stored without compression
    if (bytes.size() < headSize || bytes.size() > largest) return {};
    auto numberAt = [&](size_t byte) { return static_cast<int32_t>(fromBigEndian(bytes.substr(byte, 4))); };
    Grid grid{.xLen = numberAt(4), .yLen = numberAt(8), .width = numberAt(12), .height = numberAt(16)};
    bool hasSize = grid.xLen > 0 && grid.yLen > 0 && grid.width > 0 && grid.height > 0;
    if (!hasSize) return {};
    size_t cells = static_cast<size_t>(grid.xLen) * grid.yLen;
    if (cells > bytes.size() - headSize) return {};
    grid.flags = bytes.substr(headSize, cells);
    return grid;
}

std::string Grid::write() const {
    std::string bytes = bigEndian(0);
    for (int number : {xLen, yLen, width, height}) bytes += bigEndian(number);
    bytes.resize(headSize);
    return deflate(bytes + flags, Deflate::Zlib);
}
