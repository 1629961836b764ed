// A child at the screen: it opens all windows and taps whatever can be tapped, in an order drawn from a seed, sometimes
// twice in a row, while the bag changes behind it. Each tap is written down, and the same seed leads there again.
#include "Bag.h"
#include "base/Log.h"
#include "base/number.h"
#include "engine/sprites/Image3D.h"
#include "gamedata/Definitions.h"
#include "Lots.h"
#include "OnOrder.h"
#include "Scene.h"
#include "scenes/Play.h"
#include "screens/alerts/Toasts.h"
#include "screens/hooks.h"
#include "screens/panels/UIopenManager.h"
#include "session/hud/barButtons.h"
#include "session/hud/menuButtons.h"
#include "velm/Dialog.h"
#include "velm/DialogManager.h"
#include "velm/StageObj.h"
#include "velm/TextInput.h"
#include "velm/UI3D.h"
#include "velm/UIButton.h"
#include "velm/UIMouseMgr.h"
#include "velm/ViewBuilder.h"
#include "world/map/MapData.h"
#include "world/map/MapUtil.h"

#include <pugixml.hpp>

#include <random>
#include <set>

namespace {

double minutes = 0;  // 0: a short life for each level
unsigned seed = 1;
constexpr int32_t home = 10100;
// These come by themselves, with what they are about.
constexpr std::string_view gameOpens[] = {MenuParams::TongTianTaChengGuan,
                                          MenuParams::DAOJISHI,
                                          MenuParams::WAKUANG,
                                          "saijitishi",
                                          "renwu",
                                          "jiaoyi",
                                          "otherinfo",
                                          "chaojijingyan",
                                          "chaojineigong",
                                          "zhishengping"};

// All that one sees of the interface, part by part.
struct Seen {
    size_t look;
    bool passes;  // it goes by itself
};
using Picture = std::unordered_map<const Node3D*, Seen>;

template <class... T> size_t mix(const T&... values) {
    size_t all = 0;
    ((all = all * 1000003 + std::hash<T>()(values)), ...);
    return all;
}

size_t lookOf(const Node3D& node) {
    size_t look = mix(node.x(), node.y(), node.scaleX(), node.scaleY());
    if (auto* part = dynamic_cast<const UIBase3D*>(&node)) look = mix(look, part->alpha(), part->gray());
    if (auto* label = dynamic_cast<const UILabel*>(&node)) look = mix(look, label->text());
    if (auto* image = dynamic_cast<const Image3D*>(&node))
        look = mix(look, image->key(), image->width(), image->height(),
                   image->defuv ? image->defuv->offsetU + 7 * image->defuv->offsetV : 0);
    return look;
}

void lookAt(const Node3D& node, Picture& picture, bool passes = false) {
    if (!node.visible()) return;
    picture[&node] = {lookOf(node), passes};
    passes |= dynamic_cast<const Toasts*>(&node) != nullptr;
    for (const auto& child : node.children()) lookAt(*child, picture, passes);
}

Picture look() {
    Picture picture;
    lookAt(*UI3D::main().parent(), picture);
    return picture;
}

std::set<const Node3D*> changes(const Picture& before, const Picture& after) {
    std::set<const Node3D*> all;
    for (const auto& [node, seen] : after)
        if (auto was = before.find(node); was == before.end() || was->second.look != seen.look) all.insert(node);
    for (const auto& [node, seen] : before)
        if (!seen.passes && !after.contains(node)) all.insert(node);
    return all;
}

void collectParts(const pugi::xml_node& element, std::vector<std::string>& names) {
    if (auto var = element.attribute("var")) names.emplace_back(var.value());
    for (const pugi::xml_node& child : element.children()) collectParts(child, names);
}

// What the window's layout calls it.
std::string partName(const Node3D& node) {
    static std::map<std::string, std::vector<std::string>> names;
    const Node3D* above = node.parent();
    while (above && !dynamic_cast<const View*>(above)) above = above->parent();
    auto* home = static_cast<const View*>(above);
    if (!home || home->layout().empty()) return "";
    auto [known, isNew] = names.try_emplace(home->layout());
    if (isNew) collectParts(*Layouts::getUIXML("test/" + home->layout() + ".xml"), known->second);
    for (const std::string& name : known->second)
        if (home->getComp(name) == &node) return name;
    return "";
}

// "juese/btn_zb", from the window down; what has no name is called by what stands on it.
std::string nameOf(const Node3D& node) {
    std::string name = partName(node);
    if (name.empty()) name = node.name;
    auto* view = dynamic_cast<const View*>(&node);
    auto* button = dynamic_cast<const UIButton*>(&node);
    if (view && !view->layout().empty()) name = view->layout();
    if (name.empty() && button) name = button->label().empty() ? button->skin() : button->label();
    const Node3D* above = node.parent();
    if (!above || dynamic_cast<const Dialog*>(&node)) return name;
    std::string path = nameOf(*above);
    return name.empty() ? path : path.empty() ? name : path + "/" + name;
}

bool listens(const UIBase3D& part) {
    return part.hasClickHandler() || part.hasEventListener(UIEvent::click) ||
           part.hasEventListener(UIEvent::mouseDown) || part.hasEventListener(UIEvent::mouseUp) ||
           dynamic_cast<const UIButton*>(&part) || dynamic_cast<const TextInput*>(&part);
}

using Parts = std::vector<std::shared_ptr<UIBase3D>>;

void collect(const Node3D& node, Parts& parts) {
    if (!node.visible()) return;
    auto* part = dynamic_cast<const UIBase3D*>(&node);
    if (part && part->mouseEnabled && part->uirect && listens(*part))
        parts.push_back(std::dynamic_pointer_cast<UIBase3D>(const_cast<UIBase3D*>(part)->self()));
    if (node.mouseChildren)
        for (const auto& child : node.children()) collect(*child, parts);
}

DevicePoint middleOf(const UIBase3D& part) {
    const Rectangle& area = *part.uirect;
    return part.devicePlace(area.x + area.width / 2, area.y + area.height / 2);
}

// Nothing lies over it, and no list hides it.
bool isInReach(const UIBase3D& part) {
    DevicePoint place = middleOf(part);
    if (place.x < 0 || place.y < 0 || place.x > StageObj::screenResolutionX || place.y > StageObj::screenResolutionY)
        return false;
    UIMouseMgr::handle({Input::Move, 1, static_cast<float>(place.x), static_cast<float>(place.y)});
    auto under = UIMouseMgr::getObjectsUnderPoint();
    for (const Node3D* at = under.empty() ? nullptr : under.front(); at; at = at->parent())
        if (at == &part) return true;
    return false;
}

// What closes a window.
bool isCross(const UIBase3D& part) {
    auto* button = dynamic_cast<const UIButton*>(&part);
    std::string name = nameOf(part);
    return name.ends_with("close") || name.find("guanbi") != name.npos ||
           (button && button->skin().find("guanbi") != std::string::npos);
}

Parts inReach(const Node3D& from) {
    Parts parts;
    collect(from, parts);
    std::erase_if(parts, [](const auto& part) { return !isInReach(*part); });
    return parts;
}

std::vector<Dialog*> windows() {
    std::vector<Dialog*> all;
    for (const auto& sheet : DialogManager::current().children())
        for (const auto& child : sheet->children())
            if (auto* dialog = dynamic_cast<Dialog*>(child.get()); dialog && dialog->visible()) all.push_back(dialog);
    return all;
}

struct Child : Play, testing::WithParamInterface<int> {
    struct Taps {
        int all = 0, idle = 0;  // how many, and after how many of them nothing changed
    };
    static inline std::map<std::string, Taps> taps;
    static inline std::set<std::string> known;  // what was found
    static inline Child* playing = nullptr;

    std::mt19937 random{seed * 100 + static_cast<unsigned>(GetParam())};
    std::string last = "the start";
    std::set<const Node3D*> restless;  // what moves without being touched

    Child() {
        playing = this;
        demo::lots().seed(seed);
        Log::send = [](Log::Severity severity, const std::string& line) {
            if (severity != Log::Info) playing->found(line.substr(line.find(']') + 1));
        };
    }
    ~Child() override { Log::send = nullptr; }

    void found(const std::string& what) {
        if (known.insert(what).second)
            ADD_FAILURE() << what << "\n  after " << last << ", level " << GetParam() << ", seed " << seed;
    }
    size_t below(size_t end) { return random() % end; }
    bool oneIn(size_t chances) { return !below(chances); }

    void grow() {
        enterGame();
        demo::OnOrder::all().at("level")(role(), {GetParam()});
        for (int32_t money : {1, 2, 3}) role().get<demo::Bag>().add(money, 100000);
        seconds(2);
    }
    // Somebody takes something away, or sends something.
    void changeBag() {
        auto& bag = role().get<demo::Bag>();
        std::vector<Value::Field> all;  // what heroes wear has no colour, and nobody else gets it
        for (const auto& item : table("item").fields())
            if (item.value.i("color")) all.push_back(item);
        if (oneIn(2)) bag.add(toInt(toNumber(all[below(all.size())].name())), 1 + static_cast<int64_t>(below(5)));
        else if (auto things = bag.list(SequenceUtil::sBag).items; !things.empty())
            bag.take(things[below(things.size())].seq, 1, Went::Spent);
    }
    // He may have left the game, or the scene.
    void settle() {
        if (!hasSession() || !server->accounts["test1"].gate || !role().gate) {
            std::puts("  comes back");
            enterGame();
        }
        until("the scene is ready", [] { return hasSession() && session<MapData>().sceneReady; });
    }

    void tap(const std::shared_ptr<UIBase3D>& part) {
        std::string name = nameOf(*part);
        std::printf("  %s\n", name.c_str());
        std::fflush(stdout);
        last = name;
        Picture calm = look();
        frames(4);
        Picture before = look();
        restless.merge(changes(calm, before));
        if (!part->scene()) return;
        DevicePoint place = middleOf(*part);
        bool isButton = part->hasClickHandler() || dynamic_cast<const UIButton*>(part.get());
        int times = oneIn(6) ? 2 : 1;
        for (int i = 0; i < times; ++i) touch(Input::Press, place), touch(Input::Release, place);
        if (auto* input = TextInput::focused()) write(*input);
        bool changed = false;
        for (int i = 0; i < 5 && !changed; ++i) {
            frames(10);
            Picture after = look();
            changed = std::ranges::any_of(changes(before, after),
                                          [&](const Node3D* node) { return !restless.contains(node); });
        }
        for (char& digit : name)
            if (digit >= '0' && digit <= '9') digit = '#';
        if (isButton) ++taps[name].all, taps[name].idle += !changed;
        read(*UI3D::main().parent());
        settle();
    }
    void write(TextInput&) {
        constexpr const char* words[] = {"1", "999999999999", "你好", "-5", "<b>"};
        Input input{Input::Text};
        input.text = words[below(std::size(words))];
        game->window.happen(input);
        frames(2);
        press(Key::Back);
    }
    // Texts that wait for a value, or that nobody has written.
    void read(const Node3D& node) {
        if (!node.visible()) return;
        if (auto* label = dynamic_cast<const UILabel*>(&node); label && !dynamic_cast<const TextInput*>(label)) {
            const std::string& text = label->text();
            for (const char* sign : {"{0}", "{1}", "{2}", "undefined", "NaN", "nan", "null", "inf"})
                if (text.find(sign) != text.npos) found(nameOf(*label) + " reads " + text);
        }
        for (const auto& child : node.children()) read(*child);
    }

    // As long as there is a window, what lies in it, else the main screen; what was tapped least comes first.
    std::shared_ptr<UIBase3D> choose() {
        Parts parts = inReach(windows().empty() ? *UI3D::main().parent() : DialogManager::current());
        if (!oneIn(10)) std::erase_if(parts, [](const auto& part) { return isCross(*part); });
        if (parts.empty()) return nullptr;
        std::ranges::shuffle(parts, random);
        if (oneIn(5)) return parts.front();
        return *std::ranges::min_element(parts, {}, [&](const auto& part) { return tried[nameOf(*part)]; });
    }
    std::map<std::string, int> tried;

    void explore(int count) {
        restless.clear();
        Picture calm = look();
        for (int i = 0; i < 5; ++i) {
            frames(13);
            Picture now = look();
            restless.merge(changes(calm, now));
            calm = std::move(now);
        }
        for (int i = 0; i < count; ++i) {
            if (oneIn(8)) changeBag();
            auto part = choose();
            if (!part) return;
            ++tried[nameOf(*part)];
            tap(part);
        }
    }

    // By the cross, or by whatever button leads out.
    void leave() {
        for (int i = 0; i < 20 && !windows().empty(); ++i) {
            Dialog& top = *windows().back();
            Parts parts = inReach(top);
            auto way = std::ranges::find_if(parts, [](const auto& part) { return isCross(*part); });
            last = "leaving " + nameOf(top);
            if (way != parts.end()) tap(*way);
            else if (!parts.empty() && i % 2) tap(parts[below(parts.size())]);
            else touch(Input::Press, {2, 2}), touch(Input::Release, {2, 2});
            seconds(.5);
        }
        for (Dialog* window : windows()) {
            std::string over;
            if (auto* cross = dynamic_cast<UIBase3D*>(window->getChildByName("close"))) {
                isInReach(*cross);
                for (auto* part : UIMouseMgr::getObjectsUnderPoint()) over += " " + nameOf(*part);
            }
            found(nameOf(*window) + " can't be left; its cross lies under" + over);
        }
        DialogManager::current().closeAll();
        DialogManager::current().getTopBox().removeAllChild();
        frames(10);
        if (MapUtil::here() == home) return;
        demo::OnOrder::all().at("go")(role(), {home, 0, 0});
        waitForScene(home);
    }

    void talk(const std::string& npc, int32_t scene, Cell beside) {
        role().get<demo::Player>().travel(scene, beside);
        until("he is beside " + npc, [&] { return MapUtil::here() == scene && session<MapData>().sceneReady; });
        seconds(.5);
        Hooks::checkNpc(toInt(toNumber(npc)));
        seconds(.5);
    }
    bool tapIfShown(const std::string& path) {
        if (!isShown(path)) return false;
        auto part = std::dynamic_pointer_cast<UIBase3D>(the(path).self());
        if (!part->uirect || !isInReach(*part)) return false;
        tap(part);
        return true;
    }
    // The button on the main screen, if there is one.
    bool pressFor(std::string_view key) {
        for (const BarButton& button : barButtons)
            if (button.key == key && tapIfShown(std::string("youshang/") + button.name)) return true;
        for (const MenuButton& button : menuButtons) {
            if (button.key != key) continue;
            constexpr const char* rows[] = {"btn_zb", "but_chengzhang", "btn_shejiao"};
            if (!isShown("zhukong/mob_btn")) tapIfShown("zhukong/btn_zhukongyou"), seconds(.5);
            if (button.row != MenuButton::Main) tapIfShown(std::string("zhukong/mob_btn/") + rows[button.row]);
            if (tapIfShown("zhukong/" + std::string(button.name))) return true;
        }
        return false;
    }
};

// A panel by its key, or an NPC by his number.
struct Way {
    std::string name;
    int32_t scene = 0;
    Cell cell{};
};

std::vector<Way> allWays() {
    std::vector<Way> all;
    for (const PanelKey& panel : panels())
        if (!std::ranges::count(gameOpens, panel.key)) all.push_back({std::string(panel.key)});
    std::ranges::sort(all, {}, &Way::name);
    for (const auto& scene : table("scene").fields())
        for (const auto& npc : scene.value["npc"].fields())
            all.push_back({std::string(npc.name()),
                           toInt(toNumber(scene.name())),
                           {npc.value.i("posX"), npc.value.i("posY") + 1}});
    return all;
}

TEST_P(Child, FindsNothingBroken) {
    grow();
    leave();
    explore(minutes > 0 ? 200 : 30);
    std::vector<Way> ways = allWays();
    std::ranges::shuffle(ways, random);
    for (const Way& way : ways) {
        std::printf("%s\n", way.name.c_str());
        last = "opening " + way.name;
        if (way.scene) talk(way.name, way.scene, way.cell);
        else if (!pressFor(way.name)) UIopenManager::Open({way.name, 0, MenuParams::OPEN});
        explore(minutes > 0 ? 30 : 6);
        leave();
    }
}

INSTANTIATE_TEST_SUITE_P(OfLevel, Child, testing::Values(1, 20, 45, 70), testing::PrintToStringParamName());

}  // namespace

int main(int count, char** arguments) {
    testing::InitGoogleTest(&count, arguments);
    if (count > 1) minutes = std::atof(arguments[1]);
    if (count > 2) seed = static_cast<unsigned>(std::atoi(arguments[2]));
    int failed = RUN_ALL_TESTS();
    for (const auto& [name, count] : Child::taps)
        if (count.all > 2 && count.all == count.idle)
            std::printf("nothing happens: %s (%d)\n", name.c_str(), count.all);
    return failed;
}
