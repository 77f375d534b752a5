/*
 * Settles whether a lost level goes on, at what price and with how many moves. TryContinue first
 * pays out what the play still owes, then opens ContinuePopup and acts on its answer. Money and
 * videos are booked before the moves are given: the debts are flagged in Continues, and
 * ApplyContinueOnController clears them as it hands the moves to the controller. SaveData and
 * OnLevelStart carry the counts and debts across a restart, while the number of offers is kept by
 * ContinueVideoGuide. An offer has to be counted by OnOutOfMoveLevel before its price is asked.
 */
#include "game/flow/level_popups/ContinueManager.h"

#include "engine/core/Program.h"
#include "game/analytics/LogHelper.h"
#include "game/boosters/BoosterHelper.h"
#include "game/boosters/characters/CharacterBoosterHelper.h"
#include "game/cloud_save/DataSyncMediator.h"
#include "game/data/Define.h"
#include "game/data/Items.h"
#include "game/data/SimpleSound.h"
#include "game/data/UserLevelData.h"
#include "game/economy/ads/RewardAdHelper.h"
#include "game/economy/shop/store/StoreSystem.h"
#include "game/flow/level_popups/ContinuePopup.h"
#include "game/flow/level_popups/VideoContinuePopup.h"
#include "game/levels/GameSaveData.h"
#include "game/levels/InterruptedLevel.h"
#include "game/levels/PlayerInfo.h"
#include "game/rewards/AddMoveEffect.h"
#include "game/views/play/CustomPlayGameView.h"
#include "match3/play/PlayGameController.h"
#include "platform/ads/ContinueVideoGuide.h"
#include "platform/analytics/action_events/ActionEventManager.h"
#include "platform/store/Wallet.h"
#include "ui_framework/input_locks/ScreenLock.h"

namespace Custom
{

using Q7NPlatform::Promotion::Guidelines::ContinueVideoGuide;

namespace
{

// Bookkeeping of one play. A field added here also has to go through SaveData and OnLevelStart, or
// it is lost when an interrupted level comes back.
struct Continues
{
    // Coins add up over the offers of the play, with a ticket counted as 0; videos counts those
    // watched, whether or not their moves were given yet.
    int usedCoins = 0, videos = 0;
    bool owesVideoMoves = false, owesPassMoves = false; // from the first video or the purchase until the level goes on
};
Continues& OfThisPlay() { return CurrentGameData::Part<Continues>(); }

/// Whoever is offered to play on may buy the pass for its moves, and it may come when the offer is gone: after a kill, or once a parent has
/// approved. So the moves are his until that level has ended. At a start the pass can be there before the level is back.
SavedValue<int> lastOffer{"CONTINUE_IS_OFFERED", OnPhone}; // counted from 1; 0 when there was none
// Set when the pass comes while no level is running; TryContinue turns it into a debt of the play.
SavedValue<bool> isPassAhead{"CONTINUE_PASS_IS_AHEAD", OnPhone};
constexpr int PassMoves = 5; // beside what else he goes on with

// Moves the debt from the phone's note to the play, where SaveData picks it up. The handlers run
// last, so that they find the flag already set.
void OwePassMoves()
{
    isPassAhead.Forget();
    OfThisPlay().owesPassMoves = true;
    ContinueManager::OwesMoves.Run();
}

// Listens from before the first scene, so that a purchase reported early in a start is noticed
// without any popup being open.
const AtStart noticesThePass(StartStage::BeforeFirstScene, []
{
    StoreSystem::onShopItemStatusChanged.Add([](const std::string& shopItemId)
    {
        // Without an offer on record the pass brings no moves, and neither do other shop items.
        if (!lastOffer() || !ContinuePopup::BringsMoves.Has(shopItemId)) return;
        if (CurrentGameData::PlayController()) OwePassMoves();
        else isPassAhead = true;
    });
});

}

// ---- the offer

ContinueInfo ContinueManager::GetContinueReward()
{
    constexpr auto line = BoosterIndex::START_WITH_LINE_PIECE, bomb = BoosterIndex::START_WITH_BOMB_PIECE,
                   rainbow = BoosterIndex::START_WITH_RAINBOW_PIECE;
    // One row for each try: the first costs 900 and has no boosters, the second 1900 with a line
    // piece, the fifth and later ones 4900 with four pieces. The second number indexes the popup's
    // list of drawers, so rows and drawers have to match. The moves are filled in below.
    static const ContinueInfo ContinueRewards[] = {
        {900, 0, {}}, {1900, 1, {line}}, {2900, 2, {line, bomb}}, {3900, 3, {line, bomb, rainbow}}, {4900, 4, {line, line, bomb, rainbow}}};
    constexpr int mostRewardedFails = 22;

    // Clamping lets try 0, before an offer was counted, read the first row, and try 7 the last.
    ContinueInfo offer = ContinueRewards[std::clamp(TryCount(), 1, int(std::size(ContinueRewards))) - 1];
    const int fails = FailCount::Get(CurrentGameData::Kind().RecordOf(CurrentGameData::LevelIndex()));
    // No failure gives 5 moves, two give 25, and from 22 on it stays at 225.
    offer.AddMove = 5 + 10 * std::clamp(fails, 0, mostRewardedFails);
    offer.IsMoveIncreasedPoint = fails >= 1 && fails <= mostRewardedFails;
    return offer;
}

// Asking has an effect: the answer is logged, so ask once for an offer. When no ad can be shown it
// returns before the log.
bool ContinueManager::CanShowVideo()
{
    using Status = Q7NPlatform::Promotion::Guidelines::ContinueVideoStatus;
    if (!RewardAdHelper::IsPossibleToShowVideo()) return false;
    // Three continues by video in one play end the matter without asking the guide.
    const Status status = ContinueCountWithVideo() >= 3 ? Status::ContinuedWithVideo : ContinueVideoGuide::CanShowVideo();
    Q7NLogger::Log("ContinueManager_CanShowVideo_{}", NameOf(status));
    return status == Status::CanShow;
}

// A ticket stands in for a price. As the rows of the table all cost something, the number of
// tickets decides.
bool ContinueManager::CanContinueByTicket()
{
    return GetContinueReward().Cost >= 1 && Q7NPlatform::Store::Wallet::GetItemCount(ItemId::ContinueTicket) >= 1;
}

// The first and third video bring 2 moves, the second 1, and other indices 0.
int ContinueManager::GetMoveCountByVideoOf(int oneBasedShowIndex)
{
    return oneBasedShowIndex == 1 || oneBasedShowIndex == 3 ? 2 : oneBasedShowIndex == 2 ? 1 : 0;
}

// Sums over the videos of the play: 2 moves after one, 3 after two, 5 after three. With none the
// loop does not run, and the 0 tells ContinueByVideos that there is nothing to go on with.
int ContinueManager::GetMoveCountByVideo()
{
    Assertion::Check(OfThisPlay().videos >= 1 && OfThisPlay().videos <= 3,
                     fmt::format("(ContinueManager.GetMoveCountByVideo) Invalid ShowVideoCountOnThisLevel: {0}", OfThisPlay().videos));
    int moves = 0;
    for (int video = 1; video <= OfThisPlay().videos; ++video) moves += GetMoveCountByVideoOf(video);
    return moves;
}

std::string ContinueManager::GetChanceInfoZone() { return ContinueVideoGuide::ChanceInfoZone(); }

// A ticket sets this date too, since it is booked as a coin continue of 0.
static SavedValue<DateTime> lastCoinContinue{"LAST_CONTINUE_COIN_DATE", OnPhone};
static SavedValue<DateTime> nextVideoOfRich{"RISH_USER_CONTINUE_BY_VIDEO_COOLTIME", OnPhone};

// A date that has passed would give a negative span; it is cut to zero.
TimeSpan ContinueManager::RemainVideoCoolTime() { return std::max(nextVideoOfRich() - PlayerPrefsHelper::Now(), TimeSpan()); }

// ---- going on

namespace
{

/// Moves that the level has and its counter does not show yet.
struct MovesInFlight
{
    // The level has the moves by now, so the same number is held back from the counter until the
    // badges land.
    MovesInFlight(CustomPlayGameView& view, int moves) : view(&view) { view.CachedMoveForAnimate += moves; }
    // Sets zero instead of subtracting, so the counter ends up right even if a badge never landed.
    // The view may have gone during the flight, hence the weak pointer.
    ~MovesInFlight()
    {
        if (view) view->CachedMoveForAnimate = 0;
    }
    Weak<CustomPlayGameView> view;
};

}

Task<bool> ContinueManager::TryContinue(GameEndResult result)
{
    const ContinueParameter parameter{std::move(result)};
    BoosterHelper::ClearSelectedPlayBooster();
    // What he is owed when the program has ended before he had it.
    if (isPassAhead()) OwePassMoves();
    // Videos go before the pass. ApplyContinueOnController adds the pass's moves to theirs and
    // clears both debts; with the pass first, the video debt would be cleared without its moves
    // being given.
    if (OfThisPlay().owesVideoMoves) co_return co_await ContinueByVideos(parameter);
    if (GoOnWithPass(parameter)) co_return true;
    const CloseParam answer = co_await PopupUtility::ShowAsync<ContinuePopup>(parameter);
    if (answer == CloseParam::Video) co_return co_await ContinueByVideos(parameter);
    if (answer != CloseParam::Continued) co_return GoOnWithPass(parameter); // it may have come while he was giving up
    // The popup has applied the moves itself before it answered Continued, so logging is what
    // remains.
    LogContinue(parameter, GetContinueReward().AddMove);
    co_return true;
}

bool ContinueManager::GoOnWithPass(const ContinueParameter& parameter)
{
    if (!OwesPassMoves()) return false;
    // Zero, because the 5 moves are added inside while the debt stands; passing them here would
    // give 10.
    ApplyContinueOnController(0);
    CharacterBoosterHelper::SendContinueLog(parameter.result, true, "P");
    LogContinue(parameter, PassMoves);
    return true;
}

// Takes the parameter by value, so that the coroutine holds its own copy across the waits.
Task<bool> ContinueManager::ContinueByVideos(ContinueParameter parameter)
{
    co_await PopupUtility::ShowAsync<VideoContinuePopup>(parameter);
    // Read after the popup has closed, since further videos may have been booked meanwhile.
    const int moves = GetMoveCountByVideo();
    if (moves < 1) co_return false;
    OnContinueVideo(); // before the level is captured with its moves
    ApplyContinueOnController(moves);
    // The moves are already in the level, so without a view merely the flight is left out.
    if (const auto view = CurrentGameData::View<CustomPlayGameView>()) co_await ShowVideoMoveAnimation(view);
    LogContinue(parameter, moves);
    co_return true;
}

void ContinueManager::ApplyContinueOnController(int moveToAddCount)
{
    const Ptr<PlayGameController> controller = CurrentGameData::PlayController();
    // Leaving here keeps the debts flagged, so the moves can still be given later.
    if (!Assertion::Check(bool(controller), "(ContinueManager.ApplyContinueOnController) Cannot find controller!!")) return;
    if (OwesPassMoves()) // whatever else he goes on with
    {
        moveToAddCount += PassMoves;
        Guard([] { LogWithoutCoins("iap"); });
    }
    // Cleared after the pass was read and before the level goes on: a save made from then on must
    // not owe moves that the level already has.
    OfThisPlay().owesVideoMoves = OfThisPlay().owesPassMoves = false;
    controller->ContinueGame(moveToAddCount);
    PlayerInfo::WinStreakWithoutContinue = 0;
    DataSyncMediator::UpdateData(false);
}

Task<> ContinueManager::ShowVideoMoveAnimation(Ptr<CustomPlayGameView> view)
{
    const int count = OfThisPlay().videos;
    if (!Assertion::Check(
            count >= 1 && view,
            Format("(ContinueManager.AddVideoMoveWithAnimation) Cannot Add Video Move!! | Move: {0} | View: {1}", count, bool(view))))
        co_return;
    constexpr float spacing = 3 * View::PointsPerUnit;
    const Q7NModule::Core::ScreenMultiLock lock;
    // Made after the check above, as it needs a view, and held to the end of the coroutine.
    const MovesInFlight flying(*view, GetMoveCountByVideo());
    std::vector<Task<>> badges;
    for (int i = 0; i < count; ++i)
    {
        const int moves = GetMoveCountByVideoOf(i + 1);
        // Spreads the badges evenly about the centre: three start at -3, 0 and 3 units, two at
        // -1.5 and 1.5.
        const Vector3 start(spacing * (float(i) - float(count - 1) / 2), 0, 0);
        badges.push_back(AddMoveEffect::Create(false)->AnimateBadge(start, view->MoveLeftPosition(), moves, [shown = flying.view, moves]
        {
            // Each landing releases its own share: with three videos the held-back number goes 5,
            // 3, 2, 0.
            if (shown) shown->CachedMoveForAnimate = std::max(shown->CachedMoveForAnimate - moves, 0);
            SimpleSound::Play("video_move");
        }));
        co_await Frame.Delay(0.3);
    }
    // Waiting here keeps the screen lock and the held-back moves alive until the last badge has
    // landed.
    co_await All(std::move(badges));
}

// ---- logs

RewardInfos ContinueManager::GainsToLog(int moves)
{
    RewardInfos gains{{RewardInfoType::COUNT, "inst_move", moves}};
    // A booster offered twice gets two entries of 1, as the line piece does on the fifth try.
    for (const BoosterIndex index : GetContinueReward().BoosterIndices)
    {
        // Whatever is neither line nor bomb is logged as a rainbow, so a new kind in the price
        // table needs a name here.
        const bool isLine = index == BoosterIndex::START_WITH_LINE_PIECE, isBomb = index == BoosterIndex::START_WITH_BOMB_PIECE;
        gains.emplace_back(RewardInfoType::COUNT, isLine ? "inst_liner" : isBomb ? "inst_bomb" : "inst_rainbow", 1);
    }
    return gains;
}

/// An offer that the program's end has cut off is made again as the same try, but he may have bought the pass there.
std::string ContinueManager::PlaceToLog() { return fmt::format("continue_{0}", std::max(TryCount(), lastOffer())); }

// On the second try the pass is logged as continue_2_iap, with 0 coins.
void ContinueManager::LogWithoutCoins(std::string_view way)
{
    const std::string name = fmt::format("{}_{}", PlaceToLog(), way);
    LogHelper::SendUseCoinLog(name, 0);
    LogHelper::AddUsedItemOnClearInfoLogger(name);
}

void ContinueManager::LogVideoMoves(const ContinueParameter& parameter)
{
    // Just the latest video, so OnShowVideo has to come first: after the second one this logs 1
    // move, not the sum of 3.
    const RewardInfo moves(RewardInfoType::COUNT, "inst_move", GetMoveCountByVideoOf(OfThisPlay().videos));
    LogHelper::SendGainLog(moves, Q7NModule::CommonLog::MarrowbyStatus::EARN_AD, PlaceToLog(), parameter.transaction);
}

// Logs as used what was logged as earned when it was paid for, under the same transaction.
void ContinueManager::LogContinue(const ContinueParameter& parameter, int moves)
{
    namespace Analytics = Q7NPlatform::AnalyticsBase;
    LogHelper::SendGainLog(GainsToLog(moves), Q7NModule::CommonLog::MarrowbyStatus::USE, PlaceToLog(), parameter.transaction);
    Analytics::ActionEventManager::AddValue(Analytics::Constants::AEO_Events::CONTINUE, 1);
}

// ---- the count of a play

bool ContinueManager::OwesPassMoves() { return OfThisPlay().owesPassMoves; }

int ContinueManager::TryCount() { return ContinueVideoGuide::ContinuePopupEnterCountOnThisPlay(); }
int ContinueManager::ContinueCountWithVideo() { return ContinueVideoGuide::ContinueCountWithVideoOnThisPlay(); }

int ContinueManager::UsedCoinOnThisPlay() { return OfThisPlay().usedCoins; }
int ContinueManager::ShowVideoCountOnThisPlay() { return OfThisPlay().videos; }

void ContinueManager::OnLevelStart(int oneBasedLevelIndex)
{
    // Has to come before OnLevelRestored below, which puts the saved counts in place of the fresh
    // ones.
    ContinueVideoGuide::OnLevelStartWithoutContinue(oneBasedLevelIndex);
    const GameSave::GameSaveData* interrupted = GameSave::InterruptedLevel::Saved();
    // With no level to return to, an old offer can owe nothing. Forgetting it also makes the shop
    // listener ignore a pass that comes before the next offer.
    if (!interrupted)
    {
        lastOffer.Forget();
        return isPassAhead.Forget();
    }
    const GameSave::ContinueGameSaveData& saved = interrupted->continueData;
    OfThisPlay() = {.usedCoins = saved.usedCoin,
                    .videos = saved.videoCount,
                    .owesVideoMoves = saved.owesVideoMoves,
                    .owesPassMoves = saved.owesPassMoves};
    ContinueVideoGuide::OnLevelRestored(saved.offerCount, saved.videoCount, saved.continuedWithVideo);
}

GameSave::ContinueGameSaveData ContinueManager::SaveData()
{
    GameSave::ContinueGameSaveData saved;
    saved.offerCount = TryCount();
    saved.videoCount = OfThisPlay().videos;
    saved.usedCoin = OfThisPlay().usedCoins;
    saved.continuedWithVideo = ContinueVideoGuide::ContinuedWithVideoOnThisPlay();
    saved.owesVideoMoves = OfThisPlay().owesVideoMoves;
    saved.owesPassMoves = OfThisPlay().owesPassMoves;
    return saved;
}

// Raises the count first, then notes it, so the first offer is stored as 1 and 0 keeps meaning
// none.
void ContinueManager::OnOutOfMoveLevel()
{
    ContinueVideoGuide::OnEnterContinuePopup();
    lastOffer = TryCount();
}

void ContinueManager::OnContinueByCoin(int usedCoin)
{
    OfThisPlay().usedCoins += usedCoin;
    lastCoinContinue.SetNow();
    ContinueVideoGuide::OnContinueWithCoin();
}

void ContinueManager::OnContinueFree()
{
    constexpr std::string_view message = "무료 이어하기는 삭제되었습니다";
    Assertion::Check(false, fmt::format("(ContinueManager.OnContinueFree) {}", message));
    if (Define::IsTesting()) Q7NLogger::LogWarning(message);
}

// Books the video before its moves are given. The handlers run last, so what they save includes
// the debt, and TryContinue can honour it after a restart.
void ContinueManager::OnShowVideo()
{
    ++OfThisPlay().videos;
    OfThisPlay().owesVideoMoves = true;
    ContinueVideoGuide::OnShowVideo();
    OwesMoves.Run();
}

// Counts a continue, not a video watched; CanShowVideo's limit of three reads this count.
void ContinueManager::OnContinueVideo() { ContinueVideoGuide::OnContinueWithVideo(); }

}
