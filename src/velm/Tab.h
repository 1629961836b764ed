#pragma once
#include "velm/Group.h"

// A row of buttons that switch between the pages of a window.
class Tab : public Group {
public:
    Tab() { direction("horizontal"); }

    // The styles of the labels. They aren't drawn, but layout documents set them. If all four are set, the buttons are
    // arranged in a row, also those that the layout has placed.
    void labelStroke(std::string_view value) { style(0, value); }
    void labelSize(std::string_view value) { style(1, value); }
    void labelBold(std::string_view value) { style(2, value); }
    void labelMargin(std::string_view value) { style(3, value); }

protected:
    void changeLabels() override;

private:
    void style(size_t index, std::string_view value) {
        styles_[index] = value;
        changeLabels();
    }

    std::array<std::string, 4> styles_;
};
