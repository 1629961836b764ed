#include "screens/widgets/UserViewer.h"

#include "base/number.h"
#include "gamedata/AnCategory.h"
#include "gamedata/DragVO.h"
#include "gamedata/EqConst.h"
#include "gamedata/UserData.h"
#include "script/Offer.h"
#include "script/registry.h"

namespace {

void setLayer(GameClip2D& layer, const std::string& model) {
    if (model.empty()) layer.setSourcedata("", "");
    else layer.setSourcedata(AnCategory::NEIGUAN, model, true);
}

// The catalogue id of what is visible on a part of the body. An outfit hides the piece of equipment. 0 for nothing.
int32_t seenAt(const UsData& player, EqConst::Part part) {
    auto seen = player.equips.find(part);
    if (seen != player.equips.end() && seen->second) return seen->second;
    auto worn = player.wornAt(part);
    return worn ? worn->cid : 0;
}

// The model for the player's gender; empty when nothing is worn there.
std::string clothAt(const UsData& player, int32_t part) {
    auto worn = player.wornAt(part);
    return worn ? AnCategory::getUserCloth(worn->cid, player.gender) : "";
}

}  // namespace

UserViewer::UserViewer() {
    for (GameClip2D* layer : {&wings_, &weapon_, &shield_, &hat_}) figure.AddClip(*layer);
    feet_.addAt(wings_.self());
}

// Shows the figure of a player with everything that he wears. The figure is put together from the models of the body,
// the weapon, the wings, the shield and the hat.
void UserViewer::setData(const UsData* player, bool keepWeapon) {
    if (!player) return show({});  // an empty circle
    Model model{.wings = AnCategory::getWings(seenAt(*player, EqConst::WING)),
                .shield = clothAt(*player, EqConst::HUDUN)};
    int32_t outfit = seenAt(*player, EqConst::SHIZ);  // a catalogue id, or 0
    if (outfit) {
        keepWeapon = false;  // the model of an outfit includes a weapon and a hat
        model.body = AnCategory::getUserCloth_B(AnCategory::getUserShiZhuang(outfit), player->gender, true);
    } else {
        model.body = clothAt(*player, EqConst::CLOTHING);
        if (model.body.empty()) model.body = "u" + std::to_string(player->gender);  // without clothes
        model.weapon = clothAt(*player, EqConst::WEAPON);
        model.hat = clothAt(*player, EqConst::DOULI);
    }
    bool hasNoWeapon = model.weapon.empty();
    show(model, keepWeapon && hasNoWeapon);
}

void UserViewer::setUncovered(UsData player) {
    player.wear(EqConst::SHIZ, nullptr);
    player.equips.erase(EqConst::SHIZ);
    setData(&player);
}

void UserViewer::setRobed(const UsData& player, int32_t robe) {
    UsData shown = player;
    shown.wear(EqConst::WEAPON, nullptr);
    shown.wear(EqConst::CLOTHING, std::make_shared<EquipVO>(robe));
    setUncovered(std::move(shown));
}

void UserViewer::show(const Model& model, bool keepWeapon) {
    if (!keepWeapon) setLayer(weapon_, model.weapon);
    setLayer(figure, model.body);
    setLayer(wings_, model.wings);
    setLayer(shield_, model.shield);
    setLayer(hat_, model.hat);
}

void UserViewer::serCLIPScale(double scale) {
    for (GameClip2D* layer : {&figure, &wings_, &weapon_, &shield_, &hat_}) layer->scale(scale);
}

void UserViewer::showFz(bool on, const std::string& effect) {
    if (!aura_) {
        aura_ = make<GameClip2D>();
        aura_->x(2);
        aura_->scale(1.3);
    }
    aura_->setSourcedata(on ? "effect" : "", effect, on);
    if (on) feet_.addAt(aura_);
    else aura_->removeSelf();
}

static const Registered<UserViewer> name;
static const OfferMember forScripts[] = {
    {"setShowMoble",
     [](UserViewer& figure, std::string clothes, std::string weapon, double, std::string wings) {
         auto shown = [](const std::string& model) { return toNumber(model, 1) > 0 ? model : ""; };
         figure.setShowMoble(clothes, shown(weapon), shown(wings));
     },
     0, 0},
    {"setShiZhuang", [](UserViewer& figure, std::string clothes) { figure.setShowMoble(clothes); }},
    {"setData",
     [](UserViewer& figure, const AnData* player, bool keepWeapon) {
         figure.setData(dynamic_cast<const UsData*>(player), keepWeapon);
     },
     false},
    {"showFz", &UserViewer::showFz, ""},
    {"serCLIPScale", &UserViewer::serCLIPScale},
};
