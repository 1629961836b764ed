#include "base/lists.h"
#include "gamedata/Definitions.h"
#include "gamedata/Scenes.h"
#include "gamedata/SequenceUtil.h"
#include "gamedata/UrlManager.h"
#include "gamedata/UserData.h"
#include "screens/alerts/alerts.h"
#include "screens/NewSoundControl.h"
#include "screens/TaskDataManager.h"
#include "script/Offer.h"
#include "world/entities/SceneEffect.h"
#include "world/events.h"
#include "world/map/MapUtil.h"
#include "world/player/events.h"
#include "world/player/Fight.h"
#include "world/player/PlayerRoute.h"
#include "world/replication/PlayerControl.h"

namespace {

constexpr int32_t bossGrounds = 5;

void askFor(std::initializer_list<int32_t> containers) {
    for (int32_t container : containers) SendEvent(Events::s_itemlistbuyseq, container);
}

// Battles that need something else of the client as long as the player is in them.
struct Battle {
    int32_t scene;
    void (*enter)();
    void (*leave)();
    int32_t annex = 0;  // whoever goes there hasn't left
};
constexpr Battle battles[] = {
    {Map_LCZC, [] { SendEvent(Events::r_addmounts, 0); }, [] { SendEvent(Events::r_addmounts, myself().mountsid); }},
    {Map_SangShi,
     [] {
         askFor({SequenceUtil::sSangShiBag, SequenceUtil::sSangShiBody});
     },
     [] {
         askFor({SequenceUtil::sBag, SequenceUtil::sBody});
     },
     MAP_DRAVECUN},
};

// A script may close the ways out of the places to which the main task leads.
struct WaysOut : Owner {
    bool isChumo = true;
    bool isClosed() const {
        return !isChumo && any(table("loop_boss").fields(),
                               [](const Value::Field& row) { return row.value.i("enter_id") == MapUtil::here(); });
    }
};
const OfferAs waysOut[] = {{"GlobalVar.isChumo", &WaysOut::isChumo},
                           {"GlobalVar.isChumo=", [](bool on) { session<WaysOut>().isChumo = on; }}};

}  // namespace

// Whoever stops in a way out leaves the scene.
bool Player::cheakToExit() {
    if (fight().isHook() || !session<MapData>().sceneReady) return false;
    const SceneExit* found = nullptr;
    session<ThingSprite>().eachThing([&](Thing& thing) {
        auto* exit = found ? nullptr : dynamic_cast<SceneExit*>(&thing);
        if (exit && exit->visible && exit->outline.contains(x() - exit->x(), y() - exit->y())) found = exit;
    });
    if (found && session<WaysOut>().isClosed()) return false;
    auto& control = session<PlayerControl>();
    if (found && found->isOfMaze()) {
        control.sceneChangeMofang(found->target() - MAP_MOFANG);
        return true;
    }
    if (!found || !MapUtil::canEnterScence(found->target(), Aloud)) return false;
    control.sceneChange(found->target());
    return true;
}

void Player::onEnterScene() {
    fight().restState();
    pendingPath_.clear();  // it led through the last scene
    anData().isfly = false;
    setAction(0);
    int32_t here = MapUtil::here();
    for (const Battle& battle : battles)  // first: one battle may lead straight into another
        if (here != battle.scene && battle_ == battle.scene && here != battle.annex) {
            battle.leave();
            battle_ = 0;
        }
    for (const Battle& battle : battles)
        if (here == battle.scene && battle_ != here) {
            battle.enter();
            battle_ = here;
        }
    bool isLoop = here == MAP_LONGCHENG || here == Map_BIRNAL || MapUtil::isShowJinYing() == bossGrounds;
    if (isLoop) SendEvent(Events::S_set_Loop);
    std::string greeting =
        MapUtil::iS_Teshu() ? table("loop_boss")[session<TaskDataManager>().getTaskid()].s("sound") : "";
    if (!greeting.empty() && heard_.insert(here).second) NewSoundControl::getInstance().playAudio(greeting);
    upDateMusic();
    session<PlayerRoute>().sceneEntered();
}

// Where no area has any, the music that a window or the login has begun goes on.
void Player::upDateMusic() {
    auto& sound = NewSoundControl::getInstance();
    std::string music = MapUtil::getMapmusic();
    if (music.empty() && !std::exchange(lastMusic_, "").empty()) sound.closeMousic();
    if (music.empty() || MapUtil::here() == MAP_JIANGSHI) return;
    lastMusic_ = music;
    sound.playMusic(UrlManager::getScenceMusic(music));
}

// One is told when one comes near certain NPCs, and when one leaves them.
void Player::isIntoNpcArea() {
    for (const Value::Field& row : table("toast").fields()) {
        int range = row.value.i("max_range");
        const Thing* npc = range ? session<ThingSprite>().getThing({AnKind::T_THING, row.key.i()}) : nullptr;
        if (!npc) continue;
        bool isNear = MapUtil::getPathDistance(pathPosition, npc->pathPosition) <= range;
        bool wasNear = areas_.contains(row.key.i());
        if (isNear == wasNear) continue;
        if (isNear) areas_.insert(row.key.i());
        else areas_.erase(row.key.i());
        alertLanguage(isNear ? 10249 : 10250);
    }
}
