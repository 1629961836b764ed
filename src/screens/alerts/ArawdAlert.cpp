#include "screens/alerts/ArawdAlert.h"

#include "screens/widgets/setAwaditem.h"

ArawdAlert::ArawdAlert() {
    closeOther = false;
    award_.targetObj(0, width());
    click(but_2, [this] { btnClick(0); });
    click(but_1, [this] { btnClick(1); });
}

void ArawdAlert::setData(const Value& items, const Value& counts, Order ok, Order second, const std::string& text,
                         const std::string& price) {
    setAwaditem(award_, items, counts, false);
    lab_sd.text(text.empty() ? usual_ : text);
    lab_sdyuanbao.text(price);
    showIf(!price.empty(), yuanbao, lab_sdyuanbao);
    bool isChoice = static_cast<bool>(second);
    showIf(isChoice, but_1);
    but_2.x(isChoice ? place_ : (width() - but_2.width()) / 2);
    handlers_[0] = std::move(ok), handlers_[1] = std::move(second);
    if (!isPopup()) popup();
}

void ArawdAlert::btnClick(int index) {
    close();
    handlers_[index]();
}
