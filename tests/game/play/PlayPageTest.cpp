#include "engine/core/Random.h"
#include "engine/scene/Scene.h"
#include "engine/store/Folders.h"
#include "engine/store/Store.h"
#include "foundation/logging/Debugger.h"
#include "foundation/logging/Q7NLogger.h"
#include "game/app/CustomPageController.h"
#include "game/data/PlayerInfo.h"
#include "game/play/LevelEndPopups.h"
#include "game/play/LevelRoad.h"
#include "game/play/PlayPage.h"
#include "game/play/PlayServices.h"
#include "game/rules/definition/CustomGameInitializer.h"
#include "game/ui/PopupUtility.h"
#include "match3/abilities/SwitchAbility.h"
#include "match3/formats/binary/FixedRecordsSerializer.h"
#include "match3/formats/json/JsonSerializer.h"
#include "match3/play/EditGameController.h"
#include "match3/play/ScoreTables.h"
#include "tests/match3/view/SampleBoard.h"
#include "tests/ui_framework/ScreenTest.h"
#include "tools/levels/LevelSketch.h"
#include "ui_framework/pools/Pool.h"

namespace Custom
{

using Q7NModule::Thimbrel::PageManager, Q7NModule::Thimbrel::PopupManager;

namespace
{

/// Levels on the play page, played with a finger.
class PlayPageTest : public ScreenTest
{
protected:
    PlayPageTest() : ScreenTest(MissingTemplates())
    {
        Folders::SetData(std::filesystem::temp_directory_path() / fmt::format("play-{}", getpid()));
        Reports::Failed = [](const std::exception_ptr& failure, const std::source_location& where) { ADD_FAILURE() << Describe(failure, where); };
        Q7NPlatform::Diagnostics::Debugger::SetCurrentLogLevel(LogLevel::Warning);
        Q7NPlatform::Diagnostics::Q7NLogger::SetCurrentLogLevel(LogLevel::Warning);
        EntityScoreManager::Load();
        MissionScoreManager::Load();
        ScoreVariableManager::Load();
        PageManager::SetController(New<CustomPageController>());
        PopupManager::SetPopupController(New<Q7NModule::Thimbrel::PopupInstantiateController>());
        Store::Main().SetInt("", 0);                         // from now on it saves itself
        Step(3);
        waits = Frame.WaitCount();
    }
    ~PlayPageTest() override
    {
        PopupUtility::CloseAll();
        PageManager::Clear();
        Step(3);
        Reports::Failed = nullptr;
        CurrentGameData::PlayParam = nullptr;
    }

    static std::map<std::string, std::string, std::less<>> MissingTemplates()
    {
        std::map<std::string, std::string, std::less<>> missing;
        for (const auto& [path, xml] : View::SampleTemplates())
            for (const std::string& name : {path.substr(2), "Custom" + path.substr(2)})
                if (!Template::Exists(name)) missing.emplace("0/" + name, xml);
        return missing;
    }

    static std::string BytesOf(const std::string& sketch)
    {
        auto level = New<EditGameController>(CustomGameInitializer::Initializer(), nullptr);
        level->InitializeBeforeLoad();
        JsonSerializer::JsonSerializationManager::LoadWithoutInitialize(*level, LevelSketch::ToJson(sketch));
        return FixedRecordSerializer::FixedRecordsSerializationManager::Save(*level);
    }
    static Ref<PlayPageParam> Level(const std::string& sketch, int number = 7)
    {
        auto param = New<PlayPageParam>();
        param->oneBasedLevelIndex = number;
        param->levelBytes = BytesOf(sketch);
        return param;
    }

    PlayPage& Page() const { return dynamic_cast<PlayPage&>(*PageManager::CurrentPage()); }
    CustomPlayGameController& Game() const { return *Page().Controller(); }
    Tile& At(int x, int y) const { return *Game().GetTile(x, y); }
    Vector2 OnScreen(const Tile& tile) { return Camera::Main()->WorldToScreen(Page().GameView().GetTileView(tile)->GetNode().Position()); }

    static bool Until(const std::function<bool()>& condition, int frames = 3000)
    {
        for (; frames > 0 && !condition(); --frames) Step();
        return frames > 0;
    }
    bool IsPlayersTurn() const
    {
        return Page().Controller() && Game().IsStarted() && Game().GetCurrentStateIndex() == GameStateIndex::READY && !Game().IsBoardStateSwap()
            && !Q7NModule::Core::ScreenLock::IsLock() && PopupUtility::IsNoPopup();
    }

    void Enter(const Ref<PlayPageParam>& level, uint64_t seed = 5)
    {
        Random::SetSeed(seed);
        PageManager::Change("PlayPage", level);
        ASSERT_TRUE(Until([this] { return PageManager::CurrentPage() && IsPlayersTurn(); })) << "the level does not begin";
    }
    void Swipe(const Tile& from, const Tile& to)
    {
        Input::Press(OnScreen(from));
        Step();
        Input::Move(OnScreen(to));
        Step();
        Input::Release(OnScreen(to));
        Step();
    }
    void Touch(const std::vector<Tile*>& tiles) { Swipe(*tiles.front(), *tiles.back()); }

    /// By the moves that the hint would show, until the level is over and its popup is open.
    void PlayToTheEnd()
    {
        while (!Page().IsGameEnd())
        {
            const Ref<IInteraction> best = Game().GetBestInteraction();
            ASSERT_TRUE(best);
            const int moves = Game().AllowedMove();
            Touch(best->InputTiles());
            ASSERT_TRUE(Until([this] { return Page().IsGameEnd() || IsPlayersTurn(); })) << "the board does not come to rest";
            if (!Page().IsGameEnd()) ASSERT_EQ(Game().AllowedMove(), moves - 1) << "a move was refused";
        }
        ASSERT_TRUE(Until([] { return PopupUtility::CurrentPopup().As<LevelEndPopup>() && !PopupManager::IsChanging(); }))
            << "nothing follows the end";
    }
    /// Nothing of the level stays behind.
    void Leave()
    {
        PageManager::Clear();
        Step(120);
        for (const Node* left : Q7NModule::VQPool::Pool::GetUsingItems()) ADD_FAILURE() << left->Path() << " stayed behind";
        ExpectNothingHeld();
    }
    std::string Picture() const
    {
        std::string text = fmt::format("{} points, {} moves:", Game().Score(), Game().AllowedMove());
        for (const Tile* tile : Game().Tiles()) text += fmt::format(" {}", tile->Piece() ? tile->Piece()->ToString() : "-");
        return text;
    }
    static void Press(std::string_view button) { Tap(*Ptr(PopupUtility::CurrentPopup()->GetNode().FindBelow(button))); }
};

const std::string Easy = "moves 12\ncolors red yellow green blue\ngoal any 40\n+++++++\n???????\n???????\n???????\n???????\n???????\n???????\n???????\n";
const std::string Hopeless = "moves 2\ncolors red yellow green blue\ngoal any 999\n+++++++\n???????\n???????\n???????\n???????\n???????\n???????\n???????\n";

}

TEST_F(PlayPageTest, ALevelIsPlayedToItsEndAndAgainAlike)
{
    std::string first;
    for (int play = 0; play < 2; ++play)
    {
        Enter(Level(Easy));
        if (play == 0) Shoot("play_1_start");
        PlayToTheEnd();
        if (HasFatalFailure()) { Shoot("play_failed"); return; }
        ASSERT_TRUE(PopupUtility::CurrentPopup().As<ClearPopup>());
        if (play == 0) Shoot("play_2_clear");
        const std::string end = fmt::format("{} {}", Picture(), Game().BonusCoin());
        if (play == 0) first = end;
        else EXPECT_EQ(end, first);
        EXPECT_EQ(PlayerInfo::HighestClearedLevelIndex(), 7);

        PopupUtility::CloseAll();
        Leave();
    }
}

TEST_F(PlayPageTest, ALostLevelIsTriedAgain)
{
    Enter(Level(Hopeless));
    PlayToTheEnd();
    ASSERT_TRUE(PopupUtility::CurrentPopup().As<FailPopup>());
    Shoot("play_3_fail");
    Press("Replay");
    ASSERT_TRUE(Until([this] { return IsPlayersTurn(); }));
    EXPECT_EQ(Game().AllowedMove(), 2);
    PlayToTheEnd();
}

/// From the program's start to the second level, and after a restart from there on.
TEST_F(PlayPageTest, TheGameGoesOnWhereThePlayerWas)
{
    const Ref<WrittenFiles> levels = New<WrittenFiles>(std::map<std::string, std::string, std::less<>>{
        {"Assets/Data/binary/MASTER/LevelsDifficulty.txt", "[0,0,0]"},
        {"Assets/Data/binary/MASTER/000_NORMAL/000_NORMAL/1.bytes", BytesOf(Easy)},
        {"Assets/Data/binary/MASTER/000_NORMAL/000_NORMAL/2.bytes", BytesOf(Hopeless)}});
    Resources::Add(levels, Resources::Priority::Pack);
    AtStart::Run(StartStage::BeforeFirstScene);
    const auto start = [this]
    {
        Scenes::Load("Start");
        ASSERT_TRUE(Until([this] { return PageManager::CurrentPage() && IsPlayersTurn(); }));
    };
    Store::Main().DeleteAll();
    start();
    EXPECT_EQ(CurrentGameData::LevelIndex(), 1);
    Shoot("play_4_first");
    PlayToTheEnd();
    const Ref<Node> next(PopupUtility::CurrentPopup()->GetNode().FindBelow("Next"));
    Tap(*next);
    if (next) Tap(*next);                                // a finger that trembles
    ASSERT_TRUE(Until([this] { return IsPlayersTurn(); }));
    EXPECT_EQ(CurrentGameData::LevelIndex(), 2);
    EXPECT_EQ(Game().AllowedMove(), 2);

    PageManager::Clear();
    start();
    EXPECT_EQ(CurrentGameData::LevelIndex(), 2);
    PageManager::Clear();
    Resources::Remove(*levels);
}

TEST_F(PlayPageTest, NothingSticksWhateverHappensToTheWindow)
{
    Enter(Level(Hopeless));
    Game().SetAllowedMove(400);
    std::mt19937 random(3);
    const auto anywhere = [&]
    {
        const Ref<IInteraction> best = Game().GetBestInteraction();
        const std::vector<Tile*>& tiles = best && random() % 2 ? best->InputTiles() : Game().Tiles();
        return OnScreen(*tiles[random() % tiles.size()]);
    };
    bool isDown[2] = {};
    for (int frame = 0; frame < 2000; ++frame)
    {
        const int finger = int(random() % 2);
        switch (random() % 6)
        {
        case 0:
            if (isDown[finger]) Input::Release(anywhere(), finger);
            else Input::Press(anywhere(), finger);
            isDown[finger] = !isDown[finger];
            break;
        case 1: if (isDown[finger]) Input::Move(anywhere(), finger); break;
        case 2: if (random() % 20 == 0) Screen::SetSize({float(400 + random() % 900), float(600 + random() % 900)}); break;
        case 3:
            if (random() % 20) break;
            Input::CancelTouches();
            isDown[0] = isDown[1] = false;
            break;
        default: break;
        }
        Step();
    }
    Input::CancelTouches();
    Screen::SetSize({720, 1280});
    Step(2);
    ASSERT_TRUE(Until([this] { return IsPlayersTurn(); }));
    const int moves = Game().AllowedMove();
    EXPECT_LT(moves, 400);
    Touch(Game().GetBestInteraction()->InputTiles());
    ASSERT_TRUE(Until([this] { return IsPlayersTurn(); }));
    EXPECT_EQ(Game().AllowedMove(), moves - 1) << "the next swipe counts";

    Touch(Game().GetBestInteraction()->InputTiles());    // the window is closed in the middle of it
    Step(10);
    Leave();
}

TEST_F(PlayPageTest, AnIdlePlayerIsShownAMove)
{
    Enter(Level(Easy));
    const auto glows = [] { return Q7NModule::VQPool::Pool::GetUsingItems("GlowEffect").size(); };
    const Ref<IInteraction> best = Game().GetBestInteraction();
    Node& moving = Page().GameView().GetTileView(*best->InputTiles().back())->GetEntityView(Layer::PIECE)->Transform();
    Step(290);
    EXPECT_EQ(glows(), 0u);
    Step(60);
    EXPECT_GT(glows(), 2u);
    EXPECT_GT(Distance(moving.LocalPosition(), {}), 5);
    Shoot("play_5_hint");
    Input::Press({5, 5});
    Step(2);
    Input::Release({5, 5});
    EXPECT_EQ(glows(), 0u);
    EXPECT_EQ(moving.LocalPosition(), Vector3());
    EXPECT_EQ(moving.Scale(), Vector3(1, 1, 1));
}

/// The player taps two neighbours, and they change places without a match.
TEST_F(PlayPageTest, ABoosterIsAimedWithAFinger)
{
    struct Switch : LevelBoosters
    {
        Ref<Ability> selected = New<SwitchAbility>();
        std::vector<Tile*> used;
        Ptr<Ability> SelectedAbility() const override { return selected; }
        void Deselect(bool) override { selected = nullptr; SelectionChanged(); }
        Task<> Use(IPlayGameView&, Ability&, std::vector<Tile*> tiles) override { used = tiles; return Task<>::Done(); }
    };
    Enter(Level(Easy));
    const auto boosters = New<Switch>();
    const Ref<LevelBoosters> none = std::exchange(PlayServices::Boosters, boosters);
    boosters->SelectionChanged.Add(Page(), [this] { Page().TouchHandler()->OnBoosterChanged(); });
    const auto tap = [this](const Tile& tile) { Swipe(tile, tile); };
    Tile &first = At(2, 2), &far = At(5, 5), &second = At(5, 4);
    const Ref<Entity> piece(far.Piece());
    tap(first);
    EXPECT_EQ(Page().TouchHandler()->HighlightEffects().size(), 5u);
    tap(far);                                            // no neighbour: the choice is another one
    Shoot("play_6_switch");
    tap(second);
    EXPECT_EQ(boosters->used, (std::vector<Tile*>{&far, &second}));
    EXPECT_TRUE(Page().TouchHandler()->HighlightEffects().empty());
    EXPECT_TRUE(second.HasEntity(*piece));
    ASSERT_TRUE(Until([this] { return IsPlayersTurn(); }));
    EXPECT_EQ(Game().AllowedMove(), 12);

    tap(first);                                          // nothing is chosen now, and a plain piece does nothing
    EXPECT_EQ(Game().GetCurrentStateIndex(), GameStateIndex::READY);
    PlayServices::Boosters = none;
}

}
