#pragma once
#include "velm/View.h"

#include <deque>

// Gains that rise over a progress bar and fade, three at most at a time: gains.push("5").
class ZhuFuZhiAlert : public View {
public:
    enum Kind { Blessing, Luck };

    ZhuFuZhiAlert() { mouseEnabled = mouseChildren = false; }
    void setPtype(Kind kind) { kind_ = kind; }
    // Luck may also be lost.
    void push(const std::string& amount);

private:
    void showNext();
    void show(const std::string& amount);
    void removeOldest();

    Kind kind_ = Blessing;
    std::deque<std::string> waiting_;
    std::deque<std::shared_ptr<View>> shown_;
    bool isIdle_ = true;
};
