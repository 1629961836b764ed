#pragma once
#include "juese_rongyao_shuxingUI.h"
#include "screens/widgets/attributes.h"

// A row in a list of attributes.
struct ProViewJueSe : juese_rongyao_shuxingUI {
    void dataSource(const Attribute& shown) {
        lab_sx1.text(attributeName(shown.part) + ":");
        lab_1.text(shown.value);
    }
};
