#include "base/text.h"
#include "net/Exchange.h"
#include "Target.h"

#include <cstdint>
#include <cstdio>
#include <cstdlib>

namespace {

Target::Run target;

// Replaces the screen that shows that the client waits for an answer.
const Answer asked(Exchange::asked, [](int32_t) {}), came(Exchange::came, [](int32_t) {});
const Answer waits(Exchange::waits, [](int32_t) { return std::shared_ptr<Node3D>(); });

// The fuzzing library prefers inputs that reach new places in the code. It can count these places only in programs of
// another compiler, so the calls that our compiler adds are counted here.
uint8_t counters[1 << 16];

}  // namespace

extern "C" void __sanitizer_cov_8bit_counters_init(uint8_t* begin, uint8_t* end);

extern "C" __attribute__((no_sanitize_coverage)) void __wrap___sanitizer_cov_trace_pc() {
    auto place = reinterpret_cast<uintptr_t>(__builtin_return_address(0));
    ++counters[(place ^ place >> 16) % sizeof counters];
}

// The library has no functions for comparisons of real numbers, and doesn't need them.
extern "C" void __sanitizer_cov_trace_cmpf(float, float) {}
extern "C" void __sanitizer_cov_trace_cmpd(double, double) {}

extern "C" int LLVMFuzzerInitialize(int* count, char*** arguments) {
    for (int i = 1; i < *count; ++i)
        for (std::string_view part : split((*arguments)[i], '/'))
            if (auto found = Target::find(part)) target = *found;
    if (!target) {
        std::fprintf(stderr, "Name the folder of a target, or a file in it.\n");
        std::exit(2);
    }
    __sanitizer_cov_8bit_counters_init(counters, counters + sizeof counters);
    return 0;
}

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* bytes, size_t size) {
    std::string wrong = target({reinterpret_cast<const char*>(bytes), size});
    if (wrong.empty()) return 0;
    std::fprintf(stderr, "%s\n", wrong.c_str());
    std::abort();
}
