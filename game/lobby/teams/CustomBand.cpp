/*
 * Gives the team service the rules of this game. The Before methods answer with an empty text when
 * a step may go on, or else with the words that tell the player why not. The After methods then
 * pay, reward or store what follows from it.
 */
#include "game/lobby/teams/CustomBand.h"

#include "game/analytics/LogHelper.h"
#include "game/levels/PlayerInfo.h"
#include "game/lobby/teams/BandMediator.h"
#include "game/lobby/teams/TeamTexts.h"
#include "game/lobby/teams/TeamTimers.h"
#include "game/Prelude.h"
#include "platform/store/Wallet.h"

using namespace Custom;
using Q7NPlatform::Store::Wallet;

int CustomBand::CurrentLevel() const { return PlayerInfo::HighestClearedLevelIndex(); }

std::string CustomBand::BeforeRequestHeart()
{
    // The wait is checked before the box, so a player held back by both reads about the wait.
    if (Q7NModule::TimeUtility::TimerManager::Instance().IsRunning(TeamTimerType::TeamRequestHeartCooltime))
        return TeamTexts::NeedWaitToRequestHeart();
    return BandMediator::CanRequestHeart() ? "" : TeamTexts::AlreadyHaveManyHeart();
}

std::string CustomBand::BeforeCreateMyTeam()
{
    return Wallet::GetItemCount(ItemId::Coin) >= TeamCreatePrice ? "" : Localized("TEAM_NOT_ENOUGH_COINS");
}

void CustomBand::AfterCreateMyTeam(const Q7NPlatform::Band::Team&)
{
    // The coins go only once the team exists, so a creation that fails costs nothing.
    Wallet::Use(ItemId::Coin, TeamCreatePrice, "");
    LogHelper::SendUseCoinLog("CreateTeam", TeamCreatePrice);
}

bool CustomBand::AfterReceiveHeart(const Q7NPlatform::Band::Heart& heart) { return BandMediator::ReceiveHeart(heart.SenderName); }
void CustomBand::AfterSendHeart() { BandMediator::OnSendHeart(); }

std::string CustomBand::GetTeamCreatePriceText() const
{
    return fmt::format("{} <size=48><sprite=Coin> {}", Localized("TEAM_CREATE"), TeamCreatePrice);
}

// UnlockLevel counts from zero, so 22 is shown as level 23.
std::string CustomBand::GetUnlockText() const { return Localized("TEAM_UNLOCKS_AT", UnlockLevel + 1); }
