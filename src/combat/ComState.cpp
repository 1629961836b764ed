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

constexpr int32_t demon = 27, nextLevel = 114013;
constexpr double year = 31536000;

// The bonus of the demon state rises in steps.
struct Tier {
    int32_t least;
    const char* bonus;
};
constexpr Tier tiers[] = {{75, "50%"}, {70, "45%"}, {65, "40%"}, {50, "35%"}, {45, "30%"}, {40, "25%"},
                          {35, "20%"}, {30, "15%"}, {25, "12%"}, {20, "9%"},  {15, "6%"},  {0, "3%"}};

std::vector<std::string> getDemonsValue(double value) {
    constexpr int32_t nothingDropsText = 41038, fromHereOn = 40;
    auto tier = std::ranges::find_if(tiers, [value](const Tier& one) { return value >= one.least; });
    if (tier == std::end(tiers)) --tier;
    return {tier->bonus, tier->least >= fromHereOn ? "," + language(nothingDropsText) : "", ""};
}
const Offer<getDemonsValue> demonValues("UserStateUtil");
const OfferAs made(
    "ComState.new",
    [](StateVO state, bool isLarge) -> std::shared_ptr<Owner> {
        return make<ComState>(state, isLarge ? ComState::Large : ComState::Small);
    },
    false);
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

std::string vipText(const std::string& text) {
    const Value& rows = table("VIP")["vip_item"];
    auto bonus = [&](int64_t level) { return rows[level]["property"][3].s(); };
    int32_t level = myself().vip, last = static_cast<int32_t>(rows.size());
    if (level >= last) return fillIn(text, {std::to_string(level), bonus(last - 1)});
    return fillIn(text, {std::to_string(level), bonus(level - 1)}) + language(nextLevel, level + 1, bonus(level));
}

}  // namespace

std::string UserStateUtil::getSName(const StateVO& state) {
    std::string text = table("state")[state.id].s("des");
    if (state.id == demon) {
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
    constexpr int32_t shown[] = {12, 19, 25, 26, 30, 33, 140, 141};
    return std::ranges::count(shown, state) || longBufId(state);
}

// In the middle of a slot.
static void changeColorClip(Clip& clip, double size) {
    clip.offsetX(.5);
    clip.offsetY(.5);
    clip.setPosition(size / 2, size / 2);
}
// As precious things in the bag have it.
static Clip& addComStateClip(UIBase3D& icon, double size) {
    constexpr int quality = 4, pictures = 4;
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
    uirect = Rectangle{0, 0, static_cast<double>(size), static_cast<double>(size)};
    seconds_.size(16);
    seconds_.color(0x55E714);
    seconds_.setPosition(0, size - 22);
    seconds_.setSize(size - 2, 22);
    seconds_.align("right");
    level_.size(16);
    level_.color(0x55E714);
    level_.setPosition(2, size - 22);
    if (size == Large) addComStateClip(*this, size);
    upStates(state);
    doLoop(1000, &ComState::tick);
}

void ComState::upStates(const StateVO& state) {
    state_ = state;
    icon_.load(UrlManager::getStateImg(std::to_string(state.id)));
    icon_.setSize(size_, size_);
    int32_t each = table("state")[UserStateUtil::longBufId(state.id)].i("percent");
    level_.text(size_ == Large && each ? std::to_string(static_cast<int>(state.value1) / each) + "级" : "");
    tick();
}

void ComState::tick() {
    constexpr double soon = 10;
    double left = state_.left();
    bool isEnding = left > 0 && left <= soon && state_.id != demon;
    alpha(isEnding && static_cast<int>(left) % 2 == 0 ? .5 : 1);
    seconds_.text(size_ == Large && left > 0 && left < year ? std::to_string(std::lround(left)) + "s" : "");
    toolTip(describe());
}

std::string ComState::describe() const {
    std::string name = UserStateUtil::getSName(state_);
    double left = state_.left();
    if (state_.id == demon || left <= 0 || left > year) return name;
    return name + "\n" + language(Texts::timeLeft) + DateUtil::getPeriodTimes2(static_cast<int64_t>(left));
}
