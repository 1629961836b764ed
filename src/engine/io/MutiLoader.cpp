/*
 * Names one effect pack in the configured folder as the file of a FileSequence; if
 * readEffectPack() rejects the bytes, addEffects() returns false and EffectUtil isn't touched.
 */
#include "engine/io/MutiLoader.h"

#include "app/ServerConfig.h"
#include "engine/effects/EffectUtil.h"

namespace {

std::string effectFolder() { return "assets/" + ServerConfig::effect + "/"; }

bool addEffects(const std::string& bytes) {
    auto pack = readEffectPack(bytes);
    if (pack) EffectUtil::setObj(*std::move(pack), ServerConfig::res + effectFolder());
    return pack.has_value();
}

}  // namespace

MutiLoader::MutiLoader() : FileSequence({{effectFolder() + "effect_win.dat", addEffects, false}}) {}
