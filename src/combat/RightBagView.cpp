#include "combat/Merchant.h"
#include "combat/potions.h"
#include "combat/SkillStore.h"
#include "gamedata/Definitions.h"
#include "gamedata/ItemDataManager.h"
#include "kuaijieshiyongUI.h"
#include "screens/Watcher.h"
#include "world/map/MapUtil.h"
#include "world/player/KeyboardControl.h"

namespace {

// Some maps have an item of their own for the second place, whatever the player has put there. Where his potions are
// used up the strongest that he has take their place.
int32_t itemAt(int32_t slot) {
    if (slot == SkillStore::HotKeyPro2)
        for (const Value& pair : table("fight_sundry")[28].items())
            if (pair[0].i() == MapUtil::here()) return pair[1].i();
    int32_t chosen = session<SkillStore>().getHotKeyByIndex(slot);
    std::string effect = Potions::effectOf(chosen);
    bool isUsedUp = !heldOf(chosen) && (effect == Potions::healing || effect == Potions::mana);
    Potions::Item other = isUsedUp ? Potions::best(effect) : nullptr;
    return other ? other->cid : chosen;
}

// Two items that one thumb uses.
struct RightBagView : kuaijieshiyongUI {
    RightBagView() {
        show(SkillStore::HotKeyPro1, but_1, lab_shuliang, 'R');
        show(SkillStore::HotKeyPro2, but_2, lab_shuliang1, 'T');
    }
    void show(int32_t slot, Button& button, Label& count, char key) {
        click(button, [slot] { use(itemAt(slot)); });
        session<KeyboardControl>().addUiClickEvent(button, Key{key}, std::string(1, key));
        follow(*this, [slot] { return itemAt(slot); }).tell([button = &button](int32_t cid) {
            button->skin(cid ? "png.skill." + std::to_string(cid) : "png.mobile.btn_jineng1");
            button->setSize(58, 58);
        });
        follow(*this, [slot] { return countOf(itemAt(slot)); }).tell([count = &count](const std::string& held) {
            count->text(held);
        });
    }
    static std::string countOf(int32_t cid) { return cid ? std::to_string(heldOf(cid)) : ""; }
    static void use(int32_t cid) {
        if (auto item = session<ItemDataManager>().getVoByCid(cid)) ItemDataManager::use(item);
        else Merchant::offer(cid);
    }
};

const Registered<RightBagView> rightBagView;

}  // namespace
