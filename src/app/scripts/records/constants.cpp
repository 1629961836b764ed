// Constants of scripts. For example Definitions.ITEM is the name of the table "item", MenuParams.Bag the key of the
// window "beibao", and EqConst.RING the part 4 of the equipment.
#include "base/number.h"
#include "base/text.h"
#include "config/Bug.h"
#include "gamedata/ErrorUtil.h"
#include "script/Offer.h"

namespace {

// Turns compact tables of text into named values that scripts can read, and offers text formats
// and the functions for bug reports beside them. The work happens while the static objects are
// initialised: each row of constants is split at its spaces, constantOf turns each text into a
// number, a text or a list, and offerConstant offers the result under the class name, a dot and
// the constant's name. Text formats take the same route, except that their font is looked up only
// when a format is asked for. Both tables must stand above the initialisers that walk through
// them.
struct Constants {
    // The part of the name before the dot. It is a std::string and not a view, because the full
    // name is built with `+`, which joins a std::string to literals and other strings.
    std::string className;
    // Texts whose constants have the same name in capital letters: "item" is the constant ITEM.
    std::string_view inCapitals;
    // Constants as NAME=VALUE. A value that begins with a digit is a number, and commas separate the items of a list.
    // NAME alone is a constant whose value is its name.
    std::string_view others;
};

// The round buttons that notify the player, as in `SendEvent("zhutishi", MZhuTishi3D.Friend)`.
constexpr std::string_view prompts =
    "Jiaoyi=0 Friend=1 Siliao=2 Rubang=3 Youjian=4 Zhudui=5 Jingyan=6 hongbao=7 xuanshang=8 vip=10 yaoyiyao=11 "
    "tequan=12 guanghui=13 shezhi=14 scred=15 ybzhuan=16 boosmap=17 lvlgift=18 herolvlgift=19 dayGift=20 herozh=21 "
    "neigong=22 zhishenping=23 TeamChat=30";
// Spaces separate the constants, so neither a name nor a value can contain one. The compiler joins
// neighbouring literals without adding anything, so a line must end in a space unless the next
// line continues the same list, as in sifanskill, where "431000104," is followed by "431000105".
// Names keep their case: MapUtil.MAP_TOLVEK is 42002 but MapUtil.Map_TOLVEK is 21800. A class may
// have several rows, as GlobalVar does, and their constants end up under the same prefix.
const Constants constants[] = {
    {"MZhuTishi3D", "", prompts},
    {"MZhuTishi3DS", "", prompts},
    {"Definitions",
     "effect lizidata scene robot drop toast item prop skill bloodline state suit mounts newdialog goal equip guard "
     "soul soul_exchange map_tips skill_effect skill_up signed promote mystrong strong newbie skill_desc sundry "
     "equip_shield shield_level scene_boss question escort elite random title treasure mall activity_gift activity "
     "lianzhao post transmigration translate_limit buy_exp yellow gamegift activity_hefu xiaotishi tongguan xinshi "
     "league_battle activity_info sign_in recharge_everyday other_activity fighting_exp lucky_award award_show "
     "backstage_recharge right_button_open recharge_bag zaxiang offline kill_boss cheap_buy lianxu_chognzhi "
     "consume_rank worship_hero cheap_gift backstage equip_lianti new_title equip_illustrations "
     "equip_illustrations_refine equip_illustrations_level equip_illustrations_inherit union score_store andian "
     "jifen_random goal_award xilian lunhui cszb back_gaosheng back_baozang qiling yjbaozang",
     "VIP realm part_refine pet_quality pet_level pet_zhuanzhi pet_skill pet_trans equip_seal fight_sundry duplicate "
     "loop_award battle league back hook_desc achievement shield scene_elite buy_exp shenlu script loop_boss "
     "activity_dbqb activity_swy title_point activity_hssr paodian boss_point weiwang create_fujuese gouhuo_task "
     "ERROR=client_error LANG=client_lang PRO_ROBOT=grass CHANGE=change_career TOUHUISHOU=toulu_huishou "
     "HUOYUE=active_info SYSTEMOPEN=system_open DuplicatePoint=scriptpach SkillProp=skill_prop Evalution=evalution "
     "TROUTINE=t_routine RBRACE=t_branch TTRUCK=t_truck GONGFUKING=gongfu_king TLOOP=t_loop TEscort=t_escort "
     "MONSTER=monstertype SCENCE_effect=scene_effect FaceHead=face_head ForgeHc=foundry Wing=wing_level "
     "Eqlvlsuit=equiplvl_suit medal=achievement_award Shop=shop Shoping=shoping Token=token Entrust=entrust "
     "duihuan=mall kaohuo=toast smmall=sm_mall Downlvl=down_level Language=language_client newBieopen=newdialog "
     "shenLuJiaCheng=shenlu_ex changDui=change TaFang=new_tafang TaFangYinDao=new_tafang_yindao Baoduihuan=exchange "
     "SHANGCHENG=mall mobaichengzhu=activity_worship LEAGUETAFABG=league_tafang LEAGUEBUILD=league_build "
     "levelsuit=level_suit KLMEN=klmen_scene kfbattle=kf_battle SHIZHUANG=clothes GUOZHANDENGJI=guojia Fetter=fetter "
     "BattleDrum=league_zhangu NEWTalent=new_talent SUPERDAN=super_dan "
     "EQUIP_ILLUSTRATIONS_GONGMING=equip_illustrations_resonance"},
    {"NewZuoShang", "",
     "Longyu=10011 Longlin=10012 LongJin=10016 LongDan=10017 LongWen=10020 Chibang=10014 Guanzhi=10015 ShengWan=10018 "
     "ShenShi=10019 ZhanQi=10029 BaoWuArr=10011,10012,10016,10017,10020"},
    {"ActivityControl", "", "jieRiType=7 YunGou=801 BossShou=802 ActType13=803 godtype=805 yqstype=804"},
    {"KaiFuMubiao", "", "dataArr=11010,11001"},
    {"GlobalVar", "", "LUA_FACEID_SEVEN=1002 LUA_FACEID_SIGNED=1003 LUA_FACEID_JINRISHOUCHONG=1008"},
    {"AnimalSonudControl", "", "LoadBody=1 Move=2 Attack=3 HURT=4 DIED=5"},
    {"Hconst", "", "Typenone=0 TypeAdd=1 Typefirend=2 Typefight=3"},
    {"ShenZhuangControl", "", "QilingItemId=250310090"},
    {"ChiyaoControl", "",
     "AddHp=blood_magic AddHpBao=blood_gift AddHeroHP=hero_blood_magic AddHeroBao=hero_blood_gift"},
    {"MenuParams",
     "kaifumubiao newactivity chengzhang baoshi lianjin shoucang kaifu wakuang vipwakuang chaojijingyan chaojineigong "
     "zhishengping hero xinhero jineng rongzhuang dayguaji chosehero tuijian dartaward dartshibai pray wallow tigai "
     "fengce suffer diyinpc zhenbaohe zhenbaoshuxing viptishi zongguan jixurenwu zhuanzhi zhenbaotishi yichu solvane "
     "cobrel vmq tenfriend tenmoney quanli strong hangdartaward hangdartshibai hangdartcanjia hangboss hangshouwei "
     "jidouwancheng hefu wanzhenbag ZhenBaoJiNeng zhenbaohuodong zhenbaobujian xuanshang daojishi moneyactivity honor "
     "shizhuangarr sangshi chenghaoarr xiuluochest tianfu newtianfu bossjifen guanzhi shengwang yuanshen xinhuodong "
     "xinhefuhuodong xinshouchong kuanghuan zhuanpan choujiang zhanling xingyundabao czjijin quanminboss bossshousha "
     "lianxuchongzhi2 zhengfuzhilu xuanzejiangli longcheng chaojivip gongnengzonglan nvsheng zhuanxiang redbag "
     "zhenbaohecheng hefuchong SelectGiftAward",
     "bianqiang friend huanying gouhuo huifu gaiming weiduan zhanshen shenlu suishen dengjiyugao baozangduihuan GM "
     "ShenLuYuLan GongNengTiShi NewLuDraShenDian TongTianTa TongTianTaCheng TongTianTaChengGuan TongTianTaKeji "
     "TianFuXian DiaoXiang TongTianTaShiBai TongTianTaFuzhu RenWuKaiQi FengHao Zbhecheng Richangfuben Tujianshangren "
     "Cangbaotu CangbaotuAward BeastSoul NpcXiuluo NpcLongzang NpcBenyuan NpcDabao NpcZhadan NpcShijieBoss "
     "NpcShaluzhanc NpcZhuabuyema NpcXingChenXiLi NpcShouweiShendian NpcChaoxuemijing BEASTSOULPROMPT mobileReceive "
     "mobileNpcChuanSong mobileChat mobileWaKuang mobileOffLineReceive mobileHeCheng Zhiyin Fengmoxiaoxi YinDaoPure "
     "LASTTRCKCOMPLETE PassWordTwo HUOYUE=huoyuedu OffLine=offline ZaixianAwad=jiangli chongzhi=meirichongzhi "
     "NPCVIEW=npc qiri=qiridenglu huodong=meirihuodong otherInfo=otherinfo Baozang=baozang HeJiShiZhuang=heji "
     "SkillAlert=xinjineng Paimai=paimaihang Fuzhu=shiqu Friend=haoyou FriendSQ=haoyoushenqing HCangku=hcangku "
     "Menulist=zhukong Role=zuoshang Task=renwuyindao Minmap=xiaoditu Chat=liaotian Petbox=eudemon Info=juese "
     "RenwuAll=renwuall Equip=equip Bag=beibao Skill=skill Team=zudui PetList=petlist Petskill=pet_skill "
     "Petdetailed=pet_detailed Deal=trad Peteggpack=peteggpack Maxmap=worldmap TaskTrck=tasktrck NPCTALK=renwu "
     "Hotkey=shortcuts_key ZhenbaoHotkey=zhenbaokey Forge=zb_zhuzao Hanghui=hanghui ShangCheng=shangcheng "
     "FangChenMi=fangchenmi SHOUCANG_SH=shoucangsh New_Shang=new_shangcheng DayGift=dayGift soul=mingyun "
     "recoverPackage=zhuangbeihuishou achievement=chengjiu Wing=chibang Email=youjian shield=hudun "
     "Npcgouhuo=npcgouhuo pelMarBaoxiang=pelmarbaoxiang wareHouse=cangku trading=jiaoyi paiHangBang=paihangbang "
     "tiYanVip=chengweivip tiYanVipStart=viptiyan firstRechatge=shouci FuLi=fuli chargeDart=yabiao "
     "wangcheng=wangchengzhengba XingChen=xingchen TeMai=temai addFireWood=comp braveRoad=yongzhezhilu "
     "donation=juanxian newbieopen=xingongneng teamSQ=teamsq SkillGuaji=guajiwakuang MoBaiChengZhu=mobaichengzhu "
     "PaoDian=paodian Prestige=weiwang WeiMing=weiming TeJie=tejie Baitan=baitan BanTanjilu=baitanjulu ZADAN=btn_dan "
     "BuyMoney=buymoney ShiZhuang=shizhuang Guanghuizhilu=guanghuizhilu ZuoQi=zuoqi YUNDUN=dunpai kuangGong=kuanggong "
     "LCzhangfang=lczhangfang LCshop=lcshop LCtaLou=lctalou LChuwei=lchuwei mobileMeiRiBiZuo=mobileLiveness "
     "TongTianTaSaoDang=tongtiantasaodang UseZhufuyou=zhufuyou JIERI_SD=jierishengdian"},
    {"GlobalVar", "",
     "NeiMaxNum=10 DartTaskId=710000001 LUA_FULIDATING_DATA=1000 LUA_FACEID_ONLINE=1004 LUA_FACEID_LEVEL=1006 "
     "LUA_INITYOUSHANGBTNDATA=1111 LUA_KAIFUOPEND=2000 LUA_HEFUDATA=3000 LUA_TongTianTa=20000 "
     "LUA_TongTianTaAward=20001 LUA_ACTIVITY=8000,8100,9999,29999,10999"},
    {"MapUtil", "",
     "MAP_DUPLICATE=2 MAP_WAR=3 MAP_FACTION=4 "
     "MAP_KELUMEN=20701 MAP_FENGMO=20900 MAP_TASKFENGMO=20800 Map_TOLVEK=21800 MAP_GARDEN=50100 MAP_WAR_PKS=30100 "
     "MAP_WAR_TWO_S=30800 MAP_WAR_TWO=42000 MAP_WAR_TWO_M=30300 MAP_ADVENTURE=833 MAP_CAVEDEMON=31100 "
     "MAP_BENZHEN=34000 MAP_KUAZHEN=340001 MAP_WULIN=30400 MAP_RUQIN=30200 MAP_MOFANG=30501 MAP_MOFANGBOSS=30511 "
     "MAP_MOFANGSHI=30510 MAP_XIULUO=24301 MAP_SHENWEI=11600 MAP_TOLVEK=42002 MAP_KUATOLVEK=42003 MAP_HETOLVEK=42003 "
     "MAP_HONOURWANG=42003 MAP_TOLVEK_B=10800 MAP_LONGCHENG=13700 MAP_WAKUANG=16003 MAP_VIPWAKUANG=16002 "
     "MAP_DRAVECUN=10203 MAP_JIANGSHI=35000 MAP_LONGZANG=12800 MAP_KFBOSS=31300 MAP_JIALAN=17200 "
     "MAP_BENYUAN_MIN=11300 MAP_BENYUAN_MAX=11309 MAP_XIULUO_MIN=12300 MAP_XIULUO_MAX=12305 MAP_LUDRA_MIN=19700 "
     "MAP_LUDRA_MAX=19706 MAP_BOSSZHIJIA_MIN=13000 MAP_BOSSZHIJIA_MAX=13002 MAP_DUOBAO=30100 MAP_MIZHEN_MIN=30501 "
     "MAP_MIZHEN_MAX=30511 MAP_ZHENGFENG=30400 MAP_SHOUWEI=23700 MAP_SHOUWEIDD=23700 MAP_ZHADAN=30900 "
     "MAP_XINGCHEN=12900 MAP_SHIJIEBOSS=31000 MAP_SHALU_MIN=30800 MAP_SHALU_MAX=30804 MAP_DABAO_MIN=10900 "
     "MAP_DABAO_MAX=10902 MAP_WEIZHIANDIAN=10900 MAP_ZHUANSHENG_MIN=19800 MAP_ZHUANSHENG_MAX=19806 "
     "MAP_JIDOUBOSS=11900 MAP_HFJIDOU=11901 MAP_SHOUREN=11800 MAP_TONGTIAN=19900 MAP_CANGBAOTU=21001 HeroMapId=10102 "
     "MAP_PELMAR=13600 Map_BIRNAL=13500 Map_QUNMO=31100 Map_AI1v1=24400 MAP_HANGHUIBOSS=23600 MAP_BAOSHISHOP=11205 "
     "Map_SangShi=30600 Map_1v1=30601 Map_LCZC=36000 Map_WKTTT=19400 MAP_LONGZANGALL=12800,12801,12802 "
     "MAP_JIALANALL=17200,17201,17202 MAP_TIANKONG=17100,17101,17102,17103,17104 "
     "Map_HANGHUIbsArr=23601,23602,23603,23604,23605 gerenfubenArr=20600,20200,20300,20400,20500,20700,21800 "
     "FengMoArr=20901,20900,20800,20801"},
    {"Player", "",
     "ACTION_AUTO=0 ACTION_VIEW=1 ACTION_KILL=2 ACTION_FOLLOW=3 ACTION_LOOK=4 ACTION_PICK=5 ACTION_PRODUCE=8 "
     "ACTION_Hook=9 ACTION_DRAT=10 ACTION_PICKHERO=11 ACTION_ENDHOOK=12"},
    {"Thing", "", "DIS_DEFAULT=0 DIS_SERVER=1 DIS_CLIENT=2"},
    {"MulitBody", "", "YING=0 BODY=1 WUQI=2 CHIB=3 ZUOJI=4 TOU=5 DUNPAI=6 DOULI=7"},
    {"ZiDongZhanDou3DView", "", "xunlu=zidongxunlu zhandou=zidongzhandou"},
    {"ItemConst", "",
     "EQUIP=1 PROPS=2 GEM=3 SKILL=4 MONSTER=5 MOUNTS=6 PET=7 NPC=8 DIAOXIANG=9 YUANS=15 Produce=509 AnimalSkill=491 "
     "YB=1 EXP=5 moreType=509,491 Flycid=210200085 Item_Gongjian=250300053 Item_fashen=250300054 "
     "ZhuanshengMin=210200103 ZhuanshengMax=210200104 H_ZhuanMin=210200170 H_ZhuanMax=210200171 Fubenjuan=210200102 "
     "Zhuanshenitem=250300052 WaBaoLing=210200113 ZhuanZhiling=210200063 zhuanZhiling=zhuanzhi Gaiming=210200075 "
     "ZhenqiId=210200127 Fuhuo=210200114 hanghuizijin=210200140 hanghuizijin1=210200360 hanghuigongxian=210200141 "
     "CHESTID=21 FengMoItemMin=210200120 FengMoItemMax=210200122 HTKS=250300078 JGS=250300200 lintoken=210200074 "
     "LABA=250300210 LUDRAJUANZHOU=250300051 BENYUAN=210200164 CHUANSONG_CID=210200010 RandomCS_CID=210200011 "
     "WanNianXueShuang_CID=210200003 WanNianXueShuangBao_CID=210200004 xinyaoshui=210200149 YBjuan=210210576 "
     "shenCiFu=250300003 YaoQianshu=210210578 LOCK=1000 KAI=1001 TQ=1002 TEQUAN=2000 VIP=3000 GOUHUOID=17,18 "
     "BAOSHIID=210201597,210201598,210201599,210201600,210201601"},
    {"EqConst", "",
     "WEAPON=1 CLOTHING=2 HEAD=3 RING=4 SHOES=5 SHOUZHUO=6 TROUSERS=8 NECK=8 TRINKET=10 MEDAL=12 SHIZ=13 WING=14 "
     "Mounts=15 XIEFU=15 HUNZHU=16 DUNPAI=17 BAOSHI=18 XUNZHANG=19 HUDUN=24 SHENJIA=29 HUANWU=30 NEWEQ=41 "
     "endIndex=51 ZUOQI=52 PMBAOZHU=53 wingPart=54 DOULI=62 LUNHUIEND=76"},
    {"SequenceUtil", "",
     "sBody=10000 sBody1=10100 sBody2=10200 sZhanShen=11000 sZhenbao=11000 hunshi=12000 nyBody=13000 nybaoshi=14000 "
     "tejie=15000 shizhuang=16000 YuanXQ=17000 sBag=20000 hunshicang=21000 sLinShiBag=22000 sCangKu=30000 "
     "sbaozang=39000 sHotkey=40000 sSangShiBody=40000 sSangShiBag=50000 sTrading=60000 sOtherTrading=65000 "
     "YuanBag=90000 shcCangku=500000 funSeqArr=10000,10100,10200"},
    {"ColorUtil", "",
     "WHITE=0xFFFFFF GREEN=0x82E895 BLUE=0x0080FF RED=0xFF0000 ORANGE=0xFF8040 COLOR1=0xDCD9C3 COLOR2=0x55E714 "
     "COLOR3=0x0DECFC COLOR4=0xF40AFD COLOR5=0xFD820A COLOR6=0xFECB01"},
    {"AnKind", "",
     "T_THING=1 T_EFFECT=8 T_EXIT=9 B_SUPER=1 B_ELITE=2 B_ELITE_EX=3 B_FBBOSS=4 B_BLUESHOUHU=8 b_BEASTSOUL=8 "
     "B_REDSHOUHU=9 B_SHOUHU=10 B_KUILEI=11 B_TolVek=12 B_KuangGong=999"},
    {"AnCategory", "",
     "SkillEff=skilleff DIAOLUO=diaoluo UITITLE=uititle MOTION=motion WEPON=wepon SkillSelect=skillselect xuan vip "
     "diansuo MESH=1 ANIM=2 TEX=3 type=,.mesh,.anim,.png BODYNAME=body,head,arm,leg,wepon "
     "userLib=man1,man1,man2,man3,man4 jxrArr=effect,neiguan"},
    {"MoneyUtil", "",
     "AllMoney=0 Yuanbao=1 YuanBaoBind=1 Money=4 MoneyBind=4 JIFEN=6 HanghuiMoney=7 Gongxian=8 EqJiFen=16 LCjifen=17 "
     "LOngChengB=17 XMJZ=18 RONGYAOBI=31"},
    {"StateVO", "",
     "UPGRADE=1001 EXP_15=105 NJKH=20 WFWL=21 TC=22 PROTECT=25 REMIT=26 XIE_MO=27 HOOK=29 VIP1=172 VIP2=173 VIP3=174 "
     "VIP4=175 VIP5=176 VIP6=177 VIP7=178 VIP8=179 VIP9=180 VIP_EXPE=127 XIAOJINGLING=129 VIPBUFF=151 "
     "VIP=172,173,174,175,176,177,178,179,180"},
    {"StateUtil", "",
     "SHIHUA=1 YUNXUAN=2 HUO=4 MIANKONG=5 HD=8 FANGYU=9 LONG_ZHANLING=10 DU=14 DU1=15 FAZHEN=23 HUI=28 DUOBAO=29 "
     "YING=35 FURY=38 JIANSU=43 BINGDONG=53 JIANSUALL=62 LieHuo=108 ZHURI=109 VIP_EXPE=127 "
     "LongCid=210,211,212,213,214,215,12 LongBuff=21000009,21100001,21200001,21300001,21400001,21500001"},
    {"TaskDataManager", "", "teshuTask=100000102"},
    {"TaskConfig", "",
     "ADD=0 TFN_LOOP=t_loop upDateEquip=equip yingxiong tafang "
     "TASK_FILE_NAME=,t_truck,t_branch,t_routine,t_client,t_loop,t_zhixian,t_escort,t_xx,new_client_tafang"},
    {"SkillConst", "",
     "KangJu=41200007 DIYULEIGUANG=421000005 FTLZ=42100027 SOUL_FIRE_SPELL=431000001 HYPER_SOUL_FIRE_SPELL=431000101 "
     "HYPER_MULTI_FIXED_CURSE=431000110 ZHAOHUANSHU=431000103 Animal_skill=491000001 BeiDongSkill=5 "
     "BaseAttack=411000105,411000005,411000001 BUFFAttack=411000106,411000006,411000008,411000108 "
     "LineSkill=411000005,411000105,411000001,421000006,421000106,411000011,411000111,411000006,411000106 "
     "zhanshiarr=411000003,411000005,411000001 "
     "noSendarr=411000007,411000107,421000010,411000010,411000110 "
     "FunBasearr=411000005,421000002,431000001,411000105,421000102,431000101 "
     "sifanskill=421000003,421000010,421000103,421000110,431000003,431000005,431000004,431000011,431000103,431000104,"
     "431000105,431000111"},
    {"DateUtil", "",
     "GONGCHENG_SORT=19 JIZHANBOSS_SORT=999 SANG_SI=26 KFJIDOU=27 JIALAN=28 HEJIDOU=29 KUAFUYUANZ=31 PMARBAOZANG=35 "
     "RongLong=58 arrM=31,28,31,30,31,30,31,31,30,31,30,31"},
    {"ItemUtil", "", "AnimalSkill=491 ItemHpMpType=2"},
    {"GameStatic", "",
     "tejie_jichu=105000101 DaoJiShi=1 DU=2 ShuGuai=3 OVER=4 DIYI=5 DIED=6 TOLVEK_VIEW=1 RULE_VIEW=2 "
     "shangChengMaxye=4 ZhiShen=14 kuafuId=31300 KuaMinId=17500 bossteShu=4 partArr=16,17,18,19,20,21,22,23 "
     "XING_CC=7,8,9,10,11 gerenIdrr=22000,23500 vipgerenIdrr=23800,23900,24000,24100,24200 "
     "SysTem=xiyou,jingdian,kuafu NEIGONG=0 TIANFU=1 ZHUANSHENG=2 ZHANQI=3 JINGMAI=4 JINENG=5 TUPO=6 LONGYU=7 "
     "LONGLIN=8 LONGJING=9 LONGDAN=10 LONGWEN=11 DUANZAO=12 LIANJIN=13 BAOSHI=14 DAZAO=15 SHENSHI=16 CHIBANG=17 "
     "DAMO=18 ZUOQI=19 GUANZHI=20 XUNZHANG=21 SHENGWANG=22 SHOUCANG=23"},
    {"UpdateConfig", "",
     "ADD=0 DEL=1 CHANGE=2 SRC_Defaut=0 SRC_Buy=10 SRC_Refine=20 SRC_Merge=21 SRC_Embed=22 SRC_Unload=23 SRC_Split=24 "
     "SRC_Into=25 SRC_PickUp=30 SRC_Gift=40 SRC_Chest=41 SRC_Email=50 SRC_Task=60 SRC_Deal=70 SRC_Welfare=80 "
     "SRC_Question=90 SRC_Duplicate=93 SRC_Price=100 SRC_PetFight=101 SRC_Competition=102 SRC_YunBiao_SUSS=110 "
     "SRC_YunBiao_FAIL=111 SRC_YunBiao=112 SRC_YunBiao_KC=113 SRC_YunBiao_JBHD=114 TYPE_Thing=0 TYPE_Money=1 "
     "TYPE_Exp=2 TYPE_Pet=3 TYPE_Reputation=4 TYPE_Competition=5 MONEY_Tong=1 MONEY_LiQuan=2 MONEY_YuanBao=3"},
    {"Soundconfig", "",
     "wakuang chuansong fly incangku gnopen buy regok zhengli shiqu zhuansheng lingjiang jihuo qiandao shengjiok "
     "shengjierr regerr huishou close lvlup=shengji addhp die bodyclick=bodyClick attack eqClick proclick open "
     "hpclick tabclick taskClick=taskclick"},
    {"ConnectEvent", "",
     "CONNECTTED=connected M_CONNECTTED=mConnected CONNECTION_ERROR=connectError CONNECTPING=connectping "
     "USER_ENTER=userEnter RET_ROLE_LIST=retRoleList LINE_SELECTED=lineSelected ROLE_SELECTED=roleSelected "
     "ROLE_SELECTED_ERROR=roleSelectedError ROLE_CREATE_ERROR=roleCreateError LINE_LIST=lineList"},
    {"PayEvents", "",
     "PAY_INIT=PayInit PAY_LOGIN=PayLogin PAY_CLIENT=PAY_Client PAY_RENZHENG=PAY_RenZheng PAY_LOGOUT=PayLogout "
     "PAY_EXIT=PayExit PAY_REG=PayRegist PAY_LOGGAME=PayLogGame PAY_REGGAME=PayRegGame PAY_NEWROLE=PayNewRole "
     "PAY_UPDATEUSER=PayUpdateUser PAY_ISVISIT=PayIsVisit"},
    {"GLTouchEvent", "", "TOUCH_BEGIN=touchBegin TOUCH_TAB=touchTap TOUCH_END=touchEnd TOUCH_MOVE=touchMove"},
    {"ChatUtil", "",
     "All=0 WORLD=1 FAMILY=2 TEAM=3 NEAR=4 PRIVATE=5 ZHENGYING=6 ALLZHENYING=7 VOICE=8 "
     "SendCmd=401000,401001,401003,401004,401007,401005,401006"},
    {"ChatFaceUtil", "",
     "Smileys_Names=/00,/01,/02,/03,/04,/05,/06,/07,/08,/09,/10,/11,/12,/13,/14,/15,/16,/17,/18,/19,/20,/21,/22,/23"},
    {"TooTipsUtil", "", "zhenYingNameArr=无,朱雀,青龙"},
    {"FiltersConfig", "",
     "CHAT_FILTER=0x000000,2,3,3,6 TASK_TRACK=0x000000,1,2,2,5 NPC_TALK=0x000000,1,1,1,1 "
     "TAKE_NPC_TASK=0x000000,1,2,2,5 TASK_SHOWINFO=0xFF5B00,2,3,2,6"},
    {"ItemDataManager", "", "XingChenPartArr=15,17,18,16,12 HotKeyPro1=13 HotKeyPro2=14"},
    {"ToolConst", "", "oneLevelWing=103201400 medal=103001401 achievementButton=100300"},
    {"AssetsName", "",
     "but_tip=png.comp.btn.btn_tips vScrollBarSkin=png.comp.vscroll.vscroll packitembgskin=png.comp.gezi_beibao1 "
     "bigpackitembgskin=png.comp.gezi_beibao1 bigpack_60=png.comp.gezi_60 mobliebgskin=png.comp.gezi_x1 "
     "bigpackitembgskinZi=png.comp.gezi_beibao1 itembindskin=png.comp.lock TipsbgSkin=png.comp.tipsdi "
     "TipsRegxing=png.comp.xing1 TipsRegxingdi=png.comp.xing2 Tipsxing=png.comp.tipsxing "
     "Tipsxingdi=png.comp.tipsxing1 Tipsxian=png.comp.tipsxian Tipshui=png.comp.tipsxinghui "
     "TipsReghui=png.comp.xing3 lvlup=shengjitexiao Npc_gantanhao=npc_gantanhao Npc_select=npcSelect "
     "An_select=anSelect Npc_wenhao=npc_wenhao Bag=png.comp.gezi_beibao1 btn_okSkin=png.comp.btn.btn_tongyong2 "
     "btn_cancelSkin=png.comp.btn.btn_tongyong3"},
    {"UserGNControl", "",
     "ADDfriend=0 LOOK=1 TALK=2 FLLOW=3 Team=4 DelFriend=5 Delblack=6 AddBlack=7 COPYname=8 Jiaoyi=9 DelConFriend=10 "
     "T_team=17 T_DuiZhang=18 L_renMing=19 L_xie=20 L_yijiao=21"},
    {"MobileOtherView", "",
     "ZHUANRANG=11 TISHENGZHANGLAO=12 TISHENGFUHUIZHANG=13 TICHUHANGHUI=14 JIANGDIZHANGLAO=15 JIANGDICHENGYUAN=16"},
    {"TeamDataControl", "", "TeamNone=0 TeamUser=1 TeamLeader=2 AGREE_INVITE=0 AGREE_APPLY=1"},
    {"TipsButView", "",
     "USEPRO=1 FORGE=2 ZHULING=3 SHENGJI=4 ZHUANGBEI=5 XIEXIA=6 CHAFEN=7 XUANYAO=8 CUIHUI=9 DIUQI=10 CUNRU=11 QUCHU=12 "
     "butNameArr=,使用,强化,注灵,升级,装备,卸下,拆分,展示,摧毁,丢弃,存入,取出"},
    {"NpcTalkUtil", "",
     "TypeTask=0 TypeShop=1 TypeTalk=2 TypeHecheng=3 Typefly=4 TypeFuben=5 TypeRichang=6 TtpeShouji=7 "
     "TypePaimai=8 TypeCangku=10 TypeChargeDart=11 TyperBusinessman=20 TypeRoast=22 Typeshenmi=23 "
     "TypeShangcheng=24 TypeDonation=25 TypeMoBaiChengZhu=29 TypeHuiShou=30 TypeNewLuDra=35 "
     "TypeKuaFuDouZhan=36 TypeKuaFuBoss=37 TypeKuaFu3V3=38 TypeGuanLi=61 TypeZhangFang=62 TypeShangren=63 "
     "TypeTaLou=64 TypeHuWei=65 Typeloop=150 TypeChuansong=200 TypeBaoShi=204 TypeShenMiShop=205 "
     "TypeZhenYing=206 TypeWuLin=207 TypeDuoBao=208 TypePKKing=208 TypeBossZhiJia=211 TypeCangBao=212 "
     "TypeFengMo=214 TypePMbaoxiang=221 TypeBaoxiang=298 Typexiuluo=299 TypeShenWei=300 TypeDabao=304 "
     "TypeHUIFU=313 TypeKuangGong=314 TypePickHero=332 TypeMoZu=340 TypeBossZhiJia1=350 TypeBossZhiJia2=351 "
     "TypeZhuanSheng=352 TypeAnDian=353 TypeMofang=354 TypeMofangBoss=355 TypeKuPao=356 TypeShouRen=357 "
     "TypeQilongzhu=358 TypeHeiShiShangRen=359 TypeTolVeKTask=360 TypeKeLuMen=361 TypePaodian=362 "
     "TypePrestige=364 TypeKuangShiDuiHuan=365 TypeWakuang=366 TypeZhenbaoChuan=368 TypeZhenbaoHe=369 "
     "TypeZongGuan=371 TypeHangYabiao=372 TypeHangShouWei=374 TypeJiangShi=375 TypeApplyTolvek=377 "
     "TypeJiDouBoss=378 TypeDraVeCun=379 TypeDiaoXiang=381 TypeDiaoXiangShou=382 TypeKuangDong=383 "
     "TypeHuangGong=384 TypeZhenBaoHE1=385 TypeShourengu=386 TypeXuanShang=387 TypeTongTianTa=388 "
     "TypeShaluzhanc=390 TypeBuzhuoyema=391 TypeZhadan=392 TypeXingchenxili=393 TypeShouweishendian=394 "
     "TypeShijieBoss=395 TypePMqi=398 TypeYabiao=400 TypeJiebiao=401 TypeXiuluo=410 TypeLongzang=411 "
     "TypeBenyuan=412 TypeTujianshangren=420 TypeChaoxuemijing=421 TypeJiaLan=422 TypeTiankong=424 "
     "TypeZhuanzhi=430 TypeBnMJ=442 TypePelmar=451 TypeBaoZhu=452 TypeHonour=482 TypeGouhuo=483 "
     "TypeSHIZHUANG=497 TypeJieb=498 TypeBaoshi=499 TypeLCshop=700 TypeFubenjiangli=5555 TypeTolvek=10000 "
     "TypeTesuTaks=10903 TypeTesuTaks1=10904"},
    {"UIEvent", "move",
     "RENDER_COMPLETED=renderCompleted SHOW_TIP=showTip HIDE_TIP=hideTip IMAGE_LOADED=imageLoaded SCROLL=scroll "
     "FRAME_CHANGED=frameChanged ITEM_RENDER=listRender"},
    {"DragEvent", "", "DRAG_START=dragStart DRAG_DROP=dragDrop DRAG_COMPLETE=dragComplete"},
    {"Dialog", "close cancel sure no ok yes", ""},
    {"DialogManager", "", "DialogClose"},
    {"Tab", "vertical", "HORIZENTAL=horizontal"},
    {"RadioGroup", "vertical", "HORIZENTAL=horizontal"},
    {"Slider", "horizontal vertical", ""},
    {"ScrollBar", "horizontal vertical", ""},
    {"VBox", "none left center right", ""},
    {"HBox", "none top middle bottom", ""},
    {"ResLoader", "", "MODULE=0 BMD=1 AMF=2 TXT=3 DB=4 BYTE=5"},
    {"Styles", "",
     "buttonLabelColors=0xF9F5E0,0xF9F5E0,0xF9F5E0,0xC0C0C0 linkLabelColors=0xFFFFFF,0xFFFFFF,0xFFFFFF,0xC0C0C0 "
     "comboBoxSelectSkin=png.comp.huaguo comboBoxBgSkin=png.comp.tip_xiaokuang comboBoxItemHeight=22 "
     "comboBoxItemColors=0x5E95B6,0x00FF00,0xE9DEA9,0xE9DEA9,0 scrollBarMinNum=50 scrollBarDelayTime=500 "
     "buttonLabelMargin=0,3,0,0 labelStroke=0,1,2,2,2,1 labelMargin=0,0,0,0 fontName=宋体 tipBorderColor=0xC0C0C0 "
     "tipBgColor=0"},
    {"Bug", "",
     "initgameloader loadwebmain startwebmain initwebmain initnet onConnected loadother roleSelected connecterror "
     "onrolelist loadRole showrole wiat3DCreate driverInfo playerInfo backrolelist addclildCreateRole "
     "addclildPickRole clickCreateRole sendCreateRole weiduanxiazai selectRole entergame yingjian ruanjian "
     "connectmapover startgame lvlten initMainSprite initMapLayer gamefps createroleerr createroleerr1 createroleerr2 "
     "createroleerr3 createroleerr4 createroleerrinit createroleerrbmd huanyingbmd huanyingbmd3d loaderror "
     "initmymainerror mutierror loadotherComp=load_othercomp showRoleList=showroleList "
     "creatroleinitnew=createroleinit构造函数 CreateRoleinit=createRoleinit onCreateSuccess=oncreateSuccess "
     "LoadMMP=loadmmp LoadMinMap=loadminmap LoadMinMapover=loadminmapover loadmapOver=loadmapover "
     "addMapSprite=addmapSprite initMainUi=initMainui"},
    {"XinHuoDongGan", "lianxuchongzhi shengqizulin shengqizulin2 meirichongzhi baozangmibao yuekatouzi",
     "YINGXIONGLVL=yingXionglvl godtype=805 yqstype=804 panelType=1,2,3,4,5,6,8,7,9,10,11,12,13,14,15,16,17"},
    {"XinHuoDongGanS", "zanzhuchongzhi",
     "panelType=1,2,3,4,5,6,8,7,9,10,11,12,13,14,15,16,17,20,21 hefuType=1,2 tzYueKa=1,2"},
};

// Reads a value as described at Constants::others.
Value constantOf(std::string_view text) {
    // One comma is enough to make a list, and there is no way to quote it, so a single text can't
    // contain a comma and a list of one item can't be written. "509,491" becomes a list of two
    // numbers, while "509" is a plain number.
    bool isList = text.find(',') != text.npos;
    if (!isList) {
        // Only the first byte decides. "0x82E895" counts as a number because of its "0", whereas
        // ".mesh", "/00" and a value with a leading minus sign stay texts. Emptiness is tested
        // first because text[0] of an empty view is undefined. The cast is needed because the
        // table also holds Chinese texts: where char is signed their bytes are negative, and
        // std::isdigit is undefined for such values.
        bool isNumber = !text.empty() && std::isdigit(static_cast<unsigned char>(text[0]));
        // A text that begins with a digit can't be expressed in the table, since it would be
        // handed to toNumber. Other texts are copied into a std::string, so the Value is built
        // from a string of its own and not from a view of the table.
        return isNumber ? Value(toNumber(text)) : Value(std::string(text));
    }
    // Items are typed one by one, so a list may mix numbers and texts. "0x000000,2,3,3,6" gives
    // five numbers, and ",.mesh,.anim,.png", which is AnCategory.type, gives an empty text
    // followed by three others. Scripts that look up such a list by position rely on that empty
    // first item, so it must not be dropped.
    Value list = Value::list();
    // The recursion is one level deep: an item has no comma left after the split, so the inner
    // call takes the branch for single values. Lists within lists are therefore impossible. The
    // order of the items is the order in the table.
    for (std::string_view item : split(text, ',')) list.push(constantOf(item));
    return list;
}

// Both loops below end here, so constants from either column follow the same rules for numbers,
// texts and lists. `name` is the full name with the class, for example "EqConst.RING", and `text`
// is the value as it stands in the table, here "4".
void offerConstant(const std::string& name, std::string_view text) {
    // The text is parsed once, when the constant is offered, and the lambda keeps the finished
    // Value. Later calls only return it, so they neither parse again nor need `text`. The OfferAs
    // object is a temporary that is gone at the end of the statement; constructing it is what
    // makes the offer.
    OfferAs(name, Told{[constant = constantOf(text)] { return constant; }});
}
// A lambda called on the spot lets loops run during static initialisation, and the variable exists
// only to give that call a place. Objects of one source file that are initialised at run time
// follow the order of their definitions, so this must stay below `constants`, whose rows hold
// std::string objects and aren't ready earlier.
const bool constantsAreOffered = [] {
    // The names are bound to the three fields in the order of their declaration. Reordering the
    // fields of Constants would silently swap the two columns here, because both are string views,
    // and the rows of the table depend on the same order.
    for (const auto& [className, inCapitals, others] : constants) {
        // This column saves writing a text twice where the name is its capital form.
        // "soul_exchange" in the row Definitions becomes Definitions.SOUL_EXCHANGE with the value
        // "soul_exchange".
        for (std::string_view text : split(inCapitals, ' ')) {
            // Many rows leave this column empty. An empty text would otherwise be offered under
            // the class name and a dot alone.
            if (text.empty()) continue;
            // A copy is needed because the letters are changed in place, while `text` is a view of
            // a literal and has to keep its spelling for the value.
            std::string name(text);
            // Digits and underscores pass through std::toupper unchanged, so "lianxuchongzhi2"
            // becomes LIANXUCHONGZHI2. The letters go in without a cast to unsigned char, so this
            // column must hold plain ASCII; names or values with other characters belong in
            // `others`.
            for (char& letter : name) letter = static_cast<char>(std::toupper(letter));
            // The value is the original text, not the capital form. From "SelectGiftAward" comes
            // MenuParams.SELECTGIFTAWARD, whose value is still "SelectGiftAward". It passes
            // through constantOf like the others, so a text with a leading digit would turn into a
            // number here too.
            offerConstant(className + "." + name, text);
        }
        // Names in this column are offered exactly as written, which is why constants whose names
        // have small letters, such as Player.ACTION_Hook, or whose value differs from the name,
        // such as MenuParams.Bag, stand here.
        for (std::string_view entry : split(others, ' ')) {
            // Without a "=" find returns npos, and substr then takes everything up to the end, so
            // the whole entry is the name. Only the first "=" separates, and a further one would
            // belong to the value.
            std::string name(entry.substr(0, entry.find('=')));
            // This works without a branch because npos is the largest value of its unsigned type,
            // so npos + 1 wraps round to 0 and substr starts at the beginning. "VIP" in the row
            // Definitions thus has the name VIP and the value "VIP", while "ERROR=client_error" is
            // cut after its sixth character and gives "client_error".
            std::string_view value = entry.substr(entry.find('=') + 1);  // the whole entry if it has no "="
            offerConstant(className + "." + name, value);
        }
    }
    // The result carries no information: the lambda has to return something to initialise the
    // variable with.
    return true;
}();

// Formats of texts, as in `FontConfig.TF_NPC.color`.
struct TextFormat {
    // Rows of `formats` fill these fields by position, so their order is part of the table's
    // format. Size and colour have no default and stand in each row.
    int32_t size;
    // Written as 0xRRGGBB, so 0xFF0000 is red and the 0 of plainFormat is black.
    uint32_t color;
    // A view is enough, because the rows give literals, which live as long as the program. A field
    // built at run time, as `font` is, needs a std::string.
    std::string_view align = "center";
    bool bold = false;
    // As the fields are positional, a row that sets this must also write out the alignment and the
    // weight, even when they equal the defaults. That is why TF_NPC spells out "center" and false
    // before its 3.
    int32_t leading = 0;
    // Empty in each row of the table. It is filled in the copy that a script receives.
    std::string font = {};
};
// Fields left out at the end take the defaults of TextFormat: {12, 0xFFFF00} is a centred format
// of size 12 that isn't bold and has a leading of 0. The name is a std::string so that
// "FontConfig." can be joined to it with `+`.
const std::pair<std::string, TextFormat> formats[] = {
    {"TF_Mobile_chat", {20, 0xDCE0CB, "left", true, 6}},
    {"TF_LABEL_EXIT", {16, 0x80FF4D, "center", true}},
    {"TF_LABEL_PLAYER", {12, 0xFFFF00}},
    {"TF_LABEL_CORPSE", {12, 0x2BF5F5}},
    {"TF_LABEL_USER", {12, 0x2BF5F5}},
    {"TF_LABEL_MONSTER", {12, 0x80FF4D, "center", true}},
    {"TF_NPC", {12, 0xFFFFFF, "center", false, 3}},
    {"TF_NPC_FIGHT", {12, 0xFF0000}},
    {"TF_Famliy_chat", {12, 0xFFFFFF, "right", false, 5}},
    {"plainFormat", {12, 0}},
    {"BASE_LENG", {12, 0xDCE0CB, "left", false, 7}},
    {"WUSHENPK", {18, 0xFFFFFF, "center", true}},
    {"DESCRIBE", {12, 0xB8A085, "right", false, 5}},
};
// It relies on the same order as constantsAreOffered: `formats` has to be initialised before this
// runs, so the table must stay above it.
const bool formatsAreOffered = [] {
    // The reference in `const auto&` matters beyond saving a copy. The lambda captures `format` by
    // reference and outlives the loop, which works because that reference leads to a row of the
    // static array. With a plain `auto` it would lead to a loop variable that no longer exists
    // when a script asks.
    for (const auto& [name, format] : formats)
        OfferAs("FontConfig." + name, Told{[&format] {
                    constexpr int32_t fontName = 10053;
                    // The row in the table is const and shared by later calls, so the font goes
                    // into a copy.
                    TextFormat withFont = format;
                    // This runs when the lambda is called, not when the format is offered. The
                    // name of the font therefore comes from the language texts as they are at that
                    // moment, and static initialisation doesn't need them.
                    withFont.font = language(fontName);
                    return withFont;
                }});
    return true;
}();

// These join the constants of the class Bug from the table above, such as Bug.lvlten, so scripts
// see one class although its parts are offered in different places.
const Offer<&Bug::userid, &Bug::pid, &Bug::isp> reporter;
// The two values at the end line up with the last parameters of sendBug, as they do for other
// functions offered with OfferAs.
const OfferAs report("Bug.sendBug", &Bug::sendBug, "", false);
// The name is still offered, so scripts that call it keep working. Both arguments are accepted and
// ignored, and nothing is returned.
const OfferAs pictureReport("Bug.sendBmd", [](std::string, ScriptValue) {});  // screenshots aren't sent
// OfferAs is needed because scripts look for this function under GlobalVar, beside the constants
// of that name, while it is a member of Bug.
const OfferAs isNewcomer("GlobalVar.isSendBUG", &Bug::isSendBUG);

}  // namespace
