#pragma once
#include "script/registry.h"
#include "velm/Image.h"

// A page that a button opens in the middle of a window, and that the same button closes again. The rest of the window
// is darkened:
//   Sheet<SaiJiPList>& list_ = add<Sheet<SaiJiPList>>();
//   click(btn_pm, [this] { if (SaiJiPList* list = list_.turn()) list->dataSource(Value()); });
template <class T> class Sheet : public UIBase3D {
public:
    // The page is created by `make` when it is opened for the first time. With `veils` false the window isn't darkened.
    explicit Sheet(std::shared_ptr<T> (*make)() = makeObject<T>, bool veils = true) : make_(make) {
        veil_->visible(veils);
        veil_->color(0);
        veil_->alpha(.6);
        veil_->mouseEnabled = false;
    }

    // Opens the page and returns it, or closes it and returns null. With `top` the page is placed at this distance from
    // the window's upper edge.
    T* turn(std::optional<double> top = {}) {
        if (isOpen()) {
            close();
            return nullptr;
        }
        if (!content_) content_ = make_();
        auto& window = static_cast<UIBase3D&>(*parent());
        double middle = (window.height() - content_->height()) / 2;
        setPosition((window.width() - content_->width()) / 2, top.value_or(middle));
        veil_->setPosition(-x(), -y());
        veil_->setSize(window.width(), window.height());
        window.addChild(*this);  // again, so that it lies above everything else in the window
        addChild(*content_);
        content_->addChildAt(veil_, 0);  // a child of the page, so that both disappear when the page closes itself
        return content_.get();
    }
    bool isOpen() const { return content_ && content_->parent(); }
    void close() {
        if (isOpen()) content_->removeSelf();
    }
    void removedFromStage() override { close(); }

private:
    std::shared_ptr<T> (*make_)();
    std::shared_ptr<T> content_;
    const std::shared_ptr<Image> veil_ = make<Image>("1");
};
