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

// Owns all things of the current scene, moves them each frame, draws the ones near the player, and finds the thing that
// the player taps.
class ThingSprite : public Owner {
public:
    ThingSprite();
    ~ThingSprite() override;

    // Create a thing from the record that the server has sent, and add it to the scene. A thing with the same id is
    // removed first. `addAnimal` is for monsters, NPCs and steles.
    Animal& addAnimal(std::shared_ptr<AnData> data);
    User& addUser(std::shared_ptr<UsData> data);
    Pet& addPet(std::shared_ptr<PetData> data);
    void addPro(std::shared_ptr<ThingData> data);        // a plant or ore that can be gathered
    void addToolThing(std::shared_ptr<ThingData> data);  // an item, a chest or a bonfire on the ground
    void addhuoThing(std::shared_ptr<ThingData> data);   // a wall of fire
    // Adds a thing that the caller has created, such as the player's own character.
    void addThing(std::shared_ptr<Thing> thing);

    // Removes a monster, a player, a pet or an item, unless it is the player's own character.
    void delAnimal(int64_t id);
    void removeThing(Thing& thing);
    // Lets another character walk along the path. If the path ends far from the player, the character is removed
    // instead: the server sends its record again when it comes back.
    void thingMove(int64_t id, std::span<const Cell> path, int speed);
    // Shows and hides things by their distance to the player, and removes those that are far away.
    void updateInViewState();
    // Replaces all things but the player with the NPCs, exits and effects that the tables list for the new scene.
    void sceneChanged();
    void dispose();
    // Shows the exits that are open now: some are open only during a task, others only while the castle's gate is.
    void visExit();
    void visTolveKexit(bool isOpen);  // opens or closes the gate of the castle
    // Creates or moves the mark with this id on the ground. An empty place removes it. With `lies` the mark is an
    // animated picture, otherwise a particle effect.
    void addMapeff(int64_t id, const std::string& name, std::optional<MapPoint> place, bool lies = true);

    Thing* getThing(ThingKey key) const { return things_.get(key); }
    template <class F> void eachThing(F f) { things_.eachValue(f); }
    Maybe<User> player() const { return player_; }
    // The things in view, NPCs first and plants last.
    const std::vector<Thing*>& thingList() const { return thingList_; }
    // Called with the id of a thing that has left the view.
    Listeners onHidden;

    // Taps the first thing at this point of the map. Returns false when there is none.
    bool onMouseDown(MapPoint finger);

    // Adds an effect to the layer above the things or to the layer below them.
    void addeff(std::shared_ptr<GameObject3D> effect, bool isOver);
    // Plays an animated picture at a place of the map, once or until the scene changes. A direction of -1 doesn't turn
    // it.
    GameClip3D& addEffdat(const std::string& name, MapPoint place, bool once, bool isUnder = false, int direction = -1);
    void playUserLianZhi(const std::string& effect);  // plays the effect on every player in the scene
    Text& textLayer() const { return textLayer_; }

    // Distances to the player in cells: up to `showRange` a thing is drawn, beyond `disposeRange` it is removed.
    static constexpr int showRange = 7, disposeRange = 12;
    static bool isInview(Cell cell, int range);
    // Begin and end to draw a thing. Only the thing itself calls them, when it comes into view or leaves it.
    void addChildThing(Thing& thing);
    void removeChildThing(Thing& thing);

    std::vector<Rectangle> mainScreen;  // where buttons and panels of the main screen lie, in pixels of the screen
    bool thingSpvis = true;             // whether names and health bars are shown
    bool isShowScene = true;            // whether decorative effects are shown; a setting of this device

private:
    void onFrame();
    void placeNames();
    void letFall(int64_t id);
    std::span<const Standing> standing();  // the characters that others have to walk around
    void addNpcs();
    void addExits();
    void addMazeExits();
    void genrateEffect();  // adds the decorative effects of the scene and the marks of its safe zones

    BasicEngine3D& engine_;
    Text& textLayer_;
    ThingMap things_;
    std::vector<Thing*> thingList_;
    std::vector<std::shared_ptr<Thing>> leaving_;  // removed things that are still fading out
    std::vector<Standing> standing_;
    std::map<int64_t, double> dropped_;  // the times at which items fell to the ground, by the items' ids
    Maybe<User> player_;
    std::optional<bool> isGateOpen_;  // the castle's gate; empty until the player has seen its guardian
    double nextShow_ = 0;             // playUserLianZhi does nothing before this time
};
