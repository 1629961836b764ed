#pragma once
#include <cstdint>
#include <string>

class Value;

// Finds the files of models: the folder for each kind of thing, and the names of the models that characters wear.
struct AnCategory {
    // The names of the folders with the models: NPCs and monsters, players, pets, and so on.
    static constexpr const char *NPC = "npc", *MONSTER = "npc", *USER = "player", *PET = "eudemon", *EFFECT = "effect",
                                *NEIGUAN = "neiguan", *PRODUCE = "produce";

    // Returns the name of the model for a row of a table. If several rows share a model, its name is in the column
    // "jid". Otherwise the model has the name `id`, which is the id of the row.
    static std::string getjid(const Value& row, const std::string& id);
    // The name of an item's model; "" for the item 0.
    static std::string getjid(int32_t cid);
    // The name of the model of wings. `look` is the item, or the number that the table "wing_level" has for its look.
    static std::string getWings(int32_t look);

    // The names of models that a character of this gender (1 male, 2 female) wears. Most models exist for both genders,
    // and that for women ends with "_2".
    static std::string getUserEQ(int32_t cid, int gender = 1);
    static std::string getUserShiZhuang(int32_t cid, int gender = 1) { return getUserEQ_b(getjid(cid), gender); }
    // The name of the model of clothes for a character of this gender. Clothes that only one gender can wear have a
    // single model.
    static std::string getUserCloth(int32_t cid, int gender = 1);
    // getUserEQ_b() returns the name of the model of equipment for a character of this gender, and getUserCloth_B()
    // that of clothes. `id` is the name of the model without "_2", or with `isItem` the id of an item.
    static std::string getUserEQ_b(const std::string& id, int gender = 1, bool isItem = false);
    static std::string getUserCloth_B(const std::string& id, int gender = 1, bool isItem = false);
};
