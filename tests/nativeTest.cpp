#include <filesystem>

#include "platform/alert.h"
#include "platform/desktop/audio.h"
#include "platform/desktop/secrets.h"
#include "platform/device.h"
#include "platform/scriptedWeb.h"
#include "platform/silentAudio.h"
#include "platform/textField.h"
#include "platform/webView.h"
#include "tests/platformFixture.h"

namespace {
struct NativeTest : Platform {
    std::string heard;

    Callback<const InputEvent&> listener(const std::string& name) {
        return [this, name](const InputEvent& event) {
            const char* phases[] = {"began", "editing", "ended", "submitted", "enter"};
            heard += name + " " + phases[event.phase] + (event.text.empty() ? "" : " " + event.text) + ", ";
        };
    }
    std::string events() {
        wait(10ms);
        return std::exchange(heard, "");
    }
};
using AlertTest = NativeTest;
using TypingTest = NativeTest;
using WebViewTest = NativeTest;

struct AudioTest : NativeTest {
    // A file of silence.
    std::string writeWave(Millis length) {
        auto bytes = uint32_t(44100 * 2 * length.count() / 1000);
        auto number = [](uint32_t n) { return std::string(reinterpret_cast<char*>(&n), 4); };
        std::string head = "WAVEfmt " + number(16) + number(0x10001) + number(44100) + number(88200) + number(0x100002);
        writeFile(
            folder + "/a.wav", "RIFF" + number(bytes + 36) + head + "data" + number(bytes) + std::string(bytes, 0));
        return folder + "/a.wav";
    }
};
}  // namespace

TEST_F(AlertTest, IsLeftByAButtonOnlyAndSeveralWaitForOneAnother) {
    std::string answers;
    int below = 0;
    auto note = [&](const char* name) {
        return [&answers, name](int button) { answers += name + std::to_string(button); };
    };
    box(284, 160, 700)->onTap = [&] { ++below; };
    alert("No connection", "Please check your connection.", {"Later", "Try again"}, note("a"));
    alert("Second", "", {}, note("b"));
    EXPECT_FALSE(shows("Second"));
    tap(10, 10);
    press("Try again");
    press("OK");
    EXPECT_EQ(answers, "a2b1");
    EXPECT_EQ(below, 0);
    tap(10, 310);
    EXPECT_EQ(below, 1);

    alert("Buy", "", {"Buy for 4,99 €", "Cancel", "Fail"}, note("c"));
    press("Cancel");
    EXPECT_EQ(answers, "a2b1c2");
    alert("Closed", "", {}, note("d"));
    EXPECT_TRUE(alertIsOpen());
    closeAlerts();
    EXPECT_FALSE(alertIsOpen());
}

TEST_F(AlertTest, ALongMessageStaysOnTheScreen) {
    std::string message;
    for (int i = 0; i < 80; ++i) message += "Something went wrong. ";
    alert("Error", message);
    Box box = find(*stage->native(), "OK")->contentBox();
    EXPECT_LT(box.bottom(), 320);
    EXPECT_GT(find(*stage->native(), "Error")->contentBox().y, 0);
}

TEST_F(TypingTest, EventsComeInOrderWhenTheFocusChanges) {
    auto mail = stage->root()->add<TextField>({.x = 100, .y = 50}, {.keyboard = "email", .onInput = listener("mail")});
    auto word = stage->root()->add<TextField>(
        {.x = 100, .y = 90}, {.secure = true, .returnKey = "done", .onInput = listener("word")});
    tap(100, 50);
    EXPECT_EQ(heard, "");
    keyboard->type("a b");
    EXPECT_EQ(events(), "mail began, mail editing ab, ");
    keyboard->press("tab");
    EXPECT_TRUE(word->hasFocus());
    EXPECT_EQ(events(), "mail ended ab, word began, ");
    keyboard->press("shift tab");
    EXPECT_TRUE(mail->hasFocus());
    keyboard->press("shift tab");
    EXPECT_EQ(events(), "word ended, mail began ab, mail ended ab, word began, ");
    keyboard->type("x");
    EXPECT_TRUE(find(*word->face(), "•")) << "nobody else reads it";
    keyboard->press("return");
    EXPECT_EQ(events(), "word editing x, word submitted x, word ended x, ");
    EXPECT_FALSE(keyboard->focused());
    mail->focus();
    mail->removeSelf();
    EXPECT_EQ(events(), "");
    keyboard->type("nobody");
}

TEST_F(TypingTest, TheCursorEditsWhereItStands) {
    auto field = stage->root()->add<TextField>({.x = 100, .y = 50}, {.text = "Grüße"});
    field->focus();
    for (auto* key : {"left", "left", "backspace"}) keyboard->press(key);
    keyboard->type("Ü\n");
    EXPECT_EQ(field->text, "GrÜße");
    keyboard->press("delete");
    keyboard->press("home");
    keyboard->press("delete");
    EXPECT_EQ(field->text, "rÜe");
    field->text = "";
    for (auto* typed : {"👨‍👩‍👧", "👍", "🏽", "n", "\u0303"}) keyboard->type(typed);
    for (auto* key : {"left", "backspace"}) keyboard->press(key);
    EXPECT_EQ(field->text, "👨‍👩‍👧n\u0303") << "a letter goes as a whole";
    for (auto* changed : {"r", "", "longer than before"}) {  // by the app, while the player types
        field->text = changed;
        keyboard->type("!");
        EXPECT_EQ(field->text, changed + std::string("!"));
    }
    field->text = "too long";
    keyboard->setCursor(1);
    field->text = "too lo";
    keyboard->type("!");
    EXPECT_EQ(field->text, "t!oo lo") << "who writes in the middle goes on there";

    auto lines = stage->root()->add<TextField>(
        {.x = 100, .y = 150}, {.width = 80, .height = 40, .text = "wonderful words", .lines = true});
    tap(138, 138);
    keyboard->type("!");
    EXPECT_EQ(lines->text, "wonderful! words") << "at the end of the first line";
}

TEST_F(TypingTest, TheCursorStaysInSight) {
    auto line = stage->root()->add<TextField>({.x = 100, .y = 50}, {.width = 80});
    auto lines = stage->root()->add<TextField>({.x = 100, .y = 150}, {.width = 80, .height = 40, .lines = true});
    for (auto& field : {line, lines}) {
        field->focus();
        for (int i = 0; i < 20; ++i) {
            keyboard->type(i == 10 ? "averyveryverylongword " : "some words ");
            auto& window = static_cast<Clip&>(*field->face()->children()[1]);
            auto cursor = window.children()[1];
            EXPECT_LE(std::abs(cursor->x), window.width() / 2);
            EXPECT_LE(std::abs(cursor->y), window.height() / 2);
        }
    }
    line->focus();
    for (int i = 0; i < 60; ++i) {
        keyboard->press("backspace");
        auto& window = static_cast<Clip&>(*line->face()->children()[1]);
        EXPECT_NEAR(window.children()[1]->x, window.width() / 2 - 1, 0.1) << "what is left of the text is in sight";
    }
    auto& window = static_cast<Clip&>(*lines->face()->children()[1]);
    EXPECT_GT(static_cast<Group&>(*window.children()[0]).size(), 20u);
    for (auto& text : static_cast<Group&>(*window.children()[0]).children())
        EXPECT_LE(text->width(), window.width() + 4);
    for (int letters = 1; letters < 30; ++letters) {
        lines->text = std::string(size_t(letters), 'i') + " ";  // some time the blank alone does not fit
        lines->face();
        auto first = static_cast<Group&>(*window.children()[0]).children()[0];
        EXPECT_EQ(first->x, -window.width() / 2) << "the beginning is cut off";
    }
}

TEST_F(TypingTest, TapsLeadThroughATextThatIsTooLong) {
    auto line = stage->root()->add<TextField>({.x = 100, .y = 50}, {.width = 80});
    auto lines = stage->root()->add<TextField>({.x = 100, .y = 150}, {.width = 80, .height = 40, .lines = true});
    for (auto& field : {line, lines}) {
        field->text = "maximilian.mustermann at players.example, and some more words";
        tap(field->x, field->y);
        keyboard->type("!");
        EXPECT_TRUE(field->text.ends_with("words!")) << "the text moved on under the finger";
        for (int taps = 0; taps < 20; ++taps) tap(field->x - 38, field->y - field->height() / 2 + 1);
        EXPECT_EQ(keyboard->cursor(), 0u);
        for (int taps = 0; taps < 20; ++taps) tap(field->x + 38, field->y + field->height() / 2 - 1);
        EXPECT_EQ(keyboard->cursor(), field->text.size());
    }
}

TEST_F(TypingTest, AFingerPullsATextThatIsTooLong) {
    auto pull = [](auto& field, const std::vector<double>& ways) {
        stage->touch(Touch::began, {field->x, field->y});
        for (double way : ways) stage->touch(Touch::moved, {field->x + way, field->y + way});
        stage->touch(Touch::ended, {field->x, field->y});
    };
    auto line = stage->root()->add<TextField>({.x = 100, .y = 50}, {.width = 80});
    auto lines = stage->root()->add<TextField>({.x = 100, .y = 150}, {.width = 80, .height = 40, .lines = true});
    for (auto& field : {line, lines}) {
        field->text = "first of so many words that nobody sees them all, and the last";
        field->focus();
        auto begins = [&] {
            auto& window = static_cast<Clip&>(*field->face()->children()[1]);
            auto& text = *static_cast<Group&>(*window.children()[0]).children()[0];
            return text.x == -window.width() / 2 && text.y >= -window.height() / 2;
        };
        EXPECT_FALSE(begins());
        pull(field, {10, 1000});
        EXPECT_TRUE(begins());
        keyboard->type("!");
        EXPECT_TRUE(field->text.ends_with("last!"));
        EXPECT_FALSE(begins()) << "who writes on sees it";
        pull(field, {10, 1000});
        pull(field, {-2});
        EXPECT_LT(keyboard->cursor(), 20u) << "a finger that taps is never quite still";
    }
}

TEST_F(TypingTest, TheCursorFollowsWordsThatRunToTheLeft) {
    auto field = stage->root()->add<TextField>({.x = 100, .y = 50}, {.width = 150});
    field->focus();
    auto cursor = [&] { return static_cast<Clip&>(*field->face()->children()[1]).children()[1]->x; };
    double left = cursor();
    keyboard->type("שלום, 12345");
    EXPECT_NEAR(cursor(), left, 0.1) << "where the next letter will stand";
    keyboard->press("home");
    double right = cursor();
    EXPECT_GT(right, left + 20);
    Point before = field->localToContent({right, 0});
    keyboard->press("end");
    tap(before.x, before.y);
    EXPECT_EQ(keyboard->cursor(), 0u);
    keyboard->press("left");
    EXPECT_LT(cursor(), right) << "the arrow tells where it goes";
}

TEST_F(TypingTest, AKeyboardWithAHeightTellsWhenItComesAndGoes) {
    device->events.add(
        [&](const std::string& name, const Value& event) { heard += name + " " + event["height"].text() + ", "; });
    keyboard->height = 300;
    stage->root()->add<TextField>({.x = 100, .y = 50}, {})->focus();
    keyboard->focus({});
    EXPECT_EQ(events(), "onKeyboardHeightChanged 300, onKeyboardHeightChanged 0, ");
}

TEST_F(WebViewTest, APageTalksToTheAppAndIsFeltAboveAllThatIsDrawn) {
    auto group = stage->root()->add<Group>({.x = 10});
    Ref<WebView> view;
    view = group->add<WebView>({.x = 100, .y = 100, .anchorX = 0, .anchorY = 0},
        {.width = 200,
            .height = 100,
            .onLoaded = [&](const std::string& url, int) { heard += "loaded " + url + ", "; },
            .onMessage =
                [&](const std::string& text, const std::string& from) {
                    heard += text + " from " + from + ", ";
                    view->removeSelf();
                }});
    int below = 0;
    box(150, 150, 300)->onTap = [&] { ++below; };
    view->load("http://a/");
    EXPECT_EQ(heard, "");
    tap(150, 120);
    EXPECT_EQ(below, 0);
    ASSERT_EQ(phone->web->pages.size(), 1u);
    EXPECT_EQ(phone->web->pages[0]->taps, std::vector<Point>({{40, 20}}));
    view->call("reloadCoins");
    EXPECT_EQ(phone->web->pages[0]->calls.back(), "reloadCoins");
    phone->web->pages[0]->send("close");
    phone->web->pages[0]->send("close");
    EXPECT_EQ(events(), "loaded http://a/, close from http://a/, ");
    EXPECT_TRUE(phone->web->pages.empty());
    view->load("http://late/");
}

TEST_F(AudioTest, AChannelPlaysOneSoundAtATimeToItsEnd) {
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    std::string sound = writeWave(500ms);
    for (bool silent : {true, false}) {
        audio.bind(silent ? std::make_unique<SilentAudio>() : openAudio());
        if (silent) static_cast<SilentAudio&>(*audio).soundLength = 500ms;
        EXPECT_EQ(bool(dynamic_cast<SilentAudio*>(&*audio)), silent);
        auto note = [&](const char* name) {
            return [this, name](bool complete) { heard += name + std::to_string(complete); };
        };

        EXPECT_EQ(audio->play("missing.mp3"), 0);
        EXPECT_EQ(audio->play(sound, {.channel = 1, .onComplete = note("a")}), 1);
        EXPECT_EQ(audio->play(sound, {.loops = -1, .onComplete = note("b")}), 2);
        audio->play(sound, {.channel = 1, .loops = 1, .onComplete = note("c")});
        EXPECT_EQ(heard, "");
        wait(900ms);
        EXPECT_EQ(events(), "a0");
        wait(200ms);
        EXPECT_EQ(events(), "c1");
        EXPECT_TRUE(audio->isPlaying(2));
        audio->release(sound);
        audio->stop(2);
        audio->stop(7);
        EXPECT_EQ(events(), "b0");
        audio->setVolume(1.1, 3);
        EXPECT_EQ(audio->volume(3), 1);
        audio.release();
    }
}

TEST(SecretsTest, AreKeptWhereOnlyTheirOwnerCanReadThem) {
    namespace fs = std::filesystem;
    fs::path file = fs::temp_directory_path() / "secretsTest.json";
    writeFile(file, "{}");  // with a file there, no keyring is asked
    for (std::string known : {"", "open \"sesame\""}) {
        auto secrets = openSecrets(file, "app.casino.test");
        EXPECT_EQ(secrets->get("password").value_or(""), known);
        EXPECT_FALSE(secrets->get("token"));
        secrets->set("password", "open \"sesame\"");
        secrets->set("token", "1");
        secrets->remove("token");
        EXPECT_FALSE(secrets->get("token"));
    }
    EXPECT_EQ(fs::status(file).permissions(), fs::perms::owner_read | fs::perms::owner_write);

    writeFile(file, "{\"password\":");
    openSecrets(file, "app.casino.test")->set("token", "2");
    fs::path aside = file.string() + ".damaged";
    EXPECT_EQ(readFile(aside), "{\"password\":") << "somebody may still save something of it";
    fs::remove(aside);
    fs::remove(file);
}
