#pragma once
#include <cstdint>
#include <string>

struct PropsVO;

// Whether the player may wear and use things.
struct ItemUtil {
    // True when it does NOT suit his class and gender. The class is the one he had from the start, or his second one.
    static bool isEqupetJop(const PropsVO& item, bool second = false);
    static bool isItemJopOrSex(const std::string& cid);  // the same by its row; true without one
    static bool isEqupetSex(const PropsVO& item);        // true when it is for the other gender
    // Whether he has the level for it.
    static bool canUse(const std::string& cid);

    // The skin of the frame around an item of a quality; none for 0.
    static std::string getProColorStr(int32_t quality);
};
