#include "config/DeviceLevel.h"

#include "base/maps.h"
#include "base/number.h"
#include "base/text.h"
#include "platform/DeviceUtils.h"

#include <span>

namespace {

// A processor: its number within its family, and its speed from 1 to 60. The lists of the families are sorted, slow
// processors first.
struct Model {
    int number, level;
};
constexpr Model exynos[] = {{3100, 7},  {3475, 9},  {4210, 12}, {4412, 18}, {5250, 19}, {5260, 22},
                            {5410, 24}, {5420, 25}, {5422, 26}, {5430, 27}, {5800, 28}, {5433, 31},
                            {7580, 32}, {7870, 33}, {8890, 50}, {8895, 56}, {9810, 57}};
constexpr Model msm[] = {{8920, 30}};
constexpr Model mt[] = {{6516, 1},  {6573, 2},  {6515, 8},  {6577, 11}, {6589, 14}, {6582, 21}, {6592, 23},
                        {6595, 24}, {6735, 28}, {6739, 29}, {6750, 30}, {6753, 31}, {6755, 37}, {6795, 39}};
constexpr Model p[] = {{10, 38}}, x[] = {{10, 40}}, hi[] = {{6210, 26}, {6215, 36}}, placeholder[] = {{10000, 1}};
constexpr Model kirin[] = {{910, 22}, {920, 23}, {925, 24}, {928, 25}, {930, 38}, {935, 40},
                           {950, 48}, {955, 49}, {960, 54}, {970, 57}, {980, 60}};

const std::map<std::string, std::span<const Model>> families = {
    {"exynos", exynos}, {"msm", msm},     {"mt", mt}, {"p", p},
    {"x", x},           {"kirin", kirin}, {"hi", hi}, {"placeholder", placeholder}};

bool isDigit(char c) { return c >= '0' && c <= '9'; }

// Splits the name of a processor into its family, in lower case, and its number: "Hisilicon Kirin 970" gives "kirin"
// and 970, "MT6755" gives "mt" and 6755. The family is the word in front of the first digits.
std::pair<std::string, int> readModel(const std::string& hardware) {
    for (size_t digit = 1; digit < hardware.size(); ++digit) {
        if (!isDigit(hardware[digit])) continue;
        size_t wordEnd = hardware.find_last_not_of(' ', digit - 1) + 1;
        if (!wordEnd) continue;  // there are only blanks in front of the digit
        size_t wordBegin = hardware.find_last_of(' ', wordEnd - 1) + 1;
        std::string family = toLower(hardware.substr(wordBegin, wordEnd - wordBegin));
        return {family, toInt(toNumber(hardware.substr(digit)))};
    }
    return {};
}

}  // namespace

int DeviceLevel::getHardwareLevel(const std::string& hardware) {
    auto [family, number] = readModel(hardware);
    const auto& models = valueIn(families, family);
    int level = -1;
    // A processor gets the level of the next lower model in the list, or that of the lowest one.
    for (auto model = models.rbegin(); model != models.rend(); ++model) {
        level = model->level;
        if (model->number < number) break;
    }
    return level;
}

int DeviceLevel::level(const Facts& facts) {
    constexpr int slow = 1, fast = 2;
    constexpr int64_t twoGigabytes = 2 << 20;  // in kilobytes
    bool hasLittleMemory = facts.memTotal && facts.memTotal <= twoGigabytes;
    if (hasLittleMemory || facts.hardware == "placeholder" || facts.AndroidVersion <= 5) return slow;

    // Android 6 runs on slow and fast phones, so there the processor decides.
    if (facts.AndroidVersion != 6 || facts.hardware.empty()) return fast;
    constexpr int slowestFast = 25;
    int processor = getHardwareLevel(facts.hardware);
    return processor == -1 || processor >= slowestFast ? fast : slow;
}

int DeviceLevel::level() { return level({DeviceUtils::getHardware(), DeviceUtils::getMemTotal()}); }

// Returns a line such as "MT6755,2.8,Android 9,1920,1080": processor, gigabytes of memory, operating system and screen
// size. What is unknown is left out.
std::string DeviceLevel::describe(int screenWidth, int screenHeight) {
    double gigabytes = double(DeviceUtils::getMemTotal()) / (1 << 20);
    std::string memory = gigabytes ? numberText(std::round(gigabytes * 10) / 10) : "";
    std::string system = DeviceUtils::getOsType() + " " + DeviceUtils::getOsVersion();
    std::string description;
    for (const std::string& part :
         {DeviceUtils::getHardware(), memory, system, std::to_string(screenWidth), std::to_string(screenHeight)}) {
        if (part.empty()) continue;  // unknown
        if (!description.empty()) description += ",";
        description += part;
    }
    return description;
}
