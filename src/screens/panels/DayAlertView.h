#pragma once
#include "yugaoUI.h"

class PagDianView;

// What opens in the next days: a page for each feature, with a picture and the way to it. The table "yugao" says what
// is due for whom, and when.
class DayAlertView : public yugaoUI {
public:
    DayAlertView();

    // Shows what is due, and the button on the main screen that leads here; without anything due the button goes.
    void cheak();
    void announce();            // by itself, once the player has time for it
    static const Value* due();  // what there is to announce now, if anything
    void setData(const Value& row);
    void close(const std::string& type = {}) override;

private:
    struct Page {
        std::string path, img, desc;
        int day;  // from which the feature is open
    };
    void setSelectIndex(int index);
    void turn();

    std::vector<Page> DataArr_;
    PagDianView& dots_;
    int selectIndex_ = 0, type_ = 0;
};
