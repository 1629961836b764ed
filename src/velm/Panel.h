#pragma once
#include "velm/Box.h"

class ScrollBar;

// A box whose content can be larger than the box itself, and is scrolled.
class Panel : public Box {
public:
    Panel();

    // The following functions add and remove children of content(), the box that moves when the panel is scrolled.
    using Box::addChild;
    void addChild(std::shared_ptr<Node3D> child) override;
    void addChildAt(std::shared_ptr<Node3D> child, int index) override;
    std::shared_ptr<Node3D> removeChild(Node3D& child) override;
    std::shared_ptr<Node3D> removeChildAt(int index) override;
    void removeAllChild() override;
    Box& content() { return content_; }

    // Let the panel scroll vertically or horizontally. Any skin does, because scroll bars aren't drawn.
    void vScrollBarSkin(std::string_view skin);
    void hScrollBarSkin(std::string_view skin);
    ScrollBar* vScrollBar() const { return vertical_; }
    ScrollBar* hScrollBar() const { return horizontal_; }
    void scrollTo(double x = 0, double y = 0);
    void refresh() { callLater(&Panel::changeScroll); }

protected:
    void resized() override;

private:
    // Updates the range of the scroll bars whenever a child is added, removed or resized.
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
