/*
 * Exercises configuration, stored preferences, singleton assets, JSON helpers and CSV reading by
 * writing small assets or store entries and reading them back through the classes under test.
 * Messages gather in the fixture's text `said`; a matching Said(...) leaves it empty, so a later
 * comparison with "" proves that nothing more was reported. Much of the state outlives a single
 * object: the configuration, the preference cache and the singleton are reached through static
 * calls. The order of steps inside a test therefore matters, as many checks ask whether a value
 * comes from memory or from the store.
 */
#include "tests/foundation/FoundationTest.h"

#include "engine/core/Threads.h"
#include "foundation/config/Configuration.h"
#include "foundation/utility/CsvFile.h"
#include "foundation/utility/JsonTextAssetLoader.h"
#include "foundation/utility/PlayerPrefs.h"
#include "foundation/utility/SimpleJsonConverter.h"
#include "foundation/utility/SingletonScriptableBase.h"
#include "tests/Ground.h"

#include <sstream>

using namespace Engine;
using namespace Q7NModule::Core;
using namespace Q7NModule::Utility;
using Q7NModule::ConfigurationSystem::Configuration;

namespace
{

class Settings : public FoundationTest
{};

TEST_F(Settings, ConfigurationConvertsValues)
{
    // Each key holds a JSON type that differs from at least one type it is asked for below, so the
    // reads test conversion rather than plain lookup.
    WriteAsset("q7nmodule.configuration.json",
               R"({"whole": 3, "half": 2.5, "odd": 3.5, "text": " 12 ", "word": "TRUE",
                   "letters": "abc", "big": 3000000000, "none": null, "list": [1]})");
    Configuration::LoadOrCreate();
    EXPECT_EQ(Configuration::Get<float>("whole", 0), 3);
    EXPECT_TRUE(Configuration::Get<bool>("whole", false));
    // Halves go to the even neighbour: 2.5 becomes 2 here and 3.5 becomes 4 below. Truncating
    // would give 3 for the second, and rounding halves up would give 3 for the first.
    EXPECT_EQ(Configuration::Get<int>("half", 0), 2);
    EXPECT_EQ(Configuration::Get<int>("odd", 0), 4);
    EXPECT_EQ(Configuration::Get<std::string>("half", ""), "2.5");
    EXPECT_EQ(Configuration::Get<int>("text", 0), 12);
    EXPECT_TRUE(Configuration::Get<bool>("word", false));
    // A null read as text is the empty string and not the default, while the same null read as an
    // int further down does give the default 7.
    EXPECT_EQ(Configuration::Get<std::string>("none", "x"), "");
    EXPECT_THROW(Configuration::Get<int>("letters", 0), std::invalid_argument);
    // 3000000000 is above the largest 32-bit int, 2147483647. Text without digits and numbers out
    // of range throw, whereas a list falls back to the default and leaves a message.
    EXPECT_THROW(Configuration::Get<int>("big", 0), std::out_of_range);
    EXPECT_EQ(said, "");
    EXPECT_EQ(Configuration::Get<int>("list", 7), 7);
    EXPECT_TRUE(Said("int로 캐스팅에 실패했습니다 >> key : list, value : [1]"));
    EXPECT_EQ(Configuration::Get<int>("none", 7), 7);
}

TEST_F(Settings, ConfigurationRemembersUntilItIsLoadedAgain)
{
    Configuration::LoadOrCreate();
    // Asking for a missing key stores the default given, so the second call returns true although
    // it passes false.
    EXPECT_TRUE(Configuration::Get<bool>("new", true));
    EXPECT_TRUE(Configuration::Get<bool>("new", false));
    Configuration::Set("speed", 0.1f);
    EXPECT_EQ(Configuration::Get<float>("speed", 0), 0.1f);
    EXPECT_EQ(Configuration::Get<std::string>("speed", ""), "0.1");

    WriteAsset("q7nmodule.configuration.json", R"({"speed": 2})");
    const Task<> load = Configuration::LoadOrCreateAsync();
    // The load finishes on other threads' work, so it has to be drained before the task can be
    // expected to be done.
    Threads::Finish();
    ASSERT_TRUE(load.IsDone());
    EXPECT_EQ(Configuration::Get<int>("speed", 0), 2);
    // Loading replaces the whole set: the remembered "new" is gone, and this call's own default
    // counts again.
    EXPECT_FALSE(Configuration::Get<bool>("new", false));

    // Valid JSON, but not an object. The load throws and the values from the previous load stay,
    // so speed is still 2.
    WriteAsset("q7nmodule.configuration.json", "[1]");
    EXPECT_THROW(Configuration::LoadOrCreate(), JsonError);
    EXPECT_TRUE(Said("[1]을 json 역직렬화할 수 없습니다."));
    EXPECT_EQ(Configuration::Get<int>("speed", 0), 2);
}

struct Score
{
    DESCRIBE_RECORD(Score, stars, name)
    int stars = 0;
    std::string name;
};

TEST_F(Settings, PreferencesAreStoredUnderTheirKeys)
{
    const ExpectedFailure expected[]{"JsonError", "no record to store"};
    IntPlayerPrefs("count").Set(3);
    EXPECT_EQ(Store::Main().GetInt("count"), 3);
    EXPECT_EQ(FloatPlayerPrefs("speed").Get(0.5f), 0.5f);

    const DateTime date(2024, 3, 5, 7, 8, 9), other(2000, 1, 1);
    const DateTimePlayerPrefs day("day", other);
    EXPECT_EQ(day.Get(), other);
    day.Set(date);
    EXPECT_EQ(Store::Main().GetString("day"), "03/05/2024 07:08:09");
    EXPECT_EQ(day.Get(), date);
    // Reading also accepts a year-first date, though writing uses month/day/year.
    Store::Main().SetString("day", "2024-03-05 07:08:09");
    EXPECT_EQ(day.Get(), date);

    using BestScore = JsonPlayerPrefs<Score>;
    const auto scoreOf = [](int stars) { return std::make_shared<Score>(Score{stars, "b"}); };
    BestScore best("best");
    EXPECT_EQ(best.Get(scoreOf(2))->stars, 2);
    best.Set(scoreOf(3));
    EXPECT_EQ(Store::Main().GetString("best"), R"({"stars":3,"name":"b"})");
    EXPECT_EQ(BestScore("best").Get()->name, "b");
    Store::Main().SetString("best", "{");
    // The object keeps its record after the first access: the broken text now in the store isn't
    // read, and a change made through the returned pointer is seen by the next Get.
    best.Get()->stars = 4;
    EXPECT_EQ(best.Get()->stars, 4);
    EXPECT_EQ(said, "");
    // A null record is refused with a message, and the record held before, with 4 stars, remains.
    best.Set(nullptr);
    EXPECT_TRUE(Said("no record to store"));
    EXPECT_EQ(best.Get()->stars, 4);
    // A fresh object has to parse the broken "{" and yields null with a message. The default of 9
    // stars serves only for a missing entry, not for a damaged one.
    EXPECT_FALSE(BestScore("best").Get(scoreOf(9)));
    EXPECT_NE(said, "");
}

TEST_F(Settings, CachedPreferencesDoNotNoticeTheStore)
{
    PlayerPrefsCacher::Clear();
    const CachedIntPlayerPrefs count("count");
    // The default is cached as if it had been read, so the 8 put into the store behind the cache's
    // back is seen only after Clear.
    EXPECT_EQ(count.Get(3), 3);
    Store::Main().SetInt("count", 8);
    EXPECT_EQ(count.Get(4), 3);
    PlayerPrefsCacher::Clear();
    EXPECT_EQ(count.Get(4), 8);
    count.Set(9);
    EXPECT_EQ(Store::Main().GetInt("count"), 9);
    // The cached 9 is an int; asking for the same key as text gives the default instead of a
    // conversion.
    EXPECT_EQ(PlayerPrefsCacher::GetString("count", "text"), "text");

    const CachedDateTimePlayerPrefs day("day", DateTime(2000, 1, 1));
    EXPECT_EQ(day.Get(), DateTime(2000, 1, 1));
    day.Set(DateTime(2024, 3, 5));
    EXPECT_EQ(day.Get(), DateTime(2024, 3, 5));
}

class SpeedSettings : public SingletonScriptableBase<SpeedSettings>
{
    DESCRIBE(SpeedSettings, void, fall, swap)

public:
    std::string GetPathUnderResourcesFolder() const override { return "SpeedSettings"; }
    float fall = 1, swap = 2;
    static inline int initialised = 0;

protected:
    void OnInitialize() override
    {
        // Only the first initialisation fails, which lets the test see that a failed instance is
        // dropped and that the next request tries again.
        if (++initialised == 1) throw std::runtime_error("not yet");
    }
};

TEST_F(Settings, AssetsThatExistOnceAreLoadedWhenAskedFor)
{
    const ExpectedFailure expected("not yet");
    // Without an asset the answer is null, silently and without running OnInitialize; otherwise
    // the count at the end would be 3 and not 2.
    EXPECT_FALSE(SpeedSettings::Instance());
    EXPECT_EQ(said, "");
    WriteAsset("SpeedSettings.json", R"({"fall": 0.5})");
    EXPECT_FALSE(SpeedSettings::Instance());
    EXPECT_TRUE(Said("not yet"));
    ASSERT_TRUE(SpeedSettings::Instance());
    // Written through one call and read through another, which works only if both return the same
    // object. The asset has no swap, so 3 can't come from there.
    SpeedSettings::Instance()->swap = 3;
    EXPECT_EQ(SpeedSettings::Instance()->fall, 0.5f);
    EXPECT_EQ(SpeedSettings::Instance()->swap, 3);
    EXPECT_EQ(SpeedSettings::initialised, 2);
}

TEST_F(Settings, JsonFacadesReadArraysAndAssets)
{
    const ExpectedFailure expected("JsonError");
    using Utility::JsonUtilityArrayHelper;
    EXPECT_EQ(JsonUtilityArrayHelper::ParseJsonArray<std::vector<int>>("[1,2,3]"), (std::vector{1, 2, 3}));
    EXPECT_EQ(said, "");
    EXPECT_TRUE(JsonUtilityArrayHelper::ParseJsonArray<std::vector<int>>("nothing").empty());
    // Empties the text as it checks it, so that the later comparison with "" starts from nothing.
    EXPECT_NE(std::exchange(said, ""), "");

    const JsonTextAssetLoader<Score> loader("weights", {1, "default"});
    Score score;
    EXPECT_FALSE(loader.TryLoad(score));
    // A missing asset fills in the default silently; a damaged one, below, does so with a message,
    // and stars goes from 5 back to 1.
    EXPECT_EQ(score.name, "default");
    EXPECT_EQ(said, "");
    WriteAsset("weights.json", R"({"stars": 5})");
    EXPECT_TRUE(loader.TryLoad(score));
    EXPECT_EQ(score.stars, 5);
    WriteAsset("weights.json", R"({"stars": "many"})");
    EXPECT_FALSE(loader.TryLoad(score));
    EXPECT_EQ(score.stars, 1);
    EXPECT_TRUE(Said(R"(Json 전환에 실패했습니다. {"stars": "many"})"));
}

TEST_F(Settings, CsvRecordsAreOneLineEach)
{
    std::stringstream text;
    CsvRow row;
    // One cell for each quoting rule: plain, with a comma, with inner quotes, with a line break
    // and with a leading quote. The break is written as a backslash and an n, which keeps the
    // record on one line.
    row.assign({"a", "b,c", "say \"yes\"", "two\nlines", "\"begins"});
    EXPECT_TRUE(CsvFileWriter(text).WriteRow(row));
    EXPECT_EQ(text.str(), R"(a,"b,c","say ""yes""",two\nlines,"""begins")"
                          "\n");
    const std::vector<std::string> written = row;
    // Nine old cells are more than the five to be read, so leftovers would show if ReadRow didn't
    // shrink the row.
    row.assign(9, "old");
    EXPECT_TRUE(CsvFileReader(text).ReadRow(row));
    EXPECT_EQ(written, row);

    // A comma at the end adds no empty cell, text after a closing quote is dropped, an unclosed
    // quote runs to the end of the line, and a quote inside an unquoted cell is ordinary text.
    const std::pair<const char*, std::vector<std::string>> lines[] = {
        {"a,,b", {"a", "", "b"}},        {",a", {"", "a"}}, {"a,b,", {"a", "b"}}, {"\"ab\"cd,e", {"ab", "e"}}, {"\"ab,c", {"ab,c"}},
        {"a\"b\" ,c", {"a\"b\" ", "c"}}, {"\"\"", {""}},    {"\"", {""}}};
    for (const auto& [line, cells] : lines)
    {
        std::istringstream one("\xEF\xBB\xBF" + std::string(line));
        EXPECT_TRUE(CsvFileReader(one).ReadRow(row)) << line;
        EXPECT_EQ(cells, row) << line;
    }

    // Only the first byte agrees with the mark EF BB BF, so the reader must keep the bytes it
    // looked at as part of the cell.
    std::istringstream wide("\xEF\xBC\xA1,b"); // begins as the byte order mark does
    EXPECT_TRUE(CsvFileReader(wide).ReadRow(row));
    EXPECT_EQ(row[0], "\xEF\xBC\xA1");

    // The length is given because the text contains zero bytes, at which a plain C string would
    // end. Cells come back as UTF-8.
    std::istringstream utf16(std::string("\xFF\xFEZ\0,\0\x16\x4E", 8));
    EXPECT_TRUE(CsvFileReader(utf16).ReadRow(row));
    EXPECT_EQ(row[1], "世");

    std::istringstream several("a\rb\r\nc\n\nd");
    CsvFileReader reader(several);
    std::string read;
    while (reader.ReadRow(row)) read += row[0];
    // CR, CRLF and LF each end a line. The blank line ends the reading, so d is never reached, and
    // the failed ReadRow leaves the last cells in place.
    EXPECT_EQ(read, "abc");
    EXPECT_EQ(row[0], "c");
    EXPECT_THROW(CsvFileReader((folder / "missing.csv").string()), std::system_error);
    EXPECT_EQ(said, "");
}

}
