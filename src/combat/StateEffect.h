#pragma once
#include "base/owner.h"

#include <memory>
#include <vector>

class Animal;
class Node3D;
struct StateVO;

// The visible effect of a state on a role, such as a shield or a sign over its head. It disappears when this object is
// destroyed.
class StateEffect : public Owner {
public:
    // Returns null when the state has no visible effect.
    static std::shared_ptr<Owner> create(Animal& animal, const StateVO& state);

    explicit StateEffect(std::shared_ptr<Node3D> node) : node_(std::move(node)) {}
    ~StateEffect() override;

private:
    std::shared_ptr<Node3D> node_;
};
