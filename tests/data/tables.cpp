// Translators' tables become the texts that the game loads, and their progress is counted.
#include "tool/tables/Tables.h"
#include "engine/io/Csv.h"
#include "engine/io/Json.h"
#include "tests/io/temporary.h"
#include <doctest/doctest.h>

// Runs fixTables on a small folder of translators' tables and reads back what it wrote. A raw
// table must come out with the header "keys" and its language, without the note column, and with
// line breaks, commas and quotes intact. The rates of completion are checked beside it, and a last
// run over the finished folder must leave every file as it was.
TEST_CASE("translations are imported unchanged, and a second import changes nothing") {
    TemporaryFolder place;
    Folder folder(place.path);
    CHECK(!folder.makeFolder("translations"));
    auto file = [&](const std::string& path, std::string_view text) { CHECK(!folder.writeText(path, text)); };
    // Four English texts are the whole for the rates. German has two that differ from the English,
    // as "Ok" is the same and title.unknown is not in this table: 2 of 4 gives 50. Dutch has one:
    // 25.
    file("localization.csv", "key,english,note\n"
                             "title.news,\"Two\nlines, and a comma\",long\n"
                             "title.quote,\"\"\"Yes\"\"\",\n"
                             "title.same,Ok,\n"
                             "title.missing,Later,\n");
    file("translations/localization_de_DE.csv", "\"key\",\"text\",\"note\"\n"
                                                "\"title.news\",\"Zwei\nZeilen, mit Komma\",\"\"\n"
                                                "\"title.quote\",\"\"\"Ja\"\"\",\"\"\n"
                                                "\"title.same\",\"Ok\",\"\"\n"
                                                "\"title.unknown\",\"Nichts\",\"\"\n");
    file("translations/localization_nl_NL.csv", "keys,nl_NL\ntitle.same,\"Goed\"\n");
    file("translations/notes.txt", "a,b\n");
    // The first rates can be read, and their -1 must survive. The second are broken JSON, so the
    // Dutch rate is reckoned anew. By then the German table is already in its imported form.
    for (auto rates : {"{\"nl_NL\":-1}", "{\"nl_NL\":"}) {
        CAPTURE(rates);
        file("translations/completion_rates.json", rates);
        std::vector<std::string> told;
        fixTables(folder, [&](auto& line) { told.push_back(line); });
        CHECK(told.back() == "not processing localization_nl_NL.csv, seems already processed");

        auto german = readCsv(*folder.readText("translations/localization_de_DE.csv"));
        CHECK(german == std::vector<CsvRecord>{{"keys", "de_DE"},
                                               {"title.news", "Zwei\nZeilen, mit Komma"},
                                               {"title.quote", "\"Ja\""},
                                               {"title.same", "Ok"},
                                               {"title.unknown", "Nichts"}});
        // Record 0 is the header, so 2 is the second text.
        CHECK(readCsv(*folder.readText("translations/localization_en_US.csv"))[2] ==
              CsvRecord{"title.quote", "\"Yes\""});
        Dict reckoned = fromJson(*folder.readText("translations/completion_rates.json")).dict();
        CHECK(reckoned.get("de_DE") == Value(50));
        CHECK(reckoned.get("nl_NL") == Value(std::string_view(rates).ends_with("}") ? -1 : 25));
    }
    auto all = [&] {
        std::string text;
        for (auto& name : folder.list("translations"))
            text += folder.readText("translations/" + name).value_or("");
        return text;
    };
    std::string before = all();
    fixTables(folder, [](auto&) {});
    CHECK(all() == before);
}
