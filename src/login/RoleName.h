#pragma once
#include "base/owner.h"

#include <cstdint>
#include <string>

class TextInput;

// Names for new characters, put together by chance from the two parts that the texts of the game offer.
struct RoleName {
    static std::string getRandomName(int32_t sex);  // 1 male, 2 female
    static std::string randomNanme();
};

// A field for the name of a character, with such a name as a proposal. Whoever types another one needn't delete it, and
// when he types nothing it comes back.
class NameField : public Owner {
public:
    explicit NameField(TextInput& field);
    void propose(int32_t sex);
    bool isTyped() const;  // it is the player's own

private:
    void restore();

    TextInput& field_;
    std::string proposal_;
};
