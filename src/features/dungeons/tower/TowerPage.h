#pragma once
#include "animations/GameClip2D.h"
#include "base/value.h"
#include "screens/widgets/ClipText.h"
#include "script/Screen.h"
#include "tongtianta_qiansan_listUI.h"
#include "velm/Button.h"
#include "velm/List.h"

// What the pages of both towers have.

// Who guards a floor, and how strong one should be.
class FloorGuard : public UIBase3D {
public:
    FloorGuard(UIBase3D& ground, UIBase3D& digits);
    void show(const Value& floor);

private:
    GameClip2D& guard_ = add<GameClip2D>();
    ClipText& power_;
};

// The best three.
struct TopClimber {
    int32_t index;
    std::string name;
};
void showTop(List& list, std::vector<TopClimber> all);

// The whole ranking, over the page; a second tap takes it away. It asks for its rows when it comes.
class RankingButton : public Owner {
public:
    RankingButton(UIBase3D& page, UIButton& button, const Screen<UIBase3D>& ranking);
    void close();

private:
    void toggle();
    UIBase3D& page_;
    const Screen<UIBase3D>& whole_;
    std::shared_ptr<UIBase3D> ranking_;
};
