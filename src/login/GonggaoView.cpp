/*
 * Fetches the operator's notices over HTTP and shows them as a list of titles beside the text of
 * the selected one. An answer with notices fills the list, selects its first row and raises an
 * event; the view doesn't add itself to the screen.
 */
#include "login/GonggaoView.h"

#include "config/MobileConfig.h"
#include "gonggao_shangUI.h"
#include "login/events.h"
#include "platform/Http.h"
#include "velm/StageObj.h"

namespace {

struct Title : gonggao_shangUI {
    void dataSource(const Value& notice) override {
        lab_name.text(notice.s("Title"));
        // Centres the title on the button: heights of 40 and 20 give y = 10.
        lab_name.y((btn_fuli.height() - lab_name.textHeight()) / 2);
    }
};

}  // namespace

GonggaoView::GonggaoView() {
    uirect = Rectangle{-2000, -2000, 5000, 5000};
    setPosition((StageObj::initWidth - width()) / 2, (StageObj::initHeight - height()) / 2);
    click(btn_close, [this] { removeSelf(); });
    list_zuo.selectHandler(then(&GonggaoView::showNotice));
    list_zuo.clickRest = true;
    lab_text.isHtml(true), lab_text.wordWrap(true);
    // The panel takes over the label's place and size, so this must happen before the label is
    // moved to the panel's origin.
    scrolled_.setPosition(lab_text.x(), lab_text.y());
    scrolled_.setSize(lab_text.width(), lab_text.height());
    scrolled_.vScrollBarSkin("1");
    scrolled_.addChild(lab_text.self());
    lab_text.setPosition(0, 0);
}

void GonggaoView::getData() {
    const Value& config = MobileConfig::config;
    if (!config.i("pid")) return;
    Http::cancel(request_);
    request_ = Http::send({.url = config.s("server") + "phonetool/Notice.aspx",
                           .query = Value::object({{"agentName", config["pid"]}, {"appid", config["appid"]}})},
                          then(&GonggaoView::noticesCame));
}

void GonggaoView::noticesCame(const HttpAnswer& answer) {
    // Unreadable JSON becomes a null value, which ends like an empty list: no event, and the old
    // rows stay.
    Value notices = parseJson(answer.body).value_or(Value());
    if (notices.items().empty()) return;
    list_zuo.array<Title>(std::vector<Value>(notices.items().begin(), notices.items().end()));
    list_zuo.scrollTo(0);
    list_zuo.selectedIndex(0);
    SendEvent(Events::gonggaoreturn);
}

void GonggaoView::showNotice(int index) {
    const Value* notice = list_zuo.getItem<Value>(index);
    if (!notice) return;
    lab_text.text(notice->s("Context"));
    // The label grows to its full text height before the panel is refreshed, so that long notices
    // can be scrolled.
    lab_text.height(lab_text.textHeight());
    lab_time.text("公告更新时间:" + notice->s("time"));
    scrolled_.refresh();
    scrolled_.scrollTo();
}
