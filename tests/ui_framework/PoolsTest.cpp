/*
 * Takes copies of small templates from the pools, gives them back and checks by identity and by
 * count which copies are used again. A copy given back with Abandon is free only in the next
 * frame, with AbandonImmediate at once, and many steps here depend on that difference. The later
 * tests cover warming up, clearing, the recorders that turn observed use into warm-up counts, and
 * the pools that work on nodes or plain objects. The pools outlive a test, so the fixture empties
 * them.
 */
#include "tests/ui_framework/ScreenTest.h"

#include "engine/core/Threads.h"
#include "tests/Ground.h"
#include "ui_framework/pools/Pool.h"
#include "ui_framework/pools/PoolRecorder.h"
#include "ui_framework/spare/ObjectPoolManager.h"
#include "ui_framework/spare/ObjectRecycler.h"

using namespace Engine;
using namespace Q7NModule::VQPool;

namespace
{

class Coin : public Recycler
{
    DESCRIBE(Coin, Recycler)

public:
    // Bound to the coin, so that whoever waits for it is released when the coin goes back to the
    // pool.
    Completion<> landed{*this};
};
REGISTER(Coin)

class PoolsTest : public ScreenTest
{
protected:
    // Bare has no Recycler and so can't be an item of a pool.
    PoolsTest()
        : ScreenTest({{"Coin", "<node name='Coin'><Coin/></node>"},
                      {"Spark", "<node name='Spark'><Recycler/></node>"},
                      {"Bare", "<node name='Bare'/>"}})
    {}
    ~PoolsTest() override
    {
        // Lets copies that were given back with Abandon arrive before the rest is collected.
        Step();
        for (Node* item : Pool::GetUsingItems()) Pool::AbandonImmediate(item);
        // Emptied before the pools are cleared, since these counts can make a clear keep copies,
        // and they would also reach the next test.
        PoolSetting::Instance()->warmUpInfos.clear();
        Pool::Clear(true);
        Step();
    }

    /// Files are read on another thread, which takes no frames.
    static void StepUntil(const std::function<bool()>& isDone)
    {
        // The limit keeps a load that never ends from hanging the run. Reaching it reports
        // nothing; the expectations after the call have to notice.
        for (int i = 0; i < 1000 && !isDone(); ++i)
        {
            // Waiting for the threads first means that a finished read can be picked up in the
            // very next frame.
            Threads::WaitUntilIdle();
            Step();
        }
    }
};

TEST_F(PoolsTest, CopiesAreUsedAgain)
{
    const Ref<Node> board = Node::Create("board", world);
    board->SetPosition({100, 50});
    const Ptr<Coin> first = Pool::GetItem<Coin>(board);
    ASSERT_TRUE(first && first->IsActive());
    EXPECT_EQ(first->GetNode().Parent(), board.Get());
    EXPECT_TRUE(Pool::IsOccupied(first->GetNode()));
    const Task<> landing = first->landed.Wait();

    Pool::Abandon(first->GetNode());
    EXPECT_TRUE(landing.IsDone()) << "what it waited for ends with its use";
    EXPECT_FALSE(first->GetNode().IsActive());
    // Names are compared without regard to case. As the first copy is not free yet, a new one has
    // to be made.
    const Ptr<Node> second = Pool::GetItem("COIN", board); // the first comes back in the next frame
    EXPECT_NE(second.Get(), &first->GetNode());
    Step();
    EXPECT_EQ(Pool::GetItem("coin").Get(), &first->GetNode());
    Pool::AbandonImmediate(second);
    // After AbandonImmediate the same copy comes back without a frame in between.
    EXPECT_EQ(Pool::GetItem("coin", board), second);
    // The first copy, taken again as "coin", and the second one.
    EXPECT_EQ(Pool::GetUsingItems<Coin>("Coin").size(), 2u);
    EXPECT_TRUE(Pool::GetUsingItems("Spark").empty());
}

TEST_F(PoolsTest, ACopyThatIsGivenBackOutlivesTheScreenThatClosesInThatFrame)
{
    const Ref<Node> screen = Node::Create("screen", world);
    // Held weakly, so that the check below sees whether the node was destroyed.
    const Weak<Node> coin = Pool::GetItem("Coin", screen);
    Pool::Abandon(coin);
    // The copy is still waiting to go back when its parent is destroyed, so the pool has to get it
    // out before the screen takes it along.
    screen->Destroy();
    Step();
    EXPECT_TRUE(coin);
    EXPECT_EQ(Pool::GetItem("Coin"), coin);
}

TEST_F(PoolsTest, ANameMayHaveAnyCaseFromTheStartAndACopyInUseStaysSo)
{
    const Task<Ref<Coin>> coin = Pool::GetItemAsync<Coin>("cOIN");
    const Ptr<Node> spark = Pool::GetItem("SPARK");
    ASSERT_TRUE(spark);
    Pool::Abandon(spark);
    // The copy is given back twice and taken again in the same frame. The Abandon that is still
    // pending must not take it from its new user in the next frame.
    Pool::AbandonImmediate(spark);
    EXPECT_EQ(Pool::GetItem("Spark"), spark);
    while (!coin.IsDone()) Step();
    Step();
    EXPECT_TRUE(Pool::IsOccupied(*spark));
    EXPECT_EQ(Pool::GetUsingItems<Coin>("Coin").size(), 1u);
}

TEST_F(PoolsTest, WhatIsNoItemIsRefused)
{
    const ExpectedFailure expected("Spark has no Coin");
    EXPECT_FALSE(Pool::GetItem("Nowhere"));
    EXPECT_FALSE(Pool::GetItem("Bare")); // no Recycler
    // The caller gets null because the component is missing, yet the copy counts as in use and
    // someone has to give it back.
    EXPECT_FALSE(Pool::GetItem<Coin>("Spark")); // it is taken all the same
    EXPECT_EQ(Pool::GetUsingItems("Spark").size(), 1u);
    Pool::Abandon(nullptr);
    // Null and a node that came from no pool are ignored.
    Pool::Abandon(Node::Create("stranger", world));
    EXPECT_FALSE(Pool::RegisterPool("None", nullptr));
    const Ref<Node> mold = Node::Create("mold", world);
    EXPECT_TRUE(Pool::RegisterPool("Mold", mold)); // it gets what it lacks
    // Refused because "MOLD" and "Mold" are the same name.
    EXPECT_FALSE(Pool::RegisterPool("MOLD", mold));
    EXPECT_TRUE(Pool::GetItem("mold"));
}

TEST_F(PoolsTest, WarmUpAndClear)
{
    Pool::WarmUpItem("Spark", 2);
    const Ptr<Node> used = Pool::GetItem("Spark");
    // The count includes copies in use: of the two that exist one is used, so nothing is made and
    // one stays idle.
    Pool::WarmUpItem("Spark", 2); // so many exist
    EXPECT_EQ(Pool::GetPreparedItemCount("Spark"), 1);
    // The asynchronous form counts only idle copies, so it adds two to the one that is there.
    Pool::WarmUpItemAsync("Spark", 3, 60).Start(); // so many idle ones
    Step(5);
    EXPECT_EQ(Pool::GetPreparedItemCount("Spark"), 3);

    Pool::clearFlag = Pool::ClearFlag::DontClear;
    Pool::Clear();
    EXPECT_EQ(Pool::GetPreparedItemCount("Spark"), 3);
    Pool::clearFlag = Pool::ClearFlag::None;
    Pool::Clear();
    EXPECT_EQ(Pool::GetPreparedItemCount("Spark"), 0);
    // Clearing removes the idle copies, but a pool stays known as long as one of its copies is in
    // use.
    EXPECT_TRUE(Pool::Contains("Spark")); // one is in use
    Pool::AbandonImmediate(used);
    Pool::Clear();
    EXPECT_FALSE(Pool::Contains("Spark"));

    PoolSetting::Instance()->warmUpInfos = {{"Spark", 4}};
    Pool::WarmUpItem("Spark", 6);
    // Keeps as many copies as the warm-up list names: of the six idle ones four remain.
    Pool::Clear(false, true);
    EXPECT_EQ(Pool::GetPreparedItemCount("Spark"), 4);
}

TEST_F(PoolsTest, AListIsWarmedUpWithItsProgress)
{
    std::vector<std::pair<int, int>> told;
    const std::vector<PoolSetting::WarmUpInfo> infos{{"Spark", 2}, {"Coin", 0}, {"Coin", 1}};
    Pool::WarmUpByRecordAsync(infos, [&](int done, int all) { told.emplace_back(done, all); }, 60).Start();
    // Four reports for three copies, since the first one, 0 of 3, comes before any is made. The
    // entry with count 0 adds nothing to the total of 2 + 0 + 1.
    StepUntil([&] { return told.size() == 4; });
    EXPECT_EQ(told, (std::vector<std::pair<int, int>>{{0, 3}, {1, 3}, {2, 3}, {3, 3}}));
    EXPECT_EQ(Pool::GetPreparedItemCount("Spark"), 2);

    // Bare can't be handed out, but its task has to end all the same. The two requests for Coin
    // run together and must not get the same copy.
    const Task<Ref<Node>> one = Pool::GetItemAsync("Bare"), two = Pool::GetItemAsync("Coin"), three = Pool::GetItemAsync("Coin");
    StepUntil([&] { return one.IsDone() && two.IsDone() && three.IsDone(); });
    EXPECT_EQ(Pool::GetUsingItems("Coin").size(), 2u);
}

TEST_F(PoolsTest, RecordersCountWhatIsUsed)
{
    // Starts from an empty folder, or files of an earlier run could be read as the latest summary.
    std::filesystem::remove_all("build/test-pools");
    std::filesystem::create_directories("build/test-pools");
    const Ref<PoolRecorder> deep = New<PoolRecorder>();
    const Ref<PoolSimpleRecorder> simple = New<PoolSimpleRecorder>();
    Pool::Subscribe(*deep);
    Pool::Subscribe(*simple);
    Pool::WarmUpItem("Spark", 2);
    const Ptr<Node> first = Pool::GetItem("Spark");
    Pool::GetItem("Spark");
    Pool::AbandonImmediate(first);
    Pool::GetItem("Spark");
    // Unsubscribed here so that later use of the pool does not add to the records.
    Pool::Unsubscribe(*deep);
    Pool::Unsubscribe(*simple);

    std::string samples;
    for (const PoolRecorder::Record& record : *deep->Records().Find("Spark"))
        samples += fmt::format("{}/{} ", record.activeCount, record.inactiveCount);
    // Used and idle copies after each event: two warmed up one by one, two taken, one given back
    // and taken again.
    EXPECT_EQ(samples, "0/1 0/2 1/1 2/0 1/1 2/0 ");
    deep->WriteProfile();
    simple->WriteProfile();
    EXPECT_EQ(ReadFile(PoolRecordManager::GetPath("pool_simple_profile", 0)), "itemName,minTotal,maxTotal\nSpark,0,2\n");
    EXPECT_TRUE(std::filesystem::exists(PoolRecordManager::GetPath(PoolRecordManager::SummaryPrefix, 1)));
    const std::vector<PoolSetting::WarmUpInfo> summary = PoolRecordManager::ReadLatestSummary();
    ASSERT_EQ(summary.size(), 1u);
    EXPECT_EQ(summary[0].count, 2);

    PoolRecordManager::ApplyLatestWarmUpInfo();
    for (Node* spark : Pool::GetUsingItems("Spark")) Pool::AbandonImmediate(spark);
    Pool::WarmUpItem("Spark", 5);
    Pool::ClearPool(true, true);
    // The summary recorded two copies, so after applying it the clear keeps two of the five idle
    // ones.
    EXPECT_EQ(Pool::GetPreparedItemCount("Spark"), 2);
}

TEST_F(PoolsTest, PoolsOfOnesOwnNodes)
{
    using Q7NModule::ObjectPooling::ObjectPoolManager, Q7NModule::ObjectPooling::SimplePool;
    ObjectPoolManager& pools = ObjectPoolManager::Instance();
    const Ref<Node> tile = Node::Create("tile", world);
    EXPECT_TRUE(pools.RegisterPool("Tile", *tile, 3));
    EXPECT_FALSE(pools.RegisterPool("Tile", *tile));
    const Node& idle = *pools.GetNode().Find("Tile Object Pool");
    std::vector<Ptr<Node>> taken;
    // Three copies were prepared, so the fourth is made on demand and the idle node ends up empty.
    for (int i = 0; i < 4; ++i) taken.push_back(pools.GetObject("Tile", world));
    EXPECT_EQ(idle.ChildCount(), 0);
    for (const Ptr<Node>& one : taken) pools.ReturnObject(one);
    pools.ReturnObject(taken[0]); // twice
    EXPECT_EQ(idle.ChildCount(), 4);
    // Copies come out in the order they went in, so the one returned first is handed out first.
    EXPECT_EQ(pools.GetObject("Tile", world), taken[0]);
    const Weak<Node> used = taken[0];
    // Copies in use survive the end of their pool. Returning one afterwards destroys it at once,
    // as there is nowhere to keep it.
    pools.ClearPool("Tile");
    EXPECT_TRUE(used);
    pools.ReturnObject(used); // its pool is gone
    EXPECT_FALSE(used);
    EXPECT_FALSE(pools.GetObject("Tile", world));

    auto object = SimplePool::Instance().GetObject<std::string>();
    // The plain address is kept because the pointer itself is moved into the pool; the same
    // address later proves that the object was used again.
    const std::string* const address = object.get();
    SimplePool::Instance().ReturnObject(std::move(object));
    EXPECT_EQ(SimplePool::Instance().GetObject<std::string>().get(), address);
    const Ref<Object> marker = SimplePool::Instance().GetObject(*Description::Find("PoolObject"));
    SimplePool::Instance().ReturnObject(marker);
    EXPECT_EQ(SimplePool::Instance().GetObject(*Description::Find("PoolObject")), marker);

    ObjectRecycler recycler(tile, 3);
    std::string told;
    recycler.onObjectRecyclerChanged.Add(*world, [&](int free, int all) { told += fmt::format("{}/{} ", free, all); });
    for (int i = 0; i < 4; ++i) recycler.nextFree();
    recycler.freeAll();
    recycler.freeObject(recycler.nextFree());
    // Free and total counts: three taken, a fourth that makes the total grow, then one taken and
    // freed. freeAll reports nothing itself; its effect shows in the jump from 0/4 to 3/4.
    EXPECT_EQ(told, "2/3 1/3 0/3 0/4 3/4 4/4 ");
}

}
