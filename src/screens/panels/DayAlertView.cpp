#include "screens/panels/DayAlertView.h"

#include "base/text.h"
#include "config/GlobalConfig.h"
#include "gamedata/DateUtil.h"
#include "gamedata/Definitions.h"
#include "gamedata/Prompts.h"
#include "screens/panels/room.h"
#include "screens/panels/rules.h"
#include "screens/panels/SystemOpen.h"
#include "screens/widgets/PagDianView.h"
#include "screens/widgets/TaskUtil.h"
#include "script/Offer.h"
#include "velm/UIMouseMgr.h"

namespace {

constexpr int turnTime = 3000;

// What its days count from.
enum Time { SinceOpening = 1, SinceMerge, ServerTime };

int today() { return DateUtil::openday() + 1; }

bool isDue(const Value& row) {
    int64_t now = 0;
    switch (row.i("time_type")) {
        case SinceOpening:
            if (DateUtil::isHeOrOpen()) return false;
            now = today();
            break;
        case SinceMerge:
            if (!DateUtil::isHeOrOpen()) return false;
            now = today();
            break;
        case ServerTime: now = GlobalConfig::serverSeconds(); break;
        default: return false;
    }
    const Value& span = row["time_value"];
    return now >= span[0].i() && now <= span[1].i() && reachLvl(row.i("level"), Silently);
}

const Running announced("yugao", [] { return DayAlertView::due() != nullptr; });

}  // namespace

DayAlertView::DayAlertView() : dots_(add<PagDianView>()) {
    dots_.y(btn_fy.y());
    btn_fy.removeSelf();
    closeOther = false;
    closesWithScene(*this);
    click(btn_zuo, [this] { setSelectIndex(selectIndex_ - 1); });
    click(btn_you, [this] { setSelectIndex(selectIndex_ + 1); });
    click(btn_qw, [this] { Prompts::exeStr(DataArr_[selectIndex_].path); });
    click(but_guanbi, [this] { close(); });
}

const Value* DayAlertView::due() {
    for (const Value& row : table("yugao")["info"].items())
        if (isDue(row)) return &row;
    return nullptr;
}

void DayAlertView::cheak() {
    if (const Value* row = due()) setData(*row);
}

// What he reads is told anew at once: on another day it may be something else.
void DayAlertView::announce() {
    if (isPopup() || takeTurn(Turn::Offer, then(&DayAlertView::announce))) cheak();
}

void DayAlertView::setData(const Value& row) {
    std::string paths = row.s("path"), images = row.s("img"), texts = row.s("but");
    auto img = split(images, '|'), desc = split(texts, '|');
    DataArr_.clear();
    for (std::string_view path : split(paths, '|')) {
        size_t i = DataArr_.size();
        auto at = [i](const auto& all) { return std::string(i < all.size() ? all[i] : ""); };
        DataArr_.push_back({std::string(path), at(img), at(desc), row["kaiqitime"][static_cast<int>(i)].i()});
    }
    if (DataArr_.empty()) return;
    type_ = row.i("time_type");
    dots_.setLen(DataArr_.size() > 1 ? static_cast<int>(DataArr_.size()) : 0);
    dots_.upDatePos(width());
    setSelectIndex(0);
    if (!isPopup()) show();
}

void DayAlertView::setSelectIndex(int index) {
    int pages = static_cast<int>(DataArr_.size());
    if (index < 0 || index >= pages) return;
    selectIndex_ = index;
    const Page& page = DataArr_[index];
    tu1.skin(page.img);
    lab_sm.text(page.desc);
    btn_qw.label(TaskUtil::getStrName(page.path));
    showIf(type_ == ServerTime || today() >= page.day, btn_qw);
    showIf(index > 0, btn_zuo);
    showIf(index + 1 < pages, btn_you);
    dots_.setIndex(index);
    if (pages > 1) doOnce(turnTime, &DayAlertView::turn);
}

// Not under a finger: the button would lead to another feature than the one that he has read about.
void DayAlertView::turn() {
    setSelectIndex(UIMouseMgr::isTouched() ? selectIndex_ : (selectIndex_ + 1) % static_cast<int>(DataArr_.size()));
}

// It leads to other windows, and is still there behind them.
void DayAlertView::close(const std::string& type) {
    if (type == "other") return;
    clearTimer(&DayAlertView::turn);
    yugaoUI::close(type);
}

static const OfferAs preview("DayAlertView.getInstace", [] { return &session<DayAlertView>(); });
static const Offer<&DayAlertView::cheak, &DayAlertView::setData> previewMembers;
