/*
 * Loads the lessons of a data set into a cached list, decides whether one is due, and paints the
 * board pictures for its steps. GetTutorial and GetTutorialList go through CacheTutorialIfNeed,
 * which reloads when the list is empty or the current data set differs from the cached one; a
 * reload replaces the list, so a lesson in use is kept through its Ref. Whether a player has seen
 * a lesson is a saved flag under a key built from type and level. CacheBoardMaskAsync makes the
 * pictures ahead, over several frames, and GetTutorialBoardMask makes one on the spot when none is
 * cached.
 */
#include "game/flow/tutorial/TutorialManager.h"

#include "foundation/utility/TimeTracker.h"
#include "game/app/Director.h"
#include "game/boosters/BoosterHelper.h"
#include "game/data/DataSyncTarget.h"
#include "game/data/Define.h"
#include "game/flow/tutorial/TutorialPopup.h"
#include "game/levels/CurrentGameData.h"
#include "game/levels/LevelDownloadHelper.h"
#include "game/levels/PlayerInfo.h"
#include "match3/model/CameraGlobalSetting.h"
#include "match3/play/PlayGameController.h"
#include "match3/view/MaskGenerator.h"
#include "platform/asset_bundles/AssetBundleHelper.h"
#include "platform/datasets/DataSetManager.h"
#include "ui_framework/pages/PageManager.h"

using namespace Custom;

static const DataSyncTarget syncsTheLessons([](SyncDataContainer& container)
{
    constexpr int readyBoosterLevel = 7;
    // The keys are taken from IsCleared, so that the synced names cannot drift from those under
    // which the flags are saved.
    container.AddSyncData(TutorialManager::IsCleared(Tutorial::Type::PLAY, PlayerInfo::HighestEnteredLevelIndex()).Key, DataType::Int);
    container.AddSyncData(TutorialManager::IsCleared(Tutorial::Type::READY, readyBoosterLevel).Key, DataType::Int);
});

static const ListEntry cachesTheLessons(Director::BeforePlatform, Director::Early::Tutorials, []
{
    const auto tracker = Q7NModule::Utility::ANRLoggingTimeTracker::Get("TutorialManager.CacheTutorialIfNeed");
    TutorialManager::CacheTutorialIfNeed();
    return Task<>::Done();
});

static const char* TypeName(Tutorial::Type type) { return type == Tutorial::Type::READY ? "READY" : "PLAY"; }

// ---- the file of the data set

void TutorialManager::LoadTutorials() { LoadTutorials(LevelDownloadHelper::GetCurrentLevelPostfix()); }

void TutorialManager::LoadTutorials(const std::string& postfix)
{
    Q7NLogger::Log("Called TutorialManager:LoadTutorials()");
    const std::map<std::string, std::string> TutorialInfos{{DataSetManager::MasterSetName, DefaultTutorialName}, {"B", "TutorialDataB"}};
    // Emptied before the load: if reading fails, no lessons of the former set remain, and while
    // the list is empty CacheTutorialIfNeed tries again at the next lookup.
    cachedTutorials.clear();
    // A postfix that has no entry above is served by the master set, so at() below finds a file
    // name.
    cachedPostfix = TutorialInfos.contains(postfix) ? postfix : DataSetManager::MasterSetName;
    try
    {
        TutorialDataStorage storage;
        FromJson(storage, ParseJson(LoadTutorialAsset(TutorialInfos.at(cachedPostfix), Define::IsEditor())->text));
        for (const TutorialData& data : storage.tutorialDataList)
        {
            std::vector<TutorialInfo> steps;
            for (const TutorialInfoData& step : data.infoList) steps.push_back(TutorialConverter::ConvertData2Info(step));
            cachedTutorials.push_back(New<Tutorial>(data.levelIndex, data.type, std::move(steps)));
        }
    }
    catch (const std::exception& failure)
    {
        Q7NLogger::Log("TutorialManager.LoadTutorials : {}", failure.what());
    }
}

// Tries up to three places. For TutorialDataB these are the bundle, the local file of the same
// name, then the local TutorialDataMaster, whose result is returned even if null, which ends the
// recursion.
Ref<TextAsset> TutorialManager::LoadTutorialAsset(const std::string& fileName, bool useLocalForce)
{
    if (!useLocalForce && !AssetBundleHelper::IsInitialized()) AssetBundleHelper::InitializeOffline();
    const Ref<TextAsset> file =
        useLocalForce ? Resources::Load<TextAsset>("levels/Tutorial/" + fileName)
                      : AssetBundleHelper::LoadAsset<TextAsset>("tutorial", fmt::format("{}/{}.json", TutorialPathRoot, fileName));
    if (file.Get() || (useLocalForce && fileName == DefaultTutorialName)) return file;
    Assertion::Check(
        false, Format("(TutorialManager.LoadTutorialAsset) Cannot Find Tutorial / File: {0} / Use Local: {1}", fileName, useLocalForce));
    return LoadTutorialAsset(useLocalForce ? DefaultTutorialName : fileName, true);
}

void TutorialManager::CacheTutorialIfNeed()
{
    if (cachedTutorials.empty() || LevelDownloadHelper::GetCurrentLevelPostfix() != cachedPostfix) LoadTutorials();
}

void TutorialManager::ClearCache()
{
    if (!Define::IsTesting()) return;
    cachedPostfix.clear();
    cachedTutorials.clear();
}

const std::vector<Ref<Tutorial>>& TutorialManager::GetTutorialList()
{
    // The returned reference is to the cache itself: a later load empties and refills it under a
    // caller that is still iterating.
    CacheTutorialIfNeed();
    return cachedTutorials;
}

Ref<Tutorial> TutorialManager::FindCached(int levelIndex, Tutorial::Type type)
{
    // Does not load; the first match wins if the file has two lessons for one level and type.
    for (const Ref<Tutorial>& tutorial : cachedTutorials)
        if (tutorial->levelIndex == levelIndex && tutorial->type == type) return tutorial;
    return nullptr;
}

Ref<Tutorial> TutorialManager::GetTutorial(int levelIndex, Tutorial::Type type)
{
    CacheTutorialIfNeed();
    return FindCached(levelIndex, type);
}

Ref<Tutorial> TutorialManager::GetTutorialOnEditor(const std::string& postfix, int levelIndex, Tutorial::Type type)
{
    // Leaves the cache filled with this data set; a later GetTutorial loads again if another one
    // is current.
    LoadTutorials(postfix);
    return FindCached(levelIndex, type);
}

int TutorialManager::GetTutorialId(const Tutorial& tutorial)
{
    // Compares addresses, so a Tutorial kept from before a reload gives -1 even if its contents
    // are the same.
    const auto found = std::ranges::find(cachedTutorials, &tutorial, &Ref<Tutorial>::Get);
    return found == cachedTutorials.end() ? -1 : int(found - cachedTutorials.begin());
}

std::string TutorialManager::GetDescriptionKey(std::string_view dataset, int levelIndex, int stepIndex, Tutorial::Type type)
{
    // Set B, PLAY, level 12 and step 0 give TutorialB_PLAY_12_0.
    return fmt::format("Tutorial{0}_{1}_{2}_{3}", dataset, TypeName(type), levelIndex, stepIndex);
}

// ---- what the player has seen

bool TutorialManager::CanShowTutorial(int levelIndex, Tutorial::Type type)
{
    if (showing == Showing::Never) return false;
    const Ref<Tutorial> tutorial = GetTutorial(levelIndex, type);
    if (!tutorial || CurrentGameData::IsProcessingSolver) return false;
    const Ptr<PlayPageParam> played = CurrentGameData::PlayParam();
    // The lesson's cells are fixed in the file, so they need not fit a level that is played with a
    // board of its own.
    if (type == Tutorial::Type::PLAY && played && played->hasOwnBoard && played->oneBasedLevelIndex == levelIndex) return false;
    // Returns before the cleared flag and the page are looked at, so the editor shows a lesson
    // again each time.
    if (Define::IsEditor()) return !PlayerInfo::AlwaysDisableTutorial();
    if (Define::IsTesting() && PlayerInfo::AlwaysDisableTutorial()) return false; // testers' build has the levels' editor too
    if (DidTutorialCleared(*tutorial)) return false;

    const auto page = Q7NModule::Thimbrel::PageManager::CurrentPage();
    const bool isLobby = page && page->GetName() == "LevelPage", isLevel = page && page->GetName() == "PlayPage";
    const auto step = std::ranges::find_if(tutorial->tutorialInfos, &TutorialInfo::BoosterMask);
    // A lesson without a booster mask is refused in the lobby and allowed elsewhere. One with a
    // booster is checked further on the two pages named above, and allowed on others.
    if (step == tutorial->tutorialInfos.end() || (!isLobby && !isLevel)) return !isLobby;
    const BoosterType booster = step->BoosterMask()->boosterType;
    const bool isOnThisPage =
        isLobby ? std::ranges::count(BoosterData::ReadyBoosterTypes, booster) : std::ranges::count(BoosterData::PlayBoosterTypes, booster);
    return isOnThisPage && BoosterHelper::IsBoosterUnlocked(booster, levelIndex);
}

ValueAt<bool> TutorialManager::IsCleared(Tutorial::Type type, int levelIndex)
{
    // PLAY and level 12 give LAST_CLEARED_TUTORIAL_INDEX@PLAY@12. Saved flags are found by this
    // text, so another format would show players their old lessons again.
    return ValueAt<bool>(fmt::format("{0}@{1}@{2}", TutorialClearCheckKey, TypeName(type), levelIndex));
}

bool TutorialManager::DidTutorialCleared(const Tutorial& tutorial)
{
    // With Always the saved flag is left unread, but SetTutorialCleared still writes it.
    return showing != Showing::Always && IsCleared(tutorial.type, tutorial.levelIndex)();
}

void TutorialManager::SetTutorialCleared(const Tutorial& tutorial) { IsCleared(tutorial.type, tutorial.levelIndex) = true; }

void TutorialManager::DeleteTutorialClearData(int levelIndex)
{
    // Flags of a type that has no lesson for this level in the current set are left as they are.
    for (const Tutorial::Type type : {Tutorial::Type::READY, Tutorial::Type::PLAY})
        if (GetTutorial(levelIndex, type)) IsCleared(type, levelIndex).Forget();
}

// ---- while one is shown

bool TutorialManager::CanClickTile(TutorialCell cell)
{
    const TutorialInfo* const step = TutorialPopup::GetCurrentTutorialInfo();
    return step && std::ranges::any_of(step->maskInfos, [cell](const MaskInfo& mask)
    { return mask.kind == MaskInfo::Kind::TileInteractable && mask.Holds(cell); });
}

bool TutorialManager::CanClickBooster(BoosterType booster)
{
    const TutorialInfo* const step = TutorialPopup::GetCurrentTutorialInfo();
    return step && std::ranges::any_of(step->maskInfos,
                                       [booster](const MaskInfo& mask) { return mask.IsBooster() && mask.boosterType == booster; });
}

// ---- pictures of the board

Ref<Texture> TutorialManager::CreateGameMask(const MaskInfo& boardMaskInfo)
{
    const Ptr<IGameController> controller = CurrentGameData::Controller();
    if (!controller) return nullptr;
    std::vector<int> columns, rows;
    for (const Tile* tile : controller->Tiles())
    {
        if (!tile->CanShow(DrawMode::GAME)) continue;
        columns.push_back(tile->X());
        rows.push_back(tile->Y());
    }
    // Checked before the camera setting, so a board with no visible tile gets no picture even if
    // the camera has ranges.
    if (columns.empty()) return nullptr;
    const auto* camera = controller->GetGlobalSetting<CameraGlobalSetting>(GlobalSettingIndex::CAMERA);
    // The camera's first range replaces the extent of the visible tiles, so the picture may be
    // larger or smaller than the area they fill.
    if (camera && !camera->parameter.cameraDetails.empty())
    {
        const CameraDetailParameter& first = camera->parameter.cameraDetails.front();
        columns = {first.x.min, first.x.max};
        rows = {first.y.min, first.y.max};
    }
    const auto [left, right] = std::ranges::minmax(columns);
    const auto [bottom, top] = std::ranges::minmax(rows);

    std::vector<bool> masked;
    // Row by row from the lowest, with both ends counted. With columns 1 to 7 and rows from 0,
    // cell (3, 2) lands at index 2 * 7 + 2 = 16; the size passed below must come from the same
    // bounds.
    for (int y = bottom; y <= top; ++y)
        for (int x = left; x <= right; ++x) masked.push_back(boardMaskInfo.Holds({x, y}));
    const IGameInitializer& game = controller->Initializer();
    return View::MaskGenerator::CreateMaskTexture(0, int(game.TileWidth()), int(game.TileHeight()), right - left + 1, top - bottom + 1,
                                                  masked, true);
}

Ref<Sprite> TutorialManager::GetTutorialBoardMask(int levelIndex, int stepIndex, const MaskInfo& boardMaskInfo)
{
    // A hit goes by level and step and ignores the mask given. A new picture is not stored here;
    // CacheBoardMaskAsync does that.
    if (const auto cached = BoardMaskSprites.find({levelIndex, stepIndex}); cached != BoardMaskSprites.end()) return cached->second;
    const Ref<Texture> texture = CreateGameMask(boardMaskInfo);
    return texture ? Sprite::Create(texture, {0, 0, float(texture->Width()), float(texture->Height())}, {0.5f, 0.5f}, 100) : nullptr;
}

Task<> TutorialManager::CacheBoardMaskAsync(int levelIndex)
{
    BoardMaskSprites.clear();
    if (!CurrentGameData::IsInitialized() || !CanShowTutorial(levelIndex, Tutorial::Type::PLAY)) co_return;
    const Ref<Tutorial> tutorial = GetTutorial(levelIndex, Tutorial::Type::PLAY);
    for (int step = 0; step < std::ssize(tutorial->tutorialInfos); ++step)
    {
        const MaskInfo* const mask = tutorial->tutorialInfos[size_t(step)].BoardMask();
        if (const Ref<Sprite> picture = mask ? GetTutorialBoardMask(levelIndex, step, *mask) : nullptr; picture)
        {
            // Making and storing a picture fall in separate frames, which spreads the work: three
            // steps of which two yield a picture take five frames.
            co_await Frame.Next();
            BoardMaskSprites[{levelIndex, step}] = picture;
        }
        co_await Frame.Next();
    }
}

void TutorialManager::ReleaseBoardMaskCache() { BoardMaskSprites.clear(); }
