#pragma once
#include "features/character/password/messages.h"
#include "net/BaseControl.h"
#include "script/session.h"

class SecondPassword : public BaseControl {
public:
    SecondPassword();

    bool isClearPassWord() const { return passWordStateData.state == PassWordState::None; }
    void passWordLockHint() const;
    void offer();  // to one who has none
    // Nobody but the player knows it: what is sent and kept is a seal of it.
    void set(const std::string& password) { con.Send(103410, seal(password)); }
    void enter(const std::string& password) { con.Send(103411, seal(password)); }
    void clear() { con.Send(103414); }
    PassWordState passWordStateData;

private:
    static std::string seal(const std::string& password);
    static void open(int32_t mode);  // 0 to set one, 1 to enter it
    void manage();  // what the settings offer, as things stand
    void stateCame(const PassWordState& now);
};
