/*
 * Holds the particle effects as data: a map from the name of an effect to its layers, which
 * pack.cpp turns into numbered entries through Kind::definition(). Looks that recur, such as hits,
 * missiles and rising sparks, come from small functions that take colours, textures and sizes and
 * return the finished layers; the table calls them or spells the layers out. The order of the
 * layers matters, since the first is the lowest. A field that is left out keeps its default from
 * Kind, so a bare layer appears once, for 1000 ms, 32 pixels wide. The fields of a layer must be
 * named in the order in which Kind declares them, or the code doesn't compile.
 */
#include "effects/Kind.h"

namespace {

using enum Kind::Program;
using enum Kind::Directions;
using enum Kind::Follow;

// The first two digits are the opacity and can't be left out: 0xFFC84A would have opacity 0.
// Kind::definition() splits a colour into parts from 0 to 1, so ember becomes red 1, green .16,
// blue .03 and opacity .5. A half-transparent colour as `gone` lets particles thin out while they
// change their colour.
constexpr uint32_t white = 0xFFFFFFFF, gold = 0xFFFFC84A, fire = 0xFFFF8A2A, ember = 0x80FF2A08, ice = 0xFF8AD8FF,
                   deepIce = 0x803060FF, holy = 0xFFB8FFB0, leaf = 0x8020D060, violet = 0xFFC080FF, night = 0x805020C0,
                   poison = 0xC070E030, ash = 0x60302820, water = 0xA0B8D8F0;

// clang-format off

// Marks an item on the ground: a glow under it and rising sparks, in the colour of its quality.
std::vector<Kind> quality(uint32_t color) {
    // The glow is endless and has no fades, because the default fades would dim it once in each
    // life of 1000 ms. The sparks keep them, so each comes and goes softly. At 20 to 46 pixels a
    // second for 900 to 1500 ms, a spark rises about 18 to 69 pixels.
    return {{.texture = "glow", .loops = 0, .size = 110, .program = Flat, .born = color, .fades = {0, 0}},
            {.texture = "spark", .count = 7, .life = {900, 1500}, .loops = 0, .scattered = true, .size = {16, 4},
             .born = color, .directions = Upwards, .speed = {20, 46}, .spread = .3, .area = {50, 50, 0}}};
}

// A magic circle that turns on the ground, with light rising from it. `loops` is how often it appears; 0: for ever.
std::vector<Kind> circle(uint32_t color, double loops, double size) {
    // An endless circle must not fade, or it would go dark every 3000 ms; a circle with an end
    // fades in and out. The drops live less than half as long as the rune, so they appear twice as
    // often to last about as long, and 0 stays 0, for ever. They start within .7 of the size,
    // which is 182 pixels for a circle of 260, and the tiny spread keeps them almost vertical.
    return {{.texture = "rune", .life = 3000, .loops = loops, .size = size, .program = Flat, .born = color,
             .fades = {loops > 0 ? .1 : 0, loops > 0 ? .3 : 0}, .turns = {.12, 0}},
            {.texture = "drop", .count = 14, .life = {700, 1300}, .loops = loops * 2, .scattered = true,
             .size = {28, 12}, .length = 3, .born = color, .directions = Upwards, .speed = {40, 90}, .spread = .02,
             .area = {size * .7, size * .7, 0}}};
}

// A hit: a ring on the ground, a flash, and pieces that fly in all directions. `hot` is the colour at the start and
// `cold` at the end, `piece` the texture of the pieces.
std::vector<Kind> burst(uint32_t hot, uint32_t cold, const char* piece, double reach) {
    // All sizes and speeds grow with `reach`. With 50, the ring widens from 20 to 130 pixels, the
    // glow from 40 to 95, and the pieces fly at 35 to 120 pixels a second, so the fastest gets
    // about 90 pixels far in its 750 ms. Nothing is scattered, so all pieces start at once, and
    // without a fade-in they are there from the first moment. Flash and pieces start 45 pixels
    // above the ring, at the body instead of the feet.
    return {
        {.texture = "ring", .life = 450, .size = {reach * .4, reach * 2.6}, .program = Flat, .born = hot, .gone = cold},
        {.texture = "glow", .life = 350, .size = {reach * .8, reach * 1.9}, .born = hot, .gone = cold,
         .at = {0, 45, 0}},
        {.texture = piece, .count = 34, .life = {350, 750}, .size = {26, 8}, .born = hot, .gone = cold,
         .fades = {0, .5}, .directions = Everywhere, .speed = {reach * .7, reach * 2.4}, .fall = 240,
         .stretched = true, .at = {0, 45, 0}}};
}

// A burst of flames with a fireball on top. With a reach of 80, the ring grows to 208 pixels and
// the fireball from 80 to 128.
std::vector<Kind> explosion(double reach) {
    std::vector<Kind> kinds = burst(fire, ember, "flame", reach);
    // Added last, so that it is the uppermost layer. The texture has 4 rows of 4 pictures, and
    // each of the five particles plays these 16 pictures during its life of 420 to 620 ms. They
    // drift slowly, so they stay together as one cloud.
    kinds.push_back({.texture = "blast", .sheet = 4, .count = 5, .life = {420, 620}, .size = {reach, reach * 1.6},
                     .born = 0xFFFFD070, .gone = 0xC0FF4010, .fades = {0, .2}, .turns = {0, 1},
                     .directions = Everywhere, .speed = {10, 60}, .at = {0, 45, 0}});
    return kinds;
}

// A missile: a turning `piece` with a glow and a tail.
std::vector<Kind> flying(uint32_t hot, uint32_t cold, const char* piece) {
    // The first layer is the tail: its particles follow nothing, so they stay behind where they
    // appeared while the missile flies on. Their life sets its length: at 500 pixels a second, 460
    // ms leave a tail of up to 230 pixels. They are scattered, as they would otherwise appear in
    // clumps. All layers are endless, because the duration of a flight isn't known here. The piece
    // makes one full turn in its life of 1000 ms, so it ends at the angle at which it began.
    return {{.texture = "glow", .count = 26, .life = {260, 460}, .loops = 0, .scattered = true, .size = {44, 6},
             .born = hot, .gone = cold, .follow = Nothing},
            {.texture = piece, .loops = 0, .size = 64, .born = hot, .fades = {0, 0}, .turns = {1, 0}},
            {.texture = "glow", .loops = 0, .size = 40, .born = white, .fades = {0, 0}}};
}

// Pieces that rise from a ring around the feet of a character.
std::vector<Kind> rising(uint32_t bright, uint32_t faint, const char* piece, int count, double loops) {
    // The ring shrinks towards the feet while the pieces rise, at most about 156 pixels. Scattered
    // pieces need one more life for the late ones: with `loops` 1 their layer lasts 1200 * (1 + 1)
    // = 2400 ms, the ring only 900. `faint` is simply the colour at the end and may be as strong
    // as `bright`; 0 would mean that the colour doesn't change.
    return {{.texture = "ring", .life = 900, .loops = loops, .size = {130, 60}, .program = Flat, .born = bright,
             .gone = faint},
            {.texture = piece, .count = count, .life = {700, 1200}, .loops = loops, .scattered = true,
             .size = {24, 12}, .born = bright, .gone = faint, .directions = Upwards, .speed = {60, 130},
             .spread = .15, .area = {90, 90, 0}}};
}

// The exclamation or question mark over the head of an NPC who has a task.
std::vector<Kind> sign(const char* texture, uint32_t color) {
    // It swells from 44 to 50 pixels in 1400 ms and starts again, without fades, so it never
    // disappears in between. It covers what is behind it instead of adding light, which keeps it
    // readable on bright ground.
    return {{.texture = texture, .life = 1400, .loops = 0, .size = {44, 50}, .born = color, .fades = {0, 0},
             .shines = false, .at = {0, 30, 0}}};
}

}  // namespace

// The map is built at the first call and then shared, so references to its layers stay valid until
// the program ends.
const std::map<std::string, std::vector<Kind>>& effects() {
    // Names must be unique: of two entries with the same name, the map keeps one without an error.
    // Some entries use fields in a less obvious way. Rain flies "Upwards" with negative speeds, so
    // it falls, 400 to 880 pixels in a life. The smoke over the roof ends in 0x00A8A8A8, which is
    // fully transparent but not 0, as 0 would keep the first colour. The lightning bolt waits 40
    // ms, so the sky lights up first. A layer that follows as a Tail is drawn as one ribbon, and
    // its count gives the sections.
    static const std::map<std::string, std::vector<Kind>> all = {
        // Weather
        {"xiayu",
         {{.texture = "drop", .count = 500, .life = {500, 800}, .loops = 0, .scattered = true, .size = 20,
           .length = 6, .born = 0xB0D0E4F8, .fades = {0, 0}, .shines = false, .directions = Upwards,
           .speed = {-1100, -800}, .spread = .08, .stretched = true, .area = {2600, 2400, 0}}}},
        {"dalei",
         {{.texture = "glow", .life = 260, .size = 5000, .born = 0x90D8E4FF, .fades = {.05, .8}, .at = {640, -360, 0}},
          {.texture = "bolt", .life = 240, .delay = 40, .size = 150, .length = 4, .born = white, .fades = {0, .6},
           .at = {640, -200, 0}, .area = {1000, 200, 0}}}},
        {"shui",
         {{.texture = "ring", .life = 420, .size = {4, 46}, .program = Flat, .born = water, .gone = 0x20B8D8F0},
          {.texture = "drop", .count = 4, .life = 260, .size = {12, 4}, .born = water, .directions = Upwards,
           .speed = {50, 90}, .spread = .9, .fall = 500, .stretched = true}}},
        // Places
        {"fazhen", circle(violet, 0, 260)},
        {"chuansongmen", circle(ice, 0, 220)},
        {"vz_csm", circle(ice, 0, 180)},
        {"djdm",
         {{.texture = "ring", .life = 500, .size = {90, 20}, .program = Flat, .born = gold, .fades = {.1, .3}}}},
        {"sswc_jt",
         {{.texture = "arrow", .life = 800, .loops = 0, .size = {110, 130}, .program = Flat, .born = 0xC0FF6040,
           .fades = {.2, .4}}}},
        {"wakuang",
         {{.texture = "spark", .count = 12, .life = {300, 600}, .loops = 0, .scattered = true, .size = {22, 6},
           .born = gold, .gone = ember, .directions = Upwards, .speed = {60, 150}, .spread = 1.2, .fall = 380,
           .at = {0, -80, 0}}}},  // the game shows it that high over the ore
        {"ZS_ymcs_fx",
         {{.texture = "arrow", .life = 800, .loops = 0, .size = {110, 130}, .program = Flat, .born = 0xC0FFE060,
           .fades = {.2, .4}, .at = {0, 60, 0}}}},
        // Items on the ground, in the colours of their qualities
        {"l_1", quality(white)},
        {"l_2", quality(0xFF50FF60)},
        {"l_3", quality(0xFF50A0FF)},
        {"l_4", quality(0xFFC060FF)},
        {"l_5", quality(0xFFFFA020)},
        {"l_6", quality(0xFFFF4030)},
        // Decorations of a place: fireflies, and smoke over a roof
        {"yinghuo",
         {{.texture = "glow", .count = 18, .life = {1800, 3600}, .loops = 0, .scattered = true, .size = {5, 13},
           .born = 0xFFE8FF90, .gone = leaf, .fades = {.3, .4}, .directions = Everywhere, .speed = {6, 22},
           .at = {0, 40, 0}, .area = {320, 220, 0}}}},
        {"chuiyan",
         {{.texture = "smoke", .count = 14, .life = {2600, 4200}, .loops = 0, .scattered = true, .size = {18, 70},
           .born = 0x70D8D4CC, .gone = 0x00A8A8A8, .fades = {.2, .5}, .shines = false, .turns = {.05, 0},
           .directions = Upwards, .speed = {24, 44}, .spread = .25, .at = {0, 100, 0}}}},
        // Characters
        {"sj", rising(gold, fire, "spark", 40, 2)},
        {"yxzz", rising(violet, white, "spark", 40, 2)},
        {"tanhao", sign("exclamation", gold)},
        {"wenhao", sign("question", gold)},
        {"wenhao-hui", sign("question", 0xFFA0A0A0)},
        {"yabiao", rising(gold, fire, "spark", 8, 0)},
        {"yingxiongheti", rising(violet, night, "flame", 18, 0)},
        {"lianzhiyb",
         {{.texture = "spark", .count = 40, .life = {800, 1400}, .size = {30, 14}, .born = gold, .gone = fire,
           .directions = Upwards, .speed = {90, 240}, .spread = .8, .fall = 260, .at = {0, 50, 0}}}},
        {"TJ_MaBi",
         {{.texture = "glow", .count = 20, .loops = 0, .size = 14, .program = Ribbon, .born = violet, .follow = Tail},
          {.texture = "spark", .loops = 0, .size = 44, .born = white, .fades = {0, 0}, .turns = {.5, 0}}}},
        // The skills of special rings, by the ids of the skills
        {"tj_461000001", burst(holy, leaf, "spark", 50)},
        {"tj_461000002", burst(gold, fire, "spark", 50)},
        {"tj_461000003", burst(white, ash, "spark", 50)},
        {"tj_461000004", burst(violet, night, "spark", 50)},
        {"tj_461000005", burst(ice, deepIce, "spark", 50)},
        {"tj_461000006", burst(white, water, "drop", 50)},
        {"tj_461000007", burst(fire, ember, "flame", 50)},
        {"104501411", rising(white, gold, "spark", 10, 1)},  // behind who wears these steps
        {"104501412", rising(fire, ember, "spark", 10, 1)},
        {"yidaoguang", rising(white, ice, "drop", 16, 1)},
        {"FS_shunxiyidong2", burst(ice, deepIce, "spark", 60)},
        // Other skills: the caster, the missile and the hit
        {"ZS_daoguang",
         {{.texture = "slash", .life = 260, .size = {70, 130}, .born = white, .gone = gold, .fades = {.1, .6},
           .turns = {1.4, 0}, .at = {0, 50, 0}}}},
        {"ZS_banyue",
         {{.texture = "slash", .life = 320, .size = {130, 230}, .born = white, .gone = fire, .fades = {.1, .6},
           .turns = {2.6, 0}, .at = {0, 50, 0}},
          {.texture = "ring", .life = 380, .size = {60, 300}, .program = Flat, .born = gold, .gone = ember}}},
        {"ZS_liehuo", explosion(80)},
        {"ZS_hit", burst(white, gold, "spark", 34)},
        {"FS_huoqiu", flying(fire, ember, "flame")},
        {"FS_huoqiu_hit", explosion(90)},
        {"FS_bingqiu", flying(ice, deepIce, "crystal")},
        {"FS_bingdong", burst(ice, deepIce, "crystal", 80)},
        {"FS_leidian",
         {{.texture = "bolt", .life = 300, .size = 120, .length = 3, .born = white, .gone = violet, .fades = {0, .7},
           .at = {0, 170, 0}},
          {.texture = "ring", .life = 400, .size = {30, 180}, .program = Flat, .born = violet, .gone = night},
          {.texture = "spark", .count = 20, .life = {200, 450}, .size = {20, 6}, .born = white, .gone = violet,
           .directions = Everywhere, .speed = {60, 220}, .at = {0, 10, 0}}}},
        {"DS_zhiliao", rising(holy, leaf, "cross", 12, 1)},
        {"DS_fufeng", flying(holy, leaf, "spark")},
        {"DS_hit", burst(holy, leaf, "spark", 50)},
        {"DS_shidu",
         {{.texture = "smoke", .count = 16, .life = {900, 1500}, .size = {40, 130}, .born = poison, .gone = ash,
           .fades = {.2, .5}, .shines = false, .turns = {.1, 1}, .directions = Upwards, .speed = {10, 40},
           .spread = 1.5, .at = {0, 20, 0}, .area = {90, 90, 0}}}},
        {"DS_du",
         {{.texture = "smoke", .count = 6, .life = {900, 1500}, .loops = 0, .scattered = true, .size = {20, 60},
           .born = poison, .gone = ash, .fades = {.2, .5}, .shines = false, .directions = Upwards, .speed = {10, 40},
           .spread = .6, .at = {0, 40, 0}, .area = {50, 50, 0}}}},
        {"DS_hudun_qi", rising(0x90FFE090, gold, "spark", 16, 1)},
        {"xuanze_guai", rising(0xFFFF8A4A, ember, "spark", 10, 1)},
        {"xuanze_wj", rising(ice, deepIce, "spark", 10, 1)},
        {"DS_hudun",
         {{.texture = "ring", .life = 1600, .loops = 0, .size = {100, 110}, .born = 0x70FFE090, .fades = {.3, .3},
           .at = {0, 50, 0}},
          {.texture = "rune", .life = 3000, .loops = 0, .size = 110, .program = Flat, .born = 0x80FFE090, .fades = {0, 0},
           .turns = {.15, 0}}}},
    };
    return all;
}
