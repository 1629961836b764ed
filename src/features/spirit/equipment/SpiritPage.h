#pragma once
#include "features/spirit/equipment/events.h"
#include "features/spirit/equipment/NewYuanShenBag.h"

// A page that works on one of the worn spirits. Until one is chosen there is only a plus.
template <class Layout, NewYuanShenBag::Mode mode> struct SpiritPage : Layout {
    SpiritPage() {
        this->addEvent(Events::change_shengxing_sj_sx_cc, [this](int32_t wanted, const SpiritChoice& choice) {
            if (wanted == mode) setBossData(choice.part);
        });
    }
    void startOver() override { setBossData(0); }
    void setBossData(int32_t part) {
        showIf(!part, this->view_1);
        showIf(part > 0, this->view_2);
        if (part) this->view_2.dataSource(Value(part));
    }
};
// The same by scripts.
template <class Page> void setSpirit(Page& page, std::optional<SpiritChoice> spirit) {
    page.setBossData(spirit ? spirit->part : 0);
}

// That plus: the bag shows what can be chosen.
template <class Layout, NewYuanShenBag::Mode mode> struct SpiritPlus : Layout {
    SpiritPlus() {
        this->click(this->btn_jia, [] { session<NewYuanShenBag>().showView(mode); });
    }
};
