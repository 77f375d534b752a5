/*
 * Checks that a level interrupted by the end of the process goes on from its stored save, and that
 * nothing the player paid is lost or given twice. Most tests enter a level, kill the game at a
 * chosen moment or at any frame, start it again and compare the board, moves, lives and wallet.
 * The save is one preference entry that holds encoded bytes, with the board as a snapshot nested
 * inside. Later tests cover replaying, leaving and winning, which remove the save, and saves that
 * are damaged or do not fit the player.
 */
#include "engine/core/Encoding.h"
#include "engine/store/Folders.h"
#include "game/app/SwitchSceneManager.h"
#include "game/boosters/BoosterHelper.h"
#include "game/boosters/characters/CharacterBoosterHelper.h"
#include "game/flow/level_popups/ContinueManager.h"
#include "game/flow/level_popups/FreeMovesHelper.h"
#include "game/levels/GameSaveData.h"
#include "game/levels/PlayerInfo.h"
#include "game/lobby/welcome_back/WelcomeBackHelper.h"
#include "game/play/PlayPage.h"
#include "game/play/save/GameSaveManager.h"
#include "game/rewards/CustomHeartController.h"
#include "game/rewards/Stake.h"
#include "game/rules/definition/CustomColorIndex.h"
#include "game/rules/definition/CustomGameInitializer.h"
#include "match3/abilities/NormalPiece.h"
#include "match3/formats/binary/FixedRecordsSerializer.h"
#include "match3/formats/json/JsonSerializer.h"
#include "match3/model/EntityRoles.h"
#include "match3/play/EditGameController.h"
#include "platform/store/Wallet.h"
#include "tests/game/economy/Owning.h"
#include "tests/game/play/Snapshots.h"
#include "tests/GameTest.h"
#include "tools/levels/LevelSketch.h"
#include "ui_framework/pages/PageManager.h"

#include <random>

// Has the signature of a libFuzzer entry point, so the test at the end can feed it bytes directly.
// C linkage makes the plain name the one to link against.
extern "C" int FuzzSaves(const uint8_t* data, size_t size);

namespace Custom
{

namespace
{

using GameSave::GameSaveManager;

class SavedLevel : public GameTest
{
protected:
    // With eleven levels cleared, level 12 is the next to play. The saves made here belong to it,
    // and a clear of it is visible as progress.
    SavedLevel() { PrepareCleared(11); }

    static PlayPage& Page() { return *Q7NModule::Thimbrel::PageManager::CurrentPage().As<PlayPage>(); }
    // The save is kept as Base64 text, and without a save this is the empty string. That is how
    // the tests tell that a level is gone.
    static std::string StoredBytes() { return Base64::Decode(PlayerPrefsHelper::GetString("GameSave")); }
    static int Coins() { return Q7NPlatform::Store::Wallet::GetItemCount("coin"); }
    static int Pieces(EntityIndex kind) { return Page().Controller()->GetEntityCount(kind); }
    static int Specials() { return Pieces(EntityIndex::LINE_PIECE) + Pieces(EntityIndex::BOMB_PIECE) + Pieces(EntityIndex::RAINBOW_PIECE); }
    static int Lives() { return HeartSystemHelper::GetCurrentHeartCount(); }

    static void EnterLevelWithBlockers()
    {
        // The sketch is loaded into an edit controller only to turn it into binary level bytes,
        // which are then opened as level 12. The board has seven waffles in the bottom row, one
        // machine and 9 moves. The goal of 500 pieces keeps a single move from winning the level
        // by chance.
        const auto drawn = New<EditGameController>(CustomGameInitializer::Initializer(), nullptr);
        drawn->InitializeBeforeLoad();
        JsonSerializer::JsonSerializationManager::LoadWithoutInitialize(*drawn, LevelSketch::ToJson(R"(moves 9
            colors red yellow green blue
            goal waffle
            goal any 500
            W = waffle durability=3
            M = machine
            +++++++
            ???????
            ??M????
            ???????
            ?-?????
            ???????
            WWWWWWW)"));
        const auto level = New<PlayPageParam>();
        level->oneBasedLevelIndex = 12;
        level->levelBytes = FixedRecordSerializer::FixedRecordsSerializationManager::Save(*drawn);
        WaitForPage();
        SwitchSceneManager::SwitchPage<PlayPage>(level);
        WaitForPage();
        WaitForTurn();
    }
    // Leaves a save with one move made, so 8 of 9 are left, and returns its stored text. The
    // process ends without leaving the level in the regular way.
    static std::string PlayedAndKilled()
    {
        return PlayAndKill([]
        {
            EnterLevelWithBlockers();
            MakeMove();
            WaitForTurn();
            return PlayerPrefsHelper::GetString("GameSave");
        });
    }
};

TEST_F(SavedLevel, KilledAtAnyFrameItGoesOnFromTheLastCaptureAndCostsNoSecondLife)
{
    const int states = KillAtAnyFrame(
        []
    {
        EnterLevelWithBlockers();
        // Sixty destroyed red pieces give the character booster progress, so its part of the save
        // has something to compare.
        for (int i = 0; i < 60; ++i) CharacterBoosterHelper::OnDestroyEntity(*New<NormalPiece>(CustomColorIndex::RED));
        MakeMove();
        LoseLevel();
        Step(30);
        Page().Controller()->ContinueGame(5);
        // The save must hold the five new moves in the same frame as ContinueGame, before any
        // Step. A kill right here would otherwise bring back a lost level.
        EXPECT_EQ(Snapshots::Read(*GameSaveManager::Read(StoredBytes()).playControllerData.playRecoveryData).allowedMove, 5);
        Step();
    }, []
    {
        const std::string bytes = StoredBytes();
        if (bytes.empty()) return;
        // The save is read before play goes on, because a later capture replaces the stored one.
        // The board is compared as soon as it has tiles, for the same reason.
        const GameSave::GameSaveData saved = GameSaveManager::Read(bytes);
        WaitUntil([] { return CurrentGameData::PlayController() && !CurrentGameData::PlayController()->Tiles().empty(); });
        EXPECT_TRUE(KeptOf(*Snapshots::SaveWithFixedRecords(*CurrentGameData::PlayController())) ==
                    KeptOf(*saved.playControllerData.playRecoveryData));
        EXPECT_EQ(CharacterBoosterHelper::SaveData(), CharacterBoosterGameSaveData(saved.characterBoosterData));
        EXPECT_EQ(CurrentGameData::LevelIndex(), 12);
        WaitForPage();
        WaitForTurn();
        // Entering took one of five lives. Resuming must not take another.
        EXPECT_EQ(Lives(), 4);
    });
    // Guards against a pass in which the kills met hardly any different state.
    EXPECT_GT(states, 4);
}

TEST_F(SavedLevel, KilledInTheFrameThatPaysForAContinueItsMovesAndPiecesComeOnce)
{
    const int before = PlayAndKill([]
    {
        EnterLevelWithBlockers();
        // Four earlier offers make the one after LoseLevel the fifth, which costs 4900 coins and
        // brings four boosters. Owning just that sum makes a wallet of 0 the sign that it has been
        // paid.
        for (int offer = 1; offer < 5; ++offer) ContinueManager::OnOutOfMoveLevel();
        Own(ItemId::Coin, 4900);
        LoseLevel();
        WaitUntil([] { return CanTap("ContinuePopup/Coins"); });
        const int specials = Specials();
        // While this tile is held the board does not rest, so the bought pieces are still missing
        // when the process ends. They can then come only from what was saved.
        const TileHold busy = Page().Controller()->GetTile(3, 3)->Hold(); // the pieces wait for the board to rest
        const Vector2 button = OnScreen(*Find("ContinuePopup/Coins"));
        Input::Press(button);
        Step();
        Input::Release(button);
        WaitUntil([] { return Coins() == 0; });
        EXPECT_EQ(Specials(), specials);
        return specials;
    });
    // The second start shows that the purchase is not handed out again: still 0 coins, 5 moves and
    // four more special pieces than before.
    for (int start = 0; start < 2; ++start)
        PlayAndKill([before]
        {
            WaitForTurn();
            EXPECT_EQ(std::tuple(Coins(), Page().Controller()->AllowedMove(), Specials()), std::tuple(0, 5, before + 4));
        });
}

TEST_F(SavedLevel, KilledInTheFrameThatSpendsAStartBoosterItComesWithTheFreeMoves)
{
    PlayAndKill([]
    {
        GoToLobby();
        Own(ItemId::Rainbow, 1);
        BoosterHelper::SelectReadyBooster(BoosterIndex::START_WITH_RAINBOW_PIECE);
        FreeMovesHelper::OnAfterVideo();
        SwitchSceneManager::SwitchPage<PlayPage>(PlayPageParam::OfLevel(12));
        // The run ends in the frame in which the wallet loses the piece, whether or not it has
        // reached the board.
        WaitUntil([] { return Q7NPlatform::Store::Wallet::GetItemCount(ItemId::Rainbow) == 0; });
    });
    PlayAndKill([]
    {
        WaitForTurn();
        EXPECT_EQ(Pieces(EntityIndex::RAINBOW_PIECE), 1);
        EXPECT_EQ(Page().Controller()->AllowedMove(), Page().Controller()->InitialAllowedMove() + 2);
    });
}

TEST_F(SavedLevel, KilledAtAnyFrameWhatWasPutIntoItIsOnItsBoardOrComesBack)
{
    Prepare([]
    {
        Own(ItemId::Rainbow, 1);
        Own(ItemId::Hammer, 1);
        FreeMovesHelper::OnAfterVideo();
        WelcomeBackHelper::CacheAdditionalMove(5);
    });
    const auto hits = []
    {
        int durability = 0;
        for (const Tile* tile : Page().Controller()->PlayingTiles())
            if (const auto* blocker = tile->Piece() ? tile->Piece()->As<IDurability>() : nullptr) durability += blocker->Durability();
        // Seven waffles and the machine start with a durability of 3 each, 24 together. One hammer
        // blow leaves 23, so this returns 1.
        return 8 * 3 - durability; // of the waffles and the machine
    };
    KillAtAnyFrame(
        []
    {
        GoToLobby();
        BoosterHelper::SelectReadyBooster(BoosterIndex::START_WITH_RAINBOW_PIECE);
        EnterLevelWithBlockers();
        WaitUntil([] { return Pieces(EntityIndex::RAINBOW_PIECE) == 1; });
        WaitForTurn();
        Tap("Boosters/Hammer");
        const Vector2 waffle = OnScreen(*Page().Controller()->GetTile(3, 0));
        Drag(waffle, waffle, 1);
        WaitUntil([] { return Wallet::GetItemCount(ItemId::Hammer) == 0; });
        WaitForTurn();
    }, [hits]
    {
        WaitForPage();
        // Adds up what is still in hand and what is already on the board, so the sums are the same
        // wherever the kill fell. Moves are 2 from the video and 5 from the welcome gift, 7 in
        // all. Before the level opens they are counted in the helpers, afterwards as moves above
        // the 9 of the sketch.
        int moves = (FreeMovesHelper::CanAddMoves() ? 2 : 0) + WelcomeBackHelper::AdditionalMove();
        int lives = Lives(), rainbows = Wallet::GetItemCount(ItemId::Rainbow), hammers = Wallet::GetItemCount(ItemId::Hammer);
        if (SwitchSceneManager::CurrentPage == PageType::Play)
        {
            WaitForTurn();
            moves += Page().Controller()->AllowedMove() - 9;
            rainbows += Pieces(EntityIndex::RAINBOW_PIECE);
            hammers += hits();
            // The life that the open level took is counted back in, so 5 is expected on either
            // page.
            ++lives;
        }
        EXPECT_EQ(std::tuple(lives, moves, rainbows, hammers), std::tuple(5, 7, 1, 1));
        EXPECT_TRUE(GameSave::Stake::Open().empty());
    });
}

TEST_F(SavedLevel, LeftWhileItOpensItTakesNoMovesOfTheWelcomeGift)
{
    Prepare([] { WelcomeBackHelper::CacheAdditionalMove(5); });
    Play([]
    {
        // With 0 the level is left before the gift is added, with 5 after it. In both cases no
        // move was made, so the whole gift has to be there again.
        for (const int moves : {0, 5})
        {
            EnterLevel(12);
            Step(); // at first only the board comes in
            WaitUntil([moves] { return Page().Controller()->AllowedMove() == Page().Controller()->InitialAllowedMove() + moves; });
            Page().GoToLevelPageForce();
            WaitForPage();
            Wait(2);
            EXPECT_EQ(WelcomeBackHelper::AdditionalMove(), 5);
            EXPECT_TRUE(GameSave::Stake::Open().empty());
        }
    });
}

TEST_F(SavedLevel, ARestoredLevelIsPlayedOnAndReplayedFromItsBeginning)
{
    PlayedAndKilled();
    Play([]
    {
        WaitForTurn();
        Shoot("restored_level");
        EXPECT_EQ(Page().Controller()->AllowedMove(), 8);
        // This is the goal the level began with, not what is left of it after the first run's
        // pieces.
        EXPECT_EQ(Page().Controller()->Missions()[1]->GetInitialGoalCount(), 500);
        MakeMove();
        WaitForTurn();
        EXPECT_EQ(Page().Controller()->AllowedMove(), 7);
        Page().ReplayGame();
        EXPECT_EQ(StoredBytes(), "");
        WaitForTurn();
        EXPECT_EQ(Page().Controller()->AllowedMove(), Page().Controller()->InitialAllowedMove());
        // The first entry cost one life and the replay another, while resuming was free: 5 - 1 - 1
        // = 3.
        EXPECT_EQ(Lives(), 3);
        Page().GoToLevelPageForce();
        WaitForPage();
        EXPECT_EQ(StoredBytes(), "");
    });
}

TEST_F(SavedLevel, KilledInBonusTimeTheClearIsBookedAndTheLevelIsGone)
{
    const int coins = PlayAndKill([]
    {
        EnterLevelWithBlockers();
        PlayerInfo::WinStreakWithoutContinue = 3;
        WinLevel();
        WaitUntil([] { return PlayerInfo::HighestClearedLevelIndex() == 12; });
        EXPECT_EQ(StoredBytes(), "") << "in the same frame";
        WaitUntil([] { return Page().Controller()->GetCurrentStateIndex() == GameStateIndex::BONUS; });
        Wait(1);
        return Coins();
    });
    const int paid = Play([]
    {
        WaitForPage();
        EXPECT_EQ(SwitchSceneManager::CurrentPage, PageType::Level);
        EXPECT_EQ(PlayerInfo::HighestClearedLevelIndex(), 12);
        EXPECT_EQ(PlayerInfo::WinStreakWithoutContinue(), 4);
        EXPECT_EQ(Lives(), 5);
        return Coins();
    });
    // The clear is worth 20 coins and each of the nine unused moves at least one, so 29 or more
    // are due on top of what was there at the kill.
    EXPECT_GE(paid, coins + 20 + 9) << "also for the nine moves that were left";
    EXPECT_EQ(Play([] { return WaitForPage(), Coins(); }), paid) << "once";
}

TEST_F(SavedLevel, ASaveThatCannotBeTrustedLeadsToTheLobby)
{
    using Save = GameSave::PlayControllerGameSaveData;
    const std::string bytes = Base64::Decode(PlayedAndKilled());
    const auto changed = [&](const std::function<void(Save&)>& change)
    {
        GameSave::GameSaveData save = GameSaveManager::Read(bytes);
        change(save.playControllerData);
        return Base64::Encode(Q7NModule::FixedRecords::Serialize(save));
    };
    // The outer save still decodes after this change. The unknown mission sits in the nested
    // snapshot and shows only when the board is built.
    const auto withUnknownMission = [](Save& save)
    {
        auto snapshot = Snapshots::Read(*save.playRecoveryData);
        snapshot.missions->at(0).missionIndex = 77;
        save.playRecoveryData = Q7NModule::FixedRecords::Serialize(snapshot);
    };
    const ExpectedFailure expected("has no board");
    // The last column tells whether the entry stays stored after the refusal. The first four are
    // left as they are; the last two lead to an empty entry. Level 13 is too far ahead because
    // only 11 levels are cleared.
    const std::tuple<const char*, const char*, std::string, bool> faults[] = {
        {"cut short", "GameSave", Base64::Encode(bytes.substr(0, bytes.size() / 2)), true},
        {"its board cut short", "GameSave", changed([](Save& save) { save.playRecoveryData->resize(300); }), true},
        {"a level far ahead", "GameSave", changed([](Save& save) { save.oneBasedLevelIndex = 13; }), true},
        {"no such mode", "GameSave", changed([](Save& save) { save.levelPlayMode = 9; }), true},
        {"no such mission", "GameSave", changed(withUnknownMission), false},
        {"another version", "GameSave_SaveDataAppVersion", "25.0301.00", false}};
    for (const auto& [fault, key, value, isKept] : faults)
    {
        SCOPED_TRACE(fault);
        Prepare([&]
        {
            // The sound save goes in first. A fault under the same key replaces it, while the
            // version fault leaves it whole and changes only the entry beside it.
            PlayerPrefsHelper::SetString("GameSave", Base64::Encode(bytes));
            PlayerPrefsHelper::SetString(key, value);
        });
        PlayAndKill([&]
        {
            WaitForPage();
            EXPECT_EQ(SwitchSceneManager::CurrentPage, PageType::Level);
            EXPECT_EQ(PlayerInfo::HighestClearedLevelIndex(), 11);
            EXPECT_EQ(PlayerPrefsHelper::GetString("GameSave"), isKept ? value : "");
            EXPECT_FALSE(GameSave::InterruptedLevel::IsWaiting());
        });
    }
}

TEST(SaveReader, DamagedBytesAreReadOrRefused)
{
    const std::string sound = ReadFile(Folders::Assets().parent_path() / "tests/fuzz/saves/blockers");
    ASSERT_NO_THROW(GameSaveManager::Read(sound));
    // A cut anywhere has to throw, also at length 0. The step of 97 bytes keeps the number of
    // reads small.
    for (size_t length = 0; length < sound.size(); length += 97) EXPECT_ANY_THROW(GameSaveManager::Read(sound.substr(0, length))) << length;
    std::mt19937 random(1);
    for (int round = 0; round < (std::getenv("ROUNDS") ? std::atoi(std::getenv("ROUNDS")) : 200); ++round)
    {
        std::string bytes = sound;
        // Changes one to three bytes, as round % 3 runs from 0 to 2. Both a read and a refusal are
        // fine here; only a crash or an escaping exception fails. The fixed seed repeats the same
        // damage in each run.
        for (int i = 0; i <= round % 3; ++i) bytes[random() % bytes.size()] = char(random());
        FuzzSaves(reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size());
    }
}

}

}
