#pragma once
#include "base/Hook.h"
#include "world/entities/Animal.h"

class Image3D;
class TejieEff;

// The character of a player. The class of the player's own character derives from it.
class User : public Animal {
public:
    explicit User(std::shared_ptr<UsData> data);

    UsData& usData() const { return static_cast<UsData&>(data()); }

    void LoadBody() override;
    // Loads the pictures of the equipment that the record lists.
    void updataequips();
    // Lets the player ride the mount with this id. 0 lets him dismount.
    void addZuoqi(int32_t id);
    void wakuang(bool on);  // starts or ends mining (挖矿), with a pickaxe in place of the weapon
    void upDateBaitan();    // shows the market stall (摆摊), if the player has one
    void upDateTitle();     // shows the titles that the record lists
    // Show or hide the titles and the wings. In the battles of the guild city and against the zombies titles stay
    // hidden.
    void isShowChenghao(bool on);
    void IsShowChibang(bool on);
    // Shows the badge beside the character: the camp for which the player fights, or his rank in the season.
    void showMarks() override;
    // Shows the effects that circle beside the player: his divine weapon and his paralysing ring.
    void showBeams();
    // Returns the name of the effect of a divine weapon.
    static inline Hook<std::string(int32_t weapon)> beamOf{"beamOf"};

    void setAction(int action, bool once = false, Callback over = {}) override;
    double getheady() const override { return y() - outline.height - 15; }
    void showname(bool) override { sprite.ShowName(true); }
    bool isWanted() const override;

    // The player has tapped a thing. Only his own character reacts.
    virtual void clickThing(Thing& /*thing*/) {}

    void removed() override;

    // When the effect of a new level was shown last. Several levels that are reached at once show it only once.
    double celebratedAt = -1e9;

protected:
    void onEnterView() override;
    void showWanted() override;
    int shownAction(int action) const override;

private:
    void wear(MulitBody::Slot slot, const std::string& model);
    std::string bodyModel() const;
    std::string weaponModel() const;
    bool isRiding() const { return usData().mountsid > 0 && changeId.empty(); }
    bool hidesEquipment() const;
    std::string badge() const;  // the name of the badge's picture; empty without one
    void changeHeadPos();

    bool isMining_ = false;
    std::shared_ptr<Image3D> stall_;
    std::shared_ptr<GameClip3D> badge_;
    std::shared_ptr<TejieEff> beams_[2];
};
