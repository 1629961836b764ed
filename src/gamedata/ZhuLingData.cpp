#include "gamedata/ZhuLingData.h"

#include "gamedata/Definitions.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/events.h"
#include "gamedata/SequenceUtil.h"

namespace {

constexpr int32_t firstEffect = 100;  // smaller numbers are attributes. The value of an effect is its level
constexpr size_t mostLines = 20;

}  // namespace

// Removes the data of a container when the player sorts it. The stones get other slots then, and the server sends the
// data again.
ZhuLingData::ZhuLingData() { addEvent(Events::s_zhenglibag, &ZhuLingData::clearBag); }

void ZhuLingData::clearBag(int32_t container) {
    std::erase_if(zhuilingData, [=](const auto& slot) { return SequenceUtil::GetType(slot.first) == container; });
}

Html ZhuLingData::textOf(const Washed& entry, std::string_view colourOfEffects) {
    std::string value = std::to_string(entry.value);
    if (entry.part < firstEffect)
        return colored("#f9f5e0", languageList(1012482, static_cast<size_t>(entry.part)) + ":") +
               colored("#00ff00", value);
    const Value& row = table("skill_prop")[entry.part][entry.value - 1];
    if (row.isNull()) return std::to_string(entry.part) + "   " + value;
    return colored(colourOfEffects, row.s("desc"));
}

Html ZhuLingData::getZhulingTextByArr(const std::vector<Washed>& entries) {
    Html text = "";
    for (size_t i = 0; i < entries.size(); ++i) {
        bool isFirstOfTwo = entries.size() > mostLines && i % 2 == 0;
        text = text + textOf(entries[i]) + (isFirstOfTwo ? Html::of("&nbsp;&nbsp;") : Html("\n"));
    }
    return text;
}
