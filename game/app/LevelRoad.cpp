/*
 * Takes the player into a level and, when it is over, on to the next place. Start either hands the
 * level to the play page already shown or resets the shared CurrentGameData and asks the page
 * switcher for the page of the level's kind. FollowPopups waits for the popups after a level and
 * passes their answer to GoOn, which picks a new level, the editor or the home page.
 */
#include "game/app/LevelRoad.h"

#include "engine/core/Clock.h"
#include "game/app/SwitchSceneManager.h"
#include "game/levels/CurrentGameData.h"
#include "game/levels/GameEndResult.h"
#include "game/levels/PlayerInfo.h"
#include "game/ui/MessageBoxAnim.h"
#include "ui_framework/input_locks/ScreenLock.h"
#include "ui_framework/pages/PageManager.h"

using namespace Custom;

static bool IsOnThePageOf(const LevelKind& kind)
{
    return CurrentGameData::PlaySceneHandler && CurrentGameData::Kind().page == kind.page && !SwitchSceneManager::OnLoading;
}

/// From then on the change has a lock of its own.
static Task<> LockUntilPageChanges()
{
    const Q7NModule::Core::ScreenLock lock;
    // OnLoading may still be false in this frame, and the wait below would then end at once and
    // drop the lock.
    co_await Frame.Next(); // it is asked for in this one
    co_await Frame.Until([] { return !SwitchSceneManager::OnLoading || Q7NModule::Thimbrel::PageManager::IsChanging(); });
}

bool LevelRoad::Start(Ref<PlayPageParam> level)
{
    if (!Assertion::Check(bool(level), "(CreateParam) textAsset is null!"))
    {
        MessageBoxAnim::Show("LEVEL_CANNOT_OPEN", 4000, 2);
        return false;
    }
    Q7NLogger::Log("Called LevelRoad:Start({},{})", NameOf(level->LevelPlayMode), level->oneBasedLevelIndex);
    const LevelKind kind = LevelKind::Of(level->LevelPlayMode);
    if (kind.isOfTheMap && !level->fromEdit) PlayerInfo::SetHighestEnter(level->oneBasedLevelIndex);
    if (IsOnThePageOf(kind)) return CurrentGameData::PlaySceneHandler->PlayLevelOf(level), true;

    LockUntilPageChanges().Start();
    CurrentGameData::Reset();
    CurrentGameData::Begin(level); // the loading screen and the music are its own
    if (kind.Theme) DynamicThemeHelper::SetTheme(kind.Theme(level->oneBasedLevelIndex));
    SwitchSceneManager::SwitchPage(kind.page, level);
    return true;
}

Task<> LevelRoad::FollowPopups(LevelKind::Popups show, GameEndResult result, Cancellation::Token whileInLevel)
{
    const WayOn way = show ? co_await show(result, whileInLevel) : WayOn();
    // A cancelled level ends here by exception, so GoOn cannot send the player away from where
    // somebody else has taken him.
    whileInLevel.ThrowIfCancelled();
    co_await Frame.Next(whileInLevel);
    GoOn(*result.playPageParam, way);
}

void LevelRoad::GoOn(const PlayPageParam& played, WayOn way)
{
    // A level that Start refuses does not strand the player: he goes on to the editor or home as
    // if none had been given.
    if (way.level && Start(way.level)) return;
    if (played.LeadsToEditor() && SwitchSceneManager::Pages.Has(PageType::Edit)) return SwitchSceneManager::SwitchPage(PageType::Edit);
    way.news.lastPlayMode = played.LevelPlayMode;
    const PageType home = LevelKind::Of(played.LevelPlayMode).home;
    // The optional is wrapped on purpose: the switcher's any_cast asks for an optional and would
    // not find a bare value.
    SwitchSceneManager::SwitchPage(home, home == PageType::Level ? std::any(std::optional(way.news)) : std::any());
}
