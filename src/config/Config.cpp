#include "config/Config.h"

#include "base/value.h"

void Config::apply(const Value& parameters) {
    // Sets a field from the launch parameter with this name, if there is one.
    auto take = [&](const char* name, auto& setting) {
        const Value& value = parameters[name];
        if (value.isNull()) return;
        if constexpr (std::is_same_v<decltype(setting), bool&>) setting = value.b();
        else if constexpr (std::is_same_v<decltype(setting), int32_t&>) setting = value.i();
        else setting = value.s();
    };
    take("GAME_FPS", GAME_FPS);
    GAME_FPS = std::max(GAME_FPS, 1);
    take("MOVIE_INTERVAL", MOVIE_INTERVAL);
    take("resPath", resPath);
    take("pngPathName", pngPathName);
    take("uiPath", uiPath);
    take("tipFollowMove", tipFollowMove);
    take("touchScrollEnable", touchScrollEnable);
    take("mouseWheelEnable", mouseWheelEnable);
    take("platformType", platformType);
    take("isJingJianBan", isJingJianBan);
    take("isVostra", isVostra);
    // Sets the two debug options even if their parameters are missing, so that the developers' tools don't stay on
    // after an earlier start with them.
    isDebug = parameters["debug"].b();
    isDebugNetwork = parameters["debugNetwork"].b();
}
