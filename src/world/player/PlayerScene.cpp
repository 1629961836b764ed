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

constexpr int32_t bossGrounds = 5;  // a kind of boss area, see MapUtil::isShowJinYing

// Asks the server for the items in these containers.
void askFor(std::initializer_list<int32_t> containers) {
    for (int32_t container : containers) SendEvent(Events::s_itemlistbuyseq, container);
}

// A battle, with the functions that the client calls when the player enters and leaves it. In the guild city he can't
// ride, and in the zombies' siege he has a separate bag and separate equipment.
struct Battle {
    int32_t scene;
    void (*enter)();
    void (*leave)();
    int32_t annex = 0;  // another scene that belongs to the battle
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

// A script can close the exits of the scenes in which the boss of a main task is fought. It sets GlobalVar.isChumo to
// false for that.
struct WaysOut : Owner {
    bool isChumo = true;
    bool isClosed() const {
        auto isHere = [](const Value::Field& row) { return row.value.i("enter_id") == MapUtil::here(); };
        return !isChumo && any(table("loop_boss").fields(), isHere);
    }
};
const OfferAs waysOut[] = {{"GlobalVar.isChumo", &WaysOut::isChumo},
                           {"GlobalVar.isChumo=", [](bool on) { session<WaysOut>().isChumo = on; }}};

}  // namespace

// If the player stands in an open exit, asks the server to let him into the next scene, and returns true. During the
// automatic fight he walks over exits without leaving.
bool Player::cheakToExit() {
    if (fight().isHook() || !session<MapData>().sceneReady) return false;
    const SceneExit* found = exitHere();
    if (!found || session<WaysOut>().isClosed()) return false;
    auto& control = session<PlayerControl>();
    if (found->isOfMaze()) {
        control.sceneChangeMofang(found->target() - MAP_MOFANG);
        return true;
    }
    if (!MapUtil::canEnterScence(found->target(), Aloud)) return false;
    control.sceneChange(found->target());
    return true;
}

// The open exit in which the player stands; null if he stands in none.
const SceneExit* Player::exitHere() const {
    const SceneExit* found = nullptr;
    session<ThingSprite>().eachThing([&](Thing& thing) {
        auto* exit = found ? nullptr : dynamic_cast<SceneExit*>(&thing);
        if (exit && exit->visible && exit->outline.contains(x() - exit->x(), y() - exit->y())) found = exit;
    });
    return found;
}

// Begins the game in a new scene.
void Player::onEnterScene() {
    fight().restState();
    pendingPath_.clear();  // it belongs to the previous scene
    anData().isfly = false;
    setAction(AnConst::STAND);
    changeBattle();

    int32_t here = MapUtil::here();
    bool hasRepeatedTasks = here == MAP_LONGCHENG || here == Map_BIRNAL || MapUtil::isShowJinYing() == bossGrounds;
    if (hasRepeatedTasks) SendEvent(Events::S_set_Loop);  // asks the server for them
    playGreeting();
    upDateMusic();
    session<PlayerRoute>().sceneEntered();
}

// Plays the spoken greeting of a scene in which the boss of the player's main task is fought, but only the first time.
void Player::playGreeting() {
    if (!MapUtil::iS_Teshu()) return;
    std::string greeting = table("loop_boss")[session<TaskDataManager>().getTaskid()].s("sound");
    if (greeting.empty()) return;
    bool isFirstVisit = greetedIn_.insert(MapUtil::here()).second;
    if (isFirstVisit) NewSoundControl::getInstance().playAudio(greeting);
}

// First ends the battle that the player has left, and then begins the one that he has entered. `battle_` is the battle
// in which he was before, or 0.
void Player::changeBattle() {
    int32_t here = MapUtil::here();
    for (const Battle& battle : battles) {
        bool isStillThere = here == battle.scene || here == battle.annex;
        if (battle_ == battle.scene && !isStillThere) {
            battle.leave();
            battle_ = 0;
        }
    }
    for (const Battle& battle : battles)
        if (here == battle.scene && battle_ != here) {
            battle.enter();
            battle_ = here;
        }
}

// Plays the music of the area in which the player stands. If the area has none, the music of the previous one ends, but
// music that a window or the login has started goes on.
void Player::upDateMusic() {
    auto& sound = NewSoundControl::getInstance();
    std::string music = MapUtil::getMapmusic();
    if (music.empty()) {
        if (!lastMusic_.empty()) sound.closeMousic();
        lastMusic_ = "";
        return;
    }
    if (MapUtil::here() == MAP_JIANGSHI) return;
    lastMusic_ = music;
    sound.playMusic(UrlManager::getScenceMusic(music));
}

// Tells the player when he comes near certain NPCs, and when he walks away from them. Called after each step.
void Player::isIntoNpcArea() {
    constexpr int32_t smellsMeat = 10249, leavesFire = 10250;  // the only such NPC stands beside a fire
    for (const Value::Field& row : table("toast").fields()) {
        int32_t id = row.key.i();
        int range = row.value.i("max_range");
        const Thing* npc = range ? session<ThingSprite>().getThing({AnKind::T_THING, id}) : nullptr;
        if (!npc) continue;
        bool isNear = MapUtil::getPathDistance(pathPosition, npc->pathPosition) <= range;
        bool wasNear = areas_.contains(id);
        if (isNear == wasNear) continue;
        if (isNear) areas_.insert(id);
        else areas_.erase(id);
        alertLanguage(isNear ? smellsMeat : leavesFire);
    }
}
