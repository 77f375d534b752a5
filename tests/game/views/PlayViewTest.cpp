/*
 * Plays small drawn levels through the play page and checks what the view shows of them: moves,
 * banners, flyers, shaking, shuffling and the frame around the board. A test loads a level with
 * Enter or Begin, swipes or calls the view directly, waits with Until for a state of the game, and
 * ends with Leave. Film and Shoot take pictures on the way. Film also lets frames pass, with or
 * without pictures, so the checks that follow it depend on its numbers.
 */
#include "tests/game/play/PlayedLevelTest.h"

#include "game/boosters/characters/CharacterBoosterHandler.h"
#include "game/rules/definition/CustomGlobalSettings.h"
#include "game/ui/EffectHandler.h"
#include "game/views/effects/TextEffectHandler.h"
#include "game/views/pieces/SpecialPieceViews.h"
#include "game/views/play/CustomPlayGameView.h"

namespace Custom
{

namespace
{

// Swapping the b at (3, 2) with the r at (3, 1) turns the row prrbrry into prrrrry, five reds side
// by side. The row of creators is already in here, so this goes behind a header without one, not
// behind Head.
const std::string OneSwapFromFive = "+++++++\nrygbpry\nygbpryg\ngbpyrgb\nbprygbp\nprrbrry\nrygrpyg\nygbpryb\n";
// Ends with the row of creators, so the rows of a board can follow directly. With a goal of 999
// pieces no test wins by accident while it looks at something else.
const std::string Head = "moves 20\ncolors red yellow green blue purple\ngoal any 999\n+++++++\n";

/// What is seen of a level while it is played: with FILMS=1, films of its moments lie in build/pictures afterwards.
class PlayViewTest : public PlayedLevelTest
{
protected:
    // The cast is to a reference, so a page with another kind of view throws std::bad_cast here
    // instead of handing on a null.
    CustomPlayGameView& View() const { return dynamic_cast<CustomPlayGameView&>(Page().GameView()); }

    /// Not yet the player's turn.
    void Begin(const Ref<PlayPageParam>& level)
    {
        // Seeded before the page is made, so that what is drawn at random while the level loads is
        // the same in each run.
        Random::SetSeed(5);
        PageManager::Change<PlayPage>(level);
        // The order counts: the controller is asked for when there is a page, and the view when
        // there is a controller.
        ASSERT_TRUE(Until([this] { return PageManager::CurrentPage() && Page().Controller() && View().IsLoadCompleted(); }));
    }

    /// Small pictures of many frames, from left to right and from the top down, if FILMS=1 asks for them.
    void Film(const std::string& name, int frames, int every, int columns = 6, int share = 3)
    {
        // Without FILMS the same number of frames passes, so a test takes the same course either
        // way.
        if (!std::getenv("FILMS")) return Step(frames * every);
        if (!Window::IsOpen()) ASSERT_TRUE(Window::Open({.width = 720, .height = 1280, .isOffscreen = true}));
        // With a share of 3 a picture is 240 by 333. The rows are rounded up: 14 frames in 6
        // columns need (14 + 5) / 6 = 3 rows, the last one partly empty.
        const int width = 720 / share, height = 1000 / share, rows = (frames + columns - 1) / columns;
        Engine::Picture film{width * columns, height * rows, {}};
        film.pixels.resize(size_t(film.width) * size_t(film.height));
        for (int frame = 0; frame < frames; ++frame)
        {
            Window::Draw();
            const Engine::Picture shown = Window::Read();
            // Rows of pixels count from the bottom, so the first row of pictures gets the highest
            // offset. With 5 rows of 333 the film is 1665 high; frame 0 begins at 1332 and frame
            // 6, one row further down, at 999.
            const int left = frame % columns * width, below = film.height - (frame / columns + 1) * height;
            // Starting at 1 leaves a line of one pixel between the pictures. Each pixel stands for
            // share by share pixels of the window, whose lowest 280 rows are left out: 280 + 332 *
            // 3 = 1276 is still inside 1280.
            for (int y = 1; y < height; ++y)
                for (int x = 1; x < width; ++x)
                    film.pixels[size_t(below + y) * size_t(film.width) + size_t(left + x)] = shown.At(x * share, 280 + y * share);
            // Steps after the reading, so the first picture shows the moment at which Film was
            // called.
            Step(every);
        }
        std::filesystem::create_directories("build/pictures");
        WriteFile("build/pictures/" + name + ".png", film.ToPng());
    }

    /// All pieces stand in their places, in their size, and nothing else is on the board.
    void ExpectAtRest()
    {
        ASSERT_TRUE(Until([this] { return IsPlayersTurn(); })) << "the board does not come to rest";
        // The turn may come back before the last movements have run out, so they get 90 more
        // frames.
        Step(90);
        for (const Tile* tile : Game().PlayingTiles())
        {
            if (!tile->Piece() || !tile->Visible()) continue;
            const Ptr<View::EntityView> view = View().GetTileView(*tile)->GetEntityView(*tile->Piece());
            ASSERT_TRUE(view) << tile->ToString();
            EXPECT_LT(view->Transform().LocalPosition().Length(), 1e-3f) << tile->ToString();
            EXPECT_LT(Distance(view->Transform().Scale(), {1, 1, 1}), 1e-3f) << tile->ToString();
        }
        // Compared exactly: a shake has to put the board back where it was, not merely near it.
        EXPECT_EQ(Vector3(View().GetNode().LocalPosition()), CustomPlayGameView::GameViewOffset);
    }
};

// One board and one move on it. Where from and to are the same tile, the finger is put down and
// lifted on it, which is how the special pieces are set off alone.
struct Moment
{
    // Also the name of the test and of its film, so it must be unique and made of letters, digits
    // and underscores.
    const char* name;
    const char* rows; // below the creators
    // Tiles count from 0, columns from the left and rows from the bottom.
    int fromX, fromY, toX, toY;
    // Frames between two pictures. The test takes 30 of them, so 4 covers 120 frames and the 6 of
    // some rainbow moves 180.
    int every = 4;
};

// GoogleTest finds this through the namespace of Moment and prints the name instead of the raw
// bytes.
void PrintTo(const Moment& moment, std::ostream* out) { *out << moment.name; }

class Moments : public PlayViewTest, public testing::WithParamInterface<Moment>
{};

}

TEST_P(Moments, AreSeenAndLeaveTheBoardInOrder)
{
    const Moment& moment = GetParam();
    Enter(Level(Head + moment.rows));
    // A fatal failure inside a helper ends that helper but not the test, so the test has to stop
    // by itself before it swipes on a page that did not load.
    ASSERT_FALSE(HasFatalFailure());
    Swipe(At(moment.fromX, moment.fromY), At(moment.toX, moment.toY));
    Film(std::string("moment_") + moment.name, 30, moment.every);
    ExpectAtRest();
    Leave();
}

// The middle of the lowest row but two is (3, 2).
INSTANTIATE_TEST_SUITE_P(
    PlayView, Moments,
    testing::Values(Moment{"refused", "rygbpry\nygbpryg\ngbpyrgb\nbprygbp\npygbpry\nrygbpyg\nygbpryb\n", 3, 2, 4, 2, 2},
                    Moment{"match", "rygbpry\nygbpryg\ngbpyrgb\nbprygbp\nprrbrry\nrygrpyg\nygbpryb\n", 3, 2, 3, 1},
                    Moment{"line", "rygbpry\nygbpryg\ngbpyrgb\nbprygbp\npyg-pry\nrygbpyg\nygbpryb\n", 3, 2, 3, 2},
                    Moment{"bomb", "rygbpry\nygbpryg\ngbpyrgb\nbpr*gbp\npygbpry\nrygbpyg\nygbpryb\n", 3, 3, 3, 3},
                    Moment{"rocket", "rygbpry\nygbpryg\ngbpyrgb\nbprygbp\npyg^pry\nrygbpyg\nygbpryb\n", 3, 2, 3, 2},
                    Moment{"rainbow", "rygbpry\nygbpryg\ngbpyrgb\nbprygbp\npyg@pry\nrygbpyg\nygbpryb\n", 3, 2, 4, 2},
                    Moment{"line_line", "rygbpry\nygbpryg\ngbpyrgb\nbpr-|bp\npygbpry\nrygbpyg\nygbpryb\n", 3, 3, 4, 3},
                    Moment{"line_bomb", "rygbpry\nygbpryg\ngbpyrgb\nbpr-*bp\npygbpry\nrygbpyg\nygbpryb\n", 3, 3, 4, 3},
                    Moment{"bomb_bomb", "rygbpry\nygbpryg\ngbpyrgb\nbpr**bp\npygbpry\nrygbpyg\nygbpryb\n", 3, 3, 4, 3},
                    Moment{"rocket_rocket", "rygbpry\nygbpryg\ngbpyrgb\nbpr^^bp\npygbpry\nrygbpyg\nygbpryb\n", 3, 3, 4, 3},
                    Moment{"rocket_bomb", "rygbpry\nygbpryg\ngbpyrgb\nbpr^*bp\npygbpry\nrygbpyg\nygbpryb\n", 3, 3, 4, 3},
                    Moment{"rainbow_line", "rygbpry\nygbpryg\ngbpyrgb\nbpr@-bp\npygbpry\nrygbpyg\nygbpryb\n", 3, 3, 4, 3, 6},
                    Moment{"rainbow_bomb", "rygbpry\nygbpryg\ngbpyrgb\nbpr@*bp\npygbpry\nrygbpyg\nygbpryb\n", 3, 3, 4, 3, 6},
                    Moment{"rainbow_rocket", "rygbpry\nygbpryg\ngbpyrgb\nbpr@^bp\npygbpry\nrygbpyg\nygbpryb\n", 3, 3, 4, 3, 6},
                    Moment{"rainbow_rainbow", "rygbpry\nygbpryg\ngbpyrgb\nbpr@@bp\npygbpry\nrygbpyg\nygbpryb\n", 3, 3, 4, 3, 5}),
    [](const auto& test) { return test.param.name; });

TEST_F(PlayViewTest, TheBoardSlidesInAndTheLastMovesAreAnnounced)
{
    // Six moves, so that a single swipe brings the counter to 5, where the warning is expected.
    // Begin is used because the sliding in would be over once it is the player's turn.
    Begin(Level("moves 6\ncolors red yellow green blue purple\ngoal red 99\n" + OneSwapFromFive));
    EXPECT_EQ(View().GetNode().LocalPosition().x, 960);
    Film("opening", 18, 4);
    ASSERT_TRUE(Until([this] { return IsPlayersTurn(); }));
    EXPECT_EQ(View().GetNode().LocalPosition().x, 0);

    const Ptr<Node> warning = Page().GetNode().Find("Level/Screen/LastMoves");
    const Ptr<MoveLeftHolder> counter = Page().GetNode().GetBelow<MoveLeftHolder>();
    EXPECT_FALSE(warning->IsActive() || counter->IsWarning());
    Swipe(At(3, 2), At(3, 1));
    ASSERT_TRUE(Until([&] { return counter->GetText() == "5"; }));
    EXPECT_TRUE(warning->IsActive() && counter->IsWarning());
    Film("last_moves", 24, 6);
    ExpectAtRest();
    // The banner goes away by itself.
    EXPECT_FALSE(warning->IsActive());
    Leave();
}

TEST_F(PlayViewTest, WhatIsWonShinesInTheBonusTime)
{
    // The swipe lines up five reds where three are asked for, so the level is won with eight of
    // the nine moves unused.
    Enter(Level("moves 9\ncolors red yellow green blue purple\ngoal red 3\n" + OneSwapFromFive));
    Swipe(At(3, 2), At(3, 1));
    ASSERT_TRUE(Until([this] { return Game().GetCurrentStateIndex() == GameStateIndex::BONUS; }));
    Film("bonus", 48, 12, 8);
    ASSERT_TRUE(Until([] { return PopupUtility::CurrentPopup().As<ClearPopup>() && !PopupManager::IsChanging(); }));
    Shoot("clear");
    Leave();
}

TEST_F(PlayViewTest, AFlyerDoesNotHangOverTheBoardWhenTheBonusTimeIsSkipped)
{
    // The only move wins the level, and the ^ in the lowest left corner is left to fly in the
    // bonus time.
    Enter(Level(
        "moves 1\ncolors red yellow green blue purple\ngoal red 3\n+++++++\nrygbpry\nygbpryg\ngbpyrgb\nbprygbp\nprrbrry\nrygrpyg\n^gbpryb\n"));
    // Looked up afresh at each call, as the node may be gone after any frame. Null means that
    // nothing is flying.
    const auto flyer = [this]() -> Node*
    {
        for (const Ref<Node>& node : View().GetCameraOffset().Children())
            if (node->Get<CustomFlyAwayPieceView>()) return node.Get();
        return nullptr;
    };
    Swipe(At(3, 2), At(3, 1));
    ASSERT_TRUE(Until([&] { return Game().GetCurrentStateIndex() == GameStateIndex::BONUS && flyer(); }));
    const Vector3 start = flyer()->Position();
    // Waits until it is well on its way, so that the tap below interrupts a flight and not its
    // beginning.
    ASSERT_TRUE(Until([&] { return flyer() && Distance(flyer()->Position(), start) > 50; }));
    Finger::Tap({5, 5});
    Step(3);
    EXPECT_FALSE(flyer());
    ASSERT_TRUE(Until([] { return PopupUtility::CurrentPopup().As<ClearPopup>() && !PopupManager::IsChanging(); }));
    Leave();
}

TEST_F(PlayViewTest, APieceMayBeHitBeforeTheLightOfItsMoveArrives)
{
    Enter(Level("moves 9\ncolors red yellow green blue purple\ngoal red 3\n" + OneSwapFromFive));
    Swipe(At(3, 2), At(3, 1));
    ASSERT_TRUE(Until([this] { return Game().GetCurrentStateIndex() == GameStateIndex::BONUS; }));
    Tile& tile = *Game().GetTile(0, 0);
    // The Ref keeps the bomb alive after the tile has destroyed it, while the conversion may still
    // be using it.
    const Ref<Entity> bomb = Game().CreateEntity(EntityIndex::BOMB_PIECE);
    const Task<> shown = tile.Convert(Game(), bomb, true);
    EXPECT_TRUE(tile.DestroyEntity(*bomb));
    // The task has to come to its end although its piece is gone; whoever awaits it would
    // otherwise hang.
    EXPECT_TRUE(Until([&] { return shown.IsDone(); }));
    Leave();
}

TEST_F(PlayViewTest, ABoardWithoutMovesIsShuffled)
{
    // Each row is the one above moved by one, so equal colours lie on diagonals and a swap brings
    // at most two together.
    Begin(Level(Head + "rygbpry\nygbpryg\ngbprygb\nbprygbp\nprygbpr\nrygbpry\nygbpryg\n"));
    const std::string before = Picture();
    ASSERT_TRUE(Until([&] { return Picture() != before; })) << "the pieces stay where they are";
    Film("shuffle", 30, 4);
    ExpectAtRest();
    EXPECT_TRUE(Game().GetBestInteraction());
    Leave();
}

TEST_F(PlayViewTest, CombosAndMoreMovesAreCheered)
{
    Enter(Level(Head + "rygbpry\nygbpryg\ngbpyrgb\nbprygbp\npygbpry\nrygbpyg\nygbpryb\n"));
    // The numbers lie at the borders: 6 and 10 are the ends of one word's range, and 5 and 11
    // already belong to its neighbours.
    for (const auto& [combo, word] : {std::pair(5, "txt_Sweet"), {6, "txt_Bravo"}, {10, "txt_Bravo"}, {11, "txt_Fantastic"}})
    {
        const Task<> shown = View().OnShowCombo(combo);
        const Ptr<TextEffectHandler> banner = Page().GetNode().GetBelow<TextEffectHandler>();
        EXPECT_TRUE(Ptr(banner->GetNode().GetBelow<Image>())->GetSprite()->Name().starts_with(word)) << combo;
        Step(55);
        EXPECT_FALSE(shown.IsDone());
        // The banner must be gone too, or the next round would find the old one and read the wrong
        // word.
        ASSERT_TRUE(Until([&] { return shown.IsDone() && !Page().GetNode().GetBelow<TextEffectHandler>(); }));
    }
    View().OnShowCombo(11).Start();
    View().AddMoveAsync(Game(), 3).Start();
    Film("combo", 24, 5);
    // The 20 moves of Head and the 3 just added.
    EXPECT_EQ(Game().AllowedMove(), 23);
    View().OnContinueGame(5).Start();
    Step(60);
    // The airplane is there 60 frames after the start and has to be gone after the 14 * 6 = 84
    // frames of the film.
    EXPECT_TRUE(Page().GetNode().FindBelow("ContinueAirplane"));
    Film("continue", 14, 6);
    EXPECT_FALSE(Page().GetNode().FindBelow("ContinueAirplane"));
    View().ShowIceCreamFlood().Start();
    Film("flood", 12, 10);
    Leave();
}

TEST_F(PlayViewTest, TheBarsKeepTheirPlacesWhenTheWindowChanges)
{
    Enter(Level(
        "moves 20\ncolors red yellow green blue purple\ngoal any 999\n+++++++++\nrygbpryg-\nygb|rygbp\ngbpyrg*pr\nbpr^gbpry\npygbp@ygb\n"));
    Shoot("specials");
    const Ptr<Node> top = Page().GetNode().Find("Level/Screen/Top");
    Screen::SetSize({400, 1280});
    Step(2);
    // Taken after the bars have followed the narrow window. The shake has to end here, not at the
    // place they had in the wide one.
    const Vector3 place = top->Position();
    View().ShakeBoardAndUI();
    Step(40);
    EXPECT_LT(Distance(top->Position(), place), 0.01f);
    // The size of the screen outlives the test, so it is put back for the next one.
    Screen::SetSize({720, 1280});
    Leave();
}

TEST_F(PlayViewTest, WhatBurstsWithAThudShakesTheBoard)
{
    Enter(Level(Head + "rygbpry\nygbpryg\ngbpyrgb\nbprygbp\npygbpry\nrygbpyg\nygbpryb\n"));
    for (const char* effect : {"CustomFixedResistanceCrush", "CarouselRectEntityCrush", "LineBomb", "LineBomb"}) // the last from the pool
    {
        EffectHandler::CreateEffect(effect, View().GetNode().Position());
        Step(5);
        EXPECT_NE(Vector3(View().GetNode().LocalPosition()), CustomPlayGameView::GameViewOffset) << effect;
        Step(90);
        EXPECT_EQ(Vector3(View().GetNode().LocalPosition()), CustomPlayGameView::GameViewOffset) << effect;
    }
    Leave();
}

TEST_F(PlayViewTest, TheCharactersGaugeCountsWhatHeCollects)
{
    Enter(Level(Head + "rygbpry\nygbpryg\ngbpyrgb\nbprygbp\npygbpry\nrygbpyg\nygbpryb\n", 1));
    const Ptr<CharacterBoosterHandler> handler = Page().GetNode().GetBelow<CharacterBoosterHandler>();
    EXPECT_FALSE(handler->GetNode().GetBelow<GaugeWithText>()) << "he has no gauge yet";

    handler->LoadBySetting(*CustomBoosterGlobalSetting::GetDefault(CustomCharacterBoosterIndex::Blue), 10, 10);
    const auto& gauge = *Ptr(handler->GetNode().GetBelow<GaugeWithText>());
    // The gauge shows what is collected, not what is left: of 10, 9 left means 1 and 7 left means
    // 3. The repeated 9 must not count twice.
    for (const auto& [left, collected] : {std::pair(9, 1), {9, 1}, {7, 3}})
    {
        handler->UpdateGauge(left, false);
        EXPECT_EQ(gauge.PrevValue(), collected);
    }
    Step(40);
    handler->SetAnimation(CharacterBoosterHandler::AnimationType::Special);
    EXPECT_EQ(Ptr(handler->GetNode().FindBelow("MarshmallowBlue"))->Get<Animation>()->State(), "special");
    Shoot("character");
    Leave();
}

TEST_F(PlayViewTest, TheFrameFollowsTheBoardsShape)
{
    struct Board
    {
        const char* rows;
        // Expected number of frame pieces; 0 means that the board is photographed and not counted.
        int pieces;
    };
    // The full square needs 4 + 24 = 28 pieces, and a hole in its middle 4 more. The third board
    // has cut corners and a wide hole.
    const Board boards[] = {{"rygbpry\nygbpryg\ngbpyrgb\nbprygbp\npygbpry\nrygbpyg\nygbpryb\n", 4 + 4 * 6},
                            {"rygbpry\nygbpryg\ngbpyrgb\nbpr#gbp\npygbpry\nrygbpyg\nygbpryb\n", 4 + 4 * 6 + 4},
                            {"##gbp##\n#gbpry#\ngbpyrgb\nbp###bp\npygbpry\n#ygbpy#\n##bpr##\n", 0}};
    for (const Board& board : boards)
    {
        Enter(Level(Head + board.rows));
        const int count = Ptr(View().GetNode().Get<BoardBounds>())->Count();
        if (board.pieces) EXPECT_EQ(count, board.pieces) << board.rows;
        else Shoot("frame");
        Leave();
    }
}

}
