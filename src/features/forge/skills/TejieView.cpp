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

// The level that all special rings have in common, by stages of eight points.
class TejieView : public tejie_xin_tejieUI {
public:
    TejieView() {
        stage_.changeHandler(then(&TejieView::showTeJie));
        attributes_.setArr(lab_sx, std::array{&lab_1, &lab_3, &lab_5, &lab_7, &lab_9, &lab_11},
                           std::array{&lab_2, &lab_4, &lab_6, &lab_8, &lab_10, &lab_12});
        attributes_.setJianArr(xiajie);
        attributes_.setImglabArr(test_bar);
        for (GameClip2D* glow : clip_tejie) {
            glow->setSourcedata("effect", "huxiguang", true);
            glow->mouseEnabled = false;
        }
        click(but_jh, &TejieView::rise);
        redrawOn(Events::eqdata_update, &TejieView::upDatePro);
        server_.reply(Events::TEJIE_INFO, *this, [this](const RingRecord&) { showStage(stage_.selectIndex()); });
        server_.reply(raiseRing, *this, [this](int32_t raised) {
            // He may look at another stage by now.
            bool isHere = stage_.selectIndex() == (raised - 1) / TejieControl::stepsOfStage;
            if (isHere) UIeffadd::playOnceEff(UIeffadd::JIHUO, *this, 265, 230);
            showStage(isHere ? TejieControl::stagesDone() : stage_.selectIndex());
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
        bool isCurrent = stage_.selectIndex() == TejieControl::stagesDone();
        int32_t lit = stage_.isDone() ? TejieControl::stepsOfStage : level() % TejieControl::stepsOfStage;
        if (!stage_.isDone() && !isCurrent) lit = 0;
        for (int32_t i = 0; i < TejieControl::stepsOfStage; ++i) {
            points_[i]->gray(i >= lit);
            clip_tejie[i]->visible(i < lit);
        }
        showIf(isCurrent, xudi1, lab_xiaohao, lab_dengji, but_jh);
        showIf(stage_.isDone(), lab_yjh);
        showIf(!stage_.isDone() && !isCurrent, lab_kq);
        upDatePro();
    }
    void upDatePro() {
        const Value &now = TejieControl::levelRow(level()), &next = TejieControl::levelRow(level() + 1);
        attributes_.setGrowth(now["property"], next["property"], myself().faction, "max");
        if (next.isNull()) return;
        int64_t held = Needed(next).held();
        lab_xiaohao.text(next.s("name"));
        lab_dengji.text(colored(held >= next.i("sub_num") ? Color::GREEN_S : Color::RED_S,
                                std::to_string(held) + " / " + next.s("sub_num")));
    }
    void rise() {
        if (!TejieControl::tejieupBooGan()) Prompts::showKuaiJie("tejie");
        session<TejieControl>().lvlup();
    }

    TeJieStage& stage_ = view_jieduan.add<TeJieStage>();
    ProTextShow attributes_;
    const std::array<Image*, 8>& points_ = s;
    BaseControl server_;
};

const Registered<TejieView> tejieView;

}  // namespace
