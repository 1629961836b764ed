#pragma once
#include "base/callback.h"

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

// What the common parts of the screens ask of the game around them. Whoever knows an answer enters it in its own file:
//   const bool entered = (Hooks::isWorn = &Equipment::isWorn, true);
// Until then it is the one that stands here.
struct Hooks {
    using Item = std::shared_ptr<const DragVO>;

    // The music of a screen by its address, until another takes its place; "" ends it.
    static inline void (*playMusic)(const std::string& url) = [](const std::string&) {};
    // A sound of the interface by its name, and the voice that introduces a panel.
    static inline void (*playAudio)(const std::string& name) = [](const std::string&) {};
    static inline void (*playPanelVoice)(const std::string& key) = [](const std::string&) {};

    // The buttons of activities on the main screen. A panel that belongs to one opens only while the button is there.
    static inline bool (*isHaveOpenBut)(const std::string& key) = [](const std::string&) { return true; };
    static inline bool (*buttonOver)(const std::string& key) = [](const std::string&) { return false; };
    static inline void (*showActivityButton)(const std::string& name, bool on) = [](const std::string&, bool) {};

    // Whether something of the scene is still there, and no farther from the player than so many cells.
    static inline bool (*isInview)(int64_t thing, int cells) = [](int64_t, int) { return true; };
    // The server says that the player is dead, and the client doesn't know it yet.
    static inline void (*died)() = [] {};

    // The task of the main line; none is left when it is the last number that there is.
    static inline int32_t (*mainTask)() = [] { return 1000000000; };
    // What a link says on a button: where it leads. Going there is Prompts::exeStr.
    static inline std::string (*getStrName)(const std::string& link) = [](const std::string& link) { return link; };
    static inline void (*flyTo)(int32_t scene, const std::string& npc) = [](int32_t, const std::string&) {};

    // Whether the player doesn't want to hear of somebody.
    static inline bool (*isInBlacklist)(const std::string& name) = [](const std::string&) { return false; };
    // What one can do with another player: a menu at the finger.
    static inline void (*showOther)(const FriendVO& other) = [](const FriendVO&) {};

    // Gives him a post in the player's city: 0 the first, 1 the second, 2 none.
    static inline void (*appoint)(int32_t post, const FriendVO& other) = [](int32_t, const FriendVO&) {};

    // A line that begins with "@" is an order of a developer and never said. The client's own words come first; those
    // of the server when the line could have been said. True when nothing is left to be done.
    static inline bool (*command)(const std::string& line, bool isClient) = [](const std::string&, bool) {
        return false;
    };

    // The player has reached an NPC that he tapped.
    static inline void (*checkNpc)(int32_t npc) = [](int32_t) {};

    // Whether the player wears something in this part.
    static inline bool (*isWorn)(int part) = [](int) { return false; };

    // Items: their tip, with buttons for where they are; using one; and what the player knows about them.
    static inline void (*showTips)(const Item&, bool buttons, const std::string& from) = [](const Item&, bool,
                                                                                            const std::string&) {};
    static inline void (*usePros)(const Item&) = [](const Item&) {};
    static inline void (*insure)(const Item&) = [](const Item&) {};  // equipment, against being lost
    static inline Better (*isBetter)(const DragVO&) = [](const DragVO&) { return Better::None; };
    static inline bool (*isTishiUseItem)(const DragVO&) = [](const DragVO&) { return false; };
    static inline bool (*isGanShouCang)(const DragVO&) = [](const DragVO&) { return false; };
    static inline bool (*canDaZao)(const DragVO&) = [](const DragVO&) { return false; };

    // What the shops have of an item for the player now, with the count that is left; nothing when none sells it.
    static inline std::shared_ptr<const ShopVo> (*getShopVo)(const std::string& cid) = [](const std::string&) {
        return std::shared_ptr<const ShopVo>();
    };
    static inline void (*buy)(const ShopVo&) = [](const ShopVo&) {};
    // The same from another shop, which hears the item and how many the player wants.
    static inline void (*buyFrom)(const ShopVo&, Callback shop) = [](const ShopVo&, Callback) {};
};
