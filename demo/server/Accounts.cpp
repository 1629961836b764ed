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

constexpr int16_t firstX = 20, firstY = 20;  // the cell of the village in which a new character stands

// The saved fields of a character's record. The file contains them in this order and without names, so the order must
// never change, and new fields are added at the end.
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

// A copy of all accounts. It is written to the file by another thread, while the game goes on.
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

// Reads a character from a file of an older version, which contains only a few fields, each with its name.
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

// Returns the content of the file of accounts as JSON.
std::string textOf(Snapshot& snapshot) {
    Value accounts = Value::object();
    for (Snapshot::User& user : snapshot.users) {
        Value roles = Value::list();
        for (Snapshot::Character& role : user.roles) roles.push(rowOf(role));
        accounts.set(user.name, Value::object({{"settings", rowOf(user.settings)}, {"roles", roles}}));
    }
    return toJson(Value::object({{"accounts", accounts}, {"states", snapshot.states}, {"lastId", snapshot.lastId}}));
}

void readSettings(const Value& row, SettingsReply& settings) {
    size_t i = 0;
    eachField(settings, [&](auto&... field) { ((field = row[static_cast<int64_t>(i++)].i(field)), ...); });
}

// Prepares a character for a new start of the server. He keeps his record, but he is healthy again and has no cart.
void resetTemporaryValues(PlayerRecord& record) {
    record.dartState = 0;                  // no cart to escort
    record.hp = record.maxhp = INT32_MAX;  // recount() lowers these values to the character's real maximum
    record.mp = record.maxmp = INT32_MAX;
    if (record.funArr.empty()) record.funArr = {record.faction};
    record.worldLevel = sideOf(record.id);
}

std::shared_ptr<Role> readRole(Server& server, const Value& row) {
    auto role = made<Role>(server);
    KeptRecord savedFields{role->record};
    const Value& savedRow = row[KeptRecord::saved];
    if (savedRow.isNull()) readNamed(row, role->record);
    else fromRow(savedRow, savedFields);
    role->lastLoginTime = row.i("played");
    role->states.rows(row["states"]);
    resetTemporaryValues(role->record);
    role->get<Excursion>().breakOff();
    return role;
}

// Follows symbolic links, also if the file doesn't exist yet. So two servers that reach the file through different
// links lock the same file, and saving replaces the file and not the link.
std::string resolved(std::filesystem::path file) {
    constexpr int mostLinks = 40;
    for (int links = 0; links < mostLinks && std::filesystem::is_symlink(file); ++links)
        file = file.parent_path() / std::filesystem::read_symlink(file);
    return std::filesystem::weakly_canonical(file);
}

// Locks the file until the returned pointer is destroyed. A server that is just ending may still hold the lock, so this
// waits for up to a second.
std::shared_ptr<void> lock(const std::string& path) {
    std::error_code error;
    std::filesystem::create_directories(std::filesystem::path(path).parent_path(), error);
    int file = ::open(path.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0644);
    if (file < 0) throw std::runtime_error("nothing can be kept beside " + path);
    int triesLeft = 10;
    while (flock(file, LOCK_EX | LOCK_NB) != 0) {
        --triesLeft;
        if (triesLeft == 0) throw std::runtime_error("the game is running already");
        std::this_thread::sleep_for(std::chrono::milliseconds(100));
    }
    // The pointer contains nothing. Its deleter closes the file, which releases the lock.
    return {nullptr, [file](void*) { ::close(file); }};
}

}  // namespace accounts

void Role::leave() {
    get<Player>().leave();
    for (Peer* connection : {scene, chat})
        if (connection) connection->drop();
    gate = scene = chat = nullptr;
}

std::vector<std::shared_ptr<Role>> Account::rolesOf(int32_t server) const {
    std::vector<std::shared_ptr<Role>> ofServer;
    for (const auto& role : roles)
        if (role->record.worldLevel == server) ofServer.push_back(role);
    return ofServer;
}

int32_t Account::lastServer() const {
    if (roles.empty()) return servers.back();
    auto lastPlayed = std::ranges::max_element(roles, {}, [](const auto& role) { return role->lastLoginTime; });
    return (*lastPlayed)->record.worldLevel;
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
    readAccounts(*rows);
}

// Reads all accounts from the content of the file.
void Accounts::readAccounts(const Value& rows) {
    states.rows(rows["states"]);
    const Value& lastId = rows["lastId"];  // null in files of older versions: then the highest id of a character counts
    lastId_ = std::max(lastId_, static_cast<int64_t>(lastId.d()));
    for (const Value::Field& row : rows["accounts"].fields()) {
        Account& account = all_[std::string(row.name())];
        accounts::readSettings(row.value["settings"], account.settings);
        for (const Value& role : row.value["roles"].items()) {
            account.roles.push_back(accounts::readRole(server_, role));
            if (lastId.isNull()) lastId_ = std::max(lastId_, account.roles.back()->record.id);
        }
    }
}

bool Accounts::save() {
    startWriting();
    finishWriting();
    return isWritten_;
}

// Waits until the file is written. If that has failed, the next step() writes it again.
void Accounts::finishWriting() {
    if (!writing_.valid()) return;
    bool wasWrittenBefore = isWritten_;
    isWritten_ = writing_.get();
    if (isWritten_) return;
    Log::error("can't write", file_);
    isChanged_ = true;
    if (wasWrittenBefore) warnPlayers();
}

// Sends a letter to all players who are in the game: their progress can't be saved, and they should make room on the
// disk.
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
    constexpr int64_t minute = 60'000;
    bool isWriting = writing_.valid() && writing_.wait_for(std::chrono::seconds(0)) != std::future_status::ready;
    if (server_.now() < savesAt_ || isWriting) return;
    savesAt_ = server_.now() + minute;
    finishWriting();
    if (isChanged_ || server_.players()) startWriting();
}

// Copies all accounts, and lets another thread write them to the file.
void Accounts::startWriting() {
    if (file_.empty()) return;
    finishWriting();
    isChanged_ = false;
    accounts::Snapshot snapshot{{}, states.rows(), lastId_};
    for (const auto& [name, account] : all_) {
        auto& roles = snapshot.users.emplace_back(name, account.settings).roles;
        for (const auto& role : account.roles) {
            bool isPlayed = role->gate != nullptr;
            roles.push_back({role->record, role->lastLoginTime, role->states.rows(isPlayed)});
        }
    }
    auto write = [file = file_, snapshot = std::move(snapshot)]() mutable { return writeFile(file, textOf(snapshot)); };
    writing_ = std::async(std::launch::async, std::move(write));
}

Account* Accounts::find(const std::string& name) {
    auto found = all_.find(name);
    return found == all_.end() ? nullptr : &found->second;
}

template <class F> Maybe<Role> Accounts::findIf(F isWanted) const {
    for (const auto& [name, account] : all_)
        for (const auto& role : account.roles)
            if (isWanted(role->record)) return role.get();
    return nullptr;
}

Maybe<Role> Accounts::findRole(int64_t id) const {
    return findIf([&](const PlayerRecord& record) { return record.id == id; });
}

Maybe<Role> Accounts::findRole(const std::string& nickname) const {
    return findIf([&](const PlayerRecord& record) { return record.nickname == nickname; });
}

// An id for a new character. It tells on which of the merged servers he was created: ids are given in blocks of
// `idsOfServer`, and each server has every 16th block. See sideOf().
int64_t Accounts::newId(int32_t isp) {
    constexpr int64_t servers = 16, blockLength = Account::idsOfServer;
    ++lastId_;
    int64_t number = lastId_ - firstId;
    int64_t block = number / blockLength * servers + isp;
    return block * blockLength + number % blockLength;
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
    accounts::resetTemporaryValues(record);
    saveSoon();
    return role;
}

// Removes all pointers to a connection that has ended, and accounts that have neither a connection nor a character.
void Accounts::leave(const Peer& peer) {
    auto forget = [&](Maybe<Peer>& connection) {
        if (connection == &peer) connection = nullptr;
    };
    auto forgetAll = [&](Role& role) {
        forget(role.gate);
        forget(role.scene);
        forget(role.chat);
    };
    if (peer.role) forgetAll(*peer.role);  // a deleted character isn't in the list of his account any more
    for (auto& [name, account] : all_) {
        forget(account.gate);
        for (const auto& role : account.roles) forgetAll(*role);
    }
    std::erase_if(all_, [](const auto& entry) {
        const Account& account = entry.second;
        return !account.gate && account.roles.empty();
    });
    if (peer.role) saveSoon();
}

}  // namespace demo
