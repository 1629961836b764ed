#include "features/spirit/equipment/events.h"
#include "features/spirit/equipment/SpiritPage.h"
#include "gamedata/Definitions.h"
#include "gamedata/events.h"
#include "gamedata/Prompts.h"
#include "screens/texts.h"
#include "screens/widgets/Needed.h"
#include "screens/widgets/Regxing.h"
#include "script/Offer.h"
#include "yuanshen_shengxing_weiUI.h"
#include "yuanshen_shengxing_youUI.h"
#include "yuanshen_shengxingUI.h"

namespace {

constexpr int starsInRow = 10;

struct ShengXingOne : SpiritPlus<yuanshen_shengxing_weiUI, NewYuanShenBag::AddStar> {};

// The picture for the stars of a spirit. A row has ten of them. From 11 stars on the row begins again with moons, and
// from 21 on with suns.
std::string skinOf(int32_t stars) {
    constexpr const char* skins[] = {"png.zb_zhuzao.zb_xing", "png.zb_zhuzao.zb_yue", "png.zb_zhuzao.zb_tai"};
    return skins[std::clamp((stars - 1) / starsInRow, 0, 2)];
}

// The page on which a worn spirit gets stars. They increase its attributes and its highest level.
struct ShengXingTwo : yuanshen_shengxing_youUI {
    const std::string raiseText = raiseButton.label();
    Regxing& stars = add<Regxing>("", "", 36);
    int32_t part = 0;  // the part of the spirit

    ShengXingTwo() {
        stars.setPosition(76, 256);
        // The table has a row for each number of stars.
        int32_t mostStars = 0;
        for (const Value::Field& star : table("equip_illustrations_refine").fields())
            mostStars = std::max(mostStars, Value(star.name()).i());
        highestLabel.fillIn(mostStars);
        click(spiritView, [] { session<NewYuanShenBag>().showView(NewYuanShenBag::AddStar); });
        click(raiseButton, &ShengXingTwo::rise);
        click(howToGetButton, [] { Prompts::showKuaiJie("t_shengxing"); });
        addEvent(
            {Events::r_yuanbagdata, Events::upyuanshen_xing, Events::return_shengxing_yuanshen, Events::eqdata_update},
            &ShengXingTwo::refresh);
    }
    void dataSource(const Value& part) override { showSpirit(part.i()); }
    void showSpirit(int32_t newPart) {
        part = newPart;
        refresh();
    }

    // Shows the stars, and what the next one costs and brings.
    void refresh() {
        auto piece = session<NewYuanShenGan>().wornOn(part);
        if (!piece || !scene()) return;
        spiritView.dataSource(SpiritChoice{part});
        int32_t starCount = piece->reglvl;
        showStars(starCount);
        const Value &row = Spirits::starRow(starCount), &next = Spirits::starRow(starCount + 1);
        bool isHighest = next.isNull();
        showIf(!isHighest, materialLabel, costBackgroundImage, materialCaption, materialBackgroundImage, hintLabel,
               chanceLabel, hintBackgroundImage, chanceBackgroundImage, raiseButton, materialSlot, chanceCaption,
               costCaption, howToGetButton);
        showIf(isHighest, highestStarLabel);
        presentBonusLabel.text(row.s("add_property") + "%");
        presentLevelLabel.text(row.s("max_level"));
        nextBonusLabel.text(isHighest ? "Max" : next.s("add_property") + "%");
        nextLevelLabel.text(isHighest ? "Max" : next.s("max_level"));
        if (!isHighest) showCost(*piece, row);
    }
    // Shows a row of ten pictures. With 13 stars three of them are lit, and all of them are moons, see skinOf().
    void showStars(int32_t starCount) {
        int32_t litStars = starCount > 0 ? (starCount - 1) % starsInRow + 1 : 0;
        std::string lit = skinOf(starCount), dark = lit + "1";
        stars.skin(lit, dark);
        stars.show(litStars, starsInRow);
    }
    // Shows the material for the next star and the chance of success. If the player lacks material, the button leads to
    // places where he can get it.
    void showCost(const EquipVO& piece, const Value& row) {
        materialSlot.show(row.i("item_id"));
        materialLabel.fillIn(std::to_string(Needed(row).held()) + " / " + row.s("item_num"));
        chanceLabel.fillIn(row.s("rate"));
        raiseButton.label(session<NewYuanShenGan>().canAddStar(piece) ? raiseText : language(Texts::howToGet));
    }
    // Orders another star. If the player lacks the material, he is shown where he can get it.
    void rise() {
        auto piece = session<NewYuanShenGan>().wornOn(part);
        if (!piece) return;
        if (session<NewYuanShenGan>().canAddStar(*piece)) SendEvent(Events::send_yuanshen_qianghua, part);
        else Prompts::showKuaiJie("t_shengxing");
    }
};

struct NewYuanShenShengXing : SpiritPage<yuanshen_shengxingUI, NewYuanShenBag::AddStar> {};

const Registered<NewYuanShenShengXing, ShengXingOne, ShengXingTwo> newYuanShenShengXing;
const OfferMember starsOnPage[] = {{"setBossData", setSpirit<NewYuanShenShengXing>},
                                   {"setBossData", setSpirit<ShengXingTwo>}};

}  // namespace
