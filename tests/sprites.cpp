#include "engine/sprites/Image3D.h"
#include "pictures.h"

namespace {

// Four squares: red and green above blue and white.
std::shared_ptr<TextureSet> squares(int size = 32) {
    Pixels pixels{size, size, {}};
    for (int y = 0; y < size; ++y)
        for (int x = 0; x < size; ++x) {
            const char* colors[] = {"\xff\0\0\xff", "\0\xff\0\xff", "\0\0\xff\xff", "\xff\xff\xff\xff"};
            pixels.bytes.append(colors[2 * (y >= size / 2) + (x >= size / 2)], 4);
        }
    return std::make_shared<TextureSet>(pixels, "squares");
}

struct Sprites : Pictures {
    Sprites() { textures.textures["squares"] = squares(); }
};

TEST_F(Sprites, LieWhereTheirParentPutsThem) {
    auto& map = engine.rootmap.add<GameObject3D>();
    auto& ground = map.add<Image3D>(64, 64, 1, 1);
    ground.loadImage("squares");
    map.setPosition(50, -50);
    auto& body = engine.root3d.add<GameObject3D>();
    body.setPosition(160, -2 * 90);
    auto& figure = body.add<Image3D>();
    figure.loadImage("squares");
    auto& screen = engine.newui2.add<GameObject3D>();
    auto& icon = screen.add<Image3D>(0, 0, 1, -1);
    icon.offsetX = icon.offsetY = 0;
    icon.x(280), icon.y(10);
    icon.loadImage("squares");
    draw();
    expectPicture("sprites");
}

}  // namespace
