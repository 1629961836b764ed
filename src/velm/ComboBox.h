#pragma once
#include "velm/Button.h"

// A button that shows one of several texts, and all of them below it while one is chosen.
class ComboBox : public Button {
public:
    ComboBox();

    // "first,second,third"
    void labels(std::string_view labels);
    int selectedIndex() const { return selectedIndex_; }
    void selectedIndex(int index);
    // Hears the index.
    void selectHandler(Callback handler) { select_ = std::move(handler); }

    void removedFromStage() override { close(); }

protected:
    void placeLabel(double scale) override;

private:
    void turn();
    void open();
    void close();
    void tapped(const UIMouseEvent& event);

    Image& arrow_ = add<Image>();
    std::vector<std::string> labels_;
    std::shared_ptr<UIBase3D> choice_;
    Callback select_;
    int selectedIndex_ = -1;
};
