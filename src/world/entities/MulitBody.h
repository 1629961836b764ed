#pragma once
#include "animations/GameClip3D.h"

class GameClip2D;
class UIBase3D;

// What one sees of a thing in the scene: its parts, which move together, with effects, titles and signs around them.
// A unit of the map is one to the side, and two in height.
class MulitBody : public GameObject3D {
public:
    MulitBody();

    enum Slot { YING, BODY, WUQI, CHIB, ZUOJI, TOU, DUNPAI, DOULI };
    // The mount's head lies over its rider. The other parts show the frame that the body shows.
    GameClip3D& addClip3D(Slot slot);
    GameClip3D* getPart(Slot slot) const { return bodyDic_[slot]; }

    void setAction(int action, bool once = false, Callback over = {});
    void setDir(int direction);
    void setFarmeSpeed(int milliseconds);
    void setStop(bool on);  // grey, and without moving
    void setRGB(double r, double g, double b);
    void changeClipYing(bool on);  // its shadow

    using GameObject3D::alpha;
    void alpha(double value) override;

    // Effects lie on the ground like the body itself; those of the second kind face the player.
    void addeffect(std::shared_ptr<Node3D> effect, bool under = false);
    void addclipeff(std::shared_ptr<Node3D> effect, bool behind = false);
    GameClip3D& addEffdat(const std::string& name, bool once = true, bool behind = false, int direction = -1,
                          int frameTime = 80);
    // One that stays until it is taken away by its key, so far from the feet. Without an id there is none.
    void addeffBuyName(const std::string& key, const std::string& id, bool below = false, double x = 0, double y = 0);
    void visEff(bool on);  // all of them

    // Above the head, in their order. Numbers are larger than names.
    void chengeTitle(const std::vector<std::string>& titles);
    void setTitleVis(bool on);
    void updateTitlePos(double height);
    double titlesHeight() const { return signs_.y() / 2; }  // of all that are shown, in pixels
    void addSign(std::shared_ptr<Node3D> view);             // above the titles
    double signHeight() const;                              // of the highest one, in pixels; 0 without any

    // Beside its name, or over a corpse in its place: they rise with it.
    void addMark(const std::shared_ptr<UIBase3D>& mark, double scale = 1);
    const GameObject3D& marks() const { return marks_; }

    void addUi(std::shared_ptr<Node3D> view, double scaleY);

    bool down = false;  // lies on the ground, under whoever stands there

private:
    void changeBodychild();
    void showTitles();

    GameObject3D &eff3D0_, &turned_, &parts_, &eff2d_, &eff3D_, &overHead_, &signs_, &marks_;
    std::array<GameClip3D*, DOULI + 1> bodyDic_{};
    std::map<std::string, std::shared_ptr<Node3D>> datEff_;
    std::vector<std::shared_ptr<GameClip2D>> titles_;
    int dir_ = 5;
    double alpha_ = 1;
    bool showsTitles_ = true;
};
