/*
 * Hands the base class a list of files, each paired with a function that reads its bytes and one
 * that stores the result.
 */
#include "launcher/MutiLoader.h"

#include "config/ServerConfig.h"
#include "engine/effects/EffectUtil.h"
#include "gamedata/FilterText.h"
#include "gamedata/reading.h"

namespace {

std::string effectFolder() { return "assets/" + ServerConfig::effect + "/"; }

void addEffects(EffectPack pack) { EffectUtil::setObj(std::move(pack), ServerConfig::res + effectFolder()); }

// Passes the bytes on unchanged, so this step itself never reports a failure.
std::optional<std::string> keepText(const std::string& bytes) { return bytes; }

}  // namespace

MutiLoader::MutiLoader()
    : FileSequence({file<readTexts, addTexts>("assets/config/error.dat"),
                    file<keepText, FilterText::init>("assets/config/chat.conf", false),
                    file<readTables, addTables>("assets/config/res.dat"),
                    file<readEffectPack, addEffects>(effectFolder() + "effect_win.dat", false)}) {}
