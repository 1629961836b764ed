#include "features/spirit/equipment/events.h"
#include "features/spirit/equipment/NewYuanShenBag.h"
#include "gamedata/UserData.h"
#include "screens/panels/UIopenManager.h"
#include "screens/widgets/AddTishi.h"
#include "screens/widgets/ProTextShow.h"
#include "script/Offer.h"
#include "yuanshen_xiangqingUI.h"

namespace {

enum Page { Level = 1, Star, Inherit };  // tabs of the window of spirits

// The window about a worn spirit, with buttons for everything that the player can do with it. `index` is its part.
struct NewYuanShenXiangQing : yuanshen_xiangqingUI {
    NewYuanShenGan& rules = session<NewYuanShenGan>();
    ProTextShow attributes;

    NewYuanShenXiangQing() {
        closeOther = false;
        attributes.setArr(attributeLabel, valueLabel);
        attributes.setImglabArr(rowImage);
        // Each button has a red dot as long as the player can use it for the spirit. `index` is the part on which the
        // spirit is worn.
        followRule(levelButton, &NewYuanShenGan::canRaiseLevel);
        followRule(starButton, &NewYuanShenGan::canAddStar);
        followRule(inheritButton, &NewYuanShenGan::hasHeir);
        followTishi(replaceButton, replaceButton.width() - 22, -6, [this] { return rules.hasBetterFor(index); });
        click(levelButton, [this] { go(Level); });
        click(starButton, [this] { go(Star); });
        click(inheritButton, [this] { go(Inherit); });
        click(replaceButton, [this] {
            close();
            session<NewYuanShenBag>().showView(NewYuanShenBag::Replace, index);
        });
    }
    // Shows the spirit with its attributes. If none is worn on the part, those of level 1 with one star are shown.
    void opened() override {
        auto piece = rules.wornOn(index);
        spiritView.dataSource(SpiritChoice{index});
        attributes.setRegText(Spirits::levelRow(index, piece ? std::max(piece->lucky, 1) : 1)["property"],
                              myself().faction);
        const Value& star = Spirits::starRow(piece ? piece->reglvl : 1);
        if (!star.isNull()) bonusLabel.text(star.s("add_property") + "%");
    }
    // Shows a red dot on the button as long as `rule` is true for the worn spirit.
    void followRule(UIBase3D& button, bool (NewYuanShenGan::*rule)(const EquipVO& piece) const) {
        followTishi(button, button.width() - 22, -6, [this, rule] {
            auto piece = rules.wornOn(index);
            return piece && (rules.*rule)(*piece);
        });
    }

    // Opens a page of the window of spirits, with this spirit already chosen.
    void go(Page page) {
        close();
        UIopenManager::Open({.type = "yuanshen", .index = page, .action = MenuParams::OPEN});
        if (page != Inherit)
            return SendEvent(Events::change_shengxing_sj_sx_cc, static_cast<int32_t>(page), SpiritChoice{index});
        SendEvent(Events::change_shengxing_cc, SpiritChoice{index, rules.wornOn(index)});
    }
};

const Registered<NewYuanShenXiangQing> newYuanShenXiangQing;
const OfferMember detailsForScripts[] = {
    {"showView", [](NewYuanShenXiangQing& view) { view.show(); }},
    {"closeView", [](NewYuanShenXiangQing& view) { view.close(); }},
    {"setBossData",
     [](NewYuanShenXiangQing& view, SpiritChoice spirit) {
         view.index = spirit.part;
         view.opened();
     }},
};

}  // namespace
