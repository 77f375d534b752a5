/*
 * Checks free helpers for numbers, lists, enumerations, sequences, texts and dates against fixed
 * results, often at their edges: crossed bounds, NaN, empty input, repeated items. Several helpers
 * come in pairs, one that reports or throws and one that quietly gives a default, and said tells
 * them apart. Since Said empties the log, the order of calls and questions matters.
 */
#include "tests/foundation/FoundationTest.h"

#include "foundation/spare/EnumExtension.h"
#include "foundation/spare/ListExtension.h"
#include "foundation/utility/ColoredDebug.h"
#include "foundation/utility/DateTimeExtension.h"
#include "foundation/utility/EnumerableExtension.h"
#include "foundation/utility/StringExtension.h"
#include "tests/Ground.h"

using namespace Q7NModule::Utility;
using Engine::DateTime, Engine::TimeSpan;

namespace
{

using Numbers = std::vector<int>;

NAMED_ENUM(Step, Back = -1, Stay = 0, On = 1)

class Extensions : public FoundationTest
{};

TEST_F(Extensions, CompareAndRound)
{
    EXPECT_EQ(Clamp(8, 3, 7), 7);
    // With crossed bounds the lower one is tried first: 5 is below 10 and becomes 10, but 10 is
    // not below 10 and so is held down to 0. NaN acts as if it were below the bounds, so ClampMax
    // leaves it alone.
    EXPECT_EQ(Clamp(5, 10, 0), 10);
    EXPECT_EQ(Clamp(10, 10, 0), 0);
    EXPECT_EQ(Clamp(NAN, 0, 1), 0);
    EXPECT_EQ(ClampMin(NAN, 0), 0);
    EXPECT_TRUE(std::isnan(ClampMax(NAN, 1)));
    EXPECT_EQ(ClampMin(TimeSpan(-5), TimeSpan()), TimeSpan());
    EXPECT_TRUE(IsIn(7, 3, 7));
    EXPECT_FALSE(IsIn(5, 10, 0));
    EXPECT_EQ(Max(5), 5);
    EXPECT_EQ(Max(3, 7, 1), 7);
    EXPECT_EQ(Min(3, 7, 1), 1);

    // Halves go to the even neighbour: 0.5 gives 0, while 1.5 and 2.5 both give 2. A value too
    // large for int stops at its maximum, and NaN becomes 0.
    const std::pair<float, int> rounded[] = {{0.5f, 0},    {1.5f, 2},   {2.5f, 2},           {-0.5f, 0}, {-1.5f, -2},
                                             {2.4999f, 2}, {-2.6f, -3}, {1e20f, 2147483647}, {NAN, 0}};
    for (const auto& [f, expected] : rounded) EXPECT_EQ(RoundToInt(f), expected) << f;

    EXPECT_TRUE(Approximately(0, 0));
    EXPECT_TRUE(Approximately(100, 100.0001f));
    EXPECT_FALSE(Approximately(1, 1.00001f));
    EXPECT_FALSE(Approximately(NAN, NAN));
}

TEST_F(Extensions, ReorderCollections)
{
    struct
    {
        int next = 0;
        int Next() { return std::array{5, 2, 5, 1}[size_t(next++ % 4)]; }
    } random;
    // The result is that of a stable sort by drawn numbers: a, b, c, d get 5, 2, 5, 1, so d and b
    // come first and a stays before c at the tie.
    EXPECT_EQ(Shuffle(std::string("abcd"), random), (std::vector{'d', 'b', 'a', 'c'}));
    Numbers all = Shuffle(Numbers{1, 2, 3, 4, 5});
    std::ranges::sort(all);
    EXPECT_EQ(all, (Numbers{1, 2, 3, 4, 5}));

    EXPECT_EQ(Except(Numbers{1, 2, 1, 3}, 1), (Numbers{2, 3}));
    EXPECT_EQ(Reversed(Numbers{1, 2, 3}), (Numbers{3, 2, 1}));
    const auto ordersOf = [](const Numbers& numbers)
    {
        std::string orders;
        for (const Numbers& order : GetPermutations(numbers)) orders += Join(order, "") + ' ';
        return orders;
    };
    EXPECT_EQ(ordersOf({1, 2, 3}), "123 132 213 231 321 312 ");
    EXPECT_EQ(ordersOf({1}), "1 ");
    EXPECT_EQ(ordersOf({}), "");
    EXPECT_EQ(*GetPermutations(Numbers(20, 1)).begin(), Numbers(20, 1)); // they are not all made at once
}

TEST_F(Extensions, StepThroughListsAndEnumerations)
{
    const ExpectedFailure expected[]{"invalid_argument", "has no value 9"};
    const Numbers list{5, 6, 5, 7};
    // The first match counts, so 5 is taken at position 0: its next is 6, and its previous wraps
    // round to 7.
    EXPECT_EQ(NextOf(list, 5), 6);
    EXPECT_EQ(NextOrFirst(list, 7), 5);
    EXPECT_EQ(PrevOrLast(list, 5), 7);
    EXPECT_EQ(NextOrDefault(list, 7), 0);
    EXPECT_EQ(said, "");
    EXPECT_EQ(NextOf(list, 7), 0);
    EXPECT_TRUE(Said("마지막 아이템입니다."));
    EXPECT_EQ(PrevOf(list, 5), 0);
    EXPECT_TRUE(Said("첫 번째 아이템입니다."));
    EXPECT_EQ(NextOrFirst(Numbers(), 1), 0);
    EXPECT_TRUE(Said("포함된 아이템이 아닙니다."));

    EXPECT_EQ(NextOrFirst(Step::On), Step::Back); // negative values come last
    EXPECT_EQ(NextOrFirst(Step::Back), Step::Stay);
    EXPECT_EQ(PrevOrLast(Step::Stay), Step::Back);
    EXPECT_EQ(NextOrFirst(Step(9)), Step::Stay);
    EXPECT_EQ(PrevOrLast(Step(9)), Step::Stay);
    EXPECT_NE(said, "");
}

TEST_F(Extensions, ChooseFromSequences)
{
    const ExpectedFailure expected[]{"no three", "invalid_argument"};
    Numbers seen;
    // ForEach catches what the callback throws, logs it and stops, so 4 is not visited.
    ForEach(Numbers{1, 2, 3, 4}, [&](int number)
    {
        if (number == 3) throw std::runtime_error("no three");
        seen.push_back(number);
    });
    EXPECT_EQ(seen, (Numbers{1, 2}));
    EXPECT_TRUE(Said("no three"));

    EXPECT_EQ(Join(Numbers{1, 2, 3}, '|'), "1|2|3");
    EXPECT_EQ(Join(Numbers{4, 5}, "ab"), "4ab5");

    EXPECT_EQ(PickRandom(Numbers{7}), 7);
    EXPECT_EQ(PickRandomOrDefault(Numbers()), 0);
    EXPECT_EQ(said, "");
    EXPECT_EQ(PickRandom(Numbers()), 0);
    EXPECT_TRUE(Said("리스트가 null이거나 인자가 없습니다."));
    // With a count, an empty list throws instead of being logged, and a count of 9 is cut to the
    // three items there are.
    EXPECT_THROW(PickRandom(Numbers(), 2), std::invalid_argument);
    EXPECT_TRUE(PickRandom(Numbers{1, 2}, 0).empty());
    EXPECT_EQ(PickRandom(Numbers{1, 2, 3}, 9).size(), 3);

    EXPECT_TRUE(ContainsRange(Numbers{1, 2, 3}, Numbers{3, 1, 1}));
    EXPECT_TRUE(IsSubsetOf(Numbers{1, 1}, Numbers{1, 2}));
    EXPECT_FALSE(ContainsRange(Numbers{1, 2}, Numbers{1, 4}));

    const std::vector<std::pair<char, int>> pairs{{'a', 3}, {'b', 7}, {'c', 7}, {'d', 3}};
    EXPECT_EQ(MaxBy(pairs, &std::pair<char, int>::second).first, 'b');
    EXPECT_EQ(MinBy(pairs, &std::pair<char, int>::second).first, 'a');
    EXPECT_EQ(MaxBy(Numbers(), std::identity()), 0);
}

TEST_F(Extensions, RepeatSequences)
{
    Numbers target{1, 2}, taken;
    // The sequence reads target itself, so the new numbers appear after 1 2 1 2; the break is
    // needed because it does not end while there are items.
    for (const int number : RepeatInfinitely(target))
    {
        taken.push_back(number);
        if (taken.size() == 4) target = {7, 8, 9}; // between two passes
        if (taken.size() == 8) break;
    }
    EXPECT_EQ(taken, (Numbers{1, 2, 1, 2, 7, 8, 9, 7}));

    int asked = 0;
    taken.clear();
    // The condition is asked before each number, not each pass: the fourth question says no in the
    // middle of the second pass.
    for (const int number : RepeatWhile(Numbers{1, 2}, [&] { return ++asked < 4; })) taken.push_back(number);
    EXPECT_EQ(taken, (Numbers{1, 2, 1}));
    for ([[maybe_unused]] const int number : RepeatUntil(Numbers{1}, [] { return true; })) FAIL();
    for ([[maybe_unused]] const int number : RepeatInfinitely(Numbers())) FAIL();
}

TEST_F(Extensions, ReadQueriesOfIndices)
{
    const auto read = [](std::string_view query)
    {
        Numbers all;
        for (const int index : QueryToIndices(std::string(query), 0, 10)) all.push_back(index);
        return all;
    };
    EXPECT_EQ(read("1-3,5,8-"), (Numbers{1, 2, 3, 5, 8, 9, 10}));
    // Blanks and empty parts are skipped, repeats are kept, and 20 passes although the upper bound
    // is 10; the bounds just fill in open ranges such as 8-. A hyphen straight before a lone
    // number is a sign, not a range.
    EXPECT_EQ(read(",3,, 7 ,1-2,2,20"), (Numbers{3, 7, 1, 2, 2, 20}));
    EXPECT_EQ(read("-3"), Numbers{-3});
    EXPECT_EQ(read("-").size(), 11);
    EXPECT_EQ(said, "");

    const std::pair<const char*, const char*> faults[] = {{"5-3", "시작 숫자가 뒤 숫자보다 큽니다. 5-3\n5-3은 변환할 수 없습니다."},
                                                          {"1-2-3", "나눠진 부분이 하이픈으로 연결되어 있지 않습니다: 1-2-3"},
                                                          {"a-3", "하이픈 앞을 숫자로 변환할 수 없습니다: a-3 -> a"},
                                                          {"3-b", "하이픈 뒤를 숫자로 변환할 수 없습니다: 3-b -> b"}};
    for (const auto& [query, why] : faults)
    {
        EXPECT_TRUE(read(query).empty());
        EXPECT_TRUE(Said(why)) << query;
    }
    EXPECT_EQ(*QueryToIndices("-").begin(), 0); // two thousand million are not counted out at once
    EXPECT_THROW(read("0-2147483647"), std::out_of_range);
}

TEST_F(Extensions, HashAndWrapTexts)
{
    const ExpectedFailure expected("out_of_range");
    EXPECT_EQ(Hash(""), 5381);
    // The hash starts at 5381 and becomes hash * 33 + unit: 177670 after a, 5863208 after b,
    // 193485963 after c. The units are UTF-16, so the emoji counts as its two surrogates.
    EXPECT_EQ(Hash("abc"), 193485963);
    EXPECT_EQ(Hash("가"), 5381 * 33 + 0xAC00);
    EXPECT_EQ(Hash("😀"), (5381 * 33 + 0xD83D) * 33 + 0xDE00);

    EXPECT_EQ(WrapLog("x"), "x");
    GlobalLogWrapper::Prefix = "<";
    GlobalLogWrapper::Postfix = ">";
    EXPECT_EQ(WrapLog("x", true), "<x>");
    EXPECT_EQ(WrapLog("x"), "x");

    ColoredDebug::Log("plain", DebugColor::Cyan);
    ColoredDebug::SetEnablePrefix(true);
    ColoredDebug::Log("marked", "00FFFF");
    EXPECT_EQ(std::exchange(said, ""), "plain\n#####################\nmarked\n");
    ColoredDebug::Log("still there", DebugColor(7));
    EXPECT_TRUE(Said("still there"));
}

TEST_F(Extensions, WriteDatesInOneForm)
{
    const DateTime date(2024, 3, 5, 19, 8, 9);
    EXPECT_EQ(ToExactString(date.AddMilliseconds(250)), "2024-03-05 19:08:09");
    EXPECT_EQ(ToExactDateTime("2024-03-05 19:08:09"), date);
    // Anything but the exact form is refused: missing zeros, a day that does not exist, a leading
    // space, a trailing Z or no text.
    for (const char* text : {"2024-3-5 19:08:09", "2024-02-30 00:00:00", " 2024-03-05 19:08:09", "2024-03-05 19:08:09Z", ""})
    {
        EXPECT_THROW(ToExactDateTime(text), std::invalid_argument) << text;
        EXPECT_EQ(ToExactDateTimeOrDefault(text), DateTime()) << text;
    }
    EXPECT_EQ(ToPrettyString(TimeSpan::FromDays(2.5)), "2 days");
    // Whole days are written just when the span is longer than one day; exactly one day still
    // shows as 24:00:00. In a negative span the minutes and seconds carry their own signs.
    EXPECT_EQ(ToPrettyString(TimeSpan(1, 0, 0, 1)), "1 days");
    EXPECT_EQ(ToPrettyString(TimeSpan::FromDays(1)), "24:00:00");
    EXPECT_EQ(ToPrettyString(TimeSpan::FromSeconds(-90)), "00:-01:-30");
}

}
