#pragma once
#include "gamedata/Cell.h"
#include "net/BaseControl.h"

struct ScenePlace;
struct ThingPlace;

// Sends the movements of the player's own character to the server, and moves him where the server says that he is.
class PlayerControl : public BaseControl {
public:
    PlayerControl();

    void playerGO(Cell next);  // reports a step
    // Asks the server to let the player into another scene.
    void sceneChange(int32_t scene);
    void sceneChangeMofang(int entry);  // the same for an exit of the maze, by its number
    // Called when a scene was loaded and the player is in it.
    void entered();
    // Moves the player to the scene and the cell that the server has sent.
    void changeFuHuoPos(const ScenePlace& place);
    void putRight(const ScenePlace& place);  // the same after a refused step. The place may be empty

private:
    void onThingpos(const ThingPlace& place);
    void onEnterGame(const Message& message);
    void moved();

    bool isFirst_ = true;    // no scene was entered since the last login
    bool hasRisen_ = false;  // the player has reached another level while the connection was lost
};
