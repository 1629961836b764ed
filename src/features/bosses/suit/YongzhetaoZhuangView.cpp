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

constexpr int32_t place = 10;          // the part of the equipment to which the piece belongs
constexpr int32_t activation = 10019;  // the goal that brings the player the piece

// The player gets points for killing bosses. With enough points he raises a piece of equipment to its next level, which
// is another item.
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
// The server has changed the player's points.
const OnFight pointsChanged(29, [](PlayerData&, int32_t change, int32_t, int32_t points) {
    constexpr int32_t gainedText = 10289, lostText = 10288;
    tellOfChange(change, gainedText, lostText);
    session<BossJiFen>().jifen = points;
    SendEvent(r_jialanzhenbao);
    SendEvent(Events::s_yongzheinfo);
});

const Value& rowOf(int32_t id) { return table("boss_point")[id]; }

// The items of all levels, the lowest first.
std::vector<int32_t> levels() {
    std::vector<int32_t> ids;
    for (const auto& [id, row] : table("boss_point").fields())
        if (!table("item")[id.i()].isNull()) ids.push_back(id.i());
    std::ranges::sort(ids);
    return ids;
}

// The piece that the player wears, or 0.
int32_t worn() {
    auto piece = wornAt(place);
    return piece ? piece->cid : 0;
}

// An item that brings such points can be used only as often as it helps: until the player has all points up to the
// highest level.
const OfUse orders(
    "bossjifen",
    [](const Value& effect) {
        int32_t piece = worn() ? worn() : table("goal")[activation].i("award");
        int64_t pointsToTop = Growth::ofPiece(table("boss_point"), piece, "point");
        return Growth::portions(pointsToTop - session<BossJiFen>().jifen, effect.i("value"));
    },
    "-2220");

bool isActive() { return session<JionPanel>().isUnlocked(activation); }
bool hasNext(int32_t id) { return !table("item")[rowOf(id).i("next_id")].isNull(); }
bool hasPoints(int32_t id) { return id && hasNext(id) && session<BossJiFen>().jifen >= rowOf(id).i("point"); }

// Returns the next level after `id` at which the piece gets another skill, or a higher level of the same skill; 0 if
// there is none.
int32_t nextSkillData(int32_t id) {
    const Value& row = rowOf(id);
    for (int32_t level : levels()) {
        const Value& next = rowOf(level);
        bool isOtherSkill = next.i("skill_id") != row.i("skill_id");
        bool isBetter = isOtherSkill || next.i("skill_level") > row.i("skill_level");
        if (level > id && next.i("skill_id") > 0 && isBetter) return level;
    }
    return 0;
}

// Returns the highest level up to `id` at which the piece has a skill; 0 if there is none.
int32_t zuihouSkill(int32_t id) {
    int32_t last = 0;
    for (int32_t level : levels())
        if (level <= id && rowOf(level).i("skill_id") > 0) last = level;
    return last;
}

// For scripts, which expect a level as a record {id, data, lvl}, or null.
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

// The window in which the player raises the piece of equipment for points from bosses.
struct YongzhetaoZhuangView : yongzhetaozhuangUI {
    ProTextShow attributes;

    // Connects the buttons and the events. When the piece was raised or activated, an animation is played.
    YongzhetaoZhuangView() {
        // The first five labels have the present values, the other five those of the next level.
        attributes.setArr(attributeName, std::span(attributeValue).first(5), std::span(attributeValue).last(5));
        pieceSlot.setImageSize(88, 88);
        for (Basebox* slot : {static_cast<Basebox*>(&skillSlot), static_cast<Basebox*>(&nextSkillSlot)}) {
            slot->isSkill = true;
            slot->itemFrom = "hero";
        }
        click(raiseButton, &YongzhetaoZhuangView::rise);
        click(activateButton, [] { SendEvent(Events::sendzuoshangdata, activation); });
        // The points have changed, the piece was raised, or it was activated.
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
        if (isPopup()) UIeffadd::playOnceEff(effect, *this, pieceSlot.x() + 60, pieceSlot.y() + 60);
    }

    // Until the player has got the piece by its goal, the window shows only the attributes that it brings.
    void retruenData() {
        bool hasPiece = isActive();
        showIf(hasPiece, frameImage, firstSkillImage, nextSkillImage, nextStepImage, pieceSlot, nameLabel, skillSlot,
               nextSkillSlot, skillLabel);
        showIf(hasPiece, unlockLabel, nextSkillLabel, raiseButton, pointsBar, pointsLabel);
        showIf(!hasPiece, inactiveBox, activateButton);
        if (hasPiece) return UpBossListData();
        attributes.setGrowth({}, table("item")[table("goal")[activation].i("award")]["property"], myself().faction);
    }
    // Shows the piece and its next level. If the player doesn't wear it, the second level is shown as an example.
    void UpBossListData() {
        auto ids = levels();
        int32_t secondLevel = ids.size() > 1 ? ids[1] : 0;
        int32_t id = worn() ? worn() : secondLevel;
        const Value& item = table("item")[id];
        nameLabel.text(item.s("name"));
        pieceSlot.show(id);
        attributes.setGrowth(item["property"], table("item")[rowOf(id).i("next_id")]["property"], myself().faction);
        showCost(id);
        showSkills(worn() || ids.empty() ? id : rowOf(ids[0]).i("next_id"));
    }
    void showCost(int32_t id) {
        int32_t points = session<BossJiFen>().jifen, needed = rowOf(id).i("point");
        bool canRaise = hasPoints(id);
        showIf(hasNext(id), raiseButton);
        ObjFilterUtil::showEffect(raiseButton, canRaise);
        raiseButton.label(language(canRaise ? Texts::rises : Texts::howToGet));
        std::string progress = std::to_string(points) + "/" + std::to_string(needed);
        pointsLabel.text(hasNext(id) ? progress : language(Texts::topLevel));
        double share = hasNext(id) ? std::min(1., static_cast<double>(points) / std::max(needed, 1)) : 1;
        Tween::to(pointsBar, .2, {.value = share});
    }
    // Shows the present skill, and the next one with the level that unlocks it. At the end only the last skill is
    // shown.
    void showSkills(int32_t id) {
        constexpr int32_t unlockedByText = 215369;
        int32_t next = nextSkillData(id);
        if (!next) id = zuihouSkill(id);
        showSkill(skillSlot, skillLabel, rowOf(id));
        showSkill(nextSkillSlot, nextSkillLabel, rowOf(next ? next : id));
        unlockLabel.text(next ? language(unlockedByText, table("item")[next].s("name")) : "");
    }

    void rise() {
        if (!hasPoints(worn())) return Prompts::showKuaiJie("jifen");
        session<BossJiFen>().con.Send(raiseBossSuit, worn());
    }
};

const Controller<BossJiFen> points;
const Registered<YongzhetaoZhuangView> bossjifen("bossjifen");
// The red dot: the piece can be raised, or the player can get it.
const RedDot waits("bossjifen", 0,
                   [] { return isActive() ? hasPoints(worn()) : session<JionPanel>().isReady(activation); });

// For scripts.
const ScriptRecord suitPointsEvent({"upshengshi_jifendata"}, {"jifen"});
const ScriptCommand raiseSuitEvent("s_yongzhelvlup", raiseBossSuit);  // its value is the piece that the player wears
const OfferAs onBlackboard("GlobalVar.BossJiFen", &BossJiFen::jifen);

}  // namespace
