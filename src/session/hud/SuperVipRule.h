#pragma once
#include "base/number.h"
#include "base/text.h"
#include "config/MobileConfig.h"
#include "gamedata/Definitions.h"
#include "gamedata/GameStatic.h"
#include "script/session.h"

#include <optional>

// The offer for players who have bought many ingots: a personal customer service (超级VIP). Each channel that sells the
// game has a rule of its own.
struct SuperVipRule {
    int32_t least;        // the ingots that a player must have bought
    std::string picture;  // shown in the window of the offer

    // The rule of the present channel; empty if it has no such offer. The table has them as "channel|ingots|picture",
    // with commas between them.
    static std::optional<SuperVipRule> current() {
        std::string rules = table("fight_sundry")["22"].s();
        for (std::string_view rule : split(rules, ',')) {
            auto fields = split(rule, '|');
            if (fields.size() != 3) continue;
            int32_t channel = toInt(toNumber(fields[0])), ingots = toInt(toNumber(fields[1]));
            if (channel == MobileConfig::config.i("pid")) return SuperVipRule{ingots, std::string(fields[2])};
        }
        return {};
    }
    // True if the player has bought enough for the offer.
    static bool isReached() {
        auto rule = current();
        return rule && session<GameStatic>().chongzhiNum >= rule->least;
    }
};
