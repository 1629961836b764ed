#include "base/Tell.h"

#include "base/Log.h"

void OnlyLooks::complain(std::string_view what) { Log::error("a rule that is only asked speaks:", what); }
