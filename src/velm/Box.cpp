#include "velm/Box.h"

#include "base/report.h"
#include "velm/Dialog.h"

void Box::removeAllChild() {
    auto all = children();  // a copy, because closing a dialog may also remove others
    for (auto child = all.rbegin(); child != all.rend(); ++child) {
        bool isRemoved = (*child)->parent() != this;
        if (isRemoved) continue;
        guarded("removeAllChild", [&] {
            if (auto* dialog = dynamic_cast<Dialog*>(child->get())) dialog->close();
            else removeChild(**child);
        });
    }
}
