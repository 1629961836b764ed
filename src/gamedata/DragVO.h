#pragma once
#include "base/value.h"

#include <memory>

struct UsData;

// Whatever can lie in a slot. Several screens may hold the same one, and see it change. All are made from their row;
// what has none keeps its defaults. An unused number is 0.
struct DragVO {
    explicit DragVO(int32_t cid = 0, int32_t id = 0);
    virtual ~DragVO() = default;

    int32_t id = 0;   // the number of its slot in a container, see SequenceUtil
    int32_t cid = 0;  // of its row
    int64_t counts = 1;
    bool bind = false;
    std::string icon, url;  // the address only of what isn't drawn by its icon
    std::string tipstr;     // stands in for the usual tip
    Value property;         // attributes by their numbers; some differ by class and are lists
};

// An item.
struct PropsVO : DragVO {
    explicit PropsVO(int32_t cid = 0, int32_t id = 0);
    // Rebirths that it takes to use it.
    int32_t tranLvl() const { return uselvl > 1000 ? uselvl % 1000 : 0; }
    // How others are told of its state, in the chat.
    virtual std::string toString() const { return {}; }

    std::string name, des;
    int32_t uselvl = 0;  // above 1000 it counts rebirths, above 10000 reincarnations
    int32_t color = 0;   // quality
    int32_t type = 0, part = 0, suit = 0, sex = 0, job = 0, price = 0, batch = 0;
    int32_t cool = 0;         // milliseconds
    int32_t lastTime = 0;     // seconds, of one that doesn't stay
    int32_t item_copper = 0;  // what recycling brings; of those that gather something, how much they hold (yuanshenExp)
    int32_t juanxian = 0;     // what the guild gives for it
    Value jump_name, jump_list;  // where one gets more of them
    Value huishou, huishouNum;   // what recycling brings besides

    int32_t exp_qiu = 0;                // what it has gathered; of a timed one the second when it began
    int32_t exp_ci = 0, exp_vipci = 0;  // uses today
    int32_t qiu_san = 0;                // 0 empty, 1 partly full, 2 full
    int32_t other = 0;                  // 1 when it is another player's
    std::string conform;                // a mark of the screen that shows it
};

struct Washed {
    int32_t part = 0, value = 0;  // number of an attribute
};

// What can be forged: equipment and gems.
struct ForgedVO : PropsVO {
    explicit ForgedVO(int32_t cid = 0, int32_t id = 0);
    std::string toString() const override;
    void fromString(std::string_view state);
    // What forging added.
    Value regproperty() const { return reglvl > 0 ? property : Value(); }

    int32_t reglvl = 0, regnum = 0, regmaxnum = 0;  // level, and how often it can be raised; of spirits the experience
    int32_t lucky = 0, jianding = 0;
    int32_t jielvl = 1, equip_lvl = 0, maxzhul = 0, naijiu = 0;
    int32_t never = 0;  // seconds that it lasts, 0 for ever
    std::vector<Washed> chongzhu;
};

struct EquipVO : ForgedVO {
    using ForgedVO::ForgedVO;
    int32_t qlvl = 0;                // of its weapon spirit
    int32_t basouIndex = 0;          // where another player wears it
    int32_t chuan = 0;               // 1 for a spirit that is worn
    std::weak_ptr<UsData> userData;  // who that is
};

// Null for what isn't equipment.
inline std::shared_ptr<EquipVO> asEquip(const std::shared_ptr<DragVO>& item) {
    return std::dynamic_pointer_cast<EquipVO>(item);
}

struct GemVO : ForgedVO {
    using ForgedVO::ForgedVO;
};

struct SkillVO : DragVO {
    explicit SkillVO(int32_t id = 0);
    // By its level.
    int32_t maxexp() const;
    std::string desc() const;

    std::string name, huode;  // and how one gets it
    int32_t lvl = 0, exp = 0;
    int32_t use_lvl = 0, cool = 0, type = 0, needmp = 0;
    int32_t attacktype = 0;
    int32_t attackDis = 0, range = 0;
    int32_t num = 0;          // most targets
    Value bufid, bufidState;  // effects, and the states that they bring
    int32_t state = 0, tejies = 0, xinchen = 0;
    bool isnear() const { return attackDis < 4; }
    bool isPassive() const { return attacktype == 4; }  // it works by itself
    bool multi() const { return num > 1; }
    bool isclick() const { return id == 421000004 || id == 421000104; }  // aimed at a place
};

// What the tip of a whole set of equipment shows.
struct Eqlvlvo : DragVO {
    std::vector<std::shared_ptr<EquipVO>> proarr;
    int32_t faction = 1;
};

struct HotkeyVO {
    int32_t index = 0, id = 0, cid = 0;
};
