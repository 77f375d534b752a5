#include "tests/game/views/ShownLevel.h"
#include "tests/match3/view/SampleBoard.h"
#include "tests/ui_framework/ScreenTest.h"

#include "game/data/CurrentGameData.h"
#include "game/ui/EffectHandler.h"
#include "game/views/pieces/CustomNormalPieceView.h"
#include "game/views/pieces/CustomTileView.h"
#include "game/views/pieces/CustomViewFactory.h"
#include "game/views/pieces/EdgeDrawers.h"
#include "game/views/pieces/GameParametersManager.h"
#include "game/views/pieces/SpecialPieceViews.h"
#include "game/views/pieces/ViewServices.h"
#include "game/views/pieces/Zaffle3MoveStrategy.h"
#include "ui_framework/pools/Pool.h"

namespace Custom
{

using ViewPool = Q7NModule::VQPool::Pool;

/// The game's pieces on a plain board.
class PieceViewsTest : public ScreenTest
{
protected:
    PieceViewsTest()
        : ScreenTest({{"0/SampleBoard", View::SampleTemplates().at("0/SampleBoard")}, {"0/Mission", View::SampleTemplates().at("0/Mission")}})
    {
        Reports::Failed = [](const std::exception_ptr& failure, const std::source_location& where)
        {
            ADD_FAILURE() << Describe(failure, where);
        };
        EntityScoreManager::Load();
        built = Template::Named("SampleBoard")->Make(world);
        board = built->Get<View::SampleBoardView>();
    }
    ~PieceViewsTest() override
    {
        CurrentGameData::Reset();
        if (level) level->DestroySelf();
        built->DestroyNow();
        Reports::Failed = nullptr;
    }

    void Draw(const std::vector<std::string>& rows, bool isPlayed = false)
    {
        level = New<ShownLevel>(game, *board, 1);
        board->Initialize(*level);
        CurrentGameData::InitOnPlay(level, 1, LevelPlayMode::Normal).Start();
        level->Draw(rows);
        built->Get<View::SamplePlayer>()->level = level;
        if (isPlayed) level->StartGame();
        Step();
    }

    Tile& At(int x, int y) { return *level->GetTile(x, y); }
    template <class T = CustomEntityView> T& ViewOf(Tile& tile) { return dynamic_cast<T&>(*board->GetTileView(tile)->GetEntityView(*tile.Piece())); }
    static Node& Part(CustomEntityView& view, std::string_view path) { return *Ptr(view.GetNode().Find(path)); }
    static std::string SpriteAt(CustomEntityView& view, std::string_view path) { return Ptr(Part(view, path).Get<Image>())->GetSprite()->Name(); }

    /// One picture of many frames, cut around a place, from left to right and from the top down.
    void Film(const std::string& name, Vector2 center, Vector2 size, int frames, int every, int columns)
    {
        Picture film{int(size.x) * columns, int(size.y) * ((frames + columns - 1) / columns), {}};
        film.pixels.resize(size_t(film.width) * size_t(film.height));
        if (!Window::IsOpen()) ASSERT_TRUE(Window::Open({.width = 720, .height = 1280, .isOffscreen = true}));
        const Vector2 corner = Vector2(camera.WorldToScreen(center)) - size * 0.5f;
        for (int frame = 0; frame < frames; ++frame)
        {
            Window::Draw();
            const Picture shown = Window::Read();
            const int left = frame % columns * int(size.x), below = film.height - (frame / columns + 1) * int(size.y);
            for (int y = 2; y < int(size.y); ++y)
                for (int x = 2; x < int(size.x); ++x)
                    film.pixels[size_t(below + y) * size_t(film.width) + size_t(left + x)] =
                        shown.At(std::clamp(int(corner.x) + x, 0, shown.width - 1), std::clamp(int(corner.y) + y, 0, shown.height - 1));
            Step(every);
        }
        std::filesystem::create_directories("build/pictures");
        WriteFile("build/pictures/" + name + ".png", film.ToPng());
    }

    CustomGameInitializer game;
    Ref<Node> built;
    Weak<View::SampleBoardView> board;
    Ref<ShownLevel> level;
};

TEST_F(PieceViewsTest, EveryKindIsSeen)
{
    Draw({"abcdefab", "fbacdeca", "HVBFRXab", "dcS\"RBcd", "ea\"\"FHea", "abcdefab"});
    Step(20);
    Shoot("pieces_all");
    for (Tile* tile : level->Tiles())
        for (const Ref<Entity>& entity : tile->Entities().Snapshot()) EXPECT_TRUE(board->GetTileView(*tile)->GetEntityView(*entity)) << *entity;
    EXPECT_EQ(SpriteAt(ViewOf(At(0, 3)), "Body/Sprite"), "block_line_horizontal");
    EXPECT_EQ(SpriteAt(ViewOf(At(1, 3)), "Body/Sprite"), "block_line_vertical");
}

TEST_F(PieceViewsTest, AMoveIsSeenFromTheSwapToTheLanding)
{
    Draw({"++++++", "abcdea", "bcdeab", "cdfbcd", "deafac", "eabfbc", "abcdfb"}, true);
    for (int frame = 0; frame < 300 && level->GetCurrentStateIndex() != GameStateIndex::READY; ++frame) Step();
    const Ref<IInteraction> best = level->GetBestInteraction();
    ASSERT_TRUE(best);
    const std::vector<Tile*> tiles = best->InputTiles();
    const std::string before = level->Picture();
    ASSERT_TRUE(level->HandleUserInput(tiles));
    Film("pieces_move", board->GetCameraOffset().Position(), {480, 560}, 24, 3, 6);
    for (int frame = 0; frame < 900 && level->GetCurrentStateIndex() != GameStateIndex::READY; ++frame) Step();
    Step(60);
    EXPECT_NE(level->Picture(), before);
    for (Tile* tile : level->Tiles())
    {
        if (!tile->Piece() || tile->HasCreator()) continue;
        EXPECT_EQ(ViewOf(*tile).GetNode().LocalPosition(), Vector3()) << *tile;
        EXPECT_EQ(ViewOf(*tile).GetNode().Scale(), Vector3(1, 1, 1)) << *tile;
    }
}

}
