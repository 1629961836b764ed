#pragma once
#include <cstdint>
#include <string>

class Value;

// Where the pictures of a thing are: folders of models, and the names of what characters wear.
struct AnCategory {
    static constexpr const char *NPC = "npc", *MONSTER = "npc", *USER = "player", *PET = "eudemon", *EFFECT = "effect",
                                *NEIGUAN = "neiguan", *PRODUCE = "produce";

    // What a thing of this id looks like by its row: several may share one look.
    static std::string getjid(const Value& row, const std::string& id);
    static std::string getjid(int32_t cid);     // of an item; none for 0
    static std::string getWings(int32_t look);  // some are known by what is seen of them

    // Models of women have names of their own. These differ in what counts as one: each gender but 1, or only 2; and
    // clothes that only women wear are there once.
    static std::string getUserEQ(int32_t cid, int gender = 1);
    static std::string getUserShiZhuang(int32_t cid, int gender = 1) { return getUserEQ_b(getjid(cid), gender); }
    static std::string getUserCloth(int32_t cid, int gender = 1);
    // The same for the name of a model, or of an item with `isItem`.
    static std::string getUserEQ_b(const std::string& id, int gender = 1, bool isItem = false);
    static std::string getUserCloth_B(const std::string& id, int gender = 1, bool isItem = false);
};
