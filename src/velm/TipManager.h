#pragma once
#include "velm/UIBase3D.h"

class Image;
class UILabel;

// The value that UIEvent::showTip carries: a text, or a callback that shows the tip itself.
struct Tip {
    std::string text;
    Callback own;
};
template <> struct Taken<Tip> {
    static Tip from(Args args, size_t i) {
        if (i < args.size() && args[i].type == &Arg::of<Callback>) return {{}, Taken<Callback>::from(args, i)};
        return {Taken<std::string>::from(args, i), {}};
    }
};

// Shows the tip of a component above all windows, until the player touches the screen again.
class TipManager : public UIBase3D {
public:
    TipManager();

    static inline std::weak_ptr<Node3D> target;  // the component whose tip is shown
    static inline bool isShowTips = false;

    // Sets a table of texts. A tip "#20011" shows the text with this key.
    void setDataOBJ(Value texts) { texts_ = std::move(texts); }
    void closeAll();
    // If it is set, it is called with the text of each tip, and has to show the tip itself.
    Callback defaultTipHandler;
    // Places the tip in the middle of the canvas, or at the mouse if Config::tipFollowMove is set.
    void updateLayout() override;

private:
    void build();
    void showTip(const Tip& tip);
    void showText(const std::string& text);

    Value texts_;
    std::shared_ptr<UIBase3D> box_;  // null until the first tip is shown
    Image* background_ = nullptr;
    UILabel* label_ = nullptr;
};
