#include "features/character/talents/events.h"
#include "features/character/talents/messages.h"
#include "gamedata/Definitions.h"
#include "gamedata/Growth.h"
#include "gamedata/ItemUses.h"
#include "gamedata/Prompts.h"
#include "gamedata/UserData.h"
#include "gamedata/ZhanDouLi.h"
#include "juese_tianfu1UI.h"
#include "juese_tianfu2UI.h"
#include "juese_tianfu3UI.h"
#include "juese_tianfuUI.h"
#include "screens/panels/rules.h"
#include "screens/texts.h"
#include "screens/widgets/ProTextShow.h"
#include "screens/widgets/UIeffadd.h"
#include "script/Offer.h"
#include "velm/ObjFilterUtil.h"
#include "world/replication/events.h"

namespace {

// Talents, which the player raises with the points that he wins in fights.
struct NewTianFuControl : BaseControl {
    NewTianFuControl() {
        reply(Events::snewtianfudata, [this](int32_t now, int32_t points) {
            level = now;
            myself().tf = points;
            SendEvent(Events::rnewtianfudata);
            SendEvent(Events::uptianfu_gan);
        });
        reply(Events::snewtianfu_uplvl, [] {
            SendEvent(Events::rnewtianfu_uplvl);
            SendEvent(Events::snewtianfudata);  // the answer doesn't say what the level is now
        });
        addEvent(Events::upnewtianfujifen, [] { SendEvent(Events::uptianfu_gan); });
    }
    void start() override { con.Send(Events::snewtianfudata); }
    static const Value& rowOf(int32_t level) { return table("new_talent")[level]; }
    bool canRise() const {
        const Value& next = rowOf(level + 1);
        return level >= 0 && !next.isNull() && myself().tf >= next.i("sub_value");
    }

    int32_t level = -1;  // -1 before the server has told
};

const RedDot talentsWait("juese", 4, [] { return session<NewTianFuControl>().canRise(); });
const OfUse pills(
    "tianfu",
    [](const Value& effect) {
        int32_t level = std::max(session<NewTianFuControl>().level, 0);
        return Growth::portions(Growth::ofTalents(level) - myself().tf, effect.i("value"));
    },
    "-2220");
const PowerSource talents(ZhanDouLi::Talents, [] {
    return ZhanDouLi::eqZhanli(NewTianFuControl::rowOf(session<NewTianFuControl>().level)["property"]);
});
const Controller<NewTianFuControl> newTianFuControl;

constexpr int32_t perTier = 10, perEffect = 5;

// Ten levels as points on a way. There are three ways, which take turns.
struct TianFuZuoItem : View {
    static constexpr double ahead = .3;  // of the way that isn't lit yet
    struct Way {
        View* view;
        std::vector<UIBase3D*> nodes, links;
    };
    const std::vector<Way> ways{wayOn(add<juese_tianfu1UI>()), wayOn(add<juese_tianfu2UI>()),
                                wayOn(add<juese_tianfu3UI>())};
    const Way* shown = nullptr;

    TianFuZuoItem() {
        mouseEnabled = mouseChildren = false;
        selectView(0);
    }
    static Way wayOn(View& view) {
        Way way{&view};
        for (int i = 1; i <= perTier; ++i)
            way.nodes.push_back(dynamic_cast<UIBase3D*>(view.getChildByName("btn_buff" + std::to_string(i))));
        for (int i = 1; i < perTier; ++i)
            way.links.push_back(dynamic_cast<UIBase3D*>(view.getChildByName("tiao" + std::to_string(i))));
        for (size_t i = 0; i < way.links.size(); ++i) layLink(*way.links[i], *way.nodes[i], *way.nodes[i + 1]);
        return way;
    }
    static void layLink(UIBase3D& link, const UIBase3D& from, const UIBase3D& to) {
        double x = from.x() + from.width() / 2, y = from.y() + from.height() / 2;
        double across = to.x() + to.width() / 2 - x, down = to.y() + to.height() / 2 - y;
        static_cast<Image&>(link).rotationAble(true);
        link.width(std::hypot(across, down));
        link.setPosition(x, y);
        link.rotationZ(std::atan2(down, across) * 180 / M_PI);
    }

    void selectView(int32_t way) {
        shown = &ways[static_cast<size_t>(std::max(way, 0)) % ways.size()];
        for (const Way& one : ways) one.view->visible(&one == shown);
    }
    void upLevelData(int32_t lit) {
        for (int32_t i = 0; i < perTier; ++i) {
            auto at = static_cast<size_t>(i);
            static_cast<View&>(*shown->nodes[at]).getComp("clip_texiao1")->visible(i < lit);
            if (at < shown->links.size()) shown->links[at]->alpha(i + 1 < lit ? 1 : ahead);
        }
    }
    // What the middle and the end of a tier give; they count from 1.
    void setJipinData(int32_t tier) {
        for (int i = 1; i <= 2; ++i) {
            const Value& row = NewTianFuControl::rowOf((tier - 1) * perTier + i * perEffect);
            static_cast<UILabel&>(*shown->view->getComp("lab_" + std::to_string(i))).text(row.s("desc"));
        }
    }
};

struct NewTianFuView : juese_tianfuUI {
    NewTianFuControl& talents = session<NewTianFuControl>();
    TianFuZuoItem& way = part("view1");
    ProTextShow attributes;

    NewTianFuView() {
        attributes.setArr(lab_sx, lab_, lab_j);
        for (size_t i = 0; i < lab_jc.size(); ++i) lab_jc[i]->text(languageList(21123, i) + ":");
        click(btn_jh, &NewTianFuView::rise);
        addEvent({Events::rnewtianfudata, Events::uptianfu_gan}, &NewTianFuView::ReturnData);
        addEvent(Events::rnewtianfu_uplvl, [this] { UIeffadd::playOnceEff(UIeffadd::SHENGJI, *this, 245, 250); });
    }
    void dataSource(const Value&) override {
        ReturnData();
        SendEvent(Events::snewtianfudata);
    }

    void rise() {
        if (talents.level < 0) return;  // still unknown
        if (talents.rowOf(talents.level + 1).isNull()) return AlertCode(Texts::highestLevel);
        if (talents.canRise()) return SendEvent(Events::snewtianfu_uplvl);
        AlertCode(-3401);
        Prompts::showKuaiJie("tianfu");
    }
    void ReturnData() {
        int32_t level = std::max(talents.level, 0), tier = level ? (level - 1) / perTier : 0;
        const Value &row = talents.rowOf(level), &next = talents.rowOf(level + 1);
        bool isTop = next.isNull();
        attributes.setGrowth(row["property"], next["property"], myself().faction);
        for (size_t i = 0; i < lab_jp.size(); ++i)
            lab_jp[i]->text(std::to_string(row["shenlu"][static_cast<int>(i)][myself().faction - 1].i()) + "%");
        lab_ji.text(std::to_string(level) + "级");
        lab_ji1.text(isTop ? "Max" : std::to_string(level + 1) + "级");

        int32_t points = myself().tf, need = next.i("sub_value");
        clip_lab.text(isTop ? "Max" : std::to_string(points) + "/" + std::to_string(need));
        jindu.value(isTop ? 1 : std::min(1., double(points) / need));
        showIf(!isTop, btn_jh);
        btn_jh.label(language(talents.canRise() ? Texts::rises : Texts::howToGet));
        ObjFilterUtil::showEffect(btn_jh, talents.canRise());

        clip_dj.index(tier);
        way.selectView(tier);
        way.upLevelData(level - tier * perTier);
        way.setJipinData(tier + 1);
    }
};

const Registered<NewTianFuView, TianFuZuoItem> newTianFuView;

// For scripts.
struct Talents {
    int32_t level, jifen;
};
const Offer<&NewTianFuView::ReturnData, &TianFuZuoItem::selectView, &TianFuZuoItem::upLevelData,
            &TianFuZuoItem::setJipinData>
    shownAnew;
void setRecord(std::optional<Talents> now) {
    session<NewTianFuControl>().level = now ? now->level : -1;
    if (now) myself().tf = now->jifen;
}
const OfferAs talentRecord[] = {
    {"NewTianFuControl.isAwardBool", &NewTianFuControl::canRise},
    {"NewTianFuControl.showTishi", [] { SendEvent(Events::uptianfu_gan); }},
    {"NewTianFuControl.tianObj", Told{[] { return table("new_talent"); }}},
    {"NewTianFuControl.MaxLvl", Told{[] { return table("new_talent").size(); }}},
    {"NewTianFuControl.Data", Told{[] {
         int32_t level = session<NewTianFuControl>().level;
         return level < 0 ? std::optional<Talents>() : Talents{level, myself().tf};
     }}},
    {"NewTianFuControl.Data=", setRecord},
    {"NewTianFuControl.clearAll", [] { setRecord({}); }},
};

}  // namespace
