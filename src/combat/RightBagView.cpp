#include "combat/events.h"
#include "combat/Merchant.h"
#include "combat/SkillStore.h"
#include "gamedata/Definitions.h"
#include "gamedata/events.h"
#include "gamedata/ItemDataManager.h"
#include "kuaijieshiyongUI.h"
#include "world/events.h"
#include "world/player/KeyboardControl.h"

namespace {

// Two items that one thumb uses.
struct RightBagView : kuaijieshiyongUI {
    struct Place {
        Button& button;
        Label& count;
        int32_t cid = 0;
    };
    Place places[2] = {{but_1, lab_shuliang}, {but_2, lab_shuliang1}};
    int32_t ofMap = 0;  // what the second one holds here, whatever the player has put there

    RightBagView() {
        click(but_1, [this] { use(places[0].cid); });
        click(but_2, [this] { use(places[1].cid); });
        session<KeyboardControl>().addUiClickEvent(but_1, Key{'R'}, "R");
        session<KeyboardControl>().addUiClickEvent(but_2, Key{'T'}, "T");
        addEvent(Events::add_hotkey, [this](int32_t index, int32_t) {
            if (index >= SkillStore::HotKeyPro1) shePro();
        });
        addEvent(Events::Hotkeyinit, &RightBagView::shePro);
        addEvent(Events::mapChange, &RightBagView::enter);
        addEvent(Events::updateproconts, [this](int32_t) { doFrameOnce(2, &RightBagView::showCounts); });
        addEvent(Events::r_bagListdata, &RightBagView::showCounts);
    }
    void start() override { shePro(); }

    void enter(int32_t map) {
        ofMap = 0;
        for (const Value& pair : table("fight_sundry")[28].items())
            if (pair[0].i() == map) ofMap = pair[1].i();
        shePro();
    }
    void shePro() {
        auto& store = session<SkillStore>();
        places[0].cid = store.getHotKeyByIndex(SkillStore::HotKeyPro1);
        places[1].cid = ofMap ? ofMap : store.getHotKeyByIndex(SkillStore::HotKeyPro2);
        for (Place& place : places) {
            place.button.skin(place.cid ? "png.skill." + std::to_string(place.cid) : "png.mobile.btn_jineng1");
            place.button.setSize(58, 58);
        }
        showCounts();
    }
    void showCounts() {
        for (Place& place : places)
            place.count.text(place.cid ? std::to_string(session<ItemDataManager>().getItemCntByItemCid(place.cid))
                                       : "");
    }

    static void use(int32_t cid) {
        if (auto item = session<ItemDataManager>().getVoByCid(cid)) ItemDataManager::use(item);
        else Merchant::offer(cid);
    }
};

const Registered<RightBagView> rightBagView;

}  // namespace
