#pragma once
#include <cstdint>

// Something that the player has missed yesterday, and can retrieve today.
struct Retrievable {
    // From this number on `num` means that the player has retrieved it. The rest of the division is then the Mode.
    static constexpr int32_t retrieved = 10000;
    enum Mode : int32_t { Ingots = 1, Free };

    int32_t id = 0;      // the row of the table "back"
    int32_t num = 0;     // how often the player could have done it yesterday, and hasn't
    int32_t taskid = 0;  // 0 unless it is a task
    bool isOpen() const { return num > 0 && num < retrieved; }  // the player can still retrieve it
};
struct Retrieved {
    int32_t id = 0, num = 0;
};
