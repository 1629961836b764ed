#pragma once
#include "gamedata/Definitions.h"
#include "net/BaseControl.h"
#include "script/session.h"

// What kernels of beasts that a character has eaten have left in him. Each kind of them feeds one attribute, up to a
// limit that rises with his rebirths.
struct BeastSoulControl : BaseControl {
    static constexpr int attributes = 5;
    // What feeds an attribute, and by how much.
    struct Kernel {
        int32_t cid, attribute, value;
        bool operator==(const Kernel&) const = default;
    };

    BeastSoulControl();
    void start() override { con.Send(101109); }

    static const Value& rowOf(int32_t attribute) { return table("yuanshen")[attribute + 1]; }
    static int32_t idOf(int32_t attribute);  // among all attributes of the game
    static std::string nameOf(int32_t attribute);
    static const std::vector<Kernel>& kernels();
    static int32_t limitOf(int32_t attribute);  // 0 is none

    int32_t valueOf(int32_t attribute) const;
    bool isFull(int32_t attribute) const;
    bool canUse(const Kernel& kernel) const;
    bool isLianJinGan() const;

private:
    std::vector<int32_t> lianjinValue_;
};
