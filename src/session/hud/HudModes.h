#pragma once
#include "velm/UIBase3D.h"

#include <bitset>

// The parts of the main screen that can be hidden.
enum class Hud : uint8_t { Portrait, Skills, Minimap, Bag, Chat, Activities, Goal, Tracker, Panel, Count };
using HudParts = std::bitset<static_cast<size_t>(Hud::Count)>;

// All reasons to hide parts of the main screen.
struct HudMode {
    bool panel = false;         // a window covers the whole screen
    bool menu = false;          // the menu at the lower edge is open
    bool noChat = false;        // the chat is hidden, by the menu or by a script
    bool isJingJian = false;    // the player has chosen the clear-screen mode (精简模式)
    bool isIntoFuBen = false;   // a script has chosen it for a dungeon
    bool noActivities = false;  // the player is in a battle that he can't leave for an activity
    bool target = false;        // the portrait of the selected target is shown
    bool unfolded = false;      // all buttons of the activity bar are shown
    bool mapStays = false;      // in some editions of the game windows don't hide the minimap
    HudParts hidden{};          // parts that a script has hidden until the player leaves the scene

    // The parts that are visible in this mode.
    HudParts shown() const;
};

// Lays out the parts of the main screen, and slides them in and out when the mode changes.
class HudModes : public UIBase3D {
public:
    // Makes the part with this number and adds it to the screen. After the last part it adds HudModes itself, and
    // returns false. If a part can't be made, the others are still shown.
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
    void hearFeatures();
    void hearScripts();
    void select(bool& isSelected, bool on);
    void change();
    void jingJianMoShi(bool on);
    void upChanneldata();
    void layOut();
    void findCovered();

    HudMode mode_;
    bool hasBoss_ = false, hasPlayer_ = false;  // what the player has selected
    HudParts shown_ = HudParts().set();
    std::shared_ptr<class Image> banner_;  // says that the clear-screen mode has begun or ended
};

// The right edge of the on-screen stick. Other parts must not be left of it. 0 if there is no stick.
double besideStick();
