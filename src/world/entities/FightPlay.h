#pragma once
#include "gamedata/Cell.h"
#include "net/BaseControl.h"
#include "script/session.h"

class Animal;
struct ThingAttacks;
struct ThingAttackVO;

// Shows the attacks of all characters in view and plays their sounds. Damage is the business of the server.
class FightPlay : public BaseControl {
public:
    FightPlay();
    // Starts an attack of another character or of the player himself.
    void playAttack(const std::shared_ptr<ThingAttackVO>& blow);

    // Show the effects of a skill: the first one at the attacker when he begins, the second one where the skill hits.
    // `mark` is a value of SkillConst::Mark. If there are no targets, the skill hits the `place`.
    void PlaySelfEffect(Animal& attacker, int32_t skill, int32_t mark = 0);
    void PlayEffect(Animal& attacker, const std::vector<int64_t>& targets, int32_t skill,
                    std::optional<MapPoint> place = {});
    // Adds an effect to the character's body, in front of it or with `lower` behind it. If a direction is given, the
    // effect is rotated into it, and the direction decides whether it lies behind the body.
    static void Addanimaleff(Animal& animal, const std::string& effect, int direction = -1, bool lower = false);

    bool isShowSkill = true;  // false if the player has switched off the effects of skills
    bool isDatEff = false;    // shows animated pictures instead of particles; developers switch it

private:
    void thingAttackHandler(const ThingAttacks& attack);
};
