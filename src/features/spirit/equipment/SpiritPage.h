#pragma once
#include "features/spirit/equipment/events.h"
#include "features/spirit/equipment/NewYuanShenBag.h"

// A page on which the player improves one of his worn spirits. Until he has chosen one, it only shows a plus.
template <class Layout, NewYuanShenBag::Mode mode> struct SpiritPage : Layout {
    SpiritPage() {
        this->addEvent(Events::change_shengxing_sj_sx_cc, [this](int32_t wanted, const SpiritChoice& choice) {
            if (wanted == mode) showSpirit(choice.part);
        });
    }
    void startOver() override { showSpirit(0); }
    void showSpirit(int32_t part) {
        showIf(!part, this->emptyView);
        showIf(part > 0, this->growthView);
        if (part) this->growthView.dataSource(Value(part));
    }
};
// For scripts: shows the worn spirit of a part on a SpiritPage. Without `spirit` the page shows the plus.
template <class Page> void setSpirit(Page& page, std::optional<SpiritChoice> spirit) {
    page.showSpirit(spirit ? spirit->part : 0);
}

// The empty page with the plus. A tap opens the bag, in which the player chooses a spirit.
template <class Layout, NewYuanShenBag::Mode mode> struct SpiritPlus : Layout {
    SpiritPlus() {
        this->click(this->addImage, [] { session<NewYuanShenBag>().showView(mode); });
    }
};
