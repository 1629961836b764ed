#pragma once
#include "yugaoUI.h"

class PagDianView;

// Announces features that open in the next days. Each has a page with a picture and a button that leads to it. The
// table "yugao" says on which days and from which level an announcement is shown.
class DayAlertView : public yugaoUI {
public:
    DayAlertView();

    void cheak();               // shows the present announcement, if there is one
    void announce();            // the same without a request of the player, as soon as he isn't busy
    static const Value* due();  // the table row of the present announcement, or null
    void setData(const Value& row);
    void close(const std::string& type = {}) override;

private:
    struct Page {
        std::string path, img, desc;
        int day;  // on which the feature opens
    };
    void setSelectIndex(int index);
    void turn();

    std::vector<Page> pages_;
    PagDianView& dots_;
    int selectIndex_ = 0, type_ = 0;
};
