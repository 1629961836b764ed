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

// Whether a piece of equipment is better than what is worn in its place: by the player as he is, or only by another of
// his classes.
enum class Better : uint8_t { None, Now, OtherClass };

// What the common parts of the screens ask of the world and the features. Whoever knows an answer enters it in his own
// file:
//   const Answer tips(Hooks::showTips, [](const Hooks::Item& item, bool buttons, const std::string& from) { ... });
struct Hooks {
    using Item = std::shared_ptr<const DragVO>;

    // The voice that introduces a panel.
    static inline Hook<void(const std::string& key)> playPanelVoice{"playPanelVoice"};

    // The buttons of activities on the main screen. A panel that belongs to one opens only while the button is there.
    static inline Hook<bool(const std::string& key)> isHaveOpenBut{"isHaveOpenBut"};
    static inline Hook<bool(const std::string& key)> buttonOver{"buttonOver"};
    // Whether the operator runs an activity of this type.
    static inline Hook<bool(int32_t type)> runsActivity{"runsActivity"};

    // Whether something of the scene is still there, and no farther from the player than so many cells.
    static inline Hook<bool(int64_t thing, int cells)> isInview{"isInview"};
    // The server says that the player is dead, and the client doesn't know it yet.
    static inline Hook<void()> died{"died"};

    // Whether the player doesn't want to hear of somebody.
    static inline Hook<bool(const std::string& name)> isInBlacklist{"isInBlacklist"};
    static inline Hook<bool(int64_t player)> isFriend{"isFriend"};

    // Whether this guild holds the castle.
    static inline Hook<bool(int64_t guild)> holdsCastle{"holdsCastle"};
    // Gives him a post in the player's city: 0 the first, 1 the second, 2 none.
    static inline Hook<void(int32_t post, const FriendVO& other)> appoint{"appoint"};

    // He stands before an NPC that he has tapped, or to whom he was led.
    static inline Hook<void(int32_t npc)> checkNpc{"checkNpc"};

    // Items: their tip, with buttons for where they are; using one; and what the player knows about them.
    static inline Hook<void(const Item&, bool buttons, const std::string& from)> showTips{"showTips"};
    static inline Hook<bool()> isTipShown{"isTipShown"};  // a tap beside it closes nothing else
    static inline Hook<void(const Item&)> usePros{"usePros"};
    static inline Hook<bool(const Item&)> insure{"insure"};  // equipment, against being lost; false when it can't be
    static inline Hook<Better(const DragVO&)> isBetter{"isBetter"};
    static inline Hook<bool(const DragVO&)> isTishiUseItem{"isTishiUseItem"};
    static inline Hook<bool(const DragVO&)> isGanShouCang{"isGanShouCang"};
    static inline Hook<bool(const DragVO&)> canDaZao{"canDaZao"};
    static inline Hook<bool(const DragVO&)> canChuanCheng{"canChuanCheng"};
    static inline Hook<bool(const DragVO&)> canDuiHuan{"canDuiHuan"};

    // What the shops have of an item for the player now, with the count that is left; nothing when none sells it.
    static inline Hook<std::shared_ptr<const ShopVo>(int32_t cid)> getShopVo{"getShopVo"};
    static inline Hook<void(const ShopVo&)> buy{"buy"};
    // The same from another shop: its order still lacks how many the player wants.
    static inline Hook<void(const ShopVo&, CountOrder shop)> buyFrom{"buyFrom"};
};
