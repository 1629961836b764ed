#include "features/goals/achievements/ChengJiuControl.h"

#include "features/goals/achievements/events.h"
#include "gamedata/Definitions.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/Prompts.h"
#include "screens/panels/rules.h"
#include "script/Offer.h"
#include "script/registry.h"

namespace {

const Refusal achievements(Silent, {listAchievements, newAchievementProgress, newMedal});

constexpr int32_t waiting = 1, taken = 2;

template <class All> auto* find(All& all, int32_t id) { return findIn(all.categories, id, &AchievementCategory::id); }
// The server may tell of one before it has listed it.
template <class T, class Key> T& findOrAdd(std::vector<T>& all, Key T::*key, int32_t id) {
    if (T* found = findIn(all, id, key)) return *found;
    T& added = all.emplace_back();
    added.*key = id;
    return added;
}
// What is done can be taken, until it was.
void advance(AchievementState& entry, int64_t progress, int32_t state = 0) {
    entry.progress = progress;
    entry.state = std::max({entry.state, state, progress < 0 ? waiting : 0});
}

}  // namespace

ChengJiuControl::ChengJiuControl() {
    reply(listAchievements, [this](const Achievements& told) {
        all = told;
        for (AchievementCategory& category : all.categories)
            for (AchievementGroup& group : category.groups)
                for (AchievementState& entry : group.entries) advance(entry, entry.progress);
        changed();
    });
    reply(claimAchievement, [this] { getData(); });
    reply(newAchievementProgress, *this, &ChengJiuControl::completed);
    reply(newMedal, [this](int32_t points) {
        int64_t gain = int64_t{points} - std::exchange(all.points, points);
        if (gain > 0) Prompts::received(language(14006, gain) + "成就积分");
        SendEvent(Events::refreshAchievementFinish);
    });
    reply(raiseMedal, [this](int32_t cid) {
        session<ItemDataManager>().addEquByCid(cid);
        SendEvent(Events::updatexunzhang);
    });
}

void ChengJiuControl::completed(const AchievementProgress& now) {
    if (now.progress) upDateState(now.category, now.subtype, now.id, now.progress, now.progress < 0 ? waiting : 0);
}
void ChengJiuControl::upDateState(int32_t id, int32_t subtype, int32_t entry, int64_t progress, int32_t state) {
    if (table("chengjiu")[id].isNull()) return;
    AchievementCategory& category = findOrAdd(all.categories, &AchievementCategory::id, id);
    if (subtype) {
        AchievementGroup& group = findOrAdd(category.groups, &AchievementGroup::subtype, subtype);
        advance(findOrAdd(group.entries, &AchievementState::id, entry), progress, state);
    } else category.award = state;
    changed();
}
// They count in the order of their numbers, whichever the server has.
void ChengJiuControl::changed() {
    auto byId = [](const auto& one) { return one.id; };
    std::vector<int32_t> states;
    sortBy(all.categories, byId);
    for (AchievementCategory& category : all.categories) {
        sortBy(category.groups, [](const AchievementGroup& group) { return group.subtype; });
        for (AchievementGroup& group : category.groups) {
            sortBy(group.entries, byId);
            for (const AchievementState& entry : group.entries) states.push_back(entry.state);
        }
    }
    auto next = std::ranges::find_if(states, [](int32_t state) { return state != taken; });
    session<TaskDataManager>().nextAchievement =
        next == states.end() ? 0 : static_cast<int32_t>(next - states.begin()) + 1;
    SendEvent(Events::r_chengjiudata);
}

std::optional<GoalState> ChengJiuControl::goal() const {
    constexpr int32_t steps = 5;
    auto open = std::ranges::find_if(all.categories, [](const auto& category) { return category.award != taken; });
    if (open == all.categories.end()) return {};
    int32_t done = 0;
    for (const AchievementGroup& group : open->groups)
        done += static_cast<int32_t>(
            std::ranges::count_if(group.entries, [](const auto& entry) { return entry.state >= waiting; }));
    return GoalState{done, steps};
}

const AchievementState* ChengJiuControl::stateOf(int32_t id, int32_t subtype, int32_t entry) const {
    const AchievementCategory* category = find(all, id);
    if (!category) return nullptr;
    for (const AchievementGroup& group : category->groups)
        for (const AchievementState& state : group.entries)
            if (group.subtype == subtype && state.id == entry) return &state;
    return nullptr;
}

int32_t ChengJiuControl::awardState(int32_t id) const {
    const AchievementCategory* category = find(all, id);
    return category ? category->award : 0;
}

bool ChengJiuControl::hasWaiting(int32_t id) const {
    const AchievementCategory* category = find(all, id);
    return category && any(category->groups, [](const AchievementGroup& group) {
               return any(group.entries, [](const AchievementState& entry) { return entry.state == waiting; });
           });
}
bool ChengJiuControl::isWaiting(int32_t id) const { return awardState(id) == waiting || hasWaiting(id); }

bool ChengJiuControl::tishi() const {
    return any(all.categories, [this](const AchievementCategory& category) { return isWaiting(category.id); });
}

const Value& ChengJiuControl::medalRow() {
    auto worn = medal();
    return table("xunzhang")[worn ? worn->cid : 0];
}

bool ChengJiuControl::tishi_xunzhang() const {
    const Value& row = medalRow();
    return !medal() || (row.i("next_id") && all.points >= row.i("point"));
}

static const Controller<ChengJiuControl> chengJiuControl;
static const RedDot achievementWaits("chengjiu", 0, [] { return session<ChengJiuControl>().tishi(); });
static const RedDot medal("chengjiu", 1, [] { return session<ChengJiuControl>().tishi_xunzhang(); });
static const Goal open(TaskDataManager::guangHuiId, [] { return session<ChengJiuControl>().goal(); });

// For scripts.
struct ChengjiuData {
    Value awardDic = Value::object(), stateDic = Value::object();  // by category
};
static const OfferRecord<ChengjiuData> achievementRecord;
static ChengjiuData chengjiuData() {
    ChengjiuData told;
    for (const AchievementCategory& category : session<ChengJiuControl>().all.categories) {
        Value entries = Value::object();
        for (const AchievementGroup& group : category.groups)
            for (const AchievementState& entry : group.entries)
                entries.set(std::to_string(group.subtype) + "_" + std::to_string(entry.id),
                            Value::object({{"state", entry.state}, {"progress", entry.progress}}));
        told.awardDic.set(std::to_string(category.id), category.award);
        told.stateDic.set(std::to_string(category.id), entries);
    }
    return told;
}
static const Offer<&ChengJiuControl::getData, &ChengJiuControl::getChengjiuAward, &ChengJiuControl::upXunZhuang>
    achievementWishes;
static const OfferAs stateTold(
    "ChengJiuControl.upDateState",
    [](int32_t category, int32_t subtype, int32_t id, int64_t progress, int32_t state) {
        session<ChengJiuControl>().upDateState(category, subtype, id, progress, state);
    },
    -1, 0);
static const OfferAs achievementState[] = {
    {"ChengJiuControl.chengjiu", Told{[] { return session<ChengJiuControl>().all.points; }}},
    {"ChengJiuControl.chengjiuData", Told{chengjiuData}},
    {"ChengJiuControl.tishi", Told{[] { return session<ChengJiuControl>().tishi(); }}},
    {"ChengJiuControl.tishi_xunzhang", Told{[] { return RedDot::isOn("chengjiu", 1); }}},
    {"ChengJiuControl.getTishi", [] { return RedDot::isOn("chengjiu"); }},
    {"ShieldDataControl.getDefIndex", [] { return session<TaskDataManager>().nextAchievement - 1; }},
};
