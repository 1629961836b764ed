#pragma once
#include "art/draw.h"
#include "art/Flare.h"
#include "art/text.h"

// The pictures of the interface, in a table for each kind:
//   const Skins marks{{"comp.lock", [] { return padlock(); }}, ...};
// The name is what a layout gives after "png.".
struct Skins {
    struct Skin {
        std::string name;
        std::function<Picture()> draw;
    };
    Skins(std::initializer_list<Skin> skins) { all().insert(all().end(), skins); }
    // One for each number from `first` to `last`, which stands for the "#" of the name.
    Skins(const std::string& name, int first, int last, Picture (*draw)(int));

    static std::vector<Skin>& all();
};

// A painted landscape for a whole screen, also for the widest: the middle 1280 pixels are always seen.
Picture landscape(const std::string& name, int height = 720);

// Slabs of the game's look: stone and wood in frames of gold.

Picture stone(int width, int height);
Picture window(int width, int height);
Picture plate(int width, int height, float alpha = 1);  // dark, for what stands in a window or on the scene
Picture titlePlate(int width, int height);              // behind the title of a window
Picture well(int width, int height);                    // sunk into the stone: slots, inputs, grooves of bars

// One strip for each state, one above the other: at rest, then pressed or chosen.
Picture strips(std::initializer_list<Picture> states);
Picture button(int width, int height, Colour body, int states = 2);

Picture goldRing(int size, float width);
Picture inRing(const Picture& picture, int size, float width = 6);
// A sign with its name below. The dark behind the name keeps out those of the people in the world.
Picture captioned(int width, int height, const Picture& sign, const Picture& name);
// The white signs of the skills on a coloured ground.
Picture sign(int icon, int size, Colour colour);
// The same, but from 64 on with the thing that the icon shows. Some signs are no icon.
constexpr int packet = -1, bull = -2;
Picture emblem(int icon, int size, Colour colour);
Picture redPacket();  // 160 x 220
// A Flare icon of an item, enlarged; what is black around it is gone.
Picture itemIcon(int icon, int size);
// Drawn for places where an icon would be blown up.
enum class Arm : uint8_t { Sword, Staff, Daggers, Bow, Shield };
Picture largeArm(Arm arm, int size);
Picture largeRing(Colour body, Colour stone, int size);
// By its tier, from 1 to 6.
Picture talisman(int tier, int size);
Picture woodenChest();  // 52 x 44
// Rays behind something precious, and the chest before them, in its own colour; 130 x 130.
Picture shine(Colour colour);
Picture litChest(Colour colour);
