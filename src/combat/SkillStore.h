#pragma once
#include "base/Hook.h"
#include "gamedata/DragVO.h"
#include "net/BaseControl.h"
#include "script/session.h"

#include <map>

struct SkillLevel;

// What the player has learned in each of his classes, and what lies on his bar. It asks the server when it is made.
class SkillStore : public BaseControl {
public:
    using Skill = std::shared_ptr<SkillVO>;
    using Skills = std::vector<Skill>;

    SkillStore();
    void start() override;

    // All that a class can learn, also what isn't learned yet (level 0). Without a class that of the present one.
    const Skills& getSkill(int32_t faction = 0) const;
    // Of the present class; null when it can't learn it.
    Skill getSkillvo(int32_t id) const;
    Skill getSkillVoByAll(int32_t id) const;  // of any class that the player has
    bool isLearned(int32_t id) const;
    // The one of its secret book, if the player has learned that.
    int32_t haveSkillMax(int32_t id) const;

    // The bar: four skills a class, and two items.
    enum Slot : int32_t { perClass = 4, HotKeyPro1 = 13, HotKeyPro2 = 14 };
    void setHotkey(int32_t index, int32_t id, bool sendEvent = true);
    int32_t getHotKeyByIndex(int32_t index) const;
    int32_t getProHotKeyIndex(int32_t id) const;  // -1 when it isn't there
    // Of the present class, by the places 1 to 4.
    void setCurrFunHotKey(int32_t place, int32_t id);
    std::vector<int32_t> getHotKey() const;
    int32_t AddSkillHotkey(int32_t id) const;  // the first free place, from 0; -1 when there is none

    // What special rings lend the player; whoever knows them enters himself.
    static inline Hook<Skills()> getTeJieSkill{"getTeJieSkill"};

    // The server's second when it can be used again, or 0.
    double getCDskill(int32_t id) const;

    void changeskill(int32_t id, int32_t lvl, int32_t exp);
    // Skills that a better one has replaced go, and leave it their places on the bar.
    void SomeChosse();

private:
    Skills entriesOf(int32_t id) const;
    void SkillData(const std::vector<SkillLevel>& levels);
    void tellLearned(int32_t id);
    void learned(int32_t id, int32_t exp);
    void chooseBase();

    Skills skills_[3];
    std::map<int32_t, int32_t> hotkeys_, before_;  // now, and when the server was asked for them
    bool isBarRead_ = false;                       // since then: nothing lies down there by itself before
};
