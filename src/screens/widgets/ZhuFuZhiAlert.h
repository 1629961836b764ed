#pragma once
#include "velm/View.h"

#include <deque>

// Shows how much a progress has grown, as numbers that rise above the progress bar: gains.push("5"). At most three
// numbers are visible at the same time.
class ZhuFuZhiAlert : public View {
public:
    enum Kind { Blessing, Luck };

    ZhuFuZhiAlert() { mouseEnabled = mouseChildren = false; }
    void setPtype(Kind kind) { kind_ = kind; }
    void push(const std::string& amount);  // a loss of luck begins with "-"

private:
    void showNext();
    void show(const std::string& amount);
    void removeOldest();

    Kind kind_ = Blessing;
    std::deque<std::string> waiting_;
    std::deque<std::shared_ptr<View>> shown_;
    bool isIdle_ = true;
};
