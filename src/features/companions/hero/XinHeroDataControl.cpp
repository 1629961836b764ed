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
// The heroes of the player, from the first moment on.
struct XinHeroDataControl : BaseControl {
    XinHeroDataControl() {
        addEvent(Events::up_skill_level, [this](int64_t) { con.Send(trainHero); });  // all of them rise with one
        reply(trainHero, [](int32_t level) {
            for (const auto& hero : myself().heroId)
                if (hero) hero->jmlvl = level;
            SendEvent(Events::up_hero_jnlevel);
        });
        reply(Events::return_hero_chongzhi, *this, &XinHeroDataControl::setHeroes);
        reply(Events::send_dun_win_shenqi, *this, &XinHeroDataControl::setSummary);
        reply(Events::send_hero_zhaohuan, *this, &XinHeroDataControl::called);
        reply(Events::send_hero_moshi, [](Asked<int32_t> attacks) { myself().hrgjmoshi = attacks; });
        reply(Events::S_zhanshenzhaohuan, [] {
            if (auto first = XinheroMange::heroAt(0)) first->gjstate = 1;
            alertLanguage(10262);
            SendEvent(Events::upzhenbaojiengn);
            SendEvent(Events::return_hero_chongzhi);  // for all that there is to know of him
        });
        reply(heroRebirthChanged, *this, &XinHeroDataControl::setRebirth);
        reply(heroPowerChanged, *this, &XinHeroDataControl::setPower);
    }
    void start() override {
        SendEvent(Events::return_hero_chongzhi);
        con.Send(Events::send_dun_win_shenqi);
    }

    void setHeroes(const HeroList& list) {
        PlayerData& player = myself();
        if (!list.heroes.empty() && !std::exchange(hasAsked_, true)) SendEvent(Events::slevel_giftTime, 0, 1);
        player.heroId.assign(XinheroMange::slots, nullptr);
        player.hrzhNum = list.hrzhNum;
        for (const HeroRecord& record : list.heroes) {
            if (record.faction < 1 || record.faction > XinheroMange::slots) continue;
            auto hero = std::make_shared<PetData>(record);
            hero->PetType = PetData::Type_zhanshen;
            hero->ownerId = player.id;
            hero->gender = player.gender;
            hero->hrSkill = skillsOf(record);
            hero->hrwinid = player.hrwinid;
            hero->hrwinlvl = player.hrwinlvl;
            hero->trangeLvl = trangeLvl_;
            player.jmexp = record.jmexp;
            player.hrgjmoshi = record.moshi;
            player.heroId[static_cast<size_t>(record.faction) - 1] = std::move(hero);
        }
        if (!SystemOpen::PageOpen("hero", 0, Silently)) return;
        SendEvent(Events::upzhenbaojiengn);
        SendEvent(Events::return_hero_zhaohuan);
        SendEvent(Events::up_hero_jnlevel);
    }

    void setSummary(const HeroSummary& now) {
        PlayerData& player = myself();
        player.loginNum = now.loginNum;
        player.hrwinid = now.hrwinid;
        player.hrwinlvl = now.hrwinlvl;
        player.hrwinexp = now.hrwinexp;
        for (const auto& hero : player.heroId)
            if (hero) {
                hero->hrwinid = now.hrwinid;
                hero->hrwinlvl = now.hrwinlvl;
            }
        player.hrshenId = {now.shen1, now.shen2, now.shen3, now.shen4};
        SendEvent(Events::return_hero_zhaohuan);
    }

    void called(int32_t times) {
        for (int slot = 0; slot < XinheroMange::slots; ++slot)
            if (auto hero = XinheroMange::heroAt(slot)) {
                hero->gjstate = !slot || XinheroMange::isUnlocked(slot);
                if (hero->gjstate) hero->hp = hero->maxhp;
            }
        myself().hrzhNum = std::max(times, 0);
        SendEvent(Events::return_hero_zhaohuan);
        SendEvent(Events::upzhenbaojiengn);
    }

    // Some levels of their rebirths bring a gift.
    void setRebirth(int32_t level, int32_t exp) {
        constexpr int32_t firstRebirth = 1000;
        rebirthExp_ = exp;
        bool isRisen = level > trangeLvl_;
        trangeLvl_ = level;
        for (const auto& hero : myself().heroId)
            if (hero) hero->trangeLvl = level;
        SendEvent(Events::up_hero_zslevel, isRisen);
        if (!table("level_gift")[1][level + firstRebirth].isNull()) SendEvent(Events::slevel_giftTime, 1, 1);
    }

    // The first one is what they have, and no gain.
    void setPower(int32_t power) {
        int32_t gain = power - std::exchange(power_, power).value_or(power);
        if (gain > 0) session<HeroZhanLiRollView>().rollZhanli(gain);
    }

    std::optional<int32_t> power_;
    int32_t trangeLvl_ = 0, rebirthExp_ = 0;
    bool hasAsked_ = false;  // for the gift of their level
};

// The first one is asked to come along when the story has come to him; that takes a moment.
const NpcService joins(332, [](int32_t) {
    const TaskTrackItemVO* task = session<TaskDataManager>().getTruckTask();
    bool isAsked = task && task->tState < TaskTrackItemVO::DELIVER && task->isSuperTask("yingxiong");
    auto call = [](int32_t which) {
        constexpr int32_t combinedSkill = 10;
        SendEvent(Events::S_zhanshenzhaohuan, which);
        SendEvent(r_zhenbao, combinedSkill);
    };
    if (isAsked) session<NewHeroZhaoHuan>().showView({call, 1});
    else if (XinheroMange::heroAt(0)) UIopenManager::Open({"hero"});
});

const Controller<XinHeroDataControl> xinHeroDataControl;

// For scripts, which know one hero: the first. Without one his id is 0.
struct NYuanData {
    int64_t ny_id = 0, hp = 0, maxhp = 0;
    int32_t ny_zy = 0, gender = 0, lvl = 0, trangeLvl = 0, ny_zexp = 0, ny_battleAbility = 0;
    int32_t ny_heti = 2;  // rebirths before the player merges with him
    ItemDataManager::Items nyequptarr;
};
NYuanData onlyHero() {
    auto& control = session<XinHeroDataControl>();
    NYuanData one{.trangeLvl = control.trangeLvl_,
                  .ny_zexp = control.rebirthExp_,
                  .ny_battleAbility = control.power_.value_or(0),
                  .nyequptarr = session<ItemDataManager>().getContainer(SequenceUtil::nyBody)};
    for (const auto& hero : myself().heroId) {
        if (!hero) continue;
        one.ny_id = hero->id;
        one.hp = hero->hp;
        one.maxhp = hero->maxhp;
        one.ny_zy = hero->faction;
        one.gender = hero->gender;
        one.lvl = hero->lvl;
        break;
    }
    return one;
}
const OfferAs heroRecords[] = {{"NYuanData.instance", Told{onlyHero}}, {"NYuanData.Instance", Told{onlyHero}}};
const ScriptNews<> powerCame("uphero_zhandouli", {heroPowerChanged});
const ScriptNews<> summaryCame("up_yundunpaihero", {Incoming(Events::send_dun_win_shenqi)});

}  // namespace
