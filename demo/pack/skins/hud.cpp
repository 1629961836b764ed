// The main screen: skills, joystick, portraits and the buttons around.
#include "skins/Skins.h"

namespace {

// Colours of the classes, 1 to 3: warrior, mage, Taoist.
Colour classColour(int job) { return job == 2 ? rgb(0x2E5AD0) : job == 3 ? rgb(0x7A3CC0) : rgb(0xB84A1E); }

Picture roundSign(int icon, int size, Colour colour) {
    return inRing(sign(icon, size - 4, colour), size, size > 90 ? 8.f : 6.f);
}

// The sign of the skill with which each class strikes.
Picture attack(int job) {
    constexpr std::pair<int, uint32_t> signs[] = {{1, 0xA82A1C}, {7, 0x6A44D8}, {28, 0xC83C14}};
    auto [icon, colour] = signs[job - 1];
    return roundSign(icon, 118, rgb(colour));
}

Picture emptySkill() {
    Picture ground(84, 84, rgb(0x1A1613, .35f));
    return inRing(ground, 84, 3);
}

Picture chosenSkill() {
    return Picture(108, 108).each([](int x, int y, Colour) {
        float away = std::abs(std::hypot(static_cast<float>(x) - 53.5f, static_cast<float>(y) - 53.5f) - 44);
        return mix(rgb(0xFFB62E), rgb(0xFFFFFF), std::exp(-away)) * std::exp(-away * .35f);
    });
}

Picture smallArrow(bool isUp) {
    Picture picture(24, 16);
    float foot = isUp ? 13.f : 3.f;
    return rimmed(fill(picture, polygon({{4, foot}, {20, foot}, {12, 16 - foot}}), rgb(0xFFE2A0)), 1);
}

Picture stickGround(int size, Colour colour) {
    Picture picture(size, size);
    auto half = static_cast<float>(size) / 2;
    fill(picture, disc({half, half}, half - 1), rgb(0x12100E, .38f));
    fill(picture, outline(disc({half, half}, half - 1), 3), colour * .8f);
    for (int i = 0; i < 4; ++i) {
        float x = i == 0 ? 1.f : i == 1 ? -1.f : 0, y = i == 2 ? 1.f : i == 3 ? -1.f : 0;
        Point tip{half + x * half * .86f, half + y * half * .86f}, back{half + x * half * .72f, half + y * half * .72f};
        float wide = half * .1f;
        fill(picture, polygon({tip, {back.x + y * wide, back.y + x * wide}, {back.x - y * wide, back.y - x * wide}}),
             colour);
    }
    return picture;
}

Picture stickKnob(int size, Colour colour) {
    Picture picture(size, size);
    auto half = static_cast<float>(size) / 2;
    Shape ball = disc({half, half}, half - 2), ring = outline(ball, 5);
    fill(picture, ball, vertical(colour, rgb(0x1C1612, .85f), 0, half * 2));
    return fill(picture, ring, metal(ring, 2.5f));
}

// Faces of the roles, by class and sex (1 men, 2 women).
Picture face(int job, int sex) {
    constexpr const char* faces[3][2] = {{"male01", "female14"}, {"male20", "female15"}, {"male06", "female12"}};
    Picture painted = Flare::picture(std::string("images/portraits/") + faces[job - 1][sex - 1] + ".png");
    Picture ground(88, 88, mix(classColour(job), rgb(0x1A1A1A), .6f));
    return inRing(ground.lay(sharpened(scaled(painted, 88, 88), 1, .3f), 0, 0), 96, 7);
}

Picture ribbonMark(const char* text, Colour colour) {
    Picture picture(32, 32);
    fill(picture, polygon({{0, 0}, {32, 0}, {0, 32}}), colour);
    return picture.lay(lettering(text, {.size = 14, .paint = rgb(0xFFFFFF), .rim = 1}), -1, 0);
}

// A small button that says what it is.
Picture shortcut(int icon, Colour colour, const char* name) {
    return captioned(48, 54, inRing(emblem(icon, 38, colour), 42, 4), lettering(name, {.size = 17, .rim = 2}));
}

Picture badge(int size) {
    Picture ground(size, size, rgb(0x2A1A10));
    return inRing(ground, size, 4);
}

// VIP levels from 0, one above the other.
Picture vipLevels() {
    constexpr int width = 52, height = 24;
    Picture all(width, height * 16);
    for (int level = 0; level < 16; ++level) {
        Colour colour = level ? mix(rgb(0xC8501E), rgb(0xFFC83A), static_cast<float>(level) / 15) : rgb(0x8A857C);
        layCentred(all,
                   lettering("VIP" + std::to_string(level),
                             {.size = 18, .paint = vertical(rgb(0xFFFFF0), colour, 0, 1), .rim = 2, .bold = .06f}),
                   width / 2, level * height + height / 2);
    }
    return all;
}

// How good the connection is, from 0 to 3: waves that spread, or bars that rise.
Picture signal(bool waves) {
    constexpr int width = 22, height = 20;
    constexpr uint32_t colours[] = {0xE8402A, 0xE8A23A, 0xB8D04A, 0x6AD040};
    Picture all(width, height * 4);
    for (int level = 0; level < 4; ++level)
        for (int part = 0; part < 4; ++part) {
            auto top = static_cast<float>(level * height), n = static_cast<float>(part);
            Colour colour = part <= level ? rgb(colours[level]) : rgb(0x5A544C, .8f);
            Shape bar = slab(1 + n * 5, top + 15 - n * 4, 5 + n * 5, top + 19, 1);
            Point foot{11, top + 18};
            Shape wave = part ? outline(disc(foot, 3 + n * 4.5f), 2.5f) : disc(foot, 2.5f);
            Shape upwards = polygon({foot, {-3, top}, {25, top}});
            fill(all, waves ? [=](Point p) { return std::max(wave(p), part ? upwards(p) : -1.f); } : bar, colour);
        }
    return all;
}

Picture prize(int icon) { return well(80, 80).lay(itemIcon(icon, 64), 8, 8); }

// Of prestige, by its level: a medal with more and more rays.
Picture prestige(int level) {
    constexpr uint32_t colours[] = {0xB8743A, 0xA8B4C0, 0x3CA08A, 0x4A78D8, 0xC83C28};
    Colour colour = rgb(colours[level - 1]);
    constexpr Point middle{50, 50};
    Picture picture(100, 100);
    Shape rays = star(middle, 47, 6 + level * 2, .74f), face = disc(middle, 30), field = disc(middle, 25);
    fill(picture, rays, metal(rays, 9, gold));
    fill(picture, face, metal(face, 5, mix(gold, colour, .5f)));
    fill(picture, field, vertical(colour, mix(colour, black, .6f), 25, 75));
    fill(picture, star(middle, 20), vertical(rgb(0xFFFBE0), rgb(0xF0B030), 30, 68));
    return rimmed(picture, 2);
}
const Skins prestiges("huoyuedu.shengwang.sw_#", 1, 5, prestige);

const Skins hud{
    {"xiaoditu.clip_wifi", [] { return signal(true); }},  // 1 x 4
    {"xiaoditu.clipWifi", [] { return signal(false); }},
    {"xiaoditu.btn_jingjian",
     [] {
         Picture ground = button(42, 38, rgb(0x5A4630), 1);
         return layCentred(ground, lettering("简", {.size = 20, .rim = 2}), 21, 19);
     }},
    {"zuoshang.dengji", [] { return badge(36); }},
    {"zuoshang.clip_v", vipLevels},  // 1 x 16
    {"zuoshang.but_vip", [] { return shortcut(203, rgb(0xB0701E), "VIP"); }},
    {"zuoshang.btn_tq", [] { return shortcut(20, rgb(0x6A3CA0), "特权"); }},
    {"zuoshang.btn_bianqiang", [] { return shortcut(31, rgb(0x3F7A2C), "变强"); }},
    {"zuoshang.btn_kefu", [] { return shortcut(25, rgb(0x2C5A9E), "客服"); }},
    {"zuoshang.btn_fangchenmi", [] { return shortcut(11, rgb(0x1E7676), "健康"); }},
    {"zuoshang.haixu", [] { return lettering("还需击杀", {.size = 18, .rim = 2}); }},
    {"zuoshang.shouling1", [] { return lettering("只牛头怪王升", {.size = 18, .rim = 2}); }},
    {"zuoshang.tianhou", [] { return lettering("天后开启", {.size = 18, .rim = 2}); }},
    {"zuoshang.juanzhou", [] { return button(16, 44, rgb(0x7A4A1E), 1); }},  // a rod of a scroll
    // What goals bring, by their numbers.
    {"zuoshangtips.101", [] { return prize(144); }},
    {"zuoshangtips.102", [] { return prize(64); }},
    {"zuoshangtips.103", [] { return prize(145); }},
    {"zuoshangtips.104", [] { return prize(226); }},
    {"zuoshangtips.105", [] { return prize(81); }},
    {"zuoshangtips.106_1", [] { return prize(160); }},  // one for each class
    {"zuoshangtips.106_2", [] { return prize(192); }},
    {"zuoshangtips.106_3", [] { return prize(184); }},
    {"zuoshangtips.10015", [] { return well(80, 80).lay(scaled(prestige(3), 64, 64), 8, 8); }},
    {"zuoshang.btn_xing", [] { return roundSign(20, 56, rgb(0xB0701E)); }},
    {"zuoshang.btn_chaojivip", [] { return shortcut(35, rgb(0xA82A1C), "超级"); }},
    {"mobile.attack", [] { return attack(1); }},
    {"mobile.btn_jineng1", emptySkill},
    {"mobile.jn_xz", chosenSkill},
    // Around the skills: up and down on the large one, whom a swipe has found, and the smaller buttons.
    {"mobile.shang", [] { return smallArrow(true); }},
    {"mobile.xia", [] { return smallArrow(false); }},
    {"mobile.guaiwu", [] { return lettering("怪物", {.size = 28, .paint = rgb(0xFF8A4A), .rim = 2}); }},
    {"mobile.wanjia", [] { return lettering("玩家", {.size = 28, .paint = rgb(0x6AC8FF), .rim = 2}); }},
    {"mobile.btn_xun", [] { return roundSign(29, 56, rgb(0x2E6A8A)); }},
    {"mobile.btn_ht", [] { return roundSign(16, 56, rgb(0x8E2417)); }},
    {"mobile.btn_qzsq", [] { return roundSign(17, 56, rgb(0x7A5A1E)); }},
    {"comp.btn.pidbg", [] { return stickGround(190, rgb(0xE8C684)); }},
    {"comp.btn.pidbut", [] { return stickKnob(84, rgb(0x8A6A3C, .9f)); }},
    {"comp.btn.shifa2", [] { return stickGround(240, rgb(0x7AC8FF)); }},
    {"comp.btn.shifa1", [] { return stickKnob(64, rgb(0x3C7AB0, .9f)); }},
    // Whom one attacks; the mode's name stands on it.
    {"zuoshang.btn_mshp", [] { return button(54, 40, rgb(0x3F6B2C)); }},
    {"zuoshang.btn_msqt", [] { return button(54, 40, rgb(0x8E2417)); }},
    {"zuoshang.btn_mszd", [] { return button(54, 40, rgb(0x2C5A8E)); }},
    {"zuoshang.btn_mshh", [] { return button(54, 40, rgb(0x7A5A1E)); }},
    {"zuoshang.btn_msse", [] { return button(54, 40, rgb(0x6A3A7A)); }},
    {"zuoshang.btn_mskf", [] { return button(54, 40, rgb(0x1E6A6A)); }},
    {"zuoshang.btn_mszy", [] { return button(54, 40, rgb(0x6A4A2E)); }},
    {"zuoshang.shouling", [] { return roundSign(12, 64, rgb(0x8E2417)); }},
    {"boss.jisha", [] { return roundSign(1, 40, rgb(0x8E2417)); }},     // tells of the book of kills
    {"boss.jifen", [] { return button(84, 38, rgb(0x5A3A7A), 1); }},    // points for a boss; 1
    {"zhukong.buff", [] { return roundSign(20, 44, rgb(0x6A3CA0)); }},  // the states of the own role
    {"zhukong.you.teshu", [] { return ribbonMark("特", rgb(0xB01E1E)); }},
    {"zhukong.you.xianshi", [] { return ribbonMark("限", rgb(0x1E6AB0)); }},
};
// What waits for the player, above the orb.
struct Waiting {
    const char* skin;
    int icon;
    uint32_t colour;
    const char* name;
};
constexpr Waiting waiting[] = {
    {"but_jiaoyi", 88, 0xB0701E, "交易"},       {"but_jiayou", 25, 0x3F7A2C, "好友"},
    {"but_siliao", 29, 0x6A3CA0, "私聊"},       {"but_rubang", 121, 0xA82A1C, "入会"},
    {"but_youjian", 224, 0xB0701E, "邮件"},     {"but_zudui", 17, 0x2C5A9E, "组队"},
    {"but_jingyanqiu", 83, 0x3F7A2C, "经验"},   {"anniu_hong", packet, 0xA82A1C, "红包"},
    {"anniu_xuanshang", 118, 0xB0701E, "悬赏"}, {"btn_vip", 203, 0xB0701E, "VIP"},
    {"but_yaoyiyao", 21, 0xB0701E, "摇奖"},     {"but_tejie", 207, 0x6A3CA0, "特权"},
    {"but_guanghui", 20, 0xB0701E, "光辉"},     {"but_she", 10, 0x1E7676, "辅助"},
    {"but_hongbao", packet, 0xA82A1C, "红包"},  {"anniu_jian", 12, 0xA82A1C, "首领"},
    {"anniu_li", 262, 0xB0701E, "礼包"},        {"anniu_yx", 160, 0xA82A1C, "英雄"},
    {"anniu_xs", 82, 0x2C5A9E, "限时"},         {"nniu_zhao", 11, 0x6A3CA0, "召唤"},
    {"anniu_nei", 26, 0x2C5A9E, "内功"},        {"anniu_zhishengping", 14, 0xB0701E, "升级"},
    {"but_zuduilt", 29, 0x2C5A9E, "队聊"},      {"btn_sj", 4, 0x6A3CA0, "赛季"},
    {"anniu_jiemeng", 121, 0x3F7A2C, "结盟"},
};
const bool prompts = [] {
    for (const Waiting& one : waiting)
        Skins::all().push_back(
            {std::string("zhukong.ti.") + one.skin, [one] { return shortcut(one.icon, rgb(one.colour), one.name); }});
    return true;
}();
const Skins attacks("mobile.attack#", 1, 3, attack);
const Skins men("zuoshang.zs.#_1", 1, 3, [](int job) { return face(job, 1); });
const Skins women("zuoshang.zs.#_2", 1, 3, [](int job) { return face(job, 2); });
const Skins lords("zuoshang.#_1", 1, 3, [](int job) { return face(job, 1); });
const Skins ladies("zuoshang.#_2", 1, 3, [](int job) { return face(job, 2); });

}  // namespace
