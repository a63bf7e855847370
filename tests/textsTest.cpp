#include <gmock/gmock.h>

#include "src/utils/catalogue.h"
#include "tests/services.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {
// A message catalogue as gettext writes it.
std::string catalogue(
    const std::vector<std::pair<std::string, std::string>>& texts, bool big = false, unsigned revision = 0) {
    std::string table, strings;
    auto number = [&](size_t n) {
        std::string bytes;
        for (int i = 0; i < 4; ++i) bytes += char(n >> 8 * (big ? 3 - i : i));
        return bytes;
    };
    size_t tables = 28, end = tables + 16 * texts.size();
    auto add = [&](const std::string& text) {
        table += number(text.size()) + number(end + strings.size());
        strings += text + '\0';
    };
    for (auto& [id, text] : texts) add(id);
    for (auto& [id, text] : texts) add(text);
    return number(0x950412de) + number(revision) + number(texts.size()) + number(tables) +
           number(tables + 8 * texts.size()) + number(0) + number(0) + table + strings;
}

const std::string mapping = "[games]\nlocked_desc=locked\nempty=only in the mapping\n[easter2017_sb]\nintro=easter\n";

struct TextsTest : Services {
    const std::string base = "http://127.0.0.1:8080/mobile/app/localization/";

    TextsTest() {
        ship("fallback/textmapping.ini", mapping);
        ship("fallback/en_GB/default.mo", catalogue({{"locked", "Shipped {{level}}"}}));
        ship("fallback/de_DE/default.mo", catalogue({{"locked", "Ab {{level}}"}}));
        start();
    }
    void serve(const std::string& english) {
        server->files[base + "textmapping.ini"] = {mapping};
        server->files[base + "en_GB/default.mo"] = {catalogue({{"locked", english}})};
    }
    void init() {
        int done = 0;
        localizationManager->init([&] { ++done; });
        EXPECT_EQ(done, 0);
        wait(100ms);
        EXPECT_EQ(done, 1);
    }
    std::string locked() { return _S("games.locked_desc", {{"level", 12}}); }
};
}  // namespace

TEST(CatalogueTest, ReadsBothByteOrdersAndNothingElse) {
    std::vector<std::pair<std::string, std::string>> texts = {{"", "header"}, {"hello", "Привет"}, {"bye", ""}};
    EXPECT_EQ(readCatalogue(catalogue(texts)), Texts(texts.begin(), texts.end()));
    EXPECT_EQ(readCatalogue(catalogue(texts, true)), readCatalogue(catalogue(texts)));
    std::string whole = catalogue(texts);
    for (auto& bad : {std::string(), std::string("<html>not found</html>"), catalogue(texts, false, 1),
             whole.substr(0, 6), whole.substr(0, 40), whole.substr(0, whole.size() - 4)})
        EXPECT_THAT(readCatalogue(bad), IsEmpty()) << bad.size();
}

TEST(CatalogueTest, ReadsTheMappingLineByLine) {
    Texts expected = {{"login.title", "Welcome"}, {"login.blank", " Welcome"}, {"shop.count", "12"}};
    EXPECT_EQ(readTextMapping("; made by hand\n[login]\ntitle=Hello\ntitle=Welcome\nblank = Welcome\n"
                              "no-key=x\nnothing=\n[shop]\ncount=12"),
        expected);
    EXPECT_THAT(readTextMapping("title=Welcome\n[login]\na=b"), IsEmpty());
    EXPECT_THAT(readTextMapping("[login]\r\ntitle=Welcome\r\n"), IsEmpty());
}

TEST_F(TextsTest, AreLookedUpByKey) {
    EXPECT_EQ(_S("general.bad-internet"), "general.bad-internet") << "before the start";
    serve("Locked until {{level}}, yes {{level}} {{other}}");
    init();
    struct {
        const char *key, *text;
    } cases[] = {{"games.locked_desc", "Locked until 12, yes 12 {{other}}"},
        {"games.locked-desc.title", "Locked until 12, yes 12 {{other}}"}, {"games.empty", "only in the mapping"},
        {"easter2017-sb.intro", "easter"}, {"easter2017-sb.outro", "easter2017_sb.outro"}, {"ok", "ok"}};
    for (auto& [key, text] : cases) EXPECT_EQ(_S(key, {{"level", 12}}), text);
    EXPECT_EQ(_S("games.locked_desc", {{"level", "דוד"}}), "\u200eLocked until דוד, yes דוד {{other}}")
        << "a name does not turn the phrase round";
    EXPECT_THAT(phone->reported->missing(), ElementsAre("text easter2017_sb.outro", "text ok"));
}

TEST_F(TextsTest, ComeFromTheServerThenFromTheLastTimeThenFromTheApp) {
    init();
    EXPECT_EQ(locked(), "Shipped 12");
    start();
    serve("Online {{level}}");
    init();
    EXPECT_EQ(locked(), "Online 12");
    wait(1s);
    start();
    server->offline = true;
    init();
    EXPECT_EQ(locked(), "Online 12");
    for (std::string broken : {"<html>maintenance</html>", "[games]\nlocked_desc=half a file\n"}) {
        start();
        server->files[base + "textmapping.ini"] = server->files[base + "en_GB/default.mo"] = {broken};
        init();
        EXPECT_EQ(locked(), "Shipped 12") << broken;
    }
}

TEST_F(TextsTest, AReloadKeepsGoodTextsAndAnotherLanguageAlwaysShows) {
    serve("Online {{level}}");
    init();
    suspend(1h);
    server->files[base + "textmapping.ini"] = server->files[base + "en_GB/default.mo"] = {"<html>maintenance</html>"};
    wait(11min);
    EXPECT_GE(server->count("GET " + base + "en_GB"), 2u) << "every ten minutes";
    EXPECT_EQ(locked(), "Online 12");

    server->offline = true;
    dataManager->setLocalConfigValue("locale", "de");
    int done = 0;
    localizationManager->reload([&] { ++done; });
    wait(100ms);
    EXPECT_EQ(done, 1);
    EXPECT_EQ(locked(), "Ab 12");
}

TEST_F(TextsTest, LanguagesHaveCodesAndDates) {
    struct {
        const char *language, *shortCode, *longCode, *date;
    } cases[] = {{"de", "de", "de_DE", "01.03.2017"}, {"en", "en", "en_GB", "01/03/2017"},
        {"fr", "fr", "fr_FR", "01-03-2017"}, {"sv", "en", "en_GB", "01/03/2017"}};
    std::tm day{.tm_hour = 12, .tm_mday = 1, .tm_mon = 2, .tm_year = 117, .tm_isdst = -1};
    for (auto& [language, shortCode, longCode, date] : cases) {
        dataManager->setLocalConfigValue("locale", language);
        EXPECT_EQ(localizationManager->getLocaleShort(), shortCode);
        EXPECT_EQ(localizationManager->getLocaleLong(), longCode);
        EXPECT_EQ(localizationManager->getLocaleDate(double(std::mktime(&day))), date);
    }
    std::map<std::string, std::string> devices = {
        {"de_AT", "at"}, {"de_DE", "de"}, {"en_US", "en"}, {"sv_SE", "sv"}, {"SV", "SV"}, {"CH", "ch"}};
    for (auto& [locale, shortCode] : devices) EXPECT_EQ(localizationManager->localeLongToShort(locale), shortCode);
}
