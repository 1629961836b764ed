#include "session/hud/NewYouShangView.h"

#include "gamedata/Definitions.h"
#include "gamedata/events.h"
#include "gamedata/GameStatic.h"
#include "gamedata/Recharges.h"
#include "gamedata/UserData.h"
#include "screens/Column.h"
#include "screens/hooks.h"
#include "screens/panels/buttons.h"
#include "screens/panels/DayAlertView.h"
#include "screens/panels/rules.h"
#include "screens/panels/SystemOpen.h"
#include "screens/panels/UIopenManager.h"
#include "screens/widgets/AddTishi.h"
#include "screens/widgets/events.h"
#include "script/Offer.h"
#include "session/hud/barButtons.h"
#include "session/hud/events.h"
#include "velm/Taps.h"
#include "world/replication/events.h"

namespace {

constexpr double rowStart = 675, startBesideBosses = 590, step = 70;
constexpr NewYouShangView::Row rows[] = {
    {4, rowStart, 20, 20}, {3, rowStart, 90, 90}, {5, rowStart, 160, 160}, {6, rowStart, 230, 230}};
// What finds no room in its row stands where there is some, and what is left over below the last one.
constexpr int columns = 8;
constexpr int staysFolded = 2;

// These call for attention with a dot even where the others keep their ring.
bool isUrgent(std::string_view key) {
    constexpr std::string_view all[] = {"temai", "dayGift", "yuekatouzi"};
    return has(all, key);
}
// What the bar says of its buttons it doesn't have to hear.
bool speaks = false;
template <class... T> void tell(EventOf<T...> event, const std::type_identity_t<T>&... values) {
    speaks = true;
    SendEvent(event, values...);
    speaks = false;
}

bool hasAllCards() {
    return std::ranges::all_of(Recharges::cards, [](auto card) { return Recharges::dayOf(card); });
}

}  // namespace

NewYouShangView::NewYouShangView() {
    ground_.sizeGrid("16,16,16,16");
    ground_.mouseEnabled = false;
    keepClearOf(ground_, Rank::List);
    setChildIndex(ground_, 0);
    const Value& table = ::table("right_button_open");
    for (const BarButton& button : barButtons) {
        UIBase3D* part = getComp(button.name);
        if (!part) continue;
        part->name = button.name;
        if (part != &btn_yongzhezhilu) {
            part->visible(true);
            part->removeSelf();
        }
        const Value& row = table[button.name];
        entries_.push_back({&button, part, row.isNull() ? nullptr : &row});
        part->clickHandler(then([this, i = entries_.size() - 1] { tap(i); }));
    }
    for (HBox* layoutRow : {&youshang1, &youshang2, &youshang3}) layoutRow->removeSelf();
    btn_jieri.removeSelf();
    for (Entry& entry : entries_)
        if (entry.row) watch(entry);
    hearOthers();
    follow(*this, [] { return myself().lvl; }).tell([this](int32_t) { placeTip(); });
    addEvent(Events::MObileHideRightUp, &NewYouShangView::isHideVisi);
    addEvent(Events::update_meirihuodong, [this](const Value& row, bool on) { genXinHuodong(on ? row : Value()); });
    follow(*this, &DateUtil::getBeingOpenActivityData).tell([](const Value& event) {
        SendEvent(Events::update_meirihuodong, event, !event.isNull());
    });
}

// All that one sees of a button follows from what the features say of it.
void NewYouShangView::watch(Entry& entry) {
    Entry* it = &entry;
    auto& button = static_cast<UIButton&>(*entry.part);
    follow(*this, [this, it] { return mayShow(*it); }).tell([this, it](bool on) { place(*it, on); });
    follow(*this, [this, it] { return markOf(*it); }).tell([it](Mark mark) {
        showMark(*it, mark);
        if (*it->button->key) tell(Events::youshangshowgantan, it->button->key, mark == Dot);
    });
    follow(*this, [it] { return ButtonSign::of(it->button->key); }).tell([it](const ButtonLook* sign) {
        showSign(*it, sign ? sign->skin : nullptr);
    });
    if (ButtonPicture::find(entry.button->key))
        follow(*this, [it] {
            return (*ButtonPicture::find(it->button->key))();
        }).tell([it, to = &button](const std::string& skin) {
            if (skin.empty()) return;
            to->skin(skin);
            tell(Events::changebuttonskin, it->button->name, skin);
        });
    if (ButtonCaption::find(entry.button->key))
        follow(*this, [it] {
            return it->isPlaced ? (*ButtonCaption::find(it->button->key))() : "";
        }).tell([it](const std::string& text) { setStatus(*it, text); });
}

void NewYouShangView::place(Entry& entry, bool on) {
    entry.isPlaced = on;
    if (!on && entry.wasShown) tell(Events::removeyoushangbut, entry.button->name);
    if (on && entry.part == &btn_lianzhi)
        SendEvent(Events::send_xinhuodonglist, 1, std::vector{ActivityTag{entry.button->activity}});
    entry.wasShown |= on;
    callLater(&NewYouShangView::layOut);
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
    if (!hasLevel(entry) || (days.size() == 2 && (today < days[0].i() || today > days[1].i()))) return false;
    if (entry.part == &btn_duobaoqibing) return !event_.isNull();
    if (entry.part != &btn_gongneng && !findPanel(entry.button->panel ? entry.button->panel : entry.button->key))
        return false;
    return !entry.button->isActivity || Running::isOn(entry.button->key);
}

// Packs of gifts say by themselves from which level on they are there.
bool NewYouShangView::hasLevel(const Entry& entry) const {
    return entry.part == &btn_xianshilibao || entry.part == &btn_temai || reachLvl(entry.row->i("open_lvl"), Silently);
}

void NewYouShangView::isHideVisi(bool unfolded) {
    thisvis_ = unfolded;
    layOut();
}

void NewYouShangView::layOut() {
    std::vector<Entry*> shown[std::size(rows)], over;
    for (size_t i = 0; i < std::size(rows); ++i) {
        shown[i] = shownIn(rows[i]);
        auto end = shown[i].begin() + std::min<ptrdiff_t>(std::ssize(shown[i]), columns);
        over.insert(over.end(), end, shown[i].end());
        shown[i].erase(end, shown[i].end());
    }
    for (Entry* entry : over) {
        auto free = std::ranges::find_if(shown, [](const auto& row) { return std::ssize(row) < columns; });
        (free == std::end(shown) ? *std::rbegin(shown) : *free).push_back(entry);
    }
    for (size_t i = 0; i < std::size(rows); ++i) layRow(rows[i], shown[i]);
    const Entry* bosses = find("btn_yongzhezhilu");
    bosses_.show(bosses && bosses->isPlaced && thisvis_);
    layGround();
    placeTip();
}

// Else the rows would mix with whoever stands below them.
void NewYouShangView::layGround() {
    constexpr double margin = 8;
    double left = rowStart, right = 0, foot = 0;
    for (const Entry& entry : entries_) {
        const UIBase3D& part = *entry.part;
        if (!part.parent() || &part == &btn_yongzhezhilu) continue;
        left = std::min(left, part.x());
        right = std::max(right, part.x() + step);
        foot = std::max(foot, part.y() + step);
    }
    ground_.visible(thisvis_ && foot > rows[1].y);
    ground_.setPosition(left - margin, rows[0].y - margin);
    ground_.setSize(right - left + margin * 2, foot - rows[0].y + margin * 2);
}

// Below all of them.
void NewYouShangView::placeTip() {
    const Entry* button = find("btn_shouchongjiangli");
    if (button && button->row) tip_.place(button->part->parent() ? button->part : nullptr, (*button->row)["level"]);
    tip_.setPosition(ground_.x() + ground_.width() - tip_.width(), ground_.y() + ground_.height());
}

// Some have a place also where the table names none.
int32_t NewYouShangView::typeOf(const Entry& entry) const {
    const UIBase3D* placed[] = {&btn_temai, &btn_xianshilibao, &btn_duobaoqibing, &btn_gongneng};
    int32_t type = entry.row->i("type");
    return findIn(rows, type, &Row::type) || !has(placed, entry.part) ? type : 5;
}

std::vector<NewYouShangView::Entry*> NewYouShangView::shownIn(const Row& row) {
    std::vector<Entry*> shown;
    for (Entry& entry : entries_) {
        if (!entry.row || typeOf(entry) != row.type || entry.part == &btn_yongzhezhilu) continue;
        if (entry.isPlaced && (thisvis_ || entry.row->i("show_type") == staysFolded)) shown.push_back(&entry);
        else entry.part->removeSelf();
    }
    sortBy(shown, [](const Entry* entry) { return entry->row->i("sort"); });
    return shown;
}

void NewYouShangView::layRow(const Row& row, const std::vector<Entry*>& shown) {
    const Entry* bosses = find("btn_yongzhezhilu");
    double x = row.x == rowStart && thisvis_ && bosses && bosses->isPlaced ? startBesideBosses : row.x;
    int count = 0;
    for (Entry* entry : shown) {
        int line = count / columns, column = count++ % columns;
        UIPoint place{x - column * step, (thisvis_ ? row.y : row.foldedY) + line * step};
        UIBase3D& part = *entry->part;
        if (!part.parent() || part.x() != place.x || part.y() != place.y) Taps::appeared(part);
        part.setPosition(place.x, place.y);
        if (!part.parent()) addChild(part);
    }
}

// What calls there, or what a script says of it.
NewYouShangView::Mark NewYouShangView::markOf(const Entry& entry, std::optional<bool> told) const {
    enum Style { AsRing, AsDot, DotOrRing = 3, DotIfAsked };
    if (!entry.isPlaced) return None;
    if (entry.part == &btn_duobaoqibing) return Ring;
    const char* key = entry.button->key;
    bool isOn = told ? *told : findKey(key) == &entry && RedDot::isOn(key);
    Mark due = isOn ? Dot : None;
    bool isDue = entry.part == &btn_shouchongjiangli && Recharges::shouchon() == Recharges::Due;
    bool isOfBosses = entry.part == &btn_yongzhezhilu;
    if (isDue || isOfBosses || (entry.part == &btn_yueka && hasAllCards())) return due;
    std::string rest = entry.row->s("effect_show2");
    bool hasRest = !rest.empty() && rest != "None";
    switch (entry.row->i("effect_show", -1)) {
        case AsRing: return due ? Ring : None;
        case AsDot: return due;
        case DotOrRing: return !hasRest ? None : due ? Dot : Ring;
        case DotIfAsked: return !hasRest ? None : due && isUrgent(key) ? Dot : Ring;
        default: return None;
    }
}

void NewYouShangView::hearOthers() {
    addEvent(Events::youshangshowgantan, [this](const std::string& key, bool on) {
        if (const Entry* entry = speaks ? nullptr : findKey(key)) showMark(*entry, markOf(*entry, on));
    });
    addEvent(Events::removeyoushangbut, [this](const std::string& name) {
        if (Entry* entry = speaks ? nullptr : find(name)) {
            entry->isPlaced = false;
            callLater(&NewYouShangView::layOut);
        }
    });
    addEvent(Events::showyoushangbut, [this](int32_t, const std::string& name) {
        if (Entry* entry = find(name); entry && entry->row) {
            entry->isPlaced = mayShow(*entry);
            callLater(&NewYouShangView::layOut);
        }
    });
    addEvent(Events::changebuttonskin, [this](const std::string& name, const std::string& skin) {
        if (Entry* entry = speaks ? nullptr : find(name)) static_cast<UIButton*>(entry->part)->skin(skin);
    });
}

void NewYouShangView::showMark(const Entry& entry, Mark mark) {
    UIBase3D& button = *entry.part;
    removeTishi(button);
    if (mark == Ring) showTishi(button, true, button.width() / 2, 28, "quan");
    if (mark == Dot) showTishi(button, true, button.width() - 28, -6);
}

// On the upper edge, where most of the picture and the name stay free, beside the red dot.
void NewYouShangView::setStatus(Entry& entry, const std::string& text) {
    constexpr double height = 18, margin = 2, widest = step - 18;
    constexpr int largest = 16;
    if (!entry.status) {
        entry.ground = &entry.part->add<Image>("1");
        entry.ground->color(0);
        entry.ground->alpha(.6);
        entry.status = &entry.part->add<Label>();
        entry.status->setPosition(margin, -1);
        entry.status->setSize(step, height);
    }
    entry.status->text(text);
    entry.status->size(largest);
    if (double width = entry.status->textWidth(); width > widest)
        entry.status->size(static_cast<int>(largest * widest / width));
    entry.ground->setSize(entry.status->textWidth() + 2 * margin, height);
    entry.ground->visible(!text.empty());
}

void NewYouShangView::tap(size_t index) {
    const BarButton& button = *entries_[index].button;
    if (entries_[index].part == &btn_duobaoqibing) return join();
    if (entries_[index].part == &btn_shouchongjiangli) tip_.close_Click();
    if (entries_[index].part == &btn_yongzhezhilu) bosses_.opened();
    if (entries_[index].part == &btn_gongneng) return session<DayAlertView>().cheak();
    MenuParams request{.type = button.panel ? button.panel : button.key, .index = button.tab, .action = button.action};
    if (const ButtonLook* sign = ButtonSign::of(button.key)) request.index = sign->tab;
    if (button.activity) request.tag = ActivityTag{button.activity};
    UIopenManager::Open(request);
}

// An event of today's schedule has begun or is over.
void NewYouShangView::genXinHuodong(const Value& row) {
    event_ = row;
    if (std::string image = row.s("list_img"); !image.empty()) btn_duobaoqibing.skin("png.zhukong.you." + image);
    setStatus(*find("btn_duobaoqibing"), "进行中");
}

void NewYouShangView::join() {
    if (event_.isNull()) return;
    auto joining = [](const Value& event) -> Asking {
        return {language(215527, event.s("name")),
                {[](const Value& event) { session<GameStatic>().sendes(event); }, event}};
    };
    MyAlert({joining, event_});
}

bool NewYouShangView::isHaveOpenBut(const std::string& key, Tell tell) const {
    const Entry* entry = findKey(key);
    if (!entry || !entry->row || entry->row->i("ts") == 1 || entry->wasShown || mayShow(*entry)) return true;
    reachLvl(entry->row->i("open_lvl"), tell);
    return false;
}

bool NewYouShangView::buttonOver(const std::string& key) const {
    const Entry* entry = findKey(key);
    return entry && entry->wasShown && !entry->isPlaced;
}

bool NewYouShangView::isHaveRedPrompt() const {
    return any(entries_, [](const Entry& entry) { return entry.isPlaced && hasTarget(*entry.part); });
}

static NewYouShangView* bar() { return session().find<NewYouShangView>(); }
static const Registered<NewYouShangView> newYouShangView;
static const Answer isThere(Hooks::isHaveOpenBut,
                            [](const std::string& key) { return !bar() || bar()->isHaveOpenBut(key, Aloud); });
static const Answer isOver(Hooks::buttonOver, [](const std::string& key) { return bar() && bar()->buttonOver(key); });
static const Offer<&NewYouShangView::buttonOver, &NewYouShangView::isHaveRedPrompt> asked;
static const OfferMember barMembers[] = {
    {"isHaveOpenBut", &NewYouShangView::isHaveOpenBut, true},
    {"showBtn",
     [](NewYouShangView&, std::string name, int32_t type) { SendEvent(Events::showyoushangbut, type, name); }, 0},
    {"showEffect", [](NewYouShangView&, std::string key, bool on) { SendEvent(Events::youshangshowgantan, key, on); }},
    {"isHideVisi", [](NewYouShangView&, bool unfolded) { SendEvent(Events::MObileHideRightUp, unfolded); }},
    {"removeBtn", [](NewYouShangView&, std::string name) { SendEvent(Events::removeyoushangbut, name); }},
    {"changeButtonSkin",
     [](NewYouShangView&, std::string name, std::string skin) { SendEvent(Events::changebuttonskin, name, skin); }},
    {"genXinHuodong", [](NewYouShangView&, Value row, bool on) { SendEvent(Events::update_meirihuodong, row, on); },
     false},
};
