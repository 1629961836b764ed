#pragma once
#include "gamedata/Cell.h"
#include "world/entities/ThingMap.h"

#include <variant>

struct ThingAttackVO;

// What the player's own figure asks of the fight, and of fighting by itself. Whoever knows how to fight enters himself:
//   const bool entered = (Fight::find = []() -> Fight& { return session<FightControl>(); }, true);
// Until then there is peace.
struct Fight {
    using Target = std::variant<std::monostate, Cell, ThingKey>;
    virtual ~Fight() = default;

    // A blow is under way: nobody walks until it has ended.
    virtual bool isFighting() const { return false; }
    virtual void cancelAttack() {}
    virtual void restSkill() {}                                                 // back to the plain blow
    virtual void restState() {}                                                 // a scene was entered
    virtual int getDistance() const { return 1; }                               // cells that the chosen skill reaches
    virtual bool canHit(Cell /*from*/, Cell /*target*/) const { return true; }  // beside the distance
    virtual void sendAttack(Target /*target*/) {}
    // Marks whom the player means. False when he is marked already.
    virtual bool select(ThingKey /*target*/) { return false; }
    virtual void produce(int64_t /*thing*/) {}  // gathers it
    // What the player wants meanwhile is done when the blow has ended.
    virtual void nextAttobj(Target /*target*/, int /*action*/ = 0) {}
    // A skill that waits for a place on the ground takes it. False when there is none.
    virtual bool exeSkillPoint(Cell /*place*/) { return false; }
    virtual void clearSkillpoint() {}
    // The figure has swung: the blow hits, and later it has ended.
    virtual void onAttacking(ThingAttackVO& /*blow*/) {}
    virtual void attover() {}
    virtual int restAfterBlow() const { return 0; }  // milliseconds from its beginning

    // Fighting by itself.
    virtual bool isHook() const { return false; }
    virtual void startHook() {}
    virtual void stophook() {}
    virtual void clickStop() {}  // a finger on the ground: the second one stops it
    virtual void clearTarget() {}
    virtual void hunt(int32_t /*cid*/) {}  // only this kind of monster, or 0 for any
    // What it has begun comes to its end first, also picking up; then it calls PlayerRoute::resume(). False when there
    // is nothing to wait for.
    virtual bool finishFirst() { return false; }
    virtual void chooseTarget(ThingKey /*target*/) {}  // and the skill for it

    static Fight& (*find)();
};
inline Fight& (*Fight::find)() = []() -> Fight& {
    static Fight peace;
    return peace;
};
inline Fight& fight() { return Fight::find(); }
