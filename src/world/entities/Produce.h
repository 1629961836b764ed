#pragma once
#include "world/entities/Thing.h"

// Something that players gather: ore, herbs, fruit.
class Produce : public Thing {
public:
    explicit Produce(std::shared_ptr<ThingData> data);

    // Who gathers it stands written over it; nobody brings its own name back.
    void tellOf(const std::string& gatherer);

protected:
    void onEnterView() override;
};
