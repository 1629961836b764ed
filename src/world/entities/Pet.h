#pragma once
#include "base/Hook.h"
#include "world/entities/Animal.h"

class User;

// A companion of a player: a creature that he has summoned, or a hero, who looks like a player. The server moves it.
class Pet : public Animal {
public:
    explicit Pet(std::shared_ptr<PetData> data);

    PetData& petData() const { return static_cast<PetData&>(data()); }
    User* owner() const;  // null while the owner isn't in the scene
    bool isOwn() const;   // whether it belongs to the player of this client

    // The ids of the clothes and the weapon that a hero is shown with while he wears no fashion. They depend on his
    // wings, his gender and his class.
    struct Look {
        int32_t yifu, wuqi;
    };
    static inline Hook<Look(int32_t wings, int32_t gender, int32_t faction)> pethudun{"pethudun"};

    void LoadBody() override;
    void showname(bool on) override;
    bool isWanted() const override;
    double getheady() const override { return y() - 110; }
    bool hoverTest(MapPoint) const override { return false; }
    void herolvlup();  // shows that the hero has reached another level

protected:
    void onEnterView() override;
    void showWanted() override;
    int shownAction(int action) const override;

private:
    bool isHero() const { return petData().PetType == PetData::Type_zhanshen; }
};
