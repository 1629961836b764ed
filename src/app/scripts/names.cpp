// Names by which scripts know classes that are called otherwise here. They hold in both directions: a script of that
// name also stands in for the class. So both must be of one kind, and do the same work: a window, a row, or a
// controller that lives with the session. What belongs to a single window, as its rules and its link to the server do,
// isn't here.
#include "script/names.h"

namespace {

const ClassNames names{
    // Controllers: who asks for one gets the session's.
    {"LiXianHookViewControl", "LiXianHookControl"},
    {"MobileReceiveControl", "RecoverControl"},
    {"NewTianFuGan", "NewTianFuControl"},
    {"NpcChargeDartControl", "EscortControl"},
    {"NpcDartShibaiControl", "EscortControl"},
    {"NpcDartWanchengControl", "EscortControl"},
    {"TeJieDateMange", "TejieControl"},
    {"TradingControl", "TradingDataControl"},
    {"UIopenManagerS", "UIopenManager"},
    {"VipControl", "Privileges"},
    {"ZhanLingGan", "ZhanLingControl"},

    // Windows, and parts of them.
    {"ButtonShuaiXuan", "ChoiceMenu"},
    {"HselectItem", "MobileOtherView"},
    {"KuaiSuGouMaiViewS", "KuaiSuGouMaiView"},
    {"MangHuanNpcView2", "MangHuanNpcView"},
    {"NpcBoss3View", "NpcBoss2View"},
    {"XinBossLieBiaoView", "BossesForLevels"},
    {"XinNvShengView", "XinNvShenView"},
    {"ZuoqiMaJu", "MaJuView"},

    // Rows.
    {"AnDianList", "ZhuanshengshendianItemView"},
    {"BossList", "WBossList"},
    {"CiTiaoItem2", "CiTiaoItem"},
    {"DabaoItem", "DabaoItem1"},
    {"descItem", "PerkLine"},
    {"HfJiziItem", "ActivityExchange"},
    {"HselectItemListView", "MobileOtherItemView"},
    {"listBoxItemScript", "listBoxItem"},
    {"ListItem", "ShenZhuangItem1"},
    {"ListItem1", "ShenZhuangItem2"},
    {"NPCzyListitem", "TaskGuidePlayerIntegralItem"},
    {"NSduiItemList", "NvShenDuiHuanListItem"},
    {"NSListItems", "XinNvShenJiluList2"},
    {"NSListItems2", "XinNvShenJiluList2"},
    {"NvShenJiLuListItem3", "XinNvShenJiluList2"},
    {"NvshowListItem", "NvShenDuiHuanListItem"},
    {"ShijiebossListItem", "TaskGuidePlayerIntegralItem"},
    {"TejieHavedItemView", "TejieHavedHechengItemView"},
    {"TejieHechengItemView", "EqhechengItemView"},
    {"TequanListItem", "PerkLine"},
    {"WsdhListItem", "ActivityExchange"},
    {"XianShiItemList", "Shangchengitem"},
    {"XingYunDuoBaoListItem", "Chest"},
    {"XinRankListItem", "RankItem"},
    {"XinShouShaItem", "XinbossQMItem"},
    {"XiLianBagItem", "ZbChuanListBag"},
    {"YiJieBaoDuilistItem", "NvShenDuiHuanListItem"},
    {"YiJieJiLuListItem", "XinNvShenJiluList2"},
    {"ZbChuanshu2", "ZbChuanShu1"},
};

}  // namespace
