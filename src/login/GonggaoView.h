#pragma once
#include "gonggaoUI.h"
#include "velm/Panel.h"

struct HttpAnswer;

// What the operator has to say to the players, on the login screen.
class GonggaoView : public gonggaoUI {
public:
    GonggaoView();

    // Fetches the notices. When there are any, it raises "gonggaoreturn" and is ready to be shown.
    void getData();

private:
    void noticesCame(const HttpAnswer& answer);
    void showNotice(int index);

    Panel& scrolled_ = add<Panel>();
    int request_ = 0;
};
