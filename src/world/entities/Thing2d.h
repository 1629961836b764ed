#pragma once
#include "engine/core/Rectangle.h"
#include "world/entities/ThingName.h"

class Bar2d;
class GameClip3D;

// The name and the health bar that are drawn over the head of a thing in the scene.
class Thing2d {
public:
    explicit Thing2d(Thing& thing) : thing_(thing), nameText_(thing) {}
    ~Thing2d() { removeFromLayer(); }

    // Called when the thing comes into view (`added`) and when it leaves it (`removeFromLayer`).
    void added();
    void removeFromLayer();

    void ShowName(bool on);
    void upDateName();
    // Moves the name up until it overlaps none of `names`, the areas of the names placed before, and adds its own area
    // to them. A name that is partly under one of the `covered` areas, where buttons of the main screen lie, is hidden:
    // what is left of it would mix with the text there.
    void placeName(std::vector<Rectangle>& names, const std::vector<Rectangle>& covered);
    // The area of the name with its icons and titles, in pixels of the map.
    Rectangle plate() const { return withMarks(nameArea()); }
    int getNameheight() const;
    double getNamewidth() const;
    // Shows the current health. Monsters have a health bar only while they are injured.
    void updataBar();
    // Moves name and bar to the thing's position.
    void upDatePos();
    bool isCovered() const { return isCovered_; }
    void setVisible(bool on);
    void alpha(double value);

private:
    bool isPngName() const;  // whether the name is a painted picture instead of text
    Rectangle nameArea() const;
    Rectangle withMarks(const Rectangle& name) const;
    void showCovered(bool isCovered);
    bool hasBar() const;
    void showPicture();

    Thing& thing_;
    ThingName nameText_;
    std::shared_ptr<GameClip3D> picture_;  // the painted name; null for most things
    std::shared_ptr<Bar2d> bar_;           // null while the thing has no health bar
    double alpha_ = 1;
    bool isVisible_ = true;
    bool isCovered_ = false;  // the main screen lies over the name
};
