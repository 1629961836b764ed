#pragma once
#include "base/Hook.h"
#include "world/entities/Animal.h"

class Image3D;
class TejieEff;

// A player's character. The player's own one derives from it.
class User : public Animal {
public:
    explicit User(std::shared_ptr<UsData> data);

    UsData& usData() const { return static_cast<UsData&>(data()); }

    void LoadBody() override;
    // Shows what the record says that he wears.
    void updataequips();
    // Mounts, or with 0 dismounts.
    void addZuoqi(int32_t id);
    // With a pickaxe in his hands.
    void wakuang(bool on);
    void upDateBaitan();
    void upDateTitle();
    void isShowChenghao(bool on);  // his titles; there are none where sides fight
    void IsShowChibang(bool on);   // his wings
    // For whom he fights, or how he does in the season.
    void showMarks() override;
    // What circles beside him: his divine weapon, and a ring that stuns. Who keeps the record of weapons knows their
    // effects.
    void showBeams();
    static inline Hook<std::string(int32_t weapon)> beamOf{"beamOf"};

    void setAction(int action, bool once = false, Callback over = {}) override;
    double getheady() const override { return y() - outline.height - 15; }
    void showname(bool) override { sprite.ShowName(true); }
    bool isWanted() const override;

    // A finger has chosen a thing. Only the player's own character does something about it.
    virtual void clickThing(Thing& /*thing*/) {}

    void removed() override;

    double celebratedAt = -1e9;  // his last level; several in a row shine once

protected:
    void onEnterView() override;
    void showWanted() override;
    int shownAction(int action) const override;

private:
    void wear(MulitBody::Slot slot, const std::string& model);
    std::string bodyModel() const;
    std::string weaponModel() const;
    bool isRiding() const { return usData().mountsid > 0 && changeId.empty(); }
    bool isBare() const;
    std::string badge() const;
    void changeHeadPos();

    bool wakuang_ = false;
    std::shared_ptr<Image3D> baiTanImage_;
    std::shared_ptr<GameClip3D> badge_;
    std::shared_ptr<TejieEff> beams_[2];
};
