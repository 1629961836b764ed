#include "base/text.h"
#include "screens/panels/RewardPage.h"
#include "script/session.h"

namespace {

// For all that the player has recharged since the server opened.
struct XinKfLeiJiChongZhiView : RewardPage {
    RewardLine lineOf(const ShownRow& row) const override {
        std::string needs = row.data["get_condition1"].s();
        int32_t has = session<XinHuoDongGanS>().special(XinHuoDongGanS::RechargedSinceOpening);
        return {row, fillIn(row.data.s("special_condition_desc"), {needs}), std::to_string(has) + "/" + needs};
    }
};
const Registered<XinKfLeiJiChongZhiView> entered;

}  // namespace
