// Levels that are thrown together from the editor's palette. MIXED=40 plays so many of them instead of a few.

#include "tests/ContactSheet.h"
#include "tests/game/play/PlayedLevelTest.h"
#include "tests/game/play/Snapshots.h"
#include "tests/game/views/ShownLevel.h"

#include "platform/core/tasks/TaskManager.h"
#include "tools/levels/SketchWords.h"

#include <random>

namespace Custom
{

namespace
{

// Text in MIXED that is no number counts as 0, and then the loops over the seeds do not run at
// all.
unsigned MixedLevelCount(unsigned usual) { return std::getenv("MIXED") ? unsigned(std::atoi(std::getenv("MIXED"))) : usual; }

/// Six kinds, each in a field of three tiles by three, among special pieces. Successive seeds go through all kinds.
std::string MixedSketch(unsigned seed)
{
    const CustomGameInitializer& game = CustomGameInitializer::Initializer();
    const SketchWords words(game);
    // The map is ordered by name, so that an index into it means the same kind in each run. A
    // kind's name is the first word that SketchWords writes for the entity, and the entities that
    // share it become its variants.
    std::map<std::string, std::vector<const Entity*>> variants;
    // Left out are areas wider or higher than three tiles, which would not fit the field, as well
    // as creators, whatever can match, and classes whose name does not begin with C.
    for (const Ref<Entity>& entity : game.ForPlacementEntities())
        if (const IRect* rect = entity->As<IRect>(); rect && std::max(rect->Width(), rect->Height()) > 3) continue;
        else if (!entity->IsCreator() && !entity->CanMatch() && std::string_view(entity->ClassName()).starts_with("C"))
            variants[SketchWords::Split(words.Write(*entity)).front()].push_back(entity.Get());

    // The standard fixes what mt19937 yields for a seed, so a seed that fails gives the same
    // sketch when it is tried again.
    std::mt19937 random(seed);
    std::vector<std::string> rows{"?????????", "?????????", "?????????", "?*?b-g?^?", "?????????", "?????????", "?????????", "?|??@??*?"};
    std::string sketch = "moves 30\ncolors red yellow green blue\ngoal any 999\n";
    sketch += std::array{"goal orange 9\n", "goal purple 9\n", "goal gum 4\n", "goal candy 7\n"}[random() % 4];
    for (size_t place = 0; place < 6; ++place)
    {
        // Kinds are picked at even distances, beginning at the seed. Were there 31 of them, the
        // step would be 31 / 6 + 1 = 6: seed 0 takes 0, 6, 12, 18, 24 and 30, seed 1 takes 1, 7,
        // 13, 19, 25 and, past the end, 0. At seed 6 the round is 36 / 31 = 1 and the step 7, so
        // that other kinds meet.
        const size_t round = seed * 6 / variants.size();
        const auto& [name, entities] =
            *std::next(variants.begin(), ptrdiff_t((seed + place * (variants.size() / 6 + 1 + round)) % variants.size()));
        const Entity& kind = *entities[random() % entities.size()];
        // A kind on another layer gets a piece to go with it, unless it excludes one; a kind on
        // the piece layer takes that place itself.
        const bool hasPiece = kind.GetLayer() != Layer::PIECE && !kind.IsExcludePiece();
        // Two steps to the right make a strip of three tiles, as wide as the field.
        sketch += fmt::format("{} = {}{}{}\n", place, hasPiece ? "piece, " : "", words.Write(kind), kind.As<IPath>() ? " path=rr" : "");
        // The digit stands in the first column of its field: place 1 goes to row 2, column 3, and
        // place 5 to row 6, column 6. Row 3 between the fields keeps its special pieces.
        rows[place < 3 ? 2 : 6][place % 3 * 3] = char('0' + place);
    }
    return sketch + fmt::format("+++++++++\n{}\n", fmt::join(rows, "\n"));
}

using MixedKindsTest = PlayedLevelTest;

TEST_F(MixedKindsTest, WithoutAViewTheyComeToRestAndACopyLeavesThemAlone)
{
    for (unsigned seed = 0; seed < MixedLevelCount(10); ++seed)
    {
        const std::string sketch = MixedSketch(seed);
        SCOPED_TRACE(sketch);
        const auto level = New<ShownLevel>(CustomGameInitializer::Initializer(), nullptr, int(seed));
        LevelSketch::Load(*level, sketch);
        level->StartGame();
        for (unsigned move = 0; move < 8; ++move)
        {
            ASSERT_TRUE(level->Settle());
            const Interactions moves = level->Moves();
            if (level->IsOver() || moves.empty()) break;
            // The move is chosen by counting and not by chance: with five moves to choose from,
            // seed 3 takes the one at index 2 when move is 4.
            const std::vector<Tile*> input = moves[(seed + move) % moves.size()]->InputTiles();

            // The text is taken before the copy is made and compared after the copy has been
            // played and destroyed, so a change that reaches the original through something shared
            // shows up.
            const std::string before = JsonSerializer::JsonSerializationManager::Save(*level);
            const Ref<ShownLevel> copy(dynamic_cast<ShownLevel*>(level->Clone().Get()));
            std::vector<Tile*> copied;
            // The input names tiles of the level itself. The copy needs its own tiles at the same
            // indices, or the move would reach into the original.
            for (const Tile* tile : input) copied.push_back(copy->GetTile(tile->Index()));
            copy->HandleUserInput(copied);
            EXPECT_TRUE(copy->Settle());
            copy->DestroySelf();
            EXPECT_EQ(JsonSerializer::JsonSerializationManager::Save(*level), before);
            level->HandleUserInput(input);
        }
        level->DestroySelf();
    }
}

TEST_F(MixedKindsTest, ASnapshotInEitherFormGivesTheSameBoardAgain)
{
    // A board becomes a sorted set of lines, as set_symmetric_difference demands. Equal lines fall
    // together, and an entity without durability is written with 0.
    const auto linesOf = [](IPlayGameController& level)
    {
        std::vector<std::string> lines{fmt::format("{} of {} moves", level.AllowedMove(), level.InitialAllowedMove())};
        for (const Ref<Mission>& mission : level.Missions())
            if (mission.Get()) lines.push_back(fmt::format("{} of {}", mission->GetRemainCount(level), mission->GetInitialGoalCount()));
        for (const Tile* tile : level.Tiles())
            for (const Entity* entity : tile->Entities())
            {
                const IDurability* const worn = entity->As<IDurability>();
                lines.push_back(fmt::format("{}: {} {}", tile->Index(), entity->ToString(), worn ? worn->Durability() : 0));
            }
        return std::set(lines.begin(), lines.end());
    };
    for (unsigned seed = 0; seed < MixedLevelCount(10); ++seed)
    {
        const std::string sketch = MixedSketch(seed);
        SCOPED_TRACE(sketch);
        const auto level = New<ShownLevel>(CustomGameInitializer::Initializer(), nullptr, int(seed));
        LevelSketch::Load(*level, sketch);
        level->StartGame();
        for (unsigned move = 0; move < 6; ++move)
        {
            ASSERT_TRUE(level->Settle());
            const Interactions moves = level->Moves();
            if (level->IsOver() || moves.empty()) break;
            // No sketch is loaded into it, so its board comes from the snapshot alone.
            const auto restored = New<ShownLevel>(CustomGameInitializer::Initializer(), nullptr, 1);
            // Move 3 goes through JSON, the others through fixed records. The bytes are made
            // either way, because the restored level is compared with them below.
            const std::string bytes = *Snapshots::SaveWithFixedRecords(*level);
            ASSERT_TRUE(move == 3 ? Snapshots::LoadWithJson(*restored, *Snapshots::SaveWithJson(*level))
                                  : Snapshots::LoadWithFixedRecords(*restored, bytes));
            std::vector<std::string> differences;
            std::ranges::set_symmetric_difference(linesOf(*level), linesOf(*restored), std::back_inserter(differences));
            EXPECT_EQ(fmt::format("{}", fmt::join(differences, "\n")), "") << "after move " << move;
            EXPECT_TRUE(KeptOf(*Snapshots::SaveWithFixedRecords(*restored)) == KeptOf(bytes)) << "after move " << move;
            restored->DestroySelf();
            level->HandleUserInput(moves[(seed + move) % moves.size()]->InputTiles());
        }
        level->DestroySelf();
    }
}

/// With FILMS=1 it leaves kinds_mixed.png.
TEST_F(MixedKindsTest, OnTheScreenEachEntityHasOneViewAndNothingStaysBehind)
{
    Vorteq::TaskManager::DoSecondsAfter([] {}, 0); // its own wait lasts, from the first call on
    Step(3);
    // The count is taken again, so that the wait just begun belongs to what was there before the
    // levels.
    waits = Frame.WaitCount();

    ContactSheet sheet(1820);
    for (unsigned seed = 0; seed < MixedLevelCount(4); ++seed)
    {
        const std::string sketch = MixedSketch(seed);
        SCOPED_TRACE(sketch);
        Enter(Level(sketch), seed);
        for (int move = 0; move < 5; ++move)
        {
            ASSERT_TRUE(Until([this] { return Page().IsGameEnd() || IsPlayersTurn(); })) << "the board does not come to rest";
            if (Page().IsGameEnd()) break;
            // As many views as entities on each tile: one more would be a view left behind, one
            // fewer an entity that is not shown.
            for (const Tile* tile : Game().Tiles())
                EXPECT_EQ(Page().GameView().GetTileView(*tile)->EntityViews().size(), tile->Entities().Snapshot().size())
                    << tile->ToString();
            if (move == 2 && std::getenv("FILMS")) sheet.AddFrame({0, 240, 720, 720}, 2);
            Touch(Game().GetBestInteraction()->InputTiles());
        }
        // Seeds 0 to 3 leave after 10, 17, 24 and 31 frames; the remainder keeps the number
        // between 10 and 69.
        Step(int(10 + seed * 7 % 60)); // it is left in the middle of the last move
        Leave();
    }
    sheet.Save("kinds_mixed");
}

}

}
