#pragma once
#include "velm/Button.h"

class Panel;

// A button that shows the selected one of several texts. A tap opens a menu with all of them.
class ComboBox : public Button {
public:
    ComboBox();

    // The texts, separated by commas: "first,second,third".
    void labels(std::string_view labels);
    int selectedIndex() const { return selectedIndex_; }
    void selectedIndex(int index);
    // The callback takes the new index.
    void selectHandler(Callback handler) { select_ = std::move(handler); }

    void removedFromStage() override { close(); }

protected:
    void placeLabel(double scale) override;

private:
    void toggleMenu();
    void open();
    std::shared_ptr<Panel> makeMenu();
    void placeMenu(Panel& menu, UIBase3D& window) const;
    void choose(int index);
    double menuHeight() const { return height() * static_cast<double>(labels_.size()); }
    void close();
    void tapped(const UIMouseEvent& event);

    Image& arrow_ = add<Image>();
    std::vector<std::string> labels_;
    std::shared_ptr<UIBase3D> menu_;  // null while it is closed
    Callback select_;
    int selectedIndex_ = -1;
};
