/*
 * Brings up the game around the play page, and gives tests the means to enter a level, play it
 * with a finger and leave it. A sketch is turned into level bytes, handed to the page as its
 * parameter, and the page is then stepped frame by frame until the player may move. Waiting is
 * done by repeating a condition between frames, and the same test for the player's turn serves
 * before the first move and after each later one. Leaving clears page and popups and then looks
 * for what is still in use.
 */
#pragma once

#include "engine/core/Random.h"
#include "engine/core/Threads.h"
#include "engine/scene/Scene.h"
#include "engine/store/Folders.h"
#include "engine/store/Store.h"
#include "foundation/caches/CacheHelpers.h"
#include "foundation/logging/Debugger.h"
#include "foundation/logging/Q7NLogger.h"
#include "game/app/CustomPageController.h"
#include "game/app/LocalizationMediator.h"
#include "game/flow/level_popups/ClearPopup.h"
#include "game/flow/level_popups/ContinuePopup.h"
#include "game/flow/level_popups/FailPopup.h"
#include "game/levels/PlayerInfo.h"
#include "game/play/PlayPage.h"
#include "game/rules/definition/CustomGameInitializer.h"
#include "game/ui/PopupUtility.h"
#include "match3/abilities/SwitchAbility.h"
#include "match3/formats/binary/FixedRecordsSerializer.h"
#include "match3/formats/json/JsonSerializer.h"
#include "match3/play/EditGameController.h"
#include "match3/play/ScoreTables.h"
#include "sandbox/Sandbox.h"
#include "tests/game/economy/Owning.h"
#include "tests/match3/view/SampleBoard.h"
#include "tests/ui_framework/ScreenTest.h"
#include "tools/levels/LevelSketch.h"
#include "ui_framework/pools/Pool.h"

namespace Custom
{

using Q7NModule::Thimbrel::PageManager, Q7NModule::Thimbrel::PopupManager;

/// Levels on the play page, played with a finger.
class PlayedLevelTest : public ScreenTest
{
protected:
    PlayedLevelTest() : ScreenTest(MissingTemplates())
    {
        Q7NPlatform::Diagnostics::Debugger::SetCurrentLogLevel(LogLevel::Warning);
        Q7NPlatform::Diagnostics::Q7NLogger::SetCurrentLogLevel(LogLevel::Warning);
        Sandbox::Install();
        Q7NModule::ResourceCacheSystem::ResourcesCacheHelper::InitializeAsync().Start();
        LocalizationMediator::Initialize();
        OpenWalletAndLives();
        LoadScoreTables();
        PageManager::SetController(New<CustomPageController>());
        PopupManager::SetPopupController(New<Q7NModule::Thimbrel::PopupInstantiateController>());
        Step(3);
        // The three frames let what the setup started run on, so that it is counted in from the
        // beginning.
        waits = Frame.WaitCount();
    }
    ~PlayedLevelTest() override
    {
        // This also cleans up after a test that stopped early and did not leave its level. The
        // sandbox goes last, after page, popups and game data.
        PageManager::Clear();
        PopupUtility::CloseAll();
        Step(3);
        CurrentGameData::End();
        Sandbox::Remove();
    }

    // Static, because it is called for the base class before this object is built. Each sample
    // counts under two names: a path "0/Board" stands for "0/Board" and "0/CustomBoard". Names
    // that already have a template are passed over, so samples only fill gaps.
    static std::map<std::string, std::string, std::less<>> MissingTemplates()
    {
        std::map<std::string, std::string, std::less<>> missing;
        for (const auto& [path, xml] : View::SampleTemplates())
            for (const std::string& name : {path.substr(2), "Custom" + path.substr(2)})
                if (!Template::Exists(name)) missing.emplace("0/" + name, xml);
        return missing;
    }

    // The sketch goes through JSON into an editing controller, which writes it as fixed records,
    // the form the page parameter takes. No game is begun on the way.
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

    // There must be a current page and it must be a PlayPage, or the cast throws. Game() needs the
    // page's controller as well, so callers that may come too early test for both first.
    PlayPage& Page() const { return dynamic_cast<PlayPage&>(*PageManager::CurrentPage()); }
    CustomPlayGameController& Game() const { return *Page().Controller(); }
    Tile& At(int x, int y) const { return *Game().GetTile(x, y); }
    Vector2 OnScreen(const Tile& tile) { return Camera::Main()->WorldToScreen(Page().GameView().GetTileView(tile)->GetNode().Position()); }

    // The condition is tested before each step, so one that already holds costs no frame. When the
    // frames are used up the answer is false, without another test after the last step.
    static bool Until(const std::function<bool()>& condition, int frames = 3000)
    {
        for (; frames > 0 && !condition(); --frames)
        {
            Threads::WaitUntilIdle(); // a level is read on one of them
            Step();
        }
        return frames > 0;
    }
    bool IsPlayersTurn() const
    {
        // The controller is tested first because Game() dereferences it. A level that is ready can
        // still be swapping, locked or under a popup, and a touch would then be lost.
        return Page().Controller() && Game().IsStarted() && Game().GetCurrentStateIndex() == GameStateIndex::READY &&
               !Game().IsBoardStateSwap() && !Q7NModule::Core::ScreenLock::IsLock() && PopupUtility::IsNoPopup();
    }

    void Enter(const Ref<PlayPageParam>& level, uint64_t seed = 5)
    {
        // The seed is set before the page is made, so that what is drawn while the level is built
        // repeats too.
        Random::SetSeed(seed);
        PageManager::Change<PlayPage>(level);
        ASSERT_TRUE(Until([this] { return PageManager::CurrentPage() && IsPlayersTurn(); })) << "the level does not begin";
    }
    void Swipe(const Tile& from, const Tile& to) { Finger::Drag(OnScreen(from), OnScreen(to), 1); }
    // From the first input tile to the last; a move of one tile becomes a tap.
    void Touch(const std::vector<Tile*>& tiles) { Swipe(*tiles.front(), *tiles.back()); }

    /// By the moves that the hint would show, until the level is over and its popup is open.
    void PlayToTheEnd()
    {
        while (!Page().IsGameEnd())
        {
            const Ref<IInteraction> best = Game().GetBestInteraction();
            ASSERT_TRUE(best);
            // Each move must cost exactly one while the level goes on. If the count stays, the
            // touch was not taken, and the loop could go on for ever.
            const int moves = Game().AllowedMove();
            Touch(best->InputTiles());
            ASSERT_TRUE(Until([this] { return Page().IsGameEnd() || IsPlayersTurn(); })) << "the board does not come to rest";
            if (!Page().IsGameEnd()) ASSERT_EQ(Game().AllowedMove(), moves - 1) << "a move was refused";
        }
        const auto follows = []
        { return PopupUtility::CurrentPopup().As<ClearPopup>() || PopupUtility::CurrentPopup().As<ContinuePopup>(); };
        // A level that is won leads to the ClearPopup, one that has run out of moves to the
        // ContinuePopup.
        ASSERT_TRUE(Until(follows)) << "nothing follows the end";
        Step(150);
    }
    /// Nothing of the level stays behind.
    void Leave()
    {
        PageManager::Clear();
        PopupUtility::CloseAll();
        Step(240); // a companion rests for up to three seconds after he has cheered
        // Each pooled item still in use is reported with its path, so that one run names all of
        // them.
        for (const Node* left : Q7NModule::VQPool::Pool::GetUsingItems()) ADD_FAILURE() << left->Path() << " stayed behind";
        ExpectNothingHeld();
    }
    // Puts score, moves and the piece of each tile into one text, with "-" for a tile without a
    // piece, so that two plays can be compared at once.
    std::string Picture() const
    {
        std::string text = fmt::format("{} points, {} moves:", Game().Score(), Game().AllowedMove());
        for (const Tile* tile : Game().Tiles()) text += fmt::format(" {}", tile->Piece() ? tile->Piece()->ToString() : "-");
        return text;
    }
    static void Press(std::string_view button) { Tap(*Ptr(PopupUtility::CurrentPopup()->GetNode().FindBelow(button))); }
};

}
