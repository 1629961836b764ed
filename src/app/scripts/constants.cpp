// Texts that scripts write by a name: Definitions.ITEM is the table "item", MenuParams.Bag the panel "beibao".
#include "base/text.h"
#include "config/Bug.h"
#include "script/Offer.h"

namespace {

// One class of names for scripts, each offered as className, a dot and the name. The two lists
// differ in how the name comes about: from inCapitals it is the word in capitals, from others it
// is written out.
struct Constants {
    std::string className;
    // Plain ASCII words, since they go through toupper one char at a time; a letter of several
    // bytes belongs in others. Digits and underscores stay as they are: soul_exchange is offered
    // as SOUL_EXCHANGE.
    std::string_view inCapitals;  // the names; their texts are as here
    // The first = divides name and text. Neither can hold a space, as that divides the entries.
    // Case counts: buy_exp stands in both lists of Definitions and gives the two names BUY_EXP and
    // buy_exp.
    std::string_view others;      // a name that is its own text, or NAME=TEXT
};

// Each piece of a list but its last ends in a space, because adjacent literals are joined as they
// stand: without it, "guard " and "soul " would make one word, guardsoul, and both names would be
// lost. Two names may have the same text, as SHANGCHENG and duihuan have with mall in Definitions.
// The numbers in NpcTalkUtil are texts as well: TypeShop gives "1" as a string.
const Constants constants[] = {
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
};

// text is kept as a view, so it has to point to something that lives as long as the program, as
// the literals in constants do. A view of a local string, such as name in areNamed, would dangle.
void offerText(const std::string& name, std::string_view text) {
    // Making the OfferAs is what registers the name; the object itself is a temporary and is gone
    // after the statement. The lambda builds a new std::string at each read, and Told makes the
    // name a value that scripts read without a call.
    OfferAs(name, Told{[text] { return std::string(text); }});
}
// Runs while the program's globals are set up, since the constant needs the lambda's result. It
// has to stay below constants: that array holds std::string members and is set up in the order of
// the file.
const bool areNamed = [] {
    for (const auto& [className, inCapitals, others] : constants) {
        // In Definitions, item becomes Definitions.ITEM with the text item. In MenuParams,
        // SelectGiftAward becomes MenuParams.SELECTGIFTAWARD, and its text keeps the mixed case.
        for (std::string_view text : split(inCapitals, ' ')) {
            // An empty piece, which split may give for an empty list or a doubled space, would be
            // offered as the class name and a bare dot. The loop over others has no such test, so
            // its lists need at least one entry and single spaces.
            if (text.empty()) continue;
            // A copy, because a view can't be changed and text has to keep its case for the offer
            // below.
            std::string name(text);
            for (char& letter : name) letter = static_cast<char>(std::toupper(letter));
            offerText(className + "." + name, text);
        }
        // Bag=beibao has its = at 3, so the name is the first three letters, Bag, and the text
        // starts at 4: beibao. Without an = find gives npos: the name is then the whole entry, and
        // npos + 1 wraps to 0, so the text is the whole entry too. VIP thus stands for VIP.
        for (std::string_view other : split(others, ' '))
            offerText(className + "." + std::string(other.substr(0, other.find('='))),
                      other.substr(other.find('=') + 1));
    }
    // The value itself tells nothing. It is there so that the lambda can initialise a constant at
    // namespace scope, where a loop can't stand alone.
    return true;
}();

const Offer<&Bug::userid, &Bug::pid, &Bug::isp> reporter;
// Shares the prefix Bug with the texts in the last row of constants, so none of those may be
// called sendBug. The two values are defaults for the last two arguments, so a script may leave
// them out.
const OfferAs report("Bug.sendBug", &Bug::sendBug, "", false);

}  // namespace
