/*
 * Reads the settings from the device's key-value store, and passes a change on to the scene, the
 * animations or the frame rate before storing it. Loading goes through the same setters, so a
 * stored choice and a new one take effect alike. Scripts reach the same store by key.
 */
#include "world/DisplaySettings.h"

#include "animations/AnmationdataManger.h"
#include "config/DeviceLevel.h"
#include "engine/core/Instance3D.h"
#include "platform/KeyValueStore.h"
#include "script/Offer.h"
#include "script/ScriptEvents.h"
#include "velm/App.h"
#include "world/entities/ThingSprite.h"

namespace {

constexpr int bestQuality = 3;
// The scale of the picture for each quality from 1 to 3. The number 0 stands for the best one as well.
constexpr double scales[] = {1.25, .75, 1, 1.25};

const ScriptEvent<> showchangjing("showchangjing");

bool stored(const std::string& key, bool usual) { return KeyValueStore::get(key).b("value", usual); }
void store(const std::string& key, const Value& value) { KeyValueStore::set(key, Value::object({{"value", value}})); }

}  // namespace

int DisplaySettings::getPidIndex() {
    int quality = KeyValueStore::get("PidIndex").i("value");
    // Anything outside 1 to 3, such as 0, counts as 3.
    return quality >= 1 && quality <= bestQuality ? quality : bestQuality;
}

void DisplaySettings::setPidIndex(int quality) {
    if (quality < 1 || quality > bestQuality) quality = bestQuality;
    // The quality is in range by now, so it can index the table: 2 gives the scale 1.
    if (Instance3D::current) Instance3D::current->mapRttScale = scales[quality];
    store("PidIndex", quality);
}

// The device level decides only until a value is stored, and apply() already stores this default.
bool DisplaySettings::getShowSceneEff() { return stored("showSceneEff", DeviceLevel::level() > 1); }
void DisplaySettings::setShowSceneEff(bool on) {
    session<ThingSprite>().isShowScene = on;
    store("showSceneEff", on);
    // Sent last, so that listeners find the new flag and the stored value.
    SendEvent(showchangjing);
}

void DisplaySettings::changeRun_num(bool on) {
    AnmationdataManger::changeRunNum(on);
    store("run_num", on);
}

bool DisplaySettings::getFps() { return stored("fpsmodel", true); }
void DisplaySettings::setFps(bool high) {
    App::changeframeRate(high ? 60 : 30);
    store("fpsmodel", high);
}

void DisplaySettings::apply() {
    setPidIndex(getPidIndex());
    setShowSceneEff(getShowSceneEff());
    changeRun_num(stored("run_num", true));
    setFps(getFps());
}

static const OfferAs forScripts[] = {
    {"MainSprite.getLocal", [](std::string key) { return stored(key, true); }},
    {"MainSprite.setLoacl", [](std::string key, bool on) { store(key, on); }},
};
