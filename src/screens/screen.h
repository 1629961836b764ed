#pragma once
// What every screen uses. The headers of all layouts bring it along.
#include "base/HtmlUtil.h"
#include "base/lists.h"
#include "gamedata/ErrorUtil.h"
#include "net/BaseControl.h"
#include "screens/alerts/alerts.h"
#include "script/registry.h"
#include "velm/UIBase3D.h"
