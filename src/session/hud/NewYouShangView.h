#pragma once
#include "base/Tell.h"
#include "gamedata/DateUtil.h"
#include "script/session.h"
#include "session/hud/BossGroup.h"
#include "session/hud/XinShouChongTips.h"
#include "youshangUI.h"

struct BarButton;

// The activity bar: the buttons of activities and shops in the upper right corner. They stand in rows that grow to the
// left. When the bar is folded, only a few of them are shown.
class NewYouShangView : public youshangUI {
public:
    NewYouShangView();

    // False if the button with this panel isn't there yet. With `tell` the player is told why.
    bool isHaveOpenBut(const std::string& key, Tell tell) const;
    // True if the button was there in this session but has disappeared, because its activity is over.
    bool buttonOver(const std::string& key) const;
    // True if any button has a red dot.
    bool isHaveRedPrompt() const;

    // Where a row begins. `type` is its number in the table of buttons.
    struct Row {
        int type;
        double x, y, foldedY;
    };

private:
    struct Entry {
        const BarButton* button;
        UIBase3D* part;
        const Value* row;           // of the table "right_button_open"; null when it has none
        UILabel* status = nullptr;  // a short text on the button, such as the time that is left
        Image *statusBackground = nullptr, *sign = nullptr;
        bool isPlaced = false;  // the player can see the button when the bar is unfolded
        bool wasShown = false;  // this was so at any time of the session
    };
    // A dot says that the player can do something. A ring only draws attention to the button.
    enum Mark { None, Dot, Ring };
    void addButtons();
    void watch(Entry& entry);
    void watchLook(Entry& entry);
    void place(Entry& entry, bool on);
    Mark markOf(const Entry& entry, std::optional<bool> wish = {}) const;
    static Mark markByTable(const Entry& entry, bool isOn);
    void hearScripts();
    static void showMark(const Entry& entry, Mark mark);
    static void showSign(Entry& entry, const char* skin);
    static void setStatus(Entry& entry, const std::string& text);
    void isHideVisi(bool unfolded);
    void layOut();
    void layBackground();
    void placeTip();
    int32_t typeOf(const Entry& entry) const;
    std::vector<Entry*> shownIn(const Row& row);
    void layRow(const Row& row, const std::vector<Entry*>& shown);
    bool showsBosses() const;
    void tap(size_t index);
    void genXinHuodong(const Value& row);
    void join();
    Entry* find(std::string_view name);
    const Entry* find(const UIBase3D& part) const;
    // The entry of a panel's button. If two buttons open the same panel, it is the later one.
    const Entry* findKey(std::string_view key) const;
    bool mayShow(const Entry& entry) const;
    bool hasLevel(const Entry& entry) const;

    Image& background_ = add<Image>("png.comp.anban");  // only shown while the bar is unfolded
    BossGroup bosses_{*this};
    XinShouChongTips& tip_ = session<XinShouChongTips>();
    std::vector<Entry> entries_;
    Value event_;  // the activity of the schedule that runs now, by its row; null for none
    bool isUnfolded_ = true;
};
