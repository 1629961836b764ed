#include "session/hud/MZhuTishi3DS.h"

#include "animations/GameClip2D.h"
#include "gamedata/DateUtil.h"
#include "gamedata/events.h"
#include "screens/alerts/alerts.h"
#include "screens/panels/rules.h"
#include "screens/panels/SystemOpen.h"
#include "screens/panels/UIopenManager.h"
#include "screens/Watcher.h"
#include "script/Offer.h"
#include "session/hud/events.h"
#include "session/hud/HudModes.h"
#include "velm/Button.h"
#include "velm/Taps.h"
#include "world/events.h"
#include "world/map/MapUtil.h"

namespace {

constexpr int32_t noHeroesHere = 215393;               // text
constexpr double greatestWidth = 520;                  // up to the skills; older prompts without room are hidden
constexpr int32_t privateTalk = 2, fallenHeroes = 21;  // numbers of prompts
constexpr int32_t privateTalkLevel = 70;

// A prompt, and the panel that it opens.
struct Prompt {
    int32_t type;            // its number
    const char *skin, *key;  // its picture, and the key of the panel, or ""
    int tab = 0;
    std::any tag = {};
    bool stays = false;  // a tap doesn't remove it
};

const Prompt prompts[] = {
    {0, "but_jiaoyi", ""},
    {1, "but_jiayou", "haoyou", 3},
    {privateTalk, "but_siliao", "mobileChat", 5},
    {3, "but_rubang", "hanghui", 0, 1},
    {4, "but_youjian", "youjian"},
    {5, "but_zudui", "teamsq", 0, {}, true},
    {6, "but_jingyanqiu", "chaojijingyan"},
    {7, "anniu_hong", "hongbao"},
    {8, "anniu_xuanshang", "xuanshang"},
    {10, "btn_vip", "quanli"},
    {11, "but_yaoyiyao", "hanghui", 1, 1},
    {12, "but_tejie", "quanli", 1},
    {13, "but_guanghui", "guanghuizhilu"},
    {14, "but_she", "shiqu"},
    {15, "but_hongbao", "redbag", 0, {}, true},
    {17, "anniu_jian", "worldmap", 2},
    {18, "anniu_li", "temai", 0, 0, true},
    {19, "anniu_yx", "temai", 0, 1},
    {20, "anniu_xs", "dayGift", 0, 1},
    {21, "nniu_zhao", "hero"},
    {22, "anniu_nei", "chaojineigong"},
    {23, "anniu_zhishengping", "zhishengping"},
    {30, "but_zuduilt", "mobileChat", 3},
    {40, "btn_sj", "saijitishi", 0, {}, true},
    {41, "anniu_jiemeng", "tongmeng", 0, {}, true},
};

const Prompt* find(int32_t type) { return findIn(prompts, type, &Prompt::type); }

std::shared_ptr<UIButton> makeButton(const Prompt& prompt) {
    auto button = make<Button>();
    button->name = prompt.skin;
    button->stateNum(1);
    button->skin(std::string("png.zhukong.ti.") + prompt.skin);
    auto glow = make<GameClip2D>();
    glow->setSourcedata("effect", "huxiguang", true);
    glow->setPosition(button->width() / 2, button->height() / 2);
    button->addChild(glow);
    return button;
}

}  // namespace

// Follows what can wait for the player, and shows or removes the prompts for it.
MZhuTishi3DS::MZhuTishi3DS() {
    space(4);
    autoWidth(true);
    addEvent(Events::zhutishi, &MZhuTishi3DS::Tishi);  // other features show and remove their prompts by these events
    addEvent(Events::guanzhutishi, &MZhuTishi3DS::removeTishi);
    // The prompts move when the on-screen stick does.
    follow(*this, &besideStick).tell([this](double) { changeItems(); });
    // A prompt that the player has tapped appears again for another cause, or on another day.
    for (const auto& calling : Calling::all())
        follow(*this, [row = &calling] {
            return std::pair(row->second(), DateUtil::kfDayNum());
        }).tell([this, row = &calling](const std::pair<int64_t, int32_t>& cause) {
            if (cause.first) Tishi(row->first, {});
            else removeTishi(row->first);
        });
    // When the player enters another scene: in some battles the prompts are hidden.
    addEvent(Events::minmapChangeid, [this](int32_t scene) { setTishiVis(!MapUtil::notClickMap(scene)); });
}

// Shows the prompt with this number as the first one of the row. For a private message `line` is the message.
void MZhuTishi3DS::Tishi(int32_t type, const std::optional<ChatObjVO>& line) {
    if (line) partner_ = line->sendName;
    const Prompt* prompt = find(type);
    if (!prompt) return;
    auto& button = buttons_[type];
    if (!button) {
        button = makeButton(*prompt);
        button->clickHandler(then([this, type = int64_t{type}] { butClick(static_cast<int32_t>(type)); }));
    }
    if (button->parent()) return;
    button->x(-1 - numChildren());  // the row sorts its children by their x, so the new one becomes the first
    addChild(button);
}

void MZhuTishi3DS::removeTishi(int32_t type) {
    if (auto known = buttons_.find(type); known != buttons_.end()) known->second->removeSelf();
}

// Opens the panel of a prompt. The prompt is removed first, because the panel may show it again for the next message.
void MZhuTishi3DS::butClick(int32_t type) {
    const Prompt* found = find(type);
    if (!found) return;
    const Prompt& prompt = *found;
    if (type == privateTalk && !reachLvl(privateTalkLevel, Aloud)) return;
    if (type == fallenHeroes && MapUtil::getScene().i("in_godwar") == 1) return alertLanguage(noHeroesHere);
    if (!prompt.stays) removeTishi(type);
    if (!*prompt.key) return;
    MenuParams request{.type = prompt.key, .index = prompt.tab, .action = MenuParams::OPEN, .tag = prompt.tag};
    if (type == privateTalk && !partner_.empty()) request.tag = partner_;
    UIopenManager::Open(request);
}

void MZhuTishi3DS::coveredBy(bool row) {
    isCovered_ = row;
    showOrHide();
}

// Puts the prompts side by side, and the row into the middle, but not over the stick. Buttons that have moved ignore a
// quick second tap, which was meant for another one.
void MZhuTishi3DS::changeItems() {
    std::vector<std::pair<const UIBase3D*, double>> formerPlaces;
    for (const UIBase3D* button : items()) formerPlaces.push_back({button, x() + button->x()});
    HBox::changeItems();
    double end = 0;
    for (UIBase3D* button : items()) {
        double right = button->x() + button->width();
        bool hasRoom = right <= greatestWidth;
        button->visible(hasRoom);
        if (hasRoom) end = std::max(end, right);
    }
    if (auto* panel = dynamic_cast<UIBase3D*>(parent()))
        x(std::max((panel->width() - end) / 2, besideStick() - panel->x()));
    for (auto [button, place] : formerPlaces)
        if (x() + button->x() != place) Taps::appeared(*button);
}

static const Registered<MZhuTishi3DS> promptRow;
static const Offer<&MZhuTishi3DS::Tishi, &MZhuTishi3DS::removeTishi, &MZhuTishi3DS::butClick> promptCalls;
static const OfferMember opensBag("openBag", [](MZhuTishi3DS&) {
    UIopenManager::Open({.type = "beibao", .index = 4, .action = MenuParams::OPEN});
});
