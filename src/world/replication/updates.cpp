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
    size_t text;  // the place of the text among the values
};
// The functions that handle changes, by the message and the kind of change.
auto& rows() {
    static std::multimap<std::pair<int32_t, int32_t>, Row> rows;
    return rows;
}

// In which form scripts get a value of the message: as a 32-bit number, as a text, or as a 64-bit number. Only the
// points of prestige are passed as one 64-bit number. All other 64-bit numbers are passed as two numbers.
enum Form { AsNumber, AsText, AsLongNumber };
Form formOf(int32_t message, int32_t kind, size_t place) {
    constexpr int32_t prestige = 15;
    if (message == OnInfo::message && kind == prestige && place == 0) return AsLongNumber;
    auto [first, last] = rows().equal_range({message, kind});
    bool isText = std::any_of(first, last, [=](const auto& row) { return row.second.text == place; });
    return isText ? AsText : AsNumber;
}

}  // namespace

void OnUpdate::enter(int32_t message, int32_t kind, Run run, size_t text) {
    rows().emplace(std::pair(message, kind), Row{run, text});
}

void OnUpdate::tell(int32_t message, int32_t kind, int64_t id, const Reader& values) {
    auto [first, last] = rows().equal_range({message, kind});
    for (auto row = first; row != last; ++row) guarded("update", [&] { row->second.run(id, values); });
}

// Reads all values of the message for scripts. The form of each one depends on its place.
std::vector<ScriptValue> OnUpdate::valuesOf(int32_t message, int32_t kind, Reader values) {
    std::vector<ScriptValue> forScript;
    while (values.left()) {
        Form form = formOf(message, kind, forScript.size());
        if (form == AsText) forScript.emplace_back(values.get<std::string>());
        else if (form == AsLongNumber) forScript.push_back(toScript(values.get<int64_t>()));
        else forScript.emplace_back(values.get<int32_t>());
    }
    return forScript;
}

Animal* OnUpdate::find(int64_t id, Animal*) { return ThingUtil::getAnimalById(id); }
User* OnUpdate::find(int64_t id, User*) { return dynamic_cast<User*>(ThingUtil::getThingById(id)); }
PlayerData* OnUpdate::find(int64_t id, PlayerData*) { return id == myself().id ? &myself() : nullptr; }

// Scripts can change a character as the server does, with the kind of change and the values: user.infoUpdate(3,
// ["云中鹤"])
template <int32_t message>
static constexpr auto change = [](Animal& character, int32_t kind, std::vector<ScriptValue> values) {
    Writer body;
    for (size_t place = 0; place < values.size(); ++place) {
        const ScriptValue& value = values[place];
        if (value.isText()) body.put(value.text());
        else if (formOf(message, kind, place) == AsLongNumber) body.put(fromScript<int64_t>(value));
        else body.put(fromScript<int32_t>(value));
    }
    OnUpdate::tell(message, kind, character.key.id, Reader(body.bytes));
};
constexpr int32_t looksChanged = 2, guildChanged = 9;  // kinds of changes
static const OfferMember updates[] = {
    {"infoUpdate", change<OnInfo::message>},
    {"fightUpdate", change<OnFight::message>},
    {"familyChange",
     [](User& user, std::vector<ScriptValue> guild) { change<OnInfo::message>(user, guildChanged, guild); }},
    {"updataequips",
     [](User& user, std::vector<ScriptValue> looks) { change<OnInfo::message>(user, looksChanged, looks); }},
};
