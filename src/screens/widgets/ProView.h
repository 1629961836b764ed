#pragma once
#include "shuxingUI.h"
#include "velm/Image.h"

// A row with the name and the value of an attribute. An arrow tells whether the value would get better or worse.
class ProView : public shuxingUI {
public:
    struct Line {
        std::string name, value, otherPro = {};
        int add = 0;  // 1 for better, 2 for worse, 0 for no arrow
    };
    void dataSource(const Line& line);
    void dataSource(const Value& record) override;  // the same as a record, from scripts
    using shuxingUI::dataSource;

    void setTextType(bool on);  // false makes the row grey, for an attribute that the player doesn't have
    void setColor(uint32_t color) { lab_name1.color(color); }
    // Moves the value to the right of its place in the layout.
    void chavxy(double right) { lab_1.x(valueX_ + right); }

private:
    Image& change_ = add<Image>();
    const double valueX_ = lab_1.x();
};
