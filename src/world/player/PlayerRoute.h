#pragma once
#include "gamedata/AutoRouteVO.h"
#include "script/session.h"
#include "world/player/Player.h"

// Leads the player to wherever a task, a map or a list sends him: from scene to scene through the ways out, and in the
// last one to whoever is wanted there. Others ask for it with the event "player_automove".
class PlayerRoute : public Owner {
public:
    PlayerRoute();
    void start() override;

    // After a moment, because a window may still be closing. `flies` brings him there when no way leads there: he reads
    // what that takes before anything ends. The flag before it has no meaning any more.
    void exeAutoMove(const AutoRouteVO& goal, std::optional<bool>, std::optional<bool> flies);
    void moveToMap(AutoRouteVO goal);  // at once
    // At once as well, but behind a blow: whoever fights by himself ends that, and gathers nothing first.
    void leaveFor(const AutoRouteVO& goal);
    // Where he goes when he next goes on, such as in the scene that he is about to enter.
    void want(const AutoRouteVO& goal, int32_t from);
    // Goes on with what a blow, a correction or another scene has broken off.
    void resume();
    void resumeIn(int milliseconds) { doOnce(milliseconds, &PlayerRoute::resume); }
    // The same when he does something on his way: until then nothing else begins by itself.
    void goOnIn(int milliseconds);
    // Straight to where he was going.
    void exeFly();
    // He is brought to this scene, and walks to the goal from there.
    void flown(const AutoRouteVO& goal, int32_t scene);

    // One sees that he walks by himself.
    void onAutoing(bool on);
    // A finger on the ground: the first one only tells that he is on his way.
    bool warnsFirst();

    // For the figure: it goes somewhere else now; forgets even where it was going to; is where its way has led; was put
    // into another scene; and whether who is wanted has come into sight.
    void dropLegs();
    void forget();
    void arrived();
    void sceneEntered();
    bool autoExe();
    void remember(ThingKey target, Player::Errand errand) { nextTarget_ = {target, errand}; }
    const std::optional<AutoRouteVO>& goal() const { return lastMoveAuto_; }
    bool isGoing() const { return lastMoveAuto_.has_value(); }
    bool hasSetOut() const;  // he walks, or will in a moment: the end of what he did before doesn't hold him up

    bool isDartMove = false;  // he stays beside his cart until he wants something else; meanwhile he doesn't fly

private:
    void walkOn();
    Thing* nextGuide();

    std::optional<AutoRouteVO> lastMoveAuto_;  // where he is led, until he is there
    std::vector<int32_t> way_;                 // through these scenes, from the one that he is in
    bool isLed_ = false;                       // he is walking there now
    int32_t wanted_ = 0;                       // by its row
    size_t guide_ = 0;                         // of those in a story, whom he was led to last
    std::pair<ThingKey, Player::Errand> nextTarget_{};
    bool ischuan_ = false, isAutoing_ = false, isWarned_ = false, isPending_ = false;
};
