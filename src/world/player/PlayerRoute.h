#pragma once
#include "gamedata/AutoRouteVO.h"
#include "script/session.h"
#include "world/player/Player.h"

// Leads the player's character to the goal of a task, a map or a list: from scene to scene through the exits, and in
// the last scene to the monster, NPC or plant that he is to meet there. Other code starts this with the event
// "player_automove".
class PlayerRoute : public Owner {
public:
    PlayerRoute();
    void start() override;

    // Sets a new goal and sets out half a second later, because a window may still be closing. With `flies` the player
    // is taken there if he can't walk there; if that costs something, he is asked first. The second parameter isn't
    // used any more.
    void exeAutoMove(const AutoRouteVO& goal, std::optional<bool>, std::optional<bool> flies);
    // Sets out at once.
    void moveToMap(AutoRouteVO goal);
    // Sets out as soon as the current attack has ended. Ends the automatic fight without waiting for the items that it
    // would pick up.
    void leaveFor(const AutoRouteVO& goal);
    // Sets the goal, but doesn't set out yet. `from` is the scene from which the player will walk.
    void want(const AutoRouteVO& goal, int32_t from);
    // Walks on to the goal after an interruption, such as an attack or a change of the scene.
    void resume();
    void resumeIn(int milliseconds) { doOnce(milliseconds, &PlayerRoute::resume); }
    // Like resumeIn. Until then the player counts as being on his way, so that the game doesn't begin anything else for
    // him.
    void goOnIn(int milliseconds);
    // Takes the player to the goal at once, by his flying shoes (飞鞋).
    void exeFly();
    // Sets the goal to which the player walks after the server has taken him to another scene.
    void flown(const AutoRouteVO& goal, int32_t scene);

    // Shows or hides the banner that tells the player that his character walks automatically.
    void onAutoing(bool on);
    // Called for each tap on the ground. While the player is on his way, the first tap only shows a warning, and this
    // returns true. The second tap ends the way.
    bool warnsFirst();

    // The player's character calls these functions.
    void dropLegs();  // he stops or walks somewhere else. The goal remains, so that `resume` can lead him there later
    void forget();    // gives up the goal as well
    void arrived();   // his path has ended
    void sceneEntered();  // he is in another scene now
    bool autoExe();       // if the monster, NPC or plant that he looks for is in view: goes there and returns true
    // Stores what the player is doing without a longer way, so that `resume` can continue it.
    void remember(ThingKey target, Player::Errand errand) { nextTarget_ = {target, errand}; }
    const std::optional<AutoRouteVO>& goal() const { return goal_; }
    bool isGoing() const { return goal_.has_value(); }
    bool hasSetOut() const;  // he walks, or will set out in a moment

    bool isDartMove = false;  // he accompanies the cart that he escorts. He can't fly then

private:
    void walkOn();
    void walkToNextScene();
    void flyInstead();
    void goToOrStop(const Thing* thing, Player::Errand errand);
    Thing* nextGuide();

    std::optional<AutoRouteVO> goal_;  // where he is led; empty when he has arrived
    std::vector<int32_t> way_;         // the scenes on the way, beginning with the current one
    bool isLed_ = false;               // he is walking towards the goal right now
    int32_t wanted_ = 0;               // the row of the monster, NPC or plant that he looks for; 0 if he has found it
    size_t guide_ = 0;                 // the number of the companion of the story to whom he was led last
    std::pair<ThingKey, Player::Errand> nextTarget_{};  // see `remember`
    bool mayFly_ = false;                               // if no way leads to the goal, he may be taken there
    bool isAutoing_ = false;                            // the banner is shown
    bool isWarned_ = false;                             // the player has tapped the ground once
    bool isPending_ = false;                            // he will set out in a moment
};
