#pragma once
#include "net/MainConnection.h"

#include <vector>

struct RoleVO;

// Carries out the login and owns the connection to the game server. GateNet implements it. The functions are called in
// this order: connect(), login(), selectRole() or first createRole(), and enterLine().
class IConnectionManager : public Owner {
public:
    // The connection to the game server. It is the same object until the player logs out, also if it was lost and
    // opened again in the meantime.
    virtual MainConnection& getMainConnection() = 0;
    // Creates a connection to another server, such as that of the chat.
    virtual std::shared_ptr<Connection> getConnection() = 0;

    virtual void connect(const std::string& host, int32_t port) = 0;
    virtual void login(const std::string& user, const std::string& key, const std::string& time, int32_t isp,
                       int32_t vd) = 0;
    // The characters of the account.
    virtual std::vector<RoleVO>& getRoleList() = 0;
    virtual void createRole(const RoleVO& role) = 0;
    virtual void deleteRole(int32_t index) = 0;
    // Enters the game with a character of getRoleList(). After a lost connection -1 selects the previous one again.
    virtual void selectRole(int32_t index) = 0;
    // Enters one of the copies of the world, which are called lines.
    virtual void enterLine(int32_t line) = 0;
    // The message with the data of the selected character (PlayerRecord), as bytes. Empty until it has arrived.
    virtual const std::string& getSelectedRole() const = 0;
    virtual int32_t getSelectedLine() const = 0;

    // The listeners of the errors get the server's error code.
    ConnectEvent connected{"connected"};              // the login server can be reached: login() may be called
    ConnectEvent connectError{"connectError"};        // the code is 0 if the connection was lost without a reason
    ConnectEvent retRoleList{"retRoleList"};          // getRoleList() has changed
    ConnectEvent roleCreateError{"roleCreateError"};  // the server has refused the new character
    ConnectEvent lineList{"lineList"};                // with the std::vector<Line> from which enterLine() can choose
    ConnectEvent lineSelected{"lineSelected"};        // with the error code, or 0 if the line was entered
    ConnectEvent roleSelected{"roleSelected"};        // getSelectedRole() is complete, and the game can begin
    ConnectEvent roleSelectedError{"roleSelectedError"};
};

// Gives all features access to the connections.
struct ConnectionManager {
    // The manager exists from the login to the logout. Otherwise getManager() returns null.
    static void setManager(std::shared_ptr<IConnectionManager> manager);
    static std::shared_ptr<IConnectionManager> getManager();

    // Returns the connection to the game server. Throws if there is no manager.
    static Connection& getConnection();
    // Returns another connection by its name, such as "chat". The first call creates it.
    static Connection& getConnection(const std::string& id);
    // Returns null if the connection with this name doesn't exist yet.
    static Connection* findConnection(const std::string& id);
    // Closes and deletes all connections.
    static void dispose();
};

// Sends a command to the game server: Send(readMail, id). For code that has no `BaseControl` at hand.
template <class Command, class... Body> void Send(const Command& command, const Body&... body) {
    ConnectionManager::getConnection().Send(command, body...);
}
