#pragma once
#include "base/value.h"
#include "combat/skills/events.h"
#include "net/BaseControl.h"
#include "script/session.h"

#include <map>

struct BreakGroup;

// Secret books: stronger kinds of skills, with numbers that are 100 higher. One breaks through to them when enough has
// been done.
class SkillDataMain : public BaseControl {
public:
    SkillDataMain();
    void start() override { con.Send(Events::send_mijineng_infos); }

    // Of the present class.
    std::vector<int32_t> getmijiArr() const;
    // Whether one could be had now: it is paid for, and all its conditions are fulfilled.
    bool isCantup(int32_t book) const;
    bool SingeMijiBoo(int32_t skill) const;
    bool istupoGan() const;
    bool isTuPoOver() const;  // all of them are learned
    // What it costs is there.
    static bool canPay(int32_t skill);
    // How far a condition is; -1 when it is fulfilled.
    int64_t progress(int32_t skill, int32_t condition) const;
    // What to do for a skill: rows of the table "skill_up", as they are for the present class.
    static std::vector<Value> conditions(int32_t skill);
    static Value ofPresentClass(Value condition);

    std::map<int32_t, std::map<int32_t, int64_t>> done;  // the same for all of them

private:
    void groupsCame(const std::vector<BreakGroup>& groups);
};
