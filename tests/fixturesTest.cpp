#include <gtest/gtest.h>

#include <algorithm>

#include "platform/desktop/photos.h"
#include "platform/desktop/textures.h"
#include "platform/files.h"
#include "src/utils/catalogue.h"
#include "tests/build.h"

// What once broke the app or the service, as it came from outside.
TEST(Fixtures, DoNoHarmAnyMore) {
    const std::string folder = buildFolder + "/../tests/fixtures/";
    const struct {
        const char* file;
        std::function<bool(const std::string& path, const std::string& bytes)> isHarmless;
    } cases[] = {
        {"half-letter.frame",  // of a live update, cut inside a picture letter: the balance in it counts
            [](auto&, auto& frame) {
                auto message = Value::parse(Value::parse(frame.substr(1))[0].text());
                return message.at("payload::user::wallet::chips") == 4321;
            }},
        {"half.mo", [](auto&, auto& bytes) { return readCatalogue(bytes).empty(); }},
        {"lying.jpg",  // taken with the phone upright, and larger than can be drawn
            [](auto& path, auto&) {
                std::string upright = testing::TempDir() + "upright.jpg";
                makeUpright(path, upright);
                return imageSize(upright) == PixelSize{20, 2048};
            }},
        {"huge.jpg",  // 631 bytes claim 16000 x 16000 pixels, also behind what decoders pass over
            [](auto&, auto& bytes) {
                std::string file = testing::TempDir() + "huge.jpg";
                return std::ranges::none_of(std::vector<std::string>{"", "\xff", "\xff\x01", "?"}, [&](auto& before) {
                    writeFile(file, bytes.substr(0, 2) + before + bytes.substr(2));
                    return readBitmap(file).width > 0;
                });
            }},
    };
    for (auto& [file, isHarmless] : cases) {
        auto bytes = readFile(folder + file);
        ASSERT_TRUE(bytes) << file;
        EXPECT_TRUE(isHarmless(folder + file, *bytes)) << file;
    }

    std::string names = "{\"name\":1";
    for (int i = 0; i < 80'000; ++i) names += ",\"name" + std::to_string(i) + "\":1";
    EXPECT_EQ(Value::parse(names + "}").size(), 80'001u) << "such as the receipts of a world";
}
