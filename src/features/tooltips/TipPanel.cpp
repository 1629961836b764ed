#include "features/tooltips/TipPanel.h"

#include "features/tooltips/TipsButView.h"
#include "gamedata/ColorUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/DragVO.h"
#include "gamedata/UserData.h"
#include "screens/panels/SystemOpen.h"
#include "screens/widgets/attributes.h"
#include "taozhuangjinengUI.h"
#include "tips_equip_bqUI.h"
#include "velm/Label.h"

namespace {

constexpr double columnWidth = 340, shortest = 60, longest = 330;
constexpr uint32_t fits = 0xFAEB96, tooMuch = 0xFF4F4F;

}  // namespace

TipPanel::TipPanel() : rows_(pan_sx.add<VBox>()) {
    closeOther = false;
    img_wp.showTips = false;
    uirect = Rectangle{0, 0, width(), height()};
    pan_sx.uirect = Rectangle{0, 0, pan_sx.width(), pan_sx.height()};
    click(but_1, [this] { act(0); });
    click(but_2, [this] { act(1); });
    click(but_3, [this] { act(2); });
}

void TipPanel::setData(const Hooks::Item& item, bool buttons, const std::string& from) {
    item_ = item, from_ = from;
    rows_.removeAllChild();
    img_wp.data(item);
    showIf(false, bangding, lab_zhiye, lab_xingbei, lab_dj, lab_dengji, yzb);
    fill();
    showActions(buttons ? actions() : std::vector<std::string>());
    arrange();
}

void TipPanel::head(const PropsVO& item) {
    const Value& row = table("item")[item.cid];
    std::string name = item.name;
    if (auto* forged = dynamic_cast<const ForgedVO*>(&item); forged && forged->reglvl > 0)
        name += " +" + std::to_string(forged->reglvl);
    lab_name.text(colored(ColorUtil::getColorStr(ColorUtil::getStrByColor(item.color)), name));
    lab_leixing.text(row.s("type_name"));
    bangding.visible(item.bind || row.b("bind"));
    showIf(item.uselvl > 0, lab_dj, lab_dengji);
    lab_dengji.text(zhuanHuan(item.uselvl));
    lab_dengji.color(hasReached(item.uselvl) ? fits : tooMuch);
}

void TipPanel::addTitle(const std::string& title) { rows_.add<tips_equip_bqUI>().lab_name.text(title); }

void TipPanel::addText(const Html& text) {
    auto& label = rows_.add<Label>();
    label.size(18), label.isHtml(true), label.wordWrap(true), label.leading(6);
    label.color(0xE5E1C3);
    label.width(columnWidth);
    label.text(text);
    label.height(label.textHeight() + 8);
}

void TipPanel::addLine(const ProView::Line& line, bool owned) {
    auto& row = rows_.add<ProView>();
    row.dataSource(line);
    row.setTextType(owned);
}

void TipPanel::addProperty(const Value& property, int32_t job, bool owned) {
    for (const Attribute& attribute : getNeedProArr(getproperArrByFac(property, job), 0, true, false))
        addLine({attributeName(attribute.part) + ":", attribute.value}, owned);
}

void TipPanel::addSkill(int32_t id, int32_t level) {
    std::string cid = std::to_string(id);
    auto& view = rows_.add<taozhuangjinengUI>();
    view.skill_img.skin("png.skill." + cid);
    view.lab_jnmc.text(table("skill")[cid].s("name"));
    view.lab_jnms.text(table("skill_prop")[cid][level - 1].s("desc", table("skill")[cid].s("remark")));
}

void TipPanel::showActions(const std::vector<std::string>& labels) {
    asksCount_ = item_->counts > 1 && any(labels, TipsButView::asksCount);
    showIf(asksCount_, lab_2, but_jiang, but_jia, ditu1, text_num);
    count_.MaxNum = static_cast<int>(item_->counts);
    count_.setNum(count_.MaxNum);
    for (size_t i = 0; i < but_.size(); ++i) {
        but_[i]->visible(i < labels.size());
        if (i < labels.size()) but_[i]->label(labels[i]);
        but_[i]->x(14 + 127 * (static_cast<double>(i) + (3 - static_cast<double>(labels.size())) / 2));
    }
}

// As high as what there is to say.
void TipPanel::arrange() {
    rows_.changeItems();
    double rows = std::clamp(rows_.measureHeight(), shortest, longest);
    pan_sx.height(rows);
    pan_sx.uirect = Rectangle{0, 0, pan_sx.width(), rows};
    pan_sx.scrollTo();
    pan_sx.refresh();
    double bottom = pan_sx.y() + rows + 10;
    xia.y(asksCount_ ? bottom : bottom - 52);
    if (but_1.visible()) bottom += asksCount_ ? 108 : 56;
    di.height(bottom), height(bottom);
    uirect = Rectangle{0, 0, width(), bottom};
}

void TipPanel::act(size_t button) {
    std::string action = but_[button]->label();
    Hooks::Item item = item_;
    close();
    TipsButView::act(action, item, asksCount_ ? count_.getNum() : static_cast<int32_t>(item->counts));
}
