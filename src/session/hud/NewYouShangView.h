#pragma once
#include "gamedata/DateUtil.h"
#include "velm/Image.h"
#include "youshangUI.h"

struct BarButton;

// The buttons of activities and shops, in rows at the upper right. A row grows to the left, and folds to the few
// buttons that always stay.
class NewYouShangView : public youshangUI {
public:
    NewYouShangView();

    // Shows a button if its level, its day and its activity allow it; one that was shown before stays as it is unless
    // it is forced. One that may not be there any more goes.
    void showBtn(const std::string& name, bool force = false);
    void removeBtn(const std::string& name);
    // The mark of the panel's button: a dot for something to take, or the ring that it has otherwise.
    void showEffect(const std::string& key, bool on);
    // The line below a button: a countdown, or how far an event is.
    void setStatus(const std::string& name, const std::string& text);

    bool isHaveOpenBut(const std::string& key) const;
    bool buttonOver(const std::string& key) const;
    bool isHaveRedPrompt() const;

private:
    struct Entry {
        const BarButton* button;
        UIBase3D* part;
        const Value* row;  // of the table; null when it has none
        UILabel* status = nullptr;
        bool isPlaced = false, wasShown = false, isOver = false;
    };
    void upAddButton();
    void upActivities();
    void showTimes();
    void isHideVisi(bool unfolded);
    void layOut();
    void refreshMarks();
    void layRow(int type);
    void tap(size_t index);
    void genXinHuodong(const Value& row, bool on);
    void join();
    Entry* find(std::string_view name);
    // With its row, if it has one. Of two buttons for a panel the later one counts.
    const Entry* findKey(std::string_view key) const;
    bool mayShow(const Entry& entry) const;

    std::vector<Entry> entries_;
    Value event_;                                                       // the row of the event that runs now
    Image& festival_ = but_shop.add<Image>("png.zhukong.you.xianshi");  // the mall sells something only in these days
    bool thisvis_ = true;
};
