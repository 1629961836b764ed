#pragma once
#include "base/owner.h"
#include "engine/core/Rectangle.h"
#include "gamedata/Cell.h"
#include "gamedata/ThingData.h"
#include "world/entities/MulitBody.h"
#include "world/entities/Thing2d.h"
#include "world/entities/ThingMap.h"

// Whatever stands in the scene. It is seen as long as it is near enough to the player.
class Thing : public Owner {
public:
    explicit Thing(std::shared_ptr<ThingData> data);
    ~Thing() override;
    // Takes its place, once it can be found.
    void start() override;

    ThingData& data() const { return *data_; }
    const ThingKey key;

    // Its place in pixels of the map: there its foot point is.
    double x() const { return place_.x; }
    double y() const { return place_.y; }
    void setPlace(MapPoint place);
    // Its cell. Who walks is on the way to it.
    Cell pathPosition;
    Cell CurrPoint() const;  // the one under its feet
    void setPathPosition(Cell cell);
    // Its cell is another one now, wherever its feet are.
    void enterCell(Cell cell);

    Rectangle outline{-30, -80, 60, 100};  // where a finger finds it, from its foot point
    virtual double getheady() const { return y() - outline.height; }

    bool inView = false;
    virtual int getRemoveDis() const;  // how many cells away it is still seen
    void updateInViewState();
    // It came into view or left it.
    virtual void added();
    virtual void removed() { removebody(); }
    virtual void removebody();

    // Also as others want it to be seen, beside its distance.
    bool visible = true;
    virtual void setVisible(bool on) { visible = on; }
    // Whether the player wants to see it, and its effects, by his settings. Each kind says what it is; `draw` asks.
    virtual bool isWanted() const { return true; }
    virtual bool showsEffects() const;
    bool isSeen() const { return visible && isWanted(); }
    virtual void showname(bool on);
    // What else tells beside its name who it is.
    virtual void showMarks() {}

    virtual bool hoverTest(MapPoint finger) const;
    virtual void clickHandler();
    // Marks it as what the player is busy with: the ring under its feet, and the arrow over its head.
    void selecte(bool on);
    void selecte1(bool on);

    // Once a frame, also while it isn't seen.
    virtual void update() {}
    // Then what one sees of it goes where it is, and shows what the player wants to see.
    void draw();

    const std::shared_ptr<MulitBody> body = make<MulitBody>();
    Thing2d sprite{*this};  // what is drawn over its head

protected:
    // Loads what it shows.
    virtual void onEnterView() {}
    virtual void showWanted();
    void fade(double to, Callback done = {}, double seconds = .5);
    void setFade(double value);

private:
    void showAlpha();

    const std::shared_ptr<ThingData> data_;
    MapPoint place_;
    bool isMoved_ = false;
    double fade_, standAlpha_ = 1;  // while it comes or goes; less where something stands before it
};
