#pragma once
#include "gamedata/ChatObjVO.h"
#include "velm/HBox.h"
#include "velm/UIButton.h"

#include <map>
#include <optional>

// A row of round buttons above the globe for everything that waits for the player: a message, a gift, a request to join
// his team. The newest one is the first. Features declare a prompt as `Calling` if it depends on the state of the game.
// Others are shown by their numbers with the event "zhutishi" and removed with "guanzhutishi".
class MZhuTishi3DS : public HBox {
public:
    MZhuTishi3DS();
    void changeItems() override;
    // Hides the prompts while a row of the menu is open in their place.
    void coveredBy(bool row);
    void setTishiVis(bool on) {
        isBattle_ = !on;
        showOrHide();
    }

    // Adds the prompt with this number. For a private message `line` is the message.
    void Tishi(int32_t type, const std::optional<ChatObjVO>& line);
    void removeTishi(int32_t type);
    void butClick(int32_t type);

private:
    void showOrHide() { visible(!isBattle_ && !isCovered_); }

    std::map<int32_t, std::shared_ptr<UIButton>> buttons_;  // by the numbers of the prompts
    bool isBattle_ = false, isCovered_ = false;
    std::string partner_;  // the player who has sent the last private message
};
