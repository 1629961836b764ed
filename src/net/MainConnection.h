#pragma once
#include "net/Connection.h"

// The gate: it carries every command of the game. The scene's server has a socket of its own behind it, and all that
// comes from there is told here.
class MainConnection : public Connection {
public:
    MainConnection();

    // Moves the scene socket. False when it is there already; else `mConnected` follows, or the gate fails with it.
    bool mConnect(const std::string& host, int32_t port) { return scene_->connect(host, port); }
    void close() override;
    // Closes the scene socket only.
    void dispose() { scene_->close(); }

    int64_t roleId = 0;  // who enters the scenes
    ConnectEvent mConnected{"mConnected"};

private:
    void enterScene();
    void sceneLost();

    std::shared_ptr<Connection> scene_ = make<Connection>(this);
};
