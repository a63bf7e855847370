#include <gtest/gtest.h>

#include <cstdio>

int main(int argc, char** argv) {
    testing::InitGoogleTest(&argc, argv);
    std::setvbuf(stdout, nullptr, _IOLBF, 0);  // so that all is told when a test crashes
    return RUN_ALL_TESTS();
}
