#pragma once
#include "gamedata/Cell.h"
#include "script/session.h"

class Animal;
class Thing;
class User;
struct SkillVO;

// Whom the player has chosen, and whom a blow reaches.
class FightConfig : public Owner {
public:
    int64_t selectID() const { return selectedId_; }
    // 0 is nobody. The marks and the frame of the target follow.
    void selectID(int64_t id);
    void clearSelectID();
    void tellSelected();  // the frames, and scripts
    Thing* selected() const;
    Animal* foe() const;  // him, unless nobody fights such a one: an NPC, a corpse, a stele, or what is his own

    // Each is there and lives, or it is nothing.
    User* getLockUser() const;
    User* getSelectUser() const;
    User* getCanAttackUser() const;  // who has hurt the player last
    void hurtBy(User& user);
    void beginDuel();     // from now on the two may strike each other
    User* rival() const;  // in a duel: there is nobody else to choose

    // The next one to fight: bosses first, then who is near.
    void autoSelectThing(bool isUser);

    // Adds those around a cell whom a blow with the skill reaches, until there are `most`.
    void getCanattanimal(Cell centre, const SkillVO& skill, std::vector<int64_t>& targets, int32_t most) const;
    // The best monster in view to fight, of one catalogue id or of any.
    static Animal* getMonster(int32_t cid = 0);

    static Cell getLinePoint(Cell from, int length, int direction);
    static bool isLIne(Cell from, Cell to, int direction, int distance = 2);

    int64_t lastAttackID = 0;  // the monster that was chosen last
    int64_t lastUserID = 0;    // the player whom the choice is locked to, 0 for none
    double warnedAt = -1e9;    // of another player who strikes
    double struckAt = -1e9;    // by anybody
    bool isStruck() const;     // or was a moment ago

private:
    bool checkChoice(const Thing& thing) const;
    void mark(Thing& thing, bool on);
    void forget(int64_t id);
    void hidden(int64_t id);

    int64_t selectedId_ = 0;
    int64_t lastAttmyID_ = 0;         // as long as he stays near
    std::vector<int64_t> selectArr_;  // whom the last swipes have chosen
    bool lastIsUser_ = false;
};
