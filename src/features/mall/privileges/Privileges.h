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

// What the player has taken of what VIP levels and privileges bring.
class Privileges : public BaseControl {
public:
    Privileges();
    void start() override {
        con.Send(Events::s_vipdata);
        con.Send(Events::s_tequandata);
    }

    VipStates vip;
    PrivilegeStates privilege;

    static bool isOpen(const std::vector<int32_t>& states, int32_t level) {  // levels count from 1
        size_t i = static_cast<size_t>(level - 1);
        return i >= states.size() || !states[i];
    }
    int32_t kills(int32_t boss) const;
    std::map<int32_t, int32_t> bossObj() const;  // of each boss
    bool isVipCanBuy(int32_t level) const { return gifts_ && isOpen(*gifts_, level); }
    // Something waits for the player.
    bool hasVipReward() const;
    bool hasGift() const;
    bool hasPrivilegeReward() const;
    Today<bool> fristLi;     // he has seen that there are gifts, and doesn't want to be told again today
    bool ischonzhi = false;  // the channel knows how much he has bought

private:
    // What the next level takes, for the scroll beside the portrait, which also counts the days until it is offered.
    struct VipStep {
        bool isThere = false;
        int32_t level = 0, kills = 0, needed = 0, day = 0;
        bool operator==(const VipStep&) const = default;
    };
    std::optional<VipStep> nextVip() const;
    void askForGifts();

    int32_t vipThen_ = 0;                        // his level when the server told last
    std::optional<std::vector<int32_t>> gifts_;  // bought, by VIP level from the first; nothing until the server tells
};

// Fills a list with the lines of a text, which has "," between them.
void showPerks(List& list, const std::string& lines);
