#pragma once
#include <string>

// Every address of an asset goes through this: the copy on the device stands in for it, when there is one.
struct Version {
    static std::string add(const std::string& url);
    // The end of an address, from "assets/" on; "" when it has none.
    static std::string pathOf(const std::string& url);
};
