#include <gtest/gtest.h>

#include <cstdio>
#include <cstdlib>

#include "tests/serviceNetwork.h"

// Freed memory is watched for some MB, not for 256, and goes back to the system only at the end: always touching new
// memory takes a third of the tests' time.
extern "C" const char* __asan_default_options() {
    return "quarantine_size_mb=16:malloc_context_size=15:allocator_release_to_os_interval_ms=-1";
}

// --lose-answers: all tests on a bad line, on which the app has to ask twice.
int main(int argc, char** argv) {
    setenv("TZ", "UTC", 1);  // dates of events are those of the device
    testing::InitGoogleTest(&argc, argv);
    ServiceNetwork::losesAnswers = argc > 1 && std::string_view(argv[1]) == "--lose-answers";
    std::setvbuf(stdout, nullptr, _IOLBF, 0);  // so that all is told when a test crashes
    return RUN_ALL_TESTS();
}
