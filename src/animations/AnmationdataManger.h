#pragma once
#include "animations/ActionData.h"

#include <map>

// Stores the animations of all models. Clips with the same model and action share one object. An animation that hasn't
// been shown for two minutes is deleted together with its texture.
class AnmationdataManger : public Owner {
public:
    // The only instance, which is created on first use.
    static AnmationdataManger& Instance();
    static void dispose();
    AnmationdataManger();

    // Returns the animation without loading it. Null when the category or the id is empty.
    std::shared_ptr<ActionData> getAnmationData(const std::string& category, const std::string& id, int action);
    // A plain body, which is shown while a player's own clothes are loaded. `gender` is 1 for a man and 2 for a woman.
    // Null for other values.
    std::shared_ptr<ActionData> getActionData(int gender, int action);

    // Whether the model is so large that each direction is stored in a file of its own.
    static bool isBigAssets(const std::string& id);

    // Deletes all animations that aren't shown now, except for the plain bodies, effects and the models in windows.
    void purge();

    // Whether running is shown in sixteen frames. That takes more memory, and so depends on the device.
    static void changeRunNum(bool on);
    static inline bool run_16 = true;

private:
    void disposeActionObj();

    std::map<std::string, std::shared_ptr<ActionData>> all_;  // by the keys of their textures
};
