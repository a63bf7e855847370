#include <gtest/gtest.h>

#include <cstdio>

namespace {
// Ends with one plain line that any tool can read.
struct LastLine : testing::EmptyTestEventListener {
    void OnTestProgramEnd(const testing::UnitTest& all) override {
        std::printf("%d passed, %d failed, %d skipped\n", all.successful_test_count(), all.failed_test_count(),
            all.skipped_test_count());
    }
};
}  // namespace

int main(int argc, char** argv) {
    testing::InitGoogleTest(&argc, argv);
    testing::UnitTest::GetInstance()->listeners().Append(new LastLine);
    return RUN_ALL_TESTS();
}
