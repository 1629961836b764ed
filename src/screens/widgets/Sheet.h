#pragma once
#include "script/registry.h"
#include "velm/Image.h"

// Lies in the middle of its window, which is veiled, when a button has opened it, until the same button or the window
// is closed:
//   Sheet<SaiJiPList>& list_ = add<Sheet<SaiJiPList>>();
//   click(btn_pm, [this] { if (SaiJiPList* list = list_.turn()) list->dataSource(Value()); });
template <class T> class Sheet : public UIBase3D {
public:
    explicit Sheet(std::shared_ptr<T> (*make)() = makeObject<T>, bool veils = true) : make_(make) {
        veil_->visible(veils);
        veil_->color(0);
        veil_->alpha(.6);
        veil_->mouseEnabled = false;
    }

    // What is on it when it has come; nothing when it goes. With `top` it stands that far below the window's edge.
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
        window.addChild(*this);  // above all else
        addChild(*content_);
        content_->addChildAt(veil_, 0);  // what is on it may go by itself, and takes that along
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
