#pragma once
#include "velm/UIBase3D.h"

#include <bitset>

// What lies over the world.
enum class Hud : uint8_t { Portrait, Skills, Minimap, Bag, Chat, Activities, Goal, Tracker, Panel, Count };
using HudParts = std::bitset<static_cast<size_t>(Hud::Count)>;

// Why parts of it step aside.
struct HudMode {
    bool panel = false;         // a window stands for the whole screen
    bool menu = false;          // the menu at the orb is open
    bool noChat = false;        // it is put away with the menu, or by a script alone
    bool isJingJian = false;    // the player wants to see the world and little else
    bool isIntoFuBen = false;   // a script wants it as well, for a dungeon
    bool noActivities = false;  // nobody leaves this battle for an activity
    bool target = false;        // a frame tells of whom he has chosen
    bool unfolded = false;      // all activities are shown
    bool mapStays = false;      // in some editions the minimap doesn't step aside for windows
    HudParts hidden{};          // by a script, as long as he is in this scene

    // Which parts are seen.
    HudParts shown() const;
};

// Lays the parts of the main screen out, and slides them away and back.
class HudModes : public UIBase3D {
public:
    // Makes the parts one after the other, and at last itself above them: then it gives false. One that fails leaves
    // the others alive.
    static bool addPart(Node3D& screen, size_t number);

    HudModes();
    void addedToStage() override;
    void updateLayout() override;

    const HudMode& mode() const { return mode_; }
    void openMenu(bool on) {
        mode_.menu = on;
        change();
    }
    void show(Hud part, bool on);  // for scripts
    bool isShown(Hud part) const { return shown_[static_cast<size_t>(part)]; }

private:
    void choose(bool& kind, bool on);
    void change();
    void jingJianMoShi(bool on);
    void upChanneldata();
    void layOut();

    HudMode mode_;
    bool boss_ = false, other_ = false;  // whether the player has chosen one
    HudParts shown_ = HudParts().set();
    std::shared_ptr<class Image> banner_;  // tells that the player's own mode has begun or is over
};

// From where on nothing lies below the thumb that walks; 0 where nobody has a stick.
double besideStick();
