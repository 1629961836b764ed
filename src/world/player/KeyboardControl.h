#pragma once
#include "platform/Window.h"
#include "script/session.h"
#include "velm/StageObj.h"
#include "velm/UIBase3D.h"

#include <set>

// W, A, S and D walk, Escape closes the windows, and other keys are short ways to buttons.
class KeyboardControl : public Owner {
public:
    KeyboardControl();

    // The key taps this component when it is let go, if a finger could, and stands there on a badge. The latest one has
    // it. What it does `instead` of tapping only scripts say.
    void addUiClickEvent(UIBase3D& ui, Key key, const std::string& label, UIPoint at = {12, 12}, Callback instead = {});
    // The same for a button that opens a panel. The panel hides it, but its key closes it again, and those of others
    // lead from there to theirs.
    void addPanelKey(UIBase3D& button, Key key, const std::string& panel);
    // Makes the next step while a direction is held.
    bool CheakMoveDir();
    bool isHeld(Key key) const { return held_.contains(key); }
    int direction() const;  // in which he walks by them; 0 for none

private:
    struct Shortcut {
        std::weak_ptr<Node3D> ui;
        std::weak_ptr<Node3D> label;
        Callback instead;
        std::string panel;
    };
    void keyDown(const Input& input);
    void keyUp(const Input& input);

    std::set<Key> held_;
    std::map<Key, Shortcut> shortcuts_;
};
