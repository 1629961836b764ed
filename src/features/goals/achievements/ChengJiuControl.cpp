#include "features/goals/achievements/ChengJiuControl.h"

#include "features/goals/achievements/events.h"
#include "gamedata/Definitions.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/Prompts.h"
#include "screens/panels/rules.h"
#include "script/Offer.h"
#include "script/registry.h"

namespace {

const Refusal achievements(Silent, {listAchievements, newAchievementProgress, achievementPointsChanged});

constexpr int32_t earned = 1, taken = 2;  // the states of a reward

template <class List> auto* find(List& achievements, int32_t category) {
    return findIn(achievements.categories, category, &AchievementCategory::id);
}
// Returns the item whose `key` has this value, and adds it if there is none. The server can send the progress of an
// achievement before the whole list.
template <class T, class Key> T& findOrAdd(std::vector<T>& items, Key T::*key, int32_t value) {
    if (T* found = findIn(items, value, key)) return *found;
    T& added = items.emplace_back();
    added.*key = value;
    return added;
}
// Sets the progress of an achievement. A negative `progress` means that it is done: then the player can claim its
// reward, unless he has taken it already.
void setProgress(AchievementState& entry, int64_t progress, int32_t state = 0) {
    bool isDone = progress < 0;
    entry.progress = progress;
    entry.state = std::max({entry.state, state, isDone ? earned : 0});
}

}  // namespace

ChengJiuControl::ChengJiuControl() {
    reply(listAchievements, *this, &ChengJiuControl::listCame);
    reply(claimAchievement, [this] { getData(); });
    reply(newAchievementProgress, *this, &ChengJiuControl::completed);
    reply(achievementPointsChanged, *this, &ChengJiuControl::pointsCame);
    // The server has raised the medal. Its answer is the id of the new medal, which the player now wears.
    reply(raiseMedal, [this](int32_t cid) {
        session<ItemDataManager>().addEquByCid(cid);
        SendEvent(Events::updatexunzhang);
    });
}

void ChengJiuControl::listCame(const Achievements& achievements) {
    all = achievements;
    for (AchievementCategory& category : all.categories)
        for (AchievementGroup& group : category.groups)
            for (AchievementState& entry : group.entries) setProgress(entry, entry.progress);
    changed();
}

void ChengJiuControl::pointsCame(int32_t points) {
    constexpr int32_t received = 14006;
    int64_t gain = int64_t{points} - all.points;
    all.points = points;
    if (gain > 0) Prompts::received(language(received, gain) + "成就积分");
    SendEvent(Events::refreshAchievementFinish);
}

void ChengJiuControl::completed(const AchievementProgress& news) {
    if (!news.progress) return;
    bool isDone = news.progress < 0;
    upDateState(news.category, news.subtype, news.id, news.progress, isDone ? earned : 0);
}
void ChengJiuControl::upDateState(int32_t id, int32_t subtype, int32_t entry, int64_t progress, int32_t state) {
    if (table("chengjiu")[id].isNull()) return;
    AchievementCategory& category = findOrAdd(all.categories, &AchievementCategory::id, id);
    if (subtype) {
        AchievementGroup& group = findOrAdd(category.groups, &AchievementGroup::subtype, subtype);
        setProgress(findOrAdd(group.entries, &AchievementState::id, entry), progress, state);
    } else category.award = state;
    changed();
}
// Sorts the achievements by their numbers, and finds the first one whose reward the player hasn't taken. The list of
// tasks shows the number of this achievement: 1 for the first one of all, 0 if the player has taken all rewards.
void ChengJiuControl::changed() {
    auto byId = [](const auto& item) { return item.id; };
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
    bool hasNext = next != states.end();
    session<TaskDataManager>().nextAchievement = hasNext ? static_cast<int32_t>(next - states.begin()) + 1 : 0;
    SendEvent(Events::r_chengjiudata);
}

std::optional<GoalState> ChengJiuControl::goal() const {
    constexpr int32_t achievementsPerCategory = 5;
    auto isOpen = [](const AchievementCategory& category) { return category.award != taken; };
    auto open = std::ranges::find_if(all.categories, isOpen);
    if (open == all.categories.end()) return {};
    int32_t done = 0;
    for (const AchievementGroup& group : open->groups)
        for (const AchievementState& entry : group.entries)
            if (entry.state >= earned) ++done;
    return GoalState{done, achievementsPerCategory};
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
    if (!category) return false;
    for (const AchievementGroup& group : category->groups)
        for (const AchievementState& entry : group.entries)
            if (entry.state == earned) return true;
    return false;
}
bool ChengJiuControl::isWaiting(int32_t id) const { return awardState(id) == earned || hasWaiting(id); }

bool ChengJiuControl::tishi() const {
    return any(all.categories, [this](const AchievementCategory& category) { return isWaiting(category.id); });
}

const Value& ChengJiuControl::medalRow() {
    auto worn = medal();
    return table("xunzhang")[worn ? worn->cid : 0];
}

bool ChengJiuControl::tishi_xunzhang() const {
    if (!medal()) return true;
    const Value& row = medalRow();
    bool hasNext = row.i("next_id") != 0;
    return hasNext && all.points >= row.i("point");
}

static const Controller<ChengJiuControl> chengJiuControl;
static const RedDot achievementWaits("chengjiu", 0, [] { return session<ChengJiuControl>().tishi(); });
static const RedDot medal("chengjiu", 1, [] { return session<ChengJiuControl>().tishi_xunzhang(); });
static const Goal open(TaskDataManager::guangHuiId, [] { return session<ChengJiuControl>().goal(); });

// The record that scripts get. `awardDic` has the state of each category's reward, `stateDic` the states of the
// achievements in each category. The key of an achievement consists of its group and its number, such as "3_12".
struct ChengjiuData {
    Value awardDic = Value::object(), stateDic = Value::object();
};
static const OfferRecord<ChengjiuData> achievementRecord;
// Fills the record for scripts with the player's achievements.
static ChengjiuData chengjiuData() {
    ChengjiuData data;
    for (const AchievementCategory& category : session<ChengJiuControl>().all.categories) {
        Value entries = Value::object();
        for (const AchievementGroup& group : category.groups)
            for (const AchievementState& entry : group.entries) {
                std::string key = std::to_string(group.subtype) + "_" + std::to_string(entry.id);
                entries.set(key, Value::object({{"state", entry.state}, {"progress", entry.progress}}));
            }
        data.awardDic.set(std::to_string(category.id), category.award);
        data.stateDic.set(std::to_string(category.id), entries);
    }
    return data;
}
static const Offer<&ChengJiuControl::getData, &ChengJiuControl::getChengjiuAward, &ChengJiuControl::upXunZhuang>
    achievementWishes;
static const OfferAs setState(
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
