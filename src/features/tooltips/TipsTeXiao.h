#pragma once
#include "animations/GameClip2D.h"
#include "tips_texiaoUI.h"

// Stands beside a tip and shows what something looks like, or the light of its tier with the tier's number.
class TipsTeXiao : public tips_texiaoUI {
public:
    TipsTeXiao();
    void showOtherClip(const std::string& name, double size, int32_t type);
    void ShowClip(const std::string& title, const std::string& name, int32_t tier);

private:
    void setRoom(double room) { di.height(room), height(room); }

    GameClip2D& clip_;
};
