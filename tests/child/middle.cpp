// The main screen with everything on it that comes by itself: nothing is written over anything else.
#include "child/Child.h"
#include "combat/ProduceingView.h"
#include "gamedata/Prompts.h"
#include "screens/alerts/alerts.h"
#include "screens/alerts/FubenJiShiView.h"
#include "screens/alerts/Toasts.h"
#include "session/hud/events.h"
#include "session/hud/RollViews.h"
#include "velm/FontClip.h"
#include "world/entities/ThingUtil.h"
#include "world/events.h"
#include "world/notices/NpcPkdaojishi.h"
#include "world/player/ZiDongZhanDou3DView.h"

namespace {

const struct {
    const char* name;
    void (*come)();
} guests[] = {
    {"a clock", [] { session<NpcPkdaojishi>().updatetime(60); }},
    {"a clock of a tower", [] { session<NpcPkdaojishi>().updatetime(60, NpcPkdaojishi::Clock); }},
    {"a wave", [] { session<FubenJiShiView>().showText(5); }},
    {"a boss that appears", [] { alertView(Banner::WL_Boss, 150); }},
    {"power", [] { session<ZhanLiRollView>().rollZhanli(348); }},
    {"a hero's power", [] { session<HeroZhanLiRollView>().rollZhanli(21); }},
    {"experience", [] { ExpRollView::getView().gundong(5'000'000); }},
    {"fighting by himself", [] { session<ZiDongZhanDou3DView>().alertRoot(ZiDongZhanDou3DView::zhandou); }},
    {"digging", [] { session<ProduceingView>().show(ProduceingView::Node); }},
    {"an announcement", [] { NewErrFangDa::push("顾破军击败了落霞飞龙"); }},
    {"servers", [] { SendEvent(Events::sendsevergonggao, std::string("今晚十点维护")); }},
    {"a thought", [] { Prompts::taskInfo("营地的火把，又亮了一整夜。"); }},
    {"messages",
     [] {
         Alert("获得天赋点20");
         Alert("你闻到了烤肉的香味");
     }},
};

struct Words {
    const Node3D* owner;
    std::string name;
    Rectangle area;
};

Rectangle areaOn(const UIBase3D& part, const Rectangle& own) {
    UIPoint from = StageObj::toUI(part.devicePlace(own.x, own.y));
    UIPoint to = StageObj::toUI(part.devicePlace(own.right(), own.bottom()));
    return {from.x, from.y, to.x - from.x, to.y - from.y};
}

// All that is written on the screen, beside names in the world. A list shows only what lies in it.
void collect(Node3D& node, const Node3D* owner, Rectangle seen, std::vector<Words>& all) {
    auto* part = dynamic_cast<UIBase3D*>(&node);
    if (!node.visible() || (part && part->alpha() < .1)) return;
    if (part && part->scrollRect()) seen = seen.intersection(areaOn(*part, *part->scrollRect()));
    if (dynamic_cast<const View*>(&node) || dynamic_cast<const Toasts*>(&node)) owner = &node;
    if (auto* label = dynamic_cast<const UILabel*>(&node)) {
        auto first = label->nativeText.getCharBoundaries(0);
        if (!first) return;
        first->width = label->textWidth();
        first->height = label->textHeight();
        all.push_back({owner, nameOf(node) + " " + label->text(), areaOn(*label, *first).intersection(seen)});
    } else if (auto* digits = dynamic_cast<const UIClipText*>(&node); digits && !digits->text().empty()) {
        all.push_back({owner, nameOf(node) + " " + digits->text(),
                       areaOn(*digits, {0, 0, digits->width(), 20}).intersection(seen)});
    }
    for (const auto& child : node.children()) collect(*child, owner, seen, all);
}

struct Middle : Child {
    void expectNothingCovered(const std::string& who) {
        constexpr double side = 360, touches = 3;
        std::vector<Words> all;
        collect(*UI3D::main().parent(), nullptr, {0, 0, StageObj::startWidth, StageObj::startHeight}, all);
        drop(all, [&](const Words& words) {
            bool isBeside = words.area.right() < side || words.area.x > StageObj::startWidth - side;
            return isBeside || words.area.bottom() <= touches;  // or it has found no room
        });
        for (size_t i = 0; i < all.size(); ++i)
            for (size_t k = 0; k < i; ++k) {
                Rectangle both = all[i].area.intersection(all[k].area);
                if (all[i].owner != all[k].owner && std::min(both.width, both.height) > touches) {
                    found(who + ": " + all[i].name + " lies on " + all[k].name);
                    picture("middle");
                }
            }
    }
    void comeAndGo(std::initializer_list<size_t> who) {
        std::string names;
        for (size_t i : who) {
            guests[i].come();
            names += std::string(names.empty() ? "" : " and ") + guests[i].name;
        }
        last = names;
        seconds(1);
        expectNothingCovered(names);
        session<NpcPkdaojishi>().close();
        session<ProduceingView>().close();
        session<ZiDongZhanDou3DView>().hideRoot(ZiDongZhanDou3DView::zhandou);
        seconds(4);
    }
};

TEST_P(Middle, IsOneColumn) {
    growUp();
    enter();
    seconds(8);
    closePanels();
    for (int32_t scene : {home, 19900, 34000}) {
        if (scene != home && !minutes) break;  // ./child has the time
        take(role(), scene, Cell{});
        waitForScene(scene);
        seconds(3);
        closePanels();
        for (size_t i = 0; i < std::size(guests); ++i)
            for (size_t k = minutes > 0 ? 0 : i ? i - 1 : 0; k < i; ++k) comeAndGo({i, k});
        for (const auto& guest : guests) guest.come();
        seconds(1);
        expectNothingCovered("everybody");
        seconds(5);
    }
}

INSTANTIATE_TEST_SUITE_P(OfLevel, Middle, testing::Values(20, 70), testing::PrintToStringParamName());

}  // namespace
