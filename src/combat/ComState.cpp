#include "combat/ComState.h"

#include "base/number.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/ItemUtil.h"
#include "gamedata/UrlManager.h"
#include "gamedata/UserData.h"
#include "screens/texts.h"
#include "script/Offer.h"
#include "velm/Clip.h"
#include "velm/Label.h"
#include "velm/UILoader.h"

namespace {

constexpr int32_t demonState = 27, nextVipLevelText = 114013;
constexpr double year = 31536000;  // seconds; states that last longer have no countdown

// The demon state grants a larger bonus from each of these values on.
struct DemonTier {
    int32_t firstValue;
    const char* bonus;
};
constexpr DemonTier demonTiers[] = {{75, "50%"}, {70, "45%"}, {65, "40%"}, {50, "35%"}, {45, "30%"}, {40, "25%"},
                                    {35, "20%"}, {30, "15%"}, {25, "12%"}, {20, "9%"},  {15, "6%"},  {0, "3%"}};

// The three texts that are filled into the description of the demon state; the last one is always empty. With a value
// of 40 or more the player also keeps his equipment when he dies, and the second text says so.
std::vector<std::string> getDemonsValue(double value) {
    constexpr int32_t keepsEquipmentText = 41038, keepsEquipmentFrom = 40;
    auto tier = std::ranges::find_if(demonTiers, [value](const DemonTier& row) { return value >= row.firstValue; });
    if (tier == std::end(demonTiers)) --tier;
    bool keepsEquipment = tier->firstValue >= keepsEquipmentFrom;
    return {tier->bonus, keepsEquipment ? "," + language(keepsEquipmentText) : "", ""};
}
const Offer<getDemonsValue> demonValues("UserStateUtil");
const OfferAs made(
    "ComState.new",
    [](StateVO state, bool isLarge) -> std::shared_ptr<Owner> {
        return make<ComState>(state, isLarge ? ComState::Large : ComState::Small);
    },
    false);
// Changes the state that an icon shows, and updates the icon.
void renew(ComState& icon, const std::function<void(StateVO&)>& change) {
    StateVO state = icon.stateVO();
    change(state);
    icon.upStates(state);
}
const OfferMember renewed[] = {
    {"upStates", [](ComState& icon, std::optional<StateVO> state) { icon.upStates(state.value_or(icon.stateVO())); }},
    {"initTimes",
     [](ComState& icon, int32_t seconds) {
         renew(icon, [=](StateVO& state) {
             state.leftTime = seconds;
             state.setTime = CacheTimer::time;
         });
     }},
    {"updatvalue",
     [](ComState& icon, double value, double value1, double value2) {
         renew(icon, [=](StateVO& state) {
             state.value = value;
             state.value1 = value1;
             state.value2 = value2;
         });
     }},
    {"disposeState", [](ComState& icon) { icon.removeSelf(); }},
};
const OfferProperty shownStates[] = {
    {"stateVO", &ComState::stateVO, &ComState::upStates},
    {"times", [](ComState& icon) { return std::max(0, static_cast<int32_t>(icon.stateVO().left())); }},
};

// Fills in the player's VIP level and its bonus, and adds those of the next level if there is one.
std::string vipText(const std::string& text) {
    const Value& rows = table("VIP")["vip_item"];
    auto bonusOf = [&](int64_t row) { return rows[row]["property"][3].s(); };
    int32_t level = myself().vip, highestLevel = static_cast<int32_t>(rows.size());
    if (level >= highestLevel) return fillIn(text, {std::to_string(level), bonusOf(highestLevel - 1)});
    std::string present = fillIn(text, {std::to_string(level), bonusOf(level - 1)});
    return present + language(nextVipLevelText, level + 1, bonusOf(level));
}

}  // namespace

std::string UserStateUtil::getSName(const StateVO& state) {
    std::string text = table("state")[state.id].s("des");
    if (state.id == demonState) {
        std::vector<std::string> values = getDemonsValue(state.value);
        return fillIn(text, {values[0], values[1], values[2]});
    }
    if (state.id == StateVO::VIPBUFF) return vipText(text);
    return fillIn(text, {numberText(std::trunc(state.value)), numberText(std::trunc(state.value1)),
                         std::to_string(state.leftTime)});
}

int32_t UserStateUtil::longBufId(int32_t state) {
    constexpr int32_t first = 210, last = 215, firstSource = 21000009;
    constexpr int32_t sources[] = {firstSource, 21100001, 21200001, 21300001, 21400001, 21500001};
    return state >= first && state <= last ? sources[state - first] : 0;
}

bool UserStateUtil::isRightState(int32_t state) {
    constexpr int32_t importantStates[] = {12, 19, 25, 26, 30, 33, 140, 141};
    return std::ranges::count(importantStates, state) || longBufId(state);
}

// Puts a clip into the middle of a slot that is `size` pixels wide.
static void changeColorClip(Clip& clip, double size) {
    clip.offsetX(.5);
    clip.offsetY(.5);
    clip.setPosition(size / 2, size / 2);
}
// Adds the shining frame that precious items in the bag have.
static Clip& addComStateClip(UIBase3D& icon, double size) {
    constexpr int quality = 4, pictures = 4;  // the clip has four rows and columns of pictures
    auto& frame = icon.add<Clip>();
    frame.clipX(pictures);
    frame.clipY(pictures);
    frame.skin(ItemUtil::getProColorStr(quality));
    changeColorClip(frame, size);
    frame.mouseEnabled = false;
    frame.autoPlay(true);
    return frame;
}
static const OfferAs frames[] = {
    {"ScriptViewUtil.addComStateClip",
     [](UIBase3D* icon, double size) { return icon ? &addComStateClip(*icon, size) : nullptr; }},
    {"ScriptViewUtil.changeColorClip", [](Clip* clip, double size) {
         if (clip) changeColorClip(*clip, size);
     }}};

ComState::ComState(const StateVO& state, Size size)
    : size_(size), icon_(add<UILoader>()), seconds_(add<Label>()), level_(add<Label>()) {
    constexpr int textSize = 16, lineHeight = 22, margin = 2;
    constexpr uint32_t textColour = 0x55E714;
    uirect = Rectangle{0, 0, static_cast<double>(size), static_cast<double>(size)};
    seconds_.size(textSize);
    seconds_.color(textColour);
    seconds_.setPosition(0, size - lineHeight);
    seconds_.setSize(size - margin, lineHeight);
    seconds_.align("right");
    level_.size(textSize);
    level_.color(textColour);
    level_.setPosition(margin, size - lineHeight);
    if (size == Large) addComStateClip(*this, size);
    upStates(state);
    doLoop(1000, &ComState::tick);
}

void ComState::upStates(const StateVO& state) {
    state_ = state;
    icon_.load(UrlManager::getStateImg(std::to_string(state.id)));
    icon_.setSize(size_, size_);
    int32_t valuePerLevel = table("state")[UserStateUtil::longBufId(state.id)].i("percent");
    bool hasLevel = size_ == Large && valuePerLevel;
    level_.text(hasLevel ? std::to_string(static_cast<int>(state.value1) / valuePerLevel) + "级" : "");
    tick();
}

// Called each second: updates the countdown and the tip, and lets the icon blink in the last ten seconds.
void ComState::tick() {
    constexpr double blinkTime = 10;
    double left = state_.left();
    bool isEnding = left > 0 && left <= blinkTime && state_.id != demonState;
    bool isDimmed = isEnding && static_cast<int>(left) % 2 == 0;
    alpha(isDimmed ? .5 : 1);
    bool showsSeconds = size_ == Large && left > 0 && left < year;
    seconds_.text(showsSeconds ? std::to_string(std::lround(left)) + "s" : "");
    toolTip(describe());
}

std::string ComState::describe() const {
    std::string name = UserStateUtil::getSName(state_);
    double left = state_.left();
    if (state_.id == demonState || left <= 0 || left > year) return name;
    return name + "\n" + language(Texts::timeLeft) + DateUtil::getPeriodTimes2(static_cast<int64_t>(left));
}
