#include "script/session.h"

#include "base/Log.h"
#include "base/report.h"
#include "script/WithoutSession.h"

#include <algorithm>
#include <stdexcept>

namespace {

Session* current;

// Whoever stands before another hears of each event and message first.
constexpr std::string_view controllers[] = {
    "NetInit",
    "LookControl",
    "Steles",
    "Barriers",
    "SiegeArrow",
    "SceneEntry",
    "Welcome",
    "ClientNotices",
    "MapEffectControl",
    "GuanZhiContrl",
    "CharacterNotices",
    "WorldNotices",
    "BattleNotices",
    "TowerNotices",
    "TreasureNotices",
    "EscortControl",
    "ProduceControl",
    "DengjiLianSheng",
    "LoginReport",
    "PlayerInfoControl",
    "FubenDataControl",
    "itemDataControl",
    "BodyEquipControl",
    "TaskDataControl",
    "TeamDataControl",
    "FuzhuDatacontrol",
    "FriendDataControl",
    "ZuoshangControl",
    "ChoseHeroControl",
    "NYingXiongControl",
    "ApplyTolvekControl",
    "PaihangDataControl",
    "DiyiDataControl",
    "XinHeroDataControl",
    "TolVeK",
    "WangchengGan",
    "PelMarControl",
    "EventResults",
    "PhaseClock",
    "SkillDataMain",
    "TradingDataControl",
    "ShowUserControl",
    "HuoYueControl",
    "PrayControlData",
    "NewTianFuControl",
    "ShengWangControl",
    "NpcHechengControl",
    "BeastSoulControl",
    "LunHuiControl",
    "TejieControl",
    "ZhanLingControl",
    "WallowControl",
    "HanghuiNewControl",
    "MailPrompt",
    "XinHuoDongCotrol",
    "XinZhengFuMange",
    "TujianRedControl",
    "HuoDongNew",
    "XinYBZhuanControl",
    "XinRedBagControl",
    "CardNotices",
    "ShieldDataControl",
    "MountsControl",
    "YiChuControl",
    "ShenBingControl",
    "BaozangGan",
    "ActivityControlS",
    "TreasureDig",
    "XingChenControl",
    "ShengLingControl",
    "ShouCangDataControl",
    "ShenZhuangControl",
    "GuajiControl",
    "QiLingData",
    "ChengJiuControl",
    "XiLianMange",
    "KuaFuDataControl",
    "DuelControl",
    "SangShiControl",
    "TeamBattleControl",
    "SaiJiControl",
    "SeasonMatches",
    "BossTiaoZhanMangeS",
    "WorldDataMange",
    "GeRenfuBenGan",
    "GiftControl",
    "BossControl",
    "BossJiFen",
    "BossHunt",
    "XiuluoChest",
    "LongChengControl",
    "GuildRelations",
    "SecondPassword",
    "SetNotices",
};

}  // namespace

Session& session() {
    if (!current) throw std::logic_error("no session: the player isn't in the game");
    return *current;
}

bool hasSession() { return current; }

WithoutSession::WithoutSession() : hidden_(std::exchange(current, nullptr)) {}
WithoutSession::~WithoutSession() { current = hidden_; }

Session::Session() { current = this; }

// In the opposite order of their making: whoever came later may hold on to what was there before.
Session::~Session() {
    ending_ = true;
    for (; !order_.empty(); order_.pop_back()) {
        kept_[order_.back()].reset();
        buryDead();
    }
    current = nullptr;
}

// Each one is made by itself: one that fails, or that nobody has written yet, leaves the others alive.
void Session::start() {
    for (std::string_view name : controllers)
        if (const Class* known = findClass(name)) guarded(name, [&] { get(*known); });
}

size_t Session::placeOf(const Class& wanted) {
    static std::vector<Class> known;
    auto at = std::ranges::find(known, wanted.name, &Class::name);
    if (at == known.end()) at = known.insert(at, wanted);
    if (at->make != wanted.make) throw std::logic_error("two classes are called " + std::string(wanted.name));
    return static_cast<size_t>(at - known.begin());
}

Owner& Session::get(const Class& wanted) {
    size_t place = placeOf(wanted);
    if (place >= kept_.size()) kept_.resize(place + 1);
    if (kept_[place]) return *kept_[place];
    if (ending_) throw std::logic_error(std::string(wanted.name) + " is asked for while the session ends");
    if (std::ranges::count(making_, place))
        throw std::logic_error(std::string(wanted.name) + " is asked for by its own constructor: ask in start()");

    making_.push_back(place);
    struct Made {
        std::vector<size_t>& making;
        ~Made() { making.pop_back(); }
    } made{making_};
    auto object = hold(wanted.make());
    kept_[place] = object;
    order_.push_back(place);
    object->start();
    return *object;
}

Owner* Session::getInstanceScript(std::string_view name) {
    if (const Class* known = findClass(name)) return &get(*known);
    Log::warn("no class is called", name);
    return nullptr;
}

bool Session::hasInstanceScript(std::string_view name) const {
    const Class* known = findClass(name);
    size_t place = known ? placeOf(*known) : kept_.size();
    return place < kept_.size() && kept_[place];
}
