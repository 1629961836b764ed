#pragma once
#include "base/Hook.h"
#include "chibang_huodeUI.h"
#include "screens/widgets/TapAway.h"
#include "velm/StageObj.h"

struct ShopVo;

// Where to get something that the player lacks: ways to places and panels, and what the shops have of it. A row of the
// table "chanchu" says so for each resource: session<KuaiSuGouMaiView>().showKuaiJie("lingneng").
class KuaiSuGouMaiView : public TapAway<chibang_huodeUI> {
public:
    KuaiSuGouMaiView();

    // Without a row it stays closed.
    void showKuaiJie(const std::string& resource);
    void UpShopListDates() { shop_listy.refresh(); }  // there is less of it, or more

    void close(const std::string& type = {}) override;

    // Nothing of ours calls these. A tap on the button opens it for a resource, until `target` leaves the screen, and
    // so does clickBtn.
    void addBtn(UIBase3D& button, UIBase3D& target, const std::string& resource);
    void clickBtn(const UIBase3D& button);

    // What is sold here of an item; nothing when it isn't offered to the player.
    static inline Hook<std::shared_ptr<const ShopVo>(int32_t cid)> offerOf{"offerOf"};

private:
    void showLinks(const std::vector<std::string_view>& links);
    void showShop();

    void watchTarget();

    struct Opener {
        const UIBase3D* button;
        std::weak_ptr<Node3D> target;
        std::string resource;
    };
    std::vector<Opener> openers_;
    std::weak_ptr<Node3D> target_;  // it closes with this one

    Value row_;
    std::array<Button*, 4> butArr_{&btn_2, &btn_3, &btn_4, &btn_5};
    const UIPoint first_, alone_;  // where the first link stands among others, and by itself
};
