#pragma once
#include "world/entities/Thing.h"
#include "world/events.h"

class Image3D;

// An item that lies on the ground.
class ToolThing : public Thing {
public:
    explicit ToolThing(std::shared_ptr<ThingData> data);

    void fall();  // lets the item bounce on the ground, because it has just been dropped

protected:
    void onEnterView() override;

private:
    void bounce();
    void rise(double y) { setPlace({x(), y}); }

    const std::shared_ptr<Image3D> img_;
    size_t bounces_ = 0;
};

// A chest that several players open together (修罗宝箱). A tap opens its window.
class ThingChest : public ToolThing {
public:
    using ToolThing::ToolThing;
    void clickHandler() override { SendEvent(Events::OPENXIULUOCHEST); }
};
