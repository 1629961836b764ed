#pragma once
#include "world/entities/Animal.h"
#include "world/events.h"

// A companion who walks behind the player during a task. Only this client knows him; the server and other players
// don't.
class ClinetAnimal : public Animal {
public:
    // `Index` is the companion's number among the player's companions, from 0. It decides where he walks.
    ClinetAnimal(std::shared_ptr<AnData> data, size_t Index);

    void showname(bool) override { sprite.ShowName(true); }
    bool hoverTest(MapPoint) const override { return false; }

protected:
    void onEnterView() override;

private:
    void follow();
    void standBy();

    const size_t Index_;
    bool isNew_ = true;  // he hasn't been in view yet
};

// The companions whom the player's tasks have brought. They follow him into every scene.
class ClientPets : public Owner {
public:
    ClientPets() { addEvent(Events::changemapmoster, &ClientPets::comeAlong); }
    void addClientAnimal(int32_t cid);
    void removeClientAnimal();  // sends all companions away
    // Creates the record of a character that only this client knows. `cid` is the id of its row in the table "robot".
    std::shared_ptr<AnData> record(int32_t cid, Cell cell, AnKind::Kind kind = AnKind::C_PET);

private:
    void comeAlong();

    std::vector<int32_t> AnimalArr_;  // the rows of the companions
    int64_t lastId_ = 10000;          // the id given last. The ids that the server gives are larger
};
