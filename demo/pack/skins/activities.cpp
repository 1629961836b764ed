// The buttons around the main screen that open windows. Each has a sign or an item in a ring, and its name below.
#include "skins/Skins.h"

namespace {

// The tables below turn into pictures in two steps. While the constants of this file are
// initialised, the tables only put names and drawing functions into Skins::all(). The painting
// happens later, whenever such a function is called. These colours are therefore plain numbers
// that fit into a table row, and rgb() makes a Colour of them during drawing.
constexpr uint32_t red = 0xA82A1C, amber = 0xB0701E, green = 0x3F7A2C, blue = 0x2C5A9E, violet = 0x6A3CA0,
                   teal = 0x1E7676, brown = 0x7A5230;

// One row of a table. The rows are filled by position, as in {"btn_fuli", 256, red, "福利"}, so the
// order of the fields must match the tables. A row holds pointers to its texts, not the texts
// themselves. It is copied and used long after the table has been read, so the texts have to be
// string literals or live as long.
struct Entry {
    // The last part of the picture's name; Entries puts the folder in front.
    const char* skin;
    // A number for colouredIcon(): 0 to 63 gives a white sign, 64 and above an item, and the
    // negative constants `packet` and `bull` their own drawings. So 0 is a real sign and can't
    // stand for "no icon".
    int icon;
    uint32_t colour;
    // The words painted below the sign. They become part of the picture, and nothing looks them up
    // by this text.
    const char* name;

    // Builds the button from the inside out: the icon on its coloured stone, the ring around it,
    // then the caption. It changes nothing in the row, so it can be called repeatedly.
    Picture draw() const {
        constexpr int side = 70;  // the distance between two buttons
        // The icon is 52 pixels wide and the ring 56, so the ring reaches 2 pixels beyond the icon
        // on either side. Change both sizes together.
        Picture sign = framedByRing(colouredIcon(icon, 52, rgb(colour)), 56, 5);
        // The picture is as large as the distance between two buttons, so neighbours touch without
        // overlapping. The 56 pixels of the ring leave 14 of the 70 in height, so the caption,
        // with letters of size 18, has little room of its own.
        return withCaption(side, side, sign, lettering(name, {.size = 18, .rim = 2.5f}));
    }
};

// Adds several entries to the skins. `folder` is the beginning of all their names.
struct Entries {
    // The folder is joined to the name as it stands, so it must end with a dot: "zhukong.you." and
    // "btn_fuli" give "zhukong.you.btn_fuli". Names aren't compared with those already in the
    // list, so a repeated one would be added a second time.
    Entries(const std::string& folder, std::initializer_list<Entry> entries) {
        // The rows exist only until the constructor returns. That is why the function below
        // captures its row by value; a reference would dangle by the time the picture is drawn.
        for (const Entry& entry : entries)
            Skins::all().push_back({folder + entry.skin, [entry] { return entry.draw(); }});
    }
};

// The object itself stays empty, as its constructor does the work. Several rows share an icon and
// differ only in colour and caption: 20 appears in amber, red, violet and green. Look for other
// uses of a number before choosing it for a new button.
const Entries bar("zhukong.you.", {
                                      {"btn_yongzhezhilu", 98, red, "勇者"},
                                      {"btn_wangchengzhengba", 1, red, "王城"},
                                      {"btn_baozang", 226, amber, "寻宝"},
                                      {"btn_fuli", 256, red, "福利"},
                                      {"but_shop", 88, green, "商城"},
                                      {"btn_dunpai", 122, blue, "盾牌"},
                                      {"btn_guanghuizhilu", 20, amber, "光辉"},
                                      {"btn_ziyuan", 22, brown, "资源"},
                                      {"btn_kuafu", 26, teal, "荣耀"},
                                      {"btn_rongyaoshenzhuang", 160, amber, "神装"},
                                      {"btn_shenzhuang2", 161, violet, "收藏"},
                                      {"btn_longcheng", 21, red, "龙城"},
                                      {"btn_cangbaotu", 224, brown, "藏宝图"},
                                      {"btn_shenjia", 153, teal, "神甲"},
                                      {"btn_shenjian", 99, teal, "神剑"},
                                      {"btn_zuanshi", 71, blue, "钻石"},
                                      {"btn_gmq", 76, green, "购买券"},
                                      {"btn_xinchun", 37, red, "新春"},
                                      {"btn_baifuqingdian", 20, red, "百服"},
                                      {"btn_zhounian", 20, violet, "周年庆"},
                                      {"btn_quanmin", 31, brown, "打怪"},
                                      {"btn_tuandui", 117, green, "团队"},
                                      {"btn_guoqing", 20, amber, "国庆"},
                                      {"btn_zhongqiu", 26, amber, "中秋"},
                                      {"btn_zbcc", 23, violet, "传承"},
                                      {"btn_shiyikuanghuna", 21, red, "十一"},
                                      {"btn_shierqindian", 21, violet, "十二"},
                                      {"btn_kaifu", 37, amber, "开服"},
                                      {"btn_haoli", 262, amber, "每日"},
                                      {"btn_hefu", 37, violet, "合服"},
                                      {"btn_bosskh", 27, red, "狂欢"},
                                      {"btn_jijin", 513, violet, "基金"},
                                      {"btn_tolcheng", 33, red, "攻城"},
                                      {"btn_duobaoqibing", 119, amber, "夺宝"},
                                      {"hd_2", bull, violet, "首领"},
                                      {"hd_4", 88, brown, "押镖"},
                                      {"hd_5", 20, amber, "膜拜"},
                                      {"hd_10", 19, blue, "戏浪"},
                                      {"hd_12", 1, brown, "克鲁门"},
                                      {"hd_17", 27, green, "行会"},
                                      {"hd_18", 26, green, "守卫"},
                                      {"hd_19", 107, red, "争霸"},
                                      {"hd_26", 98, blue, "战场"},
                                      {"hd_31", 27, blue, "跨服"},
                                      {"hd_58", 105, amber, "龙城战"},
                                      {"hd_61", 26, red, "阵营"},
                                      {"hd_62", 119, amber, "夺宝"},
                                      {"hd_63", 8, blue, "水域"},
                                      {"hd_64", 27, red, "杀戮"},
                                      {"hd_65", 12, violet, "群魔"},
                                      {"hd_66", 33, amber, "神威域"},
                                      {"hd_67", 9, brown, "古墓"},
                                      {"hd_68", 37, violet, "迦兰"},
                                      {"hd_69", 98, red, "激斗场"},
                                      {"hd_71", 14, green, "孤岛"},
                                      {"hd_72", 16, brown, "迷阵"},
                                      {"btn_jieri", 20, green, "节日"},
                                      {"btn_guaji", 16, green, "挂机"},
                                      {"btn_zulin", 105, violet, "租赁"},
                                      {"btn_zulin2", 107, amber, "神器"},
                                      {"btn_zhengfuzhilu", 9, red, "征服"},
                                      {"kuafu", 26, blue, "跨服"},
                                      {"btn_beizhan", 1, brown, "备战"},
                                      {"btn_gongneng", 6, blue, "预告"},
                                      {"pelmarshanzhuang", 14, green, "山庄"},
                                      {"btn_tongtian", 19, blue, "通天塔"},
                                      {"btn_richang", 8, green, "日常"},
                                      {"btn_gongnengzl", 225, blue, "总览"},
                                      {"btn_nvshen", 214, violet, "女神"},
                                      {"btn_meizhoubizuo", 8, blue, "每周"},
                                      {"btn_ronglian", 260, amber, "熔炼"},
                                      {"btn_qixi", 256, red, "七夕"},
                                      {"btn_lianzhi", 83, violet, "炼制"},
                                      {"btn_meiribizuo", 8, amber, "必做"},
                                      {"btn_shouchongjiangli", 68, amber, "首充"},
                                      {"btn_jinrichongzhi", 70, amber, "首充"},
                                      {"btn_yuanbao", 199, amber, "转盘"},
                                      {"btn_temai", 87, red, "特卖"},
                                      {"btn_haoli2", 122, red, "英雄"},
                                      {"btn_xianshilibao", 82, blue, "限时"},
                                      {"btn_bossshousha", 118, amber, "首杀"},
                                      {"btn_quanmingboss", 27, amber, "全民"},
                                      {"btn_jialan", 7, violet, "迦兰"},
                                      {"btn_choujiang", 0, red, "抽奖"},
                                      {"btn_meirichongzhi", 71, brown, "充值"},
                                      {"btn_lianxu", 69, teal, "连充"},
                                      {"btn_zhanling", 1, violet, "战令"},
                                      {"btn_hefujidou", 31, red, "激斗"},
                                      {"btn_mibao", 514, violet, "秘宝"},
                                      {"btn_yueka", 76, violet, "月卡"},
                                      {"btn_tequan", 207, violet, "特权"},
                                      {"btn_heji", 36, blue, "合击"},
                                      {"btn_saiji", 4, violet, "赛季"},
                                      {"btn_zanzhuchongzhi", 82, teal, "赞助"},
                                      {"btn_huodong", 34, green, "专属"},
                                      {"btn_mianfeishizhuang", 129, green, "时装"},
                                  });

// Announces a feature that isn't open yet: its sign in front of a landscape.
struct Preview {
    const char* skin;
    // The name of the painting, handed to landscape().
    const char* place;
    int icon;
    uint32_t colour;

    // Paints the landscape first and the sign over it, since later drawing covers earlier.
    Picture draw() const {
        constexpr int width = 420, height = 182, signSize = 116;
        // Cuts out columns 160 to 1440, the middle 1280 of the 1600, and rows 60 to 615 of the
        // 720. The part has nearly the same proportions as the result (1280 / 555 and 420 / 182
        // are both about 2.31), so scaling doesn't visibly distort it. A new width or height needs
        // a new cutting.
        Picture picture = scaled(landscape(place).cropped({160, 60, 1280, 555}), width, height);
        // The icon is 8 pixels smaller than the ring, 108 against 116, which leaves 4 on either
        // side.
        Picture sign = framedByRing(colouredIcon(icon, signSize - 8, rgb(colour)), signSize, 8);
        // The centre is at 210, 91. The sign covers rows 33 to 149, which leaves 33 pixels of
        // landscape above and below it.
        return drawCentred(picture, sign, width / 2, height / 2);
    }
};

// Adds the announcements to the skins, before main() begins.
const bool arePreviewsAdded = [] {
    // The first element names its type so that the compiler can deduce the list's type; the others
    // may then be bare braces. The list is gone after the loop, so here too the function keeps a
    // copy.
    for (const Preview& preview : {Preview{"kuafu", "ice_palace", 26, teal},
                                   {"longcheng", "fire_temple", 33, red},
                                   {"saiji", "badlands", 19, violet}})
        Skins::all().push_back({std::string("yugao.") + preview.skin, [preview] { return preview.draw(); }});
    // The value only gives the constant something to hold. What matters is that initialising it
    // runs the loop once.
    return true;
}();

// These rows go through the same constructor as those of `bar`, so their pictures have the same
// size and style. For example, "but_js" with 29 gets a white sign, and "but_zs" with 160 an item.
const Entries menu(
    "zhukong.",
    {
        {"but_js", 29, brown, "角色"},   {"but_zs", 160, red, "英雄"},         {"btn_jineng", 7, blue, "技能"},
        {"btn_ph", 98, amber, "排行"},   {"but_yichu", 185, violet, "衣橱"},   {"btn_js", 103, green, "拍卖"},
        {"btn_sz", 10, teal, "辅助"},    {"but_hh", 121, red, "行会"},         {"but_chengzhang", 513, green, "成长"},
        {"btn_zb", 97, brown, "装备"},   {"btn_shejiao", 25, blue, "社交"},    {"btn_sw", 203, amber, "声望"},
        {"btn_gz", 28, red, "官职"},     {"btn_shoucang", 225, brown, "收藏"}, {"btn_yuanshen", 13, violet, "元神"},
        {"btn_cj", 213, green, "成就"},  {"btn_shenbing", 107, blue, "神兵"},  {"but_dz", 101, brown, "锻造"},
        {"but_tj", 207, violet, "特戒"}, {"btn_jf", 111, red, "积分"},         {"btn_xc", 20, blue, "星辰"},
        {"btn_cb", 257, teal, "翅膀"},   {"btn_zuoqi", 216, amber, "坐骑"},    {"btn_shengling", 217, blue, "圣灵"},
        {"btn_hy", 25, green, "好友"},   {"btn_yj", 224, amber, "邮件"},       {"but_zd", 17, blue, "队伍"},
        {"zhaoji", 121, red, "召集"},    {"zhaoputong", 12, green, "普通"},    {"zhaogaoji", 27, red, "高级"},
        {"feixie", 19, violet, "传送"},  {"shezhi", 15, brown, "设置"},        {"but_qh", 101, red, "强化"},
        {"but_bs", 71, violet, "宝石"},  {"but_tf", 214, blue, "天赋"},        {"but_zhuan", 83, amber, "转生"},
        {"but_sh", 216, green, "兽魂"},
    });

// The folder keeps equal names apart: "btn_guaji" is also a row of `bar`, with another caption,
// but the full names are "mobile.btn_guaji" and "zhukong.you.btn_guaji". Both rows with `packet`
// pass the same icon with different colours.
const Entries beside("mobile.", {
                                    {"but_bb", 30, brown, "背包"},
                                    {"btn_guaji", 16, green, "自动"},
                                    {"but_3", 216, amber, "坐骑"},
                                    {"tujianhongbao", packet, red, "红包"},
                                    {"hongbao", packet, amber, "抢红包"},
                                    {"btn_boss", 27, red, "首领"},
                                    {"btn_tisheng", 13, green, "提升"},
                                });

}  // namespace
