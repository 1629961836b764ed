#pragma once
#include "base/owner.h"

#include <memory>
#include <vector>

class Animal;
class Node3D;
struct StateVO;

// What one sees of a state on somebody, as long as it is kept.
class StateEffect : public Owner {
public:
    // Null when there is nothing to see.
    static std::shared_ptr<Owner> create(Animal& animal, const StateVO& state);

    explicit StateEffect(std::shared_ptr<Node3D> shown) : shown_(std::move(shown)) {}
    ~StateEffect() override;

private:
    std::shared_ptr<Node3D> shown_;
};
