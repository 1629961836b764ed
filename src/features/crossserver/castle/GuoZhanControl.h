#pragma once
#include "features/crossserver/castle/messages.h"
#include "net/BaseControl.h"

#include <optional>

// The war of leagues, whose servers share ten maps (MapUtil::isGuoZhan) and another castle of this name.
class GuoZhanControl : public BaseControl {
public:
    GuoZhanControl();

    int32_t openTime = 0, lianFuTime = 0;
    std::vector<int32_t> servers;
    std::optional<GuoZhanTVKVO> tolvekvo;  // who holds the castle
};
