#pragma once
#include "script/Screen.h"
#include "velm/StageObj.h"
#include "velm/UIBase3D.h"

#include <optional>

class UIButton;

// The tabs of a window: buttons of its layout, each with a page or none. One is selected, and its page is shown here.
// What waits on a page is a row, see RedDot.
//   TabPane& tabs = add<TabPane>(then(&BagView::showPage));
//   tabs.additem(btn_1, view_1), tabs.additem<HuiShouView>(btn_2);
// Without a handler the page learns through its dataSource() that its tab was chosen, and which one it is.
class TabPane : public UIBase3D {
public:
    // The handler hears the index. A tap asks first whether the tab is open for the player, by the key of the panel
    // that the buttons stand in; not so without `exeOpen`.
    explicit TabPane(Callback handler = {}, bool exeOpen = true);
    void setClickHandler(Callback handler) { handler_ = std::move(handler); }

    void additem(UIButton& button) { addTab(button, {nullptr, nullptr}); }
    void additem(UIButton& button, UIBase3D& page);
    // The page is made when it is shown first.
    template <class Page> void additem(UIButton& button) {
        addTab(button, {nullptr, []() -> std::shared_ptr<UIBase3D> { return makeObject<Page>(); }});
    }
    // The same for the page of another file.
    void additem(UIButton& button, const Screen<UIBase3D>& page) { addTab(button, {nullptr, nullptr, page}); }
    void addBtnArr(const std::vector<UIButton*>& buttons);
    // Makes a row of buttons in `parent`, one for each of these.
    void addRow(UIBase3D& parent, const std::vector<std::string>& labels);

    int index() const { return index_; }  // -1 before the first one
    // From code nobody is asked. For the tab that is selected already the handler is called only with `exe`.
    void setindex(int index, bool exe = false);
    // Marks only the button.
    void setselected(int index);
    void doubleClick(bool on) { isDoubleClick_ = on; }  // a tap on the selected tab calls the handler again

    UIButton* getBut(int index) const;
    UIBase3D* getCom(int index) const;  // nothing before it was made
    void setCom(int index, std::shared_ptr<UIBase3D> page);
    int length() const { return static_cast<int>(tabs_.size()); }
    UIBase3D* getSelectComponent() const { return getCom(index_); }

    // That it was chosen. A script's page hears it as its tag.
    static void tell(UIBase3D& page, int index);

    // Shows the buttons whose days have come, without gaps between them.
    void refreashButton();
    // All that were visible when they were added.
    void setBtnVis(bool on);

private:
    struct Page {
        std::shared_ptr<UIBase3D> view;
        std::shared_ptr<UIBase3D> (*make)() = nullptr;
        std::optional<Screen<UIBase3D>> other;
    };
    struct TabButton {
        UIButton* button;
        bool wasVisible;
        Page page;
    };
    void addTab(UIButton& button, Page page);
    void tapped(int64_t index);
    void startOver(int index);
    void showPage();
    void tellPackage();
    void tellPage(int index);

    std::vector<TabButton> tabs_;
    std::vector<UIPoint> places_;  // of the buttons in the layout
    Callback handler_;
    const bool exeOpen_;
    bool isDoubleClick_ = false;
    int index_ = -1;
};
