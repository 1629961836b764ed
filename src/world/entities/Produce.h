#pragma once
#include "world/entities/Thing.h"

// A plant or a piece of ore that players gather.
class Produce : public Thing {
public:
    explicit Produce(std::shared_ptr<ThingData> data);

    // Shows the name of the player who is gathering it. An empty text shows the plant's own name again.
    void tellOf(const std::string& gatherer);

protected:
    void onEnterView() override;
};
