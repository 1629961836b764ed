#pragma once
#include <memory>

class Animal;
struct ThingAttackVO;

// Lets somebody strike: he swings, it hits or something flies to the target, and he rests. What it does to whom is told
// by the server.
class AnimalAttack {
public:
    explicit AnimalAttack(Animal& animal) : animal_(animal) {}

    void start(std::shared_ptr<ThingAttackVO> blow);
    // Breaks it off. The next one waits as if it had been struck.
    void clear();
    // Once a frame.
    void frameScript();

    bool isPlaying() const { return playing_; }
    // He can't do anything else; at some time he can again, whatever happens to his picture.
    bool isAttack() const;

    double startedAt = -1e9;  // by the frame clock

private:
    int action(const ThingAttackVO& blow) const;
    void release();
    void shoot();
    void fireReach(ThingAttackVO& blow);
    void cheekover();
    void attover();
    void stand();

    Animal& animal_;
    std::shared_ptr<ThingAttackVO> flying_;  // what has left his hands
    bool playing_ = false, attacks_ = false, swung_ = false, stands_ = false;
    double standsUntil_ = 0;  // ready for the next blow
};
