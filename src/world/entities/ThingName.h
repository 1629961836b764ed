#pragma once
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

class TextLine;
class Thing;

// One row of what is written over a thing.
struct NameRow {
    std::string text;
    uint32_t color;
};
// The first one stands nearest to the head.
std::vector<NameRow> nameRows(const Thing& thing);

// The name of a thing, and what else is written above it.
class ThingName {
public:
    explicit ThingName(Thing& thing) : thing_(thing) {}
    ~ThingName() { dispose(); }
    ThingName(const ThingName&) = delete;
    ThingName& operator=(const ThingName&) = delete;

    void showName(bool on);
    // Something has changed of which the name tells.
    void upDateName();
    void upDateNamePos();
    // It glides so far above its place. True while it does.
    bool rise(double height);
    double lift() const { return lift_; }
    void setAlpha(double value);
    void setVisible(bool on);
    double bottom() const;  // where it stands as long as it has its place for itself
    int getHeight() const;
    double getWidth() const;
    void dispose();

private:
    Thing& thing_;
    std::vector<std::shared_ptr<TextLine>> rows_;
    double alpha_ = 1, lift_ = 0;
    bool isShown_ = false, isVisible_ = true;
};
