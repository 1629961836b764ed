#include "features/character/levels/events.h"
#include "features/companions/hero/events.h"
#include "features/companions/hero/messages.h"
#include "features/companions/hero/XinheroMange.h"
#include "gamedata/Definitions.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/MoreUtil.h"
#include "gamedata/UserData.h"
#include "net/ScriptRows.h"
#include "screens/alerts/alerts.h"
#include "screens/panels/NpcService.h"
#include "screens/panels/SystemOpen.h"
#include "screens/panels/UIopenManager.h"
#include "screens/TaskDataManager.h"
#include "script/Offer.h"
#include "script/ScriptEvents.h"
#include "session/hud/RollViews.h"
#include "session/NewHeroZhaoHuan.h"
#include "world/notices/events.h"

namespace {

const Refusal heroList(Silent, {Events::return_hero_chongzhi});

std::vector<std::shared_ptr<SkillVO>> skillsOf(const HeroRecord& hero) {
    std::vector<std::shared_ptr<SkillVO>> skills;
    for (const HeroSkill& known : hero.skills) {
        auto skill = std::make_shared<SkillVO>(known.id);
        skill->state = known.state;
        skill->lvl = known.lvl;
        skill->exp = known.exp;
        skills.push_back(std::move(skill));
    }
    std::ranges::sort(skills, {}, [](const auto& skill) { return skill->id; });
    return skills;
}

const ScriptEvent<int32_t> r_zhenbao("r_zhenbao");
// Keeps the data of the player's heroes in his PlayerData. It is asked for after the login.
struct XinHeroDataControl : BaseControl {
    XinHeroDataControl() {
        // The event names a hero, but the training raises the level of all heroes.
        addEvent(Events::up_skill_level, [this](int64_t) { con.Send(trainHero); });
        reply(trainHero, [](int32_t level) {
            for (const auto& hero : myself().heroId)
                if (hero) hero->jmlvl = level;
            SendEvent(Events::up_hero_jnlevel);
        });
        // The server has sent the heroes, or what they have in common.
        reply(Events::return_hero_chongzhi, *this, &XinHeroDataControl::setHeroes);
        reply(Events::send_dun_win_shenqi, *this, &XinHeroDataControl::setSummary);
        reply(Events::send_hero_zhaohuan, *this, &XinHeroDataControl::called);
        reply(Events::send_hero_moshi, [](Asked<int32_t> attacks) { myself().hrgjmoshi = attacks; });
        reply(Events::S_zhanshenzhaohuan, [] {
            constexpr int32_t heroJoinsYou = 10262;
            auto firstHero = XinheroMange::heroAt(0);
            if (firstHero) firstHero->gjstate = 1;
            alertLanguage(heroJoinsYou);
            SendEvent(Events::upzhenbaojiengn);
            SendEvent(Events::return_hero_chongzhi);  // asks for the data of the new hero
        });
        reply(heroRebirthChanged, *this, &XinHeroDataControl::setRebirth);
        reply(heroPowerChanged, *this, &XinHeroDataControl::setPower);
    }
    void start() override {
        SendEvent(Events::return_hero_chongzhi);
        con.Send(Events::send_dun_win_shenqi);
    }

    // The data of a hero as the server has sent it, together with what the player's heroes have in common.
    std::shared_ptr<PetData> heroFrom(const HeroRecord& record) const {
        const PlayerData& player = myself();
        auto hero = std::make_shared<PetData>(record);
        hero->PetType = PetData::Type_zhanshen;
        hero->ownerId = player.id;
        hero->gender = player.gender;
        hero->hrSkill = skillsOf(record);
        hero->hrwinid = player.hrwinid;
        hero->hrwinlvl = player.hrwinlvl;
        hero->trangeLvl = rebirths_;
        return hero;
    }
    // Replaces the player's heroes by those that the server has sent. They are stored by their class.
    void setHeroes(const HeroList& list) {
        PlayerData& player = myself();
        if (!list.heroes.empty() && !hasAskedForGift_) {
            hasAskedForGift_ = true;
            SendEvent(Events::slevel_giftTime, 0, 1);
        }
        player.heroId.assign(XinheroMange::slots, nullptr);
        player.hrzhNum = list.hrzhNum;
        for (const HeroRecord& record : list.heroes) {
            if (record.faction < 1 || record.faction > XinheroMange::slots) continue;
            player.jmexp = record.jmexp;
            player.hrgjmoshi = record.moshi;
            player.heroId[static_cast<size_t>(record.faction) - 1] = heroFrom(record);
        }
        if (!SystemOpen::PageOpen("hero", 0, Silently)) return;
        SendEvent(Events::upzhenbaojiengn);
        SendEvent(Events::return_hero_zhaohuan);
        SendEvent(Events::up_hero_jnlevel);
    }

    // Stores the wings and the artifacts of the heroes.
    void setSummary(const HeroSummary& summary) {
        PlayerData& player = myself();
        player.loginNum = summary.loginNum;
        player.hrwinid = summary.hrwinid;
        player.hrwinlvl = summary.hrwinlvl;
        player.hrwinexp = summary.hrwinexp;
        for (const auto& hero : player.heroId) {
            if (!hero) continue;
            hero->hrwinid = summary.hrwinid;
            hero->hrwinlvl = summary.hrwinlvl;
        }
        player.hrshenId = {summary.shen1, summary.shen2, summary.shen3, summary.shen4};
        SendEvent(Events::return_hero_zhaohuan);
    }

    // The player has called his heroes, who then have their full life. `callsToday` is how often he has done this
    // today.
    void called(int32_t callsToday) {
        for (int slot = 0; slot < XinheroMange::slots; ++slot) {
            auto hero = XinheroMange::heroAt(slot);
            if (!hero) continue;
            hero->gjstate = !slot || XinheroMange::isUnlocked(slot);
            if (hero->gjstate) hero->hp = hero->maxhp;
        }
        myself().hrzhNum = std::max(callsToday, 0);
        SendEvent(Events::return_hero_zhaohuan);
        SendEvent(Events::upzhenbaojiengn);
    }

    // Stores the number of rebirths of the heroes. For some numbers there is a gift, which is asked for here.
    void setRebirth(int32_t rebirths, int32_t exp) {
        constexpr int32_t rebirthsFrom = 1000;  // the rows of the gifts: 1002 is for two rebirths
        bool isHigher = rebirths > rebirths_;
        rebirths_ = rebirths;
        rebirthExp_ = exp;
        for (const auto& hero : myself().heroId)
            if (hero) hero->trangeLvl = rebirths;
        SendEvent(Events::up_hero_zslevel, isHigher);
        bool hasGift = !table("level_gift")[1][rebirthsFrom + rebirths].isNull();
        if (hasGift) SendEvent(Events::slevel_giftTime, 1, 1);
    }

    // Shows by how much the combat power of the heroes has risen. The first message only tells their present power.
    void setPower(int32_t power) {
        int32_t gain = power_ ? power - *power_ : 0;
        power_ = power;
        if (gain > 0) session<HeroZhanLiRollView>().rollZhanli(gain);
    }

    std::optional<int32_t> power_;  // empty until the server has sent it
    int32_t rebirths_ = 0, rebirthExp_ = 0;
    bool hasAskedForGift_ = false;
};

// The NPC who becomes the player's first hero. When the player has the task for this, the hero joins him after an
// animation. Later the NPC opens the window of the heroes.
const NpcService firstHero(332, [](int32_t) {
    const TaskTrackItemVO* task = session<TaskDataManager>().getTruckTask();
    bool hasTask = task && task->tState < TaskTrackItemVO::DELIVER && task->isSuperTask("yingxiong");
    auto join = [](int32_t hero) {
        constexpr int32_t combinedSkill = 10;
        SendEvent(Events::S_zhanshenzhaohuan, hero);
        SendEvent(r_zhenbao, combinedSkill);
    };
    if (hasTask) session<NewHeroZhaoHuan>().showView({join, 1});
    else if (XinheroMange::heroAt(0)) UIopenManager::Open({"hero"});
});

const Controller<XinHeroDataControl> xinHeroDataControl;

// For scripts, which only know the player's first hero. The id is 0 if he has none.
struct NYuanData {
    int64_t ny_id = 0, hp = 0, maxhp = 0;
    int32_t ny_zy = 0, gender = 0, lvl = 0, trangeLvl = 0, ny_zexp = 0, ny_battleAbility = 0;
    int32_t ny_heti = 2;  // the number of rebirths from which on the player can merge with his hero
    ItemDataManager::Items nyequptarr;
};
// Collects the data of the first hero in the form that scripts expect.
NYuanData firstHeroData() {
    auto& control = session<XinHeroDataControl>();
    NYuanData data{.trangeLvl = control.rebirths_,
                   .ny_zexp = control.rebirthExp_,
                   .ny_battleAbility = control.power_.value_or(0),
                   .nyequptarr = session<ItemDataManager>().getContainer(SequenceUtil::nyBody)};
    for (const auto& hero : myself().heroId) {
        if (!hero) continue;
        data.ny_id = hero->id;
        data.hp = hero->hp;
        data.maxhp = hero->maxhp;
        data.ny_zy = hero->faction;
        data.gender = hero->gender;
        data.lvl = hero->lvl;
        break;
    }
    return data;
}
const OfferAs heroData[] = {{"NYuanData.instance", Told{firstHeroData}}, {"NYuanData.Instance", Told{firstHeroData}}};
const ScriptNews<> powerReceived("uphero_zhandouli", {heroPowerChanged});
const ScriptNews<> summaryReceived("up_yundunpaihero", {Incoming(Events::send_dun_win_shenqi)});

}  // namespace
