#include "gamedata/Definitions.h"
#include "huodong_expfazhenUI.h"
#include "screens/panels/ActivityRowsPanel.h"
#include "screens/widgets/ClipText.h"

namespace {

constexpr int32_t askToBuy = 215431;

// A circle of spells that is sold once: monsters bring more experience from then on.
class XinExpFaZhengView : public huodong_expfazhenUI, public ActivityRowsPanel {
public:
    XinExpFaZhengView() { click(but_gm, &XinExpFaZhengView::buy); }

private:
    void redraw() override {
        auto row = introduce(tiaojian, time);
        if (!row) return;
        offer_ = *row;
        const Value& buff = table("state")[offer_.data["award_num"].i()];
        if (!buff.isNull()) percent_.text(buff.s("percent"));
        view_model.setSourcedata("effect", offer_.data.s("special_condition_desc"), true);
        lab_yb.text(std::to_string(price()));
        clip_qianbi.index(currency() - 1);
        showIf(!offer_.isDone(), lab_yb, clip_qianbi, but_gm);
        showIf(offer_.isDone(), yijihuo);
    }
    int32_t currency() const { return offer_.data.i("get_condition1"); }
    int32_t price() const { return offer_.data.i("get_condition1_num"); }
    void buy() {
        auto buying = [](const ShownRow& offer, const Price& price) { return offer.asking(language(askToBuy), price); };
        MyAlert({buying, offer_, Price(currency(), price())});
    }

    ShownRow offer_;
    ClipText& percent_ = addOver<ClipText>(clip_shuzi, "png.comp.num.clip_zhanli");
};
const ActivityKind<XinExpFaZhengView> xinExpFaZhengView(38);

}  // namespace
