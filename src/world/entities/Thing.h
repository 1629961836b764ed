#pragma once
#include "base/owner.h"
#include "engine/core/Rectangle.h"
#include "gamedata/Cell.h"
#include "gamedata/ThingData.h"
#include "world/entities/MulitBody.h"
#include "world/entities/Thing2d.h"
#include "world/entities/ThingMap.h"

// An object in the scene: a player, a monster, an NPC, an item on the ground, an exit or an effect. It is drawn only
// while it is near enough to the player.
class Thing : public Owner {
public:
    explicit Thing(std::shared_ptr<ThingData> data);
    ~Thing() override;
    // Moves the thing to the cell that its record names. Runs after the thing was added to the scene, where others find
    // it.
    void start() override;

    ThingData& data() const { return *data_; }
    const ThingKey key;

    // The position of the thing's feet, in pixels of the map.
    double x() const { return place_.x; }
    double y() const { return place_.y; }
    void setPlace(MapPoint place);
    // The cell of the map that the thing stands on. During a step it is already the cell that the step leads to.
    Cell pathPosition;
    Cell CurrPoint() const;  // the cell that is under the thing's feet right now, also in the middle of a step
    // Moves the thing to the middle of the cell at once.
    void setPathPosition(Cell cell);
    // Changes the cell of the thing, but doesn't move its picture: a walking thing still glides there.
    void enterCell(Cell cell);

    Rectangle outline{-30, -80, 60, 100};  // the area that reacts to taps, in pixels relative to the thing's feet
    virtual double getheady() const { return y() - outline.height; }

    bool inView = false;
    virtual int getRemoveDis() const;  // the distance to the player in cells up to which the thing is drawn
    // Begins to draw the thing when it has come near the player, and stops when it is farther away than getRemoveDis().
    void updateInViewState();
    // Called when the thing has come into view (`added`) or has left it (`removed`).
    virtual void added();
    virtual void removed() { removebody(); }
    virtual void removebody();

    // False hides the thing although it is near the player, for example a closed exit.
    bool visible = true;
    virtual void setVisible(bool on) { visible = on; }
    // Whether the player's settings show this kind of thing, and whether they show its effects.
    virtual bool isWanted() const { return true; }
    virtual bool showsEffects() const;
    bool isSeen() const { return visible && isWanted(); }
    virtual void showname(bool on);
    // Shows or refreshes the icons beside the name, such as the danger mark of a boss or the badge of a player's camp.
    virtual void showMarks() {}

    // Whether a tap at this point of the map hits the thing.
    virtual bool hoverTest(MapPoint finger) const;
    virtual void clickHandler();
    void selecte(bool on);   // shows or hides the ring under the feet of the selected thing
    void selecte1(bool on);  // shows or hides the arrow over its head

    // Called once a frame, also while the thing is out of view.
    virtual void update() {}
    // Moves the picture to the thing's position, and hides what the player has switched off in the settings.
    void draw();

    const std::shared_ptr<MulitBody> body = make<MulitBody>();
    Thing2d sprite{*this};  // the name and the health bar over the thing's head

protected:
    // Loads the pictures of the thing when it comes into view.
    virtual void onEnterView() {}
    virtual void showWanted();
    void fade(double to, Callback done = {}, double seconds = .5);
    void setFade(double value);

private:
    void showAlpha();

    const std::shared_ptr<ThingData> data_;
    MapPoint place_;
    bool isMoved_ = false;   // since it was drawn last
    double fade_;            // opacity while the thing fades in or out
    double standAlpha_ = 1;  // opacity that follows from its cell: less than 1 behind a building, and in stealth
};
