#pragma once
#include "animations/GameClip2D.h"
#include "tips_texiaoUI.h"

// Stands beside a tip and shows what something looks like, or the light of its tier with the tier's number.
class TipsTeXiao : public tips_texiaoUI {
public:
    TipsTeXiao();
    void showOtherClip(const std::string& name, bool plays, double size, int32_t type);
    void ShowClip(const std::string& name, bool plays);

    void visAll();  // no tier, only the look
    void setType(int32_t kind) { st.text(kind ? "神兵" : "神装"); }
    void setJieLvl(int32_t tier);

private:
    void setRoom(double room) {
        di.height(room);
        height(room);
    }

    GameClip2D& clip_;
};
