#pragma once
#include "base/owner.h"
#include "base/Rows.h"
#include "gamedata/DragVO.h"
#include "gamedata/Today.h"

#include <map>
#include <optional>

// How often the player has used items today, and which items help him now.
// Bottles are items that fill up while the player fights: with experience, with inner power, or with whole levels. When
// he drinks one he gets its content.
struct ItemUses : Owner {
    enum Bottle { Inner = 6, Experience = 7, ZhiShen = 14 };  // types of items

    // Called for each new or changed item. An item in the player's bag contains how often he has used items of its kind
    // today.
    void arrived(const std::shared_ptr<PropsVO>& item);

    // The quality of a treasure map, from 1 to 3; 0 for other items.
    static int32_t treasureGrade(int32_t cid);
    // Uses the first treasure map in the bag. Returns false when there is none that can be used.
    static bool useTreasureMap();

    // How often items were used today. Gold bricks of all kinds are counted together, under the id that jinZhuanId()
    // returns. For all other items it returns `cid` itself.
    static int32_t jinZhuanId(int32_t cid);
    Today<std::map<int32_t, int32_t>> userNumArr;
    // How often an item can be used each day; 0 for any number. `privilege` is the row of the player's privilege, which
    // allows more for some items.
    static int32_t perDay(int32_t cid, const Value& privilege);
    static bool isBottle(int32_t cid);
    // Whether the item would help the player now. For example a healing potion doesn't when his life is full. See
    // OfUse.
    static bool isOfUse(const PropsVO& item);
    // How many items of this kind would help the player now, and may still be used today. If it is 0, tellWhyNone()
    // tells him why.
    int64_t ofUse(const PropsVO& item) const;
    void tellWhyNone(const PropsVO& item) const;
    // mostToday() returns how often the player can drink a bottle of this kind each day, and today() how often he has
    // done so today.
    static int32_t mostToday(const PropsVO& bottle);
    int32_t today(const PropsVO& bottle) const;
    bool isUsedUp(const PropsVO& bottle) const { return today(bottle) >= mostToday(bottle); }
    // Returns how often the item can still be used today. Empty if it can be used any number of times.
    std::optional<int32_t> left(const PropsVO& item) const;
    // Tells the player that he can use the item `today` more times today.
    static void tellLeft(const PropsVO& item, int32_t today);

    // How often the player has drunk bottles today, by their type. `paid` is how often he has chosen the larger reward,
    // which costs ingots except for the first few times.
    struct Drunk {
        int32_t times = 0, paid = 0;
    };
    Today<std::map<int32_t, Drunk>> drunk;
    std::shared_ptr<PropsVO> chaojiVo, chaojiNeiGVo,
        zhishengGVo;  // the full bottle of each type; null if there is none
};

// For each effect of items: how many such items would help the player now, and the text that he reads when none would.
// The key is the name of the effect. Items with an effect that isn't in this table always help. The server has the same
// rule, and doesn't use up more items than that.
struct Help {
    int64_t (*count)(const Value& effect);
    const char* none;  // the text, or its number in the language table
};
struct OfUse : Rows<OfUse, std::string, Help> {
    using Rows::Rows;
    OfUse(const char* effect, decltype(Help::count) count, const char* none,
          std::source_location at = std::source_location::current())
        : Rows(effect, {count, none}, at) {}
};

struct BottleKind {
    ItemUses::Bottle type;
    const char* panel;                         // the key of the window in which the player drinks it
    int32_t notFull = 0;                       // the text for a player who wants to drink it before it is full
    std::shared_ptr<PropsVO> ItemUses::*full;  // the member with the full bottle

    // Null for a type of item that isn't a bottle.
    static const BottleKind* find(int32_t type);
};
