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

constexpr int32_t lastStage = 56;

int32_t& level() { return session<GameStatic>().tejieLvl; }

}  // namespace

TejieControl::TejieControl() {
    for (const Value::Field& field : table("tejie_refine")["rafine"].fields()) {
        int32_t id = field.key.i();
        tejieDic_[id] = {id, 0, 0};
        tejieId_.push_back(id);
    }
    sortBy(tejieId_, [](int32_t id) { return refineRow(id, 1).i("sort"); });

    addEvent(Events::TEJIE_REFINE, [this](int32_t id, int32_t type) { con.Send(refineRing, RefineRing{id, type, 0}); });
    reply(Events::TEJIE_INFO, [this](const RingRecord& record) {
        level() = record.level;
        for (const SpecialRing& ring : record.rings)
            if (auto known = tejieDic_.find(ring.id); known != tejieDic_.end()) known->second = ring;
    });
    reply(raiseRing, [](int32_t raised) { level() = raised; });
    reply(refineRing, *this, &TejieControl::refined);
}

void TejieControl::refined(const RingRefined& result, const Asked<RefineRing>& asked) {
    auto known = tejieDic_.find(asked->id);
    if (known == tejieDic_.end()) return;
    SpecialRing& ring = known->second;
    if (result.ok) {
        ++ring.lvl;
        ring.xingyun = 0;
    } else ring.xingyun += result.luck;
}

int32_t TejieControl::MaxlevelNum() {
    int32_t most = 0;
    for (const Value::Field& field : table("tejie_refine")["rafine"][tejie_jichu].fields())
        most = std::max(most, static_cast<int32_t>(field.key.i()));
    return most;
}

std::vector<const Value*> TejieControl::stages() {
    std::vector<const Value*> all;
    for (int32_t at = stepsOfStage; at <= lastStage; at += stepsOfStage)
        if (const Value& row = levelRow(at); !row.isNull()) all.push_back(&row);
    return all;
}

int32_t TejieControl::stagesDone() { return std::min(level() / stepsOfStage, static_cast<int32_t>(stages().size())); }

int32_t TejieControl::getSkillIdNum(const Value& byClass) {
    int32_t own = byClass[myself().faction - 1].i();
    return own ? own : byClass[0].i();
}

std::vector<int32_t> TejieControl::tejieArr() const {
    size_t awake = std::min(tejieId_.size(), static_cast<size_t>(level() / stepsOfStage));
    return {tejieId_.begin(), tejieId_.begin() + static_cast<std::ptrdiff_t>(awake)};
}

int32_t TejieControl::skillvl(int32_t skill) const {
    for (int32_t id : tejieArr())
        if (getSkillIdNum(refineRow(id, 1)["skill_id"]) == skill)
            return refineRow(id, std::max(ring(id).lvl, 1))["skill_lvl"][0].i();
    return 0;
}

bool TejieControl::tejieupBooGan() { return Needed(levelRow(level() + 1)).isThere(); }

bool TejieControl::tejieDaMoboo() const {
    return any(tejieArr(), [this](int32_t id) { return tejierefigboo(id); });
}

bool TejieControl::tejierefigboo(int32_t id) const {
    const Value& next = refineRow(id, ring(id).lvl + 1);
    return Needed(next).isThere() && MoneyUtil::haveMoenyByType(next.d("copper"), MoneyUtil::Money, Silently);
}

namespace {

SkillStore::Skills getTeJieSkill() {
    SkillStore::Skills all;
    for (int32_t id : session<TejieControl>().tejieId()) {
        int32_t skill = TejieControl::getSkillIdNum(TejieControl::refineRow(id, 1)["skill_id"]);
        auto& lent = all.emplace_back(std::make_shared<SkillVO>(skill));
        lent->lvl = session<TejieControl>().skillvl(skill);
        lent->tejies = 1;
    }
    return all;
}

const Controller<TejieControl> tejieControl;
const Answer refinedTo(ringLevel, [](int32_t ring) { return session<TejieControl>().levelOf(ring); });
const Answer stages(TeJieStage::stages, [] {
    std::vector<TeJieStage::Stage> all;
    for (const Value* row : TejieControl::stages()) {
        int32_t skill = TejieControl::getSkillIdNum((*row)["skill_id"]);
        bool isDone = static_cast<int32_t>(all.size()) < TejieControl::stagesDone();
        all.push_back({skill, session<TejieControl>().skillvl(skill), isDone});
    }
    return all;
});
const Answer lent(SkillStore::getTeJieSkill, getTeJieSkill);

const Offer<&TejieControl::s_Data, &TejieControl::lvlup, &TejieControl::tejieupBooGan, &TejieControl::tejieDaMoboo,
            &TejieControl::skillvl>
    rings;
const OfferAs moreOfRings[] = {
    {"TejieControl.tejieId", Told{[] { return session<TejieControl>().tejieId(); }}},
    {"TejieControl.tejieArr", Told{[] { return session<TejieControl>().tejieArr(); }}},
    {"TejieControl.MaxlevelNum", Told{&TejieControl::MaxlevelNum}},
    {"TejieControl.tejieDic", Told{[] {
         ScriptValue all = std::make_shared<ScriptMap>();
         for (int32_t id : session<TejieControl>().tejieId()) {
             ScriptValue ring = toScript(session<TejieControl>().ring(id));
             ring.object()->set("skill", toScript(TejieControl::refineRow(id, 1)["skill_id"]));
             all.object()->set(std::to_string(id), ring);
         }
         return all;
     }}},
    {"TejieControl.isTeJieBoo",
     [](int32_t skill) {
         return any(getTeJieSkill(), [skill](const SkillStore::Skill& lent) { return lent->id == skill; });
     }},
    {"TejieControl.getTeJieSkill", getTeJieSkill},
};

const RedDot canRise("tejie", 0, [] { return TejieControl::tejieupBooGan(); });
const RedDot canRefine("tejie", 1, [] { return session<TejieControl>().tejieDaMoboo(); });
const OfferAs onBlackboard("GlobalVar.arrTejie", Told{[] { return session<TejieControl>().tejieArr(); }});

}  // namespace
