#pragma once
#include "animations/GameClip2D.h"
#include "tips_texiaoUI.h"

// A picture beside a tip. It shows the look of an item, or an effect together with the number of a tier.
class TipsTeXiao : public tips_texiaoUI {
public:
    TipsTeXiao();
    // Plays a clip. `type` is the type of the item: a title is an effect, everything else a figure.
    void showOtherClip(const std::string& name, bool plays, double size, int32_t type);
    void ShowClip(const std::string& name, bool plays);  // plays an effect

    void visAll();  // hides the number of the tier
    void setType(int32_t kind) { kindLabel.text(kind ? "神兵" : "神装"); }
    void setJieLvl(int32_t tier);

private:
    void setRoom(double room) {
        backgroundImage.height(room);
        height(room);
    }

    GameClip2D& clip_;
};
