#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

class TextLine;
class Thing;

// One line of the text over a thing's head.
struct NameRow {
    std::string text;
    uint32_t color;  // RGB
};
// The lines that are written over a thing, from the lowest one up: its name, and for example the guild of a player.
std::vector<NameRow> nameRows(const Thing& thing);
// Whether the tables of this edition show the prestige of players and the war flags of heroes over their heads.
bool areRanksShown();

// The text over a thing's head: its name and the lines above it.
class ThingName {
public:
    explicit ThingName(Thing& thing) : thing_(thing) {}
    ~ThingName() { dispose(); }
    ThingName(const ThingName&) = delete;
    ThingName& operator=(const ThingName&) = delete;

    void showName(bool on);
    // Writes the lines anew, for example after a change of the guild.
    void upDateName();
    void upDateNamePos();
    // Moves the text by at most two pixels towards this height above its usual place, so that it glides there when this
    // is called in each frame. Returns true if the text has moved.
    bool rise(double height);
    double lift() const { return lift_; }  // pixels by which the text is above its usual place now
    void setAlpha(double value);
    void setVisible(bool on);
    double bottom() const;  // the lower edge of the text at its usual place, in pixels of the map
    int getHeight() const;
    double getWidth() const;
    void dispose();

private:
    Thing& thing_;
    std::vector<std::shared_ptr<TextLine>> rows_;
    double alpha_ = 1, lift_ = 0;
    bool isShown_ = false, isVisible_ = true;
};
