#pragma once
#include "base/Hook.h"
#include "gamedata/DragVO.h"
#include "net/BaseControl.h"
#include "script/session.h"

#include <map>

struct Hotkey;
struct SkillLevel;

// The skills that the player has learned in each of his classes, and the skill bar (快捷栏). Both are asked of the
// server when the session begins.
class SkillStore : public BaseControl {
public:
    using Skill = std::shared_ptr<SkillVO>;
    using Skills = std::vector<Skill>;

    SkillStore();
    void start() override;

    // All skills that a class can learn. Those that the player hasn't learned have level 0. Without a class the result
    // is the list of the player's present class.
    const Skills& getSkill(int32_t faction = 0) const;
    Skill getSkillvo(int32_t id) const;       // null when the present class can't learn the skill
    Skill getSkillVoByAll(int32_t id) const;  // the same for all classes of the player
    bool isLearned(int32_t id) const;
    // Returns the id of the skill's improved form if the player has learned that, otherwise `id`.
    int32_t haveSkillMax(int32_t id) const;

    // The slots of the skill bar: 1 to 12 hold skills, four for each class, and the last two hold items.
    enum Slot : int32_t { perClass = 4, HotKeyPro1 = 13, HotKeyPro2 = 14 };
    // Puts a skill or an item into a slot, 0 empties it. Without sendEvent the server isn't told.
    void setHotkey(int32_t index, int32_t id, bool sendEvent = true);
    int32_t getHotKeyByIndex(int32_t index) const;  // 0 when the slot is empty
    int32_t getProHotKeyIndex(int32_t id) const;    // the slot of an item, -1 when it isn't on the bar
    // The four places of the present class, counted from 1.
    void setCurrFunHotKey(int32_t place, int32_t id);
    std::vector<int32_t> getHotKey() const;
    // The first free place for the skill, counted from 0. -1 when there is none, or when the skill can't be put there.
    int32_t AddSkillHotkey(int32_t id) const;

    // Asks the feature of the special rings which skills the player has while he wears them.
    static inline Hook<Skills()> getTeJieSkill{"getTeJieSkill"};

    // The server's time in seconds when the skill's cooldown ends, 0 if it can be used now.
    double getCDskill(int32_t id) const;

    // Keeps a new level and the experience of a skill.
    void changeskill(int32_t id, int32_t lvl, int32_t exp);
    // Removes skills that a better one has replaced. The better one takes their places on the bar.
    void SomeChosse();

private:
    Skills& ownSkills();
    Skills entriesOf(int32_t id) const;
    void SkillData(const std::vector<SkillLevel>& levels);
    void barRead(const std::vector<Hotkey>& keys);
    void tellLearned(int32_t id);
    void learned(int32_t id, int32_t exp);
    void chooseBase();

    Skills skills_[3];
    std::map<int32_t, int32_t> hotkeys_;       // the content of the bar, by slot
    std::map<int32_t, int32_t> askedHotkeys_;  // the same when the server was asked for it after a lost connection
    bool isBarRead_ = false;  // the server has sent the bar; before, no skill is put there automatically
};
