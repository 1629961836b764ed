#pragma once
#include "base/value.h"

// Reads an object file, which contains one value. Null if the bytes aren't an object file.
Value readOBJ(std::string_view bytes);

// The three forms of object files: with a tag before the value, only the value, and the compressed value.
enum class ObjForm { Tagged, Plain, Deflated };
// In the plain form the value has to be an object. readOBJ() wouldn't recognise other values.
std::string writeOBJ(const Value& value, ObjForm form = ObjForm::Deflated);
