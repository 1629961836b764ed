#pragma once
#include "world/entities/Animal.h"
#include "world/events.h"

// Somebody who walks behind the player, and of whom only this client knows: a task has brought him.
class ClinetAnimal : public Animal {
public:
    // `Index` is his place among those who follow.
    ClinetAnimal(std::shared_ptr<AnData> data, size_t Index);

    void showname(bool) override { sprite.ShowName(true); }
    bool hoverTest(MapPoint) const override { return false; }

protected:
    void onEnterView() override;

private:
    void follow();
    void standBy();

    const size_t Index_;
    bool isNew_ = true;
};

// All of them. They come along into every scene.
class ClientPets : public Owner {
public:
    ClientPets() { addEvent(Events::changemapmoster, &ClientPets::comeAlong); }
    void addClientAnimal(int32_t cid);
    void removeClientAnimal();  // for good
    // Of somebody whom no server knows.
    std::shared_ptr<AnData> record(int32_t cid, Cell cell, AnKind::Kind kind = AnKind::C_PET);

private:
    void comeAlong();

    std::vector<int32_t> AnimalArr_;  // by their rows
    int64_t lastId_ = 10000;          // those of the server are larger
};
