/*
 * Shows the common level as lit points on stages of eight levels, and sends the command to raise
 * it. The level itself is in GameStatic, where TejieControl stores it, while the page only
 * remembers which stage is shown. Answers from the server lead to showStage(), which selects a
 * stage and draws it. The control must have stored a new level before the page draws, because the
 * points are computed from the stored one.
 */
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

// The page in which the player raises the common level of his special rings. It shows a stage, whose eight levels are
// points around a ring. The player can turn to other stages.
class TejieView : public tejie_xin_tejieUI {
public:
    TejieView() {
        stage_.changeHandler(then(&TejieView::showTeJie));
        attributes_.setArr(attributeLabel, valueLabel, nextValueLabel);
        attributes_.setJianArr(arrowImage);
        attributes_.setImglabArr(rowImage);
        for (GameClip2D* glow : glowClip) {
            glow->setSourcedata("effect", "huxiguang", true);
            glow->mouseEnabled = false;
        }
        click(upgradeButton, &TejieView::rise);
        redrawOn(Events::eqdata_update, &TejieView::upDatePro);
        server_.reply(Events::TEJIE_INFO, *this, [this](const RingRecord&) { showStage(stage_.selectIndex()); });
        server_.reply(raiseRing, *this, [this](int32_t newLevel) {
            // The stage to which the new level belongs. Level 16 is the last point of the stage
            // with index 15 / 8 = 1, whereas 16 / 8 would already give the next one. stagesDone()
            // does give 2 then, so the page moves on after the effect.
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
        // Drawn here directly, because the points can change while the selected stage remains the
        // same, as from level 17 to 18.
        showTeJie();
    }
    // Lights up the points of the shown stage. The button for the next level only appears at the stage that the player
    // hasn't completed yet.
    void showTeJie() {
        bool isDone = stage_.isDone(), isCurrent = stage_.selectIndex() == TejieControl::stagesDone();
        // At level 20, the stages 0 and 1 are done and have 8 lit points, stage 2 is the current
        // one and has 20 % 8 = 4, and later stages have none.
        int32_t litPoints = 0;
        if (isDone) litPoints = TejieControl::stepsOfStage;
        else if (isCurrent) litPoints = level() % TejieControl::stepsOfStage;
        for (int32_t i = 0; i < TejieControl::stepsOfStage; ++i) {
            pointImage[i]->gray(i >= litPoints);
            glowClip[i]->visible(i < litPoints);
        }
        showIf(isCurrent, materialBackgroundImage, materialCaption, materialLabel, upgradeButton);
        showIf(isDone, doneImage);
        showIf(!isDone && !isCurrent, lockedImage);
        upDatePro();
    }
    // The attributes and the material depend on the common level and not on the shown stage, so
    // they stay the same when the player turns to another one.
    void upDatePro() {
        const Value &row = TejieControl::levelRow(level()), &nextRow = TejieControl::levelRow(level() + 1);
        attributes_.setGrowth(row["property"], nextRow["property"], myself().faction, "max");
        if (nextRow.isNull()) return;
        int64_t held = Needed(nextRow).held();
        bool hasEnough = held >= nextRow.i("sub_num");
        materialCaption.text(nextRow.s("name"));
        materialLabel.text(
            colored(hasEnough ? Color::GREEN_S : Color::RED_S, std::to_string(held) + " / " + nextRow.s("sub_num")));
    }
    void rise() {
        if (!TejieControl::tejieupBooGan()) Prompts::showKuaiJie("tejie");
        session<TejieControl>().lvlup();
    }

    TeJieStage& stage_ = stageBox.add<TeJieStage>();
    ProTextShow attributes_;
    BaseControl server_;
};

const Registered<TejieView> tejieView;

}  // namespace
