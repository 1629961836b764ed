#pragma once
#include "world/entities/Thing.h"

// Something that players gather: ore, herbs, fruit.
class Produce : public Thing {
public:
    explicit Produce(std::shared_ptr<ThingData> data);

protected:
    void onEnterView() override;
};
