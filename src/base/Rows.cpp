#include "base/Rows.h"

#include <stdexcept>

std::string placeOf(const std::source_location& at) {
    std::string file = at.file_name();
    return file.substr(file.rfind('/') + 1) + ":" + std::to_string(at.line());
}

void failAsSecond(const std::string& what, const std::string& first, const std::string& second) {
    throw std::logic_error("two are entered as the same " + what + ": " + first + " and " + second);
}
