#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

// What the device says of itself. Answers that it doesn't give are "" or 0.
struct DeviceUtils {
    // Names this installation at the game's servers. Made once by chance and kept: nothing of the hardware is in it.
    static std::string getUDID();
    static std::string getModel();
    static std::string getOsType();
    static std::string getOsVersion();
    static std::string getHardware();  // of the processor
    static int64_t getMemTotal();      // kilobytes
    static int64_t getMemUsed();       // bytes that the game holds
    static int getCores();
    static std::string getNetworkType();            // "wifi", "mobile" or "cable"; "" without a network
    static std::string getMac();                    // of the network that leads out; "不支持" without an address
    static std::vector<std::string> getDebugIPs();  // addresses of this machine, the highest first
    static std::string getOperator() { return ""; }
    static bool isSimulator() { return false; }
    static int getScreenDots();               // an inch
    static std::string getMetris();           // of the display: "1280x720x96"
    static int64_t getTime();                 // its clock, in seconds since 1970
    static int getBangHeight() { return 0; }  // of a notch in the screen

    // Opens a web page outside the game. Other addresses are refused.
    static bool openURL(const std::string& url);
    // In place of a dialog: saves in the folder "saved" of the storage, under a plain name. Gives the path, "" when
    // that failed.
    static std::string saveFile(const std::string& name, std::string_view bytes);
};
