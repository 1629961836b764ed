#include "world/entities/AnimalSonudControl.h"

#include "base/text.h"
#include "gamedata/Definitions.h"
#include "gamedata/UrlManager.h"
#include "screens/hooks.h"
#include "screens/NewSoundControl.h"
#include "screens/panels/SystemOpen.h"
#include "script/Offer.h"
#include "script/session.h"
#include "world/events.h"

#include <set>

namespace {

enum Type { Voice = 1, Panel, ByKind };

struct PlayingSounds : Owner {
    PlayingSounds() {
        addEvent(Events::mapChange, [this](int32_t) { urls.clear(); });
    }
    std::set<std::string> urls;
};

std::string urlOf(const Value& row, AnimalSonudControl::Kind kind) {
    std::string name = row.s("shengyin");
    if (row.i("type") == Voice) return UrlManager::getNpcMusic(name);
    if (row.i("type") == Panel) return UrlManager::getModuleSound(name);
    auto names = split(name, ',');
    size_t index = static_cast<size_t>(kind) - 1;
    return index < names.size() && !names[index].empty() ? UrlManager::getAudioMusic(std::string(names[index])) : "";
}

void play(const Value& row, AnimalSonudControl::Kind kind) {
    if (row.isNull() || (row.i("level") && reachLvl(row.i("level"), Silently))) return;
    std::string url = urlOf(row, kind);
    auto& playing = session<PlayingSounds>();
    if (url.empty() || playing.urls.contains(url)) return;
    auto ended = playing.then([playing = &playing](const std::string& url) { playing->urls.erase(url); });
    playing.urls.insert(url);
    if (!NewSoundControl::getInstance().playSound(url, ended)) playing.urls.erase(url);
}

}  // namespace

void AnimalSonudControl::play(int32_t cid, Kind kind) { ::play(table("shengyin")[cid], kind); }

static void playKey(const std::string& key, AnimalSonudControl::Kind kind) { play(table("shengyin")[key], kind); }
static const Answer voices(Hooks::playPanelVoice,
                           [](const std::string& key) { playKey(key, AnimalSonudControl::Talk); });
static const OfferAs offeredVoices("AnimalSonudControl.play", playKey, AnimalSonudControl::Talk);
