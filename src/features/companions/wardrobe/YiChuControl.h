#pragma once
#include "base/value.h"
#include "features/companions/wardrobe/messages.h"
#include "gamedata/DragVO.h"
#include "net/BaseControl.h"
#include "script/session.h"

#include <array>

// What the player has to look different: outfits for himself and for his heroes, and for his mount, his wings and his
// steps; and the skills that he uses together with his heroes.
class YiChuControl : public BaseControl {
public:
    // Kinds of items. Some wings and mounts are shown only to who has them.
    enum Type : int32_t { Clothes = 10, Mount = 50, RareMount, Wings, RareWings, Steps };

    struct Fashion {
        bool have;
        std::shared_ptr<const EquipVO> data;
        int32_t sort;
        bool shiZhuang;  // clothes
        int32_t key() const { return data->cid; }
    };
    struct Combo {
        int32_t id, gold;
        bool have;
        int32_t haveIndex;              // those that he has stand first
        std::shared_ptr<SkillVO> data;  // nothing when his class can't learn it
    };

    YiChuControl();

    // By their levels, from the one that comes with it.
    static const Value& levelsOf(int32_t cid) { return rows()[cid]; }
    static std::shared_ptr<EquipVO> getBodyShiZhuang(int32_t cid);  // nothing while he hasn't got it
    std::vector<Fashion> getListData(int32_t type) const;
    // Who wears it: 0 the player, 1 to 3 his hero of that class, -1 nobody.
    int getChuanJob(const EquipVO& fashion) const;
    void setChuanJob(int32_t cid, size_t who);
    int32_t bodyShiZhuang(size_t who) const { return wears_[who]; }
    static bool canUpOrJIhuo(int32_t cid);
    static std::vector<int32_t> outfits(bool (*isOfKind)(int32_t type));  // that he may wear, also those he hasn't got
    static bool isWaiting(bool (*isOfKind)(int32_t type));                // one of them can be had or made better

    void s_lvlUp(int32_t seq) { con.Send(raiseOutfit, seq); }
    void shizhuangchuan(int32_t seq, int32_t who) { con.Send(wearOutfit, seq, who); }

    int32_t ChuanSkill() const { return combo_; }
    void ChuanSkill(int32_t id);
    void chuanSkill(int32_t id) { con.Send(useOutfitSet, id); }
    void buySkill(int32_t id) { con.Send(buyOutfitSet, id); }
    void askToBuy(int32_t id);  // when he may and can
    static std::vector<Combo> getSkillList();
    static bool hejiBuyOver();  // none is left to be bought
    // How much of their usual time these skills take to cool.
    static double getSkill_CoolValue();
    static std::string getAllSkillTip();

private:
    static const Value& rows();
    void leveled(int32_t level, Asked<int32_t> seq);

    std::array<int32_t, 4> wears_{};
    int32_t combo_ = 0;
};
