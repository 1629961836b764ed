#include "base/text.h"
#include "screens/panels/RewardPage.h"
#include "script/session.h"

namespace {

// For all that the player has recharged since the server opened.
struct XinKfLeiJiChongZhiView : RewardPage {
    Label& sum = add<Label>();

    XinKfLeiJiChongZhiView() {
        sum.size(18);
        sum.color(0xFFD34A);
        sum.align("right");
        sum.width(240);
        sum.setPosition(570, 32);  // beside the time
    }
    void redraw() override {
        RewardPage::redraw();
        sum.text("累计充值 " + std::to_string(recharged()));
    }
    static int32_t recharged() { return session<XinHuoDongGanS>().special(XinHuoDongGanS::RechargedSinceOpening); }
    RewardLine lineOf(const ShownRow& row) const override {
        std::string needs = row.data["get_condition1"].s();
        return {row, fillIn(row.data.s("special_condition_desc"), {needs}), std::to_string(recharged()) + "/" + needs};
    }
};
const ActivityKind<XinKfLeiJiChongZhiView> xinKfLeiJiChongZhiView(50);

}  // namespace
