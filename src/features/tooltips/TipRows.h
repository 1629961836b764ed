#pragma once
#include "base/HtmlUtil.h"
#include "screens/widgets/ProView.h"
#include "velm/VBox.h"

class Label;

// The text of a tip, from top to bottom: titles, texts, attributes and skills. With `owned` = false an attribute is
// grey, because the player doesn't have it yet.
class TipRows : public VBox {
public:
    Label& addTitle(const std::string& title);
    Label& addText(const Html& text);
    ProView& addLine(const ProView::Line& line, bool owned = true);
    // Adds the attributes for a class. For `job` 0 it adds the attacks of all classes.
    void addProperty(const Value& property, int32_t job, bool owned = true);
    void addSkill(int32_t id, int32_t level);
};

// The description of a skill at a level. For level 0 it is the general description.
std::string skillText(int32_t id, int32_t level);
