#pragma once
#include "gamedata/AnKind.h"
#include "gamedata/Cell.h"
#include "script/session.h"

class Animal;
class Thing;
class User;
struct SkillVO;

// Keeps the target that the player has selected, and finds targets: the next one to select, and everybody whom a blow
// hits.
class FightConfig : public Owner {
public:
    // The id of the selected player, monster or thing; 0 when nothing is selected.
    int64_t selectID() const { return selectedId_; }
    // Selects a target and updates its mark in the scene and its portrait. 0 clears the selection.
    void selectID(int64_t id);
    void clearSelectID();
    // Sends the events by which the portraits and scripts show the selected target.
    void tellSelected();
    Thing* selected() const;
    // The selected target if the player can fight it at all. Null for an NPC, a corpse, a stele, and the player's own
    // cart.
    Animal* foe() const;

    // The following functions return null if the player for whom they look has left the view or is dead.
    User* getLockUser() const;  // the player whom the selection is locked to
    User* getSelectUser() const;
    User* getCanAttackUser() const;  // the player who has hurt the own role last
    void hurtBy(User& user);
    // Allows the two players of a duel to strike each other, and selects the opponent.
    void beginDuel();
    // The opponent in a duel; null outside of duels.
    User* rival() const;

    // Selects the next player or monster around the own role: bosses first, then by distance.
    void autoSelectThing(bool isUser);

    // Adds the ids of everybody around `centre` whom a blow with the skill hits, until `targets` has `most` entries.
    void getCanattanimal(Cell centre, const SkillVO& skill, std::vector<int64_t>& targets, int32_t most) const;
    // The best monster in view to fight, or null. `cid` limits the search to one kind of monster, 0 allows any.
    static Animal* getMonster(int32_t cid = 0);

    // The cell that lies `length` cells away from `from` in a direction (1 to 8).
    static Cell getLinePoint(Cell from, int length, int direction);
    // True if `to` lies on the straight line from `from` in a direction, at most `distance` cells away.
    static bool isLIne(Cell from, Cell to, int direction, int distance = 2);

    int64_t lastAttackID = 0;  // the monster that was selected last
    int64_t lastUserID = 0;    // the player whom the selection is locked to, 0 for none
    double warnedAt = -1e9;    // frame clock of the last warning that another player attacks
    double struckAt = -1e9;    // frame clock of the last blow that hit the own role
    // True if the own role was hit within the last seconds.
    bool isStruck() const;

private:
    bool checkChoice(const Thing& thing) const;
    void mark(Thing& thing, bool on);
    std::vector<Thing*> targetsForSwipe(AnKind::Kind kind) const;
    void forget(int64_t id);
    void hidden(int64_t id);

    int64_t selectedId_ = 0;
    int64_t attackerId_ = 0;                // the player who has hurt the own role last, until he goes away
    std::vector<int64_t> selectedBySwipe_;  // targets that the last swipes have selected; a swipe skips them
    bool wasUserSwipe_ = false;             // the last swipe selected a player, not a monster
};
