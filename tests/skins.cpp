#include "skins.h"

#include "engine/core/TextureSet.h"
#include "velm/PackMgr.h"

#include <cmath>

namespace {

struct Color {
    double red, green, blue;
    Color operator*(double k) const { return {red * k, green * k, blue * k}; }
};
constexpr Color stone{70, 62, 52}, gold{214, 170, 92}, green{74, 132, 62}, blue{52, 84, 140}, night{30, 27, 24};

// Draws rounded plates with soft edges.
class Sheet {
public:
    Sheet(int width, int height) : pixels_{width, height, std::string(size_t(width) * height * 4, '\0')} {}

    // Draws a plate with a frame that is `line` pixels wide. It becomes darker from its upper to its lower edge.
    Sheet& plate(double left, double top, double width, double height, double round, Color fill, Color frame,
                 double line = 2) {
        for (int y = int(top); y < int(top + height); ++y)
            for (int x = int(left); x < int(left + width); ++x) {
                double inside = depth(x + 0.5 - left, y + 0.5 - top, width, height, round);
                Color shade = fill * (1.25 - 0.5 * (y - top) / height);
                put(x, y, inside < line ? frame : shade, std::clamp(inside + 0.5, 0.0, 1.0));
            }
        return *this;
    }
    // Adds the picture to the skins. The sheet is empty afterwards.
    void add(const std::string& name) { PackMgr::addBMD("comp/" + name + ".png", std::move(pixels_)); }

private:
    // Returns the distance from a point inside a rounded rectangle to its edge. Negative if the point lies outside.
    static double depth(double x, double y, double width, double height, double round) {
        double across = std::max(round - std::min(x, width - x), 0.0);
        double down = std::max(round - std::min(y, height - y), 0.0);
        if (across > 0 && down > 0) return round - std::hypot(across, down);
        return std::min({x, y, width - x, height - y});
    }
    void put(int x, int y, Color color, double alpha) {
        char* at = &pixels_.bytes[(size_t(y) * pixels_.width + x) * 4];
        double values[] = {color.red, color.green, color.blue};
        for (double value : values) *at++ = char(uint8_t(std::clamp(value, 0.0, 255.0)));
        *at = char(uint8_t(alpha * 255));
    }
    Pixels pixels_;
};

// Adds the skin of a button or a clip: one plate per state, from top to bottom.
void addStrips(const std::string& name, int width, int height, std::initializer_list<Color> states) {
    Sheet sheet(width, height * int(states.size()));
    int top = 0;
    for (Color state : states) {
        sheet.plate(0, top, width, height, 8, state, gold);
        top += height;
    }
    sheet.add(name);
}

// Adds the digits 0 to 9, one below the other, drawn with seven segments like on a digital clock.
void addDigits() {
    // The lit segments of each digit. Each bit stands for one of the seven segments, in the order of `places` from the
    // highest bit down.
    constexpr int segments[] = {0b1110111, 0b0010010, 0b1011101, 0b1011011, 0b0111010,
                                0b1101011, 0b1101111, 0b1010010, 0b1111111, 0b1111011};
    // The left and upper edge, the width and the height of each segment.
    constexpr int places[][4] = {{6, 2, 12, 4},  {2, 6, 4, 10},   {18, 6, 4, 10}, {6, 16, 12, 4},
                                 {2, 20, 4, 10}, {18, 20, 4, 10}, {6, 30, 12, 4}};
    constexpr int digitHeight = 36;
    Sheet sheet(24, 10 * digitHeight);
    for (int digit = 0; digit < 10; ++digit)
        for (int i = 0; i < 7; ++i) {
            bool isLit = segments[digit] >> (6 - i) & 1;
            const auto [left, top, width, height] = places[i];
            if (isLit) sheet.plate(left, digitHeight * digit + top, width, height, 2, gold, gold);
        }
    sheet.add("digits");
}

}  // namespace

// Each sheet is one skin. `$bar` skins are the moving parts of bars and sliders.
void addSkins() {
    PackMgr::init();
    Sheet(60, 60).plate(0, 0, 60, 60, 12, stone, gold, 3).add("window");
    Sheet(40, 40).plate(0, 0, 40, 40, 6, night, stone * 1.4).add("box");
    Sheet(48, 48).plate(0, 0, 48, 48, 24, blue, gold).add("gem");
    addStrips("button1", 140, 48, {green});
    addStrips("button2", 140, 48, {green, green * 0.6});
    addStrips("button3", 140, 48, {green, green * 1.4, green * 0.6});
    addStrips("tab", 110, 40, {night * 1.5, blue});
    addStrips("clip_zhankai", 14, 14, {gold, gold});
    addStrips("row", 300, 50, {stone * 0.8, stone * 1.1});
    Sheet(300, 50).plate(0, 0, 300, 50, 8, gold * 0.5, gold).add("selected");
    Sheet(28, 56)
        .plate(0, 0, 28, 28, 4, night, gold)
        .plate(0, 28, 28, 28, 4, night, gold)
        .plate(7, 35, 14, 14, 3, gold, gold)
        .add("check");
    Sheet(240, 20).plate(0, 0, 240, 20, 10, night, stone * 1.4).add("bar");
    Sheet(240, 20).plate(2, 2, 236, 16, 8, green, green).add("bar$bar");
    Sheet(240, 12).plate(0, 0, 240, 12, 6, night, stone * 1.4).add("slider");
    Sheet(32, 32).plate(0, 0, 32, 32, 16, gold * 0.8, gold).add("slider$bar");
    Sheet(160, 40)
        .plate(0, 0, 40, 40, 20, gold, gold)
        .plate(45, 5, 30, 30, 15, gold, gold)
        .plate(90, 10, 20, 20, 10, gold, gold)
        .plate(135, 15, 10, 10, 5, gold, gold)
        .add("pulse");
    addDigits();
    PackMgr::packs["hanghui/xuanzhekuan.png"] = PackMgr::packs["comp/box.png"];
}
