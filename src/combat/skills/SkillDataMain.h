#pragma once
#include "base/value.h"
#include "combat/skills/events.h"
#include "net/BaseControl.h"
#include "script/session.h"

#include <map>

struct BreakGroup;

// Secret books (秘籍): improved forms of skills, whose ids are larger by 100. The player breaks through (突破) from a
// skill to its book when he has fulfilled its conditions and paid the price.
class SkillDataMain : public BaseControl {
public:
    SkillDataMain();
    void start() override { con.Send(Events::send_mijineng_infos); }

    // The ids of all books of the player's present class.
    std::vector<int32_t> getmijiArr() const;
    // True if the player has learned the skill of the book, can pay the price, and has reached the necessary realm. The
    // conditions aren't checked.
    bool isCantup(int32_t book) const;
    // True if all conditions of a skill's book are fulfilled.
    bool SingeMijiBoo(int32_t skill) const;
    // True if the player can break through to any book now.
    bool istupoGan() const;
    // True if the player has learned all books.
    bool isTuPoOver() const;
    static bool canPay(int32_t skill);
    // How far the player is with a condition; -1 when it is fulfilled.
    int64_t progress(int32_t skill, int32_t condition) const;
    // The conditions of a skill's book: rows of the table "skill_up", with the values for the player's present class.
    static std::vector<Value> conditions(int32_t skill);
    static Value ofPresentClass(Value condition);

    // The progress of all conditions, by skill and condition. -1 stands for a fulfilled one.
    std::map<int32_t, std::map<int32_t, int64_t>> done;

private:
    void groupsCame(const std::vector<BreakGroup>& groups);
};
