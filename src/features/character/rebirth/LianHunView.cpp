#include "engine/sprites/Arc.h"
#include "features/character/rebirth/messages.h"
#include "gamedata/Definitions.h"
#include "gamedata/events.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/Prompts.h"
#include "gamedata/UrlManager.h"
#include "gamedata/UserData.h"
#include "lianhun_huodeUI.h"
#include "lianhunUI.h"
#include "net/ScriptRows.h"
#include "screens/panels/rules.h"
#include "screens/texts.h"
#include "screens/widgets/Color.h"
#include "screens/widgets/Needed.h"
#include "screens/widgets/NewbieControl.h"
#include "screens/widgets/ProTextShow.h"
#include "screens/widgets/Sheet.h"
#include "screens/widgets/UIeffadd.h"
#include "script/Offer.h"
#include "velm/ObjFilterUtil.h"
#include "velm/UILoader.h"
#include "velm/UIMouseMgr.h"
#include "world/replication/events.h"

#include <span>

namespace {

const Refusal rebirths(Silent, {beReborn});

// A character can exchange levels for rebirth pills this many times. Each time he loses this many levels.
constexpr int32_t exchangeLimit = 3, levelsLost = 5;

const Value& rowOf(int32_t rebirths) { return table("transmigration")["data_base"][rebirths]; }
int32_t highestRebirth() { return static_cast<int32_t>(table("transmigration")["data_base"].size()) - 1; }
int32_t pillsHeld(const Value& row) { return heldOf(row.i("cultivation")); }

bool canRise() {
    const Value &row = rowOf(myself().trangeLvl), &nextRow = rowOf(myself().trangeLvl + 1);
    if (nextRow.isNull()) return false;
    bool hasPills = row.i("cultivation") && pillsHeld(row) >= row.i("item_num");
    return hasPills && myself().lvl >= row.i("level");
}

struct LianHunControl : BaseControl {
    LianHunControl() {
        reply(beReborn, [](int32_t level) {
            myself().trangeLvl = level;
            SendEvent(Events::renturnchangetranlvl);
        });
        refused(beReborn, [] {
            constexpr int32_t levelAndPillsNeeded = -3808;
            int32_t rebirths = myself().trangeLvl;
            Alert(language(levelAndPillsNeeded, rebirths + 1, rowOf(rebirths).i("level")));
        });
    }
    void lvlUp() { con.Send(beReborn); }
    void duihuan() { con.Send(exchangeForRebirth); }
};

// The page on which the player exchanges some of his levels for rebirth pills.
struct LianHunDuiHuanView : lianhun_huodeUI {
    UIBase3D* opener = nullptr;  // the button that opens and closes the page; null if a script has opened it

    LianHunDuiHuanView() {
        click(closeButton, [this] { removeSelf(); });
        click(exchangeButton, [] {
            constexpr int32_t noExchangeLeft = -3807;
            if (myself().tranNum >= exchangeLimit) AlertCode(noExchangeLeft);
            else MessageAlert(askToSink, {.cancel = true});
        });
        addEvent(Events::renturnchangetranlvl, [this] { setData(); });
    }
    // The question before the exchange. The pills are for the next rebirth, which also needs a level. If the player
    // would be below that level after the exchange, the question begins with a warning.
    static Asking askToSink() {
        int32_t newLevel = myself().lvl - levelsLost, neededLevel = rowOf(myself().trangeLvl).i("level");
        std::string from = std::to_string(myself().lvl), to = std::to_string(newLevel);
        std::string warning;
        if (newLevel < neededLevel)
            warning = "降到" + to + "级后，还不能转生，那要" + std::to_string(neededLevel) + "级。";
        return {warning + "等级会从" + from + "级降到" + to + "级，不能退回。每个角色只能兑换" +
                    std::to_string(exchangeLimit) + "次，等级越高，丹药越多。确定兑换吗？",
                [] { session<LianHunControl>().duihuan(); }};
    }
    void addedToStage() override {
        setData();
        UIMouseMgr::stage.add(UIEvent::mouseUp, then(&LianHunDuiHuanView::released));
    }
    void removedFromStage() override {
        UIMouseMgr::stage.remove(UIEvent::mouseUp, then(&LianHunDuiHuanView::released));
    }
    // Closes the page when the player taps anything else. The button that has opened the page closes it by itself.
    void released(const UIMouseEvent& event) {
        bool isOverOpener = opener && event.isOver(*opener);
        if (!event.isOver(*this) && !isOverOpener) removeSelf();
    }
    // Returns false if a player of this level can't exchange levels.
    bool setData() {
        int32_t level = myself().lvl, exchangesLeft = std::max(0, exchangeLimit - myself().tranNum);
        const Value& row = table("transmigration")["data_down"][level];
        showIf(row.isNull(), unavailableImage, unavailableLabel);
        pillLabel.text(row["award_num"][0].s());
        exchangesLeftLabel.text(std::to_string(exchangesLeft) + " / " + std::to_string(exchangeLimit));
        exchangesLeftLabel.color(exchangesLeft ? Color::GREEN : Color::RED);
        levelLabel.fillIn(level);
        newLevelLabel.fillIn(level - levelsLost);
        return !row.isNull();
    }
};

// The page of the character window that shows the rebirths (转生) of the player. Some rebirths are milestones with a
// picture. A wheel shows the six milestones of a stage, and fills up with each rebirth.
struct LianHunView : lianhunUI {
    struct Milestone {
        std::string picture;
        int32_t rebirths;  // the number of rebirths that reaches it
    };
    static constexpr size_t milestonesPerStage = 6;
    static constexpr double wheelRadius = 185;

    std::vector<Milestone> milestones;
    std::vector<UILoader*> pictures;
    std::array<std::shared_ptr<GameClip2D>, milestonesPerStage> flames;
    std::shared_ptr<MaskArc> sector = make<MaskArc>(wheelRadius, wheelRadius, 0xFF000000, 0, 0);  // see fillBar()
    Sheet<LianHunDuiHuanView>& exchange_ = add<Sheet<LianHunDuiHuanView>>();
    ProTextShow attributes;
    const std::string rebirthCaption = rebirthButton.label();

    LianHunView() {
        attributes.setArr(attributeLabel, valueLabel, nextValueLabel);
        centerBox.addChild(sector);
        for (int32_t rebirths = 1; rebirths <= highestRebirth(); ++rebirths) {
            auto image = rowOf(rebirths)["image"].view();  // "picture|description", or empty
            if (!image.empty()) milestones.push_back({std::string(split(image, '|')[0]), rebirths});
        }
        for (size_t i = 0; i < milestonesPerStage; ++i) {
            pictures.push_back(&milestoneBox[i]->add<UILoader>());
            flames[i] = UIeffadd::addEffect(30, -6, "zs_huoyan", milestoneBox[i]);
        }
        click(rebirthButton, &LianHunView::rise);
        click(exchangeButton, [this] {
            if (LianHunDuiHuanView* exchange = exchange_.turn()) exchange->opener = &exchangeButton;
        });
        addEvent(Events::updateproconts, [this](int32_t cid) {
            if (cid == rowOf(myself().trangeLvl).i("cultivation")) upDateLvl();
        });
    }
    void dataSource(const Value&) override {
        upDateLvl();
        session<NewbieControl>().show("kaiqizhuansheng", rebirthButton, 1);
    }

    void upDateLvl() {
        int32_t rebirths = myself().trangeLvl;
        rebirthsLabel.text(std::to_string(rebirths));
        showDescription(rebirths);
        showWheel(rebirths);
        showStep(rebirths);
    }
    // Shows the description of the last milestone that the player has reached. Row 0 also has one.
    void showDescription(int32_t rebirths) {
        for (int32_t reached = 0; reached <= rebirths; ++reached) {
            auto parts = split(rowOf(reached)["image"].view(), '|');
            if (parts.size() > 1) descriptionLabel.text(std::string(parts[1]));
        }
    }
    // Shows the stage that the player is in, with its six milestones. Those that he has reached are lit, and so are the
    // lines between them.
    void showWheel(int32_t rebirths) {
        size_t stageCount = milestones.size() / milestonesPerStage, stage = 0;
        auto lastRebirthOf = [this](size_t stage) { return milestones[(stage + 1) * milestonesPerStage - 1].rebirths; };
        while (stage + 1 < stageCount && lastRebirthOf(stage) <= rebirths) ++stage;
        stageClip.index(static_cast<int>(stage));
        if (!stageCount) return;

        auto shownMilestones = std::span(milestones).subspan(stage * milestonesPerStage, milestonesPerStage);
        for (size_t i = 0; i < milestonesPerStage; ++i) {
            const Milestone& milestone = shownMilestones[i];
            bool isReached = rebirths >= milestone.rebirths, isPassed = rebirths > milestone.rebirths;
            pictures[i]->load(UrlManager::getLianHunimg(milestone.picture));
            pictures[i]->gray(!isReached);
            flames[i]->visible(isReached);
            lineImage[i]->visible(isPassed || (isReached && rebirths == highestRebirth()));
            lineImage[i]->mask(nullptr);
        }
        fillBar(shownMilestones, rebirths);
    }
    // The wheel has a bar from each milestone to the next one. This function shows a part of the bar to the next
    // milestone that the player hasn't reached yet: the part is as long as his progress towards it. The rest of the bar
    // is hidden by the mask `sector`, which covers the wheel clockwise from the top.
    void fillBar(std::span<const Milestone> stage, int32_t rebirths) {
        constexpr double degreesPerMilestone = 60, barStart = 15, barLength = 45;  // degrees
        auto next =
            std::ranges::find_if(stage, [=](const Milestone& milestone) { return milestone.rebirths >= rebirths; });
        if (next == stage.begin() || next == stage.end()) return;
        auto last = next - 1;
        double progress = double(rebirths - last->rebirths) / (next->rebirths - last->rebirths);
        double endAngle = double(last - stage.begin()) * degreesPerMilestone + barStart + barLength * progress;
        sector->arcRange = endAngle / 2;
        sector->arcRotation = endAngle / 2 - 90;
        lineImage[last - stage.begin()]->mask(sector);
    }
    // Shows what the next rebirth needs and what it gives.
    void showStep(int32_t rebirths) {
        const Value &row = rowOf(rebirths), &nextRow = rowOf(rebirths + 1);
        bool isHighest = nextRow.isNull();
        recommendedLevelLabel.text(row.s("levelsx"));
        showShare(levelLabel, myself().lvl, row.i("level"));
        showShare(pillLabel, pillsHeld(row), row.i("item_num"));
        if (!isHighest) pillIcon.skin("png.juese.zhuansheng." + row.s("cultivation"));
        showIf(!isHighest, rebirthButton, pillCaption, pillIcon, pillLabel, pillBackgroundImage, levelCaption,
               levelLabel, levelBackgroundImage, exchangeButton);
        showIf(isHighest, highestRebirthLabel);

        int64_t levelExp = static_cast<int64_t>(table("title")["level"][myself().lvl].d("exp"));
        int64_t surplusExp = std::max<int64_t>(0, myself().exp - levelExp);
        surplusExpLabel.text(MoneyUtil::getMoneyShowStr(static_cast<double>(surplusExp)));
        attributes.setGrowth(row["property"], nextRow["property"], myself().faction, "max");

        ObjFilterUtil::showEffect(rebirthButton, canRise());
        rebirthButton.label(canRise() ? rebirthCaption : language(Texts::howToGet));
    }
    void rise() {
        if (canRise()) session<LianHunControl>().lvlUp();
        else Prompts::showKuaiJie("zhuansheng");
    }
};

const Registered<LianHunView> rebirth;
const RedDot rebirthWaits("juese", 3, canRise);

// For scripts.
const ScriptCommand exchangeEvent("conversionlevel", exchangeForRebirth);
const Offer<&LianHunControl::lvlUp, &LianHunControl::duihuan, &LianHunView::upDateLvl, &LianHunDuiHuanView::setData>
    forScripts;

}  // namespace
