#pragma once
#include "animations/GameClip2D.h"

struct UsData;

// A player as he stands there, with what he wears, outside of the world.
class UserViewer : public UIBase3D {
public:
    UserViewer();

    // Nobody hides the figure. With `keepWeapon` it holds what it held before, if the player holds nothing.
    void setData(const UsData* player, bool keepWeapon = false);
    void setUncovered(UsData player);  // by an outfit, which hides what he wears
    // In a robe of state in place of his clothes, and without a weapon.
    void setRobed(const UsData& player, int32_t robe);
    // By the ids of models: a fashion outfit, or clothes with a weapon.
    void setShiZhuang(const std::string& id);
    void setShowMoble(const std::string& clothes, const std::string& weapon);
    // The aura behind it.
    void showFz(bool on, const std::string& effect = {});
    void serCLIPScale(double scale);  // not of the aura

private:
    struct Model {
        std::string body, weapon, wings, shield, hat;
    };
    void show(const Model& model);

    std::shared_ptr<GameClip2D> aura_;
    UIBase3D& base_ = add<UIBase3D>();
    GameClip2D &wings_ = base_.add<GameClip2D>(), &body_ = base_.add<GameClip2D>(), &weapon_ = base_.add<GameClip2D>(),
               &shield_ = base_.add<GameClip2D>(), &hat_ = base_.add<GameClip2D>();
    Model model_;
};

// Lets a boss in a window strike when it is tapped.
void BossActionControl(GameClip2D& boss);
