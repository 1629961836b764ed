/*
 * Ties the scene's socket to this connection, so that losing it fails both.
 */
#include "net/MainConnection.h"

#include "net/messages.h"

MainConnection::MainConnection() {
    AutoConnect(true);
    scene_->AutoConnect(true);
    scene_->connected.add(then(&MainConnection::enterScene));
    scene_->connectError.add(then(&MainConnection::sceneLost));
}

void MainConnection::close() {
    Connection::close();
    dispose();
}

void MainConnection::enterScene() {
    // roleId must be set before mConnect(), because it is sent here.
    scene_->Send(enterSceneServer, roleId);
    mConnected.send();
}

void MainConnection::sceneLost() { fail(0); }
