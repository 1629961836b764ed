#pragma once
#include "world/entities/ThingName.h"

class GameClip3D;

// What is drawn over the head of a thing.
class Thing2d {
public:
    explicit Thing2d(Thing& thing) : thing_(thing), nameText_(thing) {}

    // The thing came into view, or went out of it.
    void added();
    void removeFromLayer() { nameText_.dispose(); }

    void ShowName(bool on);
    void upDateName();
    int getNameheight() const;
    // The thing has moved.
    void upDatePos() { nameText_.upDateNamePos(); }
    void setVisible(bool on) { nameText_.setVisible(on); }
    void alpha(double value) { nameText_.setAlpha(value); }

private:
    bool isPngName() const;
    void showPicture();

    Thing& thing_;
    ThingName nameText_;
    std::shared_ptr<GameClip3D> picture_;  // of the name
};
