// Many notices appear in the middle of the main screen by themselves. No text may cover another one, whichever notices
// are shown together.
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

// The notices, and how to show each of them.
const struct {
    const char* name;
    void (*show)();
} notices[] = {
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

// A text on the screen. `owner` is the view that it belongs to.
struct Words {
    const Node3D* owner;
    std::string name;
    Rectangle area;
};

// Where a rectangle of a component lies on the screen.
Rectangle areaOn(const UIBase3D& part, const Rectangle& own) {
    UIPoint from = StageObj::toUI(part.devicePlace(own.x, own.y));
    UIPoint to = StageObj::toUI(part.devicePlace(own.right(), own.bottom()));
    return {from.x, from.y, to.x - from.x, to.y - from.y};
}

// Collects all visible texts of the interface. `clip` is the part of the screen to which the lists around the node clip
// it.
void collect(Node3D& node, const Node3D* owner, Rectangle clip, std::vector<Words>& texts) {
    auto* part = dynamic_cast<UIBase3D*>(&node);
    if (!node.visible() || (part && part->alpha() < .1)) return;
    if (part && part->scrollRect()) clip = clip.intersection(areaOn(*part, *part->scrollRect()));
    if (dynamic_cast<const View*>(&node) || dynamic_cast<const Toasts*>(&node)) owner = &node;
    if (auto* label = dynamic_cast<const UILabel*>(&node)) {
        auto first = label->nativeText.getCharBoundaries(0);
        if (!first) return;
        first->width = label->textWidth();
        first->height = label->textHeight();
        texts.push_back({owner, nameOf(node) + " " + label->text(), areaOn(*label, *first).intersection(clip)});
    } else if (auto* digits = dynamic_cast<const UIClipText*>(&node); digits && !digits->text().empty()) {
        texts.push_back({owner, nameOf(node) + " " + digits->text(),
                         areaOn(*digits, {0, 0, digits->width(), 20}).intersection(clip)});
    }
    for (const auto& child : node.children()) collect(*child, owner, clip, texts);
}

struct Middle : Child {
    // Reports each text in the middle of the screen that lies on a text of another view.
    void expectNothingCovered(const std::string& shownNotices) {
        constexpr double side = 360, tolerance = 3;
        std::vector<Words> texts;
        collect(*UI3D::main().parent(), nullptr, {0, 0, StageObj::startWidth, StageObj::startHeight}, texts);
        drop(texts, [&](const Words& words) {
            bool isBeside = words.area.right() < side || words.area.x > StageObj::startWidth - side;
            return isBeside || words.area.bottom() <= tolerance;  // at the upper edge are texts that wait for room
        });
        for (size_t i = 0; i < texts.size(); ++i)
            for (size_t k = 0; k < i; ++k) {
                Rectangle overlap = texts[i].area.intersection(texts[k].area);
                if (texts[i].owner != texts[k].owner && std::min(overlap.width, overlap.height) > tolerance) {
                    found(shownNotices + ": " + texts[i].name + " lies on " + texts[k].name);
                    picture("middle");
                }
            }
    }
    // Shows these notices together, checks the texts, and hides them again.
    void showTogether(std::initializer_list<size_t> indices) {
        std::string names;
        for (size_t i : indices) {
            notices[i].show();
            names += std::string(names.empty() ? "" : " and ") + notices[i].name;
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

// Shows each pair of notices, and then all together, in places with different main screens. A short run shows only
// neighbouring pairs in the village.
TEST_P(Middle, IsOneColumn) {
    growUp();
    enter();
    seconds(8);
    closePanels();
    constexpr int32_t tower = 19900, battle = 34000;
    for (int32_t scene : {home, tower, battle}) {
        if (scene != home && !minutes) break;  // only a long run (./child) has time for the others
        take(role(), scene, Cell{});
        waitForScene(scene);
        seconds(3);
        closePanels();
        for (size_t i = 0; i < std::size(notices); ++i)
            for (size_t k = minutes > 0 ? 0 : i ? i - 1 : 0; k < i; ++k) showTogether({i, k});
        for (const auto& notice : notices) notice.show();
        seconds(1);
        expectNothingCovered("all notices together");
        seconds(5);
    }
}

INSTANTIATE_TEST_SUITE_P(OfLevel, Middle, testing::Values(20, 70), testing::PrintToStringParamName());

}  // namespace
