#include "features/spirit/equipment/events.h"
#include "features/spirit/equipment/messages.h"
#include "features/spirit/equipment/NewYuanShenBag.h"
#include "net/Connection.h"
#include "screens/widgets/TabPane.h"
#include "script/Offer.h"
#include "world/player/events.h"
#include "yuanshendiUI.h"

namespace {

// The window of spirits (元神). One tab shows all of them, and the others are for improving them.
struct NewYuanShengView : yuanshendiUI {
    TabPane& tabs = add<TabPane>();

    NewYuanShengView() {
        tabs.setPosition(24, 106);
        tabs.additem(codexTabButton, "YuanShengPanel");
        tabs.additem(levelTabButton, "NewYuanShenShengJi");
        tabs.additem(starTabButton, "NewYuanShenShengXing");
        tabs.additem(inheritTabButton, "NewYuanShenChuan");
        addEvent(Events::changeyuanshentap, &NewYuanShengView::showTab);
    }
    void showTab(int32_t tab) { tabs.setindex(tab, true); }
    void opened() override {
        showTab(index);
        SendEvent(Events::s_itemlistbuyseq, int32_t{SequenceUtil::YuanXQ});
    }
    void close(const std::string& type) override {
        yuanshendiUI::close(type);
        startOver();
    }
    // Closes the bag of spirits, because it was opened for the page that was shown before.
    void startOver() override {
        auto& bag = session<NewYuanShenBag>();
        if (bag.isPopup()) bag.close();
    }
};

// Sends the commands for spirits. It doesn't belong to the window, because scripts can show its pages in their own
// ones.
struct NewYuanShenCotrol : BaseControl {
    NewYuanShenCotrol() {
        // A spirit gets another star.
        addEvent(Events::send_yuanshen_qianghua, [this](int32_t part, std::optional<int32_t> more) {
            con.Send(raiseSpiritStar, part, more.value_or(0));
        });
        reply(raiseSpiritStar, [](int32_t outcome) {
            constexpr int32_t succeeded = 1;
            Alert(outcome == succeeded ? "升星成功" : "升星失败");
            SendEvent(Events::return_shengxing_yuanshen);
        });
        // The server tells how much experience the spirits have got today.
        reply(Events::s_expnum_yuanshen,
              [](int32_t experienceToday) { SendEvent(Events::up_expnum_yuanshen, experienceToday); });
        // The level of a spirit was raised.
        reply(Events::send_yuanshen_shengji, [] {
            session<NewYuanShenGan>().chosenMaterial.clear();  // these spirits were used up
            Alert("升级成功");
            SendEvent(Events::return_shengji_yuanshen);
        });
        // A spirit has handed its level and its stars on to another one. If the connection was lost before the answer,
        // the client doesn't know whether that has happened, so it only updates the page.
        reply(Events::send_yuanshen_chuang, [] {
            Alert("传承成功");
            SendEvent(Events::return_chuancheng_yuanshen);
            SendEvent(Events::s_itemlistbuyseq, int32_t{SequenceUtil::YuanBag});
        });
        unknown(Events::send_yuanshen_chuang, [] { SendEvent(Events::return_chuancheng_yuanshen); });
    }
};
// Has a listener without an effect for an event that scripts send. Scripts can add their own listeners to this object.
struct NewYuanShenDataCotrol : BaseControl {
    NewYuanShenDataCotrol() {
        addEvent(Events::send_yuanshen_data, [] {});
    }
};

const Registered<NewYuanShengView> yuanshen("yuanshen");
const OfferMember panelForScripts("ChangePanel", &NewYuanShengView::showTab);
const OfferAs choosesSpirit(
    "NewYuanShengView.setPanelData",
    [](int32_t page, SpiritChoice spirit, std::optional<bool> begins) {
        SendEvent(Events::change_shengxing_sj_sx_cc, page, spirit, begins);
    },
    nullptr);
const Controller<NewYuanShenCotrol> data;
const Controller<NewYuanShenDataCotrol> moreData;

}  // namespace
