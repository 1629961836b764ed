#include "launcher/MutiLoader.h"

#include "config/ServerConfig.h"
#include "engine/effects/EffectUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/ErrorUtil.h"
#include "gamedata/FilterText.h"

namespace {

std::string effectFolder() { return "assets/" + ServerConfig::effect + "/"; }

bool addEffects(const std::string& bytes) {
    auto pack = readEffectPack(bytes);
    if (pack) EffectUtil::setObj(*std::move(pack), ServerConfig::res + effectFolder());
    return pack.has_value();
}

}  // namespace

MutiLoader::MutiLoader()
    : FileSequence({{"assets/config/error.dat", ErrorUtil::init},
                    {"assets/config/chat.conf", FilterText::init, false},
                    {"assets/config/res.dat", Definitions::onResCompleteHandlerOBJ},
                    {effectFolder() + "effect_win.dat", addEffects, false}}) {}
