#pragma once
#include "base/value.h"

#include <memory>

struct UsData;

// Anything that can lie in a slot: an item, a skill or money. The constructors fill the fields from the row with the id
// `cid`; fields for which there is no value stay 0 or empty. Several windows may share an object, and all see its
// changes.
struct DragVO {
    explicit DragVO(int32_t cid = 0, int32_t id = 0);
    virtual ~DragVO() = default;

    int32_t id = 0;      // the number of the slot in which it lies, see SequenceUtil
    int32_t cid = 0;     // the id of its row, which is the same for all items of a kind
    int64_t counts = 1;  // how many lie in the slot
    bool bind = false;   // it can't be traded
    std::string icon;    // the name of its icon
    std::string url;     // the address of a picture that is shown instead of the icon
    std::string tipstr;  // a text that is shown instead of the usual tooltip
    Value property;  // a list of attributes in the order of Strength::Place. Some are lists with a value for each class
};

// An item.
struct PropsVO : DragVO {
    explicit PropsVO(int32_t cid = 0, int32_t id = 0);
    // Returns how many rebirths a player needs to use the item; 0 if he needs none.
    int32_t tranLvl() const { return uselvl > 1000 ? uselvl % 1000 : 0; }
    // The properties of this single item as text. It is sent when a player shows the item in the chat.
    virtual std::string toString() const { return {}; }

    std::string name, des;
    int32_t uselvl = 0;        // the level to use it. Above 1000 it means rebirths, above 10000 reincarnations
    int32_t color = 0;         // the quality
    int32_t type = 0;          // the kind of the item, such as 13 for skill books
    int32_t part = 0;          // the part of the body on which it is worn, see EqConst
    int32_t suit = 0;          // the set to which it belongs
    int32_t sex = 0, job = 0;  // the gender and the class for which it is made; 0 for all
    int32_t price = 0, batch = 0;
    int32_t cool = 0;            // the cooldown in milliseconds
    int32_t lastTime = 0;        // after how many seconds it disappears; 0 for never
    int32_t item_copper = 0;     // the coins for recycling it. For a bottle that fills up: how much it can hold
    int32_t juanxian = 0;        // the points for donating it to the guild
    Value jump_name, jump_list;  // where the player can get more: the names of the windows, and how to open them
    Value huishou, huishouNum;   // the items that the player gets for recycling it, and their numbers

    int32_t exp_qiu = 0;    // how much is in a bottle. For an item that disappears: when its time began
    int32_t exp_ci = 0;     // how often such items were used today
    int32_t exp_vipci = 0;  // how many of these uses cost ingots
    int32_t qiu_san = 0;    // whether a bottle is empty (0), partly full (1) or full (2)
    int32_t other = 0;      // 1 if the item belongs to another player
    std::string conform;    // a mark that the window which shows the item sets for itself
};

// An additional attribute of an item, which the player can replace by a random one.
struct Washed {
    int32_t part = 0, value = 0;  // the number of the attribute, and its value
};

// Equipment and gems, which can be enhanced.
struct ForgedVO : PropsVO {
    explicit ForgedVO(int32_t cid = 0, int32_t id = 0);
    std::string toString() const override;
    // Sets the fields from a text that toString() has returned.
    void fromString(std::string_view state);
    // Returns the attributes of the item if it is enhanced, and null otherwise.
    Value regproperty() const { return reglvl > 0 ? property : Value(); }

    int32_t reglvl = 0;  // the enhancement level
    // `regnum` is how often the item can still be enhanced, and `regmaxnum` how often in all. For a spirit `regnum` is
    // its experience instead.
    int32_t regnum = 0, regmaxnum = 0;
    int32_t lucky = 0;                  // luck, which only weapons have
    int32_t jianding = 0;               // how often it is insured against being lost
    int32_t jielvl = 1, equip_lvl = 0;  // its tier. The first one is at least 1
    int32_t maxzhul = 0, naijiu = 0;    // the number of attributes that can be infused, and the durability
    int32_t never = 0;                  // after how many seconds this single item disappears; 0 for never
    std::vector<Washed> chongzhu;
};

struct EquipVO : ForgedVO {
    using ForgedVO::ForgedVO;
    int32_t qlvl = 0;                // the awakening level
    int32_t basouIndex = 0;          // the slot in which another player wears it
    int32_t chuan = 0;               // 1 for a spirit that is worn
    std::weak_ptr<UsData> userData;  // the other player who wears it
};

// The item as equipment; null if it is something else.
inline std::shared_ptr<EquipVO> asEquip(const std::shared_ptr<DragVO>& item) {
    return std::dynamic_pointer_cast<EquipVO>(item);
}

struct GemVO : ForgedVO {
    using ForgedVO::ForgedVO;
};

struct SkillVO : DragVO {
    explicit SkillVO(int32_t id = 0);
    // maxexp() returns the experience that the skill needs for its next level, and desc() the description of its
    // present level.
    int32_t maxexp() const;
    std::string desc() const;

    std::string name, huode;  // the name, and how the player learns the skill
    int32_t lvl = 0, exp = 0;
    int32_t use_lvl = 0;  // the level to learn it
    int32_t cool = 0;     // the cooldown in milliseconds
    int32_t type = 0;
    int32_t needmp = 0;                // the mana that it costs
    int32_t attacktype = 0;            // 4 for a passive skill
    int32_t attackDis = 0, range = 0;  // how far away the target may be, and the radius of the effect, in cells
    int32_t num = 0;                   // the largest number of targets
    Value bufid, bufidState;           // the effects, and the buffs that they cause
    int32_t state = 0;
    int32_t tejies = 0;  // 1 if a special ring gives the skill
    int32_t xinchen = 0;
    bool isnear() const { return attackDis < 4; }
    bool isPassive() const { return attacktype == 4; }
    bool multi() const { return num > 1; }
    // Whether the player aims at a place on the ground. Only the wall of fire and its improved form do.
    bool isclick() const { return id == 421000004 || id == 421000104; }
};

// All equipment of a character, for the tooltip that shows the bonuses of complete sets.
struct Eqlvlvo : DragVO {
    std::vector<std::shared_ptr<EquipVO>> proarr;
    int32_t faction = 1;  // the character's class
};

struct HotkeyVO {
    int32_t index = 0, id = 0, cid = 0;
};
