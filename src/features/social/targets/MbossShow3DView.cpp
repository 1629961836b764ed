#include "base/number.h"
#include "boss_xuetiaoUI.h"
#include "combat/ComState.h"
#include "combat/events.h"
#include "combat/StateMap.h"
#include "features/social/targets/TargetFrame.h"
#include "gamedata/AnCategory.h"
#include "gamedata/Definitions.h"
#include "gamedata/UrlManager.h"
#include "script/Offer.h"
#include "velm/Tween.h"
#include "velm/UILoader.h"
#include "world/map/MapUtil.h"
#include "world/replication/events.h"

namespace {

constexpr int64_t oneLayer = 100000;  // what has more life shows it in five layers, one over the other
constexpr int layers = 5;
constexpr int lagAfter = 300;
constexpr double lag = .2;

struct Layer {
    int index;
    double fill;
};
// A full layer is full, and not the next one empty.
Layer layerOf(int64_t life, int64_t whole) {
    int64_t size = whole > oneLayer ? (whole + layers) / layers : std::max(int64_t{1}, whole);
    if (life <= 0) return {0, 0};
    auto index = static_cast<int>((life - 1) / size);
    return {index, static_cast<double>(life - index * size) / static_cast<double>(size)};
}

uint32_t colour(int layer) {
    constexpr uint32_t colours[layers] = {0xC9493B, 0xC99C3B, 0x63AF30, 0x2588A4, 0xC13290};
    std::string told = languageList(215323, static_cast<size_t>(layer));
    return told.starts_with("0x") ? static_cast<uint32_t>(toNumber(told)) : colours[layer];
}

// What a boss has done to himself, or others to him.
class BossBuffScript : public UIBase3D {
public:
    void reashBuffTime(int64_t boss) {
        if (boss_ == boss) return;
        boss_ = boss;
        icons_.clear();
        removeAllChild();
        clearTimer(&BossBuffScript::upDate);
        if (boss) {
            doLoop(pause, &BossBuffScript::upDate);
            upDate();
        }
    }

private:
    static constexpr int32_t first = 45, last = 49;  // states
    static constexpr int pause = 3000, pitch = 50;
    static constexpr double size = .7;

    void upDate() {
        std::vector<StateVO> states = session<StateMap>().getStates(boss_);
        drop(states, [](const StateVO& state) { return state.id < first || state.id > last; });
        std::erase_if(icons_, [&](const auto& shown) {
            bool isOver = std::ranges::find(states, shown.first, &StateVO::id) == states.end();
            if (isOver) shown.second->removeSelf();
            return isOver;
        });
        for (size_t i = 0; i < states.size(); ++i) {
            auto& icon = icons_[states[i].id];
            if (icon) icon->upStates(states[i]);
            else {
                icon = make<ComState>(states[i], ComState::Large);
                addChild(icon);
                icon->scale(size);
            }
            icon->x(static_cast<double>(i) * pitch);
        }
    }

    int64_t boss_ = 0;
    std::map<int32_t, std::shared_ptr<ComState>> icons_;
};

// A boss: his life, and who gets what he leaves.
class MbossShow3DView : public TargetFrame<boss_xuetiaoUI, AnData> {
public:
    MbossShow3DView() {
        life_.size(18);
        life_.align("center");
        life_.setPosition(boss_xue.x(), boss_xue.y() + 2);
        head_.setSize(headSize, headSize);
        head_.setPosition(0, (height() - headSize) / 2);
        showIf(false, xingx_1, clip_xing, btn_wh);
        xmshuzi.removeSelf();
        buffs_.setPosition(76, height() + 4);
        keepClearOf(buffs_, Rank::Target);
        addEvent(Events::Click_Boss, &MbossShow3DView::setdata);
        addEvent(Events::changeGuiShuName, [this](const std::string&) { shown_ = -1; });
    }
    void setdata(const AnData* boss) {
        if (isChosen(boss)) return;
        shown_ = -1;
        buffs_.reashBuffTime(boss ? boss->id : 0);
        choose(boss);
        showHead();
    }

private:
    // The skull stands for those without a picture.
    void showHead() {
        if (const AnData* data = target())
            head_.load(UrlManager::getBossHead(AnCategory::getjid(table("robot")[data->cid], data->look())),
                       then([this](bool isThere) { showIf(!isThere, xiangmojuanzhou); }));
    }
    void refresh(AnData& data) override {
        if (shown_ == data.hp) return;
        shown_ = data.hp;
        constexpr int32_t forAll = 200713, shared[] = {1, 6, 8};  // kinds of bosses that belong to nobody
        const Value& row = table("robot")[data.cid];
        boss_lvl.text(std::to_string(data.lvl) + "级");
        bool isOwned = data.killer, hasTitle = !data.customDesc.empty() && data.boss != 1 && data.boss != 6;
        name_lab.text(Html(data.nickname + (hasTitle && !isOwned ? "(" + data.customDesc + ")" : "")));
        guiSHuName.text(has(shared, data.boss) ? language(forAll) : isOwned ? data.customDesc : "暂无");
        showIf(!MapUtil::isAi1V1(MapUtil::here()), guishu, guiSHuName);
        int32_t points = row.i("boss_point");
        showIf(points > 0, xiangmodi);
        xiangmodi.label("x" + std::to_string(points));
        std::string book = row.s("killbook");
        showIf(!book.empty(), but_jisha);
        but_jisha.toolTip(book);
        stretch(points > 0 ? xiangmodi.x() : !book.empty() ? but_jisha.x() : width());
        int stars = std::atoi(data.monstername.c_str());
        showIf(stars > 0, xingx_1, clip_xing);
        clip_xing.index(stars - 1);
        showLife(std::min(data.hp, data.maxhp), data.maxhp);
    }
    // His life goes on to what stands at the right.
    void stretch(double end) {
        constexpr double gap = 6;
        double length = end - gap - boss_xue.x();
        for (ProgressBar* bar : {&boss_xue1, &boss_liang, &boss_xue}) bar->width(length);
        life_.setSize(length, 24);
    }
    void showLife(int64_t life, int64_t whole) {
        life_.text(std::to_string(life) + "/" + std::to_string(whole));
        Layer layer = layerOf(life, whole);
        boss_xue.value(layer.fill);
        boss_xue.bar.color(colour(layer.index));
        boss_liang.bar.color(colour(layer.index));
        boss_xue1.bar.visible(layer.index > 0);  // its groove stays
        if (layer.index) boss_xue1.bar.color(colour(layer.index - 1));
        if (!std::exchange(isLagging_, true)) doOnce(lagAfter, &MbossShow3DView::catchUp);
    }
    // Also when many strike him and the next blow has come by then.
    void catchUp() {
        isLagging_ = false;
        Tween::to(boss_liang, lag, {.value = boss_xue.value() * .98});
    }

    static constexpr double headSize = 75;

    UILoader& head_ = add<UILoader>();
    Label& life_ = add<Label>();
    BossBuffScript& buffs_ = add<BossBuffScript>();
    int64_t shown_ = -1;
    bool isLagging_ = false;  // what he has lost is about to go
};

const Registered<MbossShow3DView, BossBuffScript> frame;
const OfferMember forScripts[] = {
    {"setdata", &MbossShow3DView::setdata},
    {"reashBuffTime", [](BossBuffScript& buffs, const AnData* boss) { buffs.reashBuffTime(boss ? boss->id : 0); }},
    {"clearAll", [](BossBuffScript& buffs) { buffs.reashBuffTime(0); }},
};
const OfferAs isSeen("MainSprite.bossViewVisible", [] {
    const auto& view = session<MbossShow3DView>();
    return view.parent() && view.visible();
});

}  // namespace
