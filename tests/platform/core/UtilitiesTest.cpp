/*
 * Checks the small helpers for preferences, JSON, dates, texts, members reached by name and list
 * walks. Most cases are tables of inputs with the exact result expected, chosen around limits and
 * malformed input. Bad data is expected to give an empty or false result, or a default, rather
 * than an exception.
 */
#include "engine/store/Store.h"
#include "platform/core/json/JsonConverter.h"
#include "platform/core/PlayerPrefsUtil.h"
#include "platform/core/utility/BaseInterfaceList.h"
#include "platform/spare/DateTimeHelper.h"
#include "platform/spare/ObjectExt.h"
#include "platform/spare/PlayerPrefsSerializer.h"
#include "platform/spare/StringExt.h"
#include "platform/spare/TransformExt.h"
#include "tests/Ground.h"

using namespace Engine;
using namespace Vorteq;
using namespace Q7NPlatform::Core;

namespace
{

struct Basket : Object
{
    int count = 0;
    std::vector<int> sweets;
    DESCRIBE_RECORD(Basket, count, sweets)
};
REGISTER(Basket)

}

TEST(PlatformUtilities, PreferencesKeepTheirStoredForms)
{
    Store& store = Store::Main();
    const DateTime moment(2024, 3, 5, 14, 7, 9), otherwise(2000, 1, 1);
    PlayerPrefsUtil::SetDateTime("date", moment);
    EXPECT_EQ(store.GetString("date"), "2024-03-05 14:07:09");
    EXPECT_EQ(PlayerPrefsUtil::GetDateTime("date"), moment);
    // One trailing space is enough to make the date unreadable, so the given default comes back.
    store.SetString("date", "2024-03-05 14:07:09 ");
    EXPECT_EQ(PlayerPrefsUtil::GetDateTime("date", otherwise), otherwise);
    store.SetInt("flag", 7);
    EXPECT_TRUE(PlayerPrefsUtil::GetBool("flag"));

    using Numbers = std::vector<int>;
    // The default is used here because the key doesn't exist yet.
    EXPECT_EQ(PlayerPrefsUtil::GetObject<Numbers>("list", Numbers{9}), Numbers{9});
    PlayerPrefsUtil::SetObject("list", Numbers{1, 2});
    EXPECT_EQ(PlayerPrefsUtil::GetObject<Numbers>("list"), (Numbers{1, 2}));
    PlayerPrefsSerializer::Save("packed", Numbers{3});
    EXPECT_EQ(PlayerPrefsSerializer::Load<Numbers>("packed"), Numbers{3});

    const ExpectedFailure expected("JsonError");
    for (const char* text : {"", "[1,", "{\"a\":1}"})
    {
        store.SetString("list", text);
        // A stored text that isn't a list gives an empty result, not the default {9}; that is only
        // for a missing key.
        EXPECT_FALSE(PlayerPrefsUtil::GetObject<Numbers>("list", Numbers{9})) << text;
    }
}

TEST(PlatformUtilities, PlainListsAndMapsAsJson)
{
    using Q7NPlatform::Q7KXConfig::JsonExtensions;
    EXPECT_EQ(JsonExtensions::arrayListFromJson(R"([1,"a",true])"), (std::vector<Json>{1, "a", true}));
    const ExpectedFailure expected("JsonError");
    // "{}" is valid JSON but no list, so it fails like the broken texts.
    for (const char* text : {"", "{}", "[1"}) EXPECT_FALSE(JsonExtensions::arrayListFromJson(text)) << text;

    OrderedMap<std::string, std::string> values;
    values["b"] = "x";
    values["a"] = "1";
    // The entries keep the order in which they were added, and "1" stays a quoted text.
    EXPECT_EQ(JsonExtensions::toJson(values), R"({"b":"x","a":"1"})");
}

TEST(PlatformUtilities, TimesAsPhrases)
{
    constexpr double minute = 60, hour = 3600, day = 86400;
    // Negative seconds lie in the past. Parts of a unit are cut off: 2.5 hours ahead is "In 2
    // Hours".
    const std::pair<double, const char*> friendly[] = {
        {0, "Right Now!"},         {-30, "30 Seconds Ago"},       {1.5, "in one second"},
        {-90, "A Minute Ago"},     {-50 * minute, "An Hour Ago"}, {2.5 * hour, "In 2 Hours"},
        {-30 * hour, "Yesterday"}, {-40 * day, "One Month Ago"},  {-360 * day, "One Year Ago"},
        {800 * day, "In 2 Years"}};
    for (const auto& [ahead, text] : friendly)
        EXPECT_EQ(DateTimeHelper::GetFriendlyRelativeTime(DateTime::UtcNow().AddSeconds(ahead)), text);

    // Here the sign is the other way round: a negative length lies ahead, "from Now". 44.6 minutes
    // round to 45, but 29.9 days are cut to 29, and from 45 minutes on the text speaks of an hour.
    const std::pair<double, const char*> lengths[] = {
        {30, "Seconds"},       {2.5 * minute, "2 Min"},          {44.6 * minute, "45 Min"}, {45 * minute, "1 Hr"},
        {2.5 * hour, "2 Hrs"}, {29.9 * day, "29 Days"},          {30 * day, "a Month"},     {364 * day, "12 Months"},
        {365 * day, "a Year"}, {-10 * minute, "10 Min from Now"}};
    for (const auto& [seconds, text] : lengths) EXPECT_EQ(DateTimeHelper::ToRelativeDate(TimeSpan::FromSeconds(seconds)), text);

    const DateTime wednesday(2026, 3, 4, 15, 30, 0);
    EXPECT_EQ(DateTimeHelper::StartOfWeek(wednesday, 1), DateTime(2026, 3, 2));
    // Day 4 is Thursday, which this week hasn't reached by Wednesday, so the start lies 6 days
    // back, on 26 February. The time of day is dropped.
    EXPECT_EQ(DateTimeHelper::StartOfWeek(wednesday, 4), DateTime(2026, 2, 26));
}

TEST(PlatformUtilities, TextsAreMatched)
{
    // White space around the text is ignored, and up to three padding signs pass.
    for (const char* text : {"", " YWJj\n", "Y==="}) EXPECT_TRUE(StringExt::IsBase64String(text)) << text;
    // Refused in turn: a length that is no multiple of four, a space inside, padding alone, and
    // padding before the end.
    for (const char* text : {"YWJjZ", "YW j", "====", "Y=Jj"}) EXPECT_FALSE(StringExt::IsBase64String(text)) << text;
    // Case is ignored, even for É, and a star also runs across line breaks. Brackets stand for
    // themselves.
    for (const char* wildcard : {"*.PNG", "?É*(1)*", "*"}) EXPECT_TRUE(StringExt::Like("ñé\n(1).png.png", wildcard)) << wildcard;
    // The wildcard must cover the whole text, a dot is only a dot, and a question mark needs
    // exactly one character.
    for (const char* wildcard : {"a.", "ab?c", "b", "[a]bc"}) EXPECT_FALSE(StringExt::Like("abc", wildcard)) << wildcard;
}

TEST(PlatformUtilities, MembersAreReachedByName)
{
    const auto basket = New<Basket>();
    EXPECT_TRUE(ObjectExt::SetFieldValue(basket, "sweets", std::vector{1, 2, 3}));
    // Names are matched with their case, so "Count" doesn't find count.
    EXPECT_FALSE(ObjectExt::HasProperty(basket, "Count"));
    EXPECT_TRUE(AotSafe::ForEach<int>(&basket->sweets, TypeOf<std::vector<int>>(), [&](int sweet) { basket->count += sweet; }));
    EXPECT_EQ(ObjectExt::GetPropValue<int>(basket, "count"), 6);
    const ExpectedFailure expected("of that type");
    // Asking for the wrong type gives 0; the 6 is not converted.
    EXPECT_EQ(ObjectExt::GetPropValue<float>(basket, "count"), 0);
    EXPECT_FALSE(AotSafe::ForEach<int>(&basket->count, TypeOf<int>(), [](int) {}));
}

TEST(PlatformUtilities, AWalkEndsWhereItsListChanges)
{
    struct Numbers : BaseInterfaceList<int>
    {
        using BaseInterfaceList::Traverse;
    } numbers;
    for (const int number : {1, 2, 3, 2}) numbers.Add(number);
    std::string seen;
    const auto visit = [&](int number, int unwanted)
    {
        seen += std::to_string(number);
        if (number == unwanted) numbers.Remove(number);
    };
    const ExpectedFailure expected("was changed");
    // Removing the 2 during its own visit ends the walk after "12" with false. The list is then 1,
    // 3, 2, which the second walk sees in full, giving "12132".
    EXPECT_FALSE(numbers.Traverse(visit, 2));
    EXPECT_TRUE(numbers.Traverse(visit, 0));
    EXPECT_EQ(seen, "12132");
}
