#include "base/text.h"
#include "screens/panels/RewardPage.h"
#include "script/session.h"

namespace {

// The page with rewards for all ingots that the player has bought since the server was opened.
struct XinKfLeiJiChongZhiView : RewardPage {
    Label& rechargedLabel = add<Label>();

    XinKfLeiJiChongZhiView() {
        rechargedLabel.size(18);
        rechargedLabel.color(0xFFD34A);
        rechargedLabel.align("right");
        rechargedLabel.width(240);
        rechargedLabel.setPosition(570, 32);  // beside the time
    }
    void redraw() override {
        RewardPage::redraw();
        rechargedLabel.text("累计充值 " + std::to_string(recharged()));
    }
    static int32_t recharged() { return session<XinHuoDongGanS>().special(XinHuoDongGanS::RechargedSinceOpening); }
    RewardLine lineOf(const ShownRow& row) const override {
        std::string needed = row.data["get_condition1"].s();
        return {row, fillIn(row.data.s("special_condition_desc"), {needed}),
                std::to_string(recharged()) + "/" + needed};
    }
};
const ActivityKind<XinKfLeiJiChongZhiView> xinKfLeiJiChongZhiView(50);

}  // namespace
