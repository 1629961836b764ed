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

// What the worn pieces of the divine outfit give together, beside their slots.
struct JueSeShenZhuang : juese_shenzhuangUI {
    JueSeShenZhuang() {
        view_sz.init(true);
        addEvent({Events::add_bodyitem, Events::delete_bodyitem}, [this](int32_t part) {
            view_sz.addvo(part);
            showSum();
        });
    }
    void dataSource(const Value&) override {
        view_sz.upDateType(User_zb::Divine);
        showSum();
    }
    void showSum() {
        constexpr int32_t first = 20, last = 30, shield = 24;
        Value sum;
        for (int32_t part = first; part <= last; ++part)
            if (auto worn = wornAt(part); worn && part != shield)
                MoreUtil::addPro(sum, getproperArrByFac(worn->property));
        auto all = getNeedProArr(sum, myself().faction);
        showIf(all.empty(), weichuandai);
        list_cz.array<ProViewJueSe>(std::move(all));
    }
};

// The slots of one kind, each with a picture behind what is worn there. Only scripts put them into their windows.
struct OutfitSlots : juese_shenzhuang_listUI {
    explicit OutfitSlots(User_zb::Page page) {
        constexpr int endOfPictures = 12;
        user_zb.init(true);
        user_zb.upDateType(page);
        user_zb.setOtherView(*this, endOfPictures);
        addEvent({Events::add_bodyitem, Events::delete_bodyitem}, [this](int32_t part) { user_zb.addvo(part); });
        bool isMan = myself().gender == 1;
        showIf(isMan, shenzhuang_di);
        showIf(!isMan, shenzhuang_di2);
    }
};
struct JueSeShenZhuangleft : OutfitSlots {
    JueSeShenZhuangleft() : OutfitSlots(User_zb::Divine) {
        click(btn_sz, &JueSeShenZhuangleft::showTips);
        click(btn_qiling, [] { User_eq::showSet(myself(), LevelSuits::Awakened); });
    }
    void showTips() { User_eq::showSet(myself(), LevelSuits::Divine); }
};
struct JueSeHunZhuangLeft : OutfitSlots {
    JueSeHunZhuangLeft() : OutfitSlots(User_zb::Soul) { showIf(false, btn_sz, btn_qiling, anniu_di); }
};

// What he wears with his second class or his third one.
struct JueXingLeftView : juese_juexing_listUI {
    TabPane& classes = add<TabPane>(then(&JueXingLeftView::showClass), false);

    JueXingLeftView() {
        user_zb.init(true);
        classes.addBtnArr({&btn_jx, &btn_lh});
        classes.setindex(0, true);
        addEvent({Events::add_bodyitem, Events::delete_bodyitem}, [this](int32_t part) { user_zb.addvo(part); });
        bool isMan = myself().gender == 1;
        showIf(isMan, shenzhuang_di);
        showIf(!isMan, shenzhuang_di2);
    }
    void dataSource(const Value&) override { classes.setindex(0); }
    void showClass(int which) {
        constexpr int32_t onlyTwo = 215281;
        if (which && getSelectJob() == 0) {
            alertLanguage(onlyTwo);
            return classes.setindex(0, true);
        }
        user_zb.funIndex(which + 1);
        user_zb.upDateType(User_zb::Worn);
    }
    int32_t getSelectJob() const {
        const auto& owned = session<UserData>().funArr;
        auto place = static_cast<size_t>(classes.index()) + 1;
        return place < owned.size() ? owned[place] : 0;
    }
};

const Registered<JueSeShenZhuang, JueSeShenZhuangleft, JueSeHunZhuangLeft, JueXingLeftView> jueSeShenZhuang;
const Offer<&JueXingLeftView::getSelectJob> chosenClass;
const Offer<&JueSeShenZhuangleft::showTips> tipsOfSet;
const OfferProperty slots("zbView", [](OutfitSlots& view) -> std::shared_ptr<Owner> { return view.user_zb.self(); });

}  // namespace
