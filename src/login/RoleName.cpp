#include "login/RoleName.h"

#include "base/random.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/FilterText.h"
#include "script/Offer.h"
#include "velm/TextInput.h"
#include "velm/UIMouseMgr.h"

namespace {

std::string partOf(int32_t list) {
    std::string all = replaceAll(language(list), "\"", "");
    auto parts = split(all, ',');
    return std::string(parts[std::min(static_cast<size_t>(chance() * parts.size()), parts.size() - 1)]);
}

}  // namespace

std::string RoleName::getRandomName(int32_t sex) {
    return sex == 1 ? partOf(20008) + partOf(20009) : partOf(20010) + partOf(20011);
}

std::string RoleName::randomNanme() { return getRandomName(chance() < .5f ? 1 : 2); }

NameField::NameField(TextInput& field) : field_(field) {
    field.addEventListener(UIEvent::focusIn, then([this] {
                               if (field_.text() == proposal_) field_.text("");
                           }));
    field.addEventListener(UIEvent::focusOut, then(&NameField::restore));
}

// Not before the tap is over that has left the field: it may be for the button that takes the name.
void NameField::restore() {
    constexpr int again = 100;
    if (UIMouseMgr::isTouched()) return doOnce(again, &NameField::restore);
    if (field_.text().empty() && TextInput::focused() != &field_) field_.text(proposal_);
}

bool NameField::isTyped() const { return !field_.text().empty() && field_.text() != proposal_; }

void NameField::propose(int32_t sex) {
    constexpr int draws = 50;
    proposal_.clear();
    for (int i = 0; i < draws && proposal_.empty(); ++i)
        if (std::string name = RoleName::getRandomName(sex); !FilterText::validate(name)) proposal_ = name;
    field_.text(proposal_);
}

static const Offer<&RoleName::getRandomName, &RoleName::randomNanme> randomNames;
