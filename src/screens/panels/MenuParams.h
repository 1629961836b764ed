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

    // The keys that the code names. Tables and servers name them as well, so they stay what they are.
    using Key = const char*;
    static constexpr Key
        KAIFUMUBIAO = "kaifumubiao",
        NEWACTIVITY = "newactivity", HUOYUE = "huoyuedu", OffLine = "offline", ZaixianAwad = "jiangli",
        bianqiang = "bianqiang", chongzhi = "meirichongzhi", NPCVIEW = "npc", qiri = "qiridenglu",
        huodong = "meirihuodong", otherInfo = "otherinfo", Baozang = "baozang", HeJiShiZhuang = "heji",
        SkillAlert = "xinjineng", Paimai = "paimaihang", Fuzhu = "shiqu", Friend = "haoyou",
        FriendSQ = "haoyoushenqing", HCangku = "hcangku", Menulist = "zhukong", Role = "zuoshang", Task = "renwuyindao",
        Minmap = "xiaoditu", Chat = "liaotian", Petbox = "eudemon", Info = "juese", RenwuAll = "renwuall",
        Equip = "equip", Bag = "beibao", Skill = "skill", friend_ = "friend", Team = "zudui", PetList = "petlist",
        Petskill = "pet_skill", Petdetailed = "pet_detailed", Deal = "trad", Peteggpack = "peteggpack",
        Maxmap = "worldmap", TaskTrck = "tasktrck", NPCTALK = "renwu", CHENGZHANG = "chengzhang",
        Hotkey = "shortcuts_key", ZhenbaoHotkey = "zhenbaokey", Forge = "zb_zhuzao", BAOSHI = "baoshi",
        LIANJIN = "lianjin", Hanghui = "hanghui", ShangCheng = "shangcheng", FangChenMi = "fangchenmi",
        SHOUCANG = "shoucang", SHOUCANG_SH = "shoucangsh", New_Shang = "new_shangcheng", DayGift = "dayGift",
        soul = "mingyun", recoverPackage = "zhuangbeihuishou", huanying = "huanying", achievement = "chengjiu",
        Wing = "chibang", Email = "youjian", shield = "hudun", gouhuo = "gouhuo", Npcgouhuo = "npcgouhuo",
        huifu = "huifu", pelMarBaoxiang = "pelmarbaoxiang", gaiming = "gaiming", wareHouse = "cangku",
        trading = "jiaoyi", paiHangBang = "paihangbang", tiYanVip = "chengweivip", tiYanVipStart = "viptiyan",
        firstRechatge = "shouci", FuLi = "fuli", chargeDart = "yabiao", weiduan = "weiduan", zhanshen = "zhanshen",
        wangcheng = "wangchengzhengba", XingChen = "xingchen", TeMai = "temai", addFireWood = "comp",
        braveRoad = "yongzhezhilu", donation = "juanxian", newbieopen = "xingongneng", shenlu = "shenlu",
        suishen = "suishen", dengjiyugao = "dengjiyugao", teamSQ = "teamsq", baozangduihuan = "baozangduihuan",
        GM = "GM", KAIFU = "kaifu", WAKUANG = "wakuang", SkillGuaji = "guajiwakuang", VIPWAKUANG = "vipwakuang",
        CHAOJIJINGYAN = "chaojijingyan", CHAOJINEIGONG = "chaojineigong", ZHISHENGPING = "zhishengping",
        MoBaiChengZhu = "mobaichengzhu", PaoDian = "paodian", Prestige = "weiwang", WeiMing = "weiming", HERO = "hero",
        XINHERO = "xinhero", JINENG = "jineng", RONGZHUANG = "rongzhuang", DAYGUAJI = "dayguaji",
        CHOSEHERO = "chosehero", TUIJIAN = "tuijian", DARTAWARD = "dartaward", DARTSHIBAI = "dartshibai",
        TeJie = "tejie", Baitan = "baitan", PRAY = "pray", WALLOW = "wallow", ShenLuYuLan = "ShenLuYuLan",
        TIGAI = "tigai", BanTanjilu = "baitanjulu", FENGCE = "fengce", SUFFER = "suffer", DIYINPC = "diyinpc",
        ZHENBAOHE = "zhenbaohe", ZHENBAOSHUXING = "zhenbaoshuxing", VIPTISHI = "viptishi", ZONGGUAN = "zongguan",
        JIXURENWU = "jixurenwu", ZHUANZHI = "zhuanzhi", ZADAN = "btn_dan", ZHENBAOTISHI = "zhenbaotishi",
        YICHU = "yichu", SOLVANE = "solvane", COBREL = "cobrel", VMQ = "vmq", TENFRIEND = "tenfriend",
        TENMONEY = "tenmoney", QUANLI = "quanli", STRONG = "strong", HANGDARTAWARD = "hangdartaward",
        HANGDARTSHIBAI = "hangdartshibai", HANGDARTCANJIA = "hangdartcanjia", HANGBOSS = "hangboss",
        HANGSHOUWEI = "hangshouwei", JIDOUWANCHENG = "jidouwancheng", HEFU = "hefu", BuyMoney = "buymoney",
        WANZHENBAG = "wanzhenbag", GongNengTiShi = "GongNengTiShi", ZHENBAOJINENG = "ZhenBaoJiNeng",
        ZHENBAOHUODONG = "zhenbaohuodong", ZHENBAOBUJIAN = "zhenbaobujian", XUANSHANG = "xuanshang",
        NewLuDraShenDian = "NewLuDraShenDian", TongTianTa = "TongTianTa", TongTianTaCheng = "TongTianTaCheng",
        TongTianTaChengGuan = "TongTianTaChengGuan", DAOJISHI = "daojishi", TongTianTaKeji = "TongTianTaKeji",
        MONEYACTIVITY = "moneyactivity", TianFuXian = "TianFuXian", DiaoXiang = "DiaoXiang",
        TongTianTaShiBai = "TongTianTaShiBai", TongTianTaFuzhu = "TongTianTaFuzhu", ShiZhuang = "shizhuang",
        RenWuKaiQi = "RenWuKaiQi", FengHao = "FengHao", Zbhecheng = "Zbhecheng", Richangfuben = "Richangfuben",
        Tujianshangren = "Tujianshangren", Guanghuizhilu = "guanghuizhilu", Cangbaotu = "Cangbaotu",
        CangbaotuAward = "CangbaotuAward", BeastSoul = "BeastSoul", ZuoQi = "zuoqi", NpcXiuluo = "NpcXiuluo",
        NpcLongzang = "NpcLongzang", NpcBenyuan = "NpcBenyuan", NpcDabao = "NpcDabao", NpcZhadan = "NpcZhadan",
        NpcShijieBoss = "NpcShijieBoss", NpcShaluzhanc = "NpcShaluzhanc", NpcZhuabuyema = "NpcZhuabuyema",
        NpcXingChenXiLi = "NpcXingChenXiLi", NpcShouweiShendian = "NpcShouweiShendian",
        NpcChaoxuemijing = "NpcChaoxuemijing", YUNDUN = "dunpai", HONOR = "honor", SHIZHUANGARR = "shizhuangarr",
        SANGSHI = "sangshi", CHENGHAOARR = "chenghaoarr", XIULUOCHEST = "xiuluochest",
        BEASTSOULPROMPT = "BEASTSOULPROMPT", TIANFU = "tianfu", NEWTIANFU = "newtianfu", BOSSJIFEN = "bossjifen",
        GUANZHI = "guanzhi", SHENGWANG = "shengwang", YUANSHEN = "yuanshen", XINHUODONG = "xinhuodong",
        XINHEFUHUODONG = "xinhefuhuodong", XINSHOUCHONG = "xinshouchong", KUANGHUAN = "kuanghuan",
        ZHUANPAN = "zhuanpan", CHOUJIANG = "choujiang", kuangGong = "kuanggong", ZHANLING = "zhanling",
        XINGYUNDABAO = "xingyundabao", CZJIJIN = "czjijin", QUANMINBOSS = "quanminboss", BOSSSHOUSHA = "bossshousha",
        LIANXUCHONGZHI2 = "lianxuchongzhi2", ZHENGFUZHILU = "zhengfuzhilu", XUANZEJIANGLI = "xuanzejiangli",
        LONGCHENG = "longcheng", LCzhangfang = "lczhangfang", LCshop = "lcshop", LCtaLou = "lctalou",
        LChuwei = "lchuwei", CHAOJIVIP = "chaojivip", GONGNENGZONGLAN = "gongnengzonglan", NVSHENG = "nvsheng",
        ZHUANXIANG = "zhuanxiang", mobileReceive = "mobileReceive", mobileNpcChuanSong = "mobileNpcChuanSong",
        mobileChat = "mobileChat", mobileWaKuang = "mobileWaKuang", mobileOffLineReceive = "mobileOffLineReceive",
        mobileMeiRiBiZuo = "mobileLiveness", mobileHeCheng = "mobileHeCheng", REDBAG = "redbag",
        ZHENBAOHECHENG = "zhenbaohecheng", HEFUCHONG = "hefuchong", TongTianTaSaoDang = "tongtiantasaodang",
        Zhiyin = "Zhiyin", Fengmoxiaoxi = "Fengmoxiaoxi", UseZhufuyou = "zhufuyou", YinDaoPure = "YinDaoPure",
        SELECTGIFTAWARD = "SelectGiftAward", LASTTRCKCOMPLETE = "LASTTRCKCOMPLETE", PassWordTwo = "PassWordTwo",
        JIERI_SD = "jierishengdian";
};
