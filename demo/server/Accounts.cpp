#include "Accounts.h"

#include "base/files.h"
#include "base/Log.h"
#include "base/value.h"
#include "Excursion.h"
#include "gamedata/playerOf.h"
#include "gamedata/Scenes.h"
#include "Mailbox.h"
#include "Server.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <filesystem>
#include <thread>

namespace demo {

namespace accounts {

constexpr int16_t firstX = 20, firstY = 20;

// A character in the file. The client's record may change: this stays as it is, and what is new goes behind the rest.
struct KeptRecord {
    static constexpr const char* saved = "record";
    template <class S> void body(S& s) {
        s(r.id, r.nickname, r.lvl, r.faction, r.exp, r.gender, r.chenghao, r.hp, r.maxhp, r.mp, r.maxmp);
        s(r.weapon, r.clothes, r.fashion, r.wings, r.shield, r.tejie2, r.zhenbao, r.gongxunzhi, r.fightState);
        s(r.sceneId, r.px, r.py, r.dir, r.yb, r.chuanhui, r.qilinglvl, r.bluelvl, r.shenbingId, r.gift, r.serverTime);
        s(r.hat, r.mountsid, r.familyId);
        if (r.familyId) s(r.familyName, r.familyLvl);
        s(r.vip, r.NeiGong, r.maxNeiGongMP, r.dartState, r.hook, r.zhandou, r.crime, r.resvenum, r.worldLevel);
        s(r.tilte, r.tequanLvl, r.cttime, r.leastVersion, r.leastVersionIphone, r.funArr, r.time);
    }
    PlayerRecord& r;
};

// All accounts as they are now. They are written down while the game goes on.
struct Snapshot {
    struct Character {
        PlayerRecord record;
        int32_t played;
        Value states;
    };
    struct User {
        std::string name;
        SettingsReply settings;
        std::vector<Character> roles;
    };
    std::vector<User> users;
    Value states;
    int64_t lastId;
};

Value rowOf(Snapshot::Character& role) {
    return Value::object(
        {{KeptRecord::saved, toRow(KeptRecord{role.record})}, {"played", role.played}, {"states", role.states}});
}

// Older files name the few fields that they have.
void readNamed(const Value& row, PlayerRecord& record) {
    record.id = static_cast<int64_t>(row.d("id"));
    record.nickname = row.s("name");
    record.gender = row.i("gender");
    record.faction = row.i("faction");
    record.lvl = row.i("lvl");
    record.exp = static_cast<int64_t>(row.d("exp"));
    record.yb = static_cast<int64_t>(row.d("yb"));
    record.gift = static_cast<int64_t>(row.d("gift"));
    record.sceneId = row.i("scene");
    record.cttime = row.i("created");
    record.px = static_cast<int16_t>(row.i("x"));
    record.py = static_cast<int16_t>(row.i("y"));
    fromRow(row["classes"], record.funArr);
}

Value rowOf(const SettingsReply& settings) {
    Value row = Value::list();
    eachField(settings, [&](const auto&... field) { (row.push(field), ...); });
    return row;
}

std::string textOf(Snapshot& all) {
    Value accounts = Value::object();
    for (Snapshot::User& user : all.users) {
        Value roles = Value::list();
        for (Snapshot::Character& role : user.roles) roles.push(rowOf(role));
        accounts.set(user.name, Value::object({{"settings", rowOf(user.settings)}, {"roles", roles}}));
    }
    return toJson(Value::object({{"accounts", accounts}, {"states", all.states}, {"lastId", all.lastId}}));
}

void readSettings(const Value& row, SettingsReply& settings) {
    size_t i = 0;
    eachField(settings, [&](auto&... field) { ((field = row[static_cast<int64_t>(i++)].i(field)), ...); });
}

// All of a record stays, but for what passes with the evening: he is healthy, fights with nobody, and has no cart.
void beginAnew(PlayerRecord& record) {
    record.dartState = 0;
    record.hp = record.maxhp = INT32_MAX;  // recount() leaves him what he can have
    record.mp = record.maxmp = INT32_MAX;
    if (record.funArr.empty()) record.funArr = {record.faction};
    record.worldLevel = sideOf(record.id);
}

std::shared_ptr<Role> readRole(Server& server, const Value& row) {
    auto role = made<Role>(server);
    KeptRecord record{role->record};
    if (row[record.saved].isNull()) readNamed(row, role->record);
    else fromRow(row[record.saved], record);
    role->lastLoginTime = row.i("played");
    role->states.rows(row["states"]);
    beginAnew(role->record);
    role->get<Excursion>().breakOff();
    return role;
}

// Where links lead, also when nothing is there yet: two servers lock the same, and no save takes a link's place.
std::string resolved(std::filesystem::path file) {
    constexpr int mostLinks = 40;
    for (int links = 0; links < mostLinks && std::filesystem::is_symlink(file); ++links)
        file = file.parent_path() / std::filesystem::read_symlink(file);
    return std::filesystem::weakly_canonical(file);
}

// A server that is just ending still holds it for a moment.
std::shared_ptr<void> lock(const std::string& path) {
    std::error_code error;
    std::filesystem::create_directories(std::filesystem::path(path).parent_path(), error);
    int file = ::open(path.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0644);
    if (file < 0) throw std::runtime_error("nothing can be kept beside " + path);
    for (int tries = 10; flock(file, LOCK_EX | LOCK_NB); std::this_thread::sleep_for(std::chrono::milliseconds(100)))
        if (!--tries) throw std::runtime_error("the game is running already");
    return {nullptr, [file](void*) { ::close(file); }};
}

}  // namespace accounts

void Role::leave() {
    get<Player>().leave();
    for (Peer* link : {scene, chat})
        if (link) link->drop();
    gate = scene = chat = nullptr;
}

std::vector<std::shared_ptr<Role>> Account::rolesOf(int32_t server) const {
    std::vector<std::shared_ptr<Role>> all;
    for (const auto& role : roles)
        if (role->record.worldLevel == server) all.push_back(role);
    return all;
}

int32_t Account::lastServer() const {
    auto last = std::ranges::max_element(roles, {}, [](const auto& role) { return role->lastLoginTime; });
    return last == roles.end() ? servers.back() : (*last)->record.worldLevel;
}

Accounts::Accounts(Server& server, const std::string& file) : server_(server) {
    if (file.empty()) return;
    file_ = accounts::resolved(file);
    lock_ = accounts::lock(file_ + ".lock");
    if (!fileExists(file_)) return;
    auto text = readFile(file_);
    if (!text) throw std::runtime_error(file_ + " can't be read");
    auto rows = parseJson(*text);
    if (!rows) throw std::runtime_error(file_ + " holds no accounts; remove it to begin anew");
    states.rows((*rows)["states"]);
    const Value& lastId = (*rows)["lastId"];  // older files don't say it
    lastId_ = std::max(lastId_, static_cast<int64_t>(lastId.d()));
    for (const Value::Field& row : (*rows)["accounts"].fields()) {
        Account& account = all_[std::string(row.name())];
        accounts::readSettings(row.value["settings"], account.settings);
        for (const Value& role : row.value["roles"].items()) {
            account.roles.push_back(accounts::readRole(server, role));
            if (lastId.isNull()) lastId_ = std::max(lastId_, account.roles.back()->record.id);
        }
    }
}

bool Accounts::save() {
    write();
    finish();
    return isWritten_;
}

// Waits until the last save has ended. What couldn't be written is written again.
void Accounts::finish() {
    if (!writing_.valid()) return;
    bool couldWrite = isWritten_;
    isWritten_ = writing_.get();
    if (isWritten_) return;
    Log::error("can't write", file_);
    isChanged_ = true;
    if (couldWrite) warnPlayers();
}

// Players who read of it can still make room on the disk.
void Accounts::warnPlayers() {
    eachRole([](Role& role) {
        if (role.gate)
            role.get<Mailbox>().send(
                {.title = "进度无法保存",
                 .text = "游戏进度写不进存档，可能是磁盘已满。请腾出空间，否则退出游戏后，这段时间的收获就没有了。"});
    });
}

void Accounts::saveSoon() {
    isChanged_ = true;
    savesAt_ = std::min(savesAt_, server_.now() + 1000);
}

void Accounts::step() {
    bool isWriting = writing_.valid() && writing_.wait_for(std::chrono::seconds(0)) != std::future_status::ready;
    if (server_.now() < savesAt_ || isWriting) return;
    savesAt_ = server_.now() + 60'000;
    finish();
    if (isChanged_ || server_.players()) write();
}

void Accounts::write() {
    if (file_.empty()) return;
    finish();
    isChanged_ = false;
    accounts::Snapshot now{{}, states.rows(), lastId_};
    for (const auto& [name, account] : all_) {
        auto& roles = now.users.emplace_back(name, account.settings).roles;
        for (const auto& role : account.roles)
            roles.push_back({role->record, role->lastLoginTime, role->states.rows(role->gate != nullptr)});
    }
    writing_ = std::async(std::launch::async,
                          [file = file_, now = std::move(now)]() mutable { return writeFile(file, textOf(now)); });
}

Account* Accounts::find(const std::string& name) {
    auto found = all_.find(name);
    return found == all_.end() ? nullptr : &found->second;
}

template <class F> Maybe<Role> Accounts::findIf(F holds) const {
    for (const auto& [name, account] : all_)
        for (const auto& role : account.roles)
            if (holds(role->record)) return role.get();
    return nullptr;
}

Maybe<Role> Accounts::findRole(int64_t id) const {
    return findIf([&](const PlayerRecord& record) { return record.id == id; });
}

Maybe<Role> Accounts::findRole(const std::string& nickname) const {
    return findIf([&](const PlayerRecord& record) { return record.nickname == nickname; });
}

// Behind those of all servers that characters are met from come the next ones: so each tells his side, see sideOf().
int64_t Accounts::newId(int32_t isp) {
    constexpr int64_t servers = 16, each = Account::idsOfServer;
    int64_t number = ++lastId_ - firstId;
    return number / each * servers * each + isp * each + number % each;
}

Role& Accounts::createRole(Account& account, const NewRole& wanted) {
    Role& role = *account.roles.emplace_back(made<Role>(server_));
    PlayerRecord& record = role.record;
    record.id = newId(account.isp);
    record.nickname = wanted.nickname;
    record.gender = wanted.gender;
    record.faction = wanted.faction;
    record.sceneId = MAP_VILLAGE;
    record.px = accounts::firstX;
    record.py = accounts::firstY;
    record.cttime = server_.seconds();
    accounts::beginAnew(record);
    saveSoon();
    return role;
}

void Accounts::leave(const Peer& peer) {
    auto forget = [&](Maybe<Peer>& link) {
        if (link == &peer) link = nullptr;
    };
    auto forgetAll = [&](Role& role) {
        forget(role.gate);
        forget(role.scene);
        forget(role.chat);
    };
    if (peer.role) forgetAll(*peer.role);  // he may have been deleted
    for (auto& [name, account] : all_) {
        forget(account.gate);
        for (const auto& role : account.roles) forgetAll(*role);
    }
    std::erase_if(all_, [](const auto& row) { return !row.second.gate && row.second.roles.empty(); });
    if (peer.role) saveSoon();
}

}  // namespace demo
