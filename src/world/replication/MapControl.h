#pragma once
#include "net/BaseControl.h"

class MainConnection;

// Each scene has a server of its own. This leads the client there whenever a scene is entered, and watches over whether
// the game's server has understood it.
class MapControl : public BaseControl {
public:
    MapControl();

    bool isTold() const { return isTold_; }  // who and what is in the scene

    // What became of the links, for developers who type "@connet".
    static void addConnetErr(const std::string& note);

private:
    void sceneEnter(int32_t scene);
    void sceneChanged();
    void confirmed();
    void broken();

    MainConnection& mapcon_;
    std::string linked_;  // the server of the scene
    bool isTold_ = false;
    bool wasLost_ = false;  // what only comes by itself must be asked for again
};
