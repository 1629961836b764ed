#pragma once
#include "world/entities/Thing.h"

// What decorates the scene: an effect by its name, in pixels of the map. A wall of fire stands on a cell.
class SceneEffect : public Thing {
public:
    explicit SceneEffect(std::shared_ptr<ThingData> data);
    void start() override;

    double getheady() const override { return y(); }
    int getRemoveDis() const override;
    // Only designers touch it: to place it elsewhere.
    static inline bool isSeteff = false;
    bool hoverTest(MapPoint finger) const override { return isSeteff && Thing::hoverTest(finger); }
    void clickHandler() override;
    void added() override { setFade(1); }
    bool isWanted() const override;

    static constexpr int64_t firstMark = 500;  // from here on they tell something, such as where one is safe

protected:
    void onEnterView() override { sprite.ShowName(isSeteff); }
};

// Leads into another scene, whose name stands over it.
class SceneExit : public SceneEffect {
public:
    explicit SceneExit(std::shared_ptr<ThingData> data);

    // Behind the castle's guardian.
    static constexpr int64_t CastleGate = 99999;
    // Only the server knows where an exit of the maze leads today: they are numbered from MAP_MOFANG on. Its floors may
    // have others as well.
    static bool isMaze();
    bool isOfMaze() const { return key.id >> 32 == 0 && key.id != CastleGate; }

    int32_t target() const;  // the scene

    double getheady() const override { return y() - 100; }
    int getRemoveDis() const override { return 10; }
    bool hoverTest(MapPoint) const override { return false; }  // nor does a designer move it
    void added() override { fade(1); }
    void setVisible(bool on) override;
    bool showsEffects() const override { return true; }

protected:
    void onEnterView() override { sprite.added(); }
};
