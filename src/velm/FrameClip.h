/*
 * Gives Clip another type name and adds no members.
 */
#pragma once
#include "velm/Clip.h"

class FrameClip : public Clip {};
