#pragma once
#include "animations/GameClip2D.h"
#include "tips_texiaoUI.h"

// An animated picture beside the tip of an item. It shows how the item looks when somebody wears it, or an effect that
// the item gives its wearer. Some equipment has tiers (阶) with different effects. Then the picture also has the tier's
// number.
class TipsTeXiao : public tips_texiaoUI {
public:
    TipsTeXiao();
    // Plays the clip `name` with the look of an item. `type` is the type of this item: the clip of a title is an
    // effect, and that of any other item a figure. With `plays` = false the picture stays empty.
    void showOtherClip(const std::string& name, bool plays, double size, int32_t type);
    void ShowClip(const std::string& name, bool plays);  // plays the clip of an effect

    void visAll();  // hides the number of the tier, and labels the picture "preview" (预览)
    // Labels the picture "divine outfit" (神装) for `kind` 0, and otherwise "divine weapon" (神兵).
    void setType(int32_t kind) { kindLabel.text(kind ? "神兵" : "神装"); }
    void setJieLvl(int32_t tier);  // shows the number of the tier

private:
    void setRoom(double room) {
        backgroundImage.height(room);
        height(room);
    }

    GameClip2D& clip_;
};
