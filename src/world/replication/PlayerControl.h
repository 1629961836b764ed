#pragma once
#include "gamedata/Cell.h"
#include "net/BaseControl.h"

struct ScenePlace;
struct ThingPlace;

// What the player's own figure does goes out here, and here the server puts it right.
class PlayerControl : public BaseControl {
public:
    PlayerControl();

    void playerGO(Cell next);
    // Asks to be let into another scene.
    void sceneChange(int32_t scene);
    void sceneChangeMofang(int entry);  // of a puzzle
    // The client is ready for a scene.
    void entered();
    // It stands somewhere else than it thought.
    void changeFuHuoPos(const ScenePlace& place);
    void putRight(const ScenePlace& place);  // as a refusal says, if it says anything

private:
    void onThingpos(const ThingPlace& place);
    void onEnterGame(const Message& message);
    void moved();

    bool isFirst_ = true;    // scene of this link
    bool hasRisen_ = false;  // unheard, while the last link was lost
};
