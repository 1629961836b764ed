#include "screens/widgets/User_bw.h"

#include "gamedata/DragVO.h"
#include "gamedata/Prompts.h"
#include "gamedata/ThingData.h"
#include "script/Offer.h"

// Places a slot for each treasure over its picture in the layout. A tap selects the slot. The empty slot for the pearl
// also shows the player where he can get one.
void User_bw::init(bool isOwn, const std::string& from) {
    constexpr int pearl = 53;
    for (int part : parts) {
        UIBase3D& picture = *getComp("img_" + std::to_string(part));
        auto& slot = add<Itembox>("");
        slot.setPosition(picture.x(), picture.y());
        slot.name = std::to_string(part);
        slot.itemFrom = from;
        slots_[part] = &slot;
        int64_t isForOwnPearl = isOwn && part == pearl;
        listen(slot, UIEvent::click, [this, tapped = &slot, isForOwnPearl] {
            selectItem(*tapped);
            if (isForOwnPearl && !tapped->data()) Prompts::showKuaiJie("pelmarbaozhu");
        });
    }
    frame_.setSize(74, 74);
    frame_.mouseEnabled = false;
    add(frame_.self());  // again, so that it lies above the slots
    selectFirst();
}

void User_bw::show(int part, const Hooks::Item& worn) {
    if (slots_.contains(part)) slots_[part]->data(worn);
}

void User_bw::setUsData(std::shared_ptr<const UsData> player) {
    for (int part : parts) show(part, player ? player->wornAt(part) : nullptr);
    selectFirst();
}

void User_bw::selectItem(const Basebox& slot) {
    frame_.setPosition(slot.x() - 2, slot.y() - 2);
    frame_.visible(true);
}

void User_bw::selectFirst() {
    constexpr int first = 15;
    if (slots_.contains(first)) selectItem(*slots_[first]);
}

static const Registered<User_bw> treasures;
static const Offer<&User_bw::setUsData, &User_bw::clearSelected> treasureMembers;
static const OfferMember treasuresForScripts[] = {
    {"init", &User_bw::init, false, ""},
    {"selectItem",
     [](User_bw& treasures, Basebox* slot) {
         if (slot) treasures.selectItem(*slot);
     }},
};
