// Names by which scripts know classes that are called otherwise here. They hold in both directions: a script of that
// name also stands in for the class. So both must be of one kind: a window, a row, or a controller.
#include "script/names.h"

namespace {

const ClassNames names{
    // Controllers: who asks for one gets the session's.
    {"BossJiFenControl", "BossJiFen"},
    {"ChengjiuData", "ChengJiuControl"},
    {"EmailControl", "MailPrompt"},
    {"HanghuituijianControl", "HanghuiNewControl"},
    {"LiXianHookViewControl", "LiXianHookControl"},
    {"MobileReceiveControl", "RecoverControl"},
    {"MobileTaskControl", "TaskDataControl"},
    {"NewBaoShiCotrol", "NewBaoShiGan"},
    {"NewTianFuGan", "NewTianFuControl"},
    {"NewYuanShenCotrol", "NewYuanShenDataCotrol"},
    {"NpcChargeDartControl", "EscortControl"},
    {"NpcDartShibaiControl", "EscortControl"},
    {"NpcDartWanchengControl", "EscortControl"},
    {"PaihangControl", "PaihangDataControl"},
    {"SufferControlS", "TrainingPool"},
    {"TeamControl", "TeamDataControl"},
    {"TeJieDateMange", "TejieControl"},
    {"TradingControl", "TradingDataControl"},
    {"UIopenManagerS", "UIopenManager"},
    {"VipControl", "Privileges"},
    {"XiLianControl", "XiLianMange"},
    {"XinFenJieContrl", "RecoverControl"},
    {"XinHDControl", "XinHuoDongCotrol"},
    {"XinHeFuControl", "XinHuoDongCotrol"},
    {"XinHeroMainControl", "XinHeroDataControl"},
    {"XinNvShenControl", "BlessingControl"},
    {"XinYueKaControl", "CardNotices"},
    {"XinZhuanXiangControl", "XinHuoDongCotrol"},
    {"YSData", "NewYuanShenGan"},
    {"ZhanLingGan", "ZhanLingControl"},

    // Windows and rows.
    {"DabaoItem", "DabaoItem1"},
    {"KuaiSuGouMaiViewS", "KuaiSuGouMaiView"},
    {"StrongListView", "StrongList"},
    {"XinNvShengView", "XinNvShenView"},
    {"XinShouShaItem", "shouShaItem"},
    {"XinTzYueKaList", "TZlistItem"},

    // Functions.
    {"DateUtilScript", "DateUtil"},
};

}  // namespace
