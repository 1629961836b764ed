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

// Whether the player may wear and use things.
struct ItemUtil {
    // True when it does NOT suit his class and gender. The class is the one he had from the start, or his second one.
    static bool isEqupetJop(const PropsVO& item, bool second = false);
    static bool isItemJopOrSex(int32_t cid);       // the same by its row; true without one
    static bool isEqupetSex(const PropsVO& item);  // true when it is for the other gender
    // Whether he has the level for it.
    static bool canUse(int32_t cid);

    // The same with all classes that he has: the second and the third one wear things of their own. What somebody wears
    // with each class is a set, in the order of the classes.
    static size_t setOf(const PropsVO& item);
    static bool canZhuangBeiJob(const PropsVO& item, int32_t job);
    static bool canAllFunZhuangBei(const PropsVO& item);
    // Whether he may use or wear it now, and it isn't the book of a skill that he knows.
    static bool canUserEq(const PropsVO& item, bool asksLevel = true);
    static inline Hook<bool(int32_t skill)> isLearned{"isLearned"};
    // How good it is for that class, beside others for the same place; and whether it is better than what is worn
    // there.
    static double strengthOf(const EquipVO& piece, int32_t job);
    static bool isStronger(const EquipVO& equip, int32_t job);
    // What comes off when it is put on: of two rings the weaker one, and nothing while a place is free.
    static std::shared_ptr<EquipVO> replacedBy(const EquipVO& equip);
    // Outfits have a wardrobe, in which one of each is enough.
    static bool isOutfit(int32_t part);
    // An outfit that he has: a second one brings nothing, unless it keeps for a while only.
    static bool isSpare(const EquipVO& equip);
    // Which of his classes would wear it, be it some levels later; 0 for none.
    static int32_t neededBy(const EquipVO& equip);
    static bool isNeeded(const EquipVO& equip) { return neededBy(equip) != 0; }
    // His other things in the bag, and where it lies itself: of several for one purpose he needs only the first ones.
    static int32_t countOthers(const PropsVO& item, const std::function<bool(const PropsVO& other)>& holds);

    // Rings and bracelets have two places, and so have some parts of spirits: the second is behind the first.
    static bool isPair(int32_t part) { return part == 4 || part == 6 || part == 34 || part == 36; }

    // Equipment that brings something when it is recycled; the same up to the highest level of these days; that he
    // doesn't need.
    static bool canHuiShou(const EquipVO& equip);
    static bool isRecycled(const EquipVO& equip);
    static bool canHuiShou2(const EquipVO& equip);
    // What he has done to a thing, as words: "强化、幸运". Washing and awakening change the places where equipment is
    // worn: a piece that has such attributes of its own was found with them.
    static std::string workOn(const PropsVO& item);
    // Whether it is like any other one of its kind.
    static bool isCanHuiByXilian(const PropsVO& item);
    // Of things of a kind those with the lowest number are used up first: bound ones, and last what was worked on.
    static int turnOf(const PropsVO& item);
    // Whether it may fall when he wears it and another player kills him, unless it is insured.
    static bool mayFall(EquipVO equip);
    // What a pearl adds: a share of all that is worn with it, given by their ids.
    static Value pearlShare(int32_t pearl, const std::vector<int32_t>& worn);
    // Equipment is recycled up to a level, which the player chooses by its row; 0 stands for the highest one. With the
    // days since the server opened there are more of them.
    static int32_t huishouRows();
    static int32_t huishouLvl(int32_t row);
    static int32_t huishouMaxLvl() { return huishouLvl(0); }
    // What a ComboBox offers: this for 0, and then the rows, as the text names them.
    static std::string huishouLabels(const std::string& first = "全部", int32_t text = 215394);

    // What the place of a part gives to a class, enhanced to that level.
    static Value enhancedProperty(int32_t part, int32_t level, int32_t job);
    // What a piece of the divine outfit gains while its part is awakened that far.
    static Value awakened(const Value& property, int32_t part, int32_t level);

    // The skin of the frame around an item of a quality; none for 0.
    static std::string getProColorStr(int32_t quality);
};
