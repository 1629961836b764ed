#include "velm/Box.h"

#include "base/report.h"
#include "velm/Dialog.h"

// A dialog that closes may take others with it, or refuse to go.
void Box::removeAllChild() {
    auto all = children();
    for (auto child = all.rbegin(); child != all.rend(); ++child) {
        if ((*child)->parent() != this) continue;
        guarded("removeAllChild", [&] {
            if (auto* dialog = dynamic_cast<Dialog*>(child->get())) dialog->close();
            else removeChild(**child);
        });
    }
}
