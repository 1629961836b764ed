#include "gamedata/XinHuoDongGanS.h"
#include "hefuUI.h"
#include "screens/panels/ActivityMenu.h"
#include "screens/panels/MenuParams.h"

namespace {

// Celebrates that the server was joined with others.
class XinHeFuView : public hefuUI {
public:
    XinHeFuView() {
        for (Event event : {Event("return_hefuxinlist"), Event("return_xinhuodonglist")})
            addEvent(event, [this] { menu_.refresh(); });
    }
    void show() override {
        hefuUI::show();
        SendEvent("send_yunhaoli_info");
        menu_.show(XinHuoDongGanS::Merge, true);
        showIf(menu_.isEmpty(), zanwu);
        auto* wanted = std::any_cast<ActivityTag>(&tag);
        if (int32_t hid = wanted ? wanted->hid : index > 100 ? index : 0) menu_.select(hid);
    }
    void close(const std::string& type) override {
        hefuUI::close(type);
        menu_.clears();
    }

private:
    ActivityMenu menu_{btnbox, page, "return_hefuawarddata"};
};
const Registered<XinHeFuView> hefu("hefu");

}  // namespace
