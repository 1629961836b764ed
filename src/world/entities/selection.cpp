#include "animations/GameClip2D.h"
#include "script/session.h"
#include "world/entities/ThingUtil.h"

namespace {

// There is one of each, which goes from thing to thing.
struct SelectMarks : Owner {
    std::shared_ptr<GameClip3D> npcSelect = ring("npcSelect"), anSelect = ring("anSelect");
    std::shared_ptr<GameClip2D> xuanzhong = make<GameClip2D>();

    SelectMarks() {
        xuanzhong->setSourcedata("effect", "xuanzhongjiantou", true);
        xuanzhong->scaleY(-2);
    }
    static std::shared_ptr<GameClip3D> ring(const char* name) {
        auto clip = make<GameClip3D>(false, true);
        clip->setSourcedata("effect", name, true);
        clip->scaleY(2);  // it lies on the ground as it was painted
        return clip;
    }
};

}  // namespace

void Thing::selecte(bool on) {
    auto& marks = session<SelectMarks>();
    const auto& ring = ThingUtil::isPeaceful(*this) ? marks.npcSelect : marks.anSelect;
    if (on) body->addeffect(ring, true);
    else ring->removeSelf();
}

// Above the name, whatever the size of who bears it.
void Thing::selecte1(bool on) {
    const auto& arrow = session<SelectMarks>().xuanzhong;
    arrow->setPosition(0, 2 * outline.height + 90);
    if (on) body->addChild(arrow);
    else arrow->removeSelf();
}
