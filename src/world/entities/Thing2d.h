#pragma once
#include "engine/core/Rectangle.h"
#include "world/entities/ThingName.h"

class Bar2d;
class GameClip3D;

// What is drawn over the head of a thing.
class Thing2d {
public:
    explicit Thing2d(Thing& thing) : thing_(thing), nameText_(thing) {}
    ~Thing2d() { removeFromLayer(); }

    // The thing came into view, or went out of it.
    void added();
    void removeFromLayer();

    void ShowName(bool on);
    void upDateName();
    // Two who stand together have their names one above the other, the first one below. Where the main screen covers a
    // part of a name, the rest would mix with what is written there.
    void placeName(std::vector<Rectangle>& names, const std::vector<Rectangle>& covered);
    Rectangle plate() const { return withMarks(nameArea()); }  // its name, with all that stands there
    int getNameheight() const;
    double getNamewidth() const;
    // Its life has changed. Monsters show it once they are hurt.
    void updataBar();
    // The thing has moved.
    void upDatePos();
    bool isCovered() const { return isCovered_; }
    void setVisible(bool on);
    void alpha(double value);

private:
    bool isPngName() const;
    Rectangle nameArea() const;
    Rectangle withMarks(const Rectangle& name) const;
    bool hasBar() const;
    void showPicture();

    Thing& thing_;
    ThingName nameText_;
    std::shared_ptr<GameClip3D> picture_;  // of the name
    std::shared_ptr<Bar2d> bar_;
    double alpha_ = 1;
    bool isVisible_ = true, isCovered_ = false;
};
