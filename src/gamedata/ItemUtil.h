#pragma once
#include "base/Hook.h"
#include "base/value.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

struct EquipVO;
struct PropsVO;

// Rules for the player's items: whether he can wear or use one, whether he needs it, and what it brings him.
// A player can have up to three classes. `job` is one of them.
struct ItemUtil {
    // Returns true if the item is NOT for the player's first class, or not for his gender. With `second` it is compared
    // with his second class, if he has one.
    static bool isEqupetJop(const PropsVO& item, bool second = false);
    // Returns true if the item with this id is NOT for the player's first class, or not for his gender. Also if there
    // is no such item.
    static bool isItemJopOrSex(int32_t cid);
    // Returns true if the item is NOT for the player's gender.
    static bool isEqupetSex(const PropsVO& item);
    // Whether the player has reached the level for the item.
    static bool canUse(int32_t cid);

    // Returns the index of the class for which a piece of equipment is made. The player wears another set of equipment
    // with each of his classes, and some equipment can only be worn with the second or the third class.
    static size_t setOf(const PropsVO& item);
    // Whether the player can wear the equipment with this class, and with any of his classes.
    static bool canZhuangBeiJob(const PropsVO& item, int32_t job);
    static bool canAllFunZhuangBei(const PropsVO& item);
    // Whether the player can use or wear the item now. A skill book can't be used if he already knows the skill.
    // Without `asksLevel` his level doesn't matter.
    static bool canUserEq(const PropsVO& item, bool asksLevel = true);
    static inline Hook<bool(int32_t skill)> isLearned{"isLearned"};
    // Returns a number by which two pieces of equipment for the same part can be compared. The piece with the higher
    // number is better for the class `job`.
    static double strengthOf(const EquipVO& piece, int32_t job);
    // Whether the equipment is better than what the player wears on that part with this class.
    static bool isStronger(const EquipVO& equip, int32_t job);
    // Returns the piece of equipment that the player takes off when he puts on `equip`, or null if there is a free
    // place. If he wears two rings or two bracelets, he takes off the weaker one.
    static std::shared_ptr<EquipVO> replacedBy(const EquipVO& equip);
    // Whether a part is one for outfits, which change the player's look. They are kept in a wardrobe.
    static bool isOutfit(int32_t part);
    // Whether the player already has this outfit, so that another one is of no use. An outfit that lasts only for a
    // time is always of use.
    static bool isSpare(const EquipVO& equip);
    // The class with which the player would wear the equipment, now or at a higher level. 0 if he doesn't need it.
    static int32_t neededBy(const EquipVO& equip);
    static bool isNeeded(const EquipVO& equip) { return neededBy(equip) != 0; }
    // The number of other items for which `holds` returns true, in the bag and in the container of `item`.
    static int32_t countOthers(const PropsVO& item, const std::function<bool(const PropsVO& other)>& holds);

    // Rings and bracelets are worn in pairs, on two parts with consecutive numbers. Returns whether `part` is the first
    // part of such a pair.
    static bool isPair(int32_t part) { return part == 4 || part == 6 || part == 34 || part == 36; }

    // Whether the player gets something for recycling the equipment.
    static bool canHuiShou(const EquipVO& equip);
    // Whether the player gets something for recycling the equipment, and its level isn't too high to be recycled at
    // present.
    static bool isRecycled(const EquipVO& equip);
    // Whether the player doesn't need the equipment, so that it can be recycled without asking him.
    static bool canHuiShou2(const EquipVO& equip);
    // How the player has improved an item, as words for a question: "强化、幸运" (enhanced, lucky). "" if he hasn't.
    // Additional attributes and awakening aren't mentioned: the player improves these for a part of the body, and a
    // piece that has them itself was found with them.
    static std::string workOn(const PropsVO& item);
    // Whether the item has no improvements at all, so that it is like any other one of its kind.
    static bool isCanHuiByXilian(const PropsVO& item);
    // When several items of a kind lie in the bag, the server first uses up those for which this number is lowest. That
    // is first the bound ones, and last the improved ones.
    static int turnOf(const PropsVO& item);
    // Whether the player can lose the equipment when another player kills him, if it isn't insured.
    static bool mayFall(EquipVO equip);
    // Returns the attributes that a pearl gives the player: a percentage of the attributes of all equipment that he
    // wears. `pearl` and `worn` are ids of items.
    static Value pearlShare(int32_t pearl, const std::vector<int32_t>& worn);
    // The player chooses up to which level his equipment is recycled. He chooses a row of a list, and 0 stands for the
    // highest level. The longer the server is open, the more rows there are.
    static int32_t huishouRows();
    static int32_t huishouLvl(int32_t row);
    static int32_t huishouMaxLvl() { return huishouLvl(0); }
    // Returns the choices for the level up to which the player recycles equipment, separated by ",", as a ComboBox
    // needs them. `first` is the label for the row 0. The language table contains the others in the text with the
    // number `text`.
    static std::string huishouLabels(const std::string& first = "全部", int32_t text = 215394);

    // The attributes that a class gets for a part that is enhanced to this level.
    static Value enhancedProperty(int32_t part, int32_t level, int32_t job);
    // The attributes that a piece of the divine outfit gains when its part is awakened to this level.
    static Value awakened(const Value& property, int32_t part, int32_t level);

    // The picture of the frame around an item of this quality; "" for 0.
    static std::string getProColorStr(int32_t quality);
};
