#include "Accounts.h"
#include "gamedata/Scenes.h"

#include "base/files.h"
#include "base/Log.h"
#include "base/value.h"
#include "Server.h"

namespace demo {

namespace {

constexpr int16_t firstX = 20, firstY = 20;

// The fields that are kept, by the names that they have in the file.
template <class Record, class F> void eachKept(Record& record, F f) {
    f("id", record.id), f("name", record.nickname), f("gender", record.gender), f("faction", record.faction);
    f("lvl", record.lvl), f("exp", record.exp), f("yb", record.yb), f("gift", record.gift);
    f("scene", record.sceneId), f("x", record.px), f("y", record.py), f("created", record.cttime);
}

Value rowOf(Role& role) {
    Value row = Value::object();
    eachKept(role.record, [&](const char* name, const auto& field) { row.set(name, field); });
    row.set("classes", toRow(role.record.funArr));
    row.set("played", role.lastLoginTime);
    row.set("states", role.states.rows());
    return row;
}

Value settingsOf(const Account& account) {
    Value row = Value::list();
    eachField(account.settings, [&](const auto&... field) { (row.push(field), ...); });
    return row;
}

void readSettings(const Value& row, SettingsReply& settings) {
    size_t i = 0;
    eachField(settings, [&](auto&... field) { ((field = row[static_cast<int64_t>(i++)].i(field)), ...); });
}

// A healthy one, whatever it was when it left.
void revive(PlayerRecord& record) {
    record.hp = record.maxhp = INT32_MAX;  // recount() leaves him what he can have
    record.mp = record.maxmp = INT32_MAX;
    if (record.funArr.empty()) record.funArr = {record.faction};
}

std::shared_ptr<Role> readRole(Server& server, const Value& row) {
    auto role = std::make_shared<Role>(server);
    eachKept(role->record, [&](const char* name, auto& field) {
        if constexpr (std::is_same_v<decltype(field), std::string&>) field = row.s(name);
        else field = static_cast<std::remove_reference_t<decltype(field)>>(row.d(name));
    });
    fromRow(row["classes"], role->record.funArr);
    role->lastLoginTime = row.i("played");
    role->states.rows(row["states"]);
    revive(role->record);
    return role;
}

}  // namespace

Accounts::Accounts(Server& server, std::string file) : server_(server), file_(std::move(file)) {
    if (file_.empty() || !fileExists(file_)) return;
    auto rows = parseJson(readFile(file_).value_or(""));
    if (!rows) throw std::runtime_error(file_ + " holds no accounts; remove it to begin anew");
    states.rows((*rows)["states"]);
    for (const Value::Field& row : (*rows)["accounts"].fields()) {
        Account& account = all_[std::string(row.name())];
        readSettings(row.value["settings"], account.settings);
        for (const Value& role : row.value["roles"].items()) {
            account.roles.push_back(readRole(server, role));
            lastId_ = std::max(lastId_, account.roles.back()->record.id);
        }
    }
}

void Accounts::save() {
    if (file_.empty()) return;
    Value accounts = Value::object();
    for (const auto& [name, account] : all_) {
        Value roles = Value::list();
        for (const auto& role : account.roles) roles.push(rowOf(*role));
        accounts.set(name, Value::object({{"settings", settingsOf(account)}, {"roles", roles}}));
    }
    if (!writeFile(file_, toJson(Value::object({{"accounts", accounts}, {"states", states.rows()}}))))
        Log::error("can't write", file_);
}

template <class F> std::shared_ptr<Role> Accounts::find(F holds) const {
    for (const auto& [name, account] : all_)
        for (const auto& role : account.roles)
            if (holds(role->record)) return role;
    return nullptr;
}

std::shared_ptr<Role> Accounts::findRole(int64_t id) const {
    return find([&](const PlayerRecord& record) { return record.id == id; });
}

std::shared_ptr<Role> Accounts::findRole(const std::string& nickname) const {
    return find([&](const PlayerRecord& record) { return record.nickname == nickname; });
}

Role& Accounts::createRole(Account& account, const NewRole& wanted) {
    Role& role = *account.roles.emplace_back(std::make_shared<Role>(server_));
    PlayerRecord& record = role.record;
    record.id = ++lastId_;
    record.nickname = wanted.nickname, record.gender = wanted.gender, record.faction = wanted.faction;
    record.sceneId = MAP_VILLAGE, record.px = firstX, record.py = firstY;
    record.cttime = server_.seconds();
    revive(record);
    save();
    return role;
}

void Accounts::leave(const Peer& peer) {
    auto forget = [&](Peer*& link) {
        if (link == &peer) link = nullptr;
    };
    for (auto& [name, account] : all_) {
        forget(account.gate);
        for (const auto& role : account.roles) forget(role->gate), forget(role->scene), forget(role->chat);
    }
    if (peer.role) save();
}

}  // namespace demo
