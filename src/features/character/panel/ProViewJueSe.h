#pragma once
#include "juese_rongyao_shuxingUI.h"
#include "screens/widgets/attributes.h"

// A row in a list of attributes.
struct ProViewJueSe : juese_rongyao_shuxingUI {
    void dataSource(const Attribute& shown) {
        lab_sx1.text(attributeName(shown.part) + ":");
        lab_1.text(shown.value);
    }
    void dataSource(const Value& shown) override {  // a script's list
        if (!shown.isNull()) dataSource(Attribute{shown.i("part"), shown.s("value")});
    }
};
