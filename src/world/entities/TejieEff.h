#pragma once
#include "engine/effects/Effect.h"

class Animal;

// An effect that circles beside somebody, and glides after him when he walks.
class TejieEff : public Owner {
public:
    // Several of them don't meet when they begin on different sides, 1 and -1.
    TejieEff(Animal& target, const std::string& name, int side = 1);
    ~TejieEff() override;

private:
    void upDate();

    Animal& target_;
    std::shared_ptr<Effect> effect_;  // nothing when there is none of this name
    double px_, py_ = 0;              // on its way around
    bool isLate_ = false, hasRested_ = false;
    double restX_ = 0, restY_ = 0;
};
