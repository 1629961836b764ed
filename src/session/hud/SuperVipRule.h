#pragma once
#include "base/number.h"
#include "base/text.h"
#include "config/MobileConfig.h"
#include "gamedata/Definitions.h"
#include "gamedata/GameStatic.h"
#include "script/session.h"

#include <optional>

// What the operator offers to those who buy a lot: from how many ingots on, and its picture.
struct SuperVipRule {
    int32_t least;
    std::string picture;

    static std::optional<SuperVipRule> current() {
        std::string rules = table("fight_sundry")["22"].s();
        for (std::string_view rule : split(rules, ',')) {
            auto fields = split(rule, '|');
            if (fields.size() == 3 && toInt(toNumber(fields[0])) == MobileConfig::config.i("pid"))
                return SuperVipRule{toInt(toNumber(fields[1])), std::string(fields[2])};
        }
        return {};
    }
    static bool isReached() {
        auto rule = current();
        return rule && session<GameStatic>().chongzhiNum >= rule->least;
    }
};
