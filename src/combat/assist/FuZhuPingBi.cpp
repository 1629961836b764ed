// What the player doesn't want to see in the scene.
#include "combat/assist/events.h"
#include "script/registry.h"
#include "script/session.h"
#include "world/entities/isWanted.h"
#include "world/entities/Pet.h"
#include "world/entities/ThingSprite.h"
#include "world/entities/User.h"
#include "world/map/MapSprite.h"
#include "world/player/events.h"
#include "world/player/FuzhuDatacontrol.h"

namespace {

// Applies the player's display settings to the scene. One event copies the switches into the
// session's ThingSprite and MapSprite, then goes through all things present to update each one.
// The other event shows or hides only the things of kind EFFECT, by a flag that is read here but
// not set.
struct ShowUserControl : Owner {
    ShowUserControl() {
        addEvent(Events::setfuzhudata, &ShowUserControl::apply);
        addEvent(Events::showchangjing, &ShowUserControl::showScenery);
    }

    void apply() {
        auto isShown = FuzhuDatacontrol::isShown;
        auto& scene = session<ThingSprite>();
        scene.otherBody = isShown(1), scene.isFimely = isShown(2), scene.isShowMosters = isShown(3);
        scene.isShowChibang = isShown(4), scene.isTejie = isShown(5), scene.isCheng = isShown(7);
        scene.isShowPets = isShown(8);
        session<MapSprite>().mapMove.ZhenPing = isShown(6);
        // Must come after the assignments above, because show() reads the new flags from the
        // scene.
        scene.eachThing([&](Thing& thing) { show(scene, thing); });
    }
    static void show(ThingSprite& scene, Thing& thing) {
        if (dynamic_cast<Animal*>(&thing)) thing.body->visEff(scene.isTejie);
        if (auto* user = dynamic_cast<User*>(&thing)) {
            user->IsShowChibang(scene.isShowChibang);
            user->isShowChenghao(scene.isCheng);
            user->showBeams();
            // The player's own role is left out, so no setting here can hide it.
            if (!user->usData().self) user->setVisible(isWanted(user->usData()));
        } else if (auto* pet = dynamic_cast<Pet*>(&thing)) {
            pet->setVisible(scene.isShowPets || pet->isOwn());
        } else if (thing.data().kind == AnKind::MONSTER && !AnKind::isBoss(thing.data().cid)) {
            // Bosses fail this test and no branch follows, so they keep their visibility even when
            // monsters are hidden.
            thing.setVisible(scene.isShowMosters);
        }
    }
    // Marks that tell where one is stay.
    void showScenery() {
        auto& scene = session<ThingSprite>();
        if (scene.isShowScene) scene.genrateEffect();
        scene.eachThing([&](Thing& thing) {
            bool isMark = thing.data().model == "anquanqu" || thing.data().model == "cq_csm";
            // The two marks are skipped in both directions: they are neither hidden nor shown
            // again here.
            if (thing.data().kind == AnKind::EFFECT && !isMark) thing.setVisible(scene.isShowScene);
        });
    }
};

const Controller<ShowUserControl> showUserControl;

}  // namespace
