/*
 * Checks the container and utility templates by filling each one, taking it apart again and
 * comparing the exact contents. The fixture collects logged text in said, so a test can tell a
 * quiet default from one that is also reported, and from an exception. Assertions lean on the
 * steps before them: containers are reused within a test, and said grows until it is exchanged or
 * asked through Said.
 */
#include "tests/foundation/FoundationTest.h"

#include "foundation/spare/CircularQuene.h"
#include "foundation/spare/FixedSizeStack.h"
#include "foundation/spare/FlexibleQueue.h"
#include "foundation/spare/PriorityQueue.h"
#include "foundation/utility/EnumAlt.h"
#include "foundation/utility/SerializableDictionary.h"
#include "foundation/utility/SimplePool.h"
#include "tests/Ground.h"

using namespace Q7NModule::Utility;
using Q7NModule::Core::CircularQuene;

namespace
{

using Numbers = std::vector<int>;

class Containers : public FoundationTest
{};

template <class Queue> std::string Drain(Queue& queue)
{
    std::string order;
    while (queue.Count() > 0) order += queue.Dequeue().second;
    return order;
}

TEST_F(Containers, PriorityQueueHandsEqualsOutInAFixedOrder)
{
    const ExpectedFailure expected("the queue is empty");
    using Item = std::pair<int, char>;
    const auto byNumber = [](const Item& a, const Item& b) { return Compare(a.first, b.first); };
    // Equal items do not leave in order of arrival: three leave reversed as CBA, but four leave as
    // DABC. The exact strings pin the tie-breaking down, so a change in how the queue rearranges
    // its items shows here even if the priorities still hold.
    for (const auto& [names, order] : {std::pair("AB", "BA"), std::pair("ABC", "CBA"), std::pair("ABCD", "DABC")})
    {
        PriorityQueue<Item, decltype(byNumber)> queue(byNumber);
        for (const char* name = names; *name; ++name) queue.Enqueue({1, *name});
        EXPECT_EQ(Drain(queue), order);
    }

    // Swapping the arguments makes the smallest number leave first: d and b with 2, then a with 4,
    // then c with 7.
    const auto cheapest = [](const Item& a, const Item& b) { return Compare(b.first, a.first); };
    PriorityQueue<Item, decltype(cheapest)> paths(cheapest);
    for (const Item& item : {Item(4, 'a'), Item(2, 'b'), Item(7, 'c'), Item(2, 'd')}) paths.Enqueue(item);
    EXPECT_EQ(Drain(paths), "dbac");

    PriorityQueue<int> numbers;
    for (const int number : {5, 9, 1}) numbers.Enqueue(number);
    EXPECT_EQ(numbers.GetSortedList(), (Numbers{9, 5, 1}));
    EXPECT_EQ(numbers.Peek(), 9);
    for (const int number : {9, 5, 1}) EXPECT_EQ(numbers.Dequeue(), number);
    EXPECT_EQ(said, "");
    EXPECT_EQ(numbers.Dequeue(), 0);
    EXPECT_NE(said, "");
    EXPECT_THROW(numbers.Peek(), std::out_of_range);
}

TEST_F(Containers, BoundedOnesKeepTheLatest)
{
    const ExpectedFailure expected[]{"is empty", "without room"};
    FixedSizeStack<int> stack(3);
    CircularQuene<int> circle(3);
    for (const int number : {1, 2, 3, 4})
    {
        stack.Push(number);
        circle.Add(number);
    }
    EXPECT_EQ(Numbers(stack.begin(), stack.end()), (Numbers{4, 3, 2}));
    EXPECT_TRUE(stack.Contains(2));
    EXPECT_FALSE(stack.Contains(1));
    Numbers walked;
    for (const int number : stack)
    {
        walked.push_back(number);
        // Both pops happen inside the walk, which has just read 4; they take 4 and 3, and the sum
        // is 7 whichever runs first. The walk goes on over the places, reading 0 where 3 was and
        // then 2.
        if (number == 4) EXPECT_EQ(stack.Pop() + stack.Pop(), 7);
    }
    EXPECT_EQ(walked, (Numbers{4, 0, 2})); // the place of 3 has come free
    for (const int number : {3, 4}) stack.Push(number);
    for (const int number : {4, 3, 2}) EXPECT_EQ(stack.Pop(), number);
    EXPECT_EQ(stack.Pop(), 0);
    EXPECT_TRUE(Said("Stack is empty."));
    FixedSizeStack<int> none(0);
    none.Push(1);
    EXPECT_EQ(none.Count(), 0);
    EXPECT_NE(std::exchange(said, ""), "");

    EXPECT_EQ(Numbers(circle.begin(), circle.end()), (Numbers{2, 3, 4}));
    // Lowering the limit does not shrink what is held: adding 5 to 2, 3, 4 drops just the 2, and
    // three numbers remain.
    circle.SetMaxCount(1);
    circle.Add(5);
    EXPECT_EQ(Numbers(circle.begin(), circle.end()), (Numbers{3, 4, 5}));
    EXPECT_EQ(circle.Pop(), 5);
    circle.clear();
    EXPECT_EQ(circle.Pop(), 0);
    EXPECT_NE(said, "");
}

TEST_F(Containers, FlexibleQueueIsChangedAnywhere)
{
    FlexibleQueue<char> queue;
    const auto all = [&] { return std::string(queue.begin(), queue.end()); };
    for (const char c : {'a', 'b', 'c'}) queue.Enqueue(c);
    queue.Insert('x', 1);
    // Position -1 means the end, and 5 is allowed below because five items are held by then, so z
    // lands last.
    queue.Insert('y', -1);
    queue.Insert('z', 5);
    EXPECT_EQ(all(), "axbcyz");
    // IndexOf takes a position and gives the item there, or the default character past the end.
    EXPECT_EQ(queue.IndexOf(2), 'b');
    EXPECT_EQ(queue.IndexOf(6), '\0');
    EXPECT_EQ(queue.Find([](char c) { return c > 'b'; }), 'x');
    EXPECT_EQ(queue.Find('q'), '\0');
    EXPECT_EQ(queue.RemoveIf([](char c) { return c >= 'x'; }), 3);
    EXPECT_TRUE(queue.Remove('b'));
    EXPECT_FALSE(queue.Remove('b'));
    EXPECT_EQ(queue.Dequeue(), 'a');
    char last = ' ';
    EXPECT_TRUE(queue.TryPeek(last));
    EXPECT_TRUE(queue.TryDequeue(last));
    EXPECT_EQ(last, 'c');
    // A failed TryDequeue still writes to its argument, replacing the c with the default.
    EXPECT_FALSE(queue.TryDequeue(last));
    EXPECT_EQ(last, '\0');
    EXPECT_EQ(said, "");

    const ExpectedFailure expected("not this one");
    for (const char c : {'a', 'b', 'c'}) queue.Enqueue(c);
    // The predicate accepts a and then throws on b. The removal already done stays, so bc is left,
    // and the large negative number is given back instead of a count.
    EXPECT_EQ(queue.RemoveIf([](char c) { return c == 'b' ? throw std::runtime_error("not this one") : true; }), -999999999);
    EXPECT_EQ(all(), "bc");
    auto walk = queue.begin();
    queue.Dequeue();
    EXPECT_THROW(++walk, std::logic_error); // its place is gone
    EXPECT_EQ(all(), "c");
}

struct TabType : EnumAlt<TabType>
{
    using EnumAlt::EnumAlt;
};
// The constants sit in a derived struct because a class cannot hold constexpr members of its own
// type while it is still incomplete.
struct MainTab : TabType
{
    static constexpr TabType Home{0, "Home"}, Shop{5, "Shop"};
};
struct PopupTab : TabType
{
    static constexpr TabType First{0, "First"};
};

TEST_F(Containers, ExtensibleEnumerationsAreKnownByTheirNumber)
{
    // Home and First share the number 0 under different names, so the number alone decides
    // equality; the map lookup below finds its entry the same way.
    EXPECT_TRUE(MainTab::Home == PopupTab::First);
    EXPECT_TRUE(MainTab::Shop != MainTab::Home);
    EXPECT_TRUE(TabType(5) == MainTab::Shop && MainTab::Shop == 5);
    EXPECT_EQ(TabType(5).ToString(), "");
    EXPECT_EQ(MainTab::Shop.ToString(), "Shop");
    EXPECT_EQ(MainTab::Shop.CompareTo(7), -1);
    const std::unordered_map<TabType, int> places{{MainTab::Home, 3}};
    EXPECT_EQ(places.at(PopupTab::First), 3);
}

struct Pooled : IPoolable
{
    Pooled()
    {
        if (fails) throw std::runtime_error("no more");
    }
    void OnPrepared() override { calls += 'p'; }
    void OnAbandoned() override { calls += 'a'; }
    std::string calls;
    // Shared by all instances, so it must be set back to false before another Pooled can be built.
    static inline bool fails = false;
};

TEST_F(Containers, PoolUsesObjectsAgain)
{
    const ExpectedFailure expected[]{"no more", "nothing was given back"};
    SimplePool<Pooled> pool;
    auto taken = pool.Get();
    const Pooled* first = taken.get();
    EXPECT_EQ(taken->calls, "p");
    pool.Abandon(std::move(taken));
    taken = pool.Get();
    EXPECT_EQ(taken.get(), first);
    EXPECT_EQ(taken->calls, "pap");

    pool.WarmUp(2);
    pool.Reserve(1);
    EXPECT_EQ(pool.IdleCount(), 2);
    pool.Clear();
    Pooled::fails = true;
    pool.Reserve(3); // ends at the first that cannot be made
    EXPECT_TRUE(Said("no more"));
    EXPECT_EQ(pool.IdleCount(), 0);
    EXPECT_EQ(pool.Get(), nullptr);
    Pooled::fails = false;
    pool.Abandon(std::unique_ptr<Pooled>());
    EXPECT_NE(said, "");

    struct Other : Pooled
    {};
    SimplePool<Other> others;
    // A plain Pooled is no Other, so of the two pools just the first can keep it, and the counts
    // add up to 1.
    for (IPool* const any : std::initializer_list<IPool*>{&pool, &others}) any->Abandon(std::make_unique<Pooled>());
    EXPECT_EQ(pool.IdleCount() + others.IdleCount(), 1);
}

TEST_F(Containers, DictionariesAreStoredAsTwoLists)
{
    const ExpectedFailure expected[]{"out_of_range", "is there twice"};
    const auto rebuild = [](auto dictionary, Numbers keys, Numbers values)
    {
        dictionary.keys = std::move(keys);
        dictionary.values = std::move(values);
        dictionary.OnAfterLoad();
        std::string entries;
        for (const auto& [key, value] : dictionary) entries += fmt::format("{}:{} ", key, value);
        return entries;
    };
    const SerializableDictionary<int, int> plain;
    const SerializableSortedDictionary<int, int> sorted;
    // With a value missing, the plain dictionary repeats the last one, 20, for key 3, while the
    // sorted one stops at the shorter list. With no values at all there is nothing to repeat, and
    // the plain one reports that.
    EXPECT_EQ(rebuild(plain, {1, 2, 3}, {10, 20}), "1:10 2:20 3:20 ");
    EXPECT_EQ(rebuild(sorted, {1, 2, 3}, {10, 20}), "1:10 2:20 ");
    EXPECT_EQ(rebuild(sorted, {1, 2}, {}), "");
    EXPECT_EQ(said, "");
    EXPECT_EQ(rebuild(plain, {1, 2}, {}), "");
    EXPECT_NE(std::exchange(said, ""), "");
    // The second 1 ends the loading: 1:10 stays and key 2 does not get in.
    EXPECT_EQ(rebuild(sorted, {1, 1, 2}, {10, 20, 30}), "1:10 ");
    EXPECT_NE(said, "");

    SerializableDictionary<int, std::string> names;
    SerializableSortedDictionary<int, std::string> sortedNames;
    for (const int key : {3, 1, 2}) names[key] = sortedNames[key] = std::string(size_t(key), 'x');
    const std::string json = Engine::WriteJson(Engine::ToJson(names));
    EXPECT_EQ(json, R"({"keys":[3,1,2],"values":["xxx","x","xx"]})");
    EXPECT_EQ(Engine::WriteJson(Engine::ToJson(sortedNames)), R"({"keys":[1,2,3],"values":["x","xx","xxx"]})");
    SerializableDictionary<int, std::string> back;
    Engine::FromJson(back, Engine::ParseJson(json));
    EXPECT_EQ(*back.Find(2), "xx");
}

}
