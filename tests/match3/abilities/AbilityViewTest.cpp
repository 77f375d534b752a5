/*
 * Sets off special pieces with a hammer while the view reports the ability's tiles in seven
 * different ways, from all at once to not at all. MoodyView gets its habit when it is made and its
 * level afterwards, and paces its reports by that level's clock. Once the level has settled, the
 * noted hits, the locks and the picture of the board must meet the same conditions whatever the
 * view did.
 */
#include "tests/Ground.h"
#include "tests/match3/abilities/SpecialLevel.h"
#include "tests/match3/InstantView.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace Gildrake
{

namespace
{

/// How a view can go about reporting the tiles of an ability.
enum class Habit { Early, Late, Backwards, Twice, Forgetful, Failing, Gone };

class MoodyView : public InstantView
{
public:
    explicit MoodyView(Habit habit) : habit(habit) {}
    Ptr<PlayGameController> level;

    Task<> OnPrepareAbility(Ability& ability, std::vector<Tile*> targetTiles, std::vector<Tile*> affectedTiles,
                            TileCallback onTileComplete) override
    {
        if (habit == Habit::Failing) throw std::runtime_error("no animation");
        if (habit == Habit::Backwards) std::ranges::reverse(affectedTiles);
        // Rounds down, so of five tiles two are reported and of a single tile none.
        if (habit == Habit::Forgetful) affectedTiles.resize(affectedTiles.size() / 2);
        if (habit == Habit::Gone)
        {
            Retire();
            // Unless the clock gets through this huge delay, the loop below is not reached and no
            // tile is reported.
            co_await level->GetClock().Delay(1e9);
        }
        for (Tile* tile : affectedTiles)
        {
            // Early reports all tiles without suspending. The others wait before each tile, so the
            // third one is reported after nine frames.
            if (habit != Habit::Early) co_await level->GetClock().Frames(3);
            onTileComplete(*tile);
            if (habit == Habit::Twice) onTileComplete(*tile);
        }
    }

private:
    Habit habit;
};

}

TEST(AbilityView, HoweverItReportsEveryTileIsHitOnceAndTheBoardSettles)
{
    const ExpectedFailure expected("no animation");
    for (Habit habit : {Habit::Early, Habit::Late, Habit::Backwards, Habit::Twice, Habit::Forgetful, Habit::Failing, Habit::Gone})
        for (char piece : {'B', 'V', 'X', 'F'})
        {
            SCOPED_TRACE(fmt::format("view {} and piece {}", int(habit), piece));
            auto game = New<SpecialGame>();
            auto view = New<MoodyView>(habit);
            auto level = New<SpecialLevel>(*game, *view, 1);
            // The level needs the view in its constructor, so the way back is set here, before
            // Begin can lead to a habit that waits on the clock.
            view->level = *level;
            ASSERT_TRUE(level->Begin({"++++++", "abcabc", "cdacda", "abcabc", "cdacda", "abcabc"}));

            Tile& tile = level->Put(2, 2, piece);
            auto hammer = New<HitOneTileAbility>(false, HitType::ABILITY);
            level->UseAbility(*hammer, {&tile});
            EXPECT_EQ(level->GetCurrentStateIndex(), GameStateIndex::PLAY);
            ASSERT_TRUE(level->Settle()) << level->Picture();

            // Counted per ability and tile, because the hammer and the piece it sets off may both
            // hit the same tile. Hits without an ability are left out.
            std::map<std::pair<Ability*, Tile*>, int> counts;
            for (const auto& hit : level->hits)
                if (hit.ability.Get()) EXPECT_EQ((++counts[{hit.ability.Get(), hit.tile}]), 1) << hit.tile->ToString();
            EXPECT_GT(counts.size(), 1u);
            for (const Tile* each : level->Tiles())
                EXPECT_FALSE(each->IsLocked() || each->IsLockedDrop() || each->IsLockedFlyAway()) << each->ToString();
            EXPECT_EQ(level->Picture().find('.'), std::string::npos) << level->Picture();
            level->DestroySelf();
        }
}

}
