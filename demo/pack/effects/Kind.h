#pragma once
#include "base/value.h"

#include <array>
#include <map>
#include <string>
#include <vector>

// From one number to another; or one number for both.
struct Range {
    Range(double both = 0) : from(both), to(both) {}
    Range(double from, double to) : from(from), to(to) {}
    double from, to;
};

// Particles of an effect. Lengths are pixels, times milliseconds, angles whole turns, colours 0xAARRGGBB.
struct Kind {
    enum Program : uint8_t { Billboard, Flat, Ribbon };             // upright, on the ground, or a tail
    enum Directions : uint8_t { Still, Everywhere, Upwards, Fan };  // where they fly
    enum Follow : uint8_t { Effect, Chain, Tail, Nothing };         // what they stay with when the effect moves

    std::string texture;
    int sheet = 1;  // so many pictures beside and below each other in the texture, shown one after the other
    int count = 1;
    Range life = 1000;
    double loops = 1;  // 0: for ever
    double delay = 0;
    bool scattered = false;  // each begins at another time

    Range size = 32;    // from birth to end
    double length = 1;  // beside the width
    Program program = Billboard;
    uint32_t born = 0xFFFFFFFF, gone = 0;  // colours; without a second one the first stays
    Range fades{.1, .3};                   // parts of the life in which they come and go
    bool shines = true;                    // adds its light, or else covers what is below
    Range turns;                           // a second, and at birth

    Directions directions = Still;
    Range speed;                         // a second
    double spread = .5;                  // of those that fly upwards: how far to the sides
    double fall = 0;                     // how much faster they fall with each second
    bool stretched = false;              // points to where it flies
    std::array<double, 3> at{}, area{};  // pixels beside and above the ground; where on the ground they may begin
    Follow follow = Effect;

    Value definition() const;
};

// All effects of the demo world, with their particles from the lowest to the uppermost.
const std::map<std::string, std::vector<Kind>>& effects();
// The textures that they name, as files.
std::map<std::string, std::string> effectTextures();
