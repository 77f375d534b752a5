/*
 * Builds bundle names and paths from a data set, event, package and level number, loads the assets
 * found there, and fills a controller from a level's bytes. Loading a level's text also records
 * its data set and file name, which difficulty lookups and the later reading of the bytes rely on,
 * so the text is to be loaded before the controller is filled. Filling normally runs over several
 * frames, but an interrupted level, or one whose gradual load threw, is filled in one go.
 */
#include "game/levels/LevelDownloadHelper.h"

#include "engine/core/OrderedMap.h"
#include "engine/core/Threads.h"
#include "engine/scene/Template.h"
#include "foundation/utility/TimeTracker.h"
#include "game/data/ABTest.h"
#include "game/data/Define.h"
#include "game/levels/InterruptedLevel.h"
#include "game/levels/LevelEpisodeData.h"
#include "match3/formats/binary/FixedRecordsSerializer.h"
#include "match3/formats/recovery/PlayRecoverySerializationManager.h"
#include "match3/model/IPlayGameController.h"
#include "platform/asset_bundles/AssetBundleHelper.h"
#include "ui_framework/pools/Pool.h"

namespace Custom
{

using FixedRecordSerializer::FixedRecordsSerializationManager;
using PlayRecoverySerializer::PlayRecoverySerializationManager;
using Q7NModule::Utility::ANRLoggingTimeTracker;

static std::string LevelFile(const std::string& dataSetPostfix, int level, const std::string& eventName, const std::string& packageName)
{
    // For set X, level 12 and the normal event and package this gives
    // Assets/Data/binary/X/000_NORMAL/000_NORMAL/12. Callers add the ending, .bytes or _mask.png.
    return fmt::format("{}/{}/{}/{}", LevelDownloadHelper::GetLevelDataRootDirectory(dataSetPostfix), eventName, packageName, level);
}

/// Tools come here without the game's start.
static void OpenBundles()
{
    if (!AssetBundleHelper::IsInitialized()) AssetBundleHelper::InitializeOffline();
}

static Ref<TextAsset> LoadLevelText(const std::string& bundleName, const std::string& path)
{
    OpenBundles();
    return AssetBundleHelper::LoadAsset<TextAsset>(bundleName, path);
}

/// A level does without one, so its absence is no error.
static Ref<Texture> LoadLevelMask(const std::string& bundleName, const std::string& path)
{
    OpenBundles();
    return AssetBundleHelper::HasAsset(bundleName, path) ? AssetBundleHelper::LoadAsset<Texture>(bundleName, path) : nullptr;
}

// ---- data sets

std::string& LevelDownloadHelper::CurrentPostfix()
{
    // Starts as the master set, so there is a usable answer before any level has been loaded.
    [[clang::no_destroy]] static std::string postfix = DataSetManager::MasterSetName;
    return postfix;
}

std::string LevelDownloadHelper::OriginLevelPostfix() { return ABTest::CurrentLevelSetName(); }

void LevelDownloadHelper::SetCurrentLevelPostfixOnEditor(const std::string& postfix)
{
    // Outside test builds the call does nothing. In them the choice lasts until the next level
    // text is loaded, which sets the postfix again.
    if (Define::IsTesting()) CurrentPostfix() = postfix;
}

std::string LevelDownloadHelper::GetDatasetBundleName(const std::string& dataSetPostfix)
{
    std::string name = "dataset/" + dataSetPostfix;
    // Only the bundle name is lower case; the path inside the bundle keeps the case of the set.
    // Set_B lies in dataset/set_b under Assets/Data/binary/Set_B.
    for (char& letter : name)
        if (letter >= 'A' && letter <= 'Z') letter = char(letter + ('a' - 'A'));
    return name;
}

std::string LevelDownloadHelper::GetLevelDataRootDirectory(const std::string& dataSetPostfix)
{
    return "Assets/Data/binary/" + dataSetPostfix;
}

// ---- files

Ref<TextAsset> LevelDownloadHelper::LoadDefaultLevelTextAsset(const std::string& dataSetPostfix, int oneBasedLevelIndex)
{
    Q7NLogger::Log("Called LevelDownloadHelper:LoadDefaultLevelTextAsset({},{})", dataSetPostfix, oneBasedLevelIndex);
    return LoadCustomPathLevelTextAsset(dataSetPostfix, oneBasedLevelIndex, NormalEventName, NormalPackageName);
}

bool LevelDownloadHelper::HasLevel(const std::string& dataSetPostfix, int oneBasedLevelIndex, const std::string& eventName,
                                   const std::string& packageName)
{
    OpenBundles();
    return AssetBundleHelper::HasAsset(GetDatasetBundleName(dataSetPostfix),
                                       LevelFile(dataSetPostfix, oneBasedLevelIndex, eventName, packageName) + ".bytes");
}

Ref<TextAsset> LevelDownloadHelper::LoadCustomPathLevelTextAsset(const std::string& dataSetPostfix, int oneBasedLevelIndex,
                                                                 const std::string& eventName, const std::string& packageName)
{
    Q7NLogger::Log("Called LevelDownloadHelper:LoadCustomPathLevelTextAsset({},{},{},{})", dataSetPostfix, oneBasedLevelIndex, eventName,
                   packageName);
    // Both are set before the load and even if it fails. When the master set steps in, the nested
    // call overwrites them, so they name the file that was tried last.
    CurrentPostfix() = dataSetPostfix;
    lastLevelFile = LevelFile(dataSetPostfix, oneBasedLevelIndex, eventName, packageName) + ".bytes";
    Ref<TextAsset> level;
    {
        const auto tracker = ANRLoggingTimeTracker::Get("AssetBundleHelper.LoadAsset");
        level = LoadLevelText(GetDatasetBundleName(dataSetPostfix), lastLevelFile);
    }
    // The second try asks for the master set and so ends here, even with null; there are at most
    // two tries. The fallback drops the event and package, so a missing event level 7 of another
    // set becomes ordinary level 7 of the master set.
    if (level.Get() || dataSetPostfix == DataSetManager::MasterSetName) return level;
    return LoadDefaultLevelTextAsset(DataSetManager::MasterSetName, oneBasedLevelIndex);
}

Ref<Texture> LevelDownloadHelper::LoadDefaultLevelMask(const std::string& dataSetPostfix, int oneBasedLevelIndex)
{
    return LoadCustomLevelMask(dataSetPostfix, oneBasedLevelIndex, NormalEventName, NormalPackageName);
}

Ref<Texture> LevelDownloadHelper::LoadCustomLevelMask(const std::string& dataSetPostfix, int oneBasedLevelIndex,
                                                      const std::string& eventName, const std::string& packageName)
{
    // Unlike the level text, a mask has no fallback to the master set. To match a level that came
    // from there, pass the postfix that GetCurrentLevelPostfix gives after its text was loaded.
    return LoadLevelMask(GetDatasetBundleName(dataSetPostfix),
                         LevelFile(dataSetPostfix, oneBasedLevelIndex, eventName, packageName) + "_mask.png");
}

Ref<Texture> LevelDownloadHelper::LoadTutorialMask(const std::string& prefix, int oneBasedLevelIndex, int zeroBasedStepIndex)
{
    // Only levels below 5 are looked up; from 5 on the answer is null without asking the bundle.
    if (oneBasedLevelIndex >= 5) return nullptr;
    return LoadLevelMask("tutorial",
                         fmt::format("Assets/Data/binary/Tutorial/{}_{}_{}_mask.png", prefix, oneBasedLevelIndex, zeroBasedStepIndex));
}

Ref<TextAsset> LevelDownloadHelper::LoadLevelsDifficulty(const std::string& dataSetPostfix)
{
    const std::string path = GetLevelDataRootDirectory(dataSetPostfix) + "/LevelsDifficulty.txt",
                      bundle = GetDatasetBundleName(dataSetPostfix);
    // The platform is used for the log line alone.
    const auto platform = Q7NModule::AssetBundleManager::AssetBundleVersionHelper::GetCurrentRuntimePlatformString();
    Q7NLogger::Log("LoadLevelsDifficulty: {}, {}, {}", platform, path, bundle);
    return LoadLevelText(bundle, path);
}

ThemeInfo* LevelDownloadHelper::LoadThemeInfo()
{
    const auto tracker = ANRLoggingTimeTracker::Get("LevelDownloadHelper.LoadThemeInfo");
    Q7NLogger::Log("Called LevelDownloadHelper:LoadThemeInfo() START");
    // Only a table that was read is kept, so a failed load is tried again at the next call. Once
    // filled, the cache is not replaced here, which lets LevelEpisodeData hold on to the returned
    // pointer.
    if (!cachedThemeInfo)
    {
        Q7NLogger::Log("Called LevelDownloadHelper:LoadThemeInfo() LOAD NEW...");
        const std::string master = DataSetManager::MasterSetName;
        const auto file = LoadLevelText(GetDatasetBundleName(master), GetLevelDataRootDirectory(master) + "/ThemeInfo.asset");
        if (file.Get()) Guard([&] { cachedThemeInfo = ThemeInfo::Read(file->text); });
        if (!Assertion::Check(cachedThemeInfo.has_value(), "(LoadThemeInfo) cachedThemeInfo is null!")) return nullptr;
        // Passes the number on so that LevelEpisodeData::MaxLevel can answer without loading the
        // table.
        LevelEpisodeData::SetMaxLevel(cachedThemeInfo->MaxLevel);
        Q7NLogger::Log("Called LevelDownloadHelper:LoadThemeInfo() LOAD COMPLETE!");
    }
    Q7NLogger::Log("Called LevelDownloadHelper:LoadThemeInfo() END");
    return &*cachedThemeInfo;
}

// ---- filling a controller

Task<> LevelDownloadHelper::LoadGameData(Ref<IGameController> controller, std::string levelBytes, Cancellation::Token whileWanted)
{
    Q7NLogger::Log("Called LevelDownloadHelper.LoadGameData()");
    // At once: a second InitializeAfterLoad would take the restored counts away.
    if (GameSave::InterruptedLevel::IsWaiting()) co_return LoadGameDataImmediate(*controller, levelBytes);
    std::string failure;
    try
    {
        co_await LoadGradually(controller, levelBytes, whileWanted).OrThrow();
    }
    catch (const std::exception& error)
    {
        // The text is copied because the exception is gone once the handler ends.
        failure = error.what();
    }
    if (failure.empty()) co_return;
    Assertion::Check(false, fmt::format("(LevelDownloadHelper.LoadGameData) Fail to Async Load: {}", failure));
    // The gradual load may have stopped at any step, so the whole level is loaded again into the
    // same controller.
    LoadGameDataImmediate(*controller, levelBytes);
}

Task<> LevelDownloadHelper::LoadGradually(Ref<IGameController> controller, std::string levelBytes, Cancellation::Token whileWanted)
{
    controller->InitializeBeforeLoad();
    // A copy, since another level's text may be loaded while this coroutine is suspended and
    // change the shared name.
    const std::string name = lastLevelFile;
    // The worker gets its own copies of the bytes and the name and only parses. The controller is
    // not touched inside the lambda.
    const auto level =
        co_await Threads::Run([levelBytes, name] { return FixedRecordsSerializationManager::Read(levelBytes, name); }).OrThrow();
    if (level) FixedRecordsSerializationManager::Fill(*controller, *level, name);
    co_await Frame.Next(whileWanted);

    // Counted per class so that each pool is warmed once with the full number: 12 entities of one
    // class and 3 of another ask for 12 and 3 views.
    OrderedMap<std::string, int> counts; // in the order in which the kinds come
    for (const Tile* tile : controller->Tiles())
        for (const Entity* entity : tile->Entities()) ++counts[entity->ClassName()];
    for (const auto& [kind, count] : counts)
    {
        if (Template::Exists(kind)) // not every kind has a view of its own
            co_await Q7NModule::VQPool::Pool::WarmUpItemAsync(kind, count, 60, 2).OrThrow();
        // A frame passes after each kind, so the warm-ups do not all fall into one frame.
        co_await Frame.Next(whileWanted);
    }
    co_await Frame.Next(whileWanted);
    {
        const auto tracker = ANRLoggingTimeTracker::Get("LevelDownloadHelper.Controller.InitializeAfterLoad");
        // Comes last, when the controller is filled and the views it may need have been warmed up.
        controller->InitializeAfterLoad();
    }
    co_await Frame.Next(whileWanted);
}

void LevelDownloadHelper::LoadGameDataImmediate(IGameController& controller, std::string_view levelBytes)
{
    Q7NLogger::Log("Called LevelDownloadHelper.LoadGameDataImmediate()");
    // The two kinds of bytes need different readers, and the waiting record decides between them,
    // not the bytes. For an interrupted level the controller must be an IPlayGameController, or
    // the cast throws.
    if (GameSave::InterruptedLevel::IsWaiting())
        PlayRecoverySerializationManager::LoadWithFixedRecords(dynamic_cast<IPlayGameController&>(controller), levelBytes);
    else FixedRecordsSerializationManager::Load(controller, levelBytes, lastLevelFile);
}

}
