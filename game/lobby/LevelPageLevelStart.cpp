#include "foundation/utility/TimeTracker.h"
#include "game/app/SwitchSceneManager.h"
#include "game/levels/CurrentGameData.h"
#include "game/levels/LevelDownloadHelper.h"
#include "game/levels/LevelEpisodeData.h"
#include "game/levels/PlayerInfo.h"
#include "game/lobby/episodes/LevelEpisodeView.h"
#include "game/lobby/LevelPage.h"
#include "game/lobby/NextToPlay.h"
#include "game/ui/ComingSoonPopup.h"
#include "ui_framework/input_locks/ScreenLock.h"

using namespace Custom;

void LevelPage::ShowReadyPopupAtIcon()
{
    if (!LevelEpisodeView::TryShowNextReadyPopup() && !NextToPlay::OpenAfterLastLevel.FirstAnswer()) PopupUtility::Show<ComingSoonPopup>();
}

void LevelPage::ShowReadyPopup(int index) { BeforeLevel.Run(index); }

void LevelPage::OnReadyPopupClosed(const PlayButtonResult& result)
{
    if (result.goToLevel) GoToLevel(result.levelIndex);
}

Ref<TextAsset> LevelPage::LoadBinaryAsset(int index, const std::string& dataPrefix)
{
    Q7NLogger::Log("Called LevelPage:LoadBinaryAsset({},{})", index, dataPrefix);
    return Guard([&]
    {
        return LevelDownloadHelper::LoadDefaultLevelTextAsset(dataPrefix.empty() ? LevelDownloadHelper::OriginLevelPostfix() : dataPrefix,
                                                              index);
    });
}

static Ref<PlayPageParam> CreateParam(int index, bool solver)
{
    const auto tracker = Q7NModule::Utility::ANRLoggingTimeTracker::Get("LevelPage.CreateParam");
    const Ref<TextAsset> file = LevelPage::LoadBinaryAsset(index);
    if (!Assertion::Check(bool(file), "(CreateParam) textAsset is null!")) return nullptr;
    const auto level = New<PlayPageParam>();
    level->oneBasedLevelIndex = index;
    level->levelBytes = file->text;
    level->isSolver = solver;
    return level;
}

void LevelPage::GoToLevel(int index, bool solver)
{
    Q7NLogger::Log("Called LevelPage:GoToLevel({},{})", index, solver);
    const Ref<PlayPageParam> level = CreateParam(index, solver);
    if (!level) return;
    Q7NModule::Core::ScreenLock::Lock(); // until the page has changed
    PlayerInfo::SetHighestEnter(index);
    CurrentGameData::Reset();
    SwitchSceneManager::PlayLevel(level);
}

Task<> LevelPage::ShowMarshCupStartAnim() { return levelEpisodeView->ShowMarshmallowCupStart(); }

void LevelPage::GoToLevelEditor() { SwitchSceneManager::SwitchPage(PageType::Edit); }
