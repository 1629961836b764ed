#pragma once
#include "screens/alerts/Toasts.h"

// What the player has just got, line by line: session<MobileReceivePromptView>().push(language(id, count)). The lines
// rise as new ones come, and leave one after the other.
class MobileReceivePromptView : public Toasts {
public:
    MobileReceivePromptView();

    void push(const std::string& text) { tell(text); }

private:
    std::shared_ptr<UIBase3D> makeLine(const std::string& text) const override;
    void come(UIBase3D& line) override;
};
