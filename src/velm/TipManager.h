#pragma once
#include "velm/UIBase3D.h"

class Image;
class UILabel;

// What "showTip" carries: a text, or a Callback that is called in its place.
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

// Shows the tip of a component in the middle of the screen, above everything, until the next press.
class TipManager : public UIBase3D {
public:
    TipManager();

    static inline std::weak_ptr<Node3D> target;  // whose tip is shown
    static inline bool isShowTips = false;

    // Texts that a tip may name by their key, such as "#20011".
    void setDataOBJ(Value texts) { texts_ = std::move(texts); }
    void closeAll();
    // Shows texts in another way.
    Callback defaultTipHandler;
    void updateLayout() override;  // stays in the middle

private:
    void build();
    void showTip(const Tip& tip);
    void showText(const std::string& text);

    Value texts_;
    std::shared_ptr<UIBase3D> box_;  // made with the first tip
    Image* ground_ = nullptr;
    UILabel* label_ = nullptr;
};
