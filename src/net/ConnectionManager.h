#pragma once
#include "net/MainConnection.h"

#include <vector>

struct RoleVO;

// Who leads the player through the login and owns its connections.
class IConnectionManager : public Owner {
public:
    // The same one from login to logout, however often it has to connect anew.
    virtual MainConnection& getMainConnection() = 0;
    // A new one, for a further server.
    virtual std::shared_ptr<Connection> getConnection() = 0;

    virtual void connect(const std::string& host, int32_t port) = 0;
    virtual void login(const std::string& user, const std::string& key, const std::string& time, int32_t isp,
                       int32_t vd) = 0;
    virtual std::vector<RoleVO>& getRoleList() = 0;
    virtual void createRole(const RoleVO& role) = 0;
    virtual void deleteRole(int32_t index) = 0;
    // -1 chooses the same one again.
    virtual void selectRole(int32_t index) = 0;
    virtual void enterLine(int32_t line) = 0;
    // The body of the chosen role's record; empty before it has come.
    virtual const std::string& getSelectedRole() const = 0;
    virtual int32_t getSelectedLine() const = 0;

    ConnectEvent connected{"connected"};
    ConnectEvent connectError{"connectError"};  // with the code
    ConnectEvent retRoleList{"retRoleList"};
    ConnectEvent roleCreateError{"roleCreateError"};  // with the code
    ConnectEvent lineList{"lineList"};                // with the std::vector<Line>
    ConnectEvent lineSelected{"lineSelected"};        // with the code, 0 when all is well
    ConnectEvent roleSelected{"roleSelected"};
    ConnectEvent roleSelectedError{"roleSelectedError"};  // with the code
};

// Where every feature finds its connection.
struct ConnectionManager {
    static void setManager(std::shared_ptr<IConnectionManager> manager);
    static std::shared_ptr<IConnectionManager> getManager();

    // The gate, or the one of this name ("chat"), which is made when it is first asked for. Without a manager it
    // throws.
    static Connection& getConnection();
    static Connection& getConnection(const std::string& id);
    // None when nobody asked for it yet.
    static Connection* findConnection(const std::string& id);
    // Closes and forgets them all.
    static void dispose();
};

// To the gate, from where nobody has a connection at hand.
template <class Command, class... Body> void Send(const Command& command, const Body&... body) {
    ConnectionManager::getConnection().Send(command, body...);
}
