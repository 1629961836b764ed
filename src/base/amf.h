#pragma once
#include "base/value.h"

// The object format of the client's data files (AMF3). Numbers, texts, bytes, lists and objects; dates become numbers,
// XML becomes text, vectors become lists. Nothing when the bytes aren't whole and sound.
std::optional<Value> readAmf(std::string_view bytes);
std::string writeAmf(const Value& value);
