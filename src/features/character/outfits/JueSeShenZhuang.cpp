#include "features/character/panel/ProViewJueSe.h"
#include "gamedata/events.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/UserData.h"
#include "juese_juexing_listUI.h"
#include "juese_shenzhuang_listUI.h"
#include "juese_shenzhuangUI.h"
#include "screens/widgets/TabPane.h"
#include "screens/widgets/User_eq.h"
#include "script/Offer.h"

namespace {

// Shows the slots of the divine outfit (神装), and the sum of the attributes of all worn pieces.
struct JueSeShenZhuang : juese_shenzhuangUI {
    JueSeShenZhuang() {
        equipmentView.init(true);
        addEvent({Events::add_bodyitem, Events::delete_bodyitem}, [this](int32_t part) {
            equipmentView.addvo(part);
            showSum();
        });
    }
    void dataSource(const Value&) override {
        equipmentView.upDateType(User_zb::Divine);
        showSum();
    }
    void showSum() {
        constexpr int32_t firstPart = 20, lastPart = 30, shield = 24;
        Value sum;
        for (int32_t part = firstPart; part <= lastPart; ++part) {
            auto worn = wornAt(part);
            if (worn && part != shield) MoreUtil::addPro(sum, getproperArrByFac(worn->property));
        }
        auto attributes = getNeedProArr(sum, myself().faction);
        showIf(attributes.empty(), nothingWornImage);
        attributeList.array<ProViewJueSe>(std::move(attributes));
    }
};

// The slots of an outfit. Behind each piece there is a picture of the body part. Only the windows of scripts have this
// view.
struct OutfitSlots : juese_shenzhuang_listUI {
    explicit OutfitSlots(User_zb::Page page) {
        constexpr int endOfPictures = 12;
        equipmentView.init(true);
        equipmentView.upDateType(page);
        equipmentView.setOtherView(*this, endOfPictures);
        addEvent({Events::add_bodyitem, Events::delete_bodyitem}, [this](int32_t part) { equipmentView.addvo(part); });
        bool isMan = myself().gender == 1;
        showIf(isMan, manImage);
        showIf(!isMan, womanImage);
    }
};
// The slots of the divine outfit, with buttons for its two sets of bonuses.
struct JueSeShenZhuangleft : OutfitSlots {
    JueSeShenZhuangleft() : OutfitSlots(User_zb::Divine) {
        click(divineSetButton, &JueSeShenZhuangleft::showTips);
        click(awakenedSetButton, [] { User_eq::showSet(myself(), LevelSuits::Awakened); });
    }
    void showTips() { User_eq::showSet(myself(), LevelSuits::Divine); }
};
// The slots of the soul outfit (魂装).
struct JueSeHunZhuangLeft : OutfitSlots {
    JueSeHunZhuangLeft() : OutfitSlots(User_zb::Soul) {
        showIf(false, divineSetButton, awakenedSetButton, buttonsBackgroundImage);
    }
};

// The equipment that the player wears with his second or third class. Only the windows of scripts have this view.
struct JueXingLeftView : juese_juexing_listUI {
    TabPane& classes = add<TabPane>(then(&JueXingLeftView::showClass), false);

    JueXingLeftView() {
        equipmentView.init(true);
        classes.addBtnArr({&secondClassButton, &thirdClassButton});
        classes.setindex(0, true);
        addEvent({Events::add_bodyitem, Events::delete_bodyitem}, [this](int32_t part) { equipmentView.addvo(part); });
        bool isMan = myself().gender == 1;
        showIf(isMan, manImage);
        showIf(!isMan, womanImage);
    }
    void dataSource(const Value&) override { classes.setindex(0); }
    // Tab 0 is for the second class, and tab 1 for the third.
    void showClass(int tab) {
        constexpr int32_t learnThirdClassFirst = 215281;
        if (tab && getSelectJob() == 0) {
            alertLanguage(learnThirdClassFirst);
            return classes.setindex(0, true);
        }
        equipmentView.funIndex(tab + 1);
        equipmentView.upDateType(User_zb::Worn);
    }
    // The class of the selected tab. 0 if the player hasn't learnt it.
    int32_t getSelectJob() const {
        const auto& learntClasses = session<UserData>().funArr;
        auto classIndex = static_cast<size_t>(classes.index()) + 1;
        return classIndex < learntClasses.size() ? learntClasses[classIndex] : 0;
    }
};

const Registered<JueSeShenZhuang, JueSeShenZhuangleft, JueSeHunZhuangLeft, JueXingLeftView> jueSeShenZhuang;
const Offer<&JueXingLeftView::getSelectJob> chosenClass;
const Offer<&JueSeShenZhuangleft::showTips> tipsOfSet;
const OfferProperty slots("zbView",
                          [](OutfitSlots& view) -> std::shared_ptr<Owner> { return view.equipmentView.self(); });

}  // namespace
