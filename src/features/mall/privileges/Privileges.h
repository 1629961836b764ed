#pragma once
#include "features/mall/privileges/events.h"
#include "features/mall/privileges/messages.h"
#include "gamedata/Today.h"
#include "net/BaseControl.h"
#include "script/session.h"
#include "world/notices/events.h"

#include <map>
#include <optional>

class UIBase3D;
class List;

// Stores which rewards of his VIP levels and of his privileges the player has already taken. A VIP level is reached by
// killing bosses, and the level of the privileges by buying ingots.
class Privileges : public BaseControl {
public:
    Privileges();
    void start() override {
        con.Send(Events::s_vipdata);
        con.Send(Events::s_tequandata);
    }

    VipStates vip;
    PrivilegeStates privilege;

    // Whether the player has taken the reward of this level. `states` has a number for each level, beginning with
    // level 1: it is 1 if the reward was taken.
    static bool isTaken(const std::vector<int32_t>& states, int32_t level) {
        size_t index = static_cast<size_t>(level - 1);
        return index < states.size() && states[index];
    }
    // kills() returns how often the player has killed a boss. bossObj() returns these numbers for all bosses by their
    // ids.
    int32_t kills(int32_t boss) const;
    std::map<int32_t, int32_t> bossObj() const;
    // Whether the player hasn't bought the gift pack of this VIP level yet. False until the server has sent the list.
    bool isVipCanBuy(int32_t level) const { return gifts_ && !isTaken(*gifts_, level); }
    // Whether the player can take the reward of his VIP level, buy a gift pack, or take the reward of his privileges.
    // The buttons that lead there then have a red dot.
    bool hasVipReward() const;
    bool hasGift() const;
    bool hasPrivilegeReward() const;
    Today<bool> fristLi;     // the player has seen today that he can buy a gift pack, so it has no red dot any more
    bool ischonzhi = false;  // the event "s_fistchongzhitequan" was sent

private:
    // The player's progress towards the next VIP level. The scroll beside his portrait shows it.
    struct VipStep {
        bool isThere = false;  // false when he has the highest level
        int32_t level = 0, kills = 0, needed = 0;
        int32_t day = 0;  // the day of the server, so that the scroll is updated each day
        bool operator==(const VipStep&) const = default;
    };
    std::optional<VipStep> nextVip() const;
    void askForGifts();

    int32_t levelOfStates_ = 0;                  // the player's VIP level when `vip` was received
    std::optional<std::vector<int32_t>> gifts_;  // 1 for each bought gift pack, from VIP level 1 on
};

// The column with the advantages of a level, in the tables of the VIP levels and of the privileges.
inline constexpr const char* perksColumn = "xxx";
// Fills a list with the advantages of a level. `lines` are separated by ",".
void showPerks(List& list, const std::string& lines);
