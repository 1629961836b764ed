#pragma once
#include "base/owner.h"
#include "world/entities/ThingMap.h"

class SceneEffect;
struct Input;

// Designers place the effects of a scene: a finger takes one along until it lets go.
class EffectPlacing : public Owner {
public:
    EffectPlacing();

    void setMoveEff(SceneEffect& effect);
    // The one that was taken last.
    void removeMoveEff();
    // Those of the scene that is played, as the tables want them.
    static void save();

private:
    void move(const Input& input);

    ThingKey moveeff_;
    bool isHeld_ = false;
};
