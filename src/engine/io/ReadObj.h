#pragma once
#include "base/value.h"

// Object files hold one value: behind a tag, as it is, or deflated. Null when the bytes are none of these.
Value readOBJ(std::string_view bytes);

enum class ObjForm { Tagged, Plain, Deflated };
// The plain form takes objects only: other values would not be known again.
std::string writeOBJ(const Value& value, ObjForm form = ObjForm::Deflated);
