#pragma once
#include "art/draw.h"
#include "art/Flare.h"
#include "art/text.h"

// The pictures of the interface. Each file has tables of them:
//   const Skins marks{{"comp.lock", [] { return padlock(); }}, ...};
// Layouts refer to such a picture as "png.comp.lock". Some pictures consist of several frames. Then a comment behind
// them, such as "1 x 2", gives the number of columns and rows.
struct Skins {
    struct Skin {
        std::string name;
        std::function<Picture()> draw;
    };
    Skins(std::initializer_list<Skin> skins) { all().insert(all().end(), skins); }
    // Adds a picture for each number from `first` to `last`. The number replaces the "#" in the name.
    Skins(const std::string& name, int first, int last, Picture (*draw)(int));

    // All pictures of the interface. The constructors add to this list before main() begins.
    static std::vector<Skin>& all();
};

// A painted landscape for the background of the whole screen. It is 1600 pixels wide, of which a narrow screen shows
// the middle 1280.
Picture landscape(const std::string& name, int height = 720);

// Parts of windows, in stone and wood with golden frames.
Picture stoneTexture(int width, int height);
Picture windowFrame(int width, int height);
Picture darkPanel(int width, int height, float alpha = 1);  // a field in a window or on the main screen
Picture titlePlate(int width, int height);                  // behind the title of a window
Picture sunkenField(int width, int height);                 // for slots, inputs and the background of bars

// Joins pictures from top to bottom, as the client expects the states of a button: at rest, then pressed or selected.
Picture stacked(std::initializer_list<Picture> states);
Picture button(int width, int height, Colour body, int states = 2);

Picture goldRing(int size, float width);
// The picture cut to a circle, with a golden ring around it.
Picture framedByRing(const Picture& picture, int size, float width = 6);
// A sign with its name below. Behind the name it is dark, so that it can be read in front of the scene.
Picture withCaption(int width, int height, const Picture& sign, const Picture& name);
// A white sign on coloured stone, by its number from 0 to 63. They are made for skills, and also used for buttons.
Picture skillIcon(int icon, int size, Colour colour);
// For numbers from 64 on it shows an item on coloured stone, for smaller ones the same as skillIcon(). `packet` (a red
// packet with money) and `bull` (a bull's head) are no icons, but can be used like them.
constexpr int packet = -1, bull = -2;
Picture colouredIcon(int icon, int size, Colour colour);
Picture redPacket();  // 160 x 220 pixels
// The icon of an item, enlarged and without its black background.
Picture itemIcon(int icon, int size);
// Large drawings of weapons, for places where an enlarged icon would look coarse.
enum class Arm : uint8_t { Sword, Staff, Daggers, Bow, Shield };
Picture largeArm(Arm arm, int size);
Picture largeRing(Colour body, Colour stone, int size);
Picture talisman(int tier, int size);  // tiers are 1 to 6
Picture woodenChest();                 // 52 x 44 pixels
// Golden rays, and the same with a chest in front of them; 130 x 130 pixels.
Picture raysBehind(Colour colour);
Picture shiningChest(Colour colour);
