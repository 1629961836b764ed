#pragma once
#include "juese_rongyao_shuxingUI.h"
#include "screens/widgets/attributes.h"

// A row in a list of attributes, with the name and the value.
struct ProViewJueSe : juese_rongyao_shuxingUI {
    void dataSource(const Attribute& attribute) {
        attributeLabel.text(attributeName(attribute.part) + ":");
        valueLabel.text(attribute.value);
    }
    void dataSource(const Value& row) override {  // a row from a script
        if (!row.isNull()) dataSource(Attribute{row.i("part"), row.s("value")});
    }
};
