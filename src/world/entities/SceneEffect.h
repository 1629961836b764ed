#pragma once
#include "world/entities/Thing.h"

// An effect that stands in the scene: a decoration, a mark on the ground or a wall of fire. `model` in its record is
// the name of the effect. The record's place is in pixels of the map; only that of a wall of fire is a cell.
class SceneEffect : public Thing {
public:
    explicit SceneEffect(std::shared_ptr<ThingData> data);
    void start() override;

    double getheady() const override { return y(); }
    int getRemoveDis() const override;
    // Whether effects react to taps. Designers switch it on to move the effects of a scene.
    static inline bool isSeteff = false;
    bool hoverTest(MapPoint finger) const override { return isSeteff && Thing::hoverTest(finger); }
    void clickHandler() override;
    void added() override { setFade(1); }
    bool isWanted() const override;

    // Effects with ids from here on are marks, for example of a safe zone. Players can't switch them off.
    static constexpr int64_t firstMark = 500;

protected:
    void onEnterView() override { sprite.ShowName(isSeteff); }
};

// An exit that leads into another scene. The name of that scene is written over it.
class SceneExit : public SceneEffect {
public:
    explicit SceneExit(std::shared_ptr<ThingData> data);

    // The id of the gate behind the castle's guardian.
    static constexpr int64_t CastleGate = 99999;
    // Whether the player is in the maze. The exits there change from day to day, and only the server knows where they
    // lead.
    static bool isMaze();
    // Whether this exit belongs to the maze. The ids of these exits count up from MAP_MOFANG. All other exits have a
    // running number in the upper 32 bits of the id.
    bool isOfMaze() const { return key.id >> 32 == 0 && key.id != CastleGate; }

    int32_t target() const;  // the id of the scene that the exit leads to

    double getheady() const override { return y() - 100; }
    int getRemoveDis() const override { return 10; }
    bool hoverTest(MapPoint) const override { return false; }  // players leave by walking into it, not by a tap
    void added() override { fade(1); }
    void setVisible(bool on) override;
    bool showsEffects() const override { return true; }

protected:
    void onEnterView() override { sprite.added(); }
};
