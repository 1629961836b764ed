#include "features/bosses/messages.h"
#include "features/bosses/suit/events.h"
#include "features/companions/hero/events.h"
#include "features/goals/bar/events.h"
#include "gamedata/Definitions.h"
#include "gamedata/Growth.h"
#include "gamedata/ItemDataManager.h"
#include "gamedata/ItemUses.h"
#include "gamedata/JionPanel.h"
#include "gamedata/Prompts.h"
#include "gamedata/UserData.h"
#include "net/ScriptRows.h"
#include "screens/panels/rules.h"
#include "screens/texts.h"
#include "screens/widgets/ProTextShow.h"
#include "screens/widgets/UIeffadd.h"
#include "script/Offer.h"
#include "velm/ObjFilterUtil.h"
#include "velm/Tween.h"
#include "world/replication/updates.h"
#include "yongzhetaozhuangUI.h"

#include <span>

namespace {

const Refusal suitPoints(Silent, {Events::s_yongzheinfo});

constexpr int32_t place = 10, activation = 10019;  // where it is worn, and the goal that brings it

// Points from bosses. They raise a piece of equipment, which becomes the next one of its chain.
struct BossJiFen : BaseControl {
    int32_t jifen = 0;

    BossJiFen() {
        reply(Events::s_yongzheinfo, [this](int32_t points) {
            jifen = points;
            SendEvent(Events::upshengshi_jifendata, points);
        });
        reply(raiseBossSuit, [](int32_t id) {
            session<ItemDataManager>().addEquByCid(id);
            SendEvent(Events::s_uplevel_sucess);
            SendEvent(Events::upzhenbaojiengn);
        });
    }
    void start() override { con.Send(Events::s_yongzheinfo); }
};

const ScriptEvent<> r_jialanzhenbao("r_jialanzhenbao");
const OnFight pointsChanged(29, [](PlayerData&, int32_t change, int32_t, int32_t now) {
    tellOfChange(change, 10289, 10288);
    session<BossJiFen>().jifen = now;
    SendEvent(r_jialanzhenbao);
    SendEvent(Events::s_yongzheinfo);
});

const Value& rowOf(int32_t id) { return table("boss_point")[id]; }

std::vector<int32_t> levels() {
    std::vector<int32_t> all;
    for (const auto& [id, row] : table("boss_point").fields())
        if (!table("item")[id.i()].isNull()) all.push_back(id.i());
    std::ranges::sort(all);
    return all;
}

int32_t worn() {
    auto piece = wornAt(place);
    return piece ? piece->cid : 0;
}

const OfUse orders(
    "bossjifen",
    [](const Value& effect) {
        int32_t piece = worn() ? worn() : table("goal")[activation].i("award");
        int64_t all = Growth::ofPiece(table("boss_point"), piece, "point");
        return Growth::portions(all - session<BossJiFen>().jifen, effect.i("value"));
    },
    "-2220");

bool isActive() { return session<JionPanel>().isUnlocked(activation); }
bool hasNext(int32_t id) { return !table("item")[rowOf(id).i("next_id")].isNull(); }
bool hasPoints(int32_t id) { return id && hasNext(id) && session<BossJiFen>().jifen >= rowOf(id).i("point"); }

// The next level that brings another skill, or makes this one better; 0 for none.
int32_t nextSkillData(int32_t id) {
    const Value& row = rowOf(id);
    for (int32_t level : levels()) {
        const Value& next = rowOf(level);
        bool isSame = next.i("skill_id") == row.i("skill_id");
        if (level > id && next.i("skill_id") > 0 && (!isSame || next.i("skill_level") > row.i("skill_level")))
            return level;
    }
    return 0;
}

// The last one with a skill, up to this.
int32_t zuihouSkill(int32_t id) {
    int32_t last = 0;
    for (int32_t level : levels())
        if (level <= id && rowOf(level).i("skill_id") > 0) last = level;
    return last;
}

// For scripts, which know each level as {id, data, lvl}.
ScriptValue levelOf(int32_t id) {
    return id ? fromValue(Value::object({{"id", id}, {"data", rowOf(id)}, {"lvl", 0}})) : nullptr;
}
const OfferAs skillsOfLevels[] = {
    {"ChengzhangGan.nextSkillData", [](int32_t id) { return levelOf(nextSkillData(id)); }},
    {"ChengZhangTishiScript.nextSkillData", [](int32_t id) { return levelOf(nextSkillData(id)); }},
    {"ChengzhangGan.zuihouSkill", []() -> Value { return rowOf(zuihouSkill(INT32_MAX)); }},
    {"ChengZhangTishiScript.zuihouSkill", []() -> Value { return rowOf(zuihouSkill(INT32_MAX)); }},
};

void showSkill(Basebox& slot, UILabel& label, const Value& row) {
    constexpr int32_t levelText = 200741;
    auto skill = row.i("skill_id") > 0 ? std::make_shared<SkillVO>(row.i("skill_id")) : nullptr;
    if (skill) skill->lvl = row.i("skill_level");
    slot.data(skill);
    label.text(skill ? language(levelText, skill->lvl) + skill->name : "");
}

struct YongzhetaoZhuangView : yongzhetaozhuangUI {
    ProTextShow attributes;

    YongzhetaoZhuangView() {
        attributes.setArr(lab_n, std::span(lab_).first(5), std::span(lab_).last(5));
        img_wuping.setImageSize(88, 88);
        lab_texiao2.isSkill = lab_texiao3.isSkill = true;
        lab_texiao2.itemFrom = lab_texiao3.itemFrom = "hero";
        click(but_shengji, &YongzhetaoZhuangView::rise);
        click(but_jihuo, [] { SendEvent(Events::sendzuoshangdata, activation); });
        redrawOn(Events::upshengshi_jifendata, &YongzhetaoZhuangView::retruenData);
        addEvent(Events::s_uplevel_sucess, [this] { celebrate(UIeffadd::SHENGJI); });
        addEvent(Events::JIHUOSHENSHI, [this] {
            SendEvent(Events::s_yongzheinfo);
            celebrate(UIeffadd::JIHUO);
        });
    }
    void opened() override {
        SendEvent(Events::s_yongzheinfo);
        retruenData();
    }
    void celebrate(const char* effect) {
        if (isPopup()) UIeffadd::playOnceEff(effect, *this, img_wuping.x() + 60, img_wuping.y() + 60);
    }

    void retruenData() {
        bool isOn = isActive();
        showIf(isOn, tjdi, yuandi1, yuandi2, xiajie, img_wuping, name_lab, lab_texiao2, lab_texiao3, lab_skill1);
        showIf(isOn, lab_skill2, lab_skill3, but_shengji, shengjijindu, clip_lab);
        showIf(!isOn, youdi, but_jihuo);
        if (isOn) return UpBossListData();
        attributes.setGrowth({}, table("item")[table("goal")[activation].i("award")]["property"], myself().faction);
    }
    // Whoever wears none sees what it could become.
    void UpBossListData() {
        auto all = levels();
        int32_t id = worn() ? worn() : all.size() > 1 ? all[1] : 0;
        const Value& item = table("item")[id];
        name_lab.text(item.s("name"));
        img_wuping.show(id);
        attributes.setGrowth(item["property"], table("item")[rowOf(id).i("next_id")]["property"], myself().faction);
        showCost(id);
        showSkills(worn() || all.empty() ? id : rowOf(all[0]).i("next_id"));
    }
    void showCost(int32_t id) {
        int32_t points = session<BossJiFen>().jifen, needed = rowOf(id).i("point");
        bool isReady = hasPoints(id);
        showIf(hasNext(id), but_shengji);
        ObjFilterUtil::showEffect(but_shengji, isReady);
        but_shengji.label(language(isReady ? Texts::rises : Texts::howToGet));
        clip_lab.text(hasNext(id) ? std::to_string(points) + "/" + std::to_string(needed) : language(Texts::topLevel));
        Tween::to(shengjijindu, .2, {.value = hasNext(id) ? std::min(1., double(points) / std::max(needed, 1)) : 1});
    }
    void showSkills(int32_t id) {
        constexpr int32_t unlockedBy = 215369;
        int32_t next = nextSkillData(id);
        if (!next) id = zuihouSkill(id);
        showSkill(lab_texiao2, lab_skill1, rowOf(id));
        showSkill(lab_texiao3, lab_skill3, rowOf(next ? next : id));
        lab_skill2.text(next ? language(unlockedBy, table("item")[next].s("name")) : "");
    }

    void rise() {
        if (!hasPoints(worn())) return Prompts::showKuaiJie("jifen");
        session<BossJiFen>().con.Send(raiseBossSuit, worn());
    }
};

const Controller<BossJiFen> points;
const Registered<YongzhetaoZhuangView> bossjifen("bossjifen");
const RedDot waits("bossjifen", 0,
                   [] { return isActive() ? hasPoints(worn()) : session<JionPanel>().isReady(activation); });

// For scripts.
const ScriptRecord suitPointsEvent({"upshengshi_jifendata"}, {"jifen"});
const ScriptCommand raiseSuitEvent("s_yongzhelvlup", raiseBossSuit);  // what is worn
const OfferAs onBlackboard("GlobalVar.BossJiFen", &BossJiFen::jifen);

}  // namespace
