#pragma once
#include "screens/panels/MenuParams.h"

// A button of the activity bar at the upper right. The table "right_button_open" says in which row it stands, and from
// which level and day on.
struct BarButton {
    const char* name;         // of the button in the layout youshang.xml
    const char* key;          // of the panel that it opens; its red dot follows the rules of this panel
    bool isActivity = false;  // it is only shown while the activity runs, see Running
    // Some buttons open a tab of another panel, with an activity selected there.
    const char* panel = nullptr;
    int tab = 0, action = MenuParams::ACTION_AUTO;
    int32_t activity = 0;
};

constexpr BarButton barButtons[] = {
    {"but_shop", "new_shangcheng"},
    {"btn_wangchengzhengba", "wangchengzhengba"},
    {"btn_baozang", "baozang"},
    {"btn_fuli", "fuli"},
    {"btn_lianzhi", "suffer", true, "fuli", 0, MenuParams::OPEN, 1012},
    {"btn_kaifu", "moneyactivity", true},
    {"btn_haoli", "meirihuodong"},
    {"btn_hefu", "hefu", true},
    {"btn_shouchongjiangli", "xinshouchong", true},
    {"btn_guanghuizhilu", "guanghuizhilu"},
    {"btn_dunpai", "dunpai"},
    {"btn_meiribizuo", "huoyuedu"},
    {"btn_xianshilibao", "dayGift", true},
    {"btn_longcheng", "longcheng"},
    {"btn_saiji", "saiji"},
    {"btn_tuandui", "teamfuben"},
    {"btn_guaji", "dayguaji"},
    {"btn_kuafu", "sangshi"},
    {"btn_bosskh", "kuanghuan"},
    {"btn_yuanbao", "zhuanpan", true},
    {"btn_temai", "temai", true},
    {"btn_haoli2", "yingXionglvl", true, "yingXionglvl", 1, MenuParams::OPEN, 1},
    {"btn_jijin", "czjijin", true},
    {"btn_choujiang", "choujiang", true},
    {"btn_ronglian", "ronglian", true},
    {"btn_bossshousha", "bossshousha", true},
    {"btn_quanmingboss", "quanminboss", true},
    {"btn_quanmin", "quanmingdaguai", true},
    {"btn_zhanling", "zhanling"},
    {"btn_rongyaoshenzhuang", "rongzhuang"},
    {"btn_lianxu", "lianxuchongzhi2", true, "fuli", 1, MenuParams::OPEN, 2019},
    {"btn_zulin", "shengqizulin", true, "fuli", 1, MenuParams::OPEN, 2022},
    {"btn_meirichongzhi", "meirichongzhi", true, "fuli", 0, MenuParams::OPEN, 1008},
    {"btn_gongneng", "yugao", true},
    {"btn_zulin2", "shengqijihuo", true},
    {"btn_zhengfuzhilu", "zhengfuzhilu", true},
    {"btn_shenzhuang2", "shoucangsh", true},
    {"btn_tongtian", "TongTianTa"},
    {"btn_richang", "huoyuedu"},
    {"btn_mibao", "baozangmibao", false, "baozang", 4, MenuParams::OPEN},
    {"btn_yueka", "yuekatouzi", false, "quanli", 3},
    {"btn_heji", "heji"},
    {"btn_gongnengzl", "gongnengzonglan", true},
    {"btn_zanzhuchongzhi", "zanzhuchongzhi", true, "quanli", 4},
    {"btn_nvshen", "nvsheng", true},
    {"btn_huodong", "zhuanxiang", true, "shengqijihuo", 2, MenuParams::OPEN},
    {"btn_meizhoubizuo", "zhouchang"},
    {"btn_mianfeishizhuang", "mianfeisz", true},
    {"btn_zbcc", "xilianchuancheng", true},
    {"btn_yongzhezhilu", "yongzhezhilu"},
    {"btn_duobaoqibing", "", true},  // the activity of the schedule that runs at present
};
