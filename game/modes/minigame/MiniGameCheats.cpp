/*
 * Puts two buttons into the testers' strip, each of which makes the next mini game of its kind
 * wait at once, mostly by moving the player's highest cleared level to the place where it is due.
 */
#include "game/data/Define.h"
#include "game/levels/LevelEpisodeData.h"
#include "game/levels/PlayerInfo.h"
#include "game/lobby/CheatElements.h"
#include "game/lobby/LevelPage.h"
#include "game/modes/minigame/MiniGames.h"

using namespace Engine;
using Custom::PlayerInfo;

/// The next one of this kind waits at once. For a moment the lobby opens nothing by itself.
static Task<> Bring(MiniGame& game)
{
    const auto passFirst = [&]
    {
        if (game.Kind == Custom::LevelPlayMode::MiniGame2 && MiniGames::First().IsDue()) MiniGames::First().Skip();
    };
    // Called here for the place where the player stands, and again below because the new place may
    // have the first game due as well. While that one waits, it is skipped in favour of the
    // second.
    passFirst();
    if (game.IsDue()) co_return;
    const int level = game.SetNextMiniGameLevelForce();
    if (level <= 0) co_return;
    PlayerInfo::SetHighestClear(level, true);
    LevelEpisodeData::LastGainedRewardLevel = level;
    passFirst();
    game.ForceShowMinigame();
    ::Define::SetSkipAutoPopup(true);
    if (LevelPage::Instance) LevelPage::Instance->Redraw();
    co_await Frame.Delay(1);
    ::Define::SetSkipAutoPopup(false);
}

static const ListEntry bringsTheFirst(CheatElements::Strip, 70, []
{ return CheatElements::StripButton{"Mini game", [](const std::string&) { Bring(MiniGames::First()).Start(); }}; });
static const ListEntry bringsTheSecond(CheatElements::Strip, 71, []
{ return CheatElements::StripButton{"Mini game 2", [](const std::string&) { Bring(MiniGames::Second()).Start(); }}; });
