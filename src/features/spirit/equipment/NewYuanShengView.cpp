#include "features/spirit/equipment/events.h"
#include "features/spirit/equipment/messages.h"
#include "features/spirit/equipment/NewYuanShenBag.h"
#include "net/Connection.h"
#include "screens/widgets/TabPane.h"
#include "script/Offer.h"
#include "world/player/events.h"
#include "yuanshendiUI.h"

namespace {

// The window of spirit equipment: the codex, and a page for each way in which spirits grow.
struct NewYuanShengView : yuanshendiUI {
    TabPane& tabs = add<TabPane>();

    NewYuanShengView() {
        tabs.setPosition(24, 106);
        tabs.additem(but_ys, "YuanShengPanel");
        tabs.additem(but_sj, "NewYuanShenShengJi");
        tabs.additem(btn_sx, "NewYuanShenShengXing");
        tabs.additem(btn_cc, "NewYuanShenChuan");
        addEvent(Events::changeyuanshentap, &NewYuanShengView::ChangePanel);
    }
    void ChangePanel(int32_t tab) { tabs.setindex(tab, true); }
    void opened() override {
        ChangePanel(index);
        SendEvent(Events::s_itemlistbuyseq, int32_t{SequenceUtil::YuanXQ});
    }
    void close(const std::string& type) override {
        yuanshendiUI::close(type);
        startOver();
    }
    // What was chosen on one page means nothing on another.
    void startOver() override {
        if (auto& bag = session<NewYuanShenBag>(); bag.isPopup()) bag.close();
    }
};

// Scripts may show its pages in a window of their own.
struct NewYuanShenCotrol : BaseControl {
    NewYuanShenCotrol() {
        addEvent(Events::send_yuanshen_qianghua, [this](int32_t part, std::optional<int32_t> more) {
            con.Send(raiseSpiritStar, part, more.value_or(0));
        });
        reply(Events::s_expnum_yuanshen, [](int32_t fed) { SendEvent(Events::up_expnum_yuanshen, fed); });
        reply(raiseSpiritStar, [](int32_t outcome) {
            Alert(outcome == 1 ? "升星成功" : "升星失败");
            SendEvent(Events::return_shengxing_yuanshen);
        });
        reply(Events::send_yuanshen_shengji, [] {
            session<NewYuanShenGan>().arrYuanData.clear();  // they are eaten
            Alert("升级成功");
            SendEvent(Events::return_shengji_yuanshen);
        });
        reply(Events::send_yuanshen_chuang, [] {
            Alert("传承成功");
            SendEvent(Events::return_chuancheng_yuanshen);
            SendEvent(Events::s_itemlistbuyseq, int32_t{SequenceUtil::YuanBag});
        });
        unknown(Events::send_yuanshen_chuang, [] { SendEvent(Events::return_chuancheng_yuanshen); });
    }
};
// Scripts may have more to do with it.
struct NewYuanShenDataCotrol : BaseControl {
    NewYuanShenDataCotrol() {
        addEvent(Events::send_yuanshen_data, [] {});
    }
};

const Registered<NewYuanShengView> yuanshen("yuanshen");
const OfferMember panelForScripts("ChangePanel", &NewYuanShengView::ChangePanel);
const OfferAs choosesSpirit(
    "NewYuanShengView.setPanelData",
    [](int32_t wanted, SpiritChoice spirit, std::optional<bool> begins) {
        SendEvent(Events::change_shengxing_sj_sx_cc, wanted, spirit, begins);
    },
    nullptr);
const Controller<NewYuanShenCotrol> data;
const Controller<NewYuanShenDataCotrol> moreData;

}  // namespace
