#include "base/text.h"
#include "features/companions/freeoutfits/events.h"
#include "gamedata/Definitions.h"
#include "gamedata/DragVO.h"
#include "gamedata/EqConst.h"
#include "gamedata/Prompts.h"
#include "gamedata/UserData.h"
#include "gamedata/XinHuoDongGanS.h"
#include "mianfeishizhuangUI.h"
#include "screens/panels/ActivityTime.h"
#include "screens/panels/events.h"
#include "screens/panels/MenuParams.h"
#include "screens/widgets/TabPane.h"
#include "world/replication/events.h"

namespace {

constexpr int32_t activityId = XinHuoDongGanS::MianFeiShiZhuangId;

// The player's progress. Null if the activity isn't running.
const XinHuoDong* activity() { return session<XinHuoDongGanS>().getAwartdBySounInd(activityId); }
// The kind of the reward in a row of the activity. The row has one item for each gender, or a single one for both.
int32_t pieceOf(const Value& row) {
    const Value& cids = row["award_items"];
    if (cids.size() == 1) return cids[0].i();
    for (const Value& cid : cids.items()) {
        int32_t sex = table("item")[cid.i()].i("sex");
        if (!sex || sex == myself().gender) return cid.i();
    }
    return 0;
}

// The window of an activity with three stages. In each stage the player does two deeds, and gets a piece for his
// figure: first footprints, then wings, and at last an outfit.
struct MianFeiShiZhuang : mianfeishizhuangUI {
    TabPane& tabs = add<TabPane>(then(&MianFeiShiZhuang::choose), false);
    int stage = 0;                     // the selected stage, from 0
    std::array<std::string, 2> links;  // lead to the places where the player does the two deeds

    MianFeiShiZhuang() {
        tabs.addBtnArr({&footprintsButton, &wingsButton, &outfitButton});
        click(firstDeedButton, [this] { Prompts::exeStr(links[0]); });
        click(secondDeedButton, [this] { Prompts::exeStr(links[1]); });
        click(claimButton, [this] { XinHuoDongGanS::sendDatas(activityId, stage, 0); });
        redrawOn(Events::mianfeishizhuangUpdate, &MianFeiShiZhuang::setShowData);
        redrawOn(Events::return_xinhuodonglist, &MianFeiShiZhuang::setShowData);
        periodLabel.text(activityTime(activityId));
    }
    void opened() override {
        showFigure();
        tabs.setindex(stage, true);
        SendEvent(Events::send_xinhuodonglist);
    }

    // Shows a figure in the outfit of the third stage and with the wings of the second one.
    void showFigure() {
        constexpr size_t wingsStage = 1, outfitStage = 2;
        auto rows = session<XinHuoDongGanS>().getOtherHDArr(activityId);
        if (rows.size() <= outfitStage) return;
        UsData figure;
        figure.gender = myself().gender;
        figure.wear(EqConst::SHIZ, std::make_shared<EquipVO>(pieceOf(rows[outfitStage].row)));
        figure.wear(EqConst::WING, std::make_shared<EquipVO>(pieceOf(rows[wingsStage].row)));
        figureViewer.setData(&figure);
    }

    // The player can only open a stage when he has taken the reward of the one before.
    void choose(int newStage) {
        constexpr int32_t takeFirstReward = 215220, takeSecondReward = 215221;
        const XinHuoDong* progress = activity();
        bool isOpen = !newStage || (progress && progress->stateOf(newStage - 1) == XinHuoDong::Taken);
        if (!isOpen) {
            tabs.setselected(stage);
            return alertLanguage(newStage == 1 ? takeFirstReward : takeSecondReward);
        }
        stage = newStage;
        setShowData();
    }
    // Shows the selected stage: its reward, its two deeds, and which of them the player has done.
    void setShowData() {
        auto rows = session<XinHuoDongGanS>().getOtherHDArr(activityId);
        if (stage >= static_cast<int>(rows.size())) return;
        showIf(stage > 0, previousPieceImage);
        rewardClip.index(stage);
        const Value& row = rows[stage].row;
        rewardBox.show(pieceOf(row));

        // Four texts for each of the two deeds: "picture|item|description|link".
        constexpr size_t textsPerDeed = 4;
        auto texts = split(row["special_condition_desc"].view(), '|');
        texts.resize(2 * textsPerDeed);
        showDeed(firstDeedImage, firstDeedBox, firstDeedLabel, links[0], &texts[0]);
        showDeed(secondDeedImage, secondDeedBox, secondDeedLabel, links[1], &texts[textsPerDeed]);

        const XinHuoDong* progress = activity();
        if (progress) showState(progress->countOf(stage), progress->stateOf(stage));
        else showState(0, XinHuoDong::NotYet);
    }
    static void showDeed(Image& image, Basebox& item, Label& label, std::string& link, const std::string_view* texts) {
        image.skin(texts[0]);
        item.show(Value(texts[1]).i());
        label.text(texts[2]);
        link = texts[3];
    }
    // `doneDeeds` has the bit 1 for the first deed and the bit 2 for the second. `state` is that of the reward.
    void showState(int32_t doneDeeds, int32_t state) {
        bool isFirstDone = doneDeeds & 1, isSecondDone = doneDeeds & 2, isTaken = state == XinHuoDong::Taken;
        showIf(!isFirstDone, firstDeedButton);
        showIf(isFirstDone, firstDoneImage);
        showIf(!isSecondDone, secondDeedButton);
        showIf(isSecondDone, secondDoneImage);
        showIf(!isTaken, claimButton);
        showIf(isTaken, claimedImage);
        claimButton.disabled(state == XinHuoDong::NotYet);
    }
};

const Registered<MianFeiShiZhuang> mianfeisz("mianfeisz");

}  // namespace
