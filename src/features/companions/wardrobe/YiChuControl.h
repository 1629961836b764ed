#pragma once
#include "base/value.h"
#include "features/companions/wardrobe/messages.h"
#include "gamedata/DragVO.h"
#include "net/BaseControl.h"
#include "script/session.h"

#include <array>

// The outfits with which the player changes his looks: those for himself and his heroes, and those for his mount, his
// wings and his footprints. It also knows the combined skills (合击), which he uses together with his heroes.
class YiChuControl : public BaseControl {
public:
    // The types of these items. A RareMount and Wings are only listed for players who own them.
    enum Type : int32_t { Clothes = 10, Mount = 50, RareMount, Wings, RareWings, Steps };

    // An outfit in the wardrobe.
    struct Fashion {
        bool have;  // the player owns it
        std::shared_ptr<const EquipVO> data;
        int32_t sort;
        bool shiZhuang;  // it is for the player or a hero, and not for a mount, wings or footprints
        int32_t key() const { return data->cid; }
    };
    // A combined skill and its price in ingots.
    struct Combo {
        int32_t id, gold;
        bool have;          // the player has bought it
        int32_t haveIndex;  // 0 if he has bought it, so that such skills are first in the list, and otherwise 1
        std::shared_ptr<SkillVO> data;  // null if his class can't learn it
    };

    YiChuControl();

    static const Value& levelsOf(int32_t cid) { return rows()[cid]; }  // a row for each level of the outfit, from 0
    static std::shared_ptr<EquipVO> getBodyShiZhuang(int32_t cid);     // null if the player doesn't own the outfit
    std::vector<Fashion> getListData(int32_t type) const;              // the outfits in the list of the wardrobe
    // Returns who wears the outfit: 0 for the player, 1 to 3 for the hero of the class with this number, and -1 for
    // nobody.
    int wearerOf(const EquipVO& fashion) const;
    void setChuanJob(int32_t cid, size_t who);
    int32_t bodyShiZhuang(size_t who) const { return wears_[who]; }  // the outfit that `who` wears, or 0
    static bool canUpOrJIhuo(int32_t cid);  // whether the player can get the outfit or raise its level
    // All outfits of some types that are for the player's gender, also those that he doesn't own.
    static std::vector<int32_t> outfits(bool (*isOfKind)(int32_t type));
    static bool isWaiting(bool (*isOfKind)(int32_t type));  // whether canUpOrJIhuo() is true for any of them

    void s_lvlUp(int32_t seq) { con.Send(raiseOutfit, seq); }
    void shizhuangchuan(int32_t seq, int32_t who) { con.Send(wearOutfit, seq, who); }

    int32_t chosenSkill() const { return combo_; }  // the combined skill that the player has chosen, or 0
    void chosenSkill(int32_t id);
    void chuanSkill(int32_t id) { con.Send(useOutfitSet, id); }
    void buySkill(int32_t id) { con.Send(buyOutfitSet, id); }
    void askToBuy(int32_t id);  // asks the player whether he wants to buy a combined skill
    static std::vector<Combo> getSkillList();
    static bool hejiBuyOver();  // whether the player has bought all combined skills
    // The part of the usual cooldown that is left for combined skills: 0.9 if the bought skills shorten it by 10 %.
    static double getSkill_CoolValue();
    static std::string getAllSkillTip();  // a text with the bonuses of all bought skills

private:
    static const Value& rows();
    void leveled(int32_t level, Asked<int32_t> seq);

    std::array<int32_t, 4> wears_{};  // the outfits of the player and his three heroes
    int32_t combo_ = 0;
};
