#include "Asked.h"
#include "base/lists.h"
#include "login/messages.h"
#include "net/messages.h"
#include "OnCommand.h"
#include "Server.h"

namespace login {

using namespace demo;

constexpr int32_t loginFailed = -1015, playedElsewhere = -9902;

const OnCommand beat(heartbeat, [](Peer& peer) {
    peer.send(Message{{heartbeatAnswer.id, 0, peer.server.seconds()}});
    return NoAnswer{};
});

const OnCommand login(askForGate, [](Peer& peer, const LoginRequest& account) {
    if (account.user.empty()) throw Refused{loginFailed};
    return GateAddress{"localhost", peer.server.port(Door::Gate)};
});

// A link is one account's. Who logs in last plays on.
const OnCommand enter(enterGate, [](Peer& peer, const EnterRequest& request) {
    Accounts& accounts = peer.server.accounts;
    const std::string& user = request.account.user;
    if (user.empty() || !isText(user) || (peer.account && peer.account != accounts.find(user)))
        throw Refused{loginFailed};
    Account& account = accounts[user];
    if (account.gate && account.gate != &peer) account.gate->close(playedElsewhere);
    account.gate = &peer;
    peer.account = &account;
    account.isp = has(Account::servers, request.account.isp) ? request.account.isp : account.lastServer();
    std::vector<RoleVO> roles;
    for (const auto& role : account.rolesOf(account.isp)) roles.push_back(role->summary());
    return roles;
});

const OnCommand settings(askSettings, [](Account& account) { return account.settings; });

const OnCommand changeSettings(saveSettings, [](Account& account, const SettingsUpdate& to) {
    account.settings = {account.settings.level,
                        to.commonFight,
                        to.team,
                        to.deal,
                        to.challenge,
                        to.volume,
                        to.musicVolume,
                        to.soundVolume,
                        to.otherHp,
                        to.selfHp,
                        to.effect,
                        to.otherBody,
                        account.settings.soundOpen};
    return NoAnswer{};
});

}  // namespace login
