#pragma once
#include "features/forge/skills/events.h"
#include "features/forge/skills/messages.h"
#include "gamedata/Definitions.h"
#include "net/BaseControl.h"
#include "script/session.h"

#include <map>

// The special rings. They have a level in common, GameStatic::tejieLvl: every eighth one completes a stage, which wakes
// the next ring. Each ring that is awake lends its skill, and can be refined by itself.
class TejieControl : public BaseControl {
public:
    static constexpr int32_t stepsOfStage = 8, tejie_jichu = 105000101;  // the ring that comes first
    enum RefineType : int32_t { Plain, BuysMissing };

    TejieControl();
    void start() override { s_Data(); }
    void s_Data() { con.Send(Events::TEJIE_INFO); }
    void lvlup() { con.Send(raiseRing); }

    static const Value& levelRow(int32_t level) { return table("tejie_refine")["shuxing"][level]; }
    static const Value& refineRow(int32_t ring, int32_t level) { return table("tejie_refine")["rafine"][ring][level]; }
    static int32_t MaxlevelNum();
    // The rows that complete a stage, in their order.
    static std::vector<const Value*> stages();
    static int32_t stagesDone();
    // Lists of skills have one for each class, or one for all.
    static int32_t getSkillIdNum(const Value& byClass);

    const std::vector<int32_t>& tejieId() const { return tejieId_; }  // in the order in which they wake
    std::vector<int32_t> tejieArr() const;                            // those that are awake
    const SpecialRing& ring(int32_t id) const { return tejieDic_.at(id); }
    int32_t levelOf(int32_t id) const { return tejieDic_.contains(id) ? ring(id).lvl : 0; }
    // The level of a skill that comes from a ring; 0 while that sleeps.
    int32_t skillvl(int32_t skill) const;

    // Whether the player has what it takes.
    static bool tejieupBooGan();
    bool tejieDaMoboo() const;

private:
    bool tejierefigboo(int32_t id) const;
    void refined(const RingRefined& result, const Asked<RefineRing>& asked);

    std::map<int32_t, SpecialRing> tejieDic_;
    std::vector<int32_t> tejieId_;
};
