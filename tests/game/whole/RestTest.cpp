// Plays levels with hasty fingers, and looks between the moves at whether the board shows what stands on it: each view on its tile and in
// its size, and none besides.
//
//     LEVELS=1-300 REST_SEED=7 build/soak/whole --gtest_filter='Rest.*'

#include "match3/view/MissionView.h"
#include "tests/game/play/PlayedLevelTest.h"

#include <random>

namespace Custom
{

namespace
{

// Plays each level with the best moves the game itself suggests, throws random disturbances in
// between, and compares tiles and views once the board is at rest. All choices of the fingers come
// from one generator that is seeded anew for each level.
class Rest : public PlayedLevelTest
{
protected:
    // Both ends can be drawn, so Between(0, 6) gives one of seven numbers. The most must not be
    // below the least, or the remainder may be taken by zero.
    int Between(int least, int most) { return least + int(dice() % unsigned(most - least + 1)); }

    // An open popup counts as the end too, since it would catch the next touches.
    bool IsOver() const { return Page().IsGameEnd() || !PopupUtility::IsNoPopup(); }

    /// Now and then a finger goes down in the corner, and no hint comes.
    static void LetItRest()
    {
        for (int i = 0; i < 5; ++i)
        {
            Finger::Tap({2, 2});
            Step(23);
        }
    }

    void Disturb()
    {
        // Three lots in ten change speed, pause or width, and the other seven swipe. Speed runs
        // from 0.5 to 3 and, like the width, stays changed after the return.
        const int lot = Between(0, 9);
        if (lot == 0) Frame.TimeScale = 0.5f * float(Between(1, 6));
        else if (lot == 1) Scenes::Pause(true), Scenes::Pause(false);
        else if (lot == 2) Screen::SetSize({float(Between(400, 1200)), 1280});
        else // another move while pieces still fall
        {
            const auto& tiles = Game().PlayingTiles();
            const Tile& from = *tiles[size_t(Between(0, int(tiles.size()) - 1))];
            const auto beside = from.AdjacentTiles();
            if (!beside.empty()) Swipe(from, *beside[size_t(Between(0, int(beside.size()) - 1))]);
        }
    }

    void PlayAndLook()
    {
        // A failed ASSERT in Look leaves only Look, so the loop has to ask for fatal failures
        // itself.
        for (int turn = 0; turn < 40 && !IsOver() && !HasFatalFailure(); ++turn)
        {
            const Ref<IInteraction> best = Game().GetBestInteraction();
            if (!best) return;
            Touch(best->InputTiles());
            for (int i = Between(0, 6); i > 0 && !IsOver(); --i)
            {
                Step(Between(1, 40));
                if (!IsOver()) Disturb();
            }
            // The last disturbance may have left another speed, and the wait for rest should not
            // depend on it.
            Frame.TimeScale = 1;
            ASSERT_TRUE(Until([this] { return IsOver() || IsPlayersTurn(); })) << "the board does not come to rest";
            // Two turns in three go on without a look, so that moves also follow each other
            // without the pause of a rest.
            if (IsOver() || Between(1, 3) > 1) continue; // the next move follows at once
            LetItRest();
            if (!IsOver() && IsPlayersTurn()) Look(turn);
        }
    }

    void Look(int turn) const
    {
        SCOPED_TRACE(fmt::format("after move {}", turn + 1));
        // Holds the views of hidden tiles as well, because the search for leftovers at the end
        // would otherwise report them.
        std::set<const View::EntityView*> listed;
        for (const Weak<View::TileView>& tileView : Page().GameView().TileViews())
        {
            const Tile& tile = *tileView->GetTile();
            for (const Weak<View::EntityView>& view : tileView->EntityViews())
            {
                ASSERT_TRUE(view) << tile.ToString();
                listed.insert(view.IfAlive());
                EXPECT_TRUE(view->GetEntity() && tile.HasEntity(*view->GetEntity())) << view->GetNode().Path() << " shows what has left";
            }
            if (!tile.Visible() || !Game().IsInsideCurrentCamera(tile)) continue;
            for (const Ref<Entity>& entity : tile.Entities().Snapshot())
            {
                const Ptr<View::EntityView> view = tileView->GetEntityView(*entity);
                const std::string what = fmt::format("{} on ({}, {})", *entity, tile.X(), tile.Y());
                ASSERT_TRUE(view) << what << " is not shown";
                const IRect* const rect = entity->As<IRect>();
                // A piece that covers several tiles needs a view on each, but only the one on its
                // root tile has to match in place and size.
                if (rect && !rect->IsRootTile(tile)) continue;
                const Node& node = view->GetNode();
                const Vector3 size = node.Scale();
                EXPECT_TRUE(node.IsActive() && node.Parent() == &tileView->DisplayParent()) << what << " is " << node.Path();
                EXPECT_LT(node.LocalPosition().Length(), 0.01f) << what;
                // The sign is dropped, so a mirrored view with scale (-1, 1) passes, while (0.9,
                // 1) is off by 0.1 and fails.
                EXPECT_LT(Distance({std::abs(size.x), std::abs(size.y), 1}, {1, 1, 1}), 0.01f) << what << " has another size";
            }
        }
        // Now the other way round, from the views in use to the tiles. The search above starts at
        // the parent, so that a view does not excuse itself.
        for (const Node* item : Q7NModule::VQPool::Pool::GetUsingItems<View::EntityView>())
            EXPECT_TRUE(listed.contains(item->Get<View::EntityView>()) || item->GetAbove<View::MissionView>() ||
                        item->Parent()->GetAbove<View::EntityView>())
                << item->Path() << " was left behind";
    }

    std::mt19937 dice;
};

TEST_F(Rest, TheBoardShowsWhatStandsOnIt)
{
    int first = 125, last = 127;
    // A single number replaces only the first level: LEVELS=126 plays 126 and 127.
    if (const char* levels = std::getenv("LEVELS")) std::sscanf(levels, "%d-%d", &first, &last);
    const int seed = std::getenv("REST_SEED") ? std::atoi(std::getenv("REST_SEED")) : 1;
    for (int number = first; number <= last; ++number)
    {
        SCOPED_TRACE(fmt::format("level {}", number));
        // Seed 7 and level 12 give 7012 for fingers and game alike, whichever levels came before,
        // so a failing level can be repeated alone.
        dice.seed(unsigned(seed * 1000 + number));
        Enter(PlayPageParam::OfLevel(number), uint64_t(seed * 1000 + number));
        if (!HasFatalFailure()) PlayAndLook();
        // Size and speed outlast the level, and play may have stopped right after a disturbance.
        Screen::SetSize({720, 1280});
        Frame.TimeScale = 1;
        if (std::getenv("WAITS"))
            fmt::print("LEAVE {} popup {} changing {}\n", number,
                       PopupUtility::CurrentPopup() ? PopupUtility::CurrentPopup()->GetName() : "-", PopupManager::IsChanging());
        PageManager::Clear();
        PopupUtility::CloseAll();
        // Gives page and popups time to hand back their nodes before whatever is still in use
        // counts as a failure.
        Step(120);
        for (const Node* left : Q7NModule::VQPool::Pool::GetUsingItems()) ADD_FAILURE() << left->Path() << " stayed behind";
    }
}

}

}
