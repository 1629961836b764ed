#include "features/forge/skills/events.h"
#include "features/forge/skills/messages.h"
#include "features/forge/skills/TejieControl.h"
#include "gamedata/events.h"
#include "gamedata/GameStatic.h"
#include "gamedata/Prompts.h"
#include "gamedata/UserData.h"
#include "screens/widgets/Color.h"
#include "screens/widgets/Needed.h"
#include "screens/widgets/ProTextShow.h"
#include "screens/widgets/TeJieStage.h"
#include "screens/widgets/UIeffadd.h"
#include "tejie_xin_tejieUI.h"

namespace {

// The page in which the player raises the common level of his special rings. It shows a stage, whose eight levels are points
// around a ring. The player can turn to other stages.
class TejieView : public tejie_xin_tejieUI {
public:
    TejieView() {
        stage_.changeHandler(then(&TejieView::showTeJie));
        attributes_.setArr(lab_sx, valueLabel, nextValueLabel);
        attributes_.setJianArr(xiajie);
        attributes_.setImglabArr(test_bar);
        for (GameClip2D* glow : clip_tejie) {
            glow->setSourcedata("effect", "huxiguang", true);
            glow->mouseEnabled = false;
        }
        click(but_jh, &TejieView::rise);
        redrawOn(Events::eqdata_update, &TejieView::upDatePro);
        server_.reply(Events::TEJIE_INFO, *this, [this](const RingRecord&) { showStage(stage_.selectIndex()); });
        server_.reply(raiseRing, *this, [this](int32_t newLevel) {
            int32_t stageOfLevel = (newLevel - 1) / TejieControl::stepsOfStage;
            bool isShown = stage_.selectIndex() == stageOfLevel;  // the player can have turned to another stage
            if (isShown) UIeffadd::playOnceEff(UIeffadd::JIHUO, *this, 265, 230);
            showStage(isShown ? TejieControl::stagesDone() : stage_.selectIndex());
        });
    }
    void startOver() override { stage_.select(TejieControl::stagesDone()); }
    void dataSource(const Value&) override { showStage(stage_.selectIndex()); }

private:
    static int32_t level() { return session<GameStatic>().tejieLvl; }

    void showStage(int32_t stage) {
        stage_.select(stage);
        showTeJie();
    }
    void showTeJie() {
        bool isDone = stage_.isDone(), isCurrent = stage_.selectIndex() == TejieControl::stagesDone();
        int32_t litPoints = 0;
        if (isDone) litPoints = TejieControl::stepsOfStage;
        else if (isCurrent) litPoints = level() % TejieControl::stepsOfStage;
        for (int32_t i = 0; i < TejieControl::stepsOfStage; ++i) {
            pointImage[i]->gray(i >= litPoints);
            clip_tejie[i]->visible(i < litPoints);
        }
        showIf(isCurrent, xudi1, lab_xiaohao, lab_dengji, but_jh);
        showIf(isDone, lab_yjh);
        showIf(!isDone && !isCurrent, lab_kq);
        upDatePro();
    }
    void upDatePro() {
        const Value &row = TejieControl::levelRow(level()), &nextRow = TejieControl::levelRow(level() + 1);
        attributes_.setGrowth(row["property"], nextRow["property"], myself().faction, "max");
        if (nextRow.isNull()) return;
        int64_t held = Needed(nextRow).held();
        bool hasEnough = held >= nextRow.i("sub_num");
        lab_xiaohao.text(nextRow.s("name"));
        lab_dengji.text(colored(hasEnough ? Color::GREEN_S : Color::RED_S,
                                std::to_string(held) + " / " + nextRow.s("sub_num")));
    }
    void rise() {
        if (!TejieControl::tejieupBooGan()) Prompts::showKuaiJie("tejie");
        session<TejieControl>().lvlup();
    }

    TeJieStage& stage_ = view_jieduan.add<TeJieStage>();
    ProTextShow attributes_;
    BaseControl server_;
};

const Registered<TejieView> tejieView;

}  // namespace
