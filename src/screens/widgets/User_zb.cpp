#include "screens/widgets/User_zb.h"

#include "gamedata/EqConst.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/Prompts.h"
#include "gamedata/UserData.h"
#include "script/Offer.h"

namespace {

constexpr int lastSlot = 12, firstOfRebirth = 21, lastOfRebirth = 26;
constexpr int divineParts[] = {0, 30, 29, 20, 28, 22, 25, 21, 26, 27, 24, 23, 62};  // by slot

bool isOfRebirth(int slot) { return slot >= firstOfRebirth; }
// Whether a slot exists only on the page of the divine equipment. These are the shield and the hat.
bool isOnlyDivine(int slot) { return slot == 10 || slot == 12; }

}  // namespace

// Makes the slots: 1 to 12 are for the usual equipment, and 21 to 26 for the pieces that a player gets by rebirths. An
// empty slot may show a plus sign, which leads to places where the player gets equipment.
void User_zb::init(bool isOwn, const std::string& from) {
    self_ = isOwn;
    from_ = from;
    for (int slot = 1; slot <= lastSlot; ++slot) addSlot(slot);
    for (int slot = firstOfRebirth; slot <= lastOfRebirth; ++slot) addSlot(slot);
    for (const auto& [slot, box] : slots_) {
        UIBase3D* plusSign = getComp("jiahao" + std::to_string(slot));
        if (!plusSign) continue;
        add(plusSign->self());  // again, so that it lies above the slots
        click(*plusSign, &User_zb::openMore);
    }
    frame_.mouseEnabled = false;
    frame_.visible(false);
    refresh();
}

// Adds a slot over its picture in the layout. Some layouts don't have all slots. A tap selects the slot.
void User_zb::addSlot(int slot) {
    UIBase3D* picture = getComp("img_" + std::to_string(slot));
    if (!picture) return;
    auto& box = add<Itembox>("");
    box.setPosition(picture->x(), picture->y());
    box.name = std::to_string(slot);
    box.index = slot;
    box.itemFrom = from_;
    listen(box, UIEvent::click, [this, tapped = &box] {
        bool isLocked = tapped->lock();
        if (!isLocked) selectItem(*tapped);
    });
    slots_[slot] = &box;
}

void User_zb::upDateType(int page) {
    if (page_ != page) {
        page_ = page;
        selected_ = nullptr;
    }
    refresh();
}

void User_zb::usdata(std::shared_ptr<const UsData> shown) {
    shown_ = std::move(shown);
    refresh();
}

const UsData* User_zb::usdata() const { return self_ ? &myself() : shown_.get(); }

void User_zb::funIndex(int set) {
    if (set_ != set) {
        set_ = set;
        selected_ = nullptr;
    }
    refresh();
}

Hooks::Item User_zb::wornAt(int part) const {
    const UsData* player = usdata();
    // The player has a set of equipment for each of his classes, and `set_` selects one. Of other players the client
    // knows only what they wear now. `player` may be a copy of the player's own data, so the ids are compared.
    if (set_ >= 0 && player && player->id == myself().id) {
        auto place = static_cast<size_t>(part - 1);
        const auto& worn = session<ItemDataManager>().getEQarrByIndex(static_cast<size_t>(set_));
        return place < worn.size() ? worn[place] : nullptr;
    }
    return player ? player->wornAt(part) : nullptr;
}

UsData User_zb::dressed() const {
    UsData player = *usdata();
    for (int32_t part = 1; part <= EqConst::DOULI; ++part)
        player.wear(part, asEquip(std::const_pointer_cast<DragVO>(wornAt(part))));
    return player;
}

int User_zb::partAt(int slot) const {
    constexpr int rebirthOffset = 50, soulOffset = 30, honourOffset = 40;
    if (isOfRebirth(slot)) return slot + rebirthOffset;
    if (page_ == Divine) return divineParts[slot];
    if (page_ != Soul && page_ != Honour) return slot;
    int offset = page_ == Soul ? soulOffset : honourOffset;
    return slot == 11 ? offset + 10 : offset + slot;  // these pages have no slot 10, and their parts no gap there
}

bool User_zb::isShown(int slot) const {
    if (isOfRebirth(slot)) return page_ == Worn && set_ == 2;
    return page_ == Divine || !isOnlyDivine(slot);
}

// The picture that an empty slot shows, as an index in its clip. There is one for each page, and on the page of the
// worn equipment one for each further set. `set` is the index of the shown set.
int User_zb::pictureOf(int slot, int set) const {
    constexpr int firstOfSets = 3;
    bool isFurtherSet = self_ && set > 0;
    if (page_ == Worn) return isFurtherSet ? firstOfSets + set : 0;
    return isOnlyDivine(slot) ? int{Soul} : page_;
}

void User_zb::refresh() {
    if (slots_.empty()) return;
    int set = set_ >= 0 ? set_ : static_cast<int>(ItemDataManager::getFunIndex());
    for (const auto& [slot, box] : slots_) {
        UIBase3D& place = *getComp("img_" + std::to_string(slot));
        showIf(isShown(slot), *box, place);
        if (auto* clip = dynamic_cast<Clip*>(&place)) clip->index(pictureOf(slot, set));
        show(slot);
    }
    selectItem(selected_ && isShown(selected_->index) ? *selected_ : *slots_[1]);
}

void User_zb::show(int slot) {
    Itembox& box = *slots_[slot];
    box.data(wornAt(partAt(slot)));
    bool canGetMore = page_ != Honour && (page_ != Worn || set_ > 0);
    bool isEmptySlot = !box.data() && isShown(slot);
    if (UIBase3D* plusSign = getComp("jiahao" + std::to_string(slot)))
        plusSign->visible(visjia_ && canGetMore && isEmptySlot);
    if (auto picture = pictures_[slot].lock()) picture->visible(box.data() != nullptr);
    if (&box == selected_) select_(selected_);
}

void User_zb::addvo(int part) {
    for (const auto& [slot, box] : slots_)
        if (partAt(slot) == part) show(slot);
}

void User_zb::setOtherView(const View& window, int end) {
    pictures_.clear();
    for (int slot = 1; slot < std::min(end, firstOfRebirth); ++slot)
        for (int32_t gender = 1; gender <= 2; ++gender) {
            UIBase3D* picture = window.getComp("img_" + std::to_string(slot) + (gender == 2 ? "2" : ""));
            if (!picture) continue;
            picture->visible(false);
            if (gender == myself().gender) pictures_[slot] = picture->self();
        }
    refresh();
}

void User_zb::setVisJia(bool on) {
    visjia_ = on;
    refresh();
}

void User_zb::setShowTips(bool on) {
    for (const auto& [slot, box] : slots_) box->showTips = on;
}

void User_zb::selectItem(Basebox& slot) {
    selected_ = &slot;
    frame_.setPosition(slot.x() - 2, slot.y() - 2);
    frame_.setSize(slot.width() + 4, slot.height() + 4);
    frame_.visible(slot.visible());
    add(frame_.self());
    select_(selected_);
}

void User_zb::clearSelected() {
    selected_ = nullptr;
    frame_.visible(false);
}

// Shows the player where he can get equipment for the present page. The names are rows of the table "chanchu".
void User_zb::openMore() {
    if (page_ == Divine) return Prompts::showKuaiJie("szdh");
    if (page_ == Soul) return Prompts::showKuaiJie("hunzhuang");
    bool isAwakenedSet = set_ == 1;
    Prompts::showKuaiJie(isAwakenedSet ? "juexing" : "lunhui");
}

// For scripts.
static void showSlots(User_zb& slots, int first, int last, int step, bool on) {
    for (int slot = first; slot <= last; slot += step) {
        if (Itembox* box = slots.getitemBox(slot)) showIf(on, *box, *slots.getComp("img_" + std::to_string(slot)));
        if (UIBase3D* plus = on ? nullptr : slots.getComp("jiahao" + std::to_string(slot))) plus->visible(false);
    }
}

static const Registered<User_zb> treasuresRow;
static const Offer<&User_zb::selectClickHandler, &User_zb::clearSelected, &User_zb::getitemBox, &User_zb::addvo,
                   &User_zb::setVisJia, &User_zb::setShowTips>
    slotMembers;
static const OfferMember slotsForScripts[] = {
    {"init", &User_zb::init, false, ""},
    {"upDateType", &User_zb::upDateType, 0},
    {"deleteSeq", &User_zb::addvo},
    {"setMoreVis", [](User_zb& slots, bool on) { showSlots(slots, 10, 12, 2, on); }},
    {"setLunhuiVis", [](User_zb& slots, bool on) { showSlots(slots, firstOfRebirth, lastOfRebirth, 1, on); }},
    {"visOtherjia", [](User_zb& slots, int slot) { return isOnlyDivine(slot) && slots.partAt(10) != EqConst::HUDUN; }},
    {"setOtherView",
     [](User_zb& slots, View* window, int end) {
         if (window) slots.setOtherView(*window, end);
     },
     17},
    {"getLunhuiBox", [](User_zb& slots, int part) { return slots.getitemBox(part - 50); }},
    {"selectItem",
     [](User_zb& slots, Basebox* slot) {
         if (slot) slots.selectItem(*slot);
     }},
};
static const OfferProperty slotProperties[] = {
    {"funIndex", [](User_zb& slots) { return slots.funIndex(); }, [](User_zb& slots, int set) { slots.funIndex(set); }},
    {"usdata", [](User_zb& slots) { return static_cast<const AnData*>(slots.usdata()); },
     [](User_zb& slots, std::shared_ptr<const UsData> player) { slots.usdata(player); }},
};
