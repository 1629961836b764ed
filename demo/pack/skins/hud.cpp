// Pictures for the main screen: skills, the joystick, portraits, and the buttons around them.
#include "skins/Skins.h"

namespace {

enum Class { Warrior = 1, Mage, Taoist };
Colour classColour(int job) {
    if (job == Mage) return rgb(0x2E5AD0);
    if (job == Taoist) return rgb(0x7A3CC0);
    return rgb(0xB84A1E);
}

Picture roundSign(int icon, int size, Colour colour) {
    float ringWidth = size > 90 ? 8.f : 6.f;
    return framedByRing(skillIcon(icon, size - 4, colour), size, ringWidth);
}

// The large attack button with the basic skill of a class.
Picture attackButton(int job) {
    constexpr std::pair<int, uint32_t> signs[] = {{1, 0xA82A1C}, {7, 0x6A44D8}, {28, 0xC83C14}};  // by class
    auto [icon, colour] = signs[job - 1];
    return roundSign(icon, 118, rgb(colour));
}

Picture emptySkill() {
    Picture ground(84, 84, rgb(0x1A1613, .35f));
    return framedByRing(ground, 84, 3);
}

// The ring of light around the selected skill.
Picture selectedSkill() {
    return Picture(108, 108).mapPixels([](int x, int y, Colour) {
        float distance = std::abs(std::hypot(static_cast<float>(x) - 53.5f, static_cast<float>(y) - 53.5f) - 44);
        return mix(rgb(0xFFB62E), rgb(0xFFFFFF), std::exp(-distance)) * std::exp(-distance * .35f);
    });
}

Picture smallArrow(bool isUp) {
    Picture picture(24, 16);
    float foot = isUp ? 13.f : 3.f;
    return withRim(fill(picture, polygon({{4, foot}, {20, foot}, {12, 16 - foot}}), rgb(0xFFE2A0)), 1);
}

// The background of a joystick: a disc with an arrow in each of the four directions.
Picture joystickGround(int size, Colour colour) {
    Picture picture(size, size);
    auto half = static_cast<float>(size) / 2;
    const Shape ground = disc({half, half}, half - 1);
    fill(picture, ground, rgb(0x12100E, .38f));
    fill(picture, outline(ground, 3), colour * .8f);
    for (Point direction : {Point{1, 0}, {-1, 0}, {0, 1}, {0, -1}}) {
        auto [x, y] = direction;
        Point tip{half + x * half * .86f, half + y * half * .86f}, back{half + x * half * .72f, half + y * half * .72f};
        float side = half * .1f;
        Point left{back.x + y * side, back.y + x * side}, right{back.x - y * side, back.y - x * side};
        fill(picture, polygon({tip, left, right}), colour);
    }
    return picture;
}

// The knob of a joystick, which follows the thumb.
Picture joystickKnob(int size, Colour colour) {
    Picture picture(size, size);
    auto half = static_cast<float>(size) / 2;
    Shape ball = disc({half, half}, half - 2), ring = outline(ball, 5);
    fill(picture, ball, gradient(colour, rgb(0x1C1612, .85f), 0, half * 2));
    return fill(picture, ring, metal(ring, 2.5f));
}

// The portrait of a player, by his class and sex (1: man, 2: woman).
Picture portraitOf(int job, int sex) {
    constexpr const char* portraits[3][2] = {{"male01", "female14"}, {"male20", "female15"}, {"male06", "female12"}};
    Picture painted = Flare::picture(std::string("images/portraits/") + portraits[job - 1][sex - 1] + ".png");
    Picture background(88, 88, mix(classColour(job), rgb(0x1A1A1A), .6f));
    background.draw(sharpened(scaled(painted, 88, 88), 1, .3f), 0, 0);
    return framedByRing(background, 96, 7);
}

// A character in a coloured corner, which marks the picture of a button.
Picture cornerMark(const char* text, Colour colour) {
    Picture picture(32, 32);
    fill(picture, polygon({{0, 0}, {32, 0}, {0, 32}}), colour);
    return picture.draw(lettering(text, {.size = 14, .paint = rgb(0xFFFFFF), .rim = 1}), -1, 0);
}

// A small button with its name below.
Picture shortcut(int icon, Colour colour, const char* name) {
    return withCaption(48, 54, framedByRing(colouredIcon(icon, 38, colour), 42, 4),
                       lettering(name, {.size = 17, .rim = 2}));
}

// The round background of a number, such as the player's level.
Picture badge(int size) {
    Picture ground(size, size, rgb(0x2A1A10));
    return framedByRing(ground, size, 4);
}

// The signs for the VIP levels 0 to 15, one below the other. They become more golden with each level.
Picture vipLevels() {
    constexpr int width = 52, height = 24, count = 16;
    Picture column(width, height * count);
    for (int level = 0; level < count; ++level) {
        Colour golden = mix(rgb(0xC8501E), rgb(0xFFC83A), static_cast<float>(level) / (count - 1));
        Colour colour = level ? golden : rgb(0x8A857C);
        Lettering style{.size = 18, .paint = gradient(rgb(0xFFFFF0), colour, 0, 1), .rim = 2, .bold = .06f};
        Picture text = lettering("VIP" + std::to_string(level), style);
        drawCentred(column, text, width / 2, level * height + height / 2);
    }
    return column;
}

// How good the connection is, from 0 to 3, one sign below the other. Each sign has four parts, of which the ones up to
// the level are coloured: waves of a wireless network, or rising bars of a mobile one.
Picture signal(bool isWireless) {
    constexpr int width = 22, height = 20, levels = 4, parts = 4;
    constexpr uint32_t colours[levels] = {0xE8402A, 0xE8A23A, 0xB8D04A, 0x6AD040};
    Picture column(width, height * levels);
    for (int level = 0; level < levels; ++level)
        for (int part = 0; part < parts; ++part) {
            auto top = static_cast<float>(level * height), n = static_cast<float>(part);
            Colour colour = part <= level ? rgb(colours[level]) : rgb(0x5A544C, .8f);
            Point foot{11, top + 18};
            if (!isWireless) {
                fill(column, roundedBox(1 + n * 5, top + 15 - n * 4, 5 + n * 5, top + 19, 1), colour);
            } else if (part == 0) {
                fill(column, disc(foot, 2.5f), colour);
            } else {
                Shape circle = outline(disc(foot, 3 + n * 4.5f), 2.5f), upwards = polygon({foot, {-3, top}, {25, top}});
                fill(
                    column, [=](Point p) { return std::max(circle(p), upwards(p)); }, colour);
            }
        }
    return column;
}

// The reward of a goal.
Picture reward(int icon) { return sunkenField(80, 80).draw(itemIcon(icon, 64), 8, 8); }

// A medal for a level of prestige, from 1 to 5. Each level has more rays and another colour.
Picture prestigeMedal(int level) {
    constexpr uint32_t colours[] = {0xB8743A, 0xA8B4C0, 0x3CA08A, 0x4A78D8, 0xC83C28};
    Colour colour = rgb(colours[level - 1]);
    constexpr Point middle{50, 50};
    Picture picture(100, 100);
    Shape rays = star(middle, 47, 6 + level * 2, .74f), coin = disc(middle, 30), field = disc(middle, 25);
    fill(picture, rays, metal(rays, 9, gold));
    fill(picture, coin, metal(coin, 5, mix(gold, colour, .5f)));
    fill(picture, field, gradient(colour, mix(colour, black, .6f), 25, 75));
    fill(picture, star(middle, 20), gradient(rgb(0xFFFBE0), rgb(0xF0B030), 30, 68));
    return withRim(picture, 2);
}
const Skins prestigeMedals("huoyuedu.shengwang.sw_#", 1, 5, prestigeMedal);

const Skins hud{
    {"xiaoditu.clip_wifi", [] { return signal(true); }},  // 1 x 4
    {"xiaoditu.clipWifi", [] { return signal(false); }},
    {"xiaoditu.btn_jingjian",
     [] {
         Picture ground = button(42, 38, rgb(0x5A4630), 1);
         return drawCentred(ground, lettering("简", {.size = 20, .rim = 2}), 21, 19);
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
    // The rewards of the goals that the main screen shows, by the numbers of the goals.
    {"zuoshangtips.101", [] { return reward(144); }},
    {"zuoshangtips.102", [] { return reward(64); }},
    {"zuoshangtips.103", [] { return reward(145); }},
    {"zuoshangtips.104", [] { return reward(226); }},
    {"zuoshangtips.105", [] { return reward(81); }},
    {"zuoshangtips.106_1", [] { return reward(160); }},  // one for each class
    {"zuoshangtips.106_2", [] { return reward(192); }},
    {"zuoshangtips.106_3", [] { return reward(184); }},
    {"zuoshangtips.10015", [] { return sunkenField(80, 80).draw(scaled(prestigeMedal(3), 64, 64), 8, 8); }},
    {"zuoshang.btn_xing", [] { return roundSign(20, 56, rgb(0xB0701E)); }},
    {"zuoshang.btn_chaojivip", [] { return shortcut(35, rgb(0xA82A1C), "超级"); }},
    {"mobile.attack", [] { return attackButton(Warrior); }},
    {"mobile.btn_jineng1", emptySkill},
    {"mobile.jn_xz", selectedSkill},
    // Around the skills: arrows on the attack button, the words "monster" and "player" for the kind of target that a
    // swipe selects, and smaller buttons.
    {"mobile.shang", [] { return smallArrow(true); }},
    {"mobile.xia", [] { return smallArrow(false); }},
    {"mobile.guaiwu", [] { return lettering("怪物", {.size = 28, .paint = rgb(0xFF8A4A), .rim = 2}); }},
    {"mobile.wanjia", [] { return lettering("玩家", {.size = 28, .paint = rgb(0x6AC8FF), .rim = 2}); }},
    {"mobile.btn_xun", [] { return roundSign(29, 56, rgb(0x2E6A8A)); }},
    {"mobile.btn_ht", [] { return roundSign(16, 56, rgb(0x8E2417)); }},
    {"mobile.btn_qzsq", [] { return roundSign(17, 56, rgb(0x7A5A1E)); }},
    {"comp.btn.pidbg", [] { return joystickGround(190, rgb(0xE8C684)); }},
    {"comp.btn.pidbut", [] { return joystickKnob(84, rgb(0x8A6A3C, .9f)); }},
    {"comp.btn.shifa2", [] { return joystickGround(240, rgb(0x7AC8FF)); }},
    {"comp.btn.shifa1", [] { return joystickKnob(64, rgb(0x3C7AB0, .9f)); }},
    // The button that selects whom the player attacks. The client writes the name of the mode on it.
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
    {"zhukong.you.teshu", [] { return cornerMark("特", rgb(0xB01E1E)); }},
    {"zhukong.you.xianshi", [] { return cornerMark("限", rgb(0x1E6AB0)); }},
};
// Buttons for news that wait for the player, such as a letter. They appear above the globe of life and mana.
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
// Adds these buttons to the skins, before main() begins.
const bool areButtonsAdded = [] {
    for (const Waiting& news : waiting)
        Skins::all().push_back({std::string("zhukong.ti.") + news.skin,
                                [news] { return shortcut(news.icon, rgb(news.colour), news.name); }});
    return true;
}();
const Skins attackButtons("mobile.attack#", Warrior, Taoist, attackButton);
const Skins men("zuoshang.zs.#_1", 1, 3, [](int job) { return portraitOf(job, 1); });
const Skins women("zuoshang.zs.#_2", 1, 3, [](int job) { return portraitOf(job, 2); });
const Skins lords("zuoshang.#_1", 1, 3, [](int job) { return portraitOf(job, 1); });
const Skins ladies("zuoshang.#_2", 1, 3, [](int job) { return portraitOf(job, 2); });

}  // namespace
