// Logging in, the list of an account's characters, and the settings of the account.
#include "Asked.h"
#include "base/lists.h"
#include "login/messages.h"
#include "net/messages.h"
#include "OnCommand.h"
#include "Server.h"

namespace login {

using namespace demo;

constexpr int32_t loginFailed = -1015, playedElsewhere = -9902;

// The answer to a heartbeat contains the server's time.
const OnCommand beat(heartbeat, [](Peer& peer) {
    peer.send(Message{{heartbeatAnswer.id, 0, peer.server.seconds()}});
    return NoAnswer{};
});

// The first connection only tells the client the address of the gate, where it logs in.
const OnCommand login(askForGate, [](Peer& peer, const LoginRequest& account) {
    if (account.user.empty()) throw Refused{loginFailed};
    return GateAddress{"localhost", peer.server.port(Door::Gate)};
});

// Logs the account in, and returns its characters on the chosen server. If the account is already playing over another
// connection, that one is closed. A connection can't change its account.
const OnCommand enter(enterGate, [](Peer& peer, const EnterRequest& request) {
    Accounts& accounts = peer.server.accounts;
    const std::string& user = request.account.user;
    if (user.empty() || !isText(user)) throw Refused{loginFailed};
    if (peer.account && peer.account != accounts.find(user)) throw Refused{loginFailed};
    Account& account = accounts[user];
    if (account.gate && account.gate != &peer) account.gate->close(playedElsewhere);
    account.gate = &peer;
    peer.account = &account;
    int32_t chosenServer = request.account.isp;
    account.isp = has(Account::servers, chosenServer) ? chosenServer : account.lastServer();
    std::vector<RoleVO> roles;
    for (const auto& role : account.rolesOf(account.isp)) roles.push_back(role->summary());
    return roles;
});

const OnCommand settings(askSettings, [](Account& account) { return account.settings; });

// The client can't change the first and the last of the settings.
const OnCommand changeSettings(saveSettings, [](Account& account, const SettingsUpdate& update) {
    account.settings = {account.settings.level,
                        update.commonFight,
                        update.team,
                        update.deal,
                        update.challenge,
                        update.volume,
                        update.musicVolume,
                        update.soundVolume,
                        update.otherHp,
                        update.selfHp,
                        update.effect,
                        update.otherBody,
                        account.settings.soundOpen};
    return NoAnswer{};
});

}  // namespace login
