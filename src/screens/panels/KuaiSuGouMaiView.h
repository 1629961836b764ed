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

    void close(const std::string& type = {}) override;

    // What is sold here of an item; nothing when it isn't offered to the player.
    static inline Hook<std::shared_ptr<const ShopVo>(int32_t cid)> offerOf{"offerOf"};

private:
    void showLinks(const std::vector<std::string_view>& links);
    void showShop();
    void UpShopListDates() { shop_listy.refresh(); }  // there is less of it, or more

    Value row_;
    std::array<Button*, 4> butArr_{&btn_2, &btn_3, &btn_4, &btn_5};
    const UIPoint first_, alone_;  // where the first link stands among others, and by itself
};
