#pragma once
#include "base/Hook.h"
#include "base/order.h"

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

struct DragVO;
struct FriendVO;
struct ShopVo;

// Whether a piece of equipment is better than the one that the player wears in its place.
enum class Better : uint8_t {
    None,
    Now,
    OtherClass  // only when the player uses another of his classes
};

// Functions that the common parts of the screens call, but which are implemented by the world or by a feature. The
// feature enters its implementation in its own file:
//   const Answer tips(Hooks::showTips, [](const Hooks::Item& item, bool buttons, const std::string& from) { ... });
struct Hooks {
    using Item = std::shared_ptr<const DragVO>;

    // Plays the voice that introduces a panel.
    static inline Hook<void(const std::string& key)> playPanelVoice{"playPanelVoice"};

    // Whether the player can already open the panel of an activity: its button must have appeared on the main screen.
    // Always true for panels that have no such button.
    static inline Hook<bool(const std::string& key)> isHaveOpenBut{"isHaveOpenBut"};
    // Whether this button is gone again, because its activity is over.
    static inline Hook<bool(const std::string& key)> buttonOver{"buttonOver"};
    // Whether the operator runs an activity of this type.
    static inline Hook<bool(int32_t type)> runsActivity{"runsActivity"};

    // Whether a creature or thing is still in the scene, and at most so many cells away from the player.
    static inline Hook<bool(int64_t thing, int cells)> isInview{"isInview"};
    // Called when the server refuses an order because the player is dead, which the client may not know yet.
    static inline Hook<void()> died{"died"};

    // Whether the player has blocked somebody.
    static inline Hook<bool(const std::string& name)> isInBlacklist{"isInBlacklist"};
    static inline Hook<bool(int64_t player)> isFriend{"isFriend"};

    // Whether this guild holds the castle.
    static inline Hook<bool(int64_t guild)> holdsCastle{"holdsCastle"};
    // Gives another player a post in the player's city: 0 is the first post, 1 the second, and 2 takes the post away.
    static inline Hook<void(int32_t post, const FriendVO& other)> appoint{"appoint"};

    // Starts the conversation with an NPC when the player has reached him.
    static inline Hook<void(int32_t npc)> checkNpc{"checkNpc"};

    // Opens the tip of an item. `from` is the place where the item lies, such as "beibao": it decides which buttons the
    // tip has. Without `buttons` it has none.
    static inline Hook<void(const Item&, bool buttons, const std::string& from)> showTips{"showTips"};
    static inline Hook<bool()> isTipShown{"isTipShown"};  // then a tap beside the tip closes only the tip
    static inline Hook<void(const Item&)> usePros{"usePros"};
    static inline Hook<bool(const Item&)> insure{"insure"};  // a piece of equipment; false when it can't be insured
    static inline Hook<Better(const DragVO&)> isBetter{"isBetter"};
    static inline Hook<bool(const DragVO&)> isTishiUseItem{"isTishiUseItem"};  // a red dot recommends using the item
    // Whether the player needs an item for his collection, for the forge, for an inheritance or for an awakening.
    static inline Hook<bool(const DragVO&)> isGanShouCang{"isGanShouCang"};
    static inline Hook<bool(const DragVO&)> canDaZao{"canDaZao"};
    static inline Hook<bool(const DragVO&)> canChuanCheng{"canChuanCheng"};
    static inline Hook<bool(const DragVO&)> canDuiHuan{"canDuiHuan"};

    // The offer of the shops for an item, with the number that the player can still buy. Null when no shop sells it to
    // him.
    static inline Hook<std::shared_ptr<const ShopVo>(int32_t cid)> getShopVo{"getShopVo"};
    // Opens the window in which the player chooses how many pieces of an item he buys.
    static inline Hook<void(const ShopVo&)> buy{"buy"};
    // Opens the window in which the player chooses how many pieces of an item he buys, for a shop that has its own
    // command for purchases. `shop` is called with the number that the player has chosen.
    static inline Hook<void(const ShopVo&, CountOrder shop)> buyFrom{"buyFrom"};
};
