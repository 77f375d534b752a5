/*
 * Keeps the moves earned by a video as one saved flag until a level takes them. While it is set no
 * new offer is made; adding the moves clears it and enters them in the stake.
 */
#include "game/flow/level_popups/FreeMovesHelper.h"

#include "game/data/SavedValue.h"
#include "game/data/TimerManager.h"
#include "game/data/UserLevelData.h"
#include "game/economy/ads/RewardAdHelper.h"
#include "game/rewards/RewardManager.h"
#include "game/rewards/Stake.h"

static constexpr std::string_view freeMovesId = "free_moves";
static SavedValue<bool> areReserved{"FREE_MOVES_RESERVED", InCloud};

static void ReserveFreeMoves() { areReserved = true; }
// A reward with this id sets the same flag and ignores its count, so several at once still bring
// AddedMoveCount moves.
static const ListEntry takesThemBack(RewardManager::CountHandlers, freeMovesId, [](int, std::string_view) { ReserveFreeMoves(); });

bool AdviceLimit::IsOpen() const
{
    // After a video, 29 minutes are too few and exactly 30 are enough.
    return RewardAdHelper::IsPossibleToShowVideo() && NoThanksCount < 2 &&
           PlayerPrefsHelper::Now() - LastShownTime >= TimeSpan::FromMinutes(30);
}

void AdviceLimit::OnAfterVideo() { LastShownTime = PlayerPrefsHelper::Now(); }

/// Not while some still wait for a level: a second video would bring nothing.
bool FreeMovesHelper::CanShow(int levelIndex)
{
    return !CanAddMoves() && limit.IsOpen() && Custom::FailCount::Get(levelIndex) >= NeededFailCount;
}

void FreeMovesHelper::OnAfterVideo()
{
    ReserveFreeMoves();
    limit.OnAfterVideo();
}

bool FreeMovesHelper::CanAddMoves() { return areReserved(); }

void FreeMovesHelper::OnAfterAddMoves()
{
    areReserved.Forget();
    GameSave::Stake::Add(RewardInfo::Create(freeMovesId, AddedMoveCount));
}
