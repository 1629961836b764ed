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

// The column "type" of the table: the voice of an NPC, the voice of a panel, or the sounds of a monster.
enum Type { Voice = 1, Panel, Monster };

// The files that are playing right now.
struct PlayingSounds : Owner {
    PlayingSounds() {
        addEvent(Events::mapChange, [this](int32_t) { urls.clear(); });
    }
    std::set<std::string> urls;
};

// The file to be played, or an empty text if the row has no sound of this kind.
std::string urlOf(const Value& row, AnimalSonudControl::Kind kind) {
    std::string name = row.s("shengyin");
    if (row.i("type") == Voice) return UrlManager::getNpcMusic(name);
    if (row.i("type") == Panel) return UrlManager::getModuleSound(name);
    // For a monster, `name` is a list with one file for each kind of sound, beginning with LoadBody.
    auto names = split(name, ',');
    size_t index = static_cast<size_t>(kind) - AnimalSonudControl::LoadBody;
    if (index >= names.size() || names[index].empty()) return "";
    return UrlManager::getAudioMusic(std::string(names[index]));
}

// Plays a sound of this row of the table. Voices are for beginners: from the row's level on the player doesn't hear
// them any more.
void play(const Value& row, AnimalSonudControl::Kind kind) {
    if (row.isNull()) return;
    int32_t silentFrom = row.i("level");  // 0 for a sound that is always played
    if (silentFrom && reachLvl(silentFrom, Silently)) return;
    std::string url = urlOf(row, kind);
    auto& playing = session<PlayingSounds>();
    if (url.empty() || playing.urls.contains(url)) return;
    auto ended = playing.then([playing = &playing](const std::string& url) { playing->urls.erase(url); });
    playing.urls.insert(url);
    bool hasStarted = NewSoundControl::getInstance().playSound(url, ended);
    if (!hasStarted) playing.urls.erase(url);
}

}  // namespace

void AnimalSonudControl::play(int32_t cid, Kind kind) { ::play(table("shengyin")[cid], kind); }

static void playKey(const std::string& key, AnimalSonudControl::Kind kind) { play(table("shengyin")[key], kind); }
static const Answer voices(Hooks::playPanelVoice,
                           [](const std::string& key) { playKey(key, AnimalSonudControl::Talk); });
static const OfferAs offeredVoices("AnimalSonudControl.play", playKey, AnimalSonudControl::Talk);
