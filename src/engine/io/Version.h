#pragma once
#include <string>

struct Version {
    // Returns the path of the asset's copy on the device, or the address itself if there is no copy.
    static std::string add(const std::string& url);
    // The part of an address from "assets/" on. Empty if the address has no such part.
    static std::string pathOf(const std::string& url);
};
