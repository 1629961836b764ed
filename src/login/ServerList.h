#pragma once
#include "denglu3UI.h"

// Lets the player choose one of many servers: his own, or by groups, the newest first.
class ServerList : public denglu3UI {
public:
    // `selectServer` takes the entry, or null when the player goes back.
    explicit ServerList(Callback selectServer);

    // All servers, the oldest first, with their places in the list as "serverIndex"; and those of the account.
    void setData(const std::vector<Value>& servers, const std::vector<Value>& mine);
    // The one that he would probably choose.
    void setMyserver(const Value& server);
    void addedToStage() override;

    // How it is doing: the frame of the mark beside its name.
    int mark(const Value& server) const;
    // Why nobody can enter it now, to tell the player; "" when one can.
    static std::string notOpen(const Value& server);
    static std::string inMaintenance(const Value& server);

private:
    struct Group {
        std::string desc;
        std::vector<Value> servers;
    };
    int lastIndex(const Value& server) const;
    std::vector<Group> makeGroups() const;
    void selectGroup(int index);
    void select(int index);

    Callback selectServer_;
    std::vector<Value> servers_, mine_;
    std::vector<Group> groups_;
};
