#pragma once
#include "base/owner.h"

#include <cstdint>
#include <string>

class TextInput;

// Makes random names for new characters. Each name consists of two parts, which are taken from lists in the game's
// texts.
struct RoleName {
    static std::string getRandomName(int32_t sex);  // 1 male, 2 female
    static std::string randomNanme();               // for any sex
};

// Puts a random name into the input field for a character's name. The random name disappears when the player begins to
// type in the field, and returns if he leaves the field empty.
class NameField : public Owner {
public:
    explicit NameField(TextInput& field);
    void propose(int32_t sex);  // 1 male, 2 female
    bool isTyped() const;       // whether the player has typed a name himself

private:
    void restore();

    TextInput& field_;
    std::string proposal_;
};
