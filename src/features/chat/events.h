#pragma once
#include "base/event.h"

#include <cstdint>
#include <memory>
#include <string>

struct ChatObjVO;
struct DragVO;

namespace Events {

// The player has chosen the partner to whom he writes private messages, or has removed one from the menu of partners.
inline constexpr EventOf<ChatObjVO> CHANGESILIAOINDEX{"CHANGESILIAOINDEX"};
inline constexpr EventOf<ChatObjVO> REMOVESILIAO{"REMOVESILIAO"};
// The player has chosen the channel for voice messages on the main screen. The text is the skin of the channel's
// button.
inline constexpr EventOf<int32_t, std::string> channa_updatachose{"channa_updatachose"};
inline constexpr EventOf<> connectchat{"connectchat"};
// The player shows an item in his message.
inline constexpr EventOf<std::shared_ptr<const DragVO>> flauntpro{"flauntpro"};
// A new line for the strip of the chat on the main screen.
inline constexpr EventOf<ChatObjVO> MobileZhuKongChat{"MobileZhuKongChat"};
inline constexpr EventOf<int32_t> s_flauntinfo{"s_flauntinfo"};  // shows the tip of an item from a message, by its id
inline constexpr EventOf<ChatObjVO> spoken{"spoken"};            // a voice message is stored and can be sent
inline constexpr EventOf<ChatObjVO> startSendChat{"startSendChat"};

// For scripts.
inline constexpr EventOf<> UPDATE_HUODONG_PROMPT{"UPDATE_HUODONG_PROMPT"};
// Tells what the player's finger does with the button for voice messages: "mouseDown", "mouseUp" or "mouseOut".
inline constexpr EventOf<std::string> chat_btnyinevent{"chat_btnyinevent"};
inline constexpr EventOf<ChatObjVO> addprivatechat{"addprivatechat"};
inline constexpr CommandOf<void(int32_t loudspeaker)> s_labadata{"s_labadata", 100407};  // uses up a loudspeaker item
inline constexpr EventOf<ChatObjVO> sendtoFamliyChat{"sendtoFamliyChat"};

}  // namespace Events
