/*
 * Gives UIClipText another type name and adds no members.
 */
#pragma once
#include "velm/UIClipText.h"

class FontClip : public UIClipText {};
