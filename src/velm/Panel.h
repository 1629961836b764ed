#pragma once
#include "velm/Box.h"

class ScrollBar;

// Shows a part of what is in it, and scrolls.
class Panel : public Box {
public:
    Panel();

    // What is added goes into the part that moves.
    using Box::addChild;
    void addChild(std::shared_ptr<Node3D> child) override;
    void addChildAt(std::shared_ptr<Node3D> child, int index) override;
    std::shared_ptr<Node3D> removeChild(Node3D& child) override;
    std::shared_ptr<Node3D> removeChildAt(int index) override;
    void removeAllChild() override;
    Box& content() { return content_; }

    // Any text makes it scroll.
    void vScrollBarSkin(std::string_view skin);
    void hScrollBarSkin(std::string_view skin);
    ScrollBar* vScrollBar() const { return vertical_; }
    ScrollBar* hScrollBar() const { return horizontal_; }
    void scrollTo(double x = 0, double y = 0);
    void refresh() { callLater(&Panel::changeScroll); }

protected:
    void resized() override;

private:
    // Tells of everything that changes the room it needs.
    struct Content : Box {
        void childrenChanged() override;
        void childResized() override;
    };
    ScrollBar* makeBar(std::shared_ptr<ScrollBar> bar);
    void changeScroll();
    void scroll();

    Content& content_ = add<Content>();
    ScrollBar *vertical_ = nullptr, *horizontal_ = nullptr;
};
