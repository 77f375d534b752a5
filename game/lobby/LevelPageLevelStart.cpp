/*
 * Leads from the lobby into a level, the editor or the cup's opening animation. Single levels go
 * through LevelRoad, the icon through NextToPlay, and the animation is left to the episode view.
 */
#include "foundation/utility/TimeTracker.h"
#include "game/app/LevelRoad.h"
#include "game/app/SwitchSceneManager.h"
#include "game/data/Define.h"
#include "game/levels/LevelEpisodeData.h"
#include "game/lobby/episodes/LevelEpisodeView.h"
#include "game/lobby/LevelPage.h"
#include "game/lobby/NextToPlay.h"
#include "game/ui/ComingSoonPopup.h"

using namespace Custom;

void LevelPage::ShowReadyPopupAtIcon()
{
    // OpenAfterLastLevel is asked only when Open has found nothing; the popup needs a no from
    // both.
    if (!NextToPlay::Open() && !NextToPlay::OpenAfterLastLevel()) PopupUtility::Show<ComingSoonPopup>();
}

void LevelPage::GoToLevel(int index, bool solver)
{
    Q7NLogger::Log("Called LevelPage:GoToLevel({},{})", index, solver);
    Ref<PlayPageParam> level;
    {
        const auto tracker = Q7NModule::Utility::ANRLoggingTimeTracker::Get("LevelPage.CreateParam");
        level = PlayPageParam::OfLevel(index);
    }
    // OfLevel may give null, and then there is no flag to set.
    if (level) level->isSolver = solver;
    LevelRoad::Start(level);
}

Task<> LevelPage::ShowMarshCupStartAnim() { return levelEpisodeView->ShowMarshmallowCupStart(); }

void LevelPage::GoToLevelEditor()
{
    if (Define::IsTesting()) SwitchSceneManager::SwitchPage(PageType::Edit);
}
