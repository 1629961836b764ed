#pragma once

// The buttons of the menu and what they open: also where a red dot on one of them comes from.
struct MenuButton {
    enum Row { Equipment, Growth, Social, Main };  // of zhukong_zb, zhukong_btn, zhukong_sj, mobile_zhukong_btn.xml
    const char *name, *key;
    Row row;
    bool closesRows = true;  // the row of buttons around it, when it opens
    bool lightsRow = true;   // its red dot is also seen on the button of the row
};

constexpr MenuButton menuButtons[] = {
    {"but_js", "juese", MenuButton::Main, false},
    {"but_zs", "hero", MenuButton::Main, false},
    {"btn_jineng", "jineng", MenuButton::Main, false},
    {"btn_ph", "paihangbang", MenuButton::Main},
    {"but_yichu", "yichu", MenuButton::Main, false},
    {"btn_js", "paimaihang", MenuButton::Main},
    {"btn_sz", "shiqu", MenuButton::Main, false},
    {"but_hh", "hanghui", MenuButton::Main},
    {"but_dz", "zb_zhuzao", MenuButton::Equipment},
    {"btn_xc", "xingchen", MenuButton::Equipment},
    {"btn_cb", "chibang", MenuButton::Equipment},
    {"but_tj", "tejie", MenuButton::Equipment, false},
    {"btn_jf", "bossjifen", MenuButton::Equipment},
    {"btn_zuoqi", "zuoqi", MenuButton::Equipment, false},
    {"btn_shengling", "shengling", MenuButton::Equipment, false},
    {"btn_cj", "chengjiu", MenuButton::Growth},
    {"btn_gz", "guanzhi", MenuButton::Growth},
    {"btn_sw", "shengwang", MenuButton::Growth},
    {"btn_yuanshen", "yuanshen", MenuButton::Growth, true, false},
    {"btn_shoucang", "shoucang", MenuButton::Growth, false},
    {"btn_shenbing", "shenbinglu", MenuButton::Growth, false},
    {"btn_hy", "haoyou", MenuButton::Social},
    {"btn_yj", "youjian", MenuButton::Social},
    {"but_zd", "zudui", MenuButton::Social},
};
