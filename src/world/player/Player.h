#pragma once
#include "base/Rows.h"
#include "script/session.h"
#include "world/entities/ThingSprite.h"
#include "world/entities/User.h"
#include "world/player/Fight.h"

#include <deque>
#include <set>
#include <variant>

class SceneExit;

// A device that steers the player's character: the keyboard or the joystick. The function lets him make the next step
// if a direction is held, and returns whether he makes one. Both devices define such a row in their own files.
struct Steering : ManyRows<Steering, bool (*)()> {
    using ManyRows::ManyRows;
};

// The player's own character. The client moves him at once, cell by cell, and reports each step to the server. If the
// server refuses a step, it sends the cell on which he really is.
class Player : public User {
public:
    using Errand = Fight::Errand;
    using enum Fight::Errand;
    // How many neighbours the search for a path may visit, see AStar::findPath. 0 is no limit.
    enum Search { Far = 0, ByKey = 25, ByTap = 10000, ToAttack = 100000 };
    using Target = Fight::Target;

    Player();

    // Walks to a cell, or to the nearest one that can be reached.
    void moveTo(Cell goal, Search search = Far);
    // Goes to a thing or a cell, and carries out the errand when the player is near enough. If the thing moves, he
    // follows it.
    void moveToObject(Target target, Errand errand = ACTION_AUTO);
    // The player has tapped this point of the map, or clicked it with the right button. `isRepeated` is true for the
    // second and all further taps of a quick series.
    void playerGo(MapPoint point, bool isRightClick, bool isRepeated = false);
    // Attacks a cell from where the player stands.
    void strikeAt(Cell goal);
    // Walks into this direction, see MapUtil::STEPS. Called for each step while a key or the joystick is held.
    void moveBydir(int direction, int steps = 1);
    bool isMoving() const { return animalMove.moving; }
    bool isAtRest() const;  // he is alive, and neither walks, fights nor gathers
    // Where the player is going, and what he will do there.
    std::pair<Target, Errand> wish() const;

    // Stops after the current step. `stand` also cancels the attack and forgets where the game leads the player, `halt`
    // ends the automatic fight as well. After `cancelAllPath` he walks on to where the game leads him.
    void stand();
    void halt();
    void cancelAllPath();
    // Like moveToObject, but as a part of a longer way on which PlayerRoute leads him.
    void goTo(Target target, Errand errand);
    // Puts the player on the cell that the server has sent.
    void goPosauto(Cell cell);
    // Leaves the scene if the player stands in an exit. Returns whether he does.
    bool cheakToExit();
    // Called when a scene was loaded.
    void onEnterScene();
    void upDateMusic();
    // Tells the player when he comes near certain NPCs, and when he walks away from them.
    void isIntoNpcArea();

    const std::deque<Cell>& pendingPath() const { return pendingPath_; }

    bool stopAction = false;  // the story is being told: he does nothing until it ends or the scene changes

    void addWalkSteps(std::span<const Cell> cells) override;
    void clickThing(Thing& thing) override;

protected:
    void subFrameScript() override;

private:
    const SceneExit* exitHere() const;
    void playGreeting();
    void changeBattle();
    void tapGround(MapPoint point, bool isRightClick);
    void mountForWalk() const;
    bool canMove() const;
    bool isNearEnough() const;
    void step();
    void endPath();
    void arrived();
    void missed();
    void prepareFor(const Thing& thing);
    void follow(Animal& leader);
    void onReachTarget();
    void meet();
    bool canReach(Cell from) const;
    std::optional<Cell> goal() const;
    Thing* targetThing() const;
    void forgetTarget();
    void cancelRoute();
    void clearAllMove();
    void targetMoved(int64_t id);
    void runSound();

    std::deque<Cell> pendingPath_;  // the cells that he still has to ask the server for
    Target target_;                 // where he is going; empty if he only walks along his path
    Errand errand_ = ACTION_AUTO;   // what he does there
    int distance_ = 0;              // the number of cells from which he can do it
    int runsoundtype_ = 1;          // the sound of the next step, 1 or 2
    int32_t battle_ = 0;            // the battle that he has entered, see Battle; 0 for none
    std::set<int32_t> greetedIn_;   // the scenes whose greeting he has heard
    std::set<int32_t> areas_;       // the NPCs near whom he stands
    ThingKey met_{};                // the NPC to whom he has talked last
    bool hasTappedThing_ = false;   // the current series of quick taps began on a thing
    std::string lastMusic_;
};

// The character of the player who is logged in. It exists from the first scene on.
inline Player& avatar() { return static_cast<Player&>(*session<ThingSprite>().player()); }
