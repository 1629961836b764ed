#pragma once
#include "base/Tell.h"
#include "gamedata/ItemDataManager.h"

#include <optional>

// The rules for gems (宝石). Ten parts of the body have seven slots each, in which the player inlays gems. They stay
// there when he changes his equipment. `row` is the index of a part and `slot` that of a gem slot, both from 0.
struct NewBaoShiGan : Owner {
    using Stone = std::shared_ptr<GemVO>;
    static constexpr int AllPart = 10, slots = 7;

    // Some gems of one kind: its name, their number and the kind.
    struct Material {
        std::string name;
        int64_t cun = 0;
        int32_t itemId = 0;
    };
    // The gems that an upgrade uses up. If the player has too few, `isPaid` is false and `things` has the missing ones.
    struct Needs {
        bool isPaid;
        std::vector<Material> things;
    };

    // The index of a gem slot in the container of all inlaid gems.
    static int32_t index(int row, int slot) { return (row + 1) * 10 + slot; }
    static Stone inlaid(int row, int slot);  // null if the slot is empty
    static const Value& getBaoShiOb();       // the table of gems

    static bool isOpens(int slot, Tell tell);  // whether the player has the level for this slot
    // The level or the number of rebirths that a slot needs, as a long and as a short text.
    static std::string getOpenLvl(int slot) { return requirement(slot, 21481, 21480); }
    static std::string kongWeiLvl(int slot) { return requirement(slot, 215313, 215314); }

    ItemDataManager::Items gemsFor(int slot);  // the gems in the bag that fit into this slot
    void upbagItemData() { gemsInBag_ = session<ItemDataManager>().getBagitemBytype(ItemConst::GEM); }

    static bool hasNextLevel(const GemVO& stone);                     // whether there is a higher level of this gem
    static std::optional<Needs> needsForUpgrade(const GemVO& stone);  // empty if the gem can't be upgraded at all
    static bool canPayUpgrade(const GemVO& stone);                    // whether the player has the gems for the upgrade

    bool singleXianQ(int row, int slot);  // whether the bag has a gem that is better than the one in this slot
    bool dankongBoo(int row, int slot);   // whether the player can improve this slot: by a better gem or an upgrade
    bool SingAward(int row);              // the same for any slot of a part
    bool isAwardBaoBoo();                 // the same for all parts

    static Value getAllPro();  // the sum of the attributes of all inlaid gems

    // For scripts: the part and the gem slot that the window shows. Both begin with 1; 0 stands for no slot.
    int32_t arrhunpart = 1, hunItemPart = 0;

private:
    // `levelText` and `rebirthsText` are numbers of texts with a place for the requirement.
    static std::string requirement(int slot, int32_t levelText, int32_t rebirthsText);

    std::optional<ItemDataManager::Items> gemsInBag_;
};
