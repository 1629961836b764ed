#pragma once
#include "combat/messages.h"
#include "features/activities/frame/messages.h"
#include "features/character/holyspirit/messages.h"
#include "features/character/password/messages.h"
#include "features/chat/messages.h"
#include "features/goals/achievements/messages.h"
#include "features/goals/codex/messages.h"
#include "features/items/bag/messages.h"
#include "features/opsactivities/window/messages.h"
#include "features/social/friends/messages.h"
#include "features/tasks/messages.h"
#include "login/messages.h"
#include "net/MainConnection.h"
#include "screens/messages.h"
#include "world/entities/messages.h"
#include "world/notices/messages.h"
#include "world/replication/messages.h"

#include <map>

// A client without a game: a test sends commands through its connections and reads the messages that the server sent.
struct Client : Owner {
    std::shared_ptr<Connection> login = make<Connection>();         // to the login server
    std::shared_ptr<MainConnection> gate = make<MainConnection>();  // to the game server
    std::map<Incoming, std::pair<Message, std::string>> came;       // the last message of each kind, and its body
    std::vector<int32_t> lost;  // error codes of lost connections to the game server

    Client() {
        gate->connectError.add(then([this](int32_t code) { lost.push_back(code); }));
        for (Connection* connection : {login.get(), static_cast<Connection*>(gate.get())}) {
            connection->connected.add(then([] {}));
            hear(*connection, {askForGate,
                               enterGate,
                               makeRole,
                               removeRole,
                               ownRecordCame,
                               askSettings,
                               beReady,
                               chooseRole,
                               chooseLine,
                               listLines,
                               listSceneServers,
                               thingsNearCame,
                               goStep,
                               goToScene,
                               newInfusion,
                               gotItems,
                               packetsWait,
                               combatPowerChanged,
                               operationsChanged,
                               userCame,
                               petCame,
                               monsterCame,
                               appearanceChanged,
                               itemStatesChanged,
                               somebodyStruck,
                               fightStatesChanged,
                               valuesChanged,
                               somebodyGathers,
                               plantCame,
                               itemFell,
                               fireRose,
                               thingMoved,
                               thingGone,
                               purseChanged,
                               returnTimeChanged,
                               outdoneInVilla,
                               newAchievementProgress,
                               newTopPlayers,
                               secondPasswordState,
                               listActivities,
                               reportRealName,
                               realNameNeeded,
                               hoursPlayed,
                               friendsChanged,
                               gateClosed});
        }
        gate->mConnected.add(then([] {}));
    }
    // Stores each message of this kind in `came`, also when it only reports an error.
    void hear(Connection& connection, Incoming message) {
        connection.addEventListener(message.id, MessageListener::to(*this, &Client::keep));
        connection.addEventListener(message.id, MessageListener::on<Outcome::Refused>(
                                                    *this, [this](const Message& refusal) { keep(refusal); }));
    }
    void hear(Connection& connection, std::initializer_list<Incoming> messages) {
        for (Incoming message : messages) hear(connection, message);
    }
    void hear(std::initializer_list<Incoming> messages) { hear(*gate, messages); }
    void keep(const Message& message) {
        // The body of a message is only valid now, so it is copied.
        came[Incoming(message.id())] = {message, std::string(message.body)};
        came[Incoming(message.id())].first.body = {};
    }
    template <class T> T read(Incoming message) { return Reader(came[message].second).get<T>(); }
    // Reads the last message of this kind and removes it. Empty if none has come since the last call.
    template <class T> std::optional<T> take(Incoming message) {
        if (!came.count(message)) return {};
        T body = read<T>(message);
        came.erase(message);
        return body;
    }
};
