#pragma once
#include "platform/Window.h"
#include "script/session.h"
#include "velm/StageObj.h"
#include "velm/UIBase3D.h"

#include <set>

// The keyboard: the player walks with W, A, S and D, closes all windows with Escape, and has shortcuts for buttons.
class KeyboardControl : public Owner {
public:
    KeyboardControl();

    // Defines a shortcut: when the key is released, the component gets a tap. A small badge at the point `at` of the
    // component shows the label. If the key had another shortcut, the new one replaces it. Scripts can pass a function
    // that is called `instead` of the tap.
    void addUiClickEvent(UIBase3D& ui, Key key, const std::string& label, UIPoint at = {12, 12}, Callback instead = {});
    // Defines a shortcut for a button that opens this panel. It works also while a panel covers the button: then the
    // same key closes its panel again, and the keys of other panels change to those.
    void addPanelKey(UIBase3D& button, Key key, const std::string& panel);
    // Lets the player's character make a step if a direction key is held. Returns false if he makes none.
    bool CheakMoveDir();
    bool isHeld(Key key) const { return held_.contains(key); }
    int direction() const;  // the direction of the held keys, see MapUtil::STEPS; 0 for none

private:
    struct Shortcut {
        std::weak_ptr<Node3D> ui;
        std::weak_ptr<Node3D> label;  // the badge
        Callback instead;
        std::string panel;  // the key of the panel that the button opens; empty for other buttons
    };
    void keyDown(const Input& input);
    void keyUp(const Input& input);
    bool isPanelWithKeyOpen() const;

    std::set<Key> held_;
    std::map<Key, Shortcut> shortcuts_;
};
