#pragma once
#include "features/forge/skills/events.h"
#include "features/forge/skills/messages.h"
#include "gamedata/Definitions.h"
#include "net/BaseControl.h"
#include "script/session.h"

#include <map>

// The special rings (特戒). All rings have a common level, GameStatic::tejieLvl. Eight levels make a stage, and at the
// end of each stage the player gets the next ring. A ring gives him its skill. He can also refine each ring, which has
// another level of its own.
class TejieControl : public BaseControl {
public:
    static constexpr int32_t stepsOfStage = 8;         // the levels of a stage
    static constexpr int32_t tejie_jichu = 105000101;  // the id of the first ring
    // With BuysMissing the server sells the player the material that he lacks.
    enum RefineType : int32_t { Plain, BuysMissing };

    TejieControl();
    void start() override { s_Data(); }
    void s_Data() { con.Send(Events::TEJIE_INFO); }
    void lvlup() { con.Send(raiseRing); }

    static const Value& levelRow(int32_t level) { return table("tejie_refine")["shuxing"][level]; }
    static const Value& refineRow(int32_t ring, int32_t level) { return table("tejie_refine")["rafine"][ring][level]; }
    static int32_t highestRefinement();         // the highest level to which a ring can be refined
    static std::vector<const Value*> stages();  // the row of the last level of each stage
    static int32_t stagesDone();                // the number of stages that the player has completed
    // The skill of the player's class. `byClass` has a skill for each class, or a single one for all classes.
    static int32_t skillOf(const Value& byClass);

    const std::vector<int32_t>& ringIds() const { return ringIds_; }  // the ids of all rings, the first one first
    std::vector<int32_t> ownRings() const;                            // the ids of the rings that the player has
    const SpecialRing& ring(int32_t id) const { return rings_.at(id); }
    int32_t levelOf(int32_t id) const { return rings_.contains(id) ? ring(id).lvl : 0; }
    // The level of the skill that a ring gives. 0 if the player doesn't have the ring.
    int32_t skillvl(int32_t skill) const;

    static bool tejieupBooGan();  // whether the player has the material for the next common level
    bool tejieDaMoboo() const;    // whether he has the material to refine any of his rings

private:
    bool canRefineRing(int32_t id) const;  // whether he has the material and the money to refine this ring
    void refined(const RingRefined& result, const Asked<RefineRing>& request);

    std::map<int32_t, SpecialRing> rings_;  // all rings, by id
    std::vector<int32_t> ringIds_;
};
