#pragma once
#include "gamedata/ChatObjVO.h"
#include "velm/HBox.h"
#include "velm/UIButton.h"

#include <map>
#include <optional>

// Round buttons above the orb for what waits for the player: a message, a gift, somebody who wants to join him. The
// newest is the first. What follows from the state is a row, see Calling; news are raised by their numbers with
// "zhutishi" and dropped with "guanzhutishi".
class MZhuTishi3DS : public HBox {
public:
    MZhuTishi3DS();
    void changeItems() override;
    void coveredBy(bool row);  // of the menu, which opens where they stand
    void setTishiVis(bool on) {
        isBattle_ = !on;
        showOrHide();
    }

    void Tishi(int32_t type, const std::optional<ChatObjVO>& line);
    void removeTishi(int32_t type);
    void butClick(int32_t type);

private:
    void showOrHide() { visible(!isBattle_ && !isCovered_); }

    std::map<int32_t, std::shared_ptr<UIButton>> buttons_;
    bool isBattle_ = false, isCovered_ = false;
    std::string partner_;  // who has whispered last
};
