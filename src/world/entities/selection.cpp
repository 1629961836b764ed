#include "animations/GameClip2D.h"
#include "script/Offer.h"
#include "script/session.h"
#include "world/entities/Animal.h"
#include "world/entities/ThingUtil.h"

namespace {

// There is one of each, which goes from thing to thing.
struct SelectMarks : Owner {
    std::shared_ptr<GameClip3D> npcSelect = ring("npcSelect"), anSelect = ring("anSelect");
    std::shared_ptr<GameClip2D> xuanzhong = make<GameClip2D>();
    int64_t bearer = 0;  // of the arrow

    SelectMarks() {
        xuanzhong->setSourcedata("effect", "xuanzhongjiantou", true);
        xuanzhong->scaleY(-2);
        doFrameLoop(1, &SelectMarks::placeArrow);
    }
    // Above the name, which may have more than one line, and rises where two stand together.
    void placeArrow() {
        const Thing* thing = ThingUtil::getThingById(bearer);
        if (thing) xuanzhong->y(2 * (thing->outline.height + thing->sprite.getNameheight()) + 60);
        const Animal* animal = ThingUtil::getAnimalById(bearer);
        xuanzhong->visible(!animal || !animal->isDied());  // there one reads how long a corpse lies
    }
    static std::shared_ptr<GameClip3D> ring(const char* name) {
        auto clip = make<GameClip3D>(false, true);
        clip->setSourcedata("effect", name, true);
        clip->scaleY(2);  // it lies on the ground as it was painted
        return clip;
    }
};

const OfferAs marks[] = {
    {"FightConfig.selectEff", Told{[] { return session<SelectMarks>().npcSelect; }}},
    {"FightConfig.animalselectEff", Told{[] { return session<SelectMarks>().anSelect; }}},
    {"FightConfig.xuanzhongEff", Told{[] { return session<SelectMarks>().xuanzhong; }}},
};

}  // namespace

void Thing::selecte(bool on) {
    on = on && data().kind != AnKind::TOOL;  // there is no ring round what only lies there
    auto& marks = session<SelectMarks>();
    const auto& ring = ThingUtil::isPeaceful(*this) ? marks.npcSelect : marks.anSelect;
    if (on) body->addeffect(ring, true);
    else ring->removeSelf();
}

void Thing::selecte1(bool on) {
    auto& marks = session<SelectMarks>();
    if (!on) return void(marks.xuanzhong->removeSelf());
    marks.bearer = key.id;
    marks.placeArrow();
    body->addChild(marks.xuanzhong);
}

static const Offer<&Thing::selecte, &Thing::selecte1> marksForScripts;
