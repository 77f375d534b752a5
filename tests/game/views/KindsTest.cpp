// Every entry of the editor's palette, found by itself. KINDS=waffle,donut looks only at those whose sketch words begin so.

#include "tests/ContactSheet.h"
#include "tests/game/play/PlayedLevelTest.h"
#include "tests/game/views/ShownLevel.h"

#include "game/levels/CurrentGameData.h"
#include "match3/abilities/HitAbility.h"
#include "match3/model/TileModifiers.h"
#include "match3/view/ViewFactory.h"
#include "tools/levels/SketchWords.h"

namespace Custom
{

namespace
{

// Bounds the hit loops of two tests, so that a kind which no hit can remove does not keep them
// going for ever.
constexpr int MostHitsOnAKind = 12;

// One palette entry and the sketch words that make it. The entity is shared with the game
// initializer, so the tests read it, clone it, or let a sketch make another from the words.
struct Kind
{
    std::string name, words; // "waffle", "waffle durability=3"
    Ref<Entity> entity;

    // The room the entity takes, in tiles. An IPath is counted as 3 by 1, to go with the "path=rr"
    // that Letter gives it; what is neither a rectangle nor a path takes one tile.
    Vector2 Tiles() const
    {
        const IRect* rect = entity->As<IRect>();
        return rect ? Vector2(float(rect->Width()), float(rect->Height())) : Vector2(entity->As<IPath>() ? 3 : 1, 1);
    }
    // Writes the sketch line that defines K. For words "waffle durability=3" it gives "K = waffle
    // durability=3". The path has to come before the companion, because a comma begins the next
    // entity of the same tile.
    std::string Letter() const { return fmt::format("K = {}{}{}\n", words, entity->As<IPath>() ? " path=rr" : "", Companion()); }

    /// What it cannot be without.
    std::string_view Companion() const
    {
        // The texts begin with a comma so that they can be put straight after the words, adding a
        // second entity to the tile of K.
        switch (entity->Index())
        {
        case EntityIndex::PUZZLE: return ", sugar";
        case EntityIndex::CAPTURE_PIECE: return ", floss";
        case EntityIndex::CAPTURE_LOCK: return ", captive";
        case EntityIndex::DURABLE_COVER: return ", orange";
        default: return "";
        }
    }
};

// Gives -1 to what has no durability at all, which keeps it apart from a durability of 0. The
// callers that ask for less than 1 catch both cases.
int DurabilityOrNone(const Entity& entity) { return entity.As<IDurability>() ? entity.As<IDurability>()->Durability() : -1; }

std::vector<Kind> AllKinds()
{
    const CustomGameInitializer& game = CustomGameInitializer::Initializer();
    // getenv gives null when KINDS is not set, and the fallback keeps that null out of Split.
    const SketchWords::Words wanted = SketchWords::Split(std::getenv("KINDS") ? std::getenv("KINDS") : "", ',');
    std::vector<Kind> kinds;
    for (const Ref<Entity>& entity : game.ForPlacementEntities())
    {
        if (entity->IsCreator() || dynamic_cast<BaseModifier*>(entity.Get())) continue;
        // Asked before the KINDS filter, so a missing template is reported for an entry that the
        // filter then leaves out.
        EXPECT_TRUE(Template::Exists(entity->PrefabName())) << entity->PrefabName() << " has no template";
        const std::string words = SketchWords(game).Write(*entity);
        // The comparison is with the start of the whole text, so "waffle" takes "waffle
        // durability=3" as well as "waffle".
        if (wanted.empty() || std::ranges::any_of(wanted, [&](const std::string& start) { return words.starts_with(start); }))
            kinds.push_back({SketchWords::Split(words).front(), words, entity});
    }
    // A misspelt name in KINDS would otherwise leave the tests with nothing to look at, and they
    // would pass.
    for (const std::string& start : wanted)
        EXPECT_TRUE(std::ranges::any_of(kinds, [&](const Kind& kind) { return kind.words.starts_with(start); })) << "there is no " << start;
    return kinds;
}

/// The share of their pixels in which two pictures of one size plainly differ.
float Difference(const Engine::Picture& a, const Engine::Picture& b)
{
    // Counts the pixels whose three channel differences add up to more than 60: 20, 20 and 20 do
    // not count, 20, 20 and 21 do. The index runs over the pixels of a, so b must have at least as
    // many.
    int different = 0;
    for (size_t i = 0; i < a.pixels.size(); ++i)
        different +=
            std::abs(a.pixels[i].r - b.pixels[i].r) + std::abs(a.pixels[i].g - b.pixels[i].g) + std::abs(a.pixels[i].b - b.pixels[i].b) >
            60;
    // The picture must not be empty, or this divides by zero. One tile is shot as 86 by 86, which
    // is 7396 pixels, so a limit of 0.01 means that 74 of them have to differ.
    return float(different) / float(a.pixels.size());
}

// Starts the hit and returns; the callers step frames afterwards to let it play out.
void HitOnce(PlayGameController& level, Tile& tile)
{
    tile.Hit(level, HitType::ABILITY, New<HitOneTileAbility>(false, HitType::ABILITY)).Start();
}

/// A sprite that there is not is a white square on the board, and no more than a warning.
class MissingSpritesFail
{
public:
    MissingSpritesFail() = default;
    // A copy would hold the same subscription number and remove it a second time.
    MissingSpritesFail(const MissingSpritesFail&) = delete;
    MissingSpritesFail& operator=(const MissingSpritesFail&) = delete;
    ~MissingSpritesFail() { Log::Heard.Remove(hearing); }

private:
    // Subscribed when the object is built and taken out in the destructor. A matching message in
    // between marks the running test as failed but does not stop it.
    const int hearing = Log::Heard.Add([](LogLevel, std::string_view text, std::string_view)
    {
        if (text.starts_with("there is no sprite")) ADD_FAILURE() << text;
    });
};

/// One kind at a time on a bare board.
class KindSheetTest : public ScreenTest
{
protected:
    KindSheetTest()
        : ScreenTest(
              {{"0/SampleBoard", View::SampleTemplates().at("0/SampleBoard")}, {"0/Mission", View::SampleTemplates().at("0/Mission")}})
    {
        Q7NPlatform::Diagnostics::Debugger::SetCurrentLogLevel(LogLevel::Warning);
        Q7NLogger::SetCurrentLogLevel(LogLevel::Warning);
        EntityScoreManager::Load();
        LocalizationMediator::Initialize();
        EXPECT_TRUE(Window::Open({.width = 720, .height = 1280, .isOffscreen = true}));
    }
    ~KindSheetTest() override { Clear(); }

    // May be called with nothing shown, as the first Show does. The exchange empties the field
    // before the level is destroyed, so a second call ends at the check above. The node that holds
    // the board goes last, because the board is still needed to clear the views.
    void Clear()
    {
        CurrentGameData::Reset();
        if (!level) return;
        board->ClearAll();
        std::exchange(level, nullptr)->DestroySelf();
        built->DestroyNow();
    }
    // Starts over with a new board and a new level for one letter. The level is made for the
    // board, the board is then initialized with the level, and both have to be ready before the
    // sketch fills the tiles.
    void Show(const std::string& letter)
    {
        Clear();
        built = Template::Named("SampleBoard")->Make(world);
        board = built->Get<View::SampleBoardView>();
        level = New<ShownLevel>(CustomGameInitializer::Initializer(), *board, 1);
        board->Initialize(*level);
        CurrentGameData::InitOnPlay(level).Start();
        // The definition of K must stand before the rows. K is in the second row from the bottom
        // and the second column, which is the tile (1, 1) that Root returns.
        LevelSketch::Load(*level, "moves 9\ngoal orange 99\ngoal purple 99\ngoal candy 99\n" + letter +
                                      "......\n......\n......\n......\n.K....\n......\n");
        built->Get<View::SamplePlayer>()->level = level;
        Step(30);
    }
    Tile& Root() const { return *level->GetTile(1, 1); }
    Vector3 RootPosition() const { return board->GetTileView(Root())->GetNode().Position(); }

    Engine::Picture Look(Vector2 tiles)
    {
        // A tile is 76 units wide and the picture gets 10 more: one tile gives 86 by 86, two by
        // two give 162 by 162.
        const Vector2 size = tiles * 76 + Vector2(10, 10);
        camera.SetView(size);
        // The root is the lower left tile of a large entity, so the camera moves half a tile, 38
        // units, for each further tile. A width of 2 moves it by 38, a width of 1 not at all.
        camera.GetNode().SetPosition(RootPosition() + Vector3((tiles.x - 1) * 38, (tiles.y - 1) * 38, camera.GetNode().Position().z));
        return camera.Shoot(int(size.x), int(size.y));
    }

    /// Its view is made anew, as when an interrupted level goes on.
    void Restore(Entity& entity)
    {
        // Saving comes first, so that OnRecoverEntity further down finds what an interrupted level
        // would have written.
        if (ISave* saved = entity.As<ISave>()) saved->OnSavePlay(*level);
        const Ptr<View::TileView> tileView = board->GetTileView(Root());
        tileView->GetEntityView(entity)->OnCreate(Root(), entity, DrawMode::GAME, Layer::END, nullptr);
        tileView->OnRecoverEntity(*level, entity);
        Step(30);
    }

    // Declared before the other members, so it listens before the constructor's body runs and
    // until they are gone.
    const MissingSpritesFail watching;
    Ref<Node> built;
    Weak<View::SampleBoardView> board;
    Ref<ShownLevel> level;
};

/// Leaves kinds_small.png and kinds_large.png.
TEST_F(KindSheetTest, EveryStageIsSeenAndIsTheSameAfterARestore)
{
    ContactSheet small(1410), large(1476);
    const SketchWords words(CustomGameInitializer::Initializer());
    std::set<std::string> seen;
    // Words and durability together name a stage. Inserting it in the loop condition fails for a
    // stage met before, whether under another entry or because the last hit changed neither, and
    // that ends the kind.
    const auto stageOf = [&](const Entity& entity) { return fmt::format("{} at {}", words.Write(entity), DurabilityOrNone(entity)); };
    Show("K = red\n");
    Root().DestroyEntity(Layer::PIECE);
    Step(90);
    // The empty tile, taken after the red piece has had 90 frames to go, is what the pictures are
    // compared with.
    const Engine::Picture bare = Look({1, 1});
    for (const Kind& kind : AllKinds())
    {
        Show(kind.Letter());
        // The sketch made its own entity, so it is looked up by index. The Ref keeps it alive for
        // the loop condition after a hit has taken it off the tile.
        const Ref<Entity> entity(Root().GetEntity(kind.entity->Index()));
        ASSERT_TRUE(entity) << kind.words;
        Engine::Picture before;
        for (int hits = 0; hits < MostHitsOnAKind && Root().HasEntity(*entity) && seen.insert(stageOf(*entity)).second; ++hits)
        {
            SCOPED_TRACE(fmt::format("{} after {} hits", kind.words, hits));
            const Engine::Picture live = Look(kind.Tiles());
            // Looks at one tile even for large kinds, since the bare picture is of one tile and
            // Difference needs equal sizes.
            if (kind.name != "hidden-exit") EXPECT_GT(Difference(Look({1, 1}), bare), 0.01f) << "nothing is seen";
            (kind.Tiles().y > 1 ? large : small).Add(live);
            if (hits > 0) EXPECT_GT(Difference(live, before), 0.001f) << "the hit does not show";
            if (hits > 0 || (entity->As<IColor>() && entity->PreventMatch())) // its colour may have been drawn since
            {
                Restore(*entity);
                EXPECT_LT(Difference(live, Look(kind.Tiles())), 0.06f) << "a restored level shows something else";
            }
            // What has no durability, or none left, is pictured without being hit again.
            if (DurabilityOrNone(*entity) < 1) break;
            before = live;
            HitOnce(*level, Root());
            Step(100);
        }
    }
    small.Save("kinds_small");
    large.Save("kinds_large");
}

/// Leaves kinds_icons.png: as the editor's palette shows each, and as a goal where that is another picture.
TEST_F(KindSheetTest, EveryKindIsDrawnInEveryMode)
{
    ContactSheet sheet(1410);
    Show("K = red\n");
    Root().DestroyEntity(Layer::PIECE);
    Step(90);
    const Engine::Picture bare = Look({1, 1});
    std::vector<Engine::Picture> shown;
    for (const Kind& kind : AllKinds())
        for (const DrawMode mode : {DrawMode::EDITOR, DrawMode::MISSION, DrawMode::EDITOR_FOR_PLACEMENT, DrawMode::MISSION_FOR_PLACEMENT})
        {
            SCOPED_TRACE(fmt::format("{} in mode {}", kind.words, int(mode)));
            // A clone, so that making views leaves the shared palette entity alone.
            const Ref<Entity> entity = kind.entity->Clone();
            // Only EDITOR is given a tile; the views of the other three modes have to be built
            // without one.
            const View::PassingView view(
                View::ViewFactory::CreateEntityView(level, mode == DrawMode::EDITOR ? &Root() : nullptr, *entity, mode));
            view->Transform().SetPosition(RootPosition());
            EXPECT_FALSE(view->GetDisplayText().empty());
            // These two modes are asked for a view and a text; the icons come from the two
            // placement modes.
            if (mode == DrawMode::EDITOR || mode == DrawMode::MISSION) continue;
            Step();
            Engine::Picture icon = Look({1, 1});
            const bool isBesideTheTile = kind.entity->Index() == EntityIndex::TREASURE_GOAL && mode == DrawMode::MISSION_FOR_PLACEMENT;
            if (kind.name != "hidden-exit" && !isBesideTheTile) EXPECT_GT(Difference(icon, bare), 0.02f) << "nothing is seen";
            // Leaves at most two earlier icons to compare with, enough to find a goal icon that
            // repeats the palette icon just before it.
            if (shown.size() > 2) shown.erase(shown.begin());
            if (std::ranges::any_of(shown, [&](const Engine::Picture& other) { return Difference(icon, other) < 0.002f; })) continue;
            shown.push_back(icon);
            sheet.Add(std::move(icon));
        }
    sheet.Save("kinds_icons");
}

struct KindPlayTest : PlayedLevelTest
{
    const MissingSpritesFail watching;
};

/// With FILMS=1 it leaves a film of each in kinds/.
TEST_F(KindPlayTest, EveryKindIsHitRemovedAndFlownToItsGoal)
{
    const SketchWords words(CustomGameInitializer::Initializer());
    // Keeps the entry with the highest durability for each name, and the first one on a tie. A new
    // name gets an empty Kind from operator[], which is what the test for a null entity finds.
    std::map<std::string, Kind> strongest;
    for (const Kind& kind : AllKinds())
        if (kind.entity->Index() != EntityIndex::NORMAL_PIECE)
            if (Kind& kept = strongest[kind.name]; !kept.entity || DurabilityOrNone(*kind.entity) > DurabilityOrNone(*kept.entity))
                kept = kind;

    for (const auto& [name, kind] : strongest)
    {
        SCOPED_TRACE(kind.words);
        const Mission* usual = words.UsualMission(kind.entity->Index(), kind.entity->DisplayType());
        const bool takesCount = usual && usual->Index() == MissionIndex::HIT_ENTITY;
        // A kind without a usual mission adds no line here, and the level is left with "goal any
        // 999". One that counts hits gets, for example, "goal waffle 5".
        const std::string goal = usual ? fmt::format("goal {}{}\n", name, takesCount ? " 5" : "") : "";
        Enter(Level("moves 20\ncolors red yellow green blue purple orange\n" + goal + "goal any 999\n" + kind.Letter() +
                    "+++++++\n???????\n???????\n???????\n??K????\n???????\n???????\n"));
        Tile& root = At(2, 2);
        const Ref<Entity> entity(root.GetEntity(kind.entity->Index()));
        ASSERT_TRUE(entity);

        ContactSheet film(8 * 182);
        const float below = OnScreen(At(0, 1)).y - 40;
        // Steps the frames whether or not pictures are taken, so the play is the same with and
        // without FILMS.
        const auto watch = [&](int frames, int every)
        {
            for (int frame = 0; frame < frames; ++frame, Step(every))
                if (std::getenv("FILMS")) film.AddFrame({90, below, 540, 1280 - below}, 3);
        };
        for (int hits = 0; hits < MostHitsOnAKind && root.HasEntity(*entity); ++hits)
        {
            const int before = DurabilityOrNone(*entity);
            HitOnce(Game(), root);
            if (IsPlayersTurn()) Game().PushState(GameStateIndex::PLAY); // or nothing would fall into its place
            Step(4);
            // The hit that uses up the durability is followed for 14 * 9 = 126 frames. A kind that
            // had none to lose gets this for its first two hits alone.
            if (DurabilityOrNone(*entity) < 1) watch(hits < 2 || before > 0 ? 14 : 0, 9);
            else watch(hits < 4 ? 2 : 0, 8);
            Step(40);
            // Hits that change nothing are borne until the sixth, then the kind is left standing.
            if (DurabilityOrNone(*entity) == before && hits >= 5) break;
        }
        Step(240);
        watch(1, 1);
        film.Save("kinds/" + name);
        EXPECT_TRUE(Until([this] { return IsPlayersTurn(); })) << "the board does not come to rest";
        // An effect that has not released its tile shows here, after the board has come to rest.
        for (const Tile* tile : Game().Tiles()) EXPECT_FALSE(tile->IsLocked() || tile->IsLockedDrop()) << tile->ToString();
        Leave();
    }
}

}

}
