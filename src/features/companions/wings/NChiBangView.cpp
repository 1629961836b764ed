#include "features/companions/hero/events.h"
#include "features/companions/hero/messages.h"
#include "features/companions/hero/XinheroMange.h"
#include "features/companions/wings/events.h"
#include "features/companions/wings/messages.h"
#include "features/goals/bar/events.h"
#include "gamedata/Definitions.h"
#include "gamedata/events.h"
#include "gamedata/JionPanel.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/Prompts.h"
#include "gamedata/rowIds.h"
#include "gamedata/UserData.h"
#include "screens/panels/rules.h"
#include "screens/widgets/ClipText.h"
#include "screens/widgets/Color.h"
#include "screens/widgets/Needed.h"
#include "screens/widgets/ProTextShow.h"
#include "screens/widgets/Regxing.h"
#include "screens/widgets/UIeffadd.h"
#include "script/Offer.h"
#include "script/ScriptEvents.h"
#include "session/hud/events.h"
#include "velm/ObjFilterUtil.h"
#include "world/notices/events.h"
#include "yingxiong_chibangyouUI.h"

namespace {

// The heroes share one pair of wings. Each tier of the wings has ten levels, which the player reaches by paying coins.
// From the last level he gets to the next tier with an item.
constexpr int32_t firstWingsGoal = 10029;  // the goal that the player has to reach for the first wings
constexpr int levelsPerTier = 10, highestPage = INT32_MAX;

const Value& rowOf(int32_t wing, int32_t level) { return table("pet_quality")[wing][std::max(level, 1) - 1]; }
// The row of the player's wings. Null if he has none.
const Value& currentRow() { return rowOf(myself().hrwinid, myself().hrwinlvl); }
bool isHighest() { return myself().hrwinid && currentRow().i("next_id") <= 0; }
// The row of the next level, or that of the first level in the next tier. For a player without wings it is the first
// row of all.
const Value& nextRow() {
    if (!myself().hrwinid) return rowOf(table("goal")[firstWingsGoal]["award_item"][0].i(), 1);
    const Value& nextLevel = rowOf(myself().hrwinid, std::max(myself().hrwinlvl, 1) + 1);
    return nextLevel.isNull() ? rowOf(currentRow().i("next_id"), 1) : nextLevel;
}
// Whether the player has the item or the coins for the next step. He isn't told what is missing.
bool canPay(const Value& row) {
    if (row.i("item_id")) return Needed(row).isThere();
    return MoneyUtil::haveAllMoney(row.d("copper"), Silently);
}
bool canTrain() {
    const Value& row = currentRow();
    if (row.isNull()) return session<JionPanel>().isReady(firstWingsGoal);
    return !isHighest() && hasReached(row.i("level")) && canPay(row);
}

const ScriptEvent<> upherowing_data("upherowing_data"), UP_HERO_WING("UP_HERO_WING");

// Stores the result of each step of training, also when a script has sent the command.
struct HeroWingControl : BaseControl {
    HeroWingControl() {
        reply(trainHeroWings, [](const HeroWing& wing) {
            constexpr int32_t blessing = 10206, points = 10207, newLevel = 215406;
            PlayerData& player = myself();
            int32_t gain = wing.lucky - player.hrwinexp;
            player.hrwinid = wing.id;
            player.hrwinlvl = wing.level;
            player.hrwinexp = wing.lucky;
            if (wing.isRisen != 1) return Alert(language(blessing) + std::to_string(gain) + language(points));
            alertLanguage(newLevel);
            SendEvent(upherowing_data);
        });
    }
    void sendWingRaise(int32_t mode) { con.Send(trainHeroWings, mode); }
};

// The page of the hero window in which the player trains the wings of his heroes. They make the heroes stronger, and
// also the player.
class NChiBangView : public yingxiong_chibangyouUI {
public:
    NChiBangView() {
        constexpr int32_t once = 0, automatically = 1;
        showIf(false, chooseButton, helpButton);
        assignRows();
        click(trainButton, [this] { train(once); });
        click(breakthroughButton, [this] { train(once); });
        click(automaticButton, [this] { train(automatically); });
        click(previousButton, [this] { showPage(page_ - 1); });
        click(nextButton, [this] { showPage(page_ + 1); });
        click(activateClip, [] { SendEvent(Events::sendzuoshangdata, firstWingsGoal); });
        addEvent(Events::jihuohero_chibang, [this] {
            SendEvent(Events::send_dun_win_shenqi);
            wingsPodium.celebrate(UIeffadd::JIHUO);
        });
        addEvent(Events::return_hero_zhaohuan, &NChiBangView::refresh);
        addEvent(Events::player_money_update, &NChiBangView::showCost);
        redrawOn(Events::updateproconts, &NChiBangView::showCost);
        server_.reply(trainHeroWings, *this, &NChiBangView::trained);
    }
    void startOver() override { page_ = highestPage; }
    void dataSource(const Value&) override { refresh(); }

private:
    // The first two rows of the layout are for the attributes of the heroes, and the other three for those of the
    // player.
    void assignRows() {
        ofHeroes_.setArr(std::array{&attributeLabel1, &attributeLabel2}, std::array{&valueLabel1, &valueLabel2},
                         std::array{&nextValueLabel1, &nextValueLabel2});
        ofHeroes_.setJianArr(std::array{&arrowImage1, &arrowImage2});
        ofHeroes_.setImglabArr(std::array{&rowImage1, &rowImage2});
        ofPlayer_.setArr(std::array{&attributeLabel3, &attributeLabel4, &attributeLabel5},
                         std::array{&valueLabel3, &valueLabel4, &valueLabel5},
                         std::array{&nextValueLabel3, &nextValueLabel4, &nextValueLabel5});
        ofPlayer_.setJianArr(std::array{&arrowImage3, &arrowImage4, &arrowImage5});
        ofPlayer_.setImglabArr(std::array{&rowImage3, &rowImage4, &rowImage5});
    }
    void trained(const HeroWing& wing) {
        if (wing.isRisen == 1) {
            page_ = highestPage;
            wingsPodium.celebrate(UIeffadd::SHENGJI);
        }
        refresh();
    }

    // Shows the wings of the heroes with their attributes. If the player has no such wings yet, there is a button that
    // activates them.
    void refresh() {
        bool hasWings = myself().hrwinid > 0;
        showIf(!hasWings, activateClip);
        showIf(hasWings, holyImage, holy_);
        showIf(hasWings && !isHighest(), stars_);
        showPage(page_);
        const Value &row = currentRow(), &next = nextRow();
        showGain(ofHeroes_, row["property"], next["property"]);
        showGain(ofPlayer_, row["player"]["property"], next["player"]["property"]);
        if (!hasWings) {
            showIf(false, trainButton, automaticButton, breakthroughButton, secondHeroImage, thirdHeroImage);
            return showIf(false, priceBackgroundImage, heldBackgroundImage, priceCaption, priceLabel, heldCaption,
                          heldLabel);
        }
        holy_.text(row.s("holyshow"));
        stars_.show(std::max(myself().hrwinlvl, 1), levelsPerTier);
        showCost();
    }
    static void showGain(ProTextShow& rows, const Value& property, const Value& nextProperty) {
        rows.setGrowth(property, isHighest() ? Value() : nextProperty, myself().faction);
    }

    // Shows the buttons that the player can use now, and the price of the next step.
    void showCost() {
        const Value& row = currentRow();
        if (row.isNull()) return;
        bool isLastLevel = row.i("item_id") != 0;  // the next step leads to a new tier
        bool isAllowed = hasReached(row.i("level"));
        bool showsOwnTier = page_ == XinheroMange::zhanqiJie(myself().hrwinid), canStep = showsOwnTier && !isHighest();
        showIf(isHighest(), highestTierImage);
        showIf(!isHighest(), priceCaption, priceLabel, heldCaption, heldLabel, priceBackgroundImage,
               heldBackgroundImage);
        showIf(canStep && isLastLevel, breakthroughButton);
        showIf(canStep && !isLastLevel && isAllowed, trainButton, automaticButton);

        // Some levels need the second or the third hero.
        bool isHeroMissing = canStep && !isLastLevel && !isAllowed, hasSecondHero = XinheroMange::isUnlocked(1);
        showIf(isHeroMissing && !hasSecondHero, secondHeroImage);
        showIf(isHeroMissing && hasSecondHero, thirdHeroImage);
        showPrice(row, isLastLevel);
        SendEvent(UP_HERO_WING);
    }
    void showPrice(const Value& row, bool isItem) {
        int64_t held = isItem ? Needed(row).held() : MoneyUtil::haveMoenyNum(MoneyUtil::Money);
        int32_t needed = isItem ? row.i("item_num") : row.i("copper");
        priceCaption.text(isItem ? Needed(row).name() : "金币");
        priceLabel.text(MoneyUtil::getMoneyShowStr(needed));
        heldLabel.text(MoneyUtil::getMoneyShowStr(static_cast<double>(held)));
        heldLabel.color(held >= needed ? Color::GREEN : Color::RED);
        ObjFilterUtil::showEffect(trainButton, trainButton.visible() && held >= needed);
    }

    // Shows the wings of a tier. `tier` begins with 0 and is at most that of the player.
    void showPage(int tier) {
        int ownTier = std::max(XinheroMange::zhanqiJie(myself().hrwinid), 0);
        page_ = std::clamp(tier, 0, ownTier);
        std::vector<int32_t> wings = rowIds(table("pet_quality"));
        if (wings.empty()) return;
        wingsPodium.show(std::to_string(wings[page_]));
        nameClip.index(page_);
        tierClip.index(page_ + 1);
        previousButton.visible(page_ > 0 && !isHighest());
        nextButton.visible(page_ < ownTier);
        showCost();
    }

    // `mode` is 1 to train until the next level.
    void train(int32_t mode) {
        constexpr int32_t noWingsYet = 10205, heroNeeded = 215384;
        const Value& row = currentRow();
        if (row.isNull()) return alertLanguage(noWingsYet);
        if (!hasReached(row.i("level"))) {
            int missingHero = XinheroMange::isUnlocked(1) ? 3 : 2;
            return Alert(language(heroNeeded, missingHero));
        }
        bool isPaidWithItem = row.i("item_id") != 0;
        bool hasEnough =
            isPaidWithItem ? Needed(row).isThere() : MoneyUtil::haveAllMoney(row.d("copper"), Aloud, false);
        if (hasEnough) session<HeroWingControl>().sendWingRaise(mode);
        else Prompts::showKuaiJie("yx_chibang");
    }

    Regxing& stars_ = addOver<Regxing>(starsImage, "png.comp.tipsxing", "png.comp.tipsxinghui", 44);
    ClipText& holy_ = addOver<ClipText>(holyClip);
    ProTextShow ofHeroes_, ofPlayer_;  // the attributes that the wings give to the heroes, and those for the player
    int page_ = highestPage;           // the shown tier
    BaseControl server_;
};

const RedDot heroWingsWait("hero", 2, canTrain);
const Registered<NChiBangView> nChiBangView;
const Controller<HeroWingControl> heroWingControl;
const Offer<&HeroWingControl::sendWingRaise> trainsHeroWings;  // for scripts

}  // namespace
