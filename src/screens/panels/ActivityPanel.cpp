#include "screens/panels/ActivityPanel.h"

#include "gamedata/Definitions.h"
#include "script/Screen.h"
#include "velm/anew.h"
#include "velm/UIBase3D.h"

namespace {

const struct {
    int32_t type;
    Screen<UIBase3D> page;
} kinds[] = {
    {1, "XinQiRiView"},
    {2, "XinTeHuiView"},
    {3, "XinDengJiHuoDong"},
    {5, "XinZhuZaiView"},
    {6, "XinZaiXianView"},
    {7, "XinMeiRiChongZhi"},
    {8, "XinKaiFuBossView"},
    {12, "XinWaShiDuiHuanView"},
    {13, "XinQainDaoView"},
    {14, "XinHefuCZView"},
    {15, "XinHeFuTimeBuyView"},
    {16, "XinHeFuDengLuView"},
    {17, "XinHeFuJiziDuiView"},
    {19, "XinYingXiongHDView"},
    {20, "ZiYuanZhaoHuiView"},
    {21, "JihuomaView"},
    {22, "SufferViewS"},
    {23, "XinTuJianHongBaoView"},
    {24, "XinZhuangBeiView"},
    {25, "XinHeFuJiDouView"},
    {26, "XinXianShiTB"},
    {27, "XinXianShiTanBaoView"},
    {30, "CaoZhiLiCaiView"},
    {32, "PrayView"},
    {33, "XinLianXuChongzhiView"},
    {34, "XinShenQiZhuLingView"},
    {38, "XinExpFaZhengView"},
    {43, "XinYunGouHaoLiView"},
    {44, "XinBossShouLeiView"},
    {45, "XinShiZhuanBuyView"},
    {46, "XinFuliBaoXiangView"},
    {47, "XinTehuiLibaoView"},
    {49, "XinChengHaoHuoDongView"},
    {50, "XinKfLeiJiChongZhiView"},
    {53, "XinWenXinView"},
    {54, "XinRankView"},
    {55, "XinTeJieLevelView"},
    {58, "XinShenmiShopView"},
    {60, "ActivityType13View"},
    {61, "XinMigongChouJianView"},
    {62, "XinChongZhiQianDaoView"},
    {63, "ActivityType14View"},
    {64, "ActivityType15View"},
    {65, "XinChiYanMoheView"},
    {66, "XinYunZhuanPanView"},
    {67, "XinYiShouLaiXiView"},
    {68, "XinYiJieBaoZangView"},
    {69, "XinXiYouBossView"},
    {70, "ShouJiBangDingView"},
    {72, "HuiShouActivityView"},
    {73, "XinShengZhuangView"},
};

}  // namespace

UIBase3D* ActivityPanel::of(int32_t hid) {
    const Value& row = table("activity_info")[hid];
    for (const auto& [type, page] : kinds)
        if (!row.isNull() && type == row.i("ui_type")) return &page.shared();
    return nullptr;
}

UIBase3D* ActivityPanel::change(UIBase3D* before, UIBase3D& place, int32_t hid, int32_t ptype) {
    bool isHere = before && before->parent() == &place;  // another window may have taken it
    UIBase3D* page = of(hid);
    bool stays = isShownAnew && before == page;
    if (isHere && !stays) dynamic_cast<ActivityPanel&>(*before).clears(), before->removeSelf();
    if (!page) return nullptr;
    page->setPosition(0, 0);
    place.addChild(*page);
    auto& panel = dynamic_cast<ActivityPanel&>(*page);
    panel.shownActivity = hid;
    panel.setDate(hid, ptype);
    return page;
}

UIBase3D* ActivityPanel::showing(int32_t hid) {
    UIBase3D* page = of(hid);
    return page && dynamic_cast<ActivityPanel&>(*page).shownActivity == hid ? page : nullptr;
}
