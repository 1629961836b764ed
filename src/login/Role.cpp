#include "login/Role.h"

#include "base/random.h"
#include "base/text.h"
#include "config/GlobalConfig.h"
#include "config/GlobalVar.h"
#include "gamedata/Definitions.h"
#include "gamedata/FilterText.h"
#include "gamedata/modelOf.h"
#include "gamedata/MoreUtil.h"
#include "login/events.h"
#include "login/TamselUtil.h"
#include "screens/widgets/nameTip.h"
#include "velm/App.h"
#include "velm/RowKey.h"
#include "velm/Taps.h"
#include "velm/Tween.h"

namespace {

constexpr int minLength = 2, maxLength = 5;  // of a name, in characters
constexpr int32_t male = 1, female = 2;
constexpr int32_t warrior = 1, mage = 2, taoist = 3;
constexpr int32_t classCount = 3;
constexpr int frameSpeed = 80;       // milliseconds for each picture of a character
constexpr int greetingFrames = 10;   // the first pictures are a greeting, which is only shown once
constexpr int circleDelay = 300;     // milliseconds without an answer before the waiting circle is shown
constexpr int32_t listFull = -1102;  // error code: the account can't have more characters
constexpr int32_t nameTooShort = 212357, nameForbidden = 13035, creationIsClosed = 9999;  // texts
constexpr std::u32string_view forbidden = U"`\"@~!#$%^&*()_+<>?:{},./;'[]\\ ·！#￥（—）：；“”‘、，|《。》？【】";

// Returns a random number from 1 to `count`.
int32_t oneOf(int32_t count) { return std::min(static_cast<int32_t>(chance() * static_cast<float>(count)) + 1, count); }

// The text for an error code of the server when a character can't be created.
std::string refusalOf(int32_t code) {
    switch (code) {
        case -1103: return "该用户名已经被注册";
        case listFull: return "角色列表已满";
        case -1001: return "区服已爆满，请去新区创建";
        default: return language(code);
    }
}

// Marks the button with this number as selected, and the others as not selected. The first one has the number 1.
template <class... B> void markSelected(int number, B&... buttons) {
    int current = 0;
    for (UIButton* button : {static_cast<UIButton*>(&buttons)...}) {
        ++current;
        button->selected(current == number);
    }
}

}  // namespace

Role::Role(IConnectionManager& manager)
    : manager_(manager),
      slots_{Slot{firstNameLabel, firstLevelLabel, firstClassLabel, firstPlateImage, firstClip},
             Slot{secondNameLabel, secondLevelLabel, secondClassLabel, secondPlateImage, secondClip}} {
    nameInput.maxChars(maxLength);
    errorLabel.visible(false);
    for (const Slot& slot : slots_) {
        slot.clip.frameSpeed = frameSpeed;
        slot.clip.mouseEnabled = true;
        slot.clip.uirect = Rectangle{-100, -400, 200, 400};
    }
    handleTaps();
    manager.retRoleList.add(then(&Role::rolesCame));
    manager.roleCreateError.add(then(&Role::refused));
    for (ConnectEvent* event : {&manager.roleSelectedError, &manager.lineSelected})
        event->add(then(&Role::enteringFailed));
    circle_.setPosition(width() / 2, height() / 2);
    Role::updateLayout();
    rolesCame();
}

void Role::handleTaps() {
    auto selectFirst = [this] { setIndex(0); };
    auto selectSecond = [this] { setIndex(1); };
    click(firstClip, selectFirst);
    click(firstPlateImage, selectFirst);
    click(secondClip, selectSecond);
    click(secondPlateImage, selectSecond);
    click(creationView.maleButton, [this] { setSex(male); });
    click(creationView.femaleButton, [this] { setSex(female); });
    click(creationView.warriorButton, [this] { setFaction(warrior); });
    click(creationView.mageButton, [this] { setFaction(mage); });
    click(creationView.taoistButton, [this] { setFaction(taoist); });
    click(randomNameButton, [this] { name_.propose(sex_); });
    click(createButton, &Role::openCreation);
    click(enterButton, &Role::enter);
    click(backButton, &Role::goBack);
}

// The server has refused to let the selected character into the game, or into the line that was chosen for him. The
// code 0 means that he may enter.
void Role::enteringFailed(int32_t code) {
    if (!code) return;
    rolesCame();
    showerr(language(code));
}

void Role::updateLayout() {
    constexpr double margin = 40;  // between the back button and the edge of the display
    App::centerView(*this);
    App::upDateBgsize(backgroundImage);
    backButton.x(margin - x());
}

// The list of characters has arrived or has changed. It also arrives when the client logs in again after a lost
// connection. If the player is typing a name then, the screen stays as it is, unless the number of characters has
// changed.
void Role::rolesCame() {
    wait(false);
    size_t count = manager_.getRoleList().size();
    bool hasName = TextInput::focused() == &nameInput || !nameInput.text().empty();
    bool isTyping = type_ == Creation && hasName;
    if (!isTyping || count != shownCount_) setType(count ? Selection : Creation);
}

// Shows the characters (Selection), or the choice of sex, class and name for a new one (Creation).
void Role::setType(Type type) {
    const std::vector<RoleVO>& roles = manager_.getRoleList();
    bool wasCreated = selectedId_ == newId && roles.size() > shownCount_;
    if (wasCreated) {
        selectedId_ = roles.back().id;
        nameInput.text("");
    }
    type_ = type;
    selectIndex_ = -1;
    shownCount_ = roles.size();
    bool isCreation = type == Creation;
    for (size_t i = 0; i < slots_.size(); ++i) {
        bool hasRole = !isCreation && i < roles.size();
        fill(slots_[i], hasRole ? &roles[i] : nullptr);
    }
    bool hasEmptySlot = !isCreation && roles.size() == 1;
    showIf(isCreation, creationView, randomNameButton, nameInput, nameFrameImage, nameRuleLabel);
    showIf(hasEmptySlot, emptySlotView, createButton);
    titleLabel.text(isCreation ? "创建角色" : "选择角色");
    enterButton.label(isCreation ? "创建角色" : "进入游戏");
    if (isCreation) beginCreation();
    else setIndex(indexToSelect());
}

// Chooses a random sex and class.
void Role::beginCreation() {
    // In editions of the game that only have warriors this table has no rows for the other classes.
    const Value& classes = table("init");
    bool isWarriorOnly = !classes.isNull() && classes[taoist].isNull();
    faction_ = isWarriorOnly ? warrior : oneOf(classCount);
    setSex(oneOf(2));
    setFaction(faction_);
}

// Returns the index of the character that was selected before, or else of the one that was in the game last.
int Role::indexToSelect() const {
    const std::vector<RoleVO>& roles = manager_.getRoleList();
    int previous = placeOf(keyOf(selectedId_), roles);
    bool isVisible = previous >= 0 && previous < std::ssize(slots_);
    if (isVisible) return previous;
    bool isSecondNewer = roles.size() > 1 && roles[0].lastLoginTime <= roles[1].lastLoginTime;
    return isSecondNewer ? 1 : 0;
}

// Shows a character in a slot. Null hides the slot.
void Role::fill(const Slot& slot, const RoleVO* role) {
    showIf(role, slot.name, slot.level, slot.job, slot.plate, slot.clip);
    if (!role) return;
    slot.name.text(role->nickname);
    slot.level.text(std::to_string(role->lvl) + "级");
    slot.job.text(MoreUtil::jobName(role->faction));
    slot.clip.setSourcedata("neiguan", modelOf(role->faction, role->gender), true);
    slot.clip.gotoAndStop(0);
}

void Role::setIndex(int index) {
    if (type_ == Creation || index == selectIndex_) return;
    selectIndex_ = index;
    selectedId_ = manager_.getRoleList()[static_cast<size_t>(index)].id;
    const Slot& selected = slots_[static_cast<size_t>(index)];
    const Slot& other = slots_[static_cast<size_t>(1 - index)];
    other.clip.overhandler({});
    other.clip.gotoAndStop(0);
    other.plate.skin("png.comp.anban");
    selected.plate.skin("png.comp.hang_xuanzhong");
    play(selected.clip);
}

// Plays the animation of a character: first the greeting, and then the rest again and again.
void Role::play(GameClip2D& clip) {
    clip.gotoAndPlay(0);
    clip.overhandler(clip.then([self = &clip] { self->gotoAndPlay(greetingFrames); }));
}

void Role::setSex(int32_t sex) {
    sex_ = sex;
    markSelected(sex, creationView.maleButton, creationView.femaleButton);
    showPreview();
    if (!name_.isTyped()) name_.propose(sex);
}

void Role::setFaction(int32_t faction) {
    faction_ = faction;
    markSelected(faction, creationView.warriorButton, creationView.mageButton, creationView.taoistButton);
    creationView.warriorLabel.visible(faction == warrior);
    creationView.mageLabel.visible(faction == mage);
    creationView.taoistLabel.visible(faction == taoist);
    showPreview();
}

// Shows how the new character will look.
void Role::showPreview() {
    firstClip.visible(true);
    firstClip.setSourcedata("neiguan", modelOf(faction_, sex_), true);
    play(firstClip);
}

// Disables all buttons while the server hasn't answered, so that a second tap doesn't send the request again.
void Role::wait(bool isWaiting) {
    mouseChildren = !isWaiting;
    circle_.visible(false);
    if (isWaiting) doOnce(circleDelay, &Role::showCircle);
    else clearTimer(&Role::showCircle);
}

// Enters the game with the selected character, or creates the new one.
void Role::enter() {
    if (type_ == Creation) return create();
    wait(true);
    manager_.selectRole(selectIndex_);
}

void Role::create() {
    std::string name(trim(nameInput.text()));
    std::string problem = wrongName(name);
    if (!problem.empty()) {
        proposeAnother();
        return showerr(problem);
    }
    wait(true);
    selectedId_ = newId;
    manager_.createRole({.nickname = name, .gender = sex_, .faction = faction_});
}

// Returns a text that says why a character can't have this name, or "" if he can.
std::string Role::wrongName(const std::string& name) const {
    if (unitLength(name) < minLength) return language(nameTooShort);
    bool hasForbiddenSign = any(characters(name), [](char32_t c) { return forbidden.find(c) != forbidden.npos; });
    if (hasForbiddenSign || FilterText::validate(name)) return language(nameForbidden);
    return nameTip(name, "角色名", "#ff0000", minLength, maxLength);
}

// Replaces the name by a random one. The button for creating the character ignores taps for a moment, so that the
// player can't accept the new name before he has read it.
void Role::proposeAnother() {
    name_.propose(sex_);
    Taps::appeared(enterButton, momentToRead);
}

void Role::openCreation() {
    constexpr int noNewCharacters = 4;  // a state of the server
    bool isClosed = GlobalVar::severObj.i("server_statue") == noNewCharacters;
    if (isClosed) showerr(language(creationIsClosed));
    else setType(Creation);
}

// Returns to the characters, to the choice of the server, or to the login. It depends on the channel's module whether
// the player stays logged in while he chooses another server.
void Role::goBack() {
    if (type_ == Creation && !manager_.getRoleList().empty()) return setType(Selection);
    bool staysLoggedIn = GlobalConfig::isHasFlaot;
    GlobalVar::returnXuanFu = staysLoggedIn;
    wait(true);  // logging out may take some time
    if (staysLoggedIn) SendEvent(Events::restGame);
    else TamselUtil::backToLogin();
}

// The server has refused to create the character.
void Role::refused(int32_t code) {
    wait(false);
    if (type_ == Creation && code != listFull) proposeAnother();
    showerr(refusalOf(code));
}

// Shows an error message for a second, and then lets it fade away.
void Role::showerr(const std::string& text) {
    constexpr int duration = 1000;  // milliseconds
    Tween::stop(errorLabel);
    errorLabel.text(text);
    errorLabel.alpha(1);
    errorLabel.visible(true);
    doOnce(duration, [this] {
        constexpr double fadingTime = 1;  // seconds
        Tween::to(errorLabel, fadingTime, {.alpha = 0}, then([this] { errorLabel.visible(false); }));
    });
}
