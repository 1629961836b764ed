#pragma once
#include <any>
#include <cstdint>
#include <string>

// The tag of a window that shows one activity among others.
struct ActivityTag {
    int32_t hid;
};

// What is asked of the panel manager: Open({"beibao"}), Open({.type = MenuParams::Bag, .index = 2}).
struct MenuParams {
    enum Action {
        ACTION_AUTO,  // closes the panel when it is shown, and shows it otherwise
        OPEN,
        CLOSE
    };
    std::string type;  // the panel's key
    int index = 0;     // its tab
    int action = ACTION_AUTO;
    std::any tag = {};  // for the panel, which finds it in its own `tag`
    bool isCloseOther = true;

    // Tables and servers name these keys as well, so they stay what they are.
    using Key = const char*;
    static constexpr Key  //
        HUOYUE = "huoyuedu",
        OffLine = "offline", NPCVIEW = "npc", otherInfo = "otherinfo", Baozang = "baozang", HeJiShiZhuang = "heji",
        Paimai = "paimaihang", Fuzhu = "shiqu", Friend = "haoyou", Info = "juese", Bag = "beibao", Team = "zudui",
        Maxmap = "worldmap", NPCTALK = "renwu", Forge = "zb_zhuzao", Hanghui = "hanghui", FangChenMi = "fangchenmi",
        SHOUCANG = "shoucang", SHOUCANG_SH = "shoucangsh", New_Shang = "new_shangcheng", DayGift = "dayGift",
        huanying = "huanying", achievement = "chengjiu", Wing = "chibang", Email = "youjian", huifu = "huifu",
        pelMarBaoxiang = "pelmarbaoxiang", gaiming = "gaiming", trading = "jiaoyi", paiHangBang = "paihangbang",
        tiYanVip = "chengweivip", tiYanVipStart = "viptiyan", FuLi = "fuli", chargeDart = "yabiao",
        wangcheng = "wangchengzhengba", XingChen = "xingchen", TeMai = "temai", braveRoad = "yongzhezhilu",
        teamSQ = "teamsq", WAKUANG = "wakuang", CHAOJIJINGYAN = "chaojijingyan", CHAOJINEIGONG = "chaojineigong",
        ZHISHENGPING = "zhishengping", MoBaiChengZhu = "mobaichengzhu", HERO = "hero", JINENG = "jineng",
        RONGZHUANG = "rongzhuang", TUIJIAN = "tuijian", DARTAWARD = "dartaward", DARTSHIBAI = "dartshibai",
        TeJie = "tejie", PRAY = "pray", SUFFER = "suffer", DIYINPC = "diyinpc", VIPTISHI = "viptishi",
        ZHUANZHI = "zhuanzhi", YICHU = "yichu", TENMONEY = "tenmoney", QUANLI = "quanli", STRONG = "strong",
        HANGDARTAWARD = "hangdartaward", HANGBOSS = "hangboss", JIDOUWANCHENG = "jidouwancheng", HEFU = "hefu",
        TongTianTa = "TongTianTa", TongTianTaCheng = "TongTianTaCheng", TongTianTaChengGuan = "TongTianTaChengGuan",
        DAOJISHI = "daojishi", MONEYACTIVITY = "moneyactivity", TongTianTaShiBai = "TongTianTaShiBai",
        Richangfuben = "Richangfuben", ZuoQi = "zuoqi", SANGSHI = "sangshi", XIULUOCHEST = "xiuluochest",
        BOSSJIFEN = "bossjifen", GUANZHI = "guanzhi", SHENGWANG = "shengwang", YUANSHEN = "yuanshen",
        XINSHOUCHONG = "xinshouchong", ZHUANPAN = "zhuanpan", CHOUJIANG = "choujiang", XINGYUNDABAO = "xingyundabao",
        CZJIJIN = "czjijin", QUANMINBOSS = "quanminboss", BOSSSHOUSHA = "bossshousha", ZHENGFUZHILU = "zhengfuzhilu",
        XUANZEJIANGLI = "xuanzejiangli", LONGCHENG = "longcheng", LCzhangfang = "lczhangfang", LCshop = "lcshop",
        LCtaLou = "lctalou", LChuwei = "lchuwei", CHAOJIVIP = "chaojivip", GONGNENGZONGLAN = "gongnengzonglan",
        NVSHENG = "nvsheng", mobileChat = "mobileChat", REDBAG = "redbag", UseZhufuyou = "zhufuyou",
        SELECTGIFTAWARD = "SelectGiftAward", PassWordTwo = "PassWordTwo";
    // They are known, but no window opens under them.
    static constexpr Key  //
        KAIFUMUBIAO = "kaifumubiao",
        NEWACTIVITY = "newactivity", ZaixianAwad = "jiangli", bianqiang = "bianqiang", chongzhi = "meirichongzhi",
        qiri = "qiridenglu", huodong = "meirihuodong", SkillAlert = "xinjineng", FriendSQ = "haoyoushenqing",
        HCangku = "hcangku", Menulist = "zhukong", Role = "zuoshang", Task = "renwuyindao", Minmap = "xiaoditu",
        Chat = "liaotian", Petbox = "eudemon", RenwuAll = "renwuall", Equip = "equip", Skill = "skill",
        friend_ = "friend", PetList = "petlist", Petskill = "pet_skill", Petdetailed = "pet_detailed", Deal = "trad",
        Peteggpack = "peteggpack", TaskTrck = "tasktrck", CHENGZHANG = "chengzhang", Hotkey = "shortcuts_key",
        ZhenbaoHotkey = "zhenbaokey", BAOSHI = "baoshi", LIANJIN = "lianjin", ShangCheng = "shangcheng",
        soul = "mingyun", recoverPackage = "zhuangbeihuishou", shield = "hudun", gouhuo = "gouhuo",
        Npcgouhuo = "npcgouhuo", wareHouse = "cangku", firstRechatge = "shouci", weiduan = "weiduan",
        zhanshen = "zhanshen", addFireWood = "comp", donation = "juanxian", newbieopen = "xingongneng",
        shenlu = "shenlu", suishen = "suishen", dengjiyugao = "dengjiyugao", baozangduihuan = "baozangduihuan",
        GM = "GM", KAIFU = "kaifu", SkillGuaji = "guajiwakuang", VIPWAKUANG = "vipwakuang", PaoDian = "paodian",
        Prestige = "weiwang", WeiMing = "weiming", XINHERO = "xinhero", DAYGUAJI = "dayguaji", CHOSEHERO = "chosehero",
        Baitan = "baitan", WALLOW = "wallow", ShenLuYuLan = "ShenLuYuLan", TIGAI = "tigai", BanTanjilu = "baitanjulu",
        FENGCE = "fengce", ZHENBAOHE = "zhenbaohe", ZHENBAOSHUXING = "zhenbaoshuxing", ZONGGUAN = "zongguan",
        JIXURENWU = "jixurenwu", ZADAN = "btn_dan", ZHENBAOTISHI = "zhenbaotishi", SOLVANE = "solvane",
        COBREL = "cobrel", VMQ = "vmq", TENFRIEND = "tenfriend", HANGDARTSHIBAI = "hangdartshibai",
        HANGDARTCANJIA = "hangdartcanjia", HANGSHOUWEI = "hangshouwei", BuyMoney = "buymoney",
        WANZHENBAG = "wanzhenbag", GongNengTiShi = "GongNengTiShi", ZHENBAOJINENG = "ZhenBaoJiNeng",
        ZHENBAOHUODONG = "zhenbaohuodong", ZHENBAOBUJIAN = "zhenbaobujian", XUANSHANG = "xuanshang",
        NewLuDraShenDian = "NewLuDraShenDian", TongTianTaKeji = "TongTianTaKeji", TianFuXian = "TianFuXian",
        DiaoXiang = "DiaoXiang", TongTianTaFuzhu = "TongTianTaFuzhu", ShiZhuang = "shizhuang",
        RenWuKaiQi = "RenWuKaiQi", FengHao = "FengHao", Zbhecheng = "Zbhecheng", Tujianshangren = "Tujianshangren",
        Guanghuizhilu = "guanghuizhilu", Cangbaotu = "Cangbaotu", CangbaotuAward = "CangbaotuAward",
        BeastSoul = "BeastSoul", NpcXiuluo = "NpcXiuluo", NpcLongzang = "NpcLongzang", NpcBenyuan = "NpcBenyuan",
        NpcDabao = "NpcDabao", NpcZhadan = "NpcZhadan", NpcShijieBoss = "NpcShijieBoss",
        NpcShaluzhanc = "NpcShaluzhanc", NpcZhuabuyema = "NpcZhuabuyema", NpcXingChenXiLi = "NpcXingChenXiLi",
        NpcShouweiShendian = "NpcShouweiShendian", NpcChaoxuemijing = "NpcChaoxuemijing", YUNDUN = "dunpai",
        HONOR = "honor", SHIZHUANGARR = "shizhuangarr", CHENGHAOARR = "chenghaoarr",
        BEASTSOULPROMPT = "BEASTSOULPROMPT", TIANFU = "tianfu", NEWTIANFU = "newtianfu", XINHUODONG = "xinhuodong",
        XINHEFUHUODONG = "xinhefuhuodong", KUANGHUAN = "kuanghuan", kuangGong = "kuanggong", ZHANLING = "zhanling",
        LIANXUCHONGZHI2 = "lianxuchongzhi2", ZHUANXIANG = "zhuanxiang", mobileReceive = "mobileReceive",
        mobileNpcChuanSong = "mobileNpcChuanSong", mobileWaKuang = "mobileWaKuang",
        mobileOffLineReceive = "mobileOffLineReceive", mobileMeiRiBiZuo = "mobileLiveness",
        mobileHeCheng = "mobileHeCheng", ZHENBAOHECHENG = "zhenbaohecheng", HEFUCHONG = "hefuchong",
        TongTianTaSaoDang = "tongtiantasaodang", Zhiyin = "Zhiyin", Fengmoxiaoxi = "Fengmoxiaoxi",
        YinDaoPure = "YinDaoPure", LASTTRCKCOMPLETE = "LASTTRCKCOMPLETE", JIERI_SD = "jierishengdian";
};
