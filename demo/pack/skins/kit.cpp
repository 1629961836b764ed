#include "base/text.h"
#include "skins/Skins.h"

namespace {

float toFloat(int value) { return static_cast<float>(value); }

Shape whole(int width, int height, float corner, float margin = 0) {
    return slab(margin, margin, toFloat(width) - margin, toFloat(height) - margin, corner);
}

// Wood or lacquer with a light from above.
Picture buttonFace(int width, int height, Colour body, float light) {
    Picture face(width, height);
    Shape edge = whole(width, height, 7, 1), rim = outline(edge, 4), field = grown(edge, -4);
    fill(face, edge, black);
    fill(face, field, [&](Point p, float depth) {
        float down = p.y / toFloat(height), grain = noise(p.x * .05f, p.y * .9f, 3) * .05f;
        float shade =
            (1.25f - .75f * down + (down < .46f ? .13f : 0) + grain) * light * std::min(1.f, .6f + depth * .12f);
        Colour colour = body * shade;
        colour[3] = 1;
        return colour;
    });
    return fill(face, rim, metal(rim, 2, light > 1 ? rgb(0xFFD98A) : gold));
}

// How much of each pixel belongs to the thing, and not to the black that it was painted on. Shadows within it are as
// black: what can't be reached from the edge without passing a gap that is as narrow as a few pixels is a part of it.
Picture coverOf(const Picture& icon, bool isOpen) {
    constexpr float lit = .09f;
    constexpr int gap = 2;
    auto lightOf = [&](int x, int y) { return std::max({icon.row(y)[x][0], icon.row(y)[x][1], icon.row(y)[x][2]}); };
    auto around = [&](int x, int y, auto test) {
        for (int down = -gap; down <= gap; ++down)
            for (int across = -gap; across <= gap; ++across)
                if (across * across + down * down <= gap * gap + 1 && icon.has(x + across, y + down) &&
                    test(x + across, y + down))
                    return true;
        return false;
    };
    Picture wide(icon.width, icon.height), cover(icon.width, icon.height, rgb(0xFFFFFF));
    wide.each([&](int x, int y, Colour) {
        return rgb(0xFFFFFF, around(x, y, [&](int i, int j) { return lightOf(i, j) > lit; }) ? 1.f : 0);
    });
    auto isGround = [&](int x, int y) { return around(x, y, [&](int i, int j) { return wide.row(j)[i][3] == 0; }); };
    std::vector<std::pair<int, int>> reached;
    auto reach = [&](int x, int y) {
        if (!icon.has(x, y) || cover.row(y)[x][3] == 0 || !isGround(x, y)) return;
        cover.row(y)[x] = Colour{};
        reached.emplace_back(x, y);
    };
    for (int y = 0; y < icon.height; ++y)
        for (int x = 0; x < icon.width; ++x)
            if (isOpen || x == 0 || y == 0 || x == icon.width - 1 || y == icon.height - 1) reach(x, y);
    while (!reached.empty()) {
        auto [x, y] = reached.back();
        reached.pop_back();
        reach(x - 1, y);
        reach(x + 1, y);
        reach(x, y - 1);
        reach(x, y + 1);
    }
    return cover;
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
    int rows = std::min(painted.width * height / width, painted.height - 4), columns = rows * width / height;
    Picture part = painted.cut({(painted.width - columns) / 2, 2, columns, rows});
    Picture picture = sharpened(scaled(part, width, height), 2, .5f);
    return picture.each([height](int x, int y, Colour pixel) {  // darker at the sides and, for texts, at the foot
        float side = std::abs(toFloat(x) / width * 2 - 1), foot = std::pow(toFloat(y) / height, 8.f);
        pixel *= 1.12f - .45f * side * side - .8f * foot;
        pixel[3] = 1;
        return pixel;
    });
}

Picture stone(int width, int height) {
    static const Picture slab = [] {
        return graded(Flare::picture("images/menus/modal_window.png").cut({4, 4, 248, 92}), {.9f, 1.05f, 1.1f});
    }();
    // Turned over at its edges, so that it has no seams.
    Picture tile(slab.width * 2, slab.height * 2), right = mirrored(slab);
    auto upsideDown = [](Picture picture) {
        for (int y = 0; y < picture.height / 2; ++y)
            std::swap_ranges(picture.row(y), picture.row(y) + picture.width, picture.row(picture.height - 1 - y));
        return picture;
    };
    tile.lay(slab, 0, 0).lay(right, slab.width, 0);
    tile.lay(upsideDown(slab), 0, slab.height).lay(upsideDown(right), slab.width, slab.height);
    static const int scale = 2;
    Picture large = scaled(tile, scale);
    auto at = [&](int x, int y) { return large.row(y % large.height)[x % large.width]; };
    return Picture(width, height).each([&](int x, int y, Colour) {  // two layers, so that no pattern comes back
        float share = std::clamp(.5f + 2 * noise(toFloat(x) / 80, toFloat(y) / 80, 9), 0.f, 1.f);
        return mix(at(x, y), at(x + 317, y + 131), share);
    });
}

Picture window(int width, int height) {
    Picture picture = stone(width, height);
    Shape edge = whole(width, height, 8), rim = outline(edge, 6);
    Shape line = outline(whole(width, height, 4, 11), 2);
    picture.each([&](int x, int y, Colour pixel) {
        float away = edge({toFloat(x) + .5f, toFloat(y) + .5f});
        return pixel * (std::clamp(.5f - away, 0.f, 1.f) * std::min(.55f, .3f - away * .02f));
    });
    for (Colour& pixel : picture.pixels) pixel[3] = pixel[3] > 0 ? 1.f : 0.f;
    fill(picture, rim, metal(rim, 3));
    return fill(picture, line, rgb(0xC79A4B, .45f));
}

Picture plate(int width, int height, float alpha) {
    Picture picture(width, height);
    Shape edge = whole(width, height, 5), rim = outline(edge, 2);
    fill(picture, edge, vertical(rgb(0x2B2620, alpha), rgb(0x15120F, alpha), 0, toFloat(height)));
    return fill(picture, rim, rgb(0xB08A48, std::min(1.f, alpha + .15f)));
}

Picture well(int width, int height) {
    Picture picture(width, height);
    Shape edge = whole(width, height, 4), rim = outline(edge, 2);
    fill(picture, edge,
         [&](Point, float depth) { return mix(rgb(0x060505), rgb(0x221E1A), std::min(1.f, depth / 7)); });
    return fill(picture, rim, vertical(rgb(0x5B4A30), rgb(0xA58450), 0, toFloat(height)));
}

Picture strips(std::initializer_list<Picture> states) {
    const Picture& first = *states.begin();
    Picture all(first.width, first.height * static_cast<int>(states.size()));
    int y = 0;
    for (const Picture& state : states) {
        all.lay(state, 0, y);
        y += first.height;
    }
    return all;
}

Picture button(int width, int height, Colour body, int states) {
    Picture rest = buttonFace(width, height, body, 1);
    if (states == 1) return rest;
    Picture lit = buttonFace(width, height, body, 1.45f);
    return states == 2 ? strips({rest, lit}) : strips({rest, lit, lit});
}

Picture goldRing(int size, float width) {
    Picture picture(size, size);
    Shape ring = outline(disc({toFloat(size) / 2, toFloat(size) / 2}, toFloat(size) / 2 - .5f), width);
    return fill(picture, ring, metal(ring, width / 2));
}

Picture inRing(const Picture& picture, int size, float width) {
    Picture round(size, size);
    Shape hole = disc({toFloat(size) / 2, toFloat(size) / 2}, toFloat(size) / 2 - width / 2);
    layCentred(round, picture, size / 2, size / 2).each([&](int x, int y, Colour pixel) {
        return pixel * std::clamp(.5f - hole({toFloat(x) + .5f, toFloat(y) + .5f}), 0.f, 1.f);
    });
    return round.lay(goldRing(size, width), 0, 0);
}

Picture captioned(int width, int height, const Picture& sign, const Picture& name) {
    Picture picture(width, height);
    float middle = static_cast<float>(width) / 2, half = static_cast<float>(name.width) / 2 - 2,
          bottom = static_cast<float>(height) - 2;
    fill(picture, slab(middle - half, bottom - 18, middle + half, bottom, 6), rgb(0x120C08, .8f));
    picture = blurred(picture, 2).lay(sign, (width - sign.width) / 2, 0);
    return layCentred(picture, name, width / 2, height - 11);
}

Picture sign(int icon, int size, Colour colour) {
    Picture drawn = sharpened(scaled(Flare::icon(icon), size, size), 1.2f, .6f);
    return drawn.each([&](int x, int y, Colour pixel) {
        float light = (pixel[0] + pixel[1] + pixel[2]) / 3, white = std::clamp((light - .62f) * 3.2f, 0.f, 1.f);
        float away = std::hypot(toFloat(x * 2 - size), toFloat(y * 2 - size)) / toFloat(size);
        Colour ground = colour * ((.45f + light * 1.1f) * (1.15f - .55f * away * away * away));
        Colour lit = mix(ground, rgb(0xFFFDF2), white);
        lit[3] = 1;
        return lit;
    });
}

static Picture bullsHead(int size) {
    Flare::Animation beast("enemies/minotaur");
    Picture whole(beast.reach() * 2, beast.reach() * 2);
    beast.lay(whole, "stance", 0, 6);
    Box shown = whole.content();
    int side = shown.height * 2 / 5;
    Picture head = whole.cut({beast.reach() - side / 2, shown.y, side, side});
    return sharpened(scaled(graded(head, {.7f, 1.3f, 1.1f}), size, size), 1.2f, .6f);
}

Picture emblem(int icon, int size, Colour colour) {
    constexpr int firstThing = 64, bareStone = 40;
    if (icon >= 0 && icon < firstThing) return sign(icon, size, colour);
    Picture ground = sign(bareStone, size, mix(colour, black, .35f)), thing;
    if (icon == packet) thing = scaled(redPacket(), size / 2, size * 11 / 16);
    else thing = icon == bull ? bullsHead(size * 7 / 8) : itemIcon(icon, size * 4 / 5);
    return layCentred(ground, thing, size / 2, size / 2);
}

// Leather and iron are painted so dark that they would vanish in a slot: what is dark as a whole is lit up.
Picture itemIcon(int icon, int size) {
    constexpr std::pair<int, int> open[] = {{112, 115}, {198, 207}, {212, 215}, {514, 514}};  // rings, bows, light
    bool isOpen = std::ranges::any_of(open, [&](auto range) { return icon >= range.first && icon <= range.second; });
    Picture small = Flare::icon(icon), cover = scaled(coverOf(small, isOpen), size, size);
    Picture drawn = sharpened(scaled(small, size, size), 1.2f, .6f);
    auto lightOf = [](const Colour& pixel) { return std::max({pixel[0], pixel[1], pixel[2]}); };
    float light = 0, seen = 0;
    drawn = drawn.each([&](int x, int y, Colour pixel) {
        pixel[3] *= std::max(cover.row(y)[x][3], std::clamp((lightOf(pixel) - .03f) * 9, 0.f, 1.f));
        light += lightOf(pixel) * pixel[3];
        seen += pixel[3];
        return pixel;
    });
    float lamp = std::clamp(.6f * seen / std::max(light, .01f), 1.f, 2.6f);
    return drawn.each([&](int, int, Colour pixel) {
        for (int part = 0; part < 3; ++part) pixel[part] = 1 - std::pow(1 - std::min(pixel[part], 1.f), lamp);
        return pixel;
    });
}

Picture woodenChest() { return Flare::picture("images/tilesets/tileset_grassland.png").cut({1236, 361, 52, 44}); }

Picture shine(Colour colour) {
    Picture picture(130, 130);
    return fill(picture, disc({65, 65}, 63), [=](Point p, float depth) {
        float rays = .6f + .4f * std::sin(std::atan2(p.y - 65, p.x - 65) * 14);
        return mix(colour, rgb(0xFFD98A), .5f) * (std::min(.9f, depth * .022f) * rays);
    });
}

Picture litChest(Colour colour) {
    Picture picture = shine(colour);
    return layCentred(picture, tinted(scaled(woodenChest(), 96, 81), colour * 1.8f), 65, 65);
}
