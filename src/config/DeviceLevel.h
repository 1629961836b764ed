#pragma once
#include <cstdint>
#include <string>

// Tells slow devices (level 1) from fast ones (level 2). On a slow device the visual effects of the scenes are off
// until the player turns them on.
struct DeviceLevel {
    struct Facts {
        std::string hardware;         // the name of the processor, such as "MT6755"
        int64_t memTotal = 0;         // in kilobytes; 0 if unknown
        double AndroidVersion = 100;  // 100 on other systems
    };
    static int level(const Facts& facts);
    static int level();  // of this device
    // Processor, memory, operating system and screen size, separated by commas. For the operators' statistics.
    static std::string describe(int screenWidth, int screenHeight);

    // The speed of a phone's processor as a number from 1 to 60; -1 if its family is unknown.
    static int getHardwareLevel(const std::string& hardware);
};
