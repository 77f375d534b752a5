/*
 * Carries a level in progress over a restart of the program. After a move, the registered step
 * calls Serialize, which gathers the board and everything around it into one GameSaveData and
 * stores it as Base64 text beside the app version and the level set. At start-up OnLoading checks
 * those two, then decodes and validates the record and hands it to InterruptedLevel, where it
 * waits to be resumed. OnEndGame closes the cycle by emptying the store and blocking further
 * captures for that level.
 */
#include "game/play/save/GameSaveManager.h"

#include "engine/core/Encoding.h"
#include "foundation/utility/SemanticVersion.h"
#include "foundation/utility/TimeTracker.h"
#include "game/analytics/LogHelper.h"
#include "game/app/Director.h"
#include "game/boosters/BoosterHelper.h"
#include "game/boosters/characters/CharacterBoosterHelper.h"
#include "game/data/ABTest.h"
#include "game/data/OnlyOnce.h"
#include "game/data/SavedValue.h"
#include "game/flow/level_popups/ContinueManager.h"
#include "game/flow/tutorial/TutorialManager.h"
#include "game/levels/InterruptedLevel.h"
#include "game/levels/LevelRecords.h"
#include "game/levels/PlayerInfo.h"
#include "game/play/InGameEvents.h"
#include "game/rewards/Stake.h"
#include "game/rules/definition/AfterMoveSteps.h"
#include "match3/formats/recovery/PlayRecoverySerializationManager.h"
#include "platform/core/Profile.h"

using namespace Custom;
using Gildrake::PlayRecoverySerializer::PlayRecoverySerializationManager;
using Vorteq::Profile;

namespace GameSave
{

namespace
{

// Version and level set are stored apart from the record, so OnLoading can reject a save without
// decoding it.
SavedValue<std::string> savedLevel{std::string(GameSaveManager::SaveKey), OnPhone}, savedByVersion{"GameSave_SaveDataAppVersion", OnPhone},
    savedInLevelSet{"GameSave_SaveDataLevelSet", OnPhone};

class GameSaveAfterMatchStep : public AfterMatchStep
{
public:
    Task<StepResult> Activate(IPlayGameController& controller, bool) override
    {
        // There is no manager while no controller is set; the step still reports FINISHED, so the
        // chain after a move goes on.
        if (const auto saver = GameSaveManager::Current()) saver->Serialize(controller);
        return Task<StepResult>::Done(StepResult::FINISHED);
    }
};

const ListEntry savesAfterEachMove(AfterMoveSteps, AfterMove::SaveGame, New<GameSaveAfterMatchStep>);

const ListEntry keepsWhatIsOwed(ContinueManager::OwesMoves, 10, []
{
    if (const auto saver = GameSaveManager::Current()) saver->KeepContinues();
});

const ListEntry loadsTheSave(Director::BeforePlatform, Director::Early::GameSave, []
{
    GameSaveManager::OnLoading();
    return Task<>::Done();
});

GameSaveData ConvertToSaveData(IPlayGameController& controller)
{
    GameSaveData save;
    save.playControllerData.oneBasedLevelIndex = CurrentGameData::PlayParam()->oneBasedLevelIndex;
    save.playControllerData.levelPlayMode = int(CurrentGameData::PlayParam()->LevelPlayMode);
    save.playControllerData.playRecoveryData = PlayRecoverySerializationManager::SaveWithFixedRecords(controller);
    save.characterBoosterData = CharacterRecord(CharacterBoosterHelper::SaveData());
    LogHelper::WriteTo(save.clearInfoData);
    // Throws std::bad_cast for a controller that does not count shuffles; the guard in Serialize
    // then keeps the earlier save.
    save.clearInfoData.shuffleCount = dynamic_cast<ICountsShuffles&>(controller).ShuffleCount();
    save.inGameCollectEventData = InGameEventController::SavePlaying();
    for (const BoosterIndex index : BoosterHelper::WaitingBoosters()) save.waitingBoosters.push_back(int(index));
    save.continueData = ContinueManager::SaveData();
    return save;
}

/// Clearing it would move the player there.
void CheckThatThePlayerHasReached(const PlayControllerGameSaveData& level)
{
    if (!LevelKind::Of(LevelPlayMode(level.levelPlayMode)).isOfTheMap) return;
    // With 12 as both the highest level entered and the highest cleared, the limit is max(12, 13)
    // = 13: level 13 passes and 14 throws.
    if (level.oneBasedLevelIndex > std::max(PlayerInfo::HighestEnteredLevelIndex(), PlayerInfo::HighestClearedLevelIndex() + 1))
        throw std::out_of_range(fmt::format("the player has not reached level {}", level.oneBasedLevelIndex));
}

}

// ---- in a level

Ptr<GameSaveManager> GameSaveManager::Current()
{
    struct OfThisLevel
    {
        Ref<GameSaveManager> saver = New<GameSaveManager>();
    };
    // The manager is held as a part of the current level's data, so its hasEnded flag does not
    // carry over to the next level.
    return CurrentGameData::Controller() ? CurrentGameData::Part<OfThisLevel>().saver : nullptr;
}

bool GameSaveManager::CanSave(const IPlayGameController& playGameController)
{
    if (playGameController.IsCloned()) return false;
    const Ptr<IPlaySceneHandler> page = CurrentGameData::PlaySceneHandler;
    if (!page || !page->IsRestorable(playGameController) || TutorialManager::IsShowing()) return false;
    const Ptr<PlayPageParam> level = CurrentGameData::PlayParam();
    return level && level->IsPlayersOwn();
}

void GameSaveManager::Serialize(IPlayGameController& controller)
{
    // After the end, a late step would otherwise write back the level that OnEndGame has just
    // discarded.
    if (hasEnded || Delay::count > 0 || !CanSave(controller)) return;
    Guard([&]
    {
        // The record is complete before the first stored value changes, so an exception while
        // gathering leaves the earlier save whole.
        const GameSaveData save = ConvertToSaveData(controller);
        // Without recovery data the record would be rejected by Read, so the last usable save is
        // kept instead.
        if (!save.playControllerData.playRecoveryData) return;
        savedLevel = Base64::Encode(Q7NModule::FixedRecords::Serialize(save));
        savedByVersion = Profile::CurrentVersion();
        savedInLevelSet = ABTest::CurrentLevelSetName();
        Stake::Settle();
        Q7NLogger::Log("GameSaveManager_Serialize");
    });
}

void GameSaveManager::OnApplicationPause(const IPlayGameController& controller)
{
    // Writes nothing but the log; what would be restored is the capture made by the last
    // Serialize.
    if (CanSave(controller)) return Q7NLogger::Log("GameSaveManager_Save");
    const Ptr<PlayPageParam> level = CurrentGameData::PlayParam();
    Q7NLogger::Log("GameSaveManager_Save : 중간 저장 안되는 상황 {}", level ? NameOf(level->LevelPlayMode) : "");
}

void GameSaveManager::KeepContinues()
{
    const std::string text = savedLevel();
    if (hasEnded || text.empty()) return;
    Guard([&]
    {
        // Decodes the stored record, replaces only the continue data and writes it back. If Read
        // throws, the guard leaves the text as it was.
        GameSaveData save = Read(Base64::Decode(text));
        save.continueData = ContinueManager::SaveData();
        savedLevel = Base64::Encode(Q7NModule::FixedRecords::Serialize(save));
    });
}

void GameSaveManager::OnCompleteRecoverGame()
{
    // Drops only the record waiting in InterruptedLevel and, unlike Discard, does not empty
    // savedLevel, so the level can still be restored if the program ends before the next capture.
    if (InterruptedLevel::Forget()) LogHelper::SendCustomLog("GameSave_OnCompleteRecoverGame");
}

void GameSaveManager::OnEndGame()
{
    // Set before the store is emptied, so neither Serialize nor KeepContinues can fill it again
    // for this level.
    hasEnded = true;
    Discard();
    Stake::Settle();
    Q7NLogger::Log("GameSaveManager_OnEndGame");
}

void GameSaveManager::Discard()
{
    // An empty text stands for no save, which is why OnLoading tests for emptiness as well as for
    // IsStored.
    savedLevel = "";
    InterruptedLevel::Forget();
}

// ---- at the start

/// Once: older versions wrote saves that this one must not read.
bool GameSaveManager::IsUpdateUser()
{
    using Q7NModule::Utility::Q7NVersion;
    return OnlyOnce::IsOnlyOnce("ErrorSaveUserClearKey") &&
           Guard([] { return Q7NVersion(Profile::InstallVersion()) < Q7NVersion("25.0124.00"); });
}

void GameSaveManager::OnLoading()
{
    // Done first, so that each early return below leaves nothing waiting to be resumed.
    InterruptedLevel::Forget();
    if (IsUpdateUser()) return Q7NLogger::Log("GameSaveManager_OnLoading_File UpdateUser Clean!");
    if (!savedLevel.IsStored()) return Q7NLogger::Log("GameSaveManager_OnLoading_File doesn't exist");
    const std::string text = savedLevel(), version = savedByVersion();
    if (text.empty()) return Q7NLogger::Log("GameSaveManager_OnLoading_File is empty");
    // Both must match exactly; a save from a newer version is dropped just as one from an older
    // version is.
    if (version != Profile::CurrentVersion() || savedInLevelSet() != ABTest::CurrentLevelSetName())
    {
        Discard();
        return LogHelper::SendCustomLog("GameSave_OnLoading_Updated", {version});
    }
    try
    {
        const std::string bytes = Base64::Decode(text);
        GameSaveData save = Read(bytes);
        CheckThatThePlayerHasReached(save.playControllerData);
        // Reached only when reading and the level check have both passed; the record is moved away
        // here, so the log below uses the raw bytes.
        InterruptedLevel::Keep(std::move(save));
        LogHelper::SendCustomLog("GameSave_OnLoading", {bytes.size(), version});
    }
    catch (const std::exception& error) // what cannot be read stays, until another level is saved over it
    {
        Q7NLogger::LogError("GameSaveManager_OnLoading_Deserialize Failed: {}", error.what());
    }
}

GameSaveData GameSaveManager::Read(std::string_view bytes)
{
    auto save = Q7NModule::FixedRecords::Deserialize<GameSaveData>(bytes);
    const PlayControllerGameSaveData& level = save.playControllerData;
    // Numbers from the store are not yet trusted: level 0, or a mode that LevelKind does not list,
    // is rejected before anything uses it.
    if (level.oneBasedLevelIndex < 1 || !LevelKind::All.Has(LevelPlayMode(level.levelPlayMode)))
        throw std::out_of_range(fmt::format("there is no level {} of mode {}", level.oneBasedLevelIndex, level.levelPlayMode));
    if (!level.playRecoveryData) throw std::invalid_argument("it has no board");
    // The result is dropped: the board is read here so that a damaged one fails now and not when
    // the level is resumed.
    PlayRecoverySerializationManager::Read(*level.playRecoveryData);
    return save;
}

}
