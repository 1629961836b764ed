// Icons of items that the free art lacks. Some are drawn, others are icons of the art in another colour or with
// characters on them.
#include "skins/things.h"

#include "skins/Skins.h"

namespace {

// The shapes below are mostly given as plain pixel numbers for a canvas of 64 x 64, so a change of
// `side` alone would leave them off-centre or cut off.
constexpr int side = 64;
constexpr float middle = side / 2.f;
const Colour white = rgb(0xFFFFFF), ink = rgb(0x2A1508);

// The rim comes first, so the shadow is made from the picture that already includes it.
Picture withRimAndShadow(const Picture& picture) { return withShadow(withRim(picture, 1.5f), 2, .5f); }

// Limits the colours to what can be displayed. Lightened pictures may exceed it.
Picture limited(Picture picture) {
    // The fourth channel is the opacity and the upper limit for the other three, because the
    // colours are already multiplied by it. A pixel of {1.2, .5, .3, .8} becomes {.8, .5, .3, .8}.
    for (Colour& pixel : picture.pixels)
        for (int i = 0; i < 3; ++i) pixel[i] = std::min(pixel[i], pixel[3]);
    return picture;
}

// An icon of the free art in another colour.
Picture coloured(int icon, uint32_t colour) {
    // The factor raises red, green and blue by half but leaves the opacity alone. Bright channels
    // can then exceed it, so `limited` has to come last.
    return limited(dyed(itemIcon(icon, side), rgb(colour, .85f) * Colour{1.5f, 1.5f, 1.5f, 1}));
}

// `token` and `card` pass their own `y`, since their free area is not in the middle of the canvas.
// Both call this after the rim and the shadow, so the character gets only the thin rim of its own
// lettering.
Picture withCharacter(Picture picture, const char* character, float size, int y = side / 2) {
    return drawCentred(picture, lettering(character, {.size = size, .rim = 1.5f, .bold = .05f}), side / 2, y);
}

Picture writtenScroll(const char* character) {
    constexpr int blank = 224;
    Picture words = lettering(character, {.size = 28, .paint = rgb(0x8A1C10), .rim = 0, .bold = .05f});
    Picture scroll = itemIcon(blank, side);
    return drawCentred(scroll, words, side / 2 - 1, side / 2);
}

// A shining ball. `swirl` is the strength of the clouds in it.
Picture ball(float radius, uint32_t colour, float swirl) {
    Picture picture(side, side);
    // `depth` is the distance from the edge inwards, so it is 0 at the edge and about `radius` in
    // the middle.
    return fill(picture, disc({middle, middle}, radius), [=](Point p, float depth) {
        // The highlight lies to the upper left of the middle, near (24, 22), and ends at radius /
        // 1.7 from there, which is 13.5 pixels for a radius of 23.
        float shine = std::max(0.f, 1 - std::hypot(p.x - middle * .76f, p.y - middle * .68f) / radius * 1.7f);
        float cloud = swirl * noise(p.x * .16f + depth * .1f, p.y * .16f, 31);
        // Without clouds, the share of black falls from .45 at the edge to 0 in the middle. A
        // positive cloud lowers it, a negative one raises it, and the clamp keeps some colour even
        // in the darkest places.
        Colour body = mix(rgb(colour), black, std::clamp(.45f - depth / radius * .45f - cloud, 0.f, .8f));
        // Squaring `shine` narrows the highlight. In its centre the sum exceeds 1, and the limit
        // of .95 leaves a trace of the colour.
        return mix(body, white, std::min(.95f, shine * shine * 1.3f + std::max(0.f, cloud) * .4f));
    });
}

// The radius of 23 leaves 9 pixels on each side for the rim and the shadow.
Picture pearl(uint32_t colour) { return withRimAndShadow(ball(23, colour, .1f)); }

// The core of a monster: a ball with three claws around it. The core of a monster king is larger, and its claws are
// golden.
Picture core(uint32_t colour, bool isKing) {
    Picture picture = ball(isKing ? 24.f : 20.f, colour, 1.1f);
    Colour clawColour = isKing ? gold : rgb(0x8A7A6A);
    for (int i = 0; i < 3; ++i) {
        // The angles are a quarter turn plus thirds of a full turn. As y grows downwards, the
        // first claw sits at the bottom and the others at the upper left and the upper right.
        float angle = 1.5708f + 2.0944f * static_cast<float>(i);
        // Gives a point by its turn from the axis of the claw, in radians, and its distance from
        // the middle of the ball, in pixels.
        auto at = [&](float turn, float distance) {
            return Point{middle + std::cos(angle + turn) * distance, middle + std::sin(angle + turn) * distance};
        };
        // The claws point inwards: their backs are 29 pixels from the middle, their tips 12, or 9
        // for a king. They are painted over the ball and so seem to grip it.
        Point tip = at(0, isKing ? 9.f : 12.f);
        Shape claw = polygon({at(-.5f, 24), at(0, 29), at(.5f, 24), at(.12f, 22), tip, at(-.12f, 22)});
        fill(picture, claw, metal(claw, 5, clawColour));
    }
    return withRimAndShadow(picture);
}

// A stone in the shape of a star, with a glow around it.
Picture starStone(uint32_t colour) {
    Picture picture(side, side);
    // The glow grows with the square of the depth, so it starts at nothing on the edge of the disc
    // and shows no border. At a depth of 10 it is .11, and from about 26 on it stays at .75.
    auto glow = [=](Point, float depth) { return rgb(colour) * std::min(.75f, depth * depth * .0011f); };
    fill(picture, disc({middle, middle}, 31), glow);
    Shape shape = star({middle, middle + 1}, 26, 5, .5f);
    fill(picture, shape, metal(shape, 11, rgb(colour)));
    // A pale star with the same centre and proportions makes the middle of the stone seem lit from
    // within.
    fill(picture, star({middle, middle + 1}, 11, 5, .5f), mix(rgb(colour), white, .75f));
    return withRim(picture, 1);
}

// A lump of grey rock with coloured veins.
Picture ore(uint32_t vein) {
    Picture picture(side, side);
    Shape rock = polygon({{6, 40}, {12, 20}, {27, 9}, {44, 13}, {57, 29}, {56, 46}, {40, 56}, {18, 54}});
    fill(picture, rock, [=](Point p, float depth) {
        // The first noise makes broad patches of light and shade, the second, about four times
        // finer, the grain of the rock.
        float facet = noise(p.x * .11f, p.y * .11f, 8), grain = noise(p.x * .45f, p.y * .45f, 9);
        float edge = depth < 3 ? -.12f : 0;
        // The term with `p.y` lights the rock from above: about +.16 at its top, where y is 9, and
        // -.17 at its bottom, where y is 56.
        float light = .5f + .22f * facet + .1f * grain + (middle - p.y) * .007f + edge;
        // Noise up to .12 gives plain rock and from .32 on pure vein. The narrow range between
        // them, with .22 as one half, keeps the borders of the veins crisp.
        float shareOfVein = std::clamp((noise(p.x * .17f + 5, p.y * .2f, 12) - .12f) * 5, 0.f, 1.f);
        Colour lit = mix(rgb(0x9A8E82), rgb(vein) * 1.25f, shareOfVein) * (light + shareOfVein * .35f);
        // The multiplication by the light has also changed the opacity. Without this line, dark
        // places of the rock would be translucent.
        lit[3] = 1;
        return lit;
    });
    // Veins are lightened twice and can exceed 1, so the colours are limited before the rim and
    // the shadow are added.
    return withRimAndShadow(limited(std::move(picture)));
}

// A plaque with a character on it, which gives its owner a right, such as to enter a place.
Picture token(const char* character, uint32_t colour) {
    Picture picture(side, side);
    // The base of the triangle lies at y = 20, where the round corners of the box end. The two
    // overlap, so `outline` follows them as one shape.
    Shape plaque = joined(roundedBox(14, 14, 50, 60, 6), polygon({{14, 20}, {32, 3}, {50, 20}}));
    Shape rim = outline(plaque, 4), hole = disc({32, 13}, 2.5f);
    fill(picture, plaque, gradient(mix(rgb(colour), white, .15f), mix(rgb(colour), black, .45f), 8, 60));
    fill(picture, rim, metal(rim, 2));
    // The hole is painted in a dark colour, not cut out, so the background doesn't show through
    // it.
    fill(picture, hole, ink);
    return withCharacter(withRimAndShadow(picture), character, 24, 38);
}

// A card with a character on it, such as for a month with privileges.
Picture card(const char* character, uint32_t colour) {
    Picture picture(side, side);
    Shape edge = roundedBox(4, 13, 60, 51, 5), rim = outline(edge, 3), stripe = roundedBox(4, 42, 60, 45);
    fill(picture, edge, gradient(mix(rgb(colour), white, .25f), mix(rgb(colour), black, .4f), 13, 51));
    fill(picture, stripe, rgb(0xFFE9B8, .45f));
    // The rim is painted after the stripe, because it has to cover the ends of the stripe, which
    // reach to the edges of the card.
    fill(picture, rim, metal(rim, 2));
    return withCharacter(withRimAndShadow(picture), character, 24, 30);
}

// A medal with a star, on a red ribbon.
Picture medal(uint32_t colour) {
    Picture picture(side, side);
    // The ribbons mirror each other at x = 32 and cross near their lower ends. The coin begins at
    // y = 23 and hides these ends, so it must be painted after them.
    Shape leftRibbon = polygon({{14, 2}, {28, 2}, {38, 30}, {27, 34}});
    Shape rightRibbon = polygon({{50, 2}, {36, 2}, {26, 30}, {37, 34}});
    Shape coin = disc({32, 42}, 19), rim = outline(coin, 5), emblem = star({32, 42}, 11);
    fill(picture, leftRibbon, rgb(0xB0281C));
    fill(picture, rightRibbon, rgb(0xD8402C));
    fill(picture, coin, mix(rgb(colour), black, .35f));
    fill(picture, rim, metal(rim, 3, rgb(colour)));
    fill(picture, emblem, metal(emblem, 5, rgb(colour)));
    return withRimAndShadow(picture);
}

Picture casket(uint32_t colour) {
    // The strong tint, and possibly the sharpening, push colours beyond the displayable range, so
    // `limited` follows both. The size of 60 x 51 leaves a small margin on the canvas.
    Picture wood = sharpened(scaled(tinted(woodenChest(), rgb(colour) * 2.2f), 60, 51), 1.2f, .6f), picture(side, side);
    return drawCentred(picture, limited(std::move(wood)), side / 2, side / 2);
}

// An open shell with a pearl in it.
Picture shell() {
    constexpr int ribs = 16;
    Picture picture(side, side);
    std::vector<Point> fan{{26, 48}};
    for (int i = 0; i <= ribs; ++i) {
        // The angles run from the left over the top to the right. Distances alternate between 32
        // and 35 pixels, which gives the shell its wavy edge.
        float angle = 3.4f + 2.62f * static_cast<float>(i) / ribs, distance = i % 2 ? 35.f : 32.f;
        fan.push_back({middle + std::cos(angle) * distance * .9f, 46 + std::sin(angle) * distance * 1.1f});
    }
    fan.push_back({38, 48});
    fill(picture, polygon(fan), [](Point p, float depth) {
        // The light stripes spread from a point near the hinge, one per .33 radians. That matches
        // two steps of the edge above, so a change of `ribs` needs another factor than 19 here.
        float rib = .5f + .5f * std::cos(std::atan2(p.x - middle, 50 - p.y) * 19);
        return mix(mix(rgb(0xC87A8A), rgb(0xFFE4DC), rib), white, std::min(.3f, depth * .015f));
    });
    // This half begins at y = 46 and so covers the hinge of the fan, which ends at y = 48.
    Shape lowerHalf = polygon({{6, 46}, {58, 46}, {46, 59}, {18, 59}});
    fill(picture, lowerHalf, gradient(rgb(0xF4C8C0), rgb(0xA05A6A), 46, 59));
    // The pearl is drawn at full size and then reduced to a radius of almost 10 pixels, because
    // `ball` places its light for the whole canvas.
    Picture smallPearl = scaled(ball(23, 0xF4F0FF, .1f), .42);
    return withRimAndShadow(drawCentred(picture, smallPearl, side / 2, 42));
}

// A bundle of shining threads, held together by a band.
Picture silk(uint32_t colour) {
    constexpr int threads = 9;
    Picture picture(side, side);
    for (int i = 0; i < threads; ++i) {
        // At their ends the threads are 4.4 pixels apart but 4.6 thick, so no gaps appear there.
        // The bend differs from thread to thread and makes the bundle look loose.
        float y = 14 + static_cast<float>(i) * 4.4f, bend = 3 * std::sin(static_cast<float>(i) * 1.1f);
        Shape thread = stroke({{7, y + 4}, {20, y + bend}, {44, y - bend}, {57, y + 3}}, 4.6f);
        fill(picture, thread, mix(rgb(colour), i % 2 ? white : rgb(0x8090B0), .35f));
    }
    Shape band = roundedBox(26, 9, 38, 56, 3);
    fill(picture, band, metal(band, 6, rgb(0xC83A2A)));
    return withRimAndShadow(picture);
}

// A bar of metal.
Picture ingot(uint32_t colour) {
    Picture picture(side, side);
    // The three faces share their corners, and (46, 38) belongs to all of them. A corner must be
    // moved in each face that uses it, or a gap opens.
    Shape front = polygon({{6, 30}, {46, 38}, {50, 56}, {3, 46}});
    Shape end = polygon({{46, 38}, {60, 28}, {62, 44}, {50, 56}});
    Shape top = polygon({{6, 30}, {24, 21}, {60, 28}, {46, 38}});
    fill(picture, front, gradient(rgb(colour), mix(rgb(colour), black, .4f), 30, 56));
    fill(picture, end, mix(rgb(colour), black, .5f));
    fill(picture, top, mix(rgb(colour), white, .5f));
    return withRimAndShadow(picture);
}

}  // namespace

// Gives the functions that draw the icons, by name. The table is built at the first call and lives
// until the program ends, but a picture is drawn anew whenever its function is called. `at` throws
// an exception for an unknown name.
const std::map<std::string, std::function<Picture()>>& things() {
    // Numbers of icons in the free art. They are `constexpr` so that the lambdas below can use
    // them without a capture.
    constexpr int gem = 71, drop = 70, round = 68, flower = 256, feather = 257, vial = 259, sack = 262, herb = 513,
                  crystals = 514;
    constexpr uint32_t red = 0xE8402A, amber = 0xF0A030, green = 0x50C850, blue = 0x4A90F0, violet = 0xB060F0,
                       silver = 0xD0D8E0, yellow = 0xF4C840, bronze = 0xC07A40, cyan = 0x50D8E0, dark = 0x6A6A88;
    // Names must be unique: of two entries with the same name, the map would keep one and drop the
    // other silently.
    static const std::map<std::string, std::function<Picture()>> all{
        // Plants, fabrics and drinks
        {"feather", [] { return itemIcon(feather, side); }},
        {"feather_gold", [] { return coloured(feather, yellow); }},
        {"rose", [] { return coloured(flower, red); }},
        {"blossom", [] { return coloured(flower, silver); }},
        {"blood", [] { return itemIcon(vial, side); }},
        {"herbs", [] { return itemIcon(herb, side); }},
        {"silk", [] { return silk(silver); }},
        {"shell", shell},
        // Stones and metals
        {"gem_violet", [] { return coloured(round, violet); }},
        {"gem_amber", [] { return coloured(drop, amber); }},
        {"gem_cyan", [] { return coloured(gem, cyan); }},
        {"crystals", [] { return itemIcon(crystals, side); }},
        {"crystals_red", [] { return coloured(crystals, red); }},
        {"crystals_amber", [] { return coloured(crystals, amber); }},
        {"crystals_green", [] { return coloured(crystals, green); }},
        {"crystals_blue", [] { return coloured(crystals, blue); }},
        {"crystals_violet", [] { return coloured(crystals, violet); }},
        {"crystals_dark", [] { return coloured(crystals, dark); }},
        {"ore_iron", [] { return ore(0x8AA0B8); }},
        {"ore_gold", [] { return ore(yellow); }},
        {"whetstone", [] { return ingot(0x8A949E); }},
        {"ingot_iron", [] { return ingot(0xB8C4D0); }},
        {"pearl_white", [] { return pearl(0xF0ECFF); }},
        {"pearl_red", [] { return pearl(red); }},
        {"pearl_green", [] { return pearl(green); }},
        {"pearl_blue", [] { return pearl(blue); }},
        {"core_red", [] { return core(red, false); }},
        {"core_grey", [] { return core(0x9AA4B0, false); }},
        {"core_blue", [] { return core(blue, false); }},
        {"core_green", [] { return core(green, false); }},
        {"core_violet", [] { return core(violet, false); }},
        {"core_red_king", [] { return core(red, true); }},
        {"core_grey_king", [] { return core(0x9AA4B0, true); }},
        {"core_blue_king", [] { return core(blue, true); }},
        {"core_green_king", [] { return core(green, true); }},
        {"core_violet_king", [] { return core(violet, true); }},
        {"star_red", [] { return starStone(red); }},
        {"star_white", [] { return starStone(silver); }},
        {"star_blue", [] { return starStone(blue); }},
        {"star_green", [] { return starStone(green); }},
        {"star_gold", [] { return starStone(yellow); }},
        {"star_cyan", [] { return starStone(cyan); }},
        // Medals and tokens
        {"medal_bronze", [] { return medal(bronze); }},
        {"medal_silver", [] { return medal(silver); }},
        {"medal_gold", [] { return medal(yellow); }},
        {"medal_hero", [] { return medal(violet); }},
        {"medal_legend", [] { return medal(red); }},
        {"seal", [] { return token("印", 0xA82A1C); }},
        {"token_hero", [] { return token("英", 0xA82A1C); }},
        {"token_siege", [] { return token("攻", 0x8E2417); }},
        {"token_trade", [] { return token("换", 0x1E7676); }},
        {"token_bosses", [] { return token("屠", 0x5A2A7A); }},
        {"token_temple", [] { return token("神", 0x2C5A9E); }},
        {"token_domain", [] { return token("威", 0x3F6B2C); }},
        {"token_blessed", [] { return token("护", 0xB0701E); }},
        // Cards, sacks and caskets
        {"card_week", [] { return card("周", 0x3F7A2C); }},
        {"card_month", [] { return card("月", 0x6A3CA0); }},
        {"card_draw", [] { return card("奖", 0xA82A1C); }},
        {"card_recharge", [] { return card("充", 0x2C5A9E); }},
        {"card_recharge_large", [] { return card("充", 0xB0701E); }},
        {"card_ingots", [] { return card("元", 0xB0701E); }},
        {"card_throne", [] { return card("座", 0x8E2417); }},
        {"card_hunt", [] { return card("夺", 0x1E7676); }},
        {"sack", [] { return itemIcon(sack, side); }},
        {"sack_red", [] { return coloured(sack, red); }},
        {"sack_blue", [] { return coloured(sack, blue); }},
        {"sack_violet", [] { return coloured(sack, violet); }},
        {"casket", [] { return casket(0xC08A50); }},
        {"casket_red", [] { return casket(red); }},
        {"casket_violet", [] { return casket(violet); }},
        // Scrolls with a character
        {"word_kai", [] { return writtenScroll("开"); }},
        {"word_fu", [] { return writtenScroll("服"); }},
        {"word_qing", [] { return writtenScroll("庆"); }},
        {"word_he", [] { return writtenScroll("合"); }},
        {"word_tong", [] { return writtenScroll("同"); }},
        {"charm_luck", [] { return writtenScroll("福"); }},
        {"charm_safe", [] { return writtenScroll("保"); }},
    };
    return all;
}

// The materials that the shop for outfits takes as payment.
static const Skins materials{{"shenzhuang.210204007", [] { return scaled(things().at("crystals_amber")(), 28, 28); }},
                             {"shenzhuang.210204008", [] { return scaled(things().at("crystals_green")(), 28, 28); }}};
