#include "app/NewSoundControl.h"
#include "engine/io/UrlManager.h"
#include "world/map/MapUtil.h"
#include "world/player/Fight.h"
#include "world/player/Player.h"
#include "world/replication/PlayerControl.h"

// Whoever stops in a way out leaves the scene.
bool Player::cheakToExit() {
    if (fight().isHook() || !session<MapData>().sceneReady) return false;
    Thing* exit = nullptr;
    session<ThingSprite>().eachThing([&](Thing& thing) {
        bool isThere = thing.data().kind == AnKind::EXIT && thing.visible && thing.hoverTest({x(), y()});
        if (isThere && !exit) exit = &thing;
    });
    if (!exit) return false;
    session<PlayerControl>().sceneChange(static_cast<int32_t>(exit->data().id));
    return true;
}

void Player::onEnterScene() {
    fight().restState();
    anData().isfly = false;
    setAction(0);
    upDateMusic();
}

void Player::upDateMusic() {
    std::string music = MapUtil::getMapmusic();
    NewSoundControl::getInstance().playMusic(music.empty() ? "" : UrlManager::getScenceMusic(music));
}
