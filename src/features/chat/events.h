#pragma once
#include "base/event.h"

#include <cstdint>
#include <memory>
#include <string>

struct ChatObjVO;
struct DragVO;

namespace Events {

inline constexpr EventOf<ChatObjVO> CHANGESILIAOINDEX{"CHANGESILIAOINDEX"};               // whom he writes to
inline constexpr EventOf<int32_t, std::string> channa_updatachose{"channa_updatachose"};  // channel, skin
inline constexpr EventOf<> connectchat{"connectchat"};
inline constexpr EventOf<std::shared_ptr<const DragVO>> flauntpro{"flauntpro"};
inline constexpr EventOf<ChatObjVO> MobileZhuKongChat{"MobileZhuKongChat"};
inline constexpr EventOf<ChatObjVO> REMOVESILIAO{"REMOVESILIAO"};  // whom no more
inline constexpr EventOf<int32_t> s_flauntinfo{"s_flauntinfo"};    // id
inline constexpr EventOf<ChatObjVO> spoken{"spoken"};
inline constexpr EventOf<ChatObjVO> startSendChat{"startSendChat"};

// For scripts.
inline constexpr EventOf<> UPDATE_HUODONG_PROMPT{"UPDATE_HUODONG_PROMPT"};
inline constexpr EventOf<std::string> chat_btnyinevent{"chat_btnyinevent"};  // what a finger does with its button
inline constexpr EventOf<ChatObjVO> addprivatechat{"addprivatechat"};
inline constexpr CommandOf<void(int32_t loudspeaker)> s_labadata{"s_labadata", 100407};  // by its id in the catalogue
inline constexpr EventOf<ChatObjVO> sendtoFamliyChat{"sendtoFamliyChat"};

}  // namespace Events
