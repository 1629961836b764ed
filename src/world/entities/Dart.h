#pragma once
#include "world/entities/Animal.h"

// The cart that a player or a guild escorts.
class Dart : public Animal {
public:
    explicit Dart(std::shared_ptr<DartData> data) : Animal(std::move(data)) {}

    DartData& dartData() const { return static_cast<DartData&>(data()); }
};
