#pragma once
#include "base/Hook.h"
#include "chibang_huodeUI.h"
#include "screens/widgets/TapAway.h"
#include "velm/StageObj.h"

struct ShopVo;

// Shows the player where he can get a resource that he lacks: links to places and panels, and offers of the shops. The
// table "chanchu" has a row for each resource: session<KuaiSuGouMaiView>().showKuaiJie("lingneng").
class KuaiSuGouMaiView : public TapAway<chibang_huodeUI> {
public:
    KuaiSuGouMaiView();

    // Does nothing when the table has no row for the resource.
    void showKuaiJie(const std::string& resource);
    void UpShopListDates() { shopList.refresh(); }  // the shops' stock has changed

    void close(const std::string& type = {}) override;

    // addBtn() and clickBtn() are only called by scripts. addBtn() lets a button open this window for a resource; the
    // window closes when `target` leaves the screen. clickBtn() acts as if the player had tapped such a button.
    void addBtn(UIBase3D& button, UIBase3D& target, const std::string& resource);
    void clickBtn(const UIBase3D& button);

    // The offer for an item, or null when it isn't sold to the player.
    static inline Hook<std::shared_ptr<const ShopVo>(int32_t cid)> offerOf{"offerOf"};

private:
    void showLinks(const std::vector<std::string_view>& links);
    void showShop();

    void watchTarget();

    // A button that was added with addBtn.
    struct Opener {
        const UIBase3D* button;
        std::weak_ptr<Node3D> target;
        std::string resource;
    };
    std::vector<Opener> openers_;
    std::weak_ptr<Node3D> target_;  // the window closes when this component leaves the screen

    Value row_;
    const UIPoint firstPlace_, onlyPlace_;  // of the first link, with and without others
};
