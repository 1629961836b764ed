#include "login/RoleName.h"

#include "base/random.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/FilterText.h"
#include "script/Offer.h"
#include "velm/TextInput.h"
#include "velm/UIMouseMgr.h"

namespace {

// Texts that contain lists of names, such as: "张","李","王".
constexpr int32_t maleFirstParts = 20008, maleSecondParts = 20009;
constexpr int32_t femaleFirstParts = 20010, femaleSecondParts = 20011;

// Returns a random entry of the list in this text.
std::string randomPart(int32_t text) {
    std::string list = replaceAll(language(text), "\"", "");
    auto parts = split(list, ',');
    auto index = static_cast<size_t>(chance() * parts.size());
    return std::string(parts[std::min(index, parts.size() - 1)]);
}

}  // namespace

std::string RoleName::getRandomName(int32_t sex) {
    constexpr int32_t male = 1;
    if (sex == male) return randomPart(maleFirstParts) + randomPart(maleSecondParts);
    return randomPart(femaleFirstParts) + randomPart(femaleSecondParts);
}

std::string RoleName::randomNanme() { return getRandomName(chance() < .5f ? 1 : 2); }

NameField::NameField(TextInput& field) : field_(field) {
    field.addEventListener(UIEvent::focusIn, then([this] {
                               if (field_.text() == proposal_) field_.text("");
                           }));
    field.addEventListener(UIEvent::focusOut, then(&NameField::restore));
}

// Puts the random name back if the player has left the field empty. If he is still tapping something, it waits for the
// end of the tap: he may be tapping the button that creates the character, and mustn't get a name that he hasn't seen.
void NameField::restore() {
    constexpr int retryDelay = 100;  // milliseconds
    if (UIMouseMgr::isTouched()) return doOnce(retryDelay, &NameField::restore);
    if (field_.text().empty() && TextInput::focused() != &field_) field_.text(proposal_);
}

bool NameField::isTyped() const { return !field_.text().empty() && field_.text() != proposal_; }

void NameField::propose(int32_t sex) {
    // Tries several names, because a random one can contain a forbidden word.
    constexpr int maxTries = 50;
    proposal_.clear();
    for (int i = 0; i < maxTries && proposal_.empty(); ++i) {
        std::string name = RoleName::getRandomName(sex);
        bool isForbidden = FilterText::validate(name);
        if (!isForbidden) proposal_ = name;
    }
    field_.text(proposal_);
}

static const Offer<&RoleName::getRandomName, &RoleName::randomNanme> randomNames;
