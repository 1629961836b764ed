#pragma once
#include <memory>

class Animal;
struct ThingAttackVO;

// Shows the attacks of one character: the swing, then the hit or the projectile that flies to the target, and a pause
// before the next attack. The damage isn't calculated here; the server sends it.
class AnimalAttack {
public:
    explicit AnimalAttack(Animal& animal) : animal_(animal) {}

    void start(std::shared_ptr<ThingAttackVO> blow);
    // Cancels the attack. `startedAt` stays, so that the next attack waits as long as after a complete one.
    void clear();
    // Called once a frame.
    void frameScript();

    bool isPlaying() const { return isPlaying_; }
    // Whether an attack keeps the character from doing anything else. That is never longer than
    // SkillConst::AttackoverTimer, so that a character whose animation doesn't end isn't blocked for ever.
    bool isAttack() const;

    double startedAt = -1e9;  // when the last attack began, in milliseconds of CacheTimer::time

private:
    int actionFor(const ThingAttackVO& blow) const;
    void release();
    void shoot();
    void arrowHit(ThingAttackVO& blow);
    void finishInTime();
    void finish();
    void stand();

    Animal& animal_;
    std::shared_ptr<ThingAttackVO> flying_;  // the attack whose projectile was shot last; null without one
    bool isPlaying_ = false;                 // from the start of the attack to the end of the pause after it
    bool hasSwung_ = false;                  // the animation of the attack has ended
    bool isStanding_ = false;                // stands ready for the next attack after the swing
    double standsUntil_ = 0;                 // when it stops standing ready, in milliseconds of CacheTimer::time
};
