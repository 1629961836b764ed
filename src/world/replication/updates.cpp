#include "world/replication/updates.h"

#include "base/report.h"
#include "gamedata/UserData.h"
#include "script/Offer.h"
#include "world/entities/ThingUtil.h"
#include "world/entities/User.h"

#include <map>

namespace {

struct Row {
    OnUpdate::Run run;
    size_t text;
};
auto& rows() {
    static std::multimap<std::pair<int32_t, int32_t>, Row> all;
    return all;
}

// Scripts get numbers of 32 bits, two for a longer one, and texts. Only prestige comes whole.
enum Form { Usual, Name, Long };
Form formOf(int32_t message, int32_t kind, size_t place) {
    constexpr int32_t prestige = 15;
    if (message == OnInfo::message && kind == prestige && !place) return Long;
    auto [first, last] = rows().equal_range({message, kind});
    return std::any_of(first, last, [=](const auto& row) { return row.second.text == place; }) ? Name : Usual;
}

}  // namespace

void OnUpdate::enter(int32_t message, int32_t kind, Run run, size_t text) {
    rows().emplace(std::pair(message, kind), Row{run, text});
}

void OnUpdate::tell(int32_t message, int32_t kind, int64_t id, const Reader& values) {
    auto [first, last] = rows().equal_range({message, kind});
    for (auto row = first; row != last; ++row) guarded("update", [&] { row->second.run(id, values); });
}

std::vector<ScriptValue> OnUpdate::valuesOf(int32_t message, int32_t kind, Reader values) {
    std::vector<ScriptValue> all;
    while (values.left()) switch (formOf(message, kind, all.size())) {
            case Name: all.emplace_back(values.get<std::string>()); break;
            case Long: all.push_back(toScript(values.get<int64_t>())); break;
            case Usual: all.emplace_back(values.get<int32_t>()); break;
        }
    return all;
}

Animal* OnUpdate::find(int64_t id, Animal*) { return ThingUtil::getAnimalById(id); }
User* OnUpdate::find(int64_t id, User*) { return dynamic_cast<User*>(ThingUtil::getThingById(id)); }
PlayerData* OnUpdate::find(int64_t id, PlayerData*) { return id == myself().id ? &myself() : nullptr; }

// A script says it as the server does: user.infoUpdate(3, ["云中鹤"]).
template <int32_t message> static constexpr auto say = [](Animal& who, int32_t kind, std::vector<ScriptValue> values) {
    Writer told;
    for (size_t place = 0; place < values.size(); ++place) {
        const ScriptValue& value = values[place];
        if (value.isText()) told.put(value.text());
        else if (formOf(message, kind, place) == Long) told.put(fromScript<int64_t>(value));
        else told.put(fromScript<int32_t>(value));
    }
    OnUpdate::tell(message, kind, who.key.id, Reader(told.bytes));
};
static const OfferMember updates[] = {
    {"infoUpdate", say<OnInfo::message>},
    {"fightUpdate", say<OnFight::message>},
    {"familyChange", [](User& user, std::vector<ScriptValue> guild) { say<OnInfo::message>(user, 9, guild); }},
    {"updataequips", [](User& user, std::vector<ScriptValue> looks) { say<OnInfo::message>(user, 2, looks); }},
};
