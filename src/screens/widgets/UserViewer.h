#pragma once
#include "screens/widgets/Podium.h"

struct UsData;

// A player as he stands there, with what he wears, outside of the world.
class UserViewer : public Podium {
public:
    UserViewer();

    // Nobody leaves the circle empty. Who has no weapon may keep the one that was shown.
    void setData(const UsData* player, bool keepWeapon = false);
    void setUncovered(UsData player);  // by an outfit, which hides what he wears
    // In a robe of state in place of his clothes, and without a weapon.
    void setRobed(const UsData& player, int32_t robe);
    // By the ids of models.
    void setShowMoble(const std::string& clothes, const std::string& weapon = {}, const std::string& wings = {}) {
        show({.body = clothes, .weapon = weapon, .wings = wings});
    }
    void serCLIPScale(double scale);  // of himself, and not of the aura
    // The aura behind him.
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
