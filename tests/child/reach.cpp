// Every button that the player sees must react to his finger, and not lie below something else: in each kind of place,
// on each kind of display, and while many notices are shown at once.
#include "child/Child.h"
#include "combat/events.h"
#include "combat/StateMap.h"
#include "gamedata/events.h"
#include "session/hud/events.h"
#include "velm/List.h"
#include "world/notices/NpcPkdaojishi.h"
#include "world/player/ZiDongZhanDou3DView.h"

namespace {

struct Display {
    int width, height;
    bool isPhone;
};
void PrintTo(const Display& display, std::ostream* to) {
    *to << display.width << "x" << display.height << (display.isPhone ? "phone" : "");
}

struct Reach : Play, testing::WithParamInterface<Display> {
    std::string last;

    void found(const std::string& what) { ADD_FAILURE() << what << ", " << last; }
    void use(const Display& display) {
        device = Value::object({{"width", display.width}, {"height", display.height}, {"phone", display.isPhone}});
    }
    void go(int32_t scene) {
        last = "in scene " + std::to_string(scene);
        take(role(), scene, Cell{});
        waitForScene(scene);
        seconds(2);
    }
    static void closeAll() {
        for (Dialog* window : windows()) window->close("close");
        DialogManager::current().closeAll();
        DialogManager::current().getTopBox().removeAllChild();
    }
    // Shows more states, prompts and red packets than usually appear together.
    static void showManyNotices() {
        constexpr int32_t states[] = {12, 19, 25, 26}, prompts[] = {1, 2, 4, 5, 8, 18, 19, 20};
        for (int32_t state : states) SendEvent(Events::addbuf, StateVO{.id = state});
        for (int32_t prompt : prompts) SendEvent(Events::zhutishi, prompt, std::optional<ChatObjVO>());
        SendEvent(Events::showred_tujianredbag, 3);
    }
    // Whether the middle of a component is visible. It may lie outside of the screen or of the visible part of its
    // list.
    static bool isSeen(UIBase3D& part) {
        DevicePoint middle = UIMouseMgr::middleOf(part);
        EnginePoint enginePlace = StageObj::toEngine(middle);
        if (middle.x < 0 || middle.y < 0 || middle.x > StageObj::screenResolutionX ||
            middle.y > StageObj::screenResolutionY)
            return false;
        for (Node3D* node = &part; node; node = node->parent()) {
            auto* component = dynamic_cast<UIBase3D*>(node);
            if (component && component->alpha() < .1) return false;
            const Rectangle* clip = node->scrollRect();
            Vector3D inside = node->inv() * Vector3D{float(enginePlace.x), float(enginePlace.y), 0, 1};
            if (clip && !clip->contains(inside[0], inside[1])) return false;
        }
        return true;
    }
    void expectButtonsInReach(const Node3D& from) {
        for (const auto& part : touchable(from))
            if (part->hasClickHandler() && isSeen(*part) && !isInReach(*part))
                found(nameOf(*part) + " lies below " + whatLiesOn(*part));
    }
    void expectRowsInReach(Node3D& from) {
        if (!from.visible()) return;
        if (auto* list = dynamic_cast<List*>(&from); list && list->selectEnable)
            for (const auto& row : list->cells())
                if (row->visible() && isSeen(*row) && !isInReach(*row))
                    found("a row of " + nameOf(*list) + " lies below " + whatLiesOn(*row));
        for (const auto& child : from.children()) expectRowsInReach(*child);
    }
    static std::string whatLiesOn(const UIBase3D& part) {
        DevicePoint at = UIMouseMgr::middleOf(part);
        UIMouseMgr::handle({Input::Move, 1, static_cast<float>(at.x), static_cast<float>(at.y)});
        auto under = UIMouseMgr::getObjectsUnderPoint();
        return under.empty() ? "nothing" : nameOf(*under.front());
    }
    // The places of all visible components of the main screen, by their names.
    std::map<std::string, UIPoint> places() {
        session<NpcPkdaojishi>().updatetime(60);
        session<ZiDongZhanDou3DView>().alertRoot(ZiDongZhanDou3DView::zhandou);
        seconds(1);
        closeAll();
        std::map<std::string, UIPoint> all;
        // If several components have the same name, the place of the uppermost one is kept.
        auto keep = [&](const std::string& name, DevicePoint at) {
            UIPoint place = StageObj::toUI(at), &known = all.try_emplace(name, place).first->second;
            if (std::tie(place.y, place.x) < std::tie(known.y, known.x)) known = place;
        };
        for (const auto& part : touchable(*UI3D::main().parent()))
            if (isSeen(*part)) keep(nameOf(*part), UIMouseMgr::middleOf(*part));
        for (const auto& [node, seen] : look()) {
            auto* view = dynamic_cast<const View*>(node);
            bool isArrow = view && view->layout() == "xinshouzhiyin";  // it never stands still
            if (view && !view->layout().empty() && !isArrow) keep(nameOf(*view), view->devicePlace(0, 0));
        }
        return all;
    }
};

// Scenes with different main screens.
constexpr int32_t village = 10100, field = 10110, story = 11300, starSea = 12900, brawl = 30100, killZone = 30800,
                  worldBoss = 31000, demons = 31100, camps = 34000, tower = 19900;

// Checks the buttons of the main screen in all the scenes above. A short run visits only the village.
TEST_P(Reach, EachButtonOfTheMainScreen) {
    use(GetParam());
    enterGrown(70);
    endStory(role());
    for (int32_t scene : {village, field, story, starSea, brawl, killZone, worldBoss, demons, camps, tower}) {
        go(scene);
        showManyNotices();
        seconds(1);
        closeAll();
        seconds(1);
        picture("reach_" + std::to_string(scene) + "_" + testing::PrintToString(GetParam()));
        EXPECT_FALSE(inReach(*UI3D::main().parent()).empty()) << last;
        expectButtonsInReach(*UI3D::main().parent());
        if (scene == village && minutes == 0) break;
    }
}

// After the window was resized, everything must be in the same place as if the game had been started in this size.
TEST_P(Reach, AllStandsWhereItBelongsInAWindowOfAnotherSize) {
    std::vector<int32_t> scenes{village};
    if (minutes) scenes.insert(scenes.end(), {brawl, tower, camps});
    std::map<int32_t, std::map<std::string, UIPoint>> resized;
    enterGrown(70);
    endStory(role());
    seconds(8);
    for (int32_t scene : scenes) {
        go(scene);
        game->window.resize(GetParam().width, GetParam().height);
        resized[scene] = places();
        game->window.resize(1280, 720);
    }
    // Start the game in this size. Each component must have the same place as after the resizing.
    stop();
    use({GetParam().width, GetParam().height, false});
    enterGame();
    seconds(8);
    for (int32_t scene : scenes) {
        go(scene);
        for (const auto& [name, place] : places())
            if (auto before = resized[scene].find(name); before != resized[scene].end())
                if (std::hypot(before->second.x - place.x, before->second.y - place.y) > 2)
                    found(name + " stands at " + std::to_string(before->second.x) + ", " +
                          std::to_string(before->second.y) + " and not at " + std::to_string(place.x) + ", " +
                          std::to_string(place.y));
    }
}

// Checks the buttons and the selectable rows of all windows. Only a long run has time for that.
TEST_P(Reach, WhatStandsInAWindow) {
    if (!minutes) GTEST_SKIP() << "only a long run (./child) has time for this";
    use(GetParam());
    enterGrown(70);
    endStory(role());
    for (const Way& way : allWays()) {
        if (way.scene) continue;
        last = "in " + way.name;
        UIopenManager::Open({way.name, 0, MenuParams::OPEN});
        seconds(1);
        if (!windows().empty()) {
            expectButtonsInReach(*windows().back());
            expectRowsInReach(*windows().back());
        }
        closeAll();
        seconds(.5);
        if (MapUtil::here() != village) go(village);
    }
}

INSTANTIATE_TEST_SUITE_P(On, Reach,
                         testing::Values(Display{1280, 720, false}, Display{1280, 720, true}, Display{1600, 720, true},
                                         Display{960, 720, false}, Display{960, 720, true}),
                         testing::PrintToStringParamName());

}  // namespace
