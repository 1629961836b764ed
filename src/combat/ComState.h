#pragma once
#include "combat/StateVO.h"
#include "velm/UIBase3D.h"

class UILoader;
class UILabel;

// The icon of a state, such as a buff. Its tip says what the state does and how long it lasts. The icon blinks when the
// state is about to end.
class ComState : public UIBase3D {
public:
    // The size in pixels. Only the large icon shows the seconds that are left.
    enum Size : int { Small = 55, Large = 70 };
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

// Rules and texts of states, from the table "state".
struct UserStateUtil {
    // The description of a state, with its values filled in.
    static std::string getSName(const StateVO& state);
    // True for the important states, which have a large icon on the main screen.
    static bool isRightState(int32_t state);
    // For the states of the dragon spirits: the id of the first state of the series, from which the level is
    // calculated. 0 for all other states.
    static int32_t longBufId(int32_t state);
};
