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

constexpr double rowStart = 675, startBesideBosses = 590, step = 70;  // pixels
constexpr NewYouShangView::Row rows[] = {
    {4, rowStart, 20, 20}, {3, rowStart, 90, 90}, {5, rowStart, 160, 160}, {6, rowStart, 230, 230}};
constexpr int columns = 8;      // buttons that find no room in their row stand in another one
constexpr int staysFolded = 2;  // the column "show_type": the button is also shown while the bar is folded

// Returns whether a button of the activity bar shows a dot when there is something to do for the player. Other buttons
// of the same style only show a ring.
bool isUrgent(std::string_view key) {
    constexpr std::string_view urgentKeys[] = {"temai", "dayGift", "yuekatouzi"};
    return has(urgentKeys, key);
}
// True while the activity bar sends an event about one of its buttons. Scripts send the same events to change a button,
// and the bar must only react to theirs.
bool isSending = false;
template <class... T> void tellScripts(EventOf<T...> event, const std::type_identity_t<T>&... values) {
    isSending = true;
    SendEvent(event, values...);
    isSending = false;
}

bool hasAllCards() {
    return std::ranges::all_of(Recharges::cards, [](auto card) { return Recharges::dayOf(card); });
}

}  // namespace

// Adds the buttons, and follows the rules that say which of them the player sees.
NewYouShangView::NewYouShangView() {
    background_.sizeGrid("16,16,16,16");
    background_.mouseEnabled = false;
    keepClearOf(background_, Rank::List);
    setChildIndex(background_, 0);
    addButtons();
    for (Entry& entry : entries_)
        if (entry.row) watch(entry);
    hearScripts();
    follow(*this, [] { return myself().lvl; }).tell([this](int32_t) { placeTip(); });
    addEvent(Events::MObileHideRightUp, &NewYouShangView::isHideVisi);
    addEvent(Events::update_meirihuodong, [this](const Value& row, bool on) { genXinHuodong(on ? row : Value()); });
    follow(*this, &DateUtil::getBeingOpenActivityData).tell([](const Value& event) {
        SendEvent(Events::update_meirihuodong, event, !event.isNull());
    });
}

// Takes the buttons out of the layout. They are added again when the player may see them.
void NewYouShangView::addButtons() {
    const Value& buttonRows = table("right_button_open");
    for (const BarButton& button : barButtons) {
        UIBase3D* part = getComp(button.name);
        if (!part) continue;
        part->name = button.name;
        if (part != &bossesButton) {  // BossGroup shows and hides this one
            part->visible(true);
            part->removeSelf();
        }
        const Value& row = buttonRows[button.name];
        entries_.push_back({&button, part, row.isNull() ? nullptr : &row});
        part->clickHandler(then([this, i = entries_.size() - 1] { tap(i); }));
    }
    for (HBox* layoutRow : {&firstLayoutRow, &secondLayoutRow, &thirdLayoutRow}) layoutRow->removeSelf();
    holidayButton.removeSelf();
}

// Shows and hides a button and its mark, as the rules of its feature say.
void NewYouShangView::watch(Entry& entry) {
    Entry* it = &entry;
    follow(*this, [this, it] { return mayShow(*it); }).tell([this, it](bool on) { place(*it, on); });
    follow(*this, [this, it] { return markOf(*it); }).tell([it](Mark mark) {
        showMark(*it, mark);
        if (*it->button->key) tellScripts(Events::youshangshowgantan, it->button->key, mark == Dot);
    });
    watchLook(entry);
}

// Features can give their button a sign, another picture, and a short text.
void NewYouShangView::watchLook(Entry& entry) {
    Entry* it = &entry;
    follow(*this, [it] { return ButtonSign::of(it->button->key); }).tell([it](const ButtonLook* sign) {
        showSign(*it, sign ? sign->skin : nullptr);
    });
    if (ButtonPicture::find(entry.button->key))
        follow(*this, [it] { return (*ButtonPicture::find(it->button->key))(); }).tell([it](const std::string& skin) {
            if (skin.empty()) return;
            static_cast<UIButton*>(it->part)->skin(skin);
            tellScripts(Events::changebuttonskin, it->button->name, skin);
        });
    if (ButtonCaption::find(entry.button->key))
        follow(*this, [it] {
            return it->isPlaced ? (*ButtonCaption::find(it->button->key))() : "";
        }).tell([it](const std::string& text) { setStatus(*it, text); });
}

void NewYouShangView::place(Entry& entry, bool on) {
    entry.isPlaced = on;
    if (!on && entry.wasShown) tellScripts(Events::removeyoushangbut, entry.button->name);
    if (on && entry.part == &trainingButton)  // asks the server for the state of this activity
        SendEvent(Events::send_xinhuodonglist, 1, std::vector{ActivityTag{entry.button->activity}});
    if (on) entry.wasShown = true;
    callLater(&NewYouShangView::layOut);
}

// Adds or removes a small picture on a button. Null removes it.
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

const NewYouShangView::Entry* NewYouShangView::find(const UIBase3D& part) const {
    for (const Entry& entry : entries_)
        if (entry.part == &part) return &entry;
    return nullptr;
}
const NewYouShangView::Entry* NewYouShangView::findKey(std::string_view key) const {
    for (size_t i = entries_.size(); i-- > 0;)
        if (entries_[i].button->key == key) return &entries_[i];
    return nullptr;
}

// True if the player may see the button: he has its level, its days have come, this edition of the game has its panel,
// and its activity runs.
bool NewYouShangView::mayShow(const Entry& entry) const {
    const Value& days = (*entry.row)["opentime"];  // the first and the last day, counted from the opening of the server
    int32_t today = DateUtil::kfDayNum() + 1;
    bool isOtherDay = days.size() == 2 && (today < days[0].i() || today > days[1].i());
    if (!hasLevel(entry) || isOtherDay) return false;
    if (entry.part == &eventButton) return !event_.isNull();
    const char* panel = entry.button->panel ? entry.button->panel : entry.button->key;
    bool needsPanel = entry.part != &nextFeatureButton;
    if (needsPanel && !findPanel(panel)) return false;
    return !entry.button->isActivity || Running::isOn(entry.button->key);
}

// The two buttons for packs of gifts have rules of their own for the level.
bool NewYouShangView::hasLevel(const Entry& entry) const {
    bool isForGifts = entry.part == &dailyGiftButton || entry.part == &specialOfferButton;
    return isForGifts || reachLvl(entry.row->i("open_lvl"), Silently);
}

void NewYouShangView::isHideVisi(bool unfolded) {
    isUnfolded_ = unfolded;
    layOut();
}

// True if the button with the list of bosses is shown. It stands at the beginning of the rows.
bool NewYouShangView::showsBosses() const {
    const Entry* bosses = find(bossesButton);
    return bosses && bosses->isPlaced && isUnfolded_;
}

// Puts all visible buttons into their rows. Buttons without room stand in the first row that has some, or else in the
// last one, where they begin a second line.
void NewYouShangView::layOut() {
    std::vector<Entry*> shown[std::size(rows)], withoutRoom;
    for (size_t i = 0; i < std::size(rows); ++i) {
        shown[i] = shownIn(rows[i]);
        auto end = shown[i].begin() + std::min<ptrdiff_t>(std::ssize(shown[i]), columns);
        withoutRoom.insert(withoutRoom.end(), end, shown[i].end());
        shown[i].erase(end, shown[i].end());
    }
    for (Entry* entry : withoutRoom) {
        auto* target = std::ranges::find_if(shown, [](const auto& row) { return std::ssize(row) < columns; });
        if (target == std::end(shown)) --target;
        target->push_back(entry);
    }
    for (size_t i = 0; i < std::size(rows); ++i) layRow(rows[i], shown[i]);
    bosses_.show(showsBosses());
    layBackground();
    placeTip();
}

// Fits the background to the buttons. If only the first row has buttons, there is none.
void NewYouShangView::layBackground() {
    constexpr double margin = 8;
    double left = rowStart, right = 0, bottom = 0;
    for (const Entry& entry : entries_) {
        const UIBase3D& part = *entry.part;
        if (!part.parent() || &part == &bossesButton) continue;
        left = std::min(left, part.x());
        right = std::max(right, part.x() + step);
        bottom = std::max(bottom, part.y() + step);
    }
    background_.visible(isUnfolded_ && bottom > rows[1].y);
    background_.setPosition(left - margin, rows[0].y - margin);
    background_.setSize(right - left + margin * 2, bottom - rows[0].y + margin * 2);
}

// Puts the reminder of the first recharge below the bar.
void NewYouShangView::placeTip() {
    const Entry* entry = find(firstRechargeButton);
    if (entry && entry->row) tip_.place(entry->part->parent() ? entry->part : nullptr, (*entry->row)["level"]);
    tip_.setPosition(background_.x() + background_.width() - tip_.width(), background_.y() + background_.height());
}

// The row of a button. Some buttons stand in the third row if the table has no valid one for them.
int32_t NewYouShangView::typeOf(const Entry& entry) const {
    constexpr int32_t thirdRow = 5;
    const UIBase3D* alwaysPlaced[] = {&specialOfferButton, &dailyGiftButton, &eventButton, &nextFeatureButton};
    int32_t type = entry.row->i("type");
    bool isValid = findIn(rows, type, &Row::type);
    return isValid || !has(alwaysPlaced, entry.part) ? type : thirdRow;
}

// The buttons that are shown in a row, in their order. Those of the row that aren't shown are removed.
std::vector<NewYouShangView::Entry*> NewYouShangView::shownIn(const Row& row) {
    std::vector<Entry*> shown;
    for (Entry& entry : entries_) {
        if (!entry.row || typeOf(entry) != row.type || entry.part == &bossesButton) continue;
        bool isShown = entry.isPlaced && (isUnfolded_ || entry.row->i("show_type") == staysFolded);
        if (isShown) shown.push_back(&entry);
        else entry.part->removeSelf();
    }
    sortBy(shown, [](const Entry* entry) { return entry->row->i("sort"); });
    return shown;
}

// Puts the buttons of a row side by side, from the right to the left. A button that has moved ignores a quick second
// tap, which was meant for another one.
void NewYouShangView::layRow(const Row& row, const std::vector<Entry*>& shown) {
    bool isBesideBosses = row.x == rowStart && showsBosses();
    double right = isBesideBosses ? startBesideBosses : row.x;
    double top = isUnfolded_ ? row.y : row.foldedY;
    int count = 0;
    for (Entry* entry : shown) {
        int line = count / columns, column = count % columns;
        ++count;
        UIPoint place{right - column * step, top + line * step};
        UIBase3D& part = *entry->part;
        bool hasMoved = !part.parent() || part.x() != place.x || part.y() != place.y;
        if (hasMoved) Taps::appeared(part);
        part.setPosition(place.x, place.y);
        if (!part.parent()) addChild(part);
    }
}

// The mark that a button has now. It depends on whether there is something to do for the player: `wish` is what a
// script says about that, and if it is empty the rule of the red dot decides.
NewYouShangView::Mark NewYouShangView::markOf(const Entry& entry, std::optional<bool> wish) const {
    if (!entry.isPlaced) return None;
    if (entry.part == &eventButton) return Ring;
    const char* key = entry.button->key;
    bool isOn = wish ? *wish : findKey(key) == &entry && RedDot::isOn(key);
    // Three buttons show a dot or nothing, whatever mark the table describes: the first recharge while its gift is
    // waiting, the monthly cards when the player has all of them, and the bosses.
    bool hasRechargeGift = entry.part == &firstRechargeButton && Recharges::shouchon() == Recharges::Due;
    bool hasCards = entry.part == &monthlyCardButton && hasAllCards();
    bool ignoresTable = hasRechargeGift || hasCards || entry.part == &bossesButton;
    if (ignoresTable) return isOn ? Dot : None;
    return markByTable(entry, isOn);
}

// The mark as the table of buttons describes it. `isOn` is true if there is something to do for the player.
NewYouShangView::Mark NewYouShangView::markByTable(const Entry& entry, bool isOn) {
    // The column "effect_show". With the last two styles a button always has a mark, if it has a text in
    // "effect_show2".
    enum Style { RingIfOn, DotIfOn, DotOrRing = 3, DotIfUrgent };
    std::string effect = entry.row->s("effect_show2");
    bool hasEffect = !effect.empty() && effect != "None";
    switch (entry.row->i("effect_show", -1)) {
        case RingIfOn: return isOn ? Ring : None;
        case DotIfOn: return isOn ? Dot : None;
        case DotOrRing:
            if (!hasEffect) return None;
            return isOn ? Dot : Ring;
        case DotIfUrgent:
            if (!hasEffect) return None;
            return isOn && isUrgent(entry.button->key) ? Dot : Ring;
        default: return None;
    }
}

// Scripts can change the marks, the pictures and the visibility of buttons. This holds until the rule of the button's
// feature gives another answer.
void NewYouShangView::hearScripts() {
    addEvent(Events::youshangshowgantan, [this](const std::string& key, bool on) {
        const Entry* entry = isSending ? nullptr : findKey(key);
        if (entry) showMark(*entry, markOf(*entry, on));
    });
    addEvent(Events::removeyoushangbut, [this](const std::string& name) {
        Entry* entry = isSending ? nullptr : find(name);
        if (!entry) return;
        entry->isPlaced = false;
        callLater(&NewYouShangView::layOut);
    });
    addEvent(Events::showyoushangbut, [this](int32_t, const std::string& name) {
        Entry* entry = find(name);
        if (!entry || !entry->row) return;
        entry->isPlaced = mayShow(*entry);
        callLater(&NewYouShangView::layOut);
    });
    addEvent(Events::changebuttonskin, [this](const std::string& name, const std::string& skin) {
        Entry* entry = isSending ? nullptr : find(name);
        if (entry) static_cast<UIButton*>(entry->part)->skin(skin);
    });
}

void NewYouShangView::showMark(const Entry& entry, Mark mark) {
    UIBase3D& button = *entry.part;
    removeTishi(button);
    if (mark == Ring) showTishi(button, true, button.width() / 2, 28, "quan");
    if (mark == Dot) showTishi(button, true, button.width() - 28, -6);
}

// Shows a short text on the upper edge of a button, beside the red dot. A long text gets a smaller font.
void NewYouShangView::setStatus(Entry& entry, const std::string& text) {
    constexpr double height = 18, margin = 2, widest = step - 18;
    constexpr int largestFont = 16;
    if (!entry.status) {
        entry.statusBackground = &entry.part->add<Image>("1");
        entry.statusBackground->color(0);
        entry.statusBackground->alpha(.6);
        entry.status = &entry.part->add<Label>();
        entry.status->setPosition(margin, -1);
        entry.status->setSize(step, height);
    }
    entry.status->text(text);
    entry.status->size(largestFont);
    double width = entry.status->textWidth();
    if (width > widest) entry.status->size(static_cast<int>(largestFont * widest / width));
    entry.statusBackground->setSize(entry.status->textWidth() + 2 * margin, height);
    entry.statusBackground->visible(!text.empty());
}

void NewYouShangView::tap(size_t index) {
    const BarButton& button = *entries_[index].button;
    const UIBase3D* part = entries_[index].part;
    if (part == &eventButton) return join();
    if (part == &firstRechargeButton) tip_.close_Click();
    if (part == &bossesButton) bosses_.opened();
    if (part == &nextFeatureButton) return session<DayAlertView>().cheak();
    MenuParams request{.type = button.panel ? button.panel : button.key, .index = button.tab, .action = button.action};
    if (const ButtonLook* sign = ButtonSign::of(button.key)) request.index = sign->tab;
    if (button.activity) request.tag = ActivityTag{button.activity};
    UIopenManager::Open(request);
}

// Keeps the activity of the schedule that runs now, null for none, and shows its picture on the button.
void NewYouShangView::genXinHuodong(const Value& row) {
    event_ = row;
    std::string image = row.s("list_img");
    if (!image.empty()) eventButton.skin("png.zhukong.you." + image);
    setStatus(*find("btn_duobaoqibing"), "进行中");
}

// Asks whether the player wants to go to the activity.
void NewYouShangView::join() {
    constexpr int32_t askToGo = 215527;
    if (event_.isNull()) return;
    auto question = [](const Value& event) -> Asking {
        return {language(askToGo, event.s("name")),
                {[](const Value& event) { session<GameStatic>().sendes(event); }, event}};
    };
    MyAlert({question, event_});
}

bool NewYouShangView::isHaveOpenBut(const std::string& key, Tell tell) const {
    constexpr int32_t alwaysOpen = 1;
    const Entry* entry = findKey(key);
    if (!entry || !entry->row || entry->row->i("ts") == alwaysOpen) return true;
    if (entry->wasShown || mayShow(*entry)) return true;
    reachLvl(entry->row->i("open_lvl"), tell);  // tells the player which level he needs
    return false;
}

bool NewYouShangView::buttonOver(const std::string& key) const {
    const Entry* entry = findKey(key);
    return entry && entry->wasShown && !entry->isPlaced;
}

bool NewYouShangView::isHaveRedPrompt() const {
    return any(entries_, [](const Entry& entry) { return entry.isPlaced && hasTarget(*entry.part); });
}

// The activity bar of the present session; null before it is made.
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
