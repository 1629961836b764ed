#include "base/report.h"

#include "base/Log.h"

void report(std::string_view where, const std::exception& error, std::source_location at) {
    std::string text = std::string(where) + ": " + error.what();
    Log::error({text, at});
    uploadReport(text);
}
