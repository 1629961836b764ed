#include "screens/widgets/DescLable.h"

#include "engine/text/TextField.h"
#include "screens/widgets/TaskUtil.h"
#include "script/Offer.h"
#include "velm/Image.h"
#include "velm/Label.h"

DescLable::DescLable(double width) : label_(add<Label>()) {
    add<Image>("png.comp.xiaomaoding").setPosition(12, 5);
    label_.x(45);
    label_.width(width);
    label_.size(20);
    label_.leading(8);
    label_.wordWrap(true);
    label_.isHtml(true);
    label_.nativeText.onLink(then([](const std::string& link) { TaskUtil::exeStr(link); }));
}

void DescLable::setText(std::string_view text) { label_.text(text); }

double DescLable::getLastY() const { return y() + label_.textHeight() + 8; }

static std::shared_ptr<Owner> paragraph(double width) { return make<DescLable>(width); }
static const OfferAs paragraphs[] = {{"DescLable.new", paragraph, 375}, {"StrongWenLabel.new", paragraph, 375}};
static const Offer<&DescLable::setText, &DescLable::getLastY> paragraphMembers;
