#include "animations/GameClip2D.h"
#include "features/character/panel/ProViewJueSe.h"
#include "gamedata/AnCategory.h"
#include "gamedata/Definitions.h"
#include "gamedata/events.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/Prompts.h"
#include "gamedata/UserData.h"
#include "juese_rongyaoUI.h"
#include "screens/widgets/User_eq.h"
#include "script/Offer.h"

namespace {

constexpr int firstPart = 41, lastPart = 50;  // of the honour equipment

// The page of the character window with the honour equipment (荣耀). It shows the slots, an animation of the selected
// piece, and the sum of the attributes.
struct JueSeRongYaoView : juese_rongyaoUI {
    GameClip2D& pieceAnimation = animationBox.add<GameClip2D>();

    JueSeRongYaoView() {
        equipmentView.init(true);
        equipmentView.setVisJia(false);
        equipmentView.selectClickHandler(then(&JueSeRongYaoView::showLook));
        click(setButton, [] { User_eq::showSet(myself(), LevelSuits::Honour); });
        click(sourceButton, [] { Prompts::showKuaiJie("rongyao"); });
        addEvent({Events::add_bodyitem, Events::delete_bodyitem}, [this](int32_t part) {
            equipmentView.addvo(part);
            if (part >= firstPart && part <= lastPart) showAttributes();
        });
    }
    void dataSource(const Value&) override {
        equipmentView.upDateType(User_zb::Honour);
        showAttributes();
    }

    // Shows the piece in the selected slot. For an empty slot this is an example of such a piece, in grey.
    void showLook(Basebox* slot) {
        int place = std::min(slot->index - 1, lastPart - firstPart);
        const Value& examples = table("fight_sundry")[12]["zbid"];
        int32_t cid = slot->data() ? slot->data()->cid : examples[place].i();
        pieceAnimation.gray(!slot->data());
        if (cid) pieceAnimation.setSourcedata("effect", AnCategory::getUserEQ(cid), true);
    }
    void showAttributes() {
        Value sum = Value::list();
        for (const auto& worn : myself().eqvoarr) {
            bool isHonourPiece = worn && worn->part >= firstPart && worn->part <= lastPart;
            if (isHonourPiece) MoreUtil::addPro(sum, getproperArrByFac(worn->property));
        }
        auto attributes = getNeedProArr(sum, myself().faction);
        nothingWornImage.visible(attributes.empty());
        attributeList.array<ProViewJueSe>(std::move(attributes));
    }
};

const Registered<JueSeRongYaoView> jueSeRongYaoView;
const OfferAs honourSet("JueSeRongYaoView.showTips", [] { User_eq::showSet(myself(), LevelSuits::Honour); });

}  // namespace
