#pragma once
// The headers that every window needs. The generated header of each layout includes this one.
#include "base/HtmlUtil.h"
#include "base/lists.h"
#include "gamedata/ErrorUtil.h"
#include "net/BaseControl.h"
#include "screens/alerts/alerts.h"
#include "script/registry.h"
#include "velm/UIBase3D.h"
