#pragma once
#include "velm/UIBase3D.h"

#include <deque>

class Label;

// What the player has just got, line by line: session<MobileReceivePromptView>().push(language(id, count)). The lines
// rise as new ones come, and leave one after the other.
class MobileReceivePromptView : public UIBase3D {
public:
    MobileReceivePromptView();
    void updateLayout() override;

    void push(const std::string& text);

private:
    void place();
    void pushText(const std::string& text);
    void feed();
    void removeTop();

    std::deque<std::string> strArr_;
    std::deque<std::shared_ptr<Label>> lines_;  // the oldest first
    bool ispush_ = true;                        // the next one may be shown at once
};
