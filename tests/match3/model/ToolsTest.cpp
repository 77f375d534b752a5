/*
 * Checks the helpers around the board rather than play itself: object pools, seeded shuffling,
 * roads followed from tile to tile, entity counts, and the level editor's resizing and modifiers.
 * The editor tests share a fixture in which Make fills a board with numbered pieces below a row of
 * creators and Draw turns a board into text to compare. Resize hands its result back as a
 * controller, and the tests read that one instead of the editor they passed in.
 */
#include "match3/model/CameraGlobalSetting.h"
#include "match3/model/EntityCalculator.h"
#include "match3/model/LevelUtility.h"
#include "match3/model/parameters/ColorAndPathParameters.h"
#include "match3/model/PathExtension.h"
#include "match3/model/Pool.h"
#include "match3/model/Shuffle.h"
#include "match3/model/TileModifiers.h"
#include "match3/play/EditGameController.h"
#include "tests/match3/model/TestController.h"

#include <gmock/gmock.h>

using namespace Engine;

using namespace Gildrake;
using testing::ElementsAre;
using testing::IsEmpty;

namespace
{

// ---- pools

class PooledThing : public Poolable
{
public:
    std::string calls;
    void OnPrepared() override
    {
        Poolable::OnPrepared();
        calls += 'p';
    }
    void OnAbandoned() override
    {
        Poolable::OnAbandoned();
        calls += 'a';
    }
};

TEST(PoolTest, ThingsComeBackWhenTheyAreDropped)
{
    PoolOf<PooledThing>& pool = PoolHelper::GetPool<PooledThing>();
    Ref<PooledThing> thing = PoolHelper::Get<PooledThing>();
    PooledThing* const same = thing.Get();
    EXPECT_EQ(thing->calls, "p");
    // Dropping the last reference sends the object back to its pool instead of deleting it, so the
    // next Get() returns the same address, and calls has recorded prepared, abandoned, prepared.
    thing = nullptr;
    EXPECT_EQ(pool.Count(), 1);
    thing = pool.Get();
    EXPECT_EQ(thing.Get(), same);
    EXPECT_EQ(thing->calls, "pap");
    // Disposing of it twice hands it back once; a second entry in the pool would give one object
    // to two owners.
    thing->Dispose();
    thing->Dispose();
    EXPECT_EQ(pool.Count(), 1);
    thing = nullptr;

    // Reserve fills the pool up to a size and does not shrink it, so 2 after 3 changes nothing.
    // WarmUp adds to what is there, 3 + 2 = 5, and treats a negative number as nothing.
    pool.Reserve(3);
    pool.Reserve(2);
    EXPECT_EQ(pool.Count(), 3);
    pool.WarmUp(2);
    pool.WarmUp(-1);
    EXPECT_EQ(pool.Count(), 5);
    PoolHelper::Abandon(New<Object>());
}

TEST(ShuffleTest, RepeatsItselfFromTheSeed)
{
    const std::vector<int> numbers{1, 2, 3, 4, 5, 6, 7, 8};
    GildrakeRandom one(5, false, false), two(5, false, false);
    // Shuffle returns a copy and draws from the generator it is given. Two generators with one
    // seed agree, but the first has moved on by its second call, hence the different order.
    const std::vector<int> shuffled = Shuffle(numbers, one);
    EXPECT_EQ(shuffled, Shuffle(numbers, two));
    EXPECT_NE(shuffled, Shuffle(numbers, one));
    EXPECT_THAT(shuffled, testing::UnorderedElementsAreArray(numbers));
}

// ---- paths

class TestRoad : public EntityWithParameter<PathParameter>, public IPath
{
    ENTITY(TestRoad)

public:
    // Input and output name the sides towards the tile before and the tile after, so neighbouring
    // roads must mirror each other: RIGHT out of one is LEFT into the next.
    TestRoad(PathType type, Direction input, Direction output) : EntityWithParameter(EntityIndex::PERMANENT_ROAD, Layer::ROAD)
    {
        parameter.type = type;
        parameter.input = input;
        parameter.output = output;
    }
    Direction Input() const override { return parameter.input; }
    Direction Output() const override { return parameter.output; }
    PathType Type() const override { return parameter.type; }
};

TEST(PathTest, FollowsTurnsAndEndsInRings)
{
    using enum Direction;
    const Ref<TestInitializer> game = New<TestInitializer>();
    const Ref<TestController> controller = New<TestController>(*game, 4, 2);
    controller->GetBoard().CalculateShape();
    // Laying a road where there is one replaces it, which is how the second half of the test bends
    // the line into a ring.
    auto lay = [&](int x, int y, PathType type, Direction input, Direction output)
    { controller->GetTile(x, y)->AddOrUpdateEntity(New<TestRoad>(type, input, output)); };
    lay(0, 0, PathType::BEGIN, NONE, RIGHT);
    lay(1, 0, PathType::MIDDLE, LEFT, RIGHT);
    lay(2, 0, PathType::MIDDLE, LEFT, UP);
    lay(2, 1, PathType::END, DOWN, NONE);
    Tile* const first = controller->GetTile(0, 0);
    EXPECT_EQ(PathExtension::GetEndTileOf<TestRoad>(first), controller->GetTile(2, 1));
    EXPECT_EQ(PathExtension::GetStartTileOf<TestRoad>(controller->GetTile(2, 1)), first);
    EXPECT_EQ(PathExtension::GetDistanceFromEnd<TestRoad>(first), 2);
    EXPECT_THAT(PathExtension::GetSortedConnectedTiles(*controller->GetTile(1, 0)->GetEntity<TestRoad>(), *controller),
                ElementsAre(first, controller->GetTile(1, 0), controller->GetTile(2, 0), controller->GetTile(2, 1)));
    EXPECT_EQ(PathExtension::GetEndTileOf<TestRoad>(controller->GetTile(3, 0)), nullptr);

    // A ring with no BEGIN and no END: right, up, left, down and back at (0,0). The walk has to
    // notice its starting tile, or it would go round forever.
    lay(0, 0, PathType::MIDDLE, UP, RIGHT);
    lay(1, 0, PathType::MIDDLE, LEFT, UP);
    lay(1, 1, PathType::MIDDLE, DOWN, LEFT);
    lay(0, 1, PathType::MIDDLE, RIGHT, DOWN);
    EXPECT_EQ(PathExtension::GetEndTileOf<TestRoad>(first), first);
    EXPECT_EQ(PathExtension::GetSortedConnectedTiles(*first->GetEntity<TestRoad>(), *controller).size(), 4u);

    for (int i = 0; i < 3; ++i) controller->Tiles()[size_t(i)]->AddOrUpdateEntity(New<TestBlocker>(i + 1));
    // Covers count by durability, 1 + 2 + 3 = 6. Roads count one each: the four of the ring and
    // the two left over at (2,0) and (2,1).
    EXPECT_EQ(EntityCalculator::CalculateEntityCount(controller->Tiles(), EntityIndex::DURABLE_COVER), 6);
    EXPECT_EQ(EntityCalculator::CalculateEntityCount(controller->Tiles(), EntityIndex::PERMANENT_ROAD), 6);
}

// ---- the level editor

/// Writes its number on each tile that it makes.
class DefaultTiles : public ILevelInitializer
{
public:
    void LoadDefaultLevel(IGameController&, int, int) override {}
    // Hands out the tile without adding it to a board. In the drawings below, a new cell shows as
    // "C" in a creator row and "." elsewhere.
    Ref<Tile> CreateDefaultTileData(IGameController& controller, bool makeCreator, int x, int y) override
    {
        Ref<Tile> tile = controller.CreateTile(x, y);
        if (makeCreator) tile->AddOrUpdateEntity(New<TestPanel>(Layer::CREATOR, EntityIndex::DEFAULT_CREATOR));
        return tile;
    }
};

class EditorTest : public testing::Test
{
protected:
    Ref<TestInitializer> game = New<TestInitializer>();
    Ref<EditGameController> editor = New<EditGameController>(*game, nullptr);

    EditorTest()
    {
        game->Add(New<TestPiece>());
        editor->InitializeBeforeLoad();
    }

    /// A board whose pieces are numbered by row and column, below a row of creators.
    void Make(int width, int height)
    {
        editor->SetWidth(width);
        editor->SetHeight(height);
        // The index runs along the bottom row first, so x = i % width and y = i / width; the piece
        // at (2,1) gets the number 12. The size is set before the tiles are made, and
        // InitializeAfterLoad waits until they are in.
        for (int i = 0; i < width * height; ++i)
        {
            editor->GetBoard().Add(editor->CreateTile(i % width, i / width));
            Ref<Entity> entity = New<TestPiece>(i / width * 10 + i % width);
            if (i / width == height - 1) entity = New<TestPanel>(Layer::CREATOR, EntityIndex::DEFAULT_CREATOR);
            editor->Tiles().back()->AddOrUpdateEntity(entity);
        }
        editor->InitializeAfterLoad();
    }

    /// Row by row from above: "C" for a creator, "." for an empty tile, or a piece's number.
    static std::string Draw(const IGameController& controller)
    {
        std::string text;
        for (int y = controller.Height() - 1; y >= 0; --y)
        {
            for (int x = 0; x < controller.Width(); ++x)
            {
                const Tile& tile = *controller.GetTile(x, y);
                text += tile.HasCreator() ? " C" : tile.Piece() ? fmt::format(" {}", tile.GetColor().Value()) : " .";
            }
            text += y ? " |" : "";
        }
        return text;
    }
};

TEST_F(EditorTest, BoardsGrowAndShrinkOnEachSide)
{
    using enum LevelUtility::ResizeOption;
    // The board starts as "C C C | 10 11 12 | 0 1 2" in each case. Creators keep the top row when
    // a row is taken away there: RemoveTop loses 10 to 12 and not the creators.
    const std::pair<LevelUtility::ResizeOption, const char*> cases[] = {
        {AddLeft, " C C C C | . 10 11 12 | . 0 1 2"},     {RemoveLeft, " C C | 11 12 | 1 2"},
        {AddRight, " C C C C | 10 11 12 . | 0 1 2 ."},    {RemoveRight, " C C | 10 11 | 0 1"},
        {AddTop, " C C C | C C C | 10 11 12 | 0 1 2"},    {RemoveTop, " C C C | 0 1 2"},
        {AddBottom, " C C C | 10 11 12 | 0 1 2 | . . ."}, {RemoveBottom, " C C C | . . ."},
    };
    const Ref<DefaultTiles> defaults = New<DefaultTiles>();
    for (const auto& [option, expected] : cases)
    {
        editor = New<EditGameController>(*game, nullptr);
        Make(3, 3);
        editor->SetAllowedMove(12);
        editor->SetDescription("steep");
        const Ref<EditGameController> resized = LevelUtility::Resize(option, *editor, *defaults);
        EXPECT_EQ(Draw(*resized), expected) << int(option);
        EXPECT_EQ(resized->GetAllowedMove(), 12);
        EXPECT_EQ(resized->Description(), "steep");
    }

    editor = New<EditGameController>(*game, nullptr);
    Make(3, 3);
    // Given a size instead of a side, the upper left corner stays fixed: growth shows on the right
    // and at the bottom, and 2 by 2 keeps 10 and 11 but loses the row of 0 to 2.
    EXPECT_EQ(Draw(*LevelUtility::Resize(4, 4, *editor, *defaults)), " C C C C | 10 11 12 . | 0 1 2 . | . . . .");
    editor = New<EditGameController>(*game, nullptr);
    Make(3, 3);
    EXPECT_EQ(Draw(*LevelUtility::Resize(2, 2, *editor, *defaults)), " C C | 10 11");
}

TEST_F(EditorTest, CamerasMoveWithWhatTheyShow)
{
    using enum LevelUtility::ResizeOption;
    // Added before the editors below are initialised, since the loop asks each of them for its
    // camera setting.
    game->globalSettings.push_back(New<CameraGlobalSetting>(*game));
    // The cameras start out as 0-2, 0-0 and 2-2. The one that spans the board stretches or shrinks
    // with it; the others follow their column, so AddLeft turns 2-2 into 3-3, and one whose column
    // is removed disappears.
    const std::pair<LevelUtility::ResizeOption, const char*> cases[] = {{AddLeft, "0-3 1-1 3-3 "},
                                                                        {AddRight, "0-3 0-0 2-2 "},
                                                                        {RemoveLeft, "0-1 1-1 "},
                                                                        {RemoveRight, "0-1 0-0 "},
                                                                        {AddTop, "0-2 0-0 2-2 "}};
    for (const auto& [option, expected] : cases)
    {
        editor = New<EditGameController>(*game, nullptr);
        editor->InitializeBeforeLoad();
        for (const MinMax columns : {MinMax(0, 2), MinMax(0, 0), MinMax(2, 2)})
        {
            CameraDetailParameter camera;
            camera.x = columns;
            camera.y = {0, 2};
            editor->GetGlobalSetting<CameraGlobalSetting>(GlobalSettingIndex::CAMERA)->parameter.cameraDetails.push_back(camera);
        }
        Make(3, 3);
        const Ref<EditGameController> resized = LevelUtility::Resize(option, *editor, *New<DefaultTiles>());
        std::string ranges;
        for (const auto& camera : resized->GetGlobalSetting<CameraGlobalSetting>(GlobalSettingIndex::CAMERA)->parameter.cameraDetails)
        {
            ranges += fmt::format("{}-{} ", camera.x.min, camera.x.max);
            EXPECT_TRUE(camera.y == MinMax(0, resized->Height() - 1));
        }
        EXPECT_EQ(ranges, expected) << int(option);
    }
}

TEST_F(EditorTest, RectanglesMoveWithTheirBoardAndGoAsAWhole)
{
    Make(4, 4);
    TestRect rect(2, 2);
    rect.Apply(*editor, editor->GetTile(3, 0)); // it would leave the board
    EXPECT_EQ(editor->GetEntityCount(rect), 0);
    rect.Apply(*editor, editor->GetTile(0, 0));
    EXPECT_EQ(editor->GetEntityCount(rect), 1);
    rect.Apply(*editor, editor->GetTile(1, 1) ? editor->GetTile(0, 1) : nullptr); // another one is in the way
    EXPECT_EQ(editor->GetEntityCount(rect), 1);

    const Ref<EditGameController> resized = LevelUtility::Resize(LevelUtility::ResizeOption::AddLeft, *editor, *New<DefaultTiles>());
    // The column added on the left moves the root from (0,0) to (1,0). Tile (2,1) holds the
    // opposite corner, so this checks that the other parts know the new root too.
    const auto* moved = dynamic_cast<const TestRect*>(resized->GetTile(2, 1)->Piece());
    ASSERT_NE(moved, nullptr);
    EXPECT_TRUE(moved->IsRootTile(*resized->GetTile(1, 0)));
    EXPECT_EQ(resized->GetEntityCount(rect), 1);

    // Undone from a corner that is not the root, and still the whole rectangle must go.
    rect.UndoApply(*resized, *resized->GetTile(2, 1));
    for (const Tile* tile : resized->Tiles()) EXPECT_FALSE(tile->HasRect());
}

TEST_F(EditorTest, ModifiersChangeTheTileItself)
{
    Make(1, 2);
    Tile& tile = *editor->GetTile(0, 0);
    TileModifier(false, true).Apply(*editor, &tile);
    EXPECT_TRUE(!tile.Visible() && tile.CanPassThroughPiece() && tile.Entities().empty());
    // Another modifier with the same arguments can undo the first, so the undo does not rest on
    // anything remembered in the object; the tile gets a piece of RANDOM colour.
    TileModifier(false, true).UndoApply(*editor, tile);
    EXPECT_TRUE(tile.Visible());
    EXPECT_EQ(tile.GetColor(), ColorIndex::RANDOM);
    EXPECT_EQ(tile.Entities().size(), 1u);

    ErasePieceModifier().Apply(*editor, &tile);
    EXPECT_EQ(tile.Piece(), nullptr);
    TileModifier(true, true).Apply(*editor, &tile);
    EXPECT_NE(tile.Piece(), nullptr);

    DropDirectionModifier left(Direction::LEFT);
    // Applying a direction twice adds it once, next to the DOWN that the tile starts with. Taking
    // away DOWN leaves LEFT, and undoing LEFT then has no effect.
    left.Apply(*editor, &tile);
    left.Apply(*editor, &tile);
    EXPECT_THAT(tile.DropDirections(), ElementsAre(Direction::DOWN, Direction::LEFT));
    DropDirectionModifier(Direction::DOWN).UndoApply(*editor, tile);
    left.UndoApply(*editor, tile);
    EXPECT_THAT(tile.DropDirections(), ElementsAre(Direction::LEFT)); // the last one stays

    // The modifier is a temporary, gone by the next line, so the tile must hold an object of its
    // own.
    CommentModifier("here").Apply(*editor, &tile);
    EXPECT_EQ(tile.GetEntity<CommentModifier>()->Comment(), "here");
}

}
