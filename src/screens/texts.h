#pragma once
#include <cstdint>

// Numbers of the texts that many windows show.
namespace Texts {
constexpr int32_t level = 10006, noneLeft = 10024, askToBuy = 10039, noneLeftToday = 10162, claim = 20025,
                  rises = 20059, askToInvest = 20085, howToGet = 21477, isFree = 190019, askToRefresh = 215356,
                  needsPrivilege = 215524;
}
