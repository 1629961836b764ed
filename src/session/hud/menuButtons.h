#pragma once

// A button of the menu at the lower edge, and the panel that it opens. The red dots of the panel are shown on it.
struct MenuButton {
    // Where the button stands: in one of the three rows that unfold, or in the menu itself. The layouts are zhukong_zb,
    // zhukong_btn, zhukong_sj and mobile_zhukong_btn.xml.
    enum Row { Equipment, Growth, Social, Main };
    const char* name;  // in the layout
    const char* key;   // of the panel
    Row row;
    bool closesRows = true;  // a tap also closes the row that is unfolded
    bool lightsRow = true;   // its red dot is also shown on the button that unfolds the row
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
