// Words that are shown as pictures, such as headlines over the scene and stamps on finished tasks.
#include "skins/Skins.h"

namespace {

// The palette that the helpers and tables below share, so a change here recolours many pictures at
// once. Amber is also the default of headline(): an entry that names no colour is amber.
const Colour amber = rgb(0xFFB43A), blue = rgb(0x5AB4FF), green = rgb(0x6CD83A), red = rgb(0xF0402A);

// The paint runs from a pale cream to `colour`, so texts in different colours still look like one
// family.
Picture headline(const char* text, float size, Colour colour = amber) {
    return lettering(text,
                     {.size = size, .paint = gradient(rgb(0xFFFBE0), colour, .15f, .85f), .rim = 3, .bold = .06f});
}

// Puts pictures below each other. All get the width of the widest picture, and the height of the first.
Picture column(const std::vector<Picture>& pictures) {
    // The list must not be empty, because front() needs a first picture. `y` is the middle of the
    // current row: with a height of 40 the rows are centred at 20, 60 and 100.
    int width = 0, height = pictures.front().height, y = height / 2;
    // The widest picture has to be known before `joined` is created, so this takes a pass of its
    // own.
    for (const Picture& picture : pictures) width = std::max(width, picture.width);
    // Each row is as high as the first picture. A later picture that is taller would reach into
    // the rows next to it.
    Picture joined(width, height * static_cast<int>(pictures.size()));
    for (const Picture& picture : pictures) {
        drawCentred(joined, picture, width / 2, y);
        y += height;
    }
    return joined;
}
// The order of the texts is the order of the rows. Since all share one size, the first one can set
// the row height in column().
Picture headlines(std::initializer_list<std::pair<const char*, Colour>> lines, float size) {
    std::vector<Picture> drawn;
    for (auto [text, colour] : lines) drawn.push_back(headline(text, size, colour));
    return column(drawn);
}

Picture frame(int width, int height, Colour colour) {
    Picture picture(width, height);
    // The box keeps one pixel clear on each side: in a picture of 24 x 24 it reaches from 1 to 23.
    Shape edge = roundedBox(1, 1, static_cast<float>(width) - 1, static_cast<float>(height) - 1, 6);
    // The dark ground has to come before the outline, or it would cover the inner part of the
    // line.
    fill(picture, edge, rgb(0x14100C, .75f));
    return fill(picture, outline(edge, 2.5f), colour);
}

// Only the width follows the text; the height is always 40, so stamps with words of different
// lengths still match.
Picture stamp(const char* text, Colour colour) {
    // The words come first because the frame is sized by them. They are mixed with white to stand
    // out from the frame, which has the plain colour.
    Picture words = lettering(text, {.size = 22, .paint = mix(colour, rgb(0xFFFFFF), .3f), .rim = 1.5f, .bold = .06f});
    // Leaves 10 pixels on each side: words 66 wide give a frame of 86, whose middle is 43.
    Picture picture = frame(words.width + 20, 40, colour);
    return drawCentred(picture, words, picture.width / 2, 20);
}

// A text in a frame that says that a place is empty. It looks the same as in an empty list.
Picture emptyNotice(const char* text) {
    constexpr int margin = 14, height = 38;
    Picture words = lettering(text, {.size = 20, .paint = rgb(0xF0C878), .rim = 1, .bold = 0});
    // The skin comp.zanwu calls frame() with the same amber. Change both together, or the two
    // kinds of empty list will differ.
    Picture picture = frame(words.width + 2 * margin, height, amber);
    return drawCentred(picture, words, picture.width / 2, height / 2);
}

// A page of rules. Each text is a line.
Picture page(std::initializer_list<const char*> lines) {
    // Eight lines fit completely, since 8 * 44 = 352. A ninth would start at 352 and have only 28
    // pixels left.
    constexpr int lineHeight = 44;
    Picture picture(804, 380);
    int y = 0;
    for (const char* line : lines) {
        // Lines start at the left edge and their width isn't checked here. A long sentence has to
        // be split by hand, as on the first page, where the second text goes on in the third.
        picture.draw(lettering(line, {.size = 22, .paint = rgb(0xE5E1C3), .rim = 1, .bold = 0}), 0, y);
        y += lineHeight;
    }
    return picture;
}

// The characters of a countdown, one below the other.
Picture clockDigits(std::string_view characters, int width, int height) {
    // The characters take 85% of the height of their cell: 127.5 for a cell of 150, and 30.6 for
    // one of 36. The paint is left at its default.
    return characterSheet(characters, 1, width, height, {.size = static_cast<float>(height) * .85f, .rim = 2});
}

// A shadow that grows darker downwards. It lies behind the bars at the lower edge of the screen.
Picture shade() {
    return Picture(120, 48).mapPixels(
        [](int, int y, Colour) { return rgb(0x0E0B09, .85f * static_cast<float>(y) / 47); });
}

// A triangle that points down at the button to which a row of buttons belongs.
Picture pointer() {
    // The triangle fills the whole picture: its base is the upper edge, and its tip lies in the
    // middle of the lower edge.
    Picture picture(42, 16);
    return fill(picture, polygon({{0, 0}, {42, 0}, {21, 16}}), rgb(0xB08A48, .9f));
}

// The dark inside of the globe of life and mana.
Picture globeGround() {
    Picture picture(120, 120);
    // Goes from nearly black at depth 0 to a dark brown at depth 40. The limit of 1 keeps the
    // colour from going beyond that brown further inside.
    auto darkness = [](Point, float depth) { return mix(rgb(0x050505), rgb(0x2A2420), std::min(1.f, depth / 40)); };
    return fill(picture, disc({60, 60}, 52), darkness);
}
// The front of the globe: a reflection on its glass, and a golden ring.
Picture globeGlass() {
    Picture picture(120, 120);
    // The white gets stronger with the depth, .12 at depth 10, and stays at .25 from about 21 on.
    // So the reflection has a soft edge and never hides what is behind it.
    auto reflection = [](Point, float depth) { return rgb(0xFFFFFF, std::min(.25f, depth * .012f)); };
    fill(picture, disc({46, 38}, 22), reflection);
    // The ring is drawn last so that it lies over the reflection. Its size of 120 equals that of
    // globeGround(), so the two pictures fit on each other.
    return picture.draw(goldRing(120, 9), 0, 0);
}

// The rules of the duelling season. A name ends in the number of the chapter and that of the page.
const Skins season{
    {"shengling.0_1",
     [] {
         return page({"赛季每月一届，分为新锐、精英、传奇三组。", "每人只能报名一组，报名后可以进入赛季营地，",
                      "与同场的对手一对一较量。"});
     }},
    {"shengling.0_2",
     [] {
         // The 10 seconds of preparation and the 3 minutes of fighting are plain text here. If the
         // rules of the duel change, this page has to be changed by hand.
         return page({"每场先准备10秒，随后战斗3分钟。", "击倒对手获胜；时间到仍未分出胜负，则为平局。"});
     }},
    {"shengling.1_1",
     [] {
         // Names the dates of a season: entry before the 5th, late entry until the 18th, then
         // knockout rounds on four days from the first Monday after that. These too are fixed
         // text.
         return page(
             {"每月5日前报名，迟来的也可以在18日前加入。", "此后的第一个周一开始淘汰赛，", "连续四天，直至决出冠军。"});
     }},
    {"shengling.2_1",
     [] {
         return page({"每场比赛都能获得赛季币，可以在赛季商店兑换物品。", "赛季结束后，按名次发放奖励。"});
     }},
    {"shengling.3_1",
     [] {
         return page({"决赛期间可以为选手送花，也可以用赛季币下注。", "押中冠军，返还双倍。"});
     }},
};

// Each entry holds a function and not a finished picture. Functions without parameters stand here
// directly, and the others are wrapped in a lambda that supplies their arguments.
const Skins captions{
    {"zhukong.zhezhao", shade},
    {"zhukong.jiao", pointer},
    {"zhukong.qiudi", globeGround},
    {"zhukong.qiugai", globeGlass},
    {"zi.wajue", [] { return framedByRing(skillIcon(33, 80, rgb(0x8A5A20)), 84); }},
    {"zi.bianxing", [] { return framedByRing(skillIcon(26, 28, rgb(0x6A3CA0)), 32, 3); }},
    {"comp.boss_aq", [] { return stamp("安全", green); }},
    {"comp.boss_kn", [] { return stamp("困难", amber); }},
    {"comp.boss_wx", [] { return stamp("危险", red); }},
    {"zi.xunlu", [] { return headline("自动寻路中", 30); }},
    {"zi.zhandou", [] { return headline("自动战斗中", 30, red); }},
    {"zi.jingyan",
     [] {
         return headlines({{"获得经验", amber}, {"英雄经验", blue}}, 30);
     }},  // 1 x 2
    {"zi.zhandouli", [] { return headline("战斗力", 30); }},
    {"zi.jiajian",
     [] {
         return headlines({{"+", green}, {"-", red}}, 34);
     }},  // 1 x 2
    {"chibang.zhufu", [] { return headline("祝福", 24); }},
    {"chibang.xingyun", [] { return headline("幸运", 24); }},
    {"chibang.jia", [] { return headline("+", 24); }},
    {"chibang.jian", [] { return headline("-", 24, red); }},
    {"zi.liansheng", [] { return headline("连升", 52); }},
    {"zi.ji", [] { return headline("级", 52); }},
    {"zi.pk", [] { return headline("即将开战", 44, red); }},
    {"zi.di", [] { return headline("第", 46); }},
    {"zi.bo", [] { return headline("波", 46); }},
    {"zi.ceng", [] { return headline("层", 46); }},
    {"zi.dianji",
     [] {
         // The first and last rows are blank on purpose and keep the two words in rows 1 and 2.
         // The first blank also sets the row height in column(), so a space must be lettered as
         // high as a word.
         return headlines({{" ", amber}, {"点击", amber}, {"切换", amber}, {" ", amber}}, 28);
     }},
    {"zi.tejie",
     [] {
         return headlines({{"护体特戒", green},
                           {"狂攻特戒", red},
                           {"守御特戒", amber},
                           {"破魔特戒", blue},
                           {"神准特戒", amber},
                           {"灵巧特戒", green},
                           {"致命特戒", red}},
                          30);
     }},                                                                // 1 x 7
    {"zi.daoshu", [] { return clockDigits("321", 120, 150); }},         // 1 x 3
    {"zi.daoshu5", [] { return clockDigits("12345", 120, 150); }},      // 1 x 5
    {"zi.shijian", [] { return clockDigits("0123456789:", 24, 36); }},  // 1 x 11
    {"zi.yilingqu", [] { return stamp("已领取", amber); }},
    {"zi.jinxingzhong", [] { return stamp("进行中", amber); }},
    {"zi.suojian", [] { return stamp("冷却缩短", blue); }},
    {"zi.shanghai", [] { return stamp("伤害提高", red); }},
    {"mianfeisz.clip_jl",
     [] {
         return headlines({{"第一阶段奖励", amber}, {"第二阶段奖励", amber}, {"第三阶段奖励", amber}}, 24);
     }},
    {"zi.yijihuo", [] { return stamp("已激活", green); }},
    {"zi.yiwancheng", [] { return stamp("已完成", green); }},
    {"zi.yichuandai", [] { return stamp("已穿戴", green); }},
    {"zi.xiayijie", [] { return stamp("下一阶", amber); }},
    {"zi.weikaiqi", [] { return stamp("未开启", red); }},
    {"zi.weichuandai", [] { return stamp("未穿戴", red); }},
    {"zi.yuanzhuling", [] { return stamp("原灵石", amber); }},
    {"zi.mubiao", [] { return stamp("目标", green); }},
    {"zi.xianshilibao", [] { return headline("限时礼包", 26); }},
    {"zi.dengjilibao", [] { return headline("等级礼包", 26); }},
    {"zi.gongxi", [] { return headline("恭喜获得", 44); }},
    {"zi.dajiang", [] { return headline("惊喜大奖", 44, red); }},
    {"zi.shensheng", [] { return headline("神圣值", 30); }},
    {"zi.manjie", [] { return stamp("已满阶", amber); }},
    {"zi.manxing", [] { return stamp("已满星", amber); }},
    {"zi.dier", [] { return stamp("需要第二位英雄", red); }},
    {"zi.disan", [] { return stamp("需要第三位英雄", red); }},
    {"hero.chibang",
     [] {
         return headlines({{"天使之翼", blue}, {"烈焰之翼", red}, {"圣光之翼", amber}}, 24);
     }},  // 1 x 3
    {"zi.zhenying", [] { return stamp("阵营", blue); }},
    {"zi.huizhang", [] { return stamp("会长", red); }},
    {"zi.fuhuizhang", [] { return stamp("副会长", amber); }},
    {"zi.zhanglao", [] { return stamp("长老", blue); }},
    {"zi.yijisha", [] { return stamp("已击杀", red); }},
    {"zi.yifuhuo", [] { return stamp("已复活", green); }},
    {"zi.shuangbei", [] { return stamp("双倍", amber); }},
    {"zi.chaozhi", [] { return stamp("超值", red); }},
    {"zi.tuijian", [] { return stamp("推荐", green); }},
    {"zi.zanwupaiming", [] { return emptyNotice("虚位以待"); }},
    {"zi.yitouzi", [] { return stamp("已投资", green); }},
    {"zi.yigoumai", [] { return stamp("已购买", green); }},
    {"zi.yishouqing", [] { return stamp("已售罄", red); }},
    {"zi.yizulin", [] { return stamp("已租用", green); }},
    {"zi.yizhaohui", [] { return stamp("已找回", green); }},
    {"zi.wuzhaohui", [] { return emptyNotice("无可找回"); }},
    {"haoyou.clip_wanjia",
     [] {
         // Rows for no friends, no enemies, an empty blacklist, no requests and no player found.
         // Each notice is 38 high, so the picture is 190 high, and narrower notices are centred
         // below the widest.
         return column({emptyNotice("还没有好友"), emptyNotice("没有仇人"), emptyNotice("黑名单是空的"),
                        emptyNotice("没有好友申请"), emptyNotice("没有找到玩家")});
     }},
    {"fuli.clip_days",
     [] {
         return headlines({{"第一天", amber},
                           {"第二天", amber},
                           {"第三天", amber},
                           {"第四天", amber},
                           {"第五天", amber},
                           {"第六天", amber},
                           {"第七天", amber}},
                          40);
     }},
    {"comp.zanwu", [] { return frame(24, 24, amber); }},  // around what an empty list says
    {"zi.wuhuodong", [] { return emptyNotice("没有活动"); }},
    {"zi.yongwan", [] { return stamp("次数用完", red); }},
    {"sangshi.laixi", [] { return headline("丧尸来袭", 72, red); }},
    {"sangshi.tu",
     [] {
         // The crop takes the middle: 667 - 620 leaves 47 pixels, of which 23 are cut on the left
         // and 24 on the right.
         return scaled(landscape("fire_temple"), 667, 300).cropped({23, 0, 620, 300});
     }},
    {"wangcheng.dating",
     [] {
         // The same landscape in the same proportions, but larger and dimmed by the gain of .7.
         // Here 54 pixels are cut on each side, as 1156 - 1048 = 108.
         return colourGraded(scaled(landscape("fire_temple"), 1156, 520).cropped({54, 0, 1048, 520}), {.gain = .7f});
     }},
    {"zi.weiwancheng", [] { return stamp("未完成", red); }},
    {"zi.yiqiandao", [] { return stamp("已签到", green); }},
    {"youjian.zanwu", [] { return emptyNotice("没有邮件"); }},
    {"zudui.meiyouduiwu", [] { return emptyNotice("还没有队伍"); }},
    {"zudui.fujinmeiyou", [] { return emptyNotice("附近没有队伍"); }},
    {"zudui.yiman", [] { return stamp("已满", red); }},
    {"zudui.duizhang", [] { return stamp("队长", green); }},
    {"zi.wuwupin", [] { return emptyNotice("没有物品"); }},
    {"zi.wushangjia", [] { return emptyNotice("没有上架"); }},
    {"zi.diaoluo", [] { return headline("掉落", 30); }},
    {"zi.choujiang", [] { return headline("抽奖", 42); }},
    {"zi.yuanbaojijin", [] { return headline("元宝基金", 44); }},
    {"zi.danyaojijin", [] { return headline("丹药基金", 44, green); }},
    {"zi.pingjia",
     [] {
         return headlines({{"较弱", red}, {"一般", blue}, {"良好", green}, {"优秀", amber}}, 28);
     }},             // 1 x 4
    {"boss.kunnan",  // how hard a boss is, and that it is wanted; 1 x 5
     [] {
         // The first four rows rise in difficulty, and the fifth is the separate mark. A new
         // difficulty put before it would move the mark to another row.
         return headlines({{"普通", green}, {"困难", blue}, {"噩梦", amber}, {"地狱", red}, {"目标", amber}}, 20);
     }},
    {"biaotou.washi_1",
     [] { return framedByRing(skillIcon(33, 26, rgb(0xB06A1E)), 28, 2); }},  // over what may be dug for
    {"biaotou.52", [] { return stamp("虚弱", red); }},  // over the head of whoever is in this state
};

const char* const stages[] = {"初出茅庐", "名动一方", "威震天下"};
// The number replaces the # and counts from 1, hence the - 1: zhengfu.3 shows stages[2]. The upper
// limit must not exceed the number of texts, or the lambda would read past the end of the array.
const Skins stagesOfConquest("zhengfu.#", 1, 3, [](int stage) { return headline(stages[stage - 1], 40); });

const char* const pages[] = {"装备", "魂装", "荣耀", "神装", "宝物"};
// Inside the lambda, `page` is the number and hides the function page() above.
const Skins equipmentPages("juese.juese_xia.text#", 1, 5, [](int page) { return headline(pages[page - 1], 26); });

// Plainer than headline(), for small text: one flat colour, a thin rim and no added boldness.
Picture caption(const char* text, float size, uint32_t colour) {
    return lettering(text, {.size = size, .paint = rgb(colour), .rim = 1, .bold = 0});
}
// The names of the divine weapons, and of the skills that each gives once it is awakened.
const char* const weapons[] = {"赤霄神剑", "寒星神杖", "幽魂双刃", "天罡法弓"};
const Skins weaponNames("shenbinglu.shenqi#", 1, 4, [](int id) { return caption(weapons[id - 1], 24, 0xFFD34A); });
// Runs parallel to `weapons`: the skill at an index belongs to the weapon at the same index, so
// both arrays must keep the same order and length.
const char* const weaponSkills[] = {"1阶：破军", "1阶：寒魄", "1阶：噬魂", "1阶：天罡"};
const Skins weaponSkillNames("shenbinglu.jineng#", 1, 4,
                             [](int id) { return caption(weaponSkills[id - 1], 20, 0x80FB5E); });

const Skins carts{
    {"yabiao.pinzhi", [] {
         // White and purple are used only for these carts, so they are given here instead of in
         // the palette.
         return headlines(
             {{"白镖", rgb(0xC8C8C8)}, {"绿镖", green}, {"蓝镖", blue}, {"紫镖", rgb(0xB46CF0)}, {"金镖", amber}}, 28);
     }}};

// The bounties by their grades. A higher grade shows a larger weapon.
const Skins grades("xuanshan.xiaotu#", 1, 5, [](int grade) {
    constexpr uint32_t colours[] = {0x6A6A6A, 0x3F7A2C, 0x2C5A9E, 0x6A3CA0, 0xB0701E};
    // The icons aren't numbered in sequence, so they need a table. Both arrays are indexed by
    // grade - 1: grade 4 gets icon 119 on the colour 0x6A3CA0. This `weapons` hides the array of
    // names above.
    constexpr int weapons[] = {96, 97, 98, 119, 99};
    return framedByRing(colouredIcon(weapons[grade - 1], 112, rgb(colours[grade - 1])), 120, 8);
});

}  // namespace
