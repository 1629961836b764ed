#include "chengjiuxunzhangUI.h"
#include "features/goals/achievements/ChengJiuControl.h"
#include "features/goals/achievements/events.h"
#include "features/goals/achievements/messages.h"
#include "gamedata/Definitions.h"
#include "gamedata/DragVO.h"
#include "gamedata/Prompts.h"
#include "gamedata/UserData.h"
#include "screens/texts.h"
#include "screens/widgets/ProTextShow.h"
#include "screens/widgets/UIeffadd.h"
#include "velm/ObjFilterUtil.h"
#include "velm/Tween.h"

namespace {

// The medal, which becomes stronger with the points of all achievements.
struct GongXunView : chengjiuxunzhangUI {
    ChengJiuControl& control = session<ChengJiuControl>();
    ProTextShow attributes;

    BaseControl server_;

    GongXunView() {
        attributes.setArr(lab_name, lab_v_, lab_x_);
        attributes.setJianArr(xiajie);
        img_wuping.setImageSize(80, 80);
        click(but_jihuo, [this] { control.upXunZhuang(ChengJiuControl::medalPart); });
        click(but_shengji, &GongXunView::sendUp);
        redrawOn({Events::updatexunzhang, Events::refreshAchievementFinish}, &GongXunView::setData);
        server_.reply(raiseMedal, [this](int32_t, Asked<int32_t> id) {
            bool isFirst = id == ChengJiuControl::medalPart;
            if (scene())
                UIeffadd::playOnceEff(isFirst ? UIeffadd::JIHUO : UIeffadd::SHENGJI, *this, img_wuping.x() + 55, 180);
        });
    }
    void dataSource(const Value&) override { setData(); }

    void setData() {
        auto medal = ChengJiuControl::medal();
        showIf(!medal, youdi);
        showIf(medal != nullptr, shuxing);
        // Whoever has none yet sees what he can have.
        auto medals = table("xunzhang").fields();
        auto shown = medal ? medal : std::make_shared<EquipVO>(medals.empty() ? 0 : medals[0].key.i());
        img_wuping.data(shown);
        img_wuping.gray(!medal);
        name_lab.text(shown->name);
        if (!medal) return;
        int32_t next = control.medalRow().i("next_id");
        attributes.setGrowth(medal->property, table("item")[next]["property"], myself().faction, "max");
        showIf(next != 0, jindu);
        showIf(!next, shangxian);
        if (!next) return;
        upDateJifen();
        bool canRise = control.tishi_xunzhang();
        ObjFilterUtil::showEffect(but_shengji, canRise);
        but_shengji.label(language(canRise ? Texts::rises : Texts::howToGet));
    }
    void upDateJifen() {
        int32_t need = control.medalRow().i("point");
        clip_lab.text(std::to_string(control.all.points) + "/" + std::to_string(need));
        if (!need) return;
        double share = std::min(1., double(control.all.points) / need);
        if (share < bar_cj.value()) bar_cj.value(share);
        else Tween::to(bar_cj, .3, {.value = share});
    }

    void sendUp() {
        if (!control.tishi_xunzhang()) return Prompts::showKuaiJie("xunzhang");
        control.upXunZhuang(ChengJiuControl::medal()->cid);
    }
};

const Registered<GongXunView> gongXunView;

}  // namespace
