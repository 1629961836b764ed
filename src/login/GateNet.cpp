#include "login/GateNet.h"

#include "base/lists.h"
#include "base/Log.h"
#include "config/Config.h"
#include "config/GlobalConfig.h"
#include "config/MobileConfig.h"
#include "config/ServerConfig.h"
#include "config/Setting.h"
#include "config/StoredSettings.h"
#include "login/events.h"
#include "login/SceneLine.h"
#include "net/BaseControl.h"
#include "net/Refusal.h"
#include "platform/DeviceUtils.h"
#include "platform/Http.h"
#include "screens/alerts/alerts.h"

namespace {

const Refusal login(Silent, {askForGate, enterGate, makeRole, roleListCame, chooseLine});
const Refusal record(ByCode | Silent, {ownRecordCame});
const Refusal settings(Never, {askSettings, chooseRole, listSceneServers, gateClosed});

constexpr int32_t serverUnavailable = -1004;
constexpr int patience = 20000;  // milliseconds for each step of the player

// "server.name" shows as the name alone.
std::string shownName(const std::string& nickname) {
    size_t point = nickname.find('.');
    if (point == nickname.npos) return nickname;
    std::string behind = nickname.substr(point + 1, nickname.find('.', point + 1) - point - 1);
    return behind.empty() ? nickname.substr(0, point) : behind;
}

}  // namespace

GateNet::GateNet() {
    SceneLine::getInstance().clear();
    BaseControl entry(*login_), gate(*main_);
    login_->connected.add(then(&GateNet::loginConnected));
    login_->connectError.add(then([this](int32_t code) {
        Log::log("登录错误 重连");
        connectError.send(code);
    }));
    entry.reply(askForGate, *this, &GateNet::gateTold);
    entry.refused(askForGate, *this, [this](int32_t code) {
        if (code == serverUnavailable) login_->close();
        connectError.send(code);
    });

    main_->connected.add(then(&GateNet::gateConnected));
    main_->connectError.add(then(&GateNet::lost));
    main_->refused.add(then([](int32_t code) { AlertCode(code); }));
    main_->connectping.add(then([](int32_t milliseconds) { SendEvent(Events::GamePING, milliseconds); }));
    gate.reply({enterGate, roleListCame}, *this, &GateNet::rolesCame);
    gate.refused({enterGate, roleListCame}, *this, [this](int32_t code) {
        main_->close();
        connectError.send(code);
    });
    gate.reply(makeRole, *this, &GateNet::roleCreated);
    gate.refused(makeRole, *this, [this](int32_t code) {
        clearTimer(&GateNet::unanswered);
        roleCreateError.send(code);
    });
    gate.reply(removeRole, *this, [this](Asked<int32_t> index) {
        if (static_cast<size_t>(index) < roleList_.size()) roleList_.erase(roleList_.begin() + index);
        retRoleList.send();
    });
    gate.reply(ownRecordCame, *this, &GateNet::recordCame);
    gate.refused(ownRecordCame, *this, [this](int32_t code) {
        if (!refusedAgain(code)) roleSelectedError.send(code);
    });
    gate.reply(askSettings, *this, [this](const StoredSettings& stored) {
        if (!hasEntered_) stored.take();
    });
    gate.reply(chooseRole, *this, &GateNet::linesCame);
    // It may come after the record.
    gate.reply(chooseLine, *main_, [this] { lineSelected.send(0); });
    gate.refused(chooseLine, *main_, [this](const Message& message) {
        int32_t code = message.ErrorCode() ? message.ErrorCode() : message.result();
        if (!refusedAgain(code)) lineSelected.send(code);
    });
    gate.reply(listSceneServers, *this, &GateNet::scenesCame);
    gate.reply(userEntered, *main_, [this](const EnteredUser& who) {
        if (userEnter.heard()) userEnter.send(who);
    });
    gate.reply(gateClosed, *main_, [this](const Message& message) {
        isTold_ = true;
        connectError.send(message.ErrorCode());
    });
}

std::string GateNet::hostOf(std::string_view told) const {
    if (told == "localhost") return loginIp_;
    std::string host;
    std::ranges::copy_if(told, std::back_inserter(host), [](char c) { return static_cast<unsigned char>(c) > ' '; });
    return host;
}

void GateNet::connect(const std::string& host, int32_t port) {
    hears(true);
    loginIp_ = host;
    login_->connect(host, port);
    expectAnswer();
}

void GateNet::close() {
    clearTimer(&GateNet::unanswered);
    login_->close();
    main_->close();
}

void GateNet::loginConnected() {
    GlobalConfig::restTime();
    login_->sendHeart();
    connected.send();
}

void GateNet::login(const std::string& user, const std::string& key, const std::string& time, int32_t isp, int32_t vd) {
    account_ = {user, key, time, isp, vd};
    login_->Send(askForGate, account_);
}

void GateNet::gateTold(const GateAddress& gate) {
    login_->close();
    isTold_ = false;
    main_->connect(hostOf(gate.host), gate.port);
}

void GateNet::gateConnected() {
    main_->Send(enterGate, EnterRequest{account_, Config::platformType, DeviceUtils::getUDID(), MobileConfig::appid()});
}

void GateNet::rolesCame(const std::vector<RoleVO>& roles) {
    clearTimer(&GateNet::unanswered);
    roleList_ = roles;
    for (RoleVO& role : roleList_) role.nickname = shownName(role.nickname);
    main_->Send(listSceneServers);
    main_->sendHeart();
    if (!hasEntered_) StoredSettings::expect();
    main_->Send(askSettings);
    retRoleList.send();
}

void GateNet::scenesCame(const std::vector<SceneLineVO>& scenes) {
    std::vector<SceneLineVO> all = scenes;
    for (SceneLineVO& scene : all) scene.host = hostOf(scene.host);
    SceneLine::getInstance().add(all);
    address_ = true;
    enterCheck();
}

void GateNet::createRole(const RoleVO& role) {
    expectAnswer();
    main_->Send(makeRole, NewRole{role.nickname, role.gender, role.faction});
}

// The player enters with the new one at once.
void GateNet::roleCreated(const CreatedRole& role, const Asked<NewRole>& asked) {
    roleList_.push_back({.id = role.id,
                         .nickname = asked->nickname,
                         .lvl = 1,
                         .gender = asked->gender,
                         .sceneId = role.sceneId,
                         .px = role.px,
                         .py = role.py,
                         .faction = asked->faction});
    selectRole(static_cast<int32_t>(roleList_.size()) - 1);
    const Value& config = MobileConfig::config;
    Http::send({.url = config.s("server") + "test_data/create_log.aspx",
                .query = Value::object({{"account", account_.user},
                                        {"roleid", std::to_string(role.id)},
                                        {"sid", account_.isp},
                                        {"oid", config["pid"]},
                                        {"appid", config["appid"]}})});
}

void GateNet::selectRole(int32_t index) {
    if (index != -1) selectedId_ = roleList_.at(static_cast<size_t>(index)).id;
    expectAnswer();
    main_->Send(chooseRole, int32_t{indexOf(roleList_, selectedId_, &RoleVO::id)});
}

void GateNet::linesCame(const std::vector<Line>& lines) {
    Setting::lineNum = static_cast<int32_t>(lines.size());
    SceneLine::getInstance().lineData = lines;
    lineList.send(lines);
}

void GateNet::enterLine(int32_t line) {
    selectedLine_ = line;
    main_->Send(chooseLine, line);
}

// The screen that would show it is gone once the game was entered: whoever brought the player back tries again.
bool GateNet::refusedAgain(int32_t code) {
    clearTimer(&GateNet::unanswered);
    if (hasEntered_) connectError.send(code);
    return hasEntered_;
}

void GateNet::recordCame(const Message& message) {
    if (hasEntered_) {
        clearTimer(&GateNet::unanswered);
        return hears(false);
    }
    selectedRole_ = message.body;
    enterCheck();
}

void GateNet::enterCheck() {
    if (hasEntered_ || !address_ || selectedRole_.empty()) return;
    clearTimer(&GateNet::unanswered);
    hasEntered_ = true;
    hears(false);  // whatever the server says of roles and lines later is no login
    roleSelected.send();
}

// A server may be there and say nothing, and then nobody else would notice.
void GateNet::expectAnswer() { doOnce(patience, &GateNet::unanswered); }

void GateNet::unanswered() {
    close();
    connectError.send(Connection::heartbeatLost);
}

// Why the server closed was told already, so the closing itself is no news.
void GateNet::lost(int32_t code) {
    ServerConfig::serverErr = true;
    if (!isTold_) connectError.send(code);
}

const RoleVO* GateNet::getSelectedRoleVO() const {
    auto role = std::ranges::find(roleList_, selectedId_, &RoleVO::id);
    return role == roleList_.end() ? nullptr : &*role;
}

// What the server has is read first, or all else that was set would be lost.
void GateNet::setSound(bool open) {
    Setting::volume = open;
    constexpr Command<void(SettingsUpdate, int32_t soundOpen)> saveWithSound{saveSettings.id};
    if (Setting::loaded) main_->Save(saveWithSound, SettingsUpdate::current(), Setting::soundOpen);
    else main_->Send(askSettings);
}
