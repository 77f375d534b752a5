#include "game/lobby/LevelPage.h"

#include "game/app/SwitchSceneManager.h"
#include "game/data/PlayerInfo.h"
#include "game/play/PlayPage.h"
#include "game/ui/ComingSoonPopup.h"

using namespace Custom;

REGISTER(LevelPage)

static const ListEntry lobbyRoute(SwitchSceneManager::Pages, PageType::Level, [] { return PageRoute{.pageName = "LevelPage", .needsPools = false}; });

void LevelPage::OnClickPlay()
{
    const Ref<PlayPageParam> level = PlayPageParam::OfLevel(PlayerInfo::HighestClearedLevelIndex() + 1);
    if (!level) return PopupUtility::Show<ComingSoonPopup>();
    PlayerInfo::SetHighestEnter(level->oneBasedLevelIndex);
    SwitchSceneManager::SwitchPage<PlayPage>(level);
}
