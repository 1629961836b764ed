#pragma once
#include "base/Tell.h"
#include "gamedata/ItemDataManager.h"

#include <optional>

// What the player can do with soul stones. Seven of them are set into each of the ten places where equipment is worn,
// and stay there whatever is worn. Places and slots count from 0.
struct NewBaoShiGan : Owner {
    using Stone = std::shared_ptr<GemVO>;
    static constexpr int AllPart = 10, slots = 7;

    // What goes for an upgrade; or, when there isn't enough for it, what is missing.
    struct Material {
        std::string name;
        int64_t cun = 0;
        int32_t itemId = 0;
    };
    struct Needs {
        bool isPaid;
        std::vector<Material> things;
    };

    static int32_t index(int row, int slot) { return (row + 1) * 10 + slot; }
    static Stone inlaid(int row, int slot);
    static const Value& getBaoShiOb();

    static bool isOpens(int slot, Tell tell);
    static std::string getOpenLvl(int slot) { return requirement(slot, 21481, 21480); }
    static std::string kongWeiLvl(int slot) { return requirement(slot, 215313, 215314); }

    ItemDataManager::Items setPartBag(int slot);  // stones of the bag that fit
    void upbagItemData() { bagItemArr_ = session<ItemDataManager>().getBagitemBytype(ItemConst::GEM); }

    static bool isHaveUpLvlItem(const GemVO& stone);
    static std::optional<Needs> canShenJidata(const GemVO& stone);
    static bool isUpLevel(const GemVO& stone);

    // Whether there is something to do: in a slot, in a place, anywhere.
    bool singleXianQ(int row, int slot);
    bool dankongBoo(int row, int slot);
    bool SingAward(int row);
    bool isAwardBaoBoo();

    // All that the stones give to the player.
    static Value getAllPro();

    int32_t arrhunpart = 1, hunItemPart = 0;  // place and slot that the panel shows, for scripts: they count from 1

private:
    static std::string requirement(int slot, int32_t level, int32_t rebirths);

    std::optional<ItemDataManager::Items> bagItemArr_;
};
