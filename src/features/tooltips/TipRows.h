#pragma once
#include "base/HtmlUtil.h"
#include "screens/widgets/ProView.h"
#include "velm/VBox.h"

class Label;

// What a tip has to say, from top to bottom: titles, texts, attributes and skills.
class TipRows : public VBox {
public:
    Label& addTitle(const std::string& title);
    Label& addText(const Html& text);
    ProView& addLine(const ProView::Line& line, bool owned = true);
    // The attributes of a class; 0 has the attacks of all.
    void addProperty(const Value& property, int32_t job, bool owned = true);
    void addSkill(int32_t id, int32_t level);
};

// What a skill does at a level, or what it is for.
std::string skillText(int32_t id, int32_t level);
