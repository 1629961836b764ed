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

// The types of the NPCs that are statues of players: one for each class.
constexpr int32_t firstStatue = 501, lastStatue = 509;

// Keeps the best player of each class, and makes the statues in the scene look like them.
struct DiyiDataControl : BaseControl {
    std::map<int32_t, TopPlayer> players;  // by their classes

    DiyiDataControl() {
        reply(newTopPlayers, [this](const std::vector<TopPlayer>& best) {
            for (const TopPlayer& player : best) players[player.faction] = player;
            updateStatues();
        });
        addEvent(Events::changemapmoster, [this] { doFrameOnce(1, &DiyiDataControl::updateStatues); });
    }
    void updateStatues() {
        for (Thing* npc : ThingUtil::getThingsByKind(AnKind::NPC)) updateStatue(static_cast<Animal&>(*npc));
    }
    // Gives a statue the name and the looks of its player. Does nothing for other NPCs.
    void updateStatue(Animal& statue) const {
        // For each class the look of a man and that of a woman. Only the first three classes have looks.
        constexpr const char* looks[] = {"800500425", "800500426", "800500427", "800500428", "800500429", "800500432"};
        int32_t type = statue.anData().npcType;
        bool isStatue = type >= firstStatue && type <= lastStatue;
        const TopPlayer* best = isStatue ? bestPlayerOf(type) : nullptr;
        if (!best) return;
        statue.anData().npcKind = best->name;
        int32_t gender = std::clamp(best->sex, 1, 2) - 1;
        auto look = static_cast<size_t>((type - firstStatue) * 2 + gender);
        if (look < std::size(looks)) statue.changeBody(looks[look]);
        statue.sprite.upDateName();
    }
    // The player whom a statue of this type shows, or null when his class has no best player yet.
    const TopPlayer* bestPlayerOf(int32_t statueType) const {
        int32_t playerClass = statueType - firstStatue + 1;
        auto best = players.find(playerClass);
        return best != players.end() && best->second.id ? &best->second : nullptr;
    }
};

// The window of a statue. It shows the best player of a class. The player can worship him or make friends with him.
class DiaoxiangView : public npc_diyiUI {
public:
    DiaoxiangView() {
        click(addFriendButton, &DiaoxiangView::addFriend);
        click(rankingButton, [] { UIopenManager::Open({"paihangbang"}); });
        click(worshipButton, [this] { server_.con.Send(worshipPlayer, shown_.id, int32_t{0}); });
        server_.reply(countAdmirers, *this, &DiaoxiangView::showCounts);
        server_.reply(worshipPlayer, [this] { server_.con.Send(countAdmirers); });
        server_.reply(newTopPlayers, *this, &DiaoxiangView::opened);
    }
    void opened() override {
        const auto* npc = std::any_cast<NpcTag>(&tag);
        const TopPlayer* best = npc ? session<DiyiDataControl>().bestPlayerOf(npc->type) : nullptr;
        setData(best ? *best : TopPlayer{});
        server_.con.Send(countAdmirers);
    }
    // Shows the best player of the statue's class, with buttons to worship him and to make friends with him. If there
    // is no such player, the id of `player` is 0, and the labels show the texts of the layout or a dash.
    void setData(const TopPlayer& player) {
        constexpr int32_t genders[] = {10110, 10004, 10005};  // both, male, female
        shown_ = player;
        bool isKnown = player.id != 0, isOther = player.id != myself().id;
        if (isKnown) nameLabel.text(player.name);
        else nameLabel.fillIn();
        powerLabel.text(isKnown ? std::to_string(player.zhanli) : "-");
        classLabel.text(isKnown ? MoreUtil::jobName(player.faction) : "-");
        genderLabel.text(isKnown ? language(genders[std::clamp(player.sex, 0, 2)]) : "-");
        if (player.family.empty()) guildLabel.fillIn();
        else guildLabel.text(player.family);
        showIf(isKnown, portraitImage, worshipButton);
        showIf(isKnown && isOther, addFriendButton);
        lineUp(width() / 2, 14, {&worshipButton, &addFriendButton, &rankingButton});
        if (isKnown)
            portraitImage.skin("png.zuoshang." + std::to_string(player.faction) + "_" + std::to_string(player.sex));
    }

private:
    void addFriend() {
        FriendVO other;
        other.id = shown_.id;
        other.name = shown_.name;
        if (other.id) UserGNControl::clickother(UserGNControl::ADDfriend, other);
    }
    // `left` says how many times the player may still worship others today, `received` how often he was worshipped.
    void showCounts(int32_t left, int32_t received) {
        worshipCountLabel.fillIn(left, received);
        worshipButton.disabled(left <= 0);
    }
    TopPlayer shown_{};
    BaseControl server_;
};

// Opens the window when the player talks to a statue. For some types of statues there is no best player. Then the
// window is empty.
struct Statues {
    Statues() {
        constexpr int32_t lastType = 549;
        for (int32_t type = firstStatue; type <= lastType; ++type) NpcService(type, show);
    }
    static void show(int32_t npc) {
        int32_t type = table("robot")[std::to_string(npc)].i("type");
        UIopenManager::Open({"diyinpc", 0, MenuParams::OPEN, NpcTag{type, npc}});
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
    const TopPlayer* best = session<DiyiDataControl>().bestPlayerOf(type);
    return best ? std::optional(best->*field) : std::nullopt;
}
const OfferAs bestOnes[] = {
    {"DiyiDataControl.getDiyiName", ofStatue<&TopPlayer::name>},
    {"DiyiDataControl.getDiyiIDs", ofStatue<&TopPlayer::id>},
    {"DiyiDataControl.getSex", [](int32_t type) { return ofStatue<&TopPlayer::sex>(type).value_or(0); }},
    {"DiyiDataControl.dic", Told{[] {
         auto bestPlayers = std::make_shared<ScriptMap>();
         for (const auto& [faction, best] : session<DiyiDataControl>().players)
             bestPlayers->set(std::to_string(firstStatue + faction - 1), toScript(best));
         return ScriptValue(std::move(bestPlayers));
     }}},
};

}  // namespace
