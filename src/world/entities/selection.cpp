#include "animations/GameClip2D.h"
#include "script/Offer.h"
#include "script/session.h"
#include "world/entities/Animal.h"
#include "world/entities/ThingUtil.h"

namespace {

// The pictures that mark the selected thing: a ring under its feet, which has another colour for things that the player
// can attack, and an arrow over its head. Only one thing is selected, so each picture exists once and moves from thing
// to thing.
struct SelectMarks : Owner {
    std::shared_ptr<GameClip3D> peacefulRing = ring("npcSelect"), enemyRing = ring("anSelect");
    std::shared_ptr<GameClip2D> arrow = make<GameClip2D>();
    int64_t thingWithArrow = 0;  // its id

    SelectMarks() {
        arrow->setSourcedata("effect", "xuanzhongjiantou", true);
        arrow->scaleY(-2);
        doFrameLoop(1, &SelectMarks::placeArrow);
    }
    // Puts the arrow above the name in each frame, because the name can get another line and moves away from other
    // names.
    void placeArrow() {
        constexpr double aboveName = 60;
        const Thing* thing = ThingUtil::getThingById(thingWithArrow);
        if (thing) arrow->y(2 * (thing->outline.height + thing->sprite.getNameheight()) + aboveName);
        const Animal* animal = ThingUtil::getAnimalById(thingWithArrow);
        bool isCorpse = animal && animal->isDied();  // it has a countdown at this place
        arrow->visible(!isCorpse);
    }
    static std::shared_ptr<GameClip3D> ring(const char* name) {
        auto clip = make<GameClip3D>(false, true);
        clip->setSourcedata("effect", name, true);
        clip->scaleY(2);  // the scene is tilted and would show the picture flatter than it is painted
        return clip;
    }
};

const OfferAs marks[] = {
    {"FightConfig.selectEff", Told{[] { return session<SelectMarks>().peacefulRing; }}},
    {"FightConfig.animalselectEff", Told{[] { return session<SelectMarks>().enemyRing; }}},
    {"FightConfig.xuanzhongEff", Told{[] { return session<SelectMarks>().arrow; }}},
};

}  // namespace

void Thing::selecte(bool on) {
    auto& marks = session<SelectMarks>();
    const auto& ring = ThingUtil::isPeaceful(*this) ? marks.peacefulRing : marks.enemyRing;
    bool isItem = data().kind == AnKind::TOOL;  // items on the ground have no ring
    if (on && !isItem) body->addeffect(ring, true);
    else ring->removeSelf();
}

void Thing::selecte1(bool on) {
    auto& marks = session<SelectMarks>();
    if (!on) {
        marks.arrow->removeSelf();
        return;
    }
    marks.thingWithArrow = key.id;
    marks.placeArrow();
    body->addChild(marks.arrow);
}

static const Offer<&Thing::selecte, &Thing::selecte1> marksForScripts;
