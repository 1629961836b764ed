#pragma once
#include "saiji_jiesuanUI.h"

// How a match of the season ended, and the others of the day.
class SaiJiOverView : public saiji_jiesuanUI {
public:
    SaiJiOverView();
    void setData(int32_t result, int32_t wins, int32_t total);
    void close(const std::string& type = {}) override;

private:
    void leave() { close(); }
};
