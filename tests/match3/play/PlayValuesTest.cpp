/*
 * Checks the values and counts that a turn rests on: seeded random numbers, the difficulty, the
 * delivery of events, the goals of missions and the score tables. The mission tests call the hooks
 * of a mission directly, outside a turn, so the answer of a single hook can be read and the board
 * changes only where the test changes it. The score tables belong to the process: once one test
 * has read them, another cannot start from unread ones.
 */
#include "match3/model/parameters/DurabilityParameters.h"
#include "match3/model/WallsAndDummies.h"
#include "match3/play/ScoreTables.h"
#include "match3/spare/Subject.h"
#include "tests/foundation/FoundationTest.h"
#include "tests/Ground.h"
#include "tests/match3/SampleGame.h"

#include <gmock/gmock.h>

using namespace Engine;

using namespace Gildrake;
using testing::ElementsAre;
using enum MissionResult;

TEST(GildrakeRandomTest, DrawsTheSameNumbersEverywhere)
{
    const ExpectedFailure expected("no number between 7 and 3");
    GildrakeRandom random(0, true, true);
    EXPECT_EQ(random.Next(), 1559595546.0f);
    EXPECT_EQ(random.NextDouble(), 1755192844 * 4.656612875245797e-10);
    EXPECT_EQ(random.Next(0, 1000), 768);
    EXPECT_EQ(random.ReferenceCount(), 3);
    EXPECT_TRUE(random.StackTraces().at(2).starts_with("3 "));

    GildrakeRandom clone = random.DeepClone();
    EXPECT_TRUE(clone.StackTraces().empty());
    for (int i = 0; i < 100; ++i) ASSERT_EQ(clone.Next(-50, 50), random.Next(-50, 50));

    // The sign of a seed does not count, and the extreme ones wrap.
    EXPECT_EQ(GildrakeRandom(-7, false, false).Next(), GildrakeRandom(7, false, false).Next());
    const int most = std::numeric_limits<int>::max(), least = std::numeric_limits<int>::min();
    EXPECT_EQ(GildrakeRandom(least, false, false).Next(), GildrakeRandom(most, false, false).Next());

    // An empty range costs one draw, an impossible one none, the widest two.
    auto drawsOf = [](int a, int b)
    {
        // Both generators start from the same seed, and only one draws from the range. The number
        // it gives next is looked for in the other: found as the second number, it means that the
        // range took one draw, found as the first, none. More than three give -1.
        GildrakeRandom used(1, false, false), counted(1, false, false);
        used.Next(a, b);
        const float next = used.Next();
        for (int draws = 0; draws < 4; ++draws)
            if (counted.Next() == next) return draws;
        return -1;
    };
    EXPECT_EQ(drawsOf(5, 5), 1);
    EXPECT_EQ(drawsOf(7, 3), 0);
    EXPECT_EQ(drawsOf(least, most), 2);
    EXPECT_EQ(GildrakeRandom(1, false, false).Next(7, 3), -999999999);
}

TEST(DynamicDifficultyTest, IsClampedWhereItIsConverted)
{
    const ExpectedFailure expected("is no difficulty");
    EXPECT_EQ(DynamicDifficulty::From(0), DynamicDifficulty::EASY);
    EXPECT_EQ(DynamicDifficulty::From(9), DynamicDifficulty::HARD);
    // Only conversion clamps: From and Parse bring 9 and 7 down to HARD and 0 up to EASY, while
    // the constructor keeps 5. Text that is no number gives no value.
    EXPECT_EQ(DynamicDifficulty(5).Value(), 5);
    EXPECT_EQ(DynamicDifficulty::Parse("7"), DynamicDifficulty::HARD);
    EXPECT_EQ(DynamicDifficulty::Parse("two"), std::nullopt);
    EXPECT_EQ(DynamicDifficulty::NORMAL.ToString(), "[DynamicDifficulty: 2]");
}

TEST(SubjectTest, WhoLeavesDuringAnEventCostsNobodyTheirs)
{
    const ExpectedFailure expected("runtime_error: no ");
    struct Listener : Object
    {
        Subject<Listener>* subject = nullptr;
        std::string* heard = nullptr;
        char name = 0;
        // Writes its name first, so that it counts as heard even if the call ends in an exception.
        // The first listener removes itself during the sending, the second throws, and the third
        // must be reached all the same.
        void OnEvent(int times)
        {
            heard->append(size_t(times), name);
            if (name == 'a') subject->Remove(this);
            if (name == 'b') throw std::runtime_error("no");
        }
    };
    Subject<Listener> subject;
    std::string heard;
    std::vector<Ref<Listener>> listeners;
    for (char name : {'a', 'b', 'c'})
    {
        listeners.push_back(New<Listener>());
        listeners.back()->subject = &subject;
        listeners.back()->heard = &heard;
        listeners.back()->name = name;
        subject.Add(listeners.back().Get());
    }
    // Added a second time, the third listener hears twice. Removing it takes off one of the two:
    // the next event, with 2 letters for a call, adds just cc. The destroyed second listener is
    // passed over.
    subject.Add(listeners[2].Get());
    subject.Send(&Listener::OnEvent, 1);
    EXPECT_EQ(heard, "abcc");
    subject.Remove(listeners[2].Get());
    listeners[1] = nullptr;
    subject.Send(&Listener::OnEvent, 2);
    EXPECT_EQ(heard, "abcccc");
}

namespace
{

/// Takes several hits.
class Blocker : public Piece<DurabilityParameter>, public IDurability
{
    ENTITY(Blocker)

public:
    explicit Blocker(int durability = 1) : Piece(EntityIndex::FIXED_BLOCKER_PIECE) { parameter.Durability = durability; }
    int Durability() const override { return parameter.Durability; }
    bool CanMove() const override { return false; }
};

class MissionTest : public testing::Test
{
protected:
    Ref<SampleGame> game = New<SampleGame>();
    Ref<SampleLevel> level = New<SampleLevel>(*game, nullptr, 1);
    MissionTest() { level->Load({"abc", "abc"}); }

    Tile& At(int x, int y) { return *level->GetTile(x, y); }
    // Sets a mission up without giving it to the level. Where the parameter has AutoCalculated,
    // the goal is counted from the board as it stands at this call, so the board must be prepared
    // before.
    template <class T, class... A> Ref<T> Begin(A&&... about)
    {
        auto mission = New<T>(std::forward<A>(about)...);
        if constexpr (requires { mission->parameter.AutoCalculated; }) mission->parameter.AutoCalculated = true;
        mission->AfterInitialize(*level, level->Tiles());
        return mission;
    }
};

TEST_F(MissionTest, CountWhatTheyAreAbout)
{
    Blocker blocker(3);
    At(0, 0).AddOrUpdateEntity(New<Blocker>(3));
    At(1, 0).AddOrUpdateEntity(New<Blocker>(1));
    At(1, 0).HideEntities(*level);
    // Refers to the blocker on the tile; it must not be used after RemoveEntity below.
    Entity& onBoard = *At(0, 0).Piece();

    auto destroy = Begin<DestroyEntityMission>(New<Blocker>());
    EXPECT_EQ(destroy->GetInitialGoalCount(), 2); // the hidden one too
    EXPECT_EQ(destroy->OnDestroyEntity(At(0, 0), *At(2, 0).Piece()), NONE);
    // The mission counts calls, not entities: the same blocker fulfils the goal of 2, and a third
    // call is no longer counted.
    EXPECT_EQ(destroy->OnDestroyEntity(At(0, 0), onBoard), ACHIEVED);
    EXPECT_EQ(destroy->OnDestroyEntity(At(0, 0), onBoard), ACHIEVED);
    EXPECT_EQ(destroy->OnDestroyEntity(At(0, 0), onBoard), NONE);
    EXPECT_TRUE(destroy->IsFulfilled(*level));

    auto hit = Begin<HitEntityMission>(New<Blocker>());
    // Hits are counted by durability, 3 + 1. The copy goes from 3 to 2 by itself, and CompareTo
    // still finds both equal, as it does not look at the progress.
    EXPECT_EQ(hit->GetRemainCount(*level), 4);
    EXPECT_EQ(hit->OnDestroyEntity(At(0, 0), onBoard), NONE);
    EXPECT_EQ(hit->OnHitEntity(At(0, 0), onBoard), ACHIEVED);
    const Ref<Mission> copy = hit->Clone();
    copy->OnHitEntity(At(0, 0), onBoard);
    EXPECT_EQ(copy->GetRemainCount(*level), 2);
    EXPECT_EQ(hit->GetRemainCount(*level), 3);
    EXPECT_EQ(hit->CompareTo(copy.Get()), 0);
    EXPECT_EQ(hit->CompareTo(nullptr), -1);

    auto eliminate = Begin<EliminateEntityMission>(New<Blocker>());
    auto wear = Begin<EliminateDurabilityEntityMission>(New<Blocker>());
    // Same board, other measures: two blockers, or 3 + 1 durability. A new blocker answers
    // CHANGED, since it moves the count but not towards the goal.
    EXPECT_EQ(eliminate->GetRemainCount(*level), 2);
    EXPECT_EQ(wear->GetRemainCount(*level), 4);
    EXPECT_EQ(eliminate->OnCreateEntity(At(0, 0), onBoard), CHANGED);
    EXPECT_EQ(wear->OnHitEntity(At(0, 0), onBoard), ACHIEVED);
    At(0, 0).RemoveEntity(Layer::PIECE);
    EXPECT_EQ(eliminate->GetRemainCount(*level), 1);

    // These are (0,0), emptied just above, and (1,0), whose blocker is hidden.
    EXPECT_EQ(Begin<FillEntityMission>(New<Blocker>())->GetRemainCount(*level), 2); // tiles without a piece

    auto merge = New<MergeSpecialPieceMission>(New<Blocker>(), New<DummyPiece>());
    merge->SetGoal(1);
    EXPECT_EQ(merge->OnMergeSpecialPiece(&blocker, &blocker), NONE);
    EXPECT_EQ(merge->OnMergeSpecialPiece(New<DummyPiece>().Get(), &blocker), ACHIEVED);
    EXPECT_EQ(merge->OnMergeSpecialPiece(New<DummyPiece>().Get(), &blocker), NONE);
}

TEST_F(MissionTest, ACountThatFailsFulfilsNothing)
{
    const ExpectedFailure expected("NullReference");
    auto score = Begin<ReachScoreMission>(); // the level has no score setting
    EXPECT_FALSE(score->IsFulfilled(*level));
    score->OnScore(100);
    EXPECT_FALSE(score->IsFulfilled(*level));
    EXPECT_FALSE(New<EliminateEntityMission>()->IsFulfilled(*level));
    level->SetMissions({score, nullptr});
    EXPECT_FALSE(level->IsMissionCompleted());
    // A goal set by hand stands in for the one that could not be counted. The null entry in the
    // list does not stop the level from being completed.
    score->SetGoal(50);
    score->OnScore(60);
    EXPECT_TRUE(level->IsMissionCompleted());
}

class ScoreTablesTest : public FoundationTest
{};

TEST_F(ScoreTablesTest, AreReadOnceAndAnswerForEveryKind)
{
    const ExpectedFailure expected("has no StarCriteria3");
    if (EntityScoreManager::IsLoaded()) GTEST_SKIP() << "another test of this process has read them";
    // Before the loading the answer is the lowest float; after it, a key without a value gives
    // -1e9 and a report.
    EXPECT_EQ(ScoreVariableManager::GetValue(ScoreVariableKey::BonusScore), std::numeric_limits<float>::lowest());
    // Field names are read in either case, an index as number or name, and of two entries for the
    // same index the later one holds: 50, not 1.
    WriteAsset("Ostrevin/EntityScores_Match3.json", R"([{"EntityIndex": 1, "destroyscore": 20, "HitScore": 2},
        {"EntityIndex": "BOMB_PIECE", "DestroyScore": 1, "DifficultyPoint": 1.5}, {"EntityIndex": "BOMB_PIECE", "DestroyScore": 50, "DifficultyPoint": 2.5}])");
    WriteAsset("Ostrevin/MissionScores_Match3.json", R"([{"MissionIndex": "DESTROY_ENTITY", "EntityIndex1": 1, "DifficultyPoint": 2}])");
    WriteAsset("Ostrevin/ScoreVariables_Match3.json", R"([{"Key": "BonusScore", "Value": 10}, {"Key": 1, "Value": 30}])");
    EntityScoreManager::Load();
    MissionScoreManager::Load();
    ScoreVariableManager::Load();

    EXPECT_EQ(EntityScoreManager::GetDestroyScore(EntityIndex::BOMB_PIECE), 50);
    EXPECT_EQ(EntityScoreManager::GetDestroyScore(EntityIndex::FIXED_BLOCKER_PIECE), 20);
    EXPECT_EQ(ScoreVariableManager::GetValue(ScoreVariableKey::BonusScore), 30);
    EXPECT_EQ(ScoreVariableManager::GetValue(ScoreVariableKey::StarCriteria3), -1e9f);

    auto game = New<SampleGame>();
    auto mission = New<DestroyEntityMission>(New<NormalPiece>());
    mission->parameter.Goal = 30;
    game->missionTemplates[MissionIndex::DESTROY_ENTITY] = New<DestroyEntityMission>();
    auto level = New<SampleLevel>(*game, nullptr, 1);
    level->Load({"ab"}, 12, {mission});
    // Goal 30, point 2 and 12 moves: 30 * 2 / 12 = 5.
    EXPECT_EQ(MissionScoreManager::GetMissionScore(*level), 5);
    EXPECT_EQ(EntityScoreManager::GetEntityScore(level->Tiles()), 0);
}

}
