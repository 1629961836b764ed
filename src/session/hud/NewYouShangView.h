#pragma once
#include "base/Tell.h"
#include "gamedata/DateUtil.h"
#include "script/session.h"
#include "session/hud/BossGroup.h"
#include "session/hud/XinShouChongTips.h"
#include "youshangUI.h"

struct BarButton;

// The buttons of activities and shops, in rows at the upper right. A row grows to the left, and folds to the few
// buttons that always stay.
class NewYouShangView : public youshangUI {
public:
    NewYouShangView();

    bool isHaveOpenBut(const std::string& key, Tell tell) const;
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
        bool isPlaced = false, wasShown = false;
    };
    enum Mark { None, Dot, Ring };  // a ring calls for nothing: there is something to see
    void watch(Entry& entry);
    void place(Entry& entry, bool on);
    Mark markOf(const Entry& entry, std::optional<bool> told = {}) const;
    // What others say of a button holds until its own rule says something else.
    void hearOthers();
    static void showMark(const Entry& entry, Mark mark);
    static void showSign(Entry& entry, const char* skin);
    static void setStatus(Entry& entry, const std::string& text);
    void isHideVisi(bool unfolded);
    void layOut();
    void layGround();
    void placeTip();
    int32_t typeOf(const Entry& entry) const;
    std::vector<Entry*> shownIn(const Row& row);
    void layRow(const Row& row, const std::vector<Entry*>& shown);
    void tap(size_t index);
    void genXinHuodong(const Value& row);
    void join();
    Entry* find(std::string_view name);
    // With its row, if it has one. Of two buttons for a panel the later one counts.
    const Entry* findKey(std::string_view key) const;
    bool mayShow(const Entry& entry) const;
    bool hasLevel(const Entry& entry) const;

    Image& ground_ = add<Image>("png.comp.anban");  // under the unfolded rows
    BossGroup bosses_{*this};
    XinShouChongTips& tip_ = session<XinShouChongTips>();
    std::vector<Entry> entries_;
    Value event_;  // the row of the event that runs now
    bool thisvis_ = true;
};
