#pragma once
#include "animations/ActionData.h"

#include <map>

// The animations of all models, each once, however many clips show it. One that nobody has shown for two minutes goes,
// with its texture.
class AnmationdataManger : public Owner {
public:
    // Made on first use.
    static AnmationdataManger& Instance();
    static void dispose();
    AnmationdataManger();

    // Nothing without a category and a model. Asking doesn't load it.
    std::shared_ptr<ActionData> getAnmationData(const std::string& category, const std::string& id, int action);
    // The body that stands in for a player's own while that one loads: 1 is a man's and 2 a woman's.
    std::shared_ptr<ActionData> getActionData(int gender, int action);

    // Models so large that each direction is a file of its own.
    static bool isBigAssets(const std::string& id);

    // All goes that nobody shows, but for the base bodies, effects and what panels show.
    void purge();

    // Runs in sixteen frames, where the device can hold them.
    static void changeRunNum(bool on);
    static inline bool run_16 = true;

private:
    void disposeActionObj();

    std::map<std::string, std::shared_ptr<ActionData>> all_;  // by key
};
