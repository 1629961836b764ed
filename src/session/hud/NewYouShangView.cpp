#include "session/hud/NewYouShangView.h"

#include "gamedata/Definitions.h"
#include "gamedata/events.h"
#include "gamedata/GameStatic.h"
#include "gamedata/Recharges.h"
#include "gamedata/UserData.h"
#include "screens/hooks.h"
#include "screens/panels/buttons.h"
#include "screens/panels/DayAlertView.h"
#include "screens/panels/rules.h"
#include "screens/panels/SystemOpen.h"
#include "screens/panels/UIopenManager.h"
#include "screens/widgets/AddTishi.h"
#include "screens/widgets/events.h"
#include "session/events.h"
#include "session/hud/barButtons.h"
#include "session/hud/events.h"
#include "world/entities/events.h"

namespace {

constexpr double rowStart = 675, startBesideBosses = 590, step = 70;
constexpr NewYouShangView::Row rows[] = {
    {4, rowStart, 20, 20}, {3, rowStart, 90, 90}, {5, rowStart, 160, 160}, {6, rowStart, 230, 230}};
// What finds no room in its row stands where there is some, and the last row is as long as it must be.
constexpr size_t columns = 8;
constexpr int staysFolded = 2;
constexpr int afterLevel = 200, afterEntry = 3000;

enum Mark { Ring = 0, Dot = 1, DotOrRing = 3, DotIfAsked = 4 };

// These call for attention with a dot even where the others keep their ring.
bool isUrgent(std::string_view key) {
    constexpr std::string_view all[] = {MenuParams::TeMai, MenuParams::DayGift, "yuekatouzi"};
    return has(all, key);
}
bool hasAllCards() {
    return std::ranges::all_of(Recharges::cards, [](auto card) { return Recharges::dayOf(card); });
}

void mark(UIBase3D& button, bool on, bool ring) {
    removeTishi(button);
    if (ring) showTishi(button, on, button.width() / 2, 28, "quan");
    else showTishi(button, on, button.width() - 22, -6);
}

}  // namespace

NewYouShangView::NewYouShangView() {
    ground_.sizeGrid("16,16,16,16");
    ground_.mouseEnabled = false;
    setChildIndex(ground_, 0);
    const Value& table = ::table("right_button_open");
    for (const BarButton& button : barButtons) {
        UIBase3D* part = getComp(button.name);
        if (!part) continue;
        part->name = button.name;
        if (part != &btn_yongzhezhilu) part->visible(true), part->removeSelf();
        const Value& row = table[button.name];
        entries_.push_back({&button, part, row.isNull() ? nullptr : &row});
        part->clickHandler(then([this, i = entries_.size() - 1] { tap(i); }));
    }
    for (HBox* layoutRow : {&youshang1, &youshang2, &youshang3}) layoutRow->removeSelf();
    btn_jieri.removeSelf();
    addEvent(Events::upyoushangbtn, [this] { doOnce(afterEntry, &NewYouShangView::upAddButton); });
    addEvent(Events::playerlvlup, [this] { doOnce(afterLevel, &NewYouShangView::upAddButton); });
    addEvent(Events::up_zhuansheng_lvls, &NewYouShangView::upAddButton);
    addEvent(Events::showyoushangbut, [this](const std::optional<std::string>& name) {
        if (name) showBtn(*name, true);
        else callLater(&NewYouShangView::upActivities);
    });
    addEvent(Events::removeyoushangbut, &NewYouShangView::removeBtn);
    addEvent(Events::youshangshowgantan, &NewYouShangView::showEffect);
    addEvent(Events::uprichanghuodong_gantan, [this] { callLater(&NewYouShangView::refreshMarks); });
    addEvent(Events::MObileHideRightUp, &NewYouShangView::isHideVisi);
    addEvent(Events::update_meirihuodong, &NewYouShangView::genXinHuodong);
    addEvent(Events::changebuttonskin, [this](const std::string& name, const std::string& skin) {
        if (Entry* entry = find(name)) static_cast<UIButton*>(entry->part)->skin(skin);
    });
    doLoop(1000, &NewYouShangView::showNews);
    upAddButton();
}

// What the features say of their buttons. One whose time is over may have to go.
void NewYouShangView::showNews() {
    for (Entry& entry : entries_) {
        if (!entry.isPlaced) continue;
        const ButtonLook* sign = ButtonSign::of(entry.button->key);
        showSign(entry, sign ? sign->skin : nullptr);
        if (auto picture = ButtonPicture::find(entry.button->key)) {
            std::string skin = (*picture)();
            if (auto& button = static_cast<UIButton&>(*entry.part); !skin.empty() && button.skin() != skin)
                button.skin(skin);
        }
        auto caption = ButtonCaption::find(entry.button->key);
        if (!caption) continue;
        std::string text = (*caption)();
        if (text.empty() && !mayShow(entry)) removeBtn(entry.button->name);
        else setStatus(entry, text);
    }
}

void NewYouShangView::showSign(Entry& entry, const char* skin) {
    if (!entry.sign && !skin) return;
    if (!entry.sign) entry.sign = &entry.part->add<Image>(skin);
    entry.sign->visible(skin);
}

NewYouShangView::Entry* NewYouShangView::find(std::string_view name) {
    for (Entry& entry : entries_)
        if (entry.button->name == name) return &entry;
    return nullptr;
}

const NewYouShangView::Entry* NewYouShangView::findKey(std::string_view key) const {
    for (size_t i = entries_.size(); i-- > 0;)
        if (entries_[i].button->key == key) return &entries_[i];
    return nullptr;
}

bool NewYouShangView::mayShow(const Entry& entry) const {
    const Value& days = (*entry.row)["opentime"];
    int32_t today = DateUtil::kfDayNum() + 1;
    if (days.size() == 2 && (today < days[0].i() || today > days[1].i())) return false;
    if (entry.part == &btn_duobaoqibing) return !event_.isNull();
    if (entry.part != &btn_gongneng && !findPanel(entry.button->panel ? entry.button->panel : entry.button->key))
        return false;
    return !entry.button->isActivity || Running::isOn(entry.button->key);
}

// Packs of gifts say by themselves from which level on they are there.
bool NewYouShangView::hasLevel(const Entry& entry) const {
    return entry.part == &btn_xianshilibao || entry.part == &btn_temai || reachLvl(entry.row->i("open_lvl"));
}

void NewYouShangView::upAddButton() {
    bool isNew = false;
    for (Entry& entry : entries_) isNew |= place(entry);
    if (isNew) redraw();
    placeTip();
}

// Which activities run has changed.
void NewYouShangView::upActivities() {
    for (Entry& entry : entries_) {
        if (!entry.row || !entry.button->isActivity || entry.part == &btn_duobaoqibing) continue;
        entry.isPlaced = hasLevel(entry) && mayShow(entry);
        entry.isOver = !entry.isPlaced && entry.wasShown;
        entry.wasShown |= entry.isPlaced;
    }
    layOut();
    refreshMarks();
}

void NewYouShangView::showBtn(const std::string& name, bool force) {
    Entry* entry = find(name);
    if (entry && place(*entry, force)) callLater(&NewYouShangView::redraw);  // often many come at once
}

bool NewYouShangView::place(Entry& entry, bool force) {
    if (!entry.row || !hasLevel(entry)) return false;
    if (!mayShow(entry)) return removeBtn(entry.button->name), false;
    if (entry.wasShown && !force) return false;
    return entry.wasShown = entry.isPlaced = true;
}

void NewYouShangView::redraw() {
    layOut();
    refreshMarks();
    showNews();
}

void NewYouShangView::refreshMarks() {
    for (const Entry& entry : entries_) {
        std::string marked = entry.isPlaced ? entry.row->s("effect_show2") : "";
        if (!marked.empty() && marked != "None") showEffect(marked, RedDot::isOn(marked));
    }
}

void NewYouShangView::removeBtn(const std::string& name) {
    Entry* entry = find(name);
    if (!entry || !entry->wasShown) return;
    entry->isPlaced = false, entry->isOver = true;
    layOut();
}

void NewYouShangView::isHideVisi(bool unfolded) {
    thisvis_ = unfolded;
    layOut();
    refreshMarks();
}

void NewYouShangView::layOut() {
    std::vector<Entry*> shown[std::size(rows)], over;
    for (size_t i = 0; i < std::size(rows); ++i) {
        shown[i] = shownIn(rows[i]);
        auto end = shown[i].begin() + static_cast<int>(std::min(shown[i].size(), columns));
        over.insert(over.end(), end, shown[i].end());
        shown[i].erase(end, shown[i].end());
    }
    for (Entry* entry : over) {
        auto free = std::ranges::find_if(shown, [](const auto& row) { return row.size() < columns; });
        (free == std::end(shown) ? *std::rbegin(shown) : *free).push_back(entry);
    }
    for (size_t i = 0; i < std::size(rows); ++i) layRow(rows[i], shown[i]);
    const Entry* bosses = find("btn_yongzhezhilu");
    bosses_.show(bosses && bosses->isPlaced && thisvis_);
    placeTip();
    layGround();
}

// Else the rows would mix with whoever stands below them.
void NewYouShangView::layGround() {
    constexpr double margin = 8;
    double left = rowStart, right = 0, foot = 0;
    for (const Entry& entry : entries_) {
        const UIBase3D& part = *entry.part;
        if (!part.parent() || &part == &btn_yongzhezhilu) continue;
        left = std::min(left, part.x()), right = std::max(right, part.x() + step),
        foot = std::max(foot, part.y() + step);
    }
    ground_.visible(thisvis_ && foot > rows[1].y);
    ground_.setPosition(left - margin, rows[0].y - margin);
    ground_.setSize(right - left + margin * 2, foot - rows[0].y + margin * 2);
}

void NewYouShangView::placeTip() {
    const Entry* button = find("btn_shouchongjiangli");
    if (button && button->row) tip_->place(button->part->parent() ? button->part : nullptr, (*button->row)["level"]);
}

std::vector<NewYouShangView::Entry*> NewYouShangView::shownIn(const Row& row) {
    std::vector<Entry*> shown;
    for (Entry& entry : entries_) {
        if (!entry.row || entry.row->i("type") != row.type || entry.part == &btn_yongzhezhilu) continue;
        if (entry.isPlaced && (thisvis_ || entry.row->i("show_type") == staysFolded)) shown.push_back(&entry);
        else entry.part->removeSelf();
    }
    sortBy(shown, [](const Entry* entry) { return entry->row->i("sort"); });
    return shown;
}

void NewYouShangView::layRow(const Row& row, const std::vector<Entry*>& shown) {
    const Entry* bosses = find("btn_yongzhezhilu");
    double x = row.x == rowStart && thisvis_ && bosses && bosses->isPlaced ? startBesideBosses : row.x;
    for (Entry* entry : shown) {
        entry->part->setPosition(x, thisvis_ ? row.y : row.foldedY);
        if (!entry->part->parent()) addChild(*entry->part);
        x -= step;
    }
}

void NewYouShangView::showEffect(const std::string& key, bool on) {
    const Entry* entry = findKey(key);
    if (!entry || !entry->isPlaced || !entry->row) return;
    UIBase3D& button = *entry->part;
    bool isDue = entry->part == &btn_shouchongjiangli && Recharges::shouchon() == Recharges::Due;
    if (isDue || (entry->part == &btn_yueka && hasAllCards())) return mark(button, on, false);
    int style = entry->row->i("effect_show", -1);
    std::string marked = entry->row->s("effect_show2");
    if (style >= DotOrRing && (marked.empty() || marked == "None")) return;
    switch (style) {
        case Ring: return mark(button, on, true);
        case Dot: return mark(button, on, false);
        case DotOrRing: return mark(button, true, !on);
        case DotIfAsked: return mark(button, true, !on || !isUrgent(key));
    }
}

// Over the foot of the picture, where neither the name nor the next row of buttons is in the way.
void NewYouShangView::setStatus(Entry& entry, const std::string& text) {
    constexpr double height = 19, top = 34, widest = step - 6;
    constexpr int largest = 16;
    if (!entry.status) {
        entry.ground = &entry.part->add<Image>("1");
        entry.ground->color(0), entry.ground->alpha(.6), entry.ground->setPosition(0, top),
            entry.ground->setSize(step, height);
        entry.status = &entry.part->add<Label>();
        entry.status->align("center");
        entry.status->setPosition(0, top - 1), entry.status->setSize(step, height);
    }
    entry.status->text(text);
    entry.status->size(largest);
    if (double width = entry.status->textWidth(); width > widest)
        entry.status->size(static_cast<int>(largest * widest / width));
    entry.ground->visible(!text.empty());
}

void NewYouShangView::tap(size_t index) {
    const BarButton& button = *entries_[index].button;
    if (entries_[index].part == &btn_duobaoqibing) return join();
    if (entries_[index].part == &btn_shouchongjiangli) tip_->close_Click();
    if (entries_[index].part == &btn_yongzhezhilu) bosses_.opened();
    if (entries_[index].part == &btn_gongneng) return session<DayAlertView>().cheak();
    MenuParams request{.type = button.panel ? button.panel : button.key, .index = button.tab, .action = button.action};
    if (const ButtonLook* sign = ButtonSign::of(button.key)) request.index = sign->tab;
    if (button.activity) request.tag = ActivityTag{button.activity};
    UIopenManager::Open(request);
}

// An event of today's schedule has begun or is over.
void NewYouShangView::genXinHuodong(const Value& row, bool on) {
    constexpr int32_t siege = 19;
    event_ = on ? row : Value();
    if (!on) return removeBtn("btn_duobaoqibing");
    if (row.i("sort") == siege) SendEvent(Events::up_gongchengzhaoji_btn);
    if (std::string image = row.s("list_img"); !image.empty()) btn_duobaoqibing.skin("png.zhukong.you." + image);
    showBtn("btn_duobaoqibing", true);
    Entry& entry = *find("btn_duobaoqibing");
    if (entry.isPlaced) mark(*entry.part, true, true);
    setStatus(entry, "进行中");
    SendEvent(Events::up_tolvek_state);
    SendEvent(Events::update_shijiebosssstime);
}

void NewYouShangView::join() {
    if (event_.isNull()) return;
    MyAlert(language(215527, event_.s("name")),
            {[](const Value& event) { session<GameStatic>().sendes(event); }, event_});
}

bool NewYouShangView::isHaveOpenBut(const std::string& key) const {
    const Entry* entry = findKey(key);
    if (!entry || !entry->row || entry->row->i("ts") == 1 || entry->wasShown) return true;
    reachLvl(entry->row->i("open_lvl"), true);
    return false;
}

bool NewYouShangView::buttonOver(const std::string& key) const {
    const Entry* entry = findKey(key);
    return entry && entry->isOver;
}

bool NewYouShangView::isHaveRedPrompt() const {
    return any(entries_, [](const Entry& entry) { return entry.isPlaced && hasTarget(*entry.part); });
}

static NewYouShangView* bar() { return session().find<NewYouShangView>(); }
static const Registered<NewYouShangView> newYouShangView;
static const Answer isThere(Hooks::isHaveOpenBut,
                            [](const std::string& key) { return !bar() || bar()->isHaveOpenBut(key); });
static const Answer isOver(Hooks::buttonOver, [](const std::string& key) { return bar() && bar()->buttonOver(key); });
static const Answer shows(Hooks::showActivityButton, [](const std::string& name, bool on) {
    if (bar()) on ? bar()->showBtn(name, true) : bar()->removeBtn(name);
});
