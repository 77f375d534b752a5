#pragma once

#include "engine/core/DateTime.h"
#include "engine/core/OrderedList.h"
#include "game/data/RewardInfo.h"
#include "game/levels/GameEndResult.h"
#include "match3/model/BoosterIndex.h"
#include "platform/analytics/commonlog/MarrowbyLogger.h"

namespace GameSave
{
struct ContinueGameSaveData;
}

namespace Custom
{

class CustomPlayGameView;

/// One offer to go on.
struct ContinueInfo
{
    int Cost = 0; // in coins
    int RewardDrawIndex = 0; // which of the popup's drawings shows it
    std::vector<BoosterIndex> BoosterIndices; // placed on the board with it
    int AddMove = 0;
    bool IsMoveIncreasedPoint = false; // more moves, since the level was failed before
};

/// What it costs to go on with a level that is out of moves, and what that gives. The popups take the payment and tell of it here.
class ContinueManager
{
public:
    /// What the popups ContinuePopup and VideoContinuePopup are given, and what the first one answers.
    struct ContinueParameter
    {
        GameEndResult result;
        Q7NModule::CommonLog::MarrowbyTransactionLogger transaction; // all that is logged of this offer
    };
    enum class CloseParam { Quit, Continued, Video }; // Continued: paid and applied. Video: a first one was watched

    static inline OrderedList<void()> OwesMoves; // which has to outlive the program, though the board waits

    /// Makes the offer. True when the level goes on.
    static Task<bool> TryContinue(GameEndResult result);

    /// Dearer with each time that it is offered in one play.
    static ContinueInfo GetContinueReward();
    static bool CanShowVideo();
    static bool CanContinueByTicket();
    static int GetMoveCountByVideoOf(int oneBasedShowIndex);
    static std::string GetChanceInfoZone();
    static TimeSpan RemainVideoCoolTime();

    /// As the economy log has them: these moves and the offer's boosters, and the place.
    static RewardInfos GainsToLog(int moves);
    static std::string PlaceToLog();
    static void LogWithoutCoins(std::string_view way); // that he goes on, and how
    static void LogVideoMoves(const ContinueParameter& parameter); // of the one that was just watched

    static void ApplyContinueOnController(int moveToAddCount); // and those that the pass owes
    /// A badge for each video flies to the counter, which shows its moves only then.
    static Task<> ShowVideoMoveAnimation(Ptr<CustomPlayGameView> view);

    static void OnLevelStart(int oneBasedLevelIndex); // also when an interrupted level goes on
    static GameSave::ContinueGameSaveData SaveData();
    static void OnOutOfMoveLevel(); // the offer is shown
    static void OnContinueByCoin(int usedCoin);
    static void OnContinueByTicket() { OnContinueByCoin(0); }
    static void OnContinueFree(); // there is none any more
    static void OnShowVideo();
    static void OnContinueVideo();
    static bool OwesPassMoves();

    // Of this play.
    static int TryCount();
    static int ContinueCountWithVideo();
    static int UsedCoinOnThisPlay();
    static int ShowVideoCountOnThisPlay();

private:
    static int GetMoveCountByVideo();
    static void LogContinue(const ContinueParameter& parameter, int moves);
    static Task<bool> ContinueByVideos(ContinueParameter parameter);
    static bool GoOnWithPass(const ContinueParameter& parameter); // false when it owes no moves
};

}
