#include "combat/skills/SkillSheZhiPanel.h"

#include "combat/SkillStore.h"
#include "gamedata/UserData.h"
#include "velm/Image.h"

namespace {

constexpr int32_t notLearnedText = -1351;

}  // namespace

SkillSheZhiPanel::SkillSheZhiPanel() {
    for (size_t i = 0; i < skills_.size(); ++i)
        click(*skills_[i], [this, place = static_cast<int64_t>(i + 1)] { putSkill(static_cast<int32_t>(place)); });
    for (size_t i = 0; i < items_.size(); ++i)
        click(*items_[i], [this, index = static_cast<int64_t>(i) + SkillStore::HotKeyPro1] {
            putItem(static_cast<int32_t>(index));
        });
}

void SkillSheZhiPanel::show(Box& place, int32_t id) {
    auto& picture = static_cast<Image&>(*place.getChildByName("btn_xuanze"));
    picture.skin(id ? "png.skill." + std::to_string(id) : "png.mobile.btn_jineng1");
    picture.setSize(83, 83);
}

void SkillSheZhiPanel::shezhis() {
    auto& store = session<SkillStore>();
    attackImage.skin("png.mobile.attack" + std::to_string(std::clamp(myself().faction, 1, 3)));
    std::vector<int32_t> bar = store.getHotKey();
    for (size_t i = 0; i < skills_.size(); ++i) show(*skills_[i], bar[i]);
    show(firstItemBox, store.getHotKeyByIndex(SkillStore::HotKeyPro1));
    show(secondItemBox, store.getHotKeyByIndex(SkillStore::HotKeyPro2));
}

// Puts the selected skill on a place of the bar, counted from 1. If the skill is on the bar already, the two skills
// change their places.
void SkillSheZhiPanel::putSkill(int32_t place) {
    auto* skill = dynamic_cast<const SkillVO*>(chosen_.get());
    if (!skill || skill->isPassive()) return;
    if (skill->lvl <= 0) return AlertCode(notLearnedText);
    auto& store = session<SkillStore>();
    std::vector<int32_t> bar = store.getHotKey();
    auto present = std::ranges::find(bar, skill->id);
    if (present != bar.end()) {
        int32_t formerPlace = static_cast<int32_t>(present - bar.begin()) + 1;
        store.setCurrFunHotKey(formerPlace, bar[static_cast<size_t>(place - 1)]);
    }
    store.setCurrFunHotKey(place, skill->id);
    shezhis();
}

// Puts the selected item into a slot of the bar. If the item is on the bar already, the two items change their slots.
void SkillSheZhiPanel::putItem(int32_t index) {
    if (!chosen_ || dynamic_cast<const SkillVO*>(chosen_.get())) return;
    auto& store = session<SkillStore>();
    int32_t cid = chosen_->cid, formerSlot = store.getProHotKeyIndex(cid);
    if (formerSlot > 0) store.setHotkey(formerSlot, store.getHotKeyByIndex(index));
    store.setHotkey(index, cid);
    shezhis();
}
