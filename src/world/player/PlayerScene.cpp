#include "app/NewSoundControl.h"
#include "engine/io/UrlManager.h"
#include "world/entities/SceneEffect.h"
#include "world/map/MapUtil.h"
#include "world/player/Fight.h"
#include "world/player/PlayerRoute.h"
#include "world/replication/PlayerControl.h"

// Whoever stops in a way out leaves the scene.
bool Player::cheakToExit() {
    if (fight().isHook() || !session<MapData>().sceneReady) return false;
    const SceneExit* found = nullptr;
    session<ThingSprite>().eachThing([&](Thing& thing) {
        auto* exit = found ? nullptr : dynamic_cast<SceneExit*>(&thing);
        if (exit && exit->visible && exit->outline.contains(x() - exit->x(), y() - exit->y())) found = exit;
    });
    if (!found || !MapUtil::canEnterScence(found->target(), true)) return false;
    session<PlayerControl>().sceneChange(found->target());
    return true;
}

void Player::onEnterScene() {
    fight().restState();
    anData().isfly = false;
    setAction(0);
    session<PlayerRoute>().sceneEntered();
}

void Player::upDateMusic() {
    std::string music = MapUtil::getMapmusic();
    NewSoundControl::getInstance().playMusic(music.empty() ? "" : UrlManager::getScenceMusic(music));
}
