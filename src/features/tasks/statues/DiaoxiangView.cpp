#include "features/social/rankings/messages.h"
#include "features/tasks/messages.h"
#include "gamedata/Definitions.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/UserData.h"
#include "net/ScriptRows.h"
#include "npc_diyiUI.h"
#include "screens/panels/NpcService.h"
#include "screens/panels/UIopenManager.h"
#include "screens/widgets/lineUp.h"
#include "screens/widgets/UserGNControl.h"
#include "script/Offer.h"
#include "script/session.h"
#include "world/entities/Animal.h"
#include "world/entities/ThingUtil.h"
#include "world/events.h"

namespace {

const Refusal bestPlayers(Never, {newTopPlayers});

constexpr int32_t firstStatue = 501, lastStatue = 509;

// The best player of each class, in whose honour a statue stands.
struct DiyiDataControl : BaseControl {
    std::map<int32_t, TopPlayer> players;  // by their classes

    DiyiDataControl() {
        reply(newTopPlayers, [this](const std::vector<TopPlayer>& best) {
            for (const TopPlayer& player : best) players[player.faction] = player;
            upDateAll();
        });
        addEvent(Events::changemapmoster, [this] { doFrameOnce(1, &DiyiDataControl::upDateAll); });
    }
    void upDateAll() {
        for (Thing* npc : ThingUtil::getThingsByKind(AnKind::NPC)) upDateNpcDiyi(static_cast<Animal&>(*npc));
    }
    // It has his name, and looks like him as far as a stone can.
    void upDateNpcDiyi(Animal& statue) const {
        constexpr const char* looks[] = {"800500425", "800500426", "800500427", "800500428", "800500429", "800500432"};
        int32_t type = statue.anData().npcType, first = (type - firstStatue) * 2;
        const TopPlayer* best = type >= firstStatue && type <= lastStatue ? of(type) : nullptr;
        if (!best) return;
        statue.anData().npcKind = best->name;
        size_t look = static_cast<size_t>(first + std::clamp(best->sex, 1, 2) - 1);
        if (look < std::size(looks)) statue.changeBody(looks[look]);
        statue.sprite.upDateName();
    }
    const TopPlayer* of(int32_t statue) const {
        auto best = players.find(statue - firstStatue + 1);
        return best != players.end() && best->second.id ? &best->second : nullptr;
    }
};

// Whom a statue shows.
class DiaoxiangView : public npc_diyiUI {
public:
    DiaoxiangView() {
        click(but_haoyou, [this] {
            FriendVO other;
            other.id = shown_.id;
            other.name = shown_.name;
            if (other.id) UserGNControl::clickother(UserGNControl::ADDfriend, other);
        });
        click(but_paiming, [] { UIopenManager::Open({"paihangbang"}); });
        click(but_chongbai, [this] { server_.con.Send(worshipPlayer, shown_.id, int32_t{0}); });
        server_.reply(countAdmirers, *this, &DiaoxiangView::showCounts);
        server_.reply(worshipPlayer, [this] { server_.con.Send(countAdmirers); });
        server_.reply(newTopPlayers, *this, &DiaoxiangView::opened);
    }
    void opened() override {
        const auto* npc = std::any_cast<NpcTag>(&tag);
        const TopPlayer* best = npc ? session<DiyiDataControl>().of(npc->type) : nullptr;
        setData(best ? *best : TopPlayer{});
        server_.con.Send(countAdmirers);
    }
    void setData(const TopPlayer& player) {
        constexpr int32_t genders[] = {10110, 10004, 10005};
        shown_ = player;
        bool isKnown = player.id != 0;
        isKnown ? var_xingming.text(player.name) : var_xingming.fillIn();
        var_zhanli.text(isKnown ? std::to_string(player.zhanli) : "-");
        var_zhiye.text(isKnown ? MoreUtil::jobName(player.faction) : "-");
        var_xingbie.text(isKnown ? language(genders[std::clamp(player.sex, 0, 2)]) : "-");
        player.family.empty() ? var_hanghui.fillIn() : var_hanghui.text(player.family);
        showIf(isKnown, img_title, but_chongbai);
        showIf(isKnown && player.id != myself().id, but_haoyou);
        lineUp(width() / 2, 14, {&but_chongbai, &but_haoyou, &but_paiming});
        if (isKnown)
            img_title.skin("png.zuoshang." + std::to_string(player.faction) + "_" + std::to_string(player.sex));
    }

private:
    // How often one may worship today, and who is worshipped.
    void showCounts(int32_t left, int32_t received) {
        lab_chongbai.fillIn(left, received);
        but_chongbai.disabled(left <= 0);
    }
    TopPlayer shown_{};
    BaseControl server_;
};

// There are some for whom nobody is good enough.
struct Statues {
    Statues() {
        for (int32_t type = firstStatue; type <= 549; ++type) NpcService(type, show);
    }
    static void show(int32_t npc) {
        UIopenManager::Open(
            {"diyinpc", 0, MenuParams::OPEN, NpcTag{table("robot")[std::to_string(npc)].i("type"), npc}});
        UIopenManager::addDisclose(npc, "diyinpc");
    }
};

const Registered<DiaoxiangView> diaoxiangView("diyinpc");
const Controller<DiyiDataControl> statuesControl;
const Statues statues;

// For scripts.
const OfferMember filled("setData", [](DiaoxiangView& view, std::optional<TopPlayer> best) {
    view.setData(best.value_or(TopPlayer{}));
});
const ScriptCommand admirersEvent("s_chongbai_num", countAdmirers);
const ScriptCommand admireEvent("s_chongbai_other", worshipPlayer);  // whom, how
template <auto field> auto ofStatue(int32_t type) {
    const TopPlayer* best = session<DiyiDataControl>().of(type);
    return best ? std::optional(best->*field) : std::nullopt;
}
const OfferAs bestOnes[] = {
    {"DiyiDataControl.getDiyiName", ofStatue<&TopPlayer::name>},
    {"DiyiDataControl.getDiyiIDs", ofStatue<&TopPlayer::id>},
    {"DiyiDataControl.getSex", [](int32_t type) { return ofStatue<&TopPlayer::sex>(type).value_or(0); }},
    {"DiyiDataControl.dic", Told{[] {
         auto all = std::make_shared<ScriptMap>();
         for (const auto& [faction, best] : session<DiyiDataControl>().players)
             all->set(std::to_string(firstStatue + faction - 1), toScript(best));
         return ScriptValue(std::move(all));
     }}},
};

}  // namespace
