// What scripts tell windows and lists that follow the game's state by themselves. Nobody has to do anything then.
#include "base/text.h"
#include "script/Offer.h"
#include "world/entities/Animal.h"

namespace {

// One class of the scripts and those of its functions that have nothing to do here. names is a
// list divided by single spaces; each name is joined to className with a dot when it is offered.
struct Needless {
    std::string className;
    std::string_view names;
};
// A call to a name in this table does nothing and reports nothing, so a function belongs here just
// as long as no script needs its effect or its answer. Questions such as SkillUtil.isAutoSkill get
// an empty value too. A class may have more than one row: the two of ShieldDataControl add up to
// dispose, upMeiRibizuoOver and updatePropsVal. Where a list runs over several literals, each but
// the last ends in a space, or two names would melt into one.
const Needless needless[] = {
    {"HuoYueView", "returnData grayBtnLingqu refreshinfdin"},
    {"HuoyueMubiaoView", "returnData grayBtnLingqu"},
    {"MeirihuoView", "refreshinfo"},
    {"ZhouChangControls", "ZhouChangGanTishi"},
    {"ZhanLingView", "upreAllDates cleartTimes"},
    {"HuoyueGuanzhiView", "isAward isGongxun settag shengjiChenggong"},
    {"XinRankView", "upRankDates"},
    {"XinZhengFuMange", "changeShowBtn"},
    {"XinZhengFuView", "returnUPdata"},
    {"XinTuJianRedTishi", "ShowITemdata updataS send_Dates"},
    {"NewZuoShang", "allJIhuoBoo"},
    {"MobileZuoShangTiShi3DView", "updata upLevel isDouli"},
    {"NewbieControl", "upDateTaskid"},
    {"NewbieOpenControl", "newOpenByid"},
    {"KaiQiYouView", "setView"},
    {"StrongView", "updataBianQian"},
    {"StrongListView", "updataBianQian"},
    {"HuoDongNew", "showHuodong"},
    {"XinGongNengView", "setList"},
    {"XinDengJiHuoDong", "reshuaLists"},
    {"XinTeJieLevelView", "showTeJie upDateButState"},
    {"XinBossShouLeiView", "UpShouLieDate"},
    {"ActivityType6View", "cleardata"},
    {"ActivityType13View", "upDateView"},
    {"ActivityType14View", "upchangeData UpyijieJilu"},
    {"ActivityType15View", "upchangeData UpyijieJilu"},
    {"ActivityType23Viw", "UpXunZhaoData"},
    {"ActivityType24View", "UpDataGao"},
    {"XingYunDaZhuanPanView", "reUpZhuanPan returnItem cleardata"},
    {"XingYunDuoBaoView", "reDuoBaoInfo reDuoBaoAwardInde"},
    {"ActivityControlS", "upDateTishi cheakDuiHuanTishi"},
    {"ActivityView", "returnData returnGetAward"},
    {"ActivityControl", "dispose"},
    {"FuliDataControl", "dispose"},
    {"ProTiShiView", "dispose"},
    {"ZuoShangAwardView", "dispose"},
    {"ListItemPanelScript", "setSelectIndex getItemBox"},
    {"ZhuangPanDatas", "AdddaoJishi clearTimes"},
    {"ZhuanPanControl", "r_data setView"},
    {"BaozangGan", "tanbaoSate"},
    {"GiftControl", "clearTishi showTishi"},
    {"ZiYuanZhaoHuiView", "setDatas"},
    {"ShangChengTishi", "showGantanhao"},
    {"ChengJiuControl", "upDateXunZhangTishi"},
    {"ShieldDataControl", "dispose"},
    {"NewYuanShengView", "chuandaiGan shengjiGan shenxinGan chuanChenGan"},
    {"MainSprite", "showTaskView showSuperXY refreshGongChengTime"},
    {"MZhuKong3D",
     "showChiB showDz showTejie showLunHuiTishi showShouCangBoo showGuanZ showShengW changeZhuanLvl upDateNewbie"},
    {"NewYouShangView", "updateActiviayIcon"},
    {"MRoleView3D", "isTequanVisible"},
    {"CoolManager", "additem"},
    {"GlobalConfig", "restTime"},
    {"MSkill3D", "setHotkeyData zhenbaoshu UpzhengbaoHj"},
    {"MobileZhenBao3DView", "zhenbaoshu showTishi"},
    {"TaskDataManager",
     "upDateDup upDateFengMo upDateMeiRi addGuangHui addXuanShang addBoss addSkillTask addotherTask "
     "cheakAddOtherTask upDateVipTask updateStateByNpc upDateExit"},
    {"MobileTaskView",
     "isXian refreshText MyteamKinChange showTongtian yabiaorenwu isDartXian isDartXian1 isDartXian2 "
     "upGuaji isClearJihuo"},
    {"SkillView", "upskillexp upskillShiBais showJiGan showtupoGan uptupopan"},
    {"SkillDataMain", "mijiInit"},
    {"RightBagView", "shePro"},
    {"SkillUtil", "dispose isAutoSkill getFunAutoArr"},
    {"JinengPanelView", "upSkillExps uptupoSkill"},
    {"HookDataControl", "setTaskCid"},
    {"XinheroMange", "isheroZhaoHuan"},
    {"WorldDataMange", "addBosstimenus cleartbossTimenus"},
    {"WorldBossMian", "upbosstimenums"},
    {"BossGeRenView", "setInItSelect isIntoFuBen dataArr updateFubenjuanzhouCount"},
    {"GeRenfuBenGan", "upGenrenFuBenDatas"},
    {"RichangShenMiView", "setDate"},
    {"BossLieBiaoView", "refreshBossInfo"},
    {"TongTianPaiming", "added"},
    {"KuaFuTongTianTaPaiHangView", "added"},
    {"TeamFuBenView", "UpPaiMingData"},
    {"TeamFuBenPaiMingView", "UpPaiMingData"},
    {"PelMarZYView", "setNpc"},
    {"SaiJiPList", "setJiluData"},
    {"TaskGuideXiuluo", "clearDispose clearBossTime removeTimeFuc clearTime"},
    {"TaskGuideLudra", "clearDispose removeTimeFuc clearTime"},
    {"TaskGuideBenyuan", "clearDispose"},
    {"MountsControl", "upDateTishi"},
    {"YiChuControl", "upDateTishi setChuanJob"},
    {"MapSprite", "sceneChange changeOver showPaodian"},
    {"MapData", "drawrect"},
    {"MapUtil", "init"},
    {"MapChange", "change"},
    {"GamePidView", "restPos"},
    {"TaskdescView", "dispose"},
    {"ThingSprite",
     "addTexteff genrateEffect upDateNpcDiyi upDateTolVekEff upDataSangShieff clearSangshieff addLongChengEff"},
    {"AnimalScript", "addBuf delBuf addShenbing showTeamFuben infoUpDate fightUpDate"},
    {"ScriptViewUtil", "addMainOther setBoxData"},
    {"NetInit", "setZhuLingEqVo shenglingDelBody"},
    {"TeamDataManager", "fightUpdate"},
    {"ItemDataManager",
     "clearUserNumArr nextExpQiu newNeigongQiu ZhiShengPingQiu addToOtherBody changeEquipt setEqArr changeBagTishi "
     "upDatebagLen upcangkuLen upDateEQHuishou upCDskill addExp AddNeiGong AddZhiSheng isYbZhuanPan "
     "updatehunshishuzu upBaoshiSend"},
    {"ShieldDataControl", "upMeiRibizuoOver updatePropsVal"},
    {"ShenZhuangControl", "eqPartChange upDateDuiHuanTishi"},
    {"ShouCangDataControl", "caheakOpen"},
    {"NewHeChengView", "clearSelet"},
    {"User_eq", "init addvo deleteSeq"},
    {"PetDataManager", "dispose"},
    {"NewHanghuiTishi", "genxinArr"},
    {"TaskGuideTuanDuiFuBenView", "upDataLists"},
    {"BossTiaoZhanMangeS", "BossTiXingCan setBossMosters changeTishiBoss"},
    {"fightingBossView", "isChange UpXiuLuoState"},
    {"NpcYouDi", "showTaskView"},
    {"GuoZhanControl", "dispose"},
    {"TolVeK", "onTolvekinfo"},
    {"TradingView", "setSelfVo clearSelfVo"},
    {"MaJuView", "setMylvl"},
    {"FengMoZhaoHuanView", "upDateProConst"},
    {"NpcKuangGongView", "close"},
    {"ShenmiBaoxiangItem", "showLingquImg"},
};
// The same of whoever stands in the scene: GlobalVar.player.revive().
constexpr std::string_view ofFigures =
    "isDieds revive Died lvlup funChange onEnterScene onReachTarget upDateDratPos produceing sendWashiBase changeVIP "
    "addWashiNum fightStateChange restTejie isShowDouLi showQuillo chaneLcState changeOtherState updateTeamState "
    "UpTolvekUserFamlyName";

// Takes the arguments as a whole and doesn't look at them, so a script may pass none or several,
// of whatever type. The one function serves the whole table, as it needs to know neither the class
// nor the name it was called by.
ScriptValue nothing(const ScriptArgs&) { return {}; }
// Runs while the globals are set up, as the constant needs its result, so the names are offered
// without a call from elsewhere. It has to stay below needless, whose std::string members are set
// up in the order of the file; ofFigures is constexpr and has its value at compile time.
const bool areOffered = [] {
    // The row of MapSprite gives three offers: MapSprite.sceneChange, MapSprite.changeOver and
    // MapSprite.showPaodian. A class gets just the names in its own rows, so dispose has to be
    // written out for each class that needs it.
    for (const auto& [className, names] : needless)
        for (std::string_view name : split(names, ' ')) OfferAs(className + "." + std::string(name), nothing);
    // These names have no class in front, because they are called on an object: the Animal& that
    // the lambda takes says whose members they are. The lambda does nothing with it, so
    // player.revive() leaves the figure as it is. A name that should act on a figure has to leave
    // this list, or it would be offered here as an empty member as well.
    for (std::string_view name : split(ofFigures, ' ')) OfferMember(name, [](Animal&) {});
    return true;
}();

}  // namespace
