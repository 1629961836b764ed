/*
 * Keeps the state of the special rings: the common level, and for each ring its refinement level
 * and luck. Answers from the server change this state, and pages, red dots and scripts read it.
 * Which rings the player has isn't stored but worked out from the common level at each call. The
 * constructor must enter the rings from the table first, because later answers update only rings
 * that are already known.
 */
#include "features/forge/skills/TejieControl.h"

#include "base/lists.h"
#include "combat/SkillStore.h"
#include "features/forge/skills/events.h"
#include "gamedata/GameStatic.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/ringLevel.h"
#include "gamedata/UserData.h"
#include "screens/panels/rules.h"
#include "screens/widgets/Needed.h"
#include "screens/widgets/TeJieStage.h"
#include "script/Offer.h"

namespace {

int32_t& commonLevel() { return session<GameStatic>().tejieLvl; }

}  // namespace

TejieControl::TejieControl() {
    // The player begins with all rings at level 0. Their ids are sorted by the order in which he gets them.
    for (const Value::Field& field : table("tejie_refine")["rafine"].fields()) {
        int32_t id = field.key.i();
        rings_[id] = {id, 0, 0};
        ringIds_.push_back(id);
    }
    // ownRings() takes its rings from the front of this list, so this order decides which ring
    // comes with which stage.
    sortBy(ringIds_, [](int32_t id) { return refineRow(id, 1).i("sort"); });

    addEvent(Events::TEJIE_REFINE, [this](int32_t id, int32_t type) { con.Send(refineRing, RefineRing{id, type, 0}); });
    reply(Events::TEJIE_INFO, [this](const RingRecord& record) {
        commonLevel() = record.level;
        for (const SpecialRing& ring : record.rings) {
            auto known = rings_.find(ring.id);
            // Unknown ids are skipped, so the map keeps the same ids as ringIds_. ring() relies on
            // this, since it throws for an id that isn't in the map.
            if (known != rings_.end()) known->second = ring;
        }
    });
    reply(raiseRing, [](int32_t newLevel) { commonLevel() = newLevel; });
    reply(refineRing, *this, &TejieControl::refined);
}

// Luck adds up over failed tries and ends with a success. With a luck of 30, a failure that gives
// 5 makes it 35, and a success then sets it to 0 and raises the level by 1.
void TejieControl::refined(const RingRefined& result, const Asked<RefineRing>& request) {
    auto found = rings_.find(request->id);
    if (found == rings_.end()) return;
    SpecialRing& ring = found->second;
    if (result.ok) {
        ++ring.lvl;
        ring.xingyun = 0;
    } else ring.xingyun += result.luck;
}

// Reads the rows of the first ring and lets them stand for all rings.
int32_t TejieControl::highestRefinement() {
    int32_t highest = 0;
    for (const Value::Field& level : table("tejie_refine")["rafine"][tejie_jichu].fields())
        highest = std::max(highest, static_cast<int32_t>(level.key.i()));
    return highest;
}

std::vector<const Value*> TejieControl::stages() {
    constexpr int32_t highestLevel = 56;
    std::vector<const Value*> rows;
    // Looks at the levels 8, 16 and so on up to 56, so there are at most 7 rows.
    for (int32_t level = stepsOfStage; level <= highestLevel; level += stepsOfStage) {
        const Value& row = levelRow(level);
        if (!row.isNull()) rows.push_back(&row);
    }
    return rows;
}

int32_t TejieControl::stagesDone() {
    // Level 20 gives 20 / 8 = 2. The limit keeps the result within the stages that have a row.
    return std::min(commonLevel() / stepsOfStage, static_cast<int32_t>(stages().size()));
}

int32_t TejieControl::skillOf(const Value& byClass) {
    // Classes count from 1, but entries from 0. A 0 in the entry of the class means that the first
    // entry applies.
    int32_t ofClass = byClass[myself().faction - 1].i();
    return ofClass ? ofClass : byClass[0].i();
}

std::vector<int32_t> TejieControl::ownRings() const {
    // Level 7 gives no ring yet, level 8 the first one, and level 20 the first two.
    size_t owned = std::min(ringIds_.size(), static_cast<size_t>(commonLevel() / stepsOfStage));
    return {ringIds_.begin(), ringIds_.begin() + static_cast<std::ptrdiff_t>(owned)};
}

// Searches the player's rings for the one that gives this skill to his class. A ring that he
// hasn't refined yet has the level 0, but its skill already counts with the level in row 1.
int32_t TejieControl::skillvl(int32_t skill) const {
    for (int32_t id : ownRings())
        if (skillOf(refineRow(id, 1)["skill_id"]) == skill)
            return refineRow(id, std::max(ring(id).lvl, 1))["skill_lvl"][0].i();
    return 0;
}

bool TejieControl::tejieupBooGan() { return Needed(levelRow(commonLevel() + 1)).isThere(); }

bool TejieControl::tejieDaMoboo() const {
    return any(ownRings(), [this](int32_t id) { return canRefineRing(id); });
}

bool TejieControl::canRefineRing(int32_t id) const {
    const Value& nextLevel = refineRow(id, ring(id).lvl + 1);
    if (!Needed(nextLevel).isThere()) return false;
    return MoneyUtil::haveMoenyByType(nextLevel.d("copper"), MoneyUtil::Money, Silently);
}

namespace {

// The skills of all special rings. Those of rings that the player doesn't have yet have the level 0.
SkillStore::Skills getTeJieSkill() {
    SkillStore::Skills skills;
    for (int32_t ring : session<TejieControl>().ringIds()) {
        int32_t id = TejieControl::skillOf(TejieControl::refineRow(ring, 1)["skill_id"]);
        auto& skill = skills.emplace_back(std::make_shared<SkillVO>(id));
        skill->lvl = session<TejieControl>().skillvl(id);
        skill->tejies = 1;
    }
    return skills;
}

const Controller<TejieControl> tejieControl;
const Answer levelOfRing(ringLevel, [](int32_t ring) { return session<TejieControl>().levelOf(ring); });
const Answer stages(TeJieStage::stages, [] {
    std::vector<TeJieStage::Stage> stages;
    for (const Value* row : TejieControl::stages()) {
        int32_t skill = TejieControl::skillOf((*row)["skill_id"]);
        // The size before the push is the index of this stage. With 2 stages done, the entries 0
        // and 1 are marked.
        bool isDone = static_cast<int32_t>(stages.size()) < TejieControl::stagesDone();
        stages.push_back({skill, session<TejieControl>().skillvl(skill), isDone});
    }
    return stages;
});
const Answer ringSkills(SkillStore::getTeJieSkill, getTeJieSkill);

// For scripts.
const Offer<&TejieControl::s_Data, &TejieControl::lvlup, &TejieControl::tejieupBooGan, &TejieControl::tejieDaMoboo,
            &TejieControl::skillvl>
    rings;
const OfferAs moreOfRings[] = {
    {"TejieControl.tejieId", Told{[] { return session<TejieControl>().ringIds(); }}},
    {"TejieControl.tejieArr", Told{[] { return session<TejieControl>().ownRings(); }}},
    {"TejieControl.MaxlevelNum", Told{&TejieControl::highestRefinement}},
    {"TejieControl.tejieDic", Told{[] {
         ScriptValue rings = std::make_shared<ScriptMap>();
         for (int32_t id : session<TejieControl>().ringIds()) {
             ScriptValue ring = toScript(session<TejieControl>().ring(id));
             // Scripts get the entries for all classes here, not the single skill that skillOf()
             // chooses.
             ring.object()->set("skill", toScript(TejieControl::refineRow(id, 1)["skill_id"]));
             rings.object()->set(std::to_string(id), ring);
         }
         return rings;
     }}},
    {"TejieControl.isTeJieBoo",
     [](int32_t id) { return any(getTeJieSkill(), [id](const SkillStore::Skill& skill) { return skill->id == id; }); }},
    {"TejieControl.getTeJieSkill", getTeJieSkill},
};

const RedDot canRise("tejie", 0, [] { return TejieControl::tejieupBooGan(); });
const RedDot canRefine("tejie", 1, [] { return session<TejieControl>().tejieDaMoboo(); });
const OfferAs ownedRings("GlobalVar.arrTejie", Told{[] { return session<TejieControl>().ownRings(); }});

}  // namespace
