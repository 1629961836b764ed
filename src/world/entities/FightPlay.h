#pragma once
#include "gamedata/Cell.h"
#include "net/BaseControl.h"
#include "script/session.h"

class Animal;
struct ThingAttacks;
struct ThingAttackVO;

// Makes attacks seen and heard. What they do to whom comes from the server.
class FightPlay : public BaseControl {
public:
    FightPlay();
    // Somebody strikes, the player himself as well.
    void playAttack(const std::shared_ptr<ThingAttackVO>& blow);

    // What is seen of a skill where it is cast, and where it hits.
    void PlaySelfEffect(Animal& attacker, int32_t skill, int32_t mark = 0);
    void PlayEffect(Animal& attacker, const std::vector<int64_t>& targets, int32_t skill,
                    std::optional<MapPoint> place = {});
    // With a direction it is turned that way, and lies behind the body of one who looks away.
    static void Addanimaleff(Animal& animal, const std::string& effect, int direction = -1, bool lower = false);

    bool isShowSkill = true;  // as the player wants it
    bool isDatEff = false;    // effects are frame clips of the same names

private:
    void thingAttackHandler(const ThingAttacks& attack);
};
