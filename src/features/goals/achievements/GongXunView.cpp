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

// The second tab of the achievements: the medal (勋章), which the player raises with his achievement points.
struct GongXunView : chengjiuxunzhangUI {
    ChengJiuControl& control = session<ChengJiuControl>();
    ProTextShow attributes;

    BaseControl server_;

    // Connects the buttons with which the player gets his first medal and raises it.
    GongXunView() {
        attributes.setArr(attributeName, presentValue, nextValue);
        attributes.setJianArr(arrowImage);
        medalSlot.setImageSize(80, 80);
        click(getMedalButton, [this] { control.upXunZhuang(ChengJiuControl::medalPart); });
        click(raiseButton, &GongXunView::raise);
        redrawOn({Events::updatexunzhang, Events::refreshAchievementFinish}, &GongXunView::setData);
        // The player has got a new medal. `id` is what the client has sent for it: the medal that he wore, or the
        // number of the body part if this is his first medal.
        server_.reply(raiseMedal, [this](int32_t, Asked<int32_t> id) {
            if (!scene()) return;  // this tab isn't shown
            bool isFirst = id == ChengJiuControl::medalPart;
            const char* effect = isFirst ? UIeffadd::JIHUO : UIeffadd::SHENGJI;
            UIeffadd::playOnceEff(effect, *this, medalSlot.x() + 55, 180);
        });
    }
    void dataSource(const Value&) override { setData(); }

    void setData() {
        auto medal = ChengJiuControl::medal();
        showIf(!medal, noMedalBox);
        showIf(medal != nullptr, attributesBox);
        // A player without a medal sees the first one in grey.
        auto medals = table("xunzhang").fields();
        auto shown = medal ? medal : std::make_shared<EquipVO>(medals.empty() ? 0 : medals[0].key.i());
        medalSlot.data(shown);
        medalSlot.gray(!medal);
        medalLabel.text(shown->name);
        if (medal) showNext(*medal);
    }
    // Compares the medal with the next one, and shows what the player needs for it.
    void showNext(const EquipVO& medal) {
        int32_t next = control.medalRow().i("next_id");
        attributes.setGrowth(medal.property, table("item")[next]["property"], myself().faction, "max");
        showIf(next != 0, progressBox);
        showIf(!next, highestImage);
        if (!next) return;
        showPoints();
        bool canRise = control.tishi_xunzhang();
        ObjFilterUtil::showEffect(raiseButton, canRise);
        raiseButton.label(language(canRise ? Texts::rises : Texts::howToGet));
    }
    void showPoints() {
        int32_t points = control.all.points, needed = control.medalRow().i("point");
        pointsLabel.text(std::to_string(points) + "/" + std::to_string(needed));
        if (!needed) return;
        double share = std::min(1., double(points) / needed);
        // The bar grows slowly when the player gets points. After he has got a new medal, his share of the needed
        // points is smaller, and the bar shows it at once.
        if (share < pointsBar.value()) pointsBar.value(share);
        else Tween::to(pointsBar, .3, {.value = share});
    }

    // Raises the medal. If the player has too few points, a window shows him where he can get more.
    void raise() {
        if (!control.tishi_xunzhang()) return Prompts::showKuaiJie("xunzhang");
        control.upXunZhuang(ChengJiuControl::medal()->cid);
    }
};

const Registered<GongXunView> gongXunView;

}  // namespace
