#pragma once
#include "features/tasks/escort/escort.h"
#include "putongyabiaoUI.h"
#include "screens/widgets/BaseBoxpanel.h"

// How an escort or a robbery ended, above all windows.
class DartAlertView : public putongyabiaoUI {
public:
    DartAlertView();
    void setData(const CartAward& award, const std::string& text, const std::string& second = {});

private:
    BaseBoxpanel& award_ = add<BaseBoxpanel>(3, 1, SlotLook{.offx = 10, .autohide = true});
};
