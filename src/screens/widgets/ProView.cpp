/*
 * Fills a row with an attribute's name and value and puts an arrow behind the text. A script's
 * record is turned into a Line first, so both ways share one path.
 */
#include "screens/widgets/ProView.h"

#include "screens/widgets/Color.h"
#include "script/Offer.h"

void ProView::dataSource(const Line& line) {
    lab_name1.text(line.name);
    lab_1.text(line.value + line.otherPro);
    showIf(line.add, change_);
    if (!line.add) return;
    change_.skin(line.add == 1 ? "png.comp.tisheng2" : "png.comp.tisheng_3");
    // The offset comes from the measured text, so the value must be set before this.
    change_.setPosition(lab_1.x() + lab_1.textWidth() + 10, 7);
}

void ProView::dataSource(const Value& record) {
    dataSource(Line{record.s("name"), record.s("value"), record.s("otherPro"), record.i("add")});
}

void ProView::setTextType(bool on) {
    if (!on) {
        lab_name1.color(Color::GRAY);
        lab_1.color(Color::GRAY);
    }
}

static const Registered<ProView> proView;
static const Offer<&ProView::setTextType, &ProView::setColor, &ProView::chavxy> members;
