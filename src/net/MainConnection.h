#pragma once
#include "net/Connection.h"

// The connection to the game server. All commands of the game are sent on it. There is a second socket to the server of
// the present scene, which only receives messages. The listeners of this connection get them as well.
class MainConnection : public Connection {
public:
    MainConnection();

    // Connects the second socket to the server of another scene. Returns false if it is connected to this server
    // already. Otherwise `mConnected` is raised when the connection exists. If it fails, the connection to the game
    // server is closed as well, with `connectError`.
    bool mConnect(const std::string& host, int32_t port) { return scene_->connect(host, port); }
    // Closes both sockets.
    void close() override;
    // Closes only the socket to the server of the scene.
    void dispose() { scene_->close(); }

    int64_t roleId = 0;  // the player's character
    ConnectEvent mConnected{"mConnected"};

private:
    void enterScene();
    void sceneLost();

    std::shared_ptr<Connection> scene_ = make<Connection>(this);
};
