/*
 * Lets the player pick one of his rings and try to refine it, and shows what the next level costs
 * and brings. A click sends an event, which TejieControl turns into a request to the server. The
 * answer reaches both: the control stores the new level and luck, and the page plays the effect
 * and draws the ring again from the control. So the control must have handled an answer before the
 * page reads the ring.
 */
#include "features/forge/skills/events.h"
#include "features/forge/skills/messages.h"
#include "features/forge/skills/TejieControl.h"
#include "gamedata/events.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/Prompts.h"
#include "gamedata/ShopVo.h"
#include "gamedata/UserData.h"
#include "screens/alerts/fillUp.h"
#include "screens/hooks.h"
#include "screens/widgets/Needed.h"
#include "screens/widgets/ProTextShow.h"
#include "screens/widgets/UIeffadd.h"
#include "screens/widgets/ZhuFuZhiAlert.h"
#include "tejie_xin_damosuipian_listUI.h"
#include "tejie_xin_damosuipianUI.h"
#include "velm/OfferRow.h"

namespace {

struct TeJieRegListItem : tejie_xin_damosuipian_listUI {
    TeJieRegListItem() { ringBox.mouseEnabled = false; }
    void dataSource(int32_t ring) {
        // The id of a ring is also its id in the item table.
        nameLabel.text(table("item")[ring].s("name"));
        ringBox.show(ring);
    }
};

// The page in which the player refines his special rings. A try can fail. Then it gives him luck, which increases the
// chance of the next try.
class TejieRefine : public tejie_xin_damosuipianUI {
public:
    TejieRefine() {
        ringList.clickRest = true;
        ringList.selectHandler(then(&TejieRefine::showRing));
        attributes_.setArr(attributeLabel, valueLabel, nextValueLabel);
        gains_.setPtype(ZhuFuZhiAlert::Luck);
        gains_.setPosition(luckLabel.x() + luckLabel.width() + 14, luckBar.y() - 120);
        click(sourceButton, [] { Prompts::showKuaiJie("tejiedamo"); });
        click(refineButton, [this] { refine(TejieControl::Plain); });
        click(buyAndRefineButton, [this] { refine(TejieControl::BuysMissing); });
        addEvent(Events::eqdata_update, &TejieRefine::upItemNums);
        server_.reply(Events::TEJIE_INFO, *this, [this](const RingRecord&) { upItemNums(); });
        server_.reply(refineRing, *this, &TejieRefine::returnDaMo);
    }
    void dataSource(const Value&) override {
        // The list is filled at once with the rings that the control knows already. The answer to
        // the request below then draws the selected ring again through upItemNums().
        ringList.array<TeJieRegListItem>(control_.ownRings());
        SendEvent(Events::TEJIE_INFO);
        ringList.selectedIndex(0);
    }

private:
    // The id of the selected ring, or null.
    const int32_t* selected() const { return ringList.selectedItem<int32_t>(); }
    void upItemNums() {
        // Answers and changes in the bag can also come while the page isn't on the screen. Then
        // there is nothing to draw.
        if (scene()) showRing(ringList.selectedIndex());
    }

    // Shows the selected ring with its attributes at this and at the next level, the price and the luck.
    void showRing(int) {
        if (!selected()) return;
        const SpecialRing& ring = control_.ring(*selected());
        const Value &row = TejieControl::refineRow(ring.id, ring.lvl),
                    &nextRow = TejieControl::refineRow(ring.id, ring.lvl + 1);
        // The skill is read from row 1, whatever level the ring has, as in
        // TejieControl::skillvl(), which compares skills by that row.
        int32_t skill = TejieControl::skillOf(TejieControl::refineRow(ring.id, 1)["skill_id"]);
        ringBox.show(ring.id);
        levelClip.text(std::to_string(ring.lvl));
        skillLevelLabel.text("LV:" + std::to_string(control_.skillvl(skill)));
        attributes_.setGrowth(row["property"], nextRow["property"], myself().faction, "max");

        // A ring is at its highest level when the table has no row for the next one. Price and
        // luck are read from that row, so they are shown only if it exists.
        bool isHighest = nextRow.isNull();
        showIf(!isHighest, refineButton, buyAndRefineButton, sourceButton, materialBox, materialLabel, coinsIcon,
               coinsLabel, missingPriceLabel);
        showIf(isHighest, highestLevelImage);
        if (isHighest) {
            luckBar.value(1);
            luckLabel.text("");
        } else {
            showCost(nextRow);
            showLuck(ring.xingyun, nextRow);
        }
    }
    void showCost(const Value& nextRow) {
        int32_t material = nextRow.i("item_id");
        // With 10 needed and 4 held, 6 are missing. With 12 held it is 0 and not -2, and the price
        // for the missing ones stays hidden.
        int64_t held = heldOf(material), missing = std::max<int64_t>(nextRow.i("item_num") - held, 0);
        materialBox.show(material);
        materialLabel.text(std::to_string(held) + "/" + nextRow.s("item_num"));
        auto offer = Hooks::getShopVo(material);  // null if the shop doesn't sell the material
        showIf(offer && missing, missingPriceLabel);
        if (offer) missingPriceLabel.text("补足需" + Price(offer->MoneyType, missing * offer->money).text());
        auto coins = static_cast<double>(MoneyUtil::haveMoenyNum(MoneyUtil::Money));
        coinsLabel.text(MoneyUtil::getMoneyShowStr(coins) + "/" + nextRow.s("copper"));
    }
    void showLuck(int32_t luck, const Value& nextRow) {
        // At least 1, so that a row with a limit of 0 doesn't lead to a division by zero.
        double maxLuck = std::max(1., nextRow.d("up_lucky"));
        luckLabel.text(std::to_string(luck) + "/" + nextRow.s("up_lucky"));
        // A luck of 30 with a limit of 120 fills a quarter of the bar. Luck above the limit leaves
        // it full.
        luckBar.value(std::min(1., luck / maxLuck));
    }

    void refine(TejieControl::RefineType type) {
        if (!selected()) return;
        // The order is only prepared here. It is either handed to fillUp() together with the
        // material, or sent directly below.
        Order refineIt{Events::TEJIE_REFINE, *selected(), static_cast<int32_t>(type)};
        Needed material(TejieControl::refineRow(*selected(), control_.ring(*selected()).lvl + 1));
        if (type == TejieControl::BuysMissing || material.isThere()) fillUp(material.cid, material.count, refineIt);
        else refineIt();  // the server refuses it and tells the player why
    }
    // Shows the result, unless the player has selected another ring since.
    void returnDaMo(const RingRefined& result, const Asked<RefineRing>& request) {
        // The ring of the request counts, not the one selected now. The control has its own
        // handler for the answer, so the result isn't lost if the page ignores it.
        if (!selected() || *selected() != request->id) return;
        if (result.ok) UIeffadd::playOnceEff("qianghuachenggong", *this, 670, 90);
        else if (result.luck > 0) gains_.push(std::to_string(result.luck));
        upItemNums();
    }

    TejieControl& control_ = session<TejieControl>();
    BaseControl server_;
    ProTextShow attributes_;
    ZhuFuZhiAlert& gains_ = add<ZhuFuZhiAlert>();
};

const Registered<TejieRefine> tejieRefine;
const OfferRow<TeJieRegListItem> refinedRow;

}  // namespace
