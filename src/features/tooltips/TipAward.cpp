#include "features/tooltips/TipAward.h"

#include "base/HtmlUtil.h"
#include "screens/widgets/setAwaditem.h"
#include "script/registry.h"
#include "script/session.h"

constexpr double wide = 380;

TipAward::TipAward() {
    ground_.sizeGrid("16,16,16,16");
    text_.isHtml(true), text_.wordWrap(true), text_.size(20);
    text_.setPosition(16, 12), text_.width(wide - 32);
    items_.x(14);
}

void TipAward::showTip(const std::string& text, const Value& items, const Value& counts) {
    text_.text(Html::of(text));
    items_.y(text_.y() + text_.textHeight() + 10);
    setAwaditem(items_, items, counts);
    setSize(wide, items_.y() + 86);
    ground_.setSize(width(), height());
    session<MobiletipsManager>().showTips();
}

MobiletipsManager::MobiletipsManager() {
    closeOther = false;
    clickHandler(then([this] { closeAll(); }));
}

void MobiletipsManager::showTips() {
    setSize(award.width(), award.height());
    uirect = Rectangle{0, 0, width(), height()};
    show();
}

static const Registered<TipAward, MobiletipsManager> tipAward;
