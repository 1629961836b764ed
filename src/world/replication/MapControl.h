#pragma once
#include "net/BaseControl.h"

class MainConnection;

// Connects the client with the server of the scene that the player enters, because scenes can run on different servers.
// If the server doesn't answer in time, the client logs in again.
class MapControl : public BaseControl {
public:
    MapControl();

    bool isTold() const { return isTold_; }  // the server has sent the things that are in the scene

    // Adds a note to the history of the connections, which developers read with the command "@connet".
    static void addConnetErr(const std::string& note);

private:
    void sceneEnter(int32_t scene);
    void sceneChanged();
    void confirmed();
    void broken();

    MainConnection& mapcon_;
    std::string linked_;  // the address of the scene's server, for the notes
    bool isTold_ = false;
    bool wasLost_ = false;  // the connection was lost, so all data has to be requested again
};
