#pragma once
#include "velm/UIBase3D.h"

// Opens a sheet in the middle of its window, or closes it again; true when it has come. For a button's clickTurn().
inline bool turnSheet(UIBase3D& window, UIBase3D& sheet) {
    if (sheet.parent()) return sheet.removeSelf(), false;
    sheet.setPosition((window.width() - sheet.width()) / 2, (window.height() - sheet.height()) / 2);
    window.addChild(sheet);
    return true;
}
