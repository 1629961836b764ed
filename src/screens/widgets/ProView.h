#pragma once
#include "shuxingUI.h"
#include "velm/Image.h"

// A line with an attribute: its name, its value, and whether it would rise or fall.
class ProView : public shuxingUI {
public:
    struct Line {
        std::string name, value, otherPro = {};
        int add = 0;  // 1 better, 2 worse
    };
    void dataSource(const Line& line);
    void dataSource(const Value& record) override;  // a list by name, or a script, gives it as a record
    using shuxingUI::dataSource;

    void setTextType(bool on);  // grey for what the player doesn't have
    void setColor(uint32_t color) { lab_name1.color(color); }
    // Moves the value to the right of where the layout has it.
    void chavxy(double right) { lab_1.x(valueX_ + right); }

private:
    Image& change_ = add<Image>();
    const double valueX_ = lab_1.x();
};
