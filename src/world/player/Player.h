#pragma once
#include "base/Rows.h"
#include "script/session.h"
#include "world/entities/ThingSprite.h"
#include "world/entities/User.h"
#include "world/player/Fight.h"

#include <deque>
#include <set>
#include <variant>

// Whether a direction is held; then it makes the next step. Keys and the stick enter themselves.
struct Steering : ManyRows<Steering, bool (*)()> {
    using ManyRows::ManyRows;
};

// The player's own figure. It walks ahead of the server, a cell at a time, and is put right where the server disagrees.
class Player : public User {
public:
    using Errand = Fight::Errand;
    using enum Fight::Errand;
    // How far a search for a way may go.
    enum Search { Far = 0, ByKey = 25, ByTap = 10000, ToAttack = 100000 };
    using Target = Fight::Target;

    Player();

    // Walks to a cell, or as near to it as it gets.
    void moveTo(Cell goal, Search search = Far);
    // Goes to something that may walk away, and acts when it is near enough.
    void moveToObject(Target target, Errand errand = ACTION_AUTO);
    // A finger on the map; `again` when it has only just been there.
    void playerGo(MapPoint finger, bool right, bool again = false);
    void strikeAt(Cell goal);
    // A step, while a key or the stick is held; scripts take several.
    void moveBydir(int direction, int steps = 1);
    bool isMoving() const { return animalMove.moving; }
    bool isAtRest() const;  // it lives, and neither walks, fights nor gathers
    // Where it is going, and what for.
    std::pair<Target, Errand> wish() const;

    // It stands after the step that is under way, and wants nothing any more.
    void stand();
    void halt();  // nor fights by itself
    // The same, but it goes on to where it is led: after a blow, or when the server has put it right.
    void cancelAllPath();
    // For who leads it: goes there as a part of its way.
    void goTo(Target target, Errand errand);
    // The server has put it on this cell.
    void goPosauto(Cell cell);
    // Whoever stands in a way out leaves the scene.
    bool cheakToExit();
    void onEnterScene();
    void upDateMusic();
    void isIntoNpcArea();

    const std::deque<Cell>& pendingPath() const { return pendingPath_; }

    bool stopAction = false;  // it does nothing until it may again, or another scene begins

    void addWalkSteps(std::span<const Cell> cells) override;
    void clickThing(Thing& thing) override;

protected:
    void subFrameScript() override;

private:
    bool canMove() const;
    void step();
    void arrived();
    void missed();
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

    std::deque<Cell> pendingPath_;
    Target target_;
    Errand errand_ = ACTION_AUTO;
    int distance_ = 0;  // cells from which it can be done
    int runsoundtype_ = 1;
    int32_t battle_ = 0;       // that it is in
    std::set<int32_t> heard_;  // scenes whose sound has greeted it
    std::set<int32_t> areas_;  // of NPCs, that it stands in
    ThingKey met_{};           // to whom it was led
    bool hasTappedThing_ = false;
    std::string lastMusic_;
};

// The one of this session, from the moment that there is a scene.
inline Player& avatar() { return static_cast<Player&>(*session<ThingSprite>().player()); }
