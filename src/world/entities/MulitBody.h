#pragma once
#include "animations/GameClip3D.h"

class GameClip2D;
class UIBase3D;

// The picture of a thing in the scene: the animated parts of its body, and the effects, titles and icons around them.
// The scene is seen from above at an angle, so a node that is to move up by one pixel of the map moves up by two units.
class MulitBody : public GameObject3D {
public:
    MulitBody();

    // The parts: shadow, body, weapon, wings, mount, head of the mount, shield and hat.
    enum Slot { YING, BODY, WUQI, CHIB, ZUOJI, TOU, DUNPAI, DOULI };
    // Returns the part, which is created at the first call. All parts show the same frame as the body.
    GameClip3D& addClip3D(Slot slot);
    GameClip3D* getPart(Slot slot) const { return bodyDic_[slot]; }

    void setAction(int action, bool once = false, Callback over = {});
    void setDir(int direction);
    void setFarmeSpeed(int milliseconds);
    void setStop(bool on);  // freezes the animation and shows it in grey
    void setRGB(double r, double g, double b);
    void changeClipYing(bool on);  // shows or hides the shadow

    using GameObject3D::alpha;
    void alpha(double value) override;

    // Adds a particle effect, which isn't turned towards the player. With `under` it lies below the body.
    void addeffect(std::shared_ptr<Node3D> effect, bool under = false);
    // Adds a flat effect that faces the player like the body, in front of it or behind it.
    void addclipeff(std::shared_ptr<Node3D> effect, bool behind = false);
    // Plays an animated picture as such a flat effect. `frameTime` is in milliseconds, and a direction of -1 is none.
    GameClip3D& addEffdat(const std::string& name, bool once = true, bool behind = false, int direction = -1,
                          int frameTime = 80);
    // Shows an effect that stays until the next call with the same key replaces it. An empty id only removes the old
    // one. `x` and `y` move it away from the feet, in pixels.
    void addeffBuyName(const std::string& key, const std::string& id, bool below = false, double x = 0, double y = 0);
    void visEff(bool on);  // shows or hides all effects

    // Shows the titles above the head, the first one lowest. Each title is the name of a picture.
    void chengeTitle(const std::vector<std::string>& titles);
    // Whether a title is a plain number. The pictures of these titles are drawn a little larger than the others.
    static bool isNumber(const std::string& title);
    void setTitleVis(bool on);
    void updateTitlePos(double height);                     // moves the titles to this height above the feet, in pixels
    double titlesHeight() const { return signs_.y() / 2; }  // the height of all visible titles, in pixels
    void addSign(std::shared_ptr<Node3D> view);             // adds an icon above the titles, for example of a debuff
    double signHeight() const;  // the height of the highest such icon above the feet in pixels; 0 without icons

    // Adds an icon beside the name, or above a corpse, which has no name.
    void addMark(const std::shared_ptr<UIBase3D>& mark, double scale = 1);
    const GameObject3D& marks() const { return marks_; }

    // Adds a view in front of the body. Does nothing if it is there already.
    void addUi(std::shared_ptr<Node3D> view, double scaleY);

    bool down = false;  // lies flat on the ground, so that characters are drawn over it

private:
    void sortParts();
    void showTitles();

    // The groups of the picture, from the back to the front.
    GameObject3D& effectsBelow_;
    GameObject3D& facingPlayer_;  // contains the next two
    GameObject3D& parts_;
    GameObject3D& flatEffects_;
    GameObject3D& effects_;
    GameObject3D& overHead_;  // contains the titles and the next two
    GameObject3D& signs_;
    GameObject3D& marks_;
    std::array<GameClip3D*, DOULI + 1> bodyDic_{};                 // the parts by their slots; null for missing ones
    std::map<std::string, std::shared_ptr<Node3D>> effectsByKey_;  // from addeffBuyName
    std::vector<std::shared_ptr<GameClip2D>> titles_;
    int dir_ = 5;
    double alpha_ = 1;
    bool showsTitles_ = true;
};
