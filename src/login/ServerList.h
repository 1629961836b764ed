#pragma once
#include "denglu3UI.h"

// The window in which the player chooses a game server. The servers are listed in groups, beginning with the newest
// ones, and there is a group with the servers on which he already has characters. A server is an object (Value) from
// the list that the web service has sent.
class ServerList : public denglu3UI {
public:
    // `selectServer` is called with the chosen server, or with null if the player goes back without choosing one.
    explicit ServerList(Callback selectServer);

    // Fills the lists. `servers` has all servers, beginning with the oldest one. The field "serverIndex" of each is its
    // index in this list. `visited` has those on which the player has been.
    void setData(const std::vector<Value>& servers, const std::vector<Value>& visited);
    // Shows the server that is proposed to the player above the lists.
    void setMyserver(const Value& server);
    void addedToStage() override;

    // Returns the frame of the coloured mark beside a server, which tells how full it is.
    int mark(const Value& server) const;
    // notOpen() returns a message for the player if a server hasn't opened yet or is full, and inMaintenance() if it is
    // being maintained. Otherwise they return "".
    static std::string notOpen(const Value& server);
    static std::string inMaintenance(const Value& server);

private:
    struct Group {
        std::string desc;  // its name
        std::vector<Value> servers;
    };
    int placeFromNewest(const Value& server) const;
    std::vector<Group> makeGroups() const;
    void selectGroup(int index);
    void select(int index);

    Callback selectServer_;
    std::vector<Value> servers_, visited_;
    std::vector<Group> groups_;
};
