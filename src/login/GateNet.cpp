#include "login/GateNet.h"

#include "base/lists.h"
#include "base/Log.h"
#include "base/text.h"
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

constexpr int32_t serverUnavailable = -1004;  // error code
constexpr int timeout = 20000;                // milliseconds for the server to answer a step of the login

// The server can put its own name in front of a character's name, as in "server.name". Returns only the character's
// name.
std::string shownName(const std::string& nickname) {
    auto parts = split(nickname, '.');
    bool hasServer = parts.size() > 1 && !parts[1].empty();
    return std::string(parts[hasServer ? 1 : 0]);
}

}  // namespace

GateNet::GateNet() {
    SceneLine::getInstance().clear();
    listenToLoginServer();
    listenToGate();
}

// The login server only tells the address of the game server, or why the player can't log in.
void GateNet::listenToLoginServer() {
    BaseControl control(*login_);
    login_->connected.add(then(&GateNet::loginConnected));
    login_->connectError.add(then([this](int32_t code) {
        Log::log("登录错误 重连");
        connectError.send(code);
    }));
    control.reply(askForGate, *this, &GateNet::gateFound);
    control.refused(askForGate, *this, [this](int32_t code) {
        if (code == serverUnavailable) login_->close();
        connectError.send(code);
    });
}

// Some listeners belong to the connection instead of this object. They stay active during the game, when this object
// ignores the server's messages.
void GateNet::listenToGate() {
    BaseControl control(*main_);
    main_->connected.add(then(&GateNet::gateConnected));
    main_->connectError.add(then(&GateNet::lost));
    main_->refused.add(then([](int32_t code) { AlertCode(code); }));
    main_->connectping.add(then([](int32_t milliseconds) { SendEvent(Events::GamePING, milliseconds); }));

    control.reply({enterGate, roleListCame}, *this, &GateNet::rolesCame);
    control.refused({enterGate, roleListCame}, *this, [this](int32_t code) {
        main_->close();
        connectError.send(code);
    });
    control.reply(makeRole, *this, &GateNet::roleCreated);
    control.refused(makeRole, *this, [this](int32_t code) {
        clearTimer(&GateNet::timedOut);
        roleCreateError.send(code);
    });
    control.reply(removeRole, *this, &GateNet::roleRemoved);
    control.reply(askSettings, *this, [this](const StoredSettings& settings) {
        if (!hasEntered_) settings.take();
    });

    control.reply(ownRecordCame, *this, &GateNet::recordCame);
    control.refused(ownRecordCame, *this, [this](int32_t code) { refusedToEnter(roleSelectedError, code); });
    control.reply(chooseRole, *this, &GateNet::linesCame);
    control.reply(chooseLine, *main_, [this] { lineSelected.send(0); });
    control.refused(chooseLine, *main_, [this](const Message& message) {
        refusedToEnter(lineSelected, message.ErrorCode() ? message.ErrorCode() : message.result());
    });
    control.reply(listSceneServers, *this, &GateNet::scenesCame);
    control.reply(userEntered, *main_, [this](const EnteredUser& user) {
        if (userEnter.heard()) userEnter.send(user);
    });
    control.reply(gateClosed, *main_, [this](const Message& message) {
        isReasonKnown_ = true;
        connectError.send(message.ErrorCode());
    });
}

// Returns a host that the server has sent, without spaces and control characters. "localhost" means the computer of the
// login server.
std::string GateNet::hostOf(std::string_view host) const {
    if (host == "localhost") return loginHost_;
    std::string cleaned;
    for (char c : host)
        if (static_cast<unsigned char>(c) > ' ') cleaned += c;
    return cleaned;
}

void GateNet::connect(const std::string& host, int32_t port) {
    hears(true);  // handles the messages of the server again, if this is a new login after a lost connection
    loginHost_ = host;
    login_->connect(host, port);
    startTimeout();
}

void GateNet::close() {
    clearTimer(&GateNet::timedOut);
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

void GateNet::gateFound(const GateAddress& gate) {
    login_->close();
    isReasonKnown_ = false;
    main_->connect(hostOf(gate.host), gate.port);
}

void GateNet::gateConnected() {
    main_->Send(enterGate, EnterRequest{account_, Config::platformType, DeviceUtils::getUDID(), MobileConfig::appid()});
}

void GateNet::rolesCame(const std::vector<RoleVO>& roles) {
    clearTimer(&GateNet::timedOut);
    roleList_ = roles;
    for (RoleVO& role : roleList_) role.nickname = shownName(role.nickname);
    main_->Send(listSceneServers);
    main_->sendHeart();
    if (!hasEntered_) StoredSettings::expect();
    main_->Send(askSettings);
    retRoleList.send();
}

void GateNet::scenesCame(const std::vector<SceneLineVO>& scenes) {
    std::vector<SceneLineVO> addresses = scenes;
    for (SceneLineVO& address : addresses) address.host = hostOf(address.host);
    SceneLine::getInstance().add(addresses);
    areScenesKnown_ = true;
    enterCheck();
}

void GateNet::createRole(const RoleVO& role) {
    startTimeout();
    main_->Send(makeRole, NewRole{role.nickname, role.gender, role.faction});
}

// The new character enters the game at once. The operator's web service gets a report about it.
void GateNet::roleCreated(const CreatedRole& role, const Asked<NewRole>& wanted) {
    roleList_.push_back({.id = role.id,
                         .nickname = wanted->nickname,
                         .lvl = 1,
                         .gender = wanted->gender,
                         .sceneId = role.sceneId,
                         .px = role.px,
                         .py = role.py,
                         .faction = wanted->faction});
    selectRole(static_cast<int32_t>(roleList_.size()) - 1);
    const Value& config = MobileConfig::config;
    Http::send({.url = config.s("server") + "test_data/create_log.aspx",
                .query = Value::object({{"account", account_.user},
                                        {"roleid", std::to_string(role.id)},
                                        {"sid", account_.isp},
                                        {"oid", config["pid"]},
                                        {"appid", config["appid"]}})});
}

void GateNet::roleRemoved(Asked<int32_t> index) {
    if (static_cast<size_t>(index) < roleList_.size()) roleList_.erase(roleList_.begin() + index);
    retRoleList.send();
}

void GateNet::selectRole(int32_t index) {
    constexpr int32_t sameRole = -1;
    if (index != sameRole) selectedId_ = roleList_.at(static_cast<size_t>(index)).id;
    startTimeout();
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

// The server doesn't let the character into the game. During the login `event` tells this to the screen with the
// characters. After a lost connection this screen doesn't exist, so it counts as a connection error and the client
// tries again.
void GateNet::refusedToEnter(ConnectEvent& event, int32_t code) {
    clearTimer(&GateNet::timedOut);
    if (hasEntered_) connectError.send(code);
    else event.send(code);
}

// The data of the selected character has arrived. After a lost connection the session reads the same message itself.
void GateNet::recordCame(const Message& message) {
    if (hasEntered_) {
        clearTimer(&GateNet::timedOut);
        return hears(false);
    }
    selectedRole_ = message.body;
    enterCheck();
}

// Begins the game when both the character's data and the addresses for the scenes have arrived.
void GateNet::enterCheck() {
    bool isReady = areScenesKnown_ && !selectedRole_.empty();
    if (hasEntered_ || !isReady) return;
    clearTimer(&GateNet::timedOut);
    hasEntered_ = true;
    hears(false);  // during the game the session handles the server's messages
    roleSelected.send();
}

// Closes the connections if the server doesn't answer in time. A server can accept a connection and then not react any
// more.
void GateNet::startTimeout() { doOnce(timeout, &GateNet::timedOut); }

void GateNet::timedOut() {
    close();
    connectError.send(Connection::heartbeatLost);
}

// The connection to the game server was lost. If the server has said the reason before, `connectError` was raised then.
void GateNet::lost(int32_t code) {
    ServerConfig::serverErr = true;
    if (!isReasonKnown_) connectError.send(code);
}

const RoleVO* GateNet::getSelectedRoleVO() const {
    auto role = std::ranges::find(roleList_, selectedId_, &RoleVO::id);
    return role == roleList_.end() ? nullptr : &*role;
}

// The server can only store all settings together. So they must have been loaded before one of them is changed.
void GateNet::setSound(bool isOn) {
    Setting::volume = isOn;
    constexpr Command<void(SettingsUpdate, int32_t soundOpen)> saveWithSound{saveSettings.id};
    if (Setting::loaded) main_->Save(saveWithSound, SettingsUpdate::current(), Setting::soundOpen);
    else main_->Send(askSettings);
}
