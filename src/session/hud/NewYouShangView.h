#pragma once
#include "gamedata/DateUtil.h"
#include "session/hud/BossGroup.h"
#include "session/hud/XinShouChongTips.h"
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

    bool isHaveOpenBut(const std::string& key) const;
    bool buttonOver(const std::string& key) const;
    bool isHaveRedPrompt() const;

    // By the type that the table has for it.
    struct Row {
        int type;
        double x, y, foldedY;
    };

private:
    struct Entry {
        const BarButton* button;
        UIBase3D* part;
        const Value* row;           // of the table; null when it has none
        UILabel* status = nullptr;  // how long, or how far it is
        Image *ground = nullptr, *sign = nullptr;
        bool isPlaced = false, wasShown = false, isOver = false;
    };
    bool place(Entry& entry, bool force = false);
    void redraw();
    void upAddButton();
    void upActivities();
    void showNews();
    static void showSign(Entry& entry, const char* skin);
    static void setStatus(Entry& entry, const std::string& text);
    void isHideVisi(bool unfolded);
    void layOut();
    void layGround();
    void refreshMarks();
    void placeTip();
    std::vector<Entry*> shownIn(const Row& row);
    void layRow(const Row& row, const std::vector<Entry*>& shown);
    void tap(size_t index);
    void genXinHuodong(const Value& row, bool on);
    void join();
    Entry* find(std::string_view name);
    // With its row, if it has one. Of two buttons for a panel the later one counts.
    const Entry* findKey(std::string_view key) const;
    bool mayShow(const Entry& entry) const;
    bool hasLevel(const Entry& entry) const;

    Image& ground_ = add<Image>("png.comp.anban");  // under the unfolded rows
    BossGroup bosses_{*this};
    const std::shared_ptr<XinShouChongTips> tip_ = make<XinShouChongTips>();
    std::vector<Entry> entries_;
    Value event_;  // the row of the event that runs now
    bool thisvis_ = true;
};
