#pragma once
#include "features/items/bag/messages.h"
#include "net/Message.h"

#include <cstdint>
#include <string>

struct TradePartner {
    int64_t id = 0;
    std::string name;
};
inline constexpr Push<void(TradePartner)> tradeRequested{800108};  // another player asks for a trade, see answerTrade

struct TradeMoney {  // the money that the partner offers
    int32_t coins = 0, ingots = 0;
};
inline constexpr Push<void(TradeMoney)> newTradeMoney{800104};

// Whether a request for a trade was accepted. The player who was asked sends answerTrade, and gets a TradeAnswer back.
// The player who has asked gets one as tradeAnswered. In both cases `partner` is the other player.
struct TradeAnswer {
    int32_t refused = 0;
    TradePartner partner;
};
inline constexpr Command<TradeAnswer(int32_t refused)> answerTrade{100401};
inline constexpr Push<void(TradeAnswer)> tradeAnswered{800101};

inline constexpr Command<void(SlotCount)> offerInTrade{100402};
inline constexpr Push<void()> tradeLocked{800105};  // the partner has agreed
inline constexpr Push<void()> tradeCancelled{800106};
inline constexpr Push<void()> tradeCompleted{800107};
