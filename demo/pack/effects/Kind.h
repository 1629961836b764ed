#pragma once
#include "base/value.h"

#include <array>
#include <map>
#include <string>
#include <vector>

// Two numbers, such as the smallest and the largest speed. A single number stands for both.
struct Range {
    Range(double both = 0) : from(both), to(both) {}
    Range(double from, double to) : from(from), to(to) {}
    double from, to;
};

// A layer of a particle effect. All particles of a layer look and move alike. Lengths are in pixels, times in
// milliseconds, angles in turns (1 is a full circle), colours are 0xAARRGGBB.
struct Kind {
    enum Program : uint8_t { Billboard, Flat, Ribbon };  // upright, on the ground, or a ribbon behind the effect
    enum Directions : uint8_t { Still, Everywhere, Upwards, Fan };  // in which the particles fly
    enum Follow : uint8_t { Effect, Chain, Tail, Nothing };         // what the particles follow when the effect moves

    std::string texture;
    int sheet = 1;      // the texture has so many rows and columns of pictures, which are shown one after the other
    int count = 1;      // of particles
    Range life = 1000;  // shortest and longest time until a particle vanishes
    double loops = 1;   // how often each particle appears; 0: for ever
    double delay = 0;   // until the first particle appears
    bool scattered = false;  // the particles appear at different times

    Range size = 32;    // when a particle appears, and when it vanishes
    double length = 1;  // height of a particle, as a multiple of its width
    Program program = Billboard;
    uint32_t born = 0xFFFFFFFF, gone = 0;  // colours when a particle appears and when it vanishes; 0: the same colour
    Range fades{.1, .3};                   // parts of its life in which a particle fades in and out
    bool shines = true;                    // adds its light to what is behind it, instead of covering it
    Range turns;                           // rotation in a second, and when a particle appears

    Directions directions = Still;
    Range speed;                   // slowest and fastest, in pixels a second
    double spread = .5;            // of particles that fly upwards: how far they go sideways, for each pixel upwards
    double fall = 0;               // acceleration downwards, in pixels a second for each second
    bool stretched = false;        // the particle points in the direction in which it flies
    std::array<double, 3> at{};    // where the effect stands: to the right, upwards and forwards from its position
    std::array<double, 3> area{};  // size of the area in which the particles appear
    Follow follow = Effect;

    // The particles as the effect file describes them.
    Value definition() const;
};

// All effects of the demo world by name, with their layers from the lowest to the uppermost.
const std::map<std::string, std::vector<Kind>>& effects();
// The textures of all effects: the content of the files by their names.
std::map<std::string, std::string> effectTextures();
