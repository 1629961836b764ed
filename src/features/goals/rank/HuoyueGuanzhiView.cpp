#include "base/text.h"
#include "engine/io/UrlManager.h"
#include "features/goals/rank/GuanZhiControl.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/Prompts.h"
#include "gamedata/UserData.h"
#include "huoyuedu_fenghaoUI.h"
#include "screens/widgets/ProTextShow.h"
#include "screens/widgets/UIeffadd.h"
#include "velm/UILoader.h"

namespace {

constexpr int starsARank = 5;
constexpr double sealSize = 125;

struct HuoyueGuanzhiView : huoyuedu_fenghaoUI {
    GuanZhiContrl& control = session<GuanZhiContrl>();
    ProTextShow attributes;
    UILoader& seal = add<UILoader>();

    HuoyueGuanzhiView() {
        attributes.setArr(lab_n_, lab_v_, lab_x_);
        seal.setPosition(img_icon.x(), img_icon.y());
        click(but_tsfh, [] {
            if (GuanZhiContrl::canRise()) SendEvent("s_gongxun");
            else Prompts::showKuaiJie("guanzhi");
        });
        click(but_lingqu, [] { SendEvent("s_gongxunaward"); });
        redrawOn("r_gongxun", &HuoyueGuanzhiView::isGongxun);
        redrawOn("up_gongxundata", &HuoyueGuanzhiView::isAward);
        addEvent("guangzhi_shengji_chenggong", [this] {
            if (isPopup()) UIeffadd::playOnceEff(UIeffadd::SHENGJI, *this, width() / 2, height() / 2);
        });
    }
    void show() override {
        huoyuedu_fenghaoUI::show();
        SendEvent("s_gongxunxinxi");
        isGongxun();
        isAward();
    }

    void isGongxun() {
        int32_t rank = myself().chenghao, need = GuanZhiContrl::needed();
        const Value &now = GuanZhiContrl::rankRow(rank), &next = GuanZhiContrl::rankRow(rank + 1);
        const std::string all = now.s("name");
        auto names = split(all, ',');
        auto job = static_cast<size_t>(std::max(0, myself().faction - 1));
        lab_dq.text(now.isNull() ? "白身" : std::string(names[std::min(job, names.size() - 1)]));
        if (std::string icon = now.s("icon_show"); !icon.empty())
            seal.load(UrlManager::getIcon(icon), then([this] { seal.setSize(sealSize, sealSize); }));
        int lit = rank ? (rank - 1) % starsARank + 1 : 0;
        for (int i = 0; i < starsARank; ++i)
            xing_[i]->skin(i < lit ? "png.comp.tipsxing" : "png.comp.tipsxinghui");

        attributes.setRegText(now["property"], myself().faction, true, getNeedProArr(next["property"], myself().faction));
        if (next.isNull()) attributes.clearNext("Max");
        else attributes.setNext(next["property"], myself().faction);

        int32_t merits = myself().gongxunzhi;
        lab_dqgx.text(need > 0 ? std::to_string(merits) + "/" + std::to_string(need) : language(-1353));
        weiwangtiao.value(need > 0 ? std::min(1., double(merits) / need) : 1);
        showIf(!next.isNull(), but_tsfh);
        but_tsfh.label(GuanZhiContrl::canRise() ? "晋升" : "获取功勋");
    }

    void isAward() {
        bool hasRank = myself().chenghao > 0, isTaken = control.gongxunType == GuanZhiContrl::Taken;
        lab_hdjb.text(GuanZhiContrl::rankRow(myself().chenghao)["award_num"][0].s() + "金币");
        showIf(hasRank, lab_fl, lab_hdjb);
        showIf(hasRank && !isTaken, but_lingqu), showIf(hasRank && isTaken, yilingqu);
        but_lingqu.disabled(control.gongxunType != GuanZhiContrl::Waiting);
    }
};

const Registered<HuoyueGuanzhiView> guanzhi("guanzhi");

}  // namespace
