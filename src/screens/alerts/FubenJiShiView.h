#pragma once
#include "hanghuishouwei_jishiUI.h"

class ClipText;

// Announces the number of a wave of monsters above the scene: session<FubenJiShiView>().showText(3).
class FubenJiShiView : public hanghuishouwei_jishiUI {
public:
    FubenJiShiView();
    void showText(int32_t wave);

private:
    ClipText& number_;
};
