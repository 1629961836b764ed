#pragma once
#include "base/owner.h"
#include "base/Rows.h"
#include "gamedata/DragVO.h"
#include "gamedata/Today.h"

#include <map>
#include <optional>

// How often the player has used things today, and the bottles that fill up while he fights: with experience, with inner
// power, and with whole levels.
struct ItemUses : Owner {
    enum Bottle { Inner = 6, Experience = 7, ZhiShen = 14 };  // types of items

    // Something came or changed. What lies in the player's bag says how often he has used such things.
    void arrived(const std::shared_ptr<PropsVO>& item);

    // How good a treasure map is, from 1 to 3; 0 for what is none.
    static int32_t treasureGrade(int32_t cid);
    // The first one in the bag. False when there is none.
    static bool useTreasureMap();

    // The id under which uses are counted; some items count together.
    static int32_t jinZhuanId(int32_t cid);
    Today<std::map<int32_t, int32_t>> userNumArr;
    // How often a day something can be used, with this row of the privileges; 0 for always.
    static int32_t perDay(int32_t cid, const Value& privilege);
    // Ore is of the same type as the bottles of levels, and does nothing.
    static bool isBottle(int32_t cid);
    // Whether a thing would bring him anything now: see OfUse.
    static bool isOfUse(const PropsVO& item);
    // How many of them would, and may be used today; and why it is none.
    int64_t ofUse(const PropsVO& item) const;
    void tellWhyNone(const PropsVO& item) const;
    // How often a bottle can be drunk in a day, and how often it was today. Those of levels count each by themselves.
    static int32_t mostToday(const PropsVO& bottle);
    int32_t today(const PropsVO& bottle) const;
    bool isUsedUp(const PropsVO& bottle) const { return today(bottle) >= mostToday(bottle); }
    // How often it can still be used today, if it can't always be.
    std::optional<int32_t> left(const PropsVO& item) const;
    static void tellLeft(const PropsVO& item, int32_t today);

    // Of the bottles that count together, by their type.
    struct Drunk {
        int32_t times = 0, paid = 0;  // and how often in the way that costs ingots, but for the first few
    };
    Today<std::map<int32_t, Drunk>> drunk;
    std::shared_ptr<PropsVO> chaojiVo, chaojiNeiGVo, zhishengGVo;  // the full ones
};

// How many things with an effect help the player now, by the name of the effect, and what he reads when none does. What
// isn't entered always helps. The server has the same rule, and takes no more.
struct Help {
    int64_t (*count)(const Value& effect);
    const char* none;  // the number of a text, or the text itself
};
struct OfUse : Rows<OfUse, std::string, Help> {
    using Rows::Rows;
    OfUse(const char* effect, decltype(Help::count) count, const char* none,
          std::source_location at = std::source_location::current())
        : Rows(effect, {count, none}, at) {}
};

struct BottleKind {
    ItemUses::Bottle type;
    const char* panel;    // in which it is emptied
    int32_t notFull = 0;  // the words for who is too early
    std::shared_ptr<PropsVO> ItemUses::*full;

    static const BottleKind* find(int32_t type);
};
