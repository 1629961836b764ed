#include "base/text.h"
#include "skins/Skins.h"

namespace {

float toFloat(int value) { return static_cast<float>(value); }

// A rectangle with rounded corners that fills a picture, except for a margin.
Shape wholePicture(int width, int height, float corner, float margin = 0) {
    return roundedBox(margin, margin, toFloat(width) - margin, toFloat(height) - margin, corner);
}

// Draws a button as painted wood in a golden frame. `light` is the brightness: 1 for a button at rest, and more for a
// pressed or selected one.
Picture buttonFace(int width, int height, Colour body, float light) {
    Picture picture(width, height);
    Shape edge = wholePicture(width, height, 7, 1), rim = outline(edge, 4), field = grown(edge, -4);
    fill(picture, edge, black);
    fill(picture, field, [&](Point p, float depth) {
        float down = p.y / toFloat(height), grain = noise(p.x * .05f, p.y * .9f, 3) * .05f;
        float reflection = down < .46f ? .13f : 0;  // makes the upper half look polished
        float shade = (1.25f - .75f * down + reflection + grain) * light * std::min(1.f, .6f + depth * .12f);
        Colour colour = body * shade;
        colour[3] = 1;
        return colour;
    });
    return fill(picture, rim, metal(rim, 2, light > 1 ? rgb(0xFFD98A) : gold));
}

// Whether a pixel within two pixels around x and y fulfils the condition.
template <class Condition> bool isNear(const Picture& picture, int x, int y, Condition condition) {
    constexpr int reach = 2;
    for (int dy = -reach; dy <= reach; ++dy)
        for (int dx = -reach; dx <= reach; ++dx) {
            bool isInCircle = dx * dx + dy * dy <= reach * reach + 1;
            if (isInCircle && picture.has(x + dx, y + dy) && condition(x + dx, y + dy)) return true;
        }
    return false;
}

float lightOf(Colour pixel) { return std::max({pixel[0], pixel[1], pixel[2]}); }

// Finds out which pixels of an icon show the item, and which the black background. The shadows of the item are black as
// well. So the background is filled from the edge of the icon, like with the tool of a painting program, and doesn't
// enter the item through gaps of a few pixels. If the item has holes, such as a ring, the fill begins everywhere.
// Returns a picture that is transparent where the background is.
Picture maskOf(const Picture& icon, bool hasHoles) {
    constexpr float darkest = .09f;  // of the item; darker pixels may be background
    Picture nearItem(icon.width, icon.height), mask(icon.width, icon.height, rgb(0xFFFFFF));
    nearItem.mapPixels([&](int x, int y, Colour) {
        bool isNearItem = isNear(icon, x, y, [&](int i, int j) { return lightOf(icon.row(j)[i]) > darkest; });
        return rgb(0xFFFFFF, isNearItem ? 1.f : 0);
    });
    std::vector<std::pair<int, int>> toVisit;
    auto addBackground = [&](int x, int y) {
        bool isNew = icon.has(x, y) && mask.row(y)[x][3] != 0;
        if (!isNew || !isNear(icon, x, y, [&](int i, int j) { return nearItem.row(j)[i][3] == 0; })) return;
        mask.row(y)[x] = Colour{};
        toVisit.emplace_back(x, y);
    };
    for (int y = 0; y < icon.height; ++y)
        for (int x = 0; x < icon.width; ++x) {
            bool isAtEdge = x == 0 || y == 0 || x == icon.width - 1 || y == icon.height - 1;
            if (hasHoles || isAtEdge) addBackground(x, y);
        }
    while (!toVisit.empty()) {
        auto [x, y] = toVisit.back();
        toVisit.pop_back();
        for (auto [dx, dy] : {std::pair{-1, 0}, {1, 0}, {0, -1}, {0, 1}}) addBackground(x + dx, y + dy);
    }
    return mask;
}

}  // namespace

std::vector<Skins::Skin>& Skins::all() {
    static std::vector<Skin> skins;
    return skins;
}

Skins::Skins(const std::string& name, int first, int last, Picture (*draw)(int)) {
    for (int i = first; i <= last; ++i)
        all().push_back({replaceAll(name, "#", std::to_string(i)), [=] { return draw(i); }});
}

Picture landscape(const std::string& name, int height) {
    constexpr int width = 1600;
    const Picture& painted = Flare::picture("images/menus/backgrounds/" + name + ".png");
    // The largest part with the right proportions, without the edge of the painting.
    int rows = std::min(painted.width * height / width, painted.height - 4), columns = rows * width / height;
    Picture part = painted.cropped({(painted.width - columns) / 2, 2, columns, rows});
    Picture picture = sharpened(scaled(part, width, height), 2, .5f);
    return picture.mapPixels([height](int x, int y, Colour pixel) {
        // Darker at the sides, and at the lower edge, where texts may stand.
        float side = std::abs(toFloat(x) / width * 2 - 1), lowerEdge = std::pow(toFloat(y) / height, 8.f);
        pixel *= 1.12f - .45f * side * side - .8f * lowerEdge;
        pixel[3] = 1;
        return pixel;
    });
}

static Picture upsideDown(Picture picture) {
    for (int y = 0; y < picture.height / 2; ++y)
        std::swap_ranges(picture.row(y), picture.row(y) + picture.width, picture.row(picture.height - 1 - y));
    return picture;
}

Picture stoneTexture(int width, int height) {
    static const Picture original =
        colourGraded(Flare::picture("images/menus/modal_window.png").cropped({4, 4, 248, 92}), {.9f, 1.05f, 1.1f});
    // The original is mirrored to the right and downwards, so that the repeated texture has no visible seams.
    Picture tile(original.width * 2, original.height * 2), right = mirrored(original);
    tile.draw(original, 0, 0).draw(right, original.width, 0);
    tile.draw(upsideDown(original), 0, original.height).draw(upsideDown(right), original.width, original.height);
    constexpr int scale = 2;
    Picture large = scaled(tile, scale);
    auto colourAt = [&](int x, int y) { return large.row(y % large.height)[x % large.width]; };
    // Irregular areas show another part of the texture, so that the player doesn't notice the repetition.
    return Picture(width, height).mapPixels([&](int x, int y, Colour) {
        float share = std::clamp(.5f + 2 * noise(toFloat(x) / 80, toFloat(y) / 80, 9), 0.f, 1.f);
        return mix(colourAt(x, y), colourAt(x + 317, y + 131), share);
    });
}

Picture windowFrame(int width, int height) {
    Picture picture = stoneTexture(width, height);
    Shape edge = wholePicture(width, height, 8), rim = outline(edge, 6);
    Shape innerLine = outline(wholePicture(width, height, 4, 11), 2);
    picture.mapPixels([&](int x, int y, Colour pixel) {
        float distance = edge({toFloat(x) + .5f, toFloat(y) + .5f});
        float coverage = std::clamp(.5f - distance, 0.f, 1.f), light = std::min(.55f, .3f - distance * .02f);
        return pixel * (coverage * light);
    });
    for (Colour& pixel : picture.pixels) pixel[3] = pixel[3] > 0 ? 1.f : 0.f;
    fill(picture, rim, metal(rim, 3));
    return fill(picture, innerLine, rgb(0xC79A4B, .45f));
}

Picture darkPanel(int width, int height, float alpha) {
    Picture picture(width, height);
    Shape edge = wholePicture(width, height, 5), rim = outline(edge, 2);
    fill(picture, edge, gradient(rgb(0x2B2620, alpha), rgb(0x15120F, alpha), 0, toFloat(height)));
    return fill(picture, rim, rgb(0xB08A48, std::min(1.f, alpha + .15f)));
}

Picture sunkenField(int width, int height) {
    Picture picture(width, height);
    Shape edge = wholePicture(width, height, 4), rim = outline(edge, 2);
    auto darkness = [](Point, float depth) { return mix(rgb(0x060505), rgb(0x221E1A), std::min(1.f, depth / 7)); };
    fill(picture, edge, darkness);
    return fill(picture, rim, gradient(rgb(0x5B4A30), rgb(0xA58450), 0, toFloat(height)));
}

Picture stacked(std::initializer_list<Picture> states) {
    const Picture& first = *states.begin();
    Picture column(first.width, first.height * static_cast<int>(states.size()));
    int y = 0;
    for (const Picture& state : states) {
        column.draw(state, 0, y);
        y += first.height;
    }
    return column;
}

Picture button(int width, int height, Colour body, int states) {
    Picture atRest = buttonFace(width, height, body, 1);
    if (states == 1) return atRest;
    Picture lit = buttonFace(width, height, body, 1.45f);
    return states == 2 ? stacked({atRest, lit}) : stacked({atRest, lit, lit});
}

Picture goldRing(int size, float width) {
    Picture picture(size, size);
    Shape ring = outline(disc({toFloat(size) / 2, toFloat(size) / 2}, toFloat(size) / 2 - .5f), width);
    return fill(picture, ring, metal(ring, width / 2));
}

Picture framedByRing(const Picture& picture, int size, float width) {
    Picture round(size, size);
    Shape hole = disc({toFloat(size) / 2, toFloat(size) / 2}, toFloat(size) / 2 - width / 2);
    drawCentred(round, picture, size / 2, size / 2).mapPixels([&](int x, int y, Colour pixel) {
        return pixel * std::clamp(.5f - hole({toFloat(x) + .5f, toFloat(y) + .5f}), 0.f, 1.f);
    });
    return round.draw(goldRing(size, width), 0, 0);
}

Picture withCaption(int width, int height, const Picture& sign, const Picture& name) {
    Picture picture(width, height);
    float middle = static_cast<float>(width) / 2, halfName = static_cast<float>(name.width) / 2 - 2;
    float bottom = static_cast<float>(height) - 2;
    Shape behindName = roundedBox(middle - halfName, bottom - 18, middle + halfName, bottom, 6);
    fill(picture, behindName, rgb(0x120C08, .8f));
    picture = blurred(picture, 2).draw(sign, (width - sign.width) / 2, 0);
    return drawCentred(picture, name, width / 2, height - 11);
}

Picture skillIcon(int icon, int size, Colour colour) {
    Picture drawn = sharpened(scaled(Flare::icon(icon), size, size), 1.2f, .6f);
    return drawn.mapPixels([&](int x, int y, Colour pixel) {
        float light = (pixel[0] + pixel[1] + pixel[2]) / 3;
        float whiteness = std::clamp((light - .62f) * 3.2f, 0.f, 1.f);  // above 0 for the sign, 0 for the stone
        float distance = std::hypot(toFloat(x * 2 - size), toFloat(y * 2 - size)) / toFloat(size);
        Colour stone = colour * ((.45f + light * 1.1f) * (1.15f - .55f * distance * distance * distance));
        Colour lit = mix(stone, rgb(0xFFFDF2), whiteness);
        lit[3] = 1;
        return lit;
    });
}

// The head of the minotaur, cut from its animation.
static Picture bullsHead(int size) {
    Flare::Animation minotaur("enemies/minotaur");
    Picture figure(minotaur.reach() * 2, minotaur.reach() * 2);
    minotaur.drawOn(figure, "stance", 0, Facing::Down);
    Box visible = figure.visibleBox();
    int side = visible.height * 2 / 5;
    Picture head = figure.cropped({minotaur.reach() - side / 2, visible.y, side, side});
    return sharpened(scaled(colourGraded(head, {.7f, 1.3f, 1.1f}), size, size), 1.2f, .6f);
}

Picture colouredIcon(int icon, int size, Colour colour) {
    constexpr int firstItem = 64, bareStone = 40;
    if (icon >= 0 && icon < firstItem) return skillIcon(icon, size, colour);
    Picture ground = skillIcon(bareStone, size, mix(colour, black, .35f)), picture;
    if (icon == packet) picture = scaled(redPacket(), size / 2, size * 11 / 16);
    else if (icon == bull) picture = bullsHead(size * 7 / 8);
    else picture = itemIcon(icon, size * 4 / 5);
    return drawCentred(ground, picture, size / 2, size / 2);
}

Picture itemIcon(int icon, int size) {
    constexpr std::pair<int, int> withHoles[] = {{112, 115}, {198, 207}, {212, 215}, {514, 514}};  // bows, rings, light
    bool hasHoles =
        std::ranges::any_of(withHoles, [&](auto range) { return icon >= range.first && icon <= range.second; });
    Picture original = Flare::icon(icon), mask = scaled(maskOf(original, hasHoles), size, size);
    Picture picture = sharpened(scaled(original, size, size), 1.2f, .6f);
    // Makes the background transparent, and measures how bright the item is.
    float sumOfLight = 0, visiblePixels = 0;
    picture.mapPixels([&](int x, int y, Colour pixel) {
        pixel[3] *= std::max(mask.row(y)[x][3], std::clamp((lightOf(pixel) - .03f) * 9, 0.f, 1.f));
        sumOfLight += lightOf(pixel) * pixel[3];
        visiblePixels += pixel[3];
        return pixel;
    });
    // Leather and iron are painted so dark that they would hardly be visible in a slot. Such icons are lightened.
    float lightening = std::clamp(.6f * visiblePixels / std::max(sumOfLight, .01f), 1.f, 2.6f);
    return picture.mapPixels([&](int, int, Colour pixel) {
        for (int i = 0; i < 3; ++i) pixel[i] = 1 - std::pow(1 - std::min(pixel[i], 1.f), lightening);
        return pixel;
    });
}

Picture woodenChest() { return Flare::picture("images/tilesets/tileset_grassland.png").cropped({1236, 361, 52, 44}); }

Picture raysBehind(Colour colour) {
    Picture picture(130, 130);
    return fill(picture, disc({65, 65}, 63), [=](Point p, float depth) {
        float rays = .6f + .4f * std::sin(std::atan2(p.y - 65, p.x - 65) * 14);
        return mix(colour, rgb(0xFFD98A), .5f) * (std::min(.9f, depth * .022f) * rays);
    });
}

Picture shiningChest(Colour colour) {
    Picture picture = raysBehind(colour);
    return drawCentred(picture, tinted(scaled(woodenChest(), 96, 81), colour * 1.8f), 65, 65);
}
