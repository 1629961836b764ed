#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

// Information about the device. A function returns "" or 0 if the device doesn't tell it.
struct DeviceUtils {
    // An id by which the game's servers recognise this installation. It is a random number that is made once and
    // stored. It contains nothing about the hardware.
    static std::string getUDID();
    static std::string getModel();
    static std::string getOsType();
    static std::string getOsVersion();
    static std::string getHardware();  // the model of the processor
    static int64_t getMemTotal();      // the device's memory in kilobytes
    static int64_t getMemUsed();       // the memory that the game uses, in bytes
    static int getCores();
    static std::string getNetworkType();            // "wifi", "mobile" or "cable"; "" without a network
    static std::string getMac();                    // the MAC address of the network; "不支持" if there is none
    static std::vector<std::string> getDebugIPs();  // the IPv4 addresses of this device, in descending order
    static std::string getOperator() { return ""; }
    static bool isSimulator() { return false; }
    static int getScreenDots();               // the dots per inch of the display
    static std::string getMetris();           // width, height and dots per inch of the display: "1280x720x96"
    static int64_t getTime();                 // the device's clock in seconds since 1970
    static int getBangHeight() { return 0; }  // the height of the notch in the screen

    // Opens a web page in the browser. Returns false if that fails, or if the address isn't a web page.
    static bool openURL(const std::string& url);
    // Saves a file in the folder "saved" of the game's storage, without asking the player where to save it. Returns the
    // path, or "" if the file can't be written or the name contains more than a plain file name.
    static std::string saveFile(const std::string& name, std::string_view bytes);
};
