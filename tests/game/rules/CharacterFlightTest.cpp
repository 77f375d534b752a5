/*
 * Follows a thrown line piece frame by frame on a screen with a board view. The test builds the
 * board, ties a level to it, runs the ability and then moves screen and level on together. The
 * piece belongs to its tile as soon as the ability runs, while tile and screen stay locked until
 * it lands.
 */
#include "game/boosters/characters/CharacterBooster.h"
#include "tests/match3/view/SampleBoard.h"
#include "tests/ui_framework/ScreenTest.h"
#include "ui_framework/input_locks/ScreenLock.h"
#include "ui_framework/pools/Pool.h"

using namespace Engine;

namespace Custom
{

using Gildrake::View::SampleBoardView;

class CharacterFlight : public ScreenTest
{
protected:
    CharacterFlight() : ScreenTest(Templates()) {}

    // Static, because it supplies the argument of the base class before the fixture itself exists.
    // The two effects are bare nodes with an EffectHandler, enough for the pool to hand out and
    // the test to find.
    static std::map<std::string, std::string, std::less<>> Templates()
    {
        auto templates = Gildrake::View::SampleTemplates();
        for (const char* effect : {"ReadyBoosterAppear", "MissionGet"})
            templates[std::string("0/") + effect] = fmt::format("<node name='{}'><EffectHandler/></node>", effect);
        return templates;
    }

    Ref<Gildrake::View::ShownGame> game = New<Gildrake::View::ShownGame>();
};

/// A booster comes in an arc from the character, and is part of the board when it lands, with a burst of light there.
TEST_F(CharacterFlight, EndsOnTheBoard)
{
    const Ref<Node> built = Template::Named("SampleBoard")->Make(world);
    const Ptr<SampleBoardView> board = built->Get<SampleBoardView>();
    auto level = New<SampleLevel>(*game, *board, 1);
    board->Initialize(*level);
    level->Load({"abcab", "cdacd", "abcab"});

    auto ability = New<CustomCharacterBoosterAbility>(std::vector<Ref<Entity>>{New<LinePiece>(ColorIndex::NO_COLOR)});
    const Task<> thrown = ability->Run(*level, {});
    const auto target = std::ranges::find_if(level->Tiles(), [](const Tile* tile) { return tile->HasEntity(EntityIndex::LINE_PIECE); });
    ASSERT_NE(target, level->Tiles().end());
    // Both the screen and the level need their step in each frame of a sixtieth of a second; 0.6
    // seconds are about 36 frames.
    const auto wait = [&](float seconds)
    {
        for (float passed = 0; passed < seconds; passed += 1 / 60.f)
        {
            Step();
            level->Update();
        }
    };
    // Still in flight after 0.6 seconds, landed by 0.9.
    wait(0.6f);
    EXPECT_TRUE((*target)->IsLocked());
    EXPECT_TRUE(Q7NModule::Core::ScreenLock::IsLock());
    wait(0.3f);
    EXPECT_FALSE((*target)->IsLocked());
    EXPECT_FALSE(Q7NModule::Core::ScreenLock::IsLock());
    EXPECT_TRUE(thrown.IsDone());
    const Ptr<Gildrake::View::TileView> landed = board->GetTileView(**target);
    EXPECT_TRUE(landed->GetEntityView(*(*target)->Piece()));
    for (const char* effect : {"ReadyBoosterAppear", "MissionGet"})
    {
        const std::vector<Node*> shown = Q7NModule::VQPool::Pool::GetUsingItems(effect);
        ASSERT_EQ(shown.size(), 1u) << effect;
        EXPECT_LT((shown[0]->Position() - landed->GetNode().Position()).Length(), 1) << effect;
    }

    // The level was given the board as its view, so it goes first.
    level->DestroySelf();
    built->DestroyNow();
}

}
