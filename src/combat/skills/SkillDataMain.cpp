/*
 * Keeps the player's progress towards secret books and decides which books can be learned. The
 * server's messages fill `done`: a list of groups replaces the entries of the skills it names, a
 * single update changes one condition, and events then announce the change. The queries combine
 * this map with SkillStore and the tables "skill" and "skill_up". Some methods take the id of a
 * book, others that of its skill, which is smaller by SkillConst::secret. The offers at the end
 * give the answers to scripts and to the list of goals.
 */
#include "combat/skills/SkillDataMain.h"

#include "base/lists.h"
#include "base/maps.h"
#include "combat/messages.h"
#include "combat/skills/events.h"
#include "combat/SkillStore.h"
#include "gamedata/bookTerms.h"
#include "gamedata/Definitions.h"
#include "gamedata/MoneyUtil.h"
#include "gamedata/SkillConst.h"
#include "gamedata/UserData.h"
#include "screens/Goal.h"
#include "screens/widgets/Needed.h"
#include "script/Offer.h"
#include "script/registry.h"

SkillDataMain::SkillDataMain() {
    reply(Events::send_mijineng_infos, *this, &SkillDataMain::groupsCame);
    reply(skillConditionMet, [this](int32_t skill, int32_t condition, int32_t progress) {
        done[skill][condition] = progress;
        SendEvent(Events::skill_tupo_showgan);
        SendEvent(Events::return_jinengtupo);
    });
    reply(Events::send_jinengtupo, [] { SendEvent(Events::return_jinengtupo); });
}

void SkillDataMain::groupsCame(const std::vector<BreakGroup>& groups) {
    for (const BreakGroup& group : groups) {
        // Conditions that the new list leaves out must not survive from an earlier one. Skills
        // without a group in this message keep their entries.
        done[group.skill].clear();
        for (const BreakDone& condition : group.done) done[group.skill][condition.condition] = condition.progress;
    }
    SendEvent(Events::skill_tupo_showgan);
    SendEvent(Events::return_jinengtupo);
}

// The ids of all secret books (秘籍) of the player's present class.
std::vector<int32_t> SkillDataMain::getmijiArr() const {
    const auto& skills = session<SkillStore>().getSkill();
    std::vector<int32_t> books;
    for (const auto& skill : skills) {
        bool hasBook = table("skill")[skill->id].i("item_id") > 0;
        if (hasBook) books.push_back(skill->id + SkillConst::secret);
    }
    // A learned book has replaced its skill in the list, so it is added itself.
    for (const auto& skill : skills) {
        bool isLearnedBook = skill->lvl > 0 && !table("skill")[skill->id - SkillConst::secret].isNull();
        // The first loop may have added this book already through its skill, so the check prevents
        // a duplicate.
        if (isLearnedBook && !has(books, skill->id)) books.push_back(skill->id);
    }
    sortBy(books, [](int32_t id) { return id; });
    return books;
}

bool SkillDataMain::canPay(int32_t skill) {
    constexpr int32_t lastCurrency = 4;
    // The price stands in the row of the skill. An id up to 4 is checked against the player's
    // money, a higher one as an item: 4 goes to MoneyUtil, 5 to isThere().
    Needed price(table("skill")[skill]);
    bool isItem = price.cid > lastCurrency;
    return isItem ? price.isThere() : MoneyUtil::haveMoenyByType(price.count, price.cid, Silently);
}

bool SkillDataMain::isCantup(int32_t book) const {
    auto& store = session<SkillStore>();
    int32_t skill = book - SkillConst::secret;
    // For book 112, skill 12 must be learned and 112 itself not yet. The price then comes from the
    // row of 12, the realm from the row of 112.
    bool isNext = !store.isLearned(book) && store.isLearned(skill);
    return isNext && canPay(skill) && hasReached(table("skill")[book].i("realm_level"));
}

Value SkillDataMain::ofPresentClass(Value condition) {
    return bookTerms(std::move(condition), myself().faction == session<UserData>().getBaseFun());
}

std::vector<Value> SkillDataMain::conditions(int32_t skill) {
    std::vector<Value> rows;
    for (const Value& row : table("skill_up")[skill].items()) rows.push_back(ofPresentClass(row));
    return rows;
}

int64_t SkillDataMain::progress(int32_t skill, int32_t condition) const {
    return valueIn(valueIn(done, skill), condition);
}

bool SkillDataMain::SingeMijiBoo(int32_t skill) const {
    std::vector<Value> rows = conditions(skill);
    auto isOpen = [&](const Value& row) { return progress(skill, row.i("child")) != -1; };
    // A skill without rows has no open condition either, so the check for empty keeps it from
    // counting as fulfilled. Progress of -1 and 3 gives false, because the second condition is
    // still open.
    return !rows.empty() && !any(rows, isOpen);
}

bool SkillDataMain::istupoGan() const {
    // isCantup() takes the book and SingeMijiBoo() the skill, so 112 is passed on as 112 and then
    // as 12.
    return any(getmijiArr(),
               [this](int32_t book) { return isCantup(book) && SingeMijiBoo(book - SkillConst::secret); });
}

bool SkillDataMain::isTuPoOver() const {
    // This is also true when the list of books is empty; goalOfBooks() then returns no state.
    return !any(getmijiArr(), [](int32_t book) { return !session<SkillStore>().isLearned(book); });
}

static const Controller<SkillDataMain> skillDataMain;

static const Offer<&SkillDataMain::getmijiArr, &SkillDataMain::isCantup, &SkillDataMain::SingeMijiBoo,
                   &SkillDataMain::istupoGan, &SkillDataMain::isTuPoOver>
    books;
static const OfferAs bookCalls[] = {
    {"SkillDataMain.isMijis", [](int32_t id) { return has(session<SkillDataMain>().getmijiArr(), id); }},
    {"SkillDataMain.getmijivo", [](int32_t id) { return session<SkillStore>().getSkillvo(id); }},
    {"SkillDataMain.iszhuanbei", [](int32_t id) { return has(session<SkillStore>().getHotKey(), id); }},
    {"SkillDataMain.getTuPoData", [](int32_t skill) -> Value { return table("skill_up")[skill]; }},
    {"SkillDataMain.getDataVo", &SkillDataMain::ofPresentClass},
    {"SkillDataMain.getSeverData",
     [](int32_t skill, int32_t condition) {
         const auto& done = valueIn(session<SkillDataMain>().done, skill);
         // A condition without an entry gives an empty Value, so scripts can tell it from a
         // progress of 0.
         return done.contains(condition) ? Value::object({{"cid", condition}, {"num", valueIn(done, condition)}})
                                         : Value();
     }},
    {"SkillDataMain.getSingObj",
     [](int32_t skill, int32_t condition) {
         for (const Value& row : SkillDataMain::conditions(skill))
             if (row.i("child") == condition) return row;
         return Value();
     }},
};

// The list of goals shows skills and books as long as the player can still learn some.
static std::optional<GoalState> goalOfBooks() {
    if (session<SkillDataMain>().isTuPoOver()) return {};
    return GoalState{.state = TaskTrackItemVO::ACCEPT};
}
static const Goal learn(TaskDataManager::Task_skill, goalOfBooks),
    breakThrough(TaskDataManager::Task_tupo, goalOfBooks);
static const OfferAs progressOfBooks("GlobalVar.MiJinengDate", Told{[] {
                                         Value all = Value::object();
                                         for (const auto& [skill, conditions] : session<SkillDataMain>().done) {
                                             Value list = Value::list();
                                             for (auto [cid, num] : conditions)
                                                 list.push(Value::object({{"cid", cid}, {"num", num}}));
                                             // The skill's id becomes a text key: progress -1 in
                                             // condition 1 of skill 12 is stored under "12" as a
                                             // list with cid 1 and num -1.
                                             all.set(std::to_string(skill), std::move(list));
                                         }
                                         return all;
                                     }});
