#pragma once
#include "combat/StateVO.h"
#include "velm/UIBase3D.h"

class UILoader;
class UILabel;

// The icon of a state, which tells in its tip what it does and how long it lasts. It blinks when it is about to end.
class ComState : public UIBase3D {
public:
    enum Size : int { Small = 55, Large = 70 };  // the large one counts the seconds
    explicit ComState(const StateVO& state, Size size = Small);

    void upStates(const StateVO& state);
    const StateVO& stateVO() const { return state_; }

private:
    void tick();
    std::string describe() const;

    StateVO state_;
    const Size size_;
    UILoader& icon_;
    UILabel &seconds_, &level_;
};

// What the table says of a state, with its values in it.
struct UserStateUtil {
    static std::string getSName(const StateVO& state);
    // Whether it is worth a large icon.
    static bool isRightState(int32_t state);
    // Of the spirits of dragons: what their level is counted from, 0 for other states.
    static int32_t longBufId(int32_t state);
};
