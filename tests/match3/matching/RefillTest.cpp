/*
 * Checks which colours and pieces come to refill a board: the weighted draw, the colour
 * strategies, and the creator that picks a special kind. The fixture's level has a settable
 * cascading rate, and its Colors helper draws many times from one creator and returns the distinct
 * letters, so most colour tests compare sets of possible colours and not single draws. What is
 * logged meanwhile is gathered in notes.
 */
#include "match3/matching/ColorCalculator.h"
#include "match3/matching/InteractionHelper.h"
#include "match3/matching/ProbabilityCounter.h"
#include "match3/model/EditorLogger.h"
#include "match3/model/SpawnPieceGlobalSetting.h"
#include "tests/match3/SpecialGame.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace Gildrake
{

TEST(ProbabilityCounter, DrawsByWeightAndOnceForEachValue)
{
    GildrakeRandom random(1, true, false);
    // Of 6000 draws a should get 3/6, so 3000, and b 1/6, so 1000; the weights 0 and -5 add
    // nothing to the total of 6, and their values cannot be drawn.
    ProbabilityCounter<char> counter(random, {{3, 'a'}, {0, 'x'}, {1, 'b'}, {-5, 'y'}, {2, 'c'}});
    std::map<char, int> drawn;
    for (int i = 0; i < 6000; ++i) ++drawn[counter.Get()];
    EXPECT_NEAR(drawn['a'], 3000, 200);
    EXPECT_NEAR(drawn['b'], 1000, 200);
    EXPECT_EQ(drawn['a'] + drawn['b'] + drawn['c'], 6000);

    std::vector<char> all;
    // This draws the values until none is left, one random number for each: 6000 + 3 = 6003.
    counter.GetAllProbabilities(all);
    EXPECT_EQ(random.ReferenceCount(), 6003);
    std::ranges::sort(all);
    EXPECT_EQ(std::string(all.begin(), all.end()), "abc");
    EXPECT_FALSE(counter.IsValid());
    // The failing draw still takes a number, which makes 6004.
    EXPECT_THROW(counter.Get(), std::logic_error);
    EXPECT_EQ(random.ReferenceCount(), 6004);
    // The weights add up to 4,000,000,000, more than a signed 32-bit int holds.
    EXPECT_THROW((ProbabilityCounter<char>(random, {{2000000000, 'a'}, {2000000000, 'b'}})), std::overflow_error);
}

/// Steers how often refills match.
class SteeredLevel : public SampleLevel
{
public:
    int cascadingRate = 50;
    using SampleLevel::SampleLevel;
    // A copy made through the base class has to stay a SteeredLevel, or it would lose the rate set
    // here.
    Ref<PlayGameController> Copy() const override { return New<SteeredLevel>(*this); }
    int GetCascadingRate() override { return cascadingRate; }
};

class Refill : public testing::Test
{
protected:
    Ref<SampleGame> game = New<SampleGame>(4);
    Ref<SteeredLevel> level = New<SteeredLevel>(*game, nullptr, 1);
    std::vector<std::string> notes;

    void SetUp() override
    {
        // The sink is static and its lambda captures this fixture, so TearDown has to take it away
        // before the fixture goes.
        EditorLogger::Sink = [this](EditorLogger::Level, std::string_view note) { notes.emplace_back(note); };
    }
    void TearDown() override { EditorLogger::Sink = nullptr; }

    // The position in the list is the colour index: {0, 5, 0, 5} allows b and d.
    void SetWeights(std::vector<int> weights)
    {
        level->GetGlobalSetting<NormalPieceGlobalSetting>(GlobalSettingIndex::NORMAL_PIECE)->SetProbabilities(std::move(weights));
    }

    /// The colours that come for the column x, as letters.
    std::string Colors(ICreatorColorStrategy& strategy, int x, int count = 200)
    {
        // A set drops repeats and sorts, so the result compares directly with a text such as
        // "bcd"; 200 draws make it very unlikely that a possible colour is missed.
        std::set<char> colors;
        for (int i = 0; i < count; ++i)
            colors.insert(char(
                'a' + strategy.CalculateRandomColor(*level, level->GetTile(x, level->Height() - 1), *level->GetTile(x, level->Height() - 2))
                          .Value()));
        return {colors.begin(), colors.end()};
    }
};

TEST_F(Refill, ColorsComeByTheLevelsWeights)
{
    level->Load({"+", "a"});
    SetWeights({0, 5, 0, 5});
    const ColorIndex b(1), d(3);
    for (int i = 0; i < 50; ++i)
    {
        EXPECT_EQ(ColorCalculator::CalculateRandomColor(*level, std::array{b}), d);
        const ColorIndex any = ColorCalculator::CalculateRandomColor(*level, std::array{b, d}); // excluding all excludes none
        EXPECT_TRUE(any == b || any == d);
    }
    SetWeights({0, 0, 0, 0});
    EXPECT_EQ(ColorCalculator::CalculateRandomColor(*level), ColorIndex::NONE);
}

TEST_F(Refill, TheCascadingRateSteersWhatMatchesWhereThePieceComesToRest)
{
    // In the middle a piece will lie on a c, between two a's on its left and a b and a d on its right.
    level->Load({"+++++", ".....", "aa.bd", "ddcca"});
    CascadingCreatorColorStrategy strategy;
    // 0 lets through only what does not match, 100 only what does, and 50 mixes both; -1 and 150
    // lie outside that range and leave the choice unsteered.
    const struct
    {
        int rate;
        const char* colors;
    } cases[] = {{0, "bcd"}, {100, "a"}, {50, "abcd"}, {-1, "abcd"}, {150, "abcd"}};
    for (const auto& [rate, colors] : cases)
    {
        level->cascadingRate = rate;
        EXPECT_EQ(Colors(strategy, 2), colors) << rate;
    }

    // The pieces on the way count as if they had landed.
    level->cascadingRate = 100;
    // The c in the middle falls one row onto the d, so the new piece rests between the two a's.
    // Were the c counted where it is drawn, the piece would rest between the upper d's.
    level->Load({"+++", "...", "d.d", "aca", "b.b", "bdb"});
    EXPECT_EQ(Colors(strategy, 1), "a");
    level->Load({"+", ".", "c", ".", "c"});
    EXPECT_EQ(Colors(strategy, 0), "c");

    level->Load({"+++", "...", "abc", "bcd"});
    notes.clear();
    EXPECT_EQ(Colors(strategy, 1), "abcd"); // nothing would match
    EXPECT_EQ(notes.at(0), "All Color is Excluded");
}

TEST_F(Refill, AGameWithoutAStrategyHasTheSteeredOne)
{
    // With no strategy set the cascading rate still counts: at 100 the gap between two a's gets an
    // a each time.
    game->creatorColors = nullptr;
    level->cascadingRate = 100;
    level->Load({"+++", "a.a"});
    Tile& source = *level->GetTile(1, 1);
    for (int i = 0; i < 20; ++i)
        EXPECT_EQ(source.GetEntity<DefaultCreator>()->CreateEntity(*level, source, *level->GetTile(1, 0), true)->GetColor(), ColorIndex(0));
}

TEST_F(Refill, CreatorsMayRepeatThemselves)
{
    level->Load({"+", ".", "a"});
    level->cascadingRate = -1;
    auto strategy = New<SameCreatorColorStrategy>(*level, 3, 1000.0f, 400.0f);
    ICreatorColorStrategy& colors = *strategy;
    auto next = [&] { return colors.CalculateRandomColor(*level, level->GetTile(0, 2), *level->GetTile(0, 1)); };

    EXPECT_EQ(strategy->Multiplier(), 0);
    const ColorIndex first = next();
    EXPECT_NE(next(), first); // no turn has begun: a boost of nothing

    strategy->ResetPreviousColorInfos();
    // The event gives the multiplier its full value, so the colour drawn next outweighs the others
    // in the draws that follow.
    level->GetSubjectManager().Send(&IPlayGameStartNewTurnEvent::OnStartNewTurn, *level);
    const ColorIndex repeated = next();
    EXPECT_EQ(next(), repeated);
    EXPECT_EQ(next(), repeated);
    // Each cascade takes 400 from the 1000 the turn began with: 600, then 200, then -200, which is
    // held at 1.
    level->OnCascade(3);
    EXPECT_EQ(strategy->Multiplier(), 600);
    level->OnCascade(3);
    level->OnCascade(3);
    EXPECT_EQ(strategy->Multiplier(), 1);
}

TEST_F(Refill, ABoardWithoutMovesGetsOneFromTheNextPiece)
{
    game->creatorColors = New<MinimizeShuffleCreatorColorStrategy>();
    level->Load({"+++", "b.c", "dad", "acb"});
    ASSERT_TRUE(level->Moves().empty());
    // A d, for instance, lies above the a in the row d, a, d, and swapping the two makes three
    // d's.
    for (char color : Colors(*game->creatorColors, 1, 20))
    {
        level->GetTile(1, 2)->AddOrUpdateEntity(New<NormalPiece>(ColorIndex(color - 'a')));
        EXPECT_FALSE(level->Moves().empty()) << level->Picture();
        level->GetTile(1, 2)->RemoveEntity(Layer::PIECE);
    }
}

TEST_F(Refill, RandomPiecesGetColorsThatDoNotMatchYet)
{
    for (const Ref<IRandomColorCalculator>& calculator : {Ref<IRandomColorCalculator>(New<Match3NoCloneRandomColorCalculator>()),
                                                          Ref<IRandomColorCalculator>(New<Match3RandomColorCalculator>())})
    {
        game->randomColors = calculator;
        level->Load(std::vector<std::string>(8, "????????"));
        EXPECT_EQ(level->Picture().find('?'), std::string::npos);
        EXPECT_FALSE(game->strategy->IsUnstable(*level, {}));
        EXPECT_FALSE(level->Moves().empty());
    }
    game->randomColors = New<ZeroRandomColorCalculator>();
    level->Load({"??"});
    EXPECT_EQ(level->Picture(), "??\n");

    game->randomColors = New<Match3NoCloneRandomColorCalculator>();
    level->Load({"ab?"}); // there cannot be a move
    // The single note also shows that filling the 8 by 8 boards logged nothing.
    EXPECT_EQ(notes, std::vector<std::string>{"Cannot Found Matchable Color Combination"});
}

/// Spawns when it is told to.
class SwitchedSpawn : public SpawnPieceGlobalSetting
{
    GLOBAL_SETTING(SwitchedSpawn)

public:
    // Static, so all settings of this class share these two and a test has to set them before
    // relying on them.
    static inline std::set<EntityIndex> ready;
    static inline int asked;

    using SpawnPieceGlobalSetting::SpawnPieceGlobalSetting;
    bool CanSpawn(IPlayGameController&) override
    {
        ++asked;
        return ready.contains(parameter.creatorEntity->Index());
    }
    Ref<Entity> Spawn(IPlayGameController& controller) override { return controller.CreateEntity(parameter.creatorEntity->Index()); }
};

TEST(Creator, MakesTheFirstSelectedKindThatIsDue)
{
    auto game = New<SpecialGame>();
    game->creatorEntities = {{"line", New<LinePiece>(), 2, ""},
                             {"bomb", New<BombPiece>(), 1, ""},
                             {"cross", New<CrossPiece>(), 3, ""},
                             {"retired", New<RainbowPiece>(), -1, ""}};
    for (const CreatorDetail& detail : game->creatorEntities) game->globalSettings.push_back(New<SwitchedSpawn>(*game, detail.entity));
    game->Add(New<DefaultCreator>(game->creatorEntities));
    auto level = New<SampleLevel>(*game, nullptr, 1);
    level->Load({"+", "."});
    Tile &source = *level->GetTile(0, 1), &below = *level->GetTile(0, 0);
    auto& creator = *source.GetEntity<DefaultCreator>();
    auto next = [&](bool canSpawn = true) { return creator.CreateEntity(*level, source, below, canSpawn)->Index(); };

    SwitchedSpawn::ready = {EntityIndex::LINE_PIECE, EntityIndex::BOMB_PIECE, EntityIndex::CROSS_PIECE};
    EXPECT_EQ(next(), EntityIndex::NORMAL_PIECE); // nothing is selected
    EXPECT_EQ(creator.parameter.creatorSelections.size(), 3u);

    // The new selection names the retired rainbow piece but not the cross, so after
    // OnCreateAfterLoad only line and bomb can be made.
    creator.parameter.creatorSelections = {{New<RainbowPiece>(), true}, {New<LinePiece>(), true}, {New<BombPiece>(), true}};
    creator.OnCreateAfterLoad(*level, source);
    EXPECT_TRUE(creator.IsSelected(*New<LinePiece>()) && creator.CanCreateEntity(*New<BombPiece>()));
    EXPECT_FALSE(creator.IsSelected(*New<CrossPiece>()) || creator.CanCreateEntity(*New<RainbowPiece>()));

    SwitchedSpawn::asked = 0;
    EXPECT_EQ(next(), EntityIndex::BOMB_PIECE);
    // The bomb has the lowest number and is due, so no other kind is asked.
    EXPECT_EQ(SwitchedSpawn::asked, 1);
    EXPECT_EQ(next(false), EntityIndex::NORMAL_PIECE);
    SwitchedSpawn::ready.erase(EntityIndex::BOMB_PIECE);
    EXPECT_EQ(next(), EntityIndex::LINE_PIECE);
    SwitchedSpawn::ready.clear();
    EXPECT_EQ(next(), EntityIndex::NORMAL_PIECE);

    // The selection has to survive cloning, or the clone's creator would make an ordinary piece
    // here.
    auto copy = level->Clone();
    SwitchedSpawn::ready = {EntityIndex::LINE_PIECE};
    EXPECT_EQ(
        copy->GetTile(0, 1)->GetEntity<DefaultCreator>()->CreateEntity(*copy, *copy->GetTile(0, 1), *copy->GetTile(0, 0), true)->Index(),
        EntityIndex::LINE_PIECE);
}

}
