#pragma once
#include "base/listeners.h"
#include "base/Maybe.h"
#include "base/owner.h"
#include "engine/core/Rectangle.h"
#include "world/entities/ThingMap.h"
#include "world/map/MapData.h"

class Animal;
class BasicEngine3D;
class GameClip3D;
class GameObject3D;
class Pet;
class Text;
class User;
struct AnData;
struct PetData;
struct ThingData;
struct UsData;

// All that stands in the scene. It owns it, moves it, and shows what is near the player; a finger finds it here.
class ThingSprite : public Owner {
public:
    ThingSprite();
    ~ThingSprite() override;

    // Who came into view, in a new record. Whoever has its id by then goes. An animal is a monster, an NPC or a stele.
    Animal& addAnimal(std::shared_ptr<AnData> data);
    User& addUser(std::shared_ptr<UsData> data);
    Pet& addPet(std::shared_ptr<PetData> data);
    void addPro(std::shared_ptr<ThingData> data);        // something to be gathered
    void addToolThing(std::shared_ptr<ThingData> data);  // something that lies on the ground
    void addhuoThing(std::shared_ptr<ThingData> data);   // a wall of fire
    // One that somebody made himself, such as the player's own character.
    void addThing(std::shared_ptr<Thing> thing);

    // It went, as the server says. The player himself stays.
    void delAnimal(int64_t id);
    void removeThing(Thing& thing);
    // Somebody else walks. One who goes far away is forgotten: the server tells of him when he comes back.
    void thingMove(int64_t id, std::span<const Cell> path, int speed);
    void updateInViewState();  // also when somebody has jumped there, or the player has moved
    // For a scene that is entered: what the tables know of it replaces all but the player.
    void sceneChanged();
    void dispose();
    // Some exits are open only during a task, those before the castle while its guardian is dead.
    void visExit();
    void visTolveKexit(bool isOpen);
    // A mark on the ground, by its number: it is made, moved, or without a place taken away. One that lies is a clip.
    void addMapeff(int64_t id, const std::string& name, std::optional<MapPoint> place, bool lies = true);

    Thing* getThing(ThingKey key) const { return things_.get(key); }
    template <class F> void eachThing(F f) { things_.eachValue(f); }
    Maybe<User> player() const { return player_; }
    const std::vector<Thing*>& thingList() const { return thingList_; }  // those in view, NPCs first and plants last
    // Whatever leaves the view. They get its id.
    Listeners onHidden;

    // The first thing under a finger hears of it. False when there is none.
    bool onMouseDown(MapPoint finger);

    // Over the things, or under them.
    void addeff(std::shared_ptr<GameObject3D> effect, bool isOver);
    // A clip that lies on the ground, played once or until the scene changes.
    GameClip3D& addEffdat(const std::string& name, MapPoint place, bool once, bool isUnder = false, int direction = -1);
    void playUserLianZhi(const std::string& effect);  // on every player
    Text& textLayer() const { return textLayer_; }

    // For things.
    static constexpr int showRange = 7, disposeRange = 12;  // cells
    static bool isInview(Cell cell, int range);
    void addChildThing(Thing& thing);
    void removeChildThing(Thing& thing);

    std::vector<Rectangle> mainScreen;  // where something lies over the scene, in pixels
    bool thingSpvis = true;             // names and bars
    bool isShowScene = true;            // what only decorates it, as the player wants it on this device

private:
    void onFrame();
    void placeNames();
    void letFall(int64_t id);
    std::span<const Standing> standing();
    void addNpcs();
    void addExits();
    void genrateEffect();  // what decorates it, and where one is safe

    BasicEngine3D& engine_;
    Text& textLayer_;
    ThingMap things_;
    std::vector<Thing*> thingList_;
    std::vector<std::shared_ptr<Thing>> leaving_;  // they are fading
    std::vector<Standing> standing_;
    std::map<int64_t, double> dropped_;  // when items fell, by their ids
    Maybe<User> player_;
    std::optional<bool> isGateOpen_;  // of the castle, once its guardian was seen
    double nextShow_ = 0;             // not before this time
};
