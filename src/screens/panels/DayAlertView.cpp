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

constexpr int turnTime = 3000;  // milliseconds until the next page is shown

// How the table writes the time of an announcement: in days since the server was opened or merged, or in seconds.
enum Time { SinceOpening = 1, SinceMerge, ServerTime };

int today() { return DateUtil::openday() + 1; }

bool isDue(const Value& row) {
    int32_t type = row.i("time_type");
    bool isMerged = DateUtil::isHeOrOpen();
    bool isForServer = type == ServerTime || (type == SinceOpening && !isMerged) || (type == SinceMerge && isMerged);
    if (!isForServer) return false;
    int64_t now = type == ServerTime ? GlobalConfig::serverSeconds() : today();
    const Value& span = row["time_value"];
    return now >= span[0].i() && now <= span[1].i() && reachLvl(row.i("level"), Silently);
}

const Running announced("yugao", [] { return DayAlertView::due() != nullptr; });

}  // namespace

DayAlertView::DayAlertView() : dots_(add<PagDianView>()) {
    dots_.y(dotsPlaceholder.y());
    dotsPlaceholder.removeSelf();
    closeOther = false;
    closesWithScene(*this);
    click(previousButton, [this] { setSelectIndex(selectIndex_ - 1); });
    click(nextButton, [this] { setSelectIndex(selectIndex_ + 1); });
    click(goButton, [this] { Prompts::exeStr(pages_[selectIndex_].path); });
    click(closeButton, [this] { close(); });
}

const Value* DayAlertView::due() {
    for (const Value& row : table("yugao")["info"].items())
        if (isDue(row)) return &row;
    return nullptr;
}

void DayAlertView::cheak() {
    if (const Value* row = due()) setData(*row);
}

// Shows today's announcement as soon as the player isn't busy. If an announcement is open already, it is replaced at
// once, because it may be the one of yesterday.
void DayAlertView::announce() {
    if (isPopup() || takeTurn(Turn::Offer, then(&DayAlertView::announce))) cheak();
}

// Shows an announcement. Its table row has a page for each feature: the columns contain a link, a picture and a text
// for each page, separated by "|".
void DayAlertView::setData(const Value& row) {
    std::string linkColumn = row.s("path"), imageColumn = row.s("img"), textColumn = row.s("but");
    auto links = split(linkColumn, '|'), images = split(imageColumn, '|'), texts = split(textColumn, '|');
    auto partAt = [](const auto& parts, size_t page) { return std::string(page < parts.size() ? parts[page] : ""); };
    pages_.clear();
    for (size_t page = 0; page < links.size(); ++page) {
        int32_t openingDay = row["kaiqitime"][static_cast<int>(page)].i();
        pages_.push_back({std::string(links[page]), partAt(images, page), partAt(texts, page), openingDay});
    }
    if (pages_.empty()) return;
    type_ = row.i("time_type");
    bool needsDots = pages_.size() > 1;
    dots_.setLen(needsDots ? static_cast<int>(pages_.size()) : 0);
    dots_.upDatePos(width());
    setSelectIndex(0);
    if (!isPopup()) show();
}

// Shows a page of the announcement. The button that leads to the feature is hidden until the feature is open.
void DayAlertView::setSelectIndex(int index) {
    int pages = static_cast<int>(pages_.size());
    if (index < 0 || index >= pages) return;
    selectIndex_ = index;
    const Page& page = pages_[index];
    featureImage.skin(page.img);
    aboutLabel.text(page.desc);
    goButton.label(TaskUtil::getStrName(page.path));
    bool hasOpeningDays = type_ != ServerTime;
    bool isOpen = !hasOpeningDays || today() >= page.day;
    showIf(isOpen, goButton);
    showIf(index > 0, previousButton);
    showIf(index + 1 < pages, nextButton);
    dots_.setIndex(index);
    if (pages > 1) doOnce(turnTime, &DayAlertView::turn);  // shows the next page after some seconds
}

// Shows the next page. While a finger touches the screen the page stays, because the player may be about to tap the
// button of this feature.
void DayAlertView::turn() {
    int next = (selectIndex_ + 1) % static_cast<int>(pages_.size());
    setSelectIndex(UIMouseMgr::isTouched() ? selectIndex_ : next);
}

// Stays open when another window opens, so that the player can return to the announcement.
void DayAlertView::close(const std::string& type) {
    if (type == "other") return;
    clearTimer(&DayAlertView::turn);
    yugaoUI::close(type);
}

static const OfferAs preview("DayAlertView.getInstace", [] { return &session<DayAlertView>(); });
static const Offer<&DayAlertView::cheak, &DayAlertView::setData> previewMembers;
