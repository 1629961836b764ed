#pragma once
#include "base/Hook.h"
#include "world/entities/Animal.h"

class User;

// A summoned creature, or a hero who looks like a player. It walks as the server says.
class Pet : public Animal {
public:
    explicit Pet(std::shared_ptr<PetData> data);

    PetData& petData() const { return static_cast<PetData&>(data()); }
    User* owner() const;  // nothing while he isn't here
    bool isOwn() const;

    // What a hero wears who has no fashion, by his wings, his gender and his class. The heroes' manager knows it.
    struct Look {
        int32_t yifu, wuqi;
    };
    static inline Hook<Look(int32_t wings, int32_t gender, int32_t faction)> pethudun{"pethudun"};

    void LoadBody() override;
    void showname(bool on) override;
    bool isWanted() const override;
    double getheady() const override { return y() - 110; }
    bool hoverTest(MapPoint) const override { return false; }
    void herolvlup();

protected:
    void onEnterView() override;
    void showWanted() override;
    int shownAction(int action) const override;

private:
    bool isHero() const { return petData().PetType == PetData::Type_zhanshen; }
};
