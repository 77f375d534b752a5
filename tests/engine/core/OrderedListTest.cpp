/*
 * Registers functions under places or keys and checks the order they run in, what their failures
 * cost and when they end. An entry is in the list for as long as its ListEntry lives. Failures in
 * the functions do not reach the caller; the fixture's handler gathers the lines they are reported
 * with.
 */
#include "engine/core/OrderedList.h"

#include "engine/core/Program.h"

using namespace Engine;
using testing::ElementsAre;

namespace
{

struct OrderedListTest : testing::Test
{
    OrderedListTest()
    {
        failedLines.clear();
        Reports::Failed = [](const std::exception_ptr&, const std::source_location& where) { failedLines.push_back(where.line()); };
    }
    static inline std::vector<unsigned> failedLines;
};

TEST_F(OrderedListTest, EntriesRunByPlaceWhileTheyLiveAndAFailureIsTheEntrysOwn)
{
    OrderedList<void(std::string&)> list;
    const ListEntry last(list, 30, [](std::string& text) { text += "c"; });
    const ListEntry failing(list, 20, [](std::string&) { throw std::runtime_error("no"); });
    // A failure is reported with the line that made the entry, so this has to stay directly below
    // failing.
    const unsigned line = __LINE__ - 1;
    const ListEntry first(list, 10, [](std::string& text) { text += "a"; });
    std::string text;
    {
        const ListEntry second(list, 11, [](std::string& text) { text += "b"; });
        list.Run(text);
    }
    // second left with its block, so this run adds "ac" to "abc".
    list.Run(text);
    EXPECT_EQ(text, "abcac");
    EXPECT_THAT(failedLines, ElementsAre(line, line));
    EXPECT_THROW(ListEntry(list, 10, [](std::string&) {}), std::logic_error) << "which of the two would come first?";
}

TEST_F(OrderedListTest, AFailureIsNoAnswer)
{
    Handlers<int(int), std::string_view> prices;
    const ListEntry bomb(prices, "bomb", [](int) -> int { throw std::runtime_error("no"); });
    const ListEntry gift(prices, "gift", [](int) { return 0; });
    const ListEntry hammer(prices, "hammer", [](int count) { return 5 * count; });
    EXPECT_THAT(prices.Answers(2), ElementsAre(0, 10));
    // The 0 of gift is an answer, but FirstAnswer passes over it and takes hammer's 10.
    EXPECT_EQ(prices.FirstAnswer(2), 10);
    EXPECT_EQ(prices.Call("hammer", 3), 15);
    EXPECT_EQ(prices.Call("bomb", 3), std::nullopt);
    EXPECT_EQ(prices.Call("other", 3), std::nullopt);

    Handlers<void(bool), int> handlers;
    const ListEntry one(handlers, 1, [](bool fails) { fails ? throw std::runtime_error("no") : void(); });
    // For functions without a result Call tells whether one was there and ran through.
    EXPECT_TRUE(handlers.Call(1, false));
    EXPECT_FALSE(handlers.Call(1, true));
    EXPECT_FALSE(handlers.Call(2, false));
    EXPECT_THROW(ListEntry(handlers, 1, [](bool) {}), std::logic_error);
}

TEST_F(OrderedListTest, StepsThatTakeTimeFollowEachOtherUntilOneEndsItOrItIsCancelled)
{
    static std::string begun;
    // A coroutine reads captures from its closure, so the step takes what it needs as arguments.
    const auto step = [](char name, bool fails, bool isLast) -> Task<bool>
    {
        begun += name;
        co_await Frame.Next();
        if (fails) throw std::runtime_error("no");
        co_return isLast;
    };
    OrderedList<Task<bool>(bool)> list;
    const ListEntry a(list, 1, [&](bool) { return step('a', true, true); });
    const ListEntry b(list, 2, [&](bool ends) { return step('b', false, ends); });
    const ListEntry c(list, 3, [&](bool) { return step('c', false, false); });

    // a fails and b follows all the same; b ends the run if it returns true; cancelling during a
    // lets nothing more begin.
    for (const auto& [ends, isCancelled, expected] : {std::tuple{false, false, "abc"}, {true, false, "ab"}, {false, true, "a"}})
    {
        begun.clear();
        Cancellation visit;
        const Task<bool> run = list.RunAsync(visit.GetToken(), ends);
        EXPECT_EQ(begun, "a");
        if (isCancelled) visit.Cancel();
        Program::Steps(3);
        EXPECT_TRUE(run.IsDone());
        EXPECT_EQ(begun, expected);
    }
}

}
