#pragma once
#include "screens/widgets/Podium.h"

struct UsData;

// Shows the figure of a player with his equipment in a window.
class UserViewer : public Podium {
public:
    UserViewer();

    // Null shows an empty circle. With `keepWeapon` a player without a weapon is shown with the previous one.
    void setData(const UsData* player, bool keepWeapon = false);
    void setUncovered(UsData player);  // without the outfit, which hides the equipment
    // Shows the player in a robe in place of his clothes, and without a weapon. `robe` is its catalogue id.
    void setRobed(const UsData& player, int32_t robe);
    // Shows a figure by the names of its models.
    void setShowMoble(const std::string& clothes, const std::string& weapon = {}, const std::string& wings = {}) {
        show({.body = clothes, .weapon = weapon, .wings = wings});
    }
    void serCLIPScale(double scale);  // scales the figure, but not its aura
    // Shows or removes an effect behind the figure.
    void showFz(bool on, const std::string& effect = {});

private:
    struct Model {
        std::string body, weapon, wings, shield, hat;
    };
    void show(const Model& model, bool keepWeapon = false);

    std::shared_ptr<GameClip2D> aura_;
    GameClip2D &wings_ = feet_.add<GameClip2D>(), &weapon_ = feet_.add<GameClip2D>(),
               &shield_ = feet_.add<GameClip2D>(), &hat_ = feet_.add<GameClip2D>();
};
