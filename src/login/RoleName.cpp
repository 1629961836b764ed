#include "login/RoleName.h"

#include "base/random.h"
#include "gamedata/ErrorUtil.h"
#include "script/Offer.h"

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

static const Offer<&RoleName::getRandomName, &RoleName::randomNanme> randomNames;
