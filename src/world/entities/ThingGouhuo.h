#pragma once
#include "world/entities/Thing.h"

// A bonfire (篝火) at which players rest. A ring on the ground shows how far it reaches.
class ThingGouhuo : public Thing {
public:
    explicit ThingGouhuo(std::shared_ptr<ThingData> data);

    bool hoverTest(MapPoint finger) const override;
    void clickHandler() override;
    void removebody() override;

protected:
    void onEnterView() override;

private:
    const std::shared_ptr<GameObject3D> ring_ = make<GameObject3D>();
};
