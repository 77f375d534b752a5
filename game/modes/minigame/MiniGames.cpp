/*
 * Enters the two mini games in the lists through which the rest of the program finds them: kinds
 * of level, choices of what to play next, and buttons for testers. The same functions serve both
 * games and take the MiniGame they are to act on. A game that is due is offered between levels,
 * its kind then supplies page, music and popups, and the Book callbacks report win, loss or quit
 * back to it.
 */
#include "game/modes/minigame/MiniGames.h"

#include "engine/animation/Tween.h"
#include "game/analytics/NamedFailure.h"
#include "game/app/SwitchSceneManager.h"
#include "game/data/Define.h"
#include "game/data/SimpleSound.h"
#include "game/levels/GameEndResult.h"
#include "game/levels/LevelEpisodeData.h"
#include "game/levels/LevelKind.h"
#include "game/levels/PlayerInfo.h"
#include "game/lobby/CheatElements.h"
#include "game/lobby/Lobby.h"
#include "game/lobby/NextToPlay.h"
#include "game/modes/minigame/MiniGamePopups.h"

using namespace Custom;

// Every kind other than MiniGame2 gives the first game, so callers have to make sure that it is a
// mini game at all.
MiniGame& MiniGame::Of(LevelPlayMode kind) { return kind == LevelPlayMode::MiniGame2 ? MiniGames::Second() : MiniGames::First(); }

// ---- what they have in common as kinds of level

static Task<WayOn> ShowClearPopup(GameEndResult result, Cancellation::Token)
{
    const MiniGame& game = MiniGame::Of(result.playPageParam->LevelPlayMode);
    co_await PopupUtility::ShowByNameAsync<MiniGameClearPopup>(game.PopupFor("Clear"), {});
    co_return WayOn{.news = {.isCleared = true}}; // it leads there itself, unless it could not open
}

static Task<WayOn> ShowFailPopup(GameEndResult result, Cancellation::Token whileInLevel)
{
    const Ref<PlayPageParam> level = result.playPageParam;
    MiniGame& game = MiniGame::Of(level->LevelPlayMode);
    const bool triesAgain = co_await PopupUtility::ShowByNameAsync<MiniGameFailPopup>(game.PopupFor("Fail"), {});
    // The level may be gone by the time the popup is answered, and then neither a new attempt nor
    // giving up may follow.
    whileInLevel.ThrowIfCancelled();
    if (triesAgain) co_return WayOn{.level = level->Anew()};
    // A level started from the editor leaves the game's progress alone.
    if (!level->fromEdit) game.GiveUpAfterFail();
    co_return WayOn{};
}

// The callbacks hold game by reference, so it has to outlive the kind made here.
static LevelKind KindOf(MiniGame& game)
{
    return {.levelSet = game.LevelSet,
            .page = game.Page,
            .Theme = [](int) { return DynamicThemeHelper::Theme::MiniGame; },
            .Background = [&game](int) { return game.Background(); },
            .music = game.Music,
            .hasBonusTime = false,
            .AfterWin = ShowClearPopup,
            .AfterLoss = ShowFailPopup,
            .AskToLeave = [&game] { return PopupUtility::ShowByNameAsync<MiniGameExitPopup>(game.PopupFor("Exit"), {}); },
            .BookWin = [&game](const GameEndResult&) { game.Win(); },
            .BookLoss = [&game](const GameEndResult&) { game.Fail(); },
            .BookQuit = [&game](const GameEndResult&) { NameFailure("MiniGamePage.TryQuitGame : ", [&game] { game.Quit(); }); }};
}

static const ListEntry firstKind(LevelKind::All, LevelPlayMode::MiniGame, [] { return KindOf(MiniGames::First()); });
static const ListEntry secondKind(LevelKind::All, LevelPlayMode::MiniGame2, [] { return KindOf(MiniGames::Second()); });

// ---- between the levels of the map

static std::optional<NextToPlay> OfferIfDue(MiniGame& game)
{
    // An empty result means that this game has nothing to offer now, and other choices may come.
    if (!MiniGame::areOffered || !game.IsDue()) return std::nullopt;
    return NextToPlay{DynamicThemeHelper::Theme::MiniGame, Localized("MINIGAME_PLAY"), [&game] { game.Offer().Start(); }};
}

// The lower number goes first: when both games are due, the second waits behind this one.
static const ListEntry offersTheFirst(NextToPlay::Choices, 10, [] { return OfferIfDue(MiniGames::First()); });
static const ListEntry offersTheSecond(NextToPlay::Choices, 20, [] { return OfferIfDue(MiniGames::Second()); });

// ---- for testers

static void SkipTheFirst() // it would come before the second
{
    if (MiniGames::First().IsDue()) MiniGames::First().Skip();
}

/// They are taken to where it comes next, and the lobby shows nothing else meanwhile.
static void MakeDue(MiniGame& game)
{
    if (game.IsDue()) return;
    // With 0 or less there is no level where the game could come next, and the player's progress
    // is not touched.
    const int level = game.SetNextMiniGameLevelForce();
    if (level <= 0) return;
    PlayerInfo::SetHighestClear(level, true);
    LevelEpisodeData::LastGainedRewardLevel = level;
    // Has to follow the change of progress, because that can make the first game due as well.
    if (game.Kind == LevelPlayMode::MiniGame2) SkipTheFirst(); // there may be one here too
    game.ForceShowMinigame();
    ::Define::SetSkipAutoPopup(true);
    if (Lobby::Instance) Lobby::Instance->Redraw();
    // Popups are held back for one second only, long enough for the redrawn lobby, and then
    // allowed again.
    DelayedCall(1, [] { ::Define::SetSkipAutoPopup(false); });
}

static const ListEntry playsTheFirst(CheatElements::Strip, 70, []
{ return CheatElements::StripButton{"Mini game", [](const std::string&) { MakeDue(MiniGames::First()); }}; });

static const ListEntry playsTheSecond(CheatElements::Strip, 71, []
{
    return CheatElements::StripButton{"Mini game 2", [](const std::string&)
    {
        // MakeDue skips the first game too, but returns before that when the second is already
        // due, so it is done here as well.
        SkipTheFirst();
        MakeDue(MiniGames::Second());
    }};
});
