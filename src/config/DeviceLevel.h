#pragma once
#include <cstdint>
#include <string>

// Whether the device is a weak one (1) or a strong one (2): weak ones begin without the effects of the scenes.
struct DeviceLevel {
    struct Facts {
        std::string hardware;  // of the processor, "MT6755"
        int64_t memTotal = 0;  // kilobytes
        double AndroidVersion = 100;
    };
    static int level(const Facts& facts);
    static int level();
    // What the makers of statistics are told of the device: processor, memory, system, size of the screen.
    static std::string describe(int screenWidth, int screenHeight);

    // How strong a processor is among those of the phones; -1 for an unknown family.
    static int getHardwareLevel(const std::string& hardware);
};
