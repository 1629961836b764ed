#pragma once
#include "screens/hooks.h"
#include "screens/widgets/ProView.h"
#include "screens/widgets/ShopNumControl.h"
#include "tipsUI.h"
#include "velm/VBox.h"

struct PropsVO;

// What tells all about an item: its head, a column that scrolls when there is much to say, and buttons for what can be
// done where it lies. Each kind of item has a panel of its own; TipUIManager picks it.
class TipPanel : public tipsUI {
public:
    TipPanel();
    // `from` is the screen in which the item was tapped.
    void setData(const Hooks::Item& item, bool buttons, const std::string& from);

protected:
    virtual void fill() = 0;
    virtual std::vector<std::string> actions() const { return {}; }  // see TipsButView

    void head(const PropsVO& item);
    void addTitle(const std::string& title);
    void addText(const Html& text);
    void addLine(const ProView::Line& line, bool owned = true);
    void addProperty(const Value& property, int32_t job, bool owned = true);
    void addSkill(int32_t id, int32_t level);

    VBox& rows_;
    Hooks::Item item_;
    std::string from_;

private:
    void showActions(const std::vector<std::string>& labels);
    void arrange();
    void act(size_t button);

    ShopNumControl count_{but_jia, but_jiang, text_num};
    bool asksCount_ = false;
};
