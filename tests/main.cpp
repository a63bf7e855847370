#include <gtest/gtest.h>

#include <cstdio>

// Freed memory is watched for some MB, not for 256: always touching new memory takes a third of the tests' time.
extern "C" const char* __asan_default_options() { return "quarantine_size_mb=16:malloc_context_size=15"; }

int main(int argc, char** argv) {
    testing::InitGoogleTest(&argc, argv);
    std::setvbuf(stdout, nullptr, _IOLBF, 0);  // so that all is told when a test crashes
    return RUN_ALL_TESTS();
}
