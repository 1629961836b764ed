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

constexpr int shortest = 2, longest = 5;  // characters of a name
constexpr int frameSpeed = 80, loopFrom = 10;
constexpr int unseen = 300;  // milliseconds that nobody takes for waiting
constexpr std::u32string_view forbidden = U"`\"@~!#$%^&*()_+<>?:{},./;'[]\\ ·！#￥（—）：；“”‘、，|《。》？【】";

int32_t oneOf(int32_t count) { return std::min(static_cast<int32_t>(chance() * static_cast<float>(count)) + 1, count); }

std::string refusalOf(int32_t code) {
    switch (code) {
        case -1103: return "该用户名已经被注册";
        case -1102: return "角色列表已满";
        case -1001: return "区服已爆满，请去新区创建";
        default: return language(code);
    }
}

template <class... B> void choose(int index, B&... buttons) {
    int i = 0;
    (buttons.selected(i++ == index), ...);
}

}  // namespace

Role::Role(IConnectionManager& manager)
    : manager_(manager),
      slots_{Slot{lab_1, lab_2, lab_3, namedi1, clip_1}, Slot{lab_4, lab_5, lab_6, namedi2, clip_2}} {
    lab_mingzi.maxChars(longest);
    lab_sm.visible(false);
    for (const Slot& slot : slots_) {
        slot.clip.frameSpeed = frameSpeed;
        slot.clip.mouseEnabled = true;
        slot.clip.uirect = Rectangle{-100, -400, 200, 400};
    }
    auto first = [this] { setIndex(0); };
    auto second = [this] { setIndex(1); };
    click(clip_1, first);
    click(namedi1, first);
    click(clip_2, second);
    click(namedi2, second);
    click(view_1.btn_nan, [this] { setSex(1); });
    click(view_1.btn_nv, [this] { setSex(2); });
    click(view_1.btn_zhan, [this] { setFaction(1); });
    click(view_1.btn_fa, [this] { setFaction(2); });
    click(view_1.btn_dao, [this] { setFaction(3); });
    click(btn_tz, [this] { name_.propose(sex_); });
    click(btn_cj, &Role::openCreation);
    click(btn_jr, &Role::enter);
    click(btn_fh, &Role::goBack);
    manager.retRoleList.add(then(&Role::rolesCame));
    manager.roleCreateError.add(then(&Role::refused));
    for (ConnectEvent* event : {&manager.roleSelectedError, &manager.lineSelected})
        event->add(then([this](int32_t code) {
            if (!code) return;
            rolesCame();
            showerr(language(code));
        }));
    circle_.setPosition(width() / 2, height() / 2);
    Role::updateLayout();
    rolesCame();
}

void Role::updateLayout() {
    constexpr double margin = 40;
    App::centerView(*this);
    App::upDateBgsize(beijing);
    btn_fh.x(margin - x());  // at the edge of the display, however wide that is
}

// They come again after a lost link; then a name that is being typed stays, unless the character is there by now.
void Role::rolesCame() {
    wait(false);
    size_t count = manager_.getRoleList().size();
    bool isTyping = type_ == Creation && (TextInput::focused() == &lab_mingzi || !lab_mingzi.text().empty());
    if (!isTyping || count != shown_) setType(count ? Selection : Creation);
}

void Role::setType(Type type) {
    const std::vector<RoleVO>& roles = manager_.getRoleList();
    if (chosen_ == newOne && roles.size() > shown_) {
        chosen_ = roles.back().id;
        lab_mingzi.text("");  // that name is taken now
    }
    type_ = type;
    selectIndex_ = -1;
    shown_ = roles.size();
    for (size_t i = 0; i < slots_.size(); ++i) fill(slots_[i], type && i < roles.size() ? &roles[i] : nullptr);
    bool isCreation = type == Creation, isPlaceLeft = type == Selection && roles.size() == 1;
    showIf(isCreation, view_1, btn_tz, lab_mingzi, namedi, lab_guize);
    showIf(isPlaceLeft, view_2, btn_cj);
    lab_biaoti.text(isCreation ? "创建角色" : "选择角色");
    btn_jr.label(isCreation ? "创建角色" : "进入游戏");  // nobody can take back a character
    if (isCreation) {
        bool isWarriorOnly = !table("init").isNull() && table("init")[3].isNull();
        faction_ = isWarriorOnly ? 1 : oneOf(3);
        setSex(oneOf(2));
        setFaction(faction_);
    } else {
        int chosen = placeOf(keyOf(chosen_), roles);
        bool isInView = chosen >= 0 && chosen < std::ssize(slots_);
        setIndex(isInView ? chosen : roles.size() > 1 && roles[0].lastLoginTime <= roles[1].lastLoginTime);
    }
}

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
    chosen_ = manager_.getRoleList()[static_cast<size_t>(index)].id;
    const Slot &chosen = slots_[static_cast<size_t>(index)], &other = slots_[static_cast<size_t>(1 - index)];
    other.clip.overhandler({});
    other.clip.gotoAndStop(0);
    other.plate.skin("png.comp.anban");
    chosen.plate.skin("png.comp.hang_xuanzhong");
    play(chosen.clip);
}

// The first frames are a greeting; then it goes on without them.
void Role::play(GameClip2D& clip) {
    clip.gotoAndPlay(0);
    clip.overhandler(clip.then([self = &clip] { self->gotoAndPlay(loopFrom); }));
}

void Role::setSex(int32_t sex) {
    sex_ = sex;
    choose(sex - 1, view_1.btn_nan, view_1.btn_nv);
    showPreview();
    if (!name_.isTyped()) name_.propose(sex);
}

void Role::setFaction(int32_t faction) {
    faction_ = faction;
    choose(faction - 1, view_1.btn_zhan, view_1.btn_fa, view_1.btn_dao);
    showIf(faction == 1, view_1.lab_zs);
    showIf(faction == 2, view_1.lab_fs);
    showIf(faction == 3, view_1.lab_ds);
    showPreview();
}

void Role::showPreview() {
    clip_1.visible(true);
    clip_1.setSourcedata("neiguan", modelOf(faction_, sex_), true);
    play(clip_1);
}

// One request at a time: a second tap would enter twice.
void Role::wait(bool on) {
    mouseChildren = !on;
    circle_.visible(false);
    if (on) doOnce(unseen, &Role::showCircle);
    else clearTimer(&Role::showCircle);
}

void Role::enter() {
    if (type_ == Creation) return create();
    wait(true);
    manager_.selectRole(selectIndex_);
}

void Role::create() {
    std::string name(trim(lab_mingzi.text()));
    if (std::string why = wrongName(name); !why.empty()) {
        proposeAnother();
        return showerr(why);
    }
    wait(true);
    chosen_ = newOne;
    manager_.createRole({.nickname = name, .gender = sex_, .faction = faction_});
}

std::string Role::wrongName(const std::string& name) const {
    if (unitLength(name) < shortest) return language(212357);
    bool isForbidden = any(characters(name), [](char32_t c) { return forbidden.find(c) != forbidden.npos; });
    if (isForbidden || FilterText::validate(name)) return language(13035);
    return nameTip(name, "角色名", "#ff0000", shortest, longest);
}

// Nobody goes through life with a name that he hasn't read.
void Role::proposeAnother() {
    name_.propose(sex_);
    Taps::appeared(btn_jr, momentToRead);
}

void Role::openCreation() {
    constexpr int creationClosed = 4;
    if (GlobalVar::severObj.i("server_statue") == creationClosed) showerr(language(9999));
    else setType(Creation);
}

void Role::goBack() {
    if (type_ == Creation && !manager_.getRoleList().empty()) return setType(Selection);
    GlobalVar::returnXuanFu = GlobalConfig::isHasFlaot;
    wait(true);  // the module may take its time
    GlobalVar::returnXuanFu ? SendEvent(Events::restGame) : TamselUtil::backToLogin();
}

void Role::refused(int32_t code) {
    constexpr int listFull = -1102;
    wait(false);
    if (type_ == Creation && code != listFull) proposeAnother();
    showerr(refusalOf(code));
}

// For a second; then it fades away.
void Role::showerr(const std::string& text) {
    Tween::stop(lab_sm);
    lab_sm.text(text);
    lab_sm.alpha(1);
    lab_sm.visible(true);
    doOnce(1000, [this] { Tween::to(lab_sm, 1, {.alpha = 0}, then([this] { lab_sm.visible(false); })); });
}
