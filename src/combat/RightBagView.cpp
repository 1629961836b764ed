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

// The item in a slot of the bar. In some scenes the second slot has an item that belongs to the scene, whatever the
// player has put there. If the player has no potions of the chosen kind left, the strongest other ones take their
// place.
int32_t itemAt(int32_t slot) {
    constexpr int64_t itemsOfScenes = 28;  // a row with pairs of scene and item
    if (slot == SkillStore::HotKeyPro2) {
        for (const Value& pair : table("fight_sundry")[itemsOfScenes].items()) {
            int32_t scene = pair[0].i(), item = pair[1].i();
            if (scene == MapUtil::here()) return item;
        }
    }
    int32_t chosen = session<SkillStore>().getHotKeyByIndex(slot);
    std::string effect = Potions::effectOf(chosen);
    bool isPotion = effect == Potions::healing || effect == Potions::mana;
    bool isUsedUp = isPotion && !heldOf(chosen);
    Potions::Item substitute = isUsedUp ? Potions::best(effect) : nullptr;
    return substitute ? substitute->cid : chosen;
}

// Two buttons on the main screen that use an item from the bag, mostly potions.
struct RightBagView : kuaijieshiyongUI {
    RightBagView() {
        show(SkillStore::HotKeyPro1, firstItemButton, firstCountLabel, 'R');
        show(SkillStore::HotKeyPro2, secondItemButton, secondCountLabel, 'T');
    }
    // Connects a slot of the bar with its button, the label with the number of items, and a key.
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
    // Uses the item, or offers to buy it if the player has none.
    static void use(int32_t cid) {
        if (auto item = session<ItemDataManager>().getVoByCid(cid)) ItemDataManager::use(item);
        else Merchant::offer(cid);
    }
};

const Registered<RightBagView> rightBagView;

}  // namespace
