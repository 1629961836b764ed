#pragma once
#include "script/Screen.h"
#include "velm/StageObj.h"
#include "velm/UIBase3D.h"

#include <optional>

class UIButton;

// The tabs of a window. Each tab is a button in the layout, and may have a page, which is shown in this component while
// the tab is selected. Tabs show the red dots that features define with RedDot.
//   TabPane& tabs = add<TabPane>(then(&BagView::showPage));
//   tabs.additem(btn_1, view_1);
//   tabs.additem<HuiShouView>(btn_2);
class TabPane : public UIBase3D {
public:
    // The handler is called with the index of the selected tab. Without a handler the dataSource() of the page is
    // called with the index. With `exeOpen` a tap selects only tabs that are open for the player; for that the buttons
    // have to be children of the panel, whose key is its name.
    explicit TabPane(Callback handler = {}, bool exeOpen = true);
    void setClickHandler(Callback handler) { handler_ = std::move(handler); }

    void additem(UIButton& button) { addTab(button, {nullptr, nullptr}); }
    void additem(UIButton& button, UIBase3D& page);
    // The page is created when it is shown for the first time.
    template <class Page> void additem(UIButton& button) {
        addTab(button, {nullptr, []() -> std::shared_ptr<UIBase3D> { return makeObject<Page>(); }});
    }
    // Adds a tab with a page whose class is defined in another file. The page is created when it is shown for the first
    // time.
    void additem(UIButton& button, const Screen<UIBase3D>& page) { addTab(button, {nullptr, nullptr, page}); }
    void addBtnArr(const std::vector<UIButton*>& buttons);
    // Adds tabs with new buttons, which are placed side by side in `parent`.
    void addRow(UIBase3D& parent, const std::vector<std::string>& labels);

    int index() const { return index_; }  // of the selected tab; -1 while none is selected
    // Selects a tab, even if it isn't open for the player yet. If the tab is selected already, the handler is called
    // only with `exe`.
    void setindex(int index, bool exe = false);
    // Marks the button as selected, and changes nothing else.
    void setselected(int index);
    void doubleClick(bool on) { isDoubleClick_ = on; }  // a tap on the selected tab calls the handler again

    UIButton* getBut(int index) const;
    UIBase3D* getCom(int index) const;  // the page, or null if there is none or it wasn't created yet
    void setCom(int index, std::shared_ptr<UIBase3D> page);
    int length() const { return static_cast<int>(tabs_.size()); }
    UIBase3D* getSelectComponent() const { return getCom(index_); }

    // Tells a page that its tab was selected: by its dataSource(), or by `tag` if the page is written in a script.
    static void tell(UIBase3D& page, int index);

    // Shows only the buttons that SystemOpen::PageBtn allows today, without gaps between them.
    void refreashButton();
    // Shows or hides all buttons, except those that were hidden when they were added.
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
    bool mayOpen(int index) const;
    void startOver(int index);
    void showPage();
    void tellPackage();
    void tellPage(int index);

    std::vector<TabButton> tabs_;
    std::vector<UIPoint> places_;  // the positions of the buttons in the layout
    Callback handler_;
    const bool exeOpen_;
    bool isDoubleClick_ = false;
    int index_ = -1;
};
