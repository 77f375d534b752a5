/*
 * Fills the popups around a mini game with its goals and its reward. The ready popup reads the
 * goals from a board that it loads itself, as none is being played yet; the tutorial and fail
 * popups ask the running controller. The ready, exit and fail popups close with a choice for
 * whoever opened them. The clear popup goes on by itself: it lets the coins fly, drops the cached
 * reward and then leads along the level road.
 */
#include "game/modes/minigame/MiniGamePopups.h"

#include "engine/drawing/Canvas.h"
#include "engine/drawing/Fades.h"
#include "game/analytics/NamedFailure.h"
#include "game/app/LevelRoad.h"
#include "game/data/SimpleSound.h"
#include "game/levels/CurrentGameData.h"
#include "game/levels/LevelDownloadHelper.h"
#include "game/modes/minigame/MiniGame.h"
#include "game/modes/minigame/MiniGameView.h"
#include "game/Prelude.h"
#include "game/rewards/GainAnimateHelper.h"
#include "game/rules/definition/CustomGameInitializer.h"
#include "match3/play/EditGameController.h"
#include "match3/play/Mission.h"
#include "ui_framework/input_locks/ScreenLock.h"

using namespace Custom;

REGISTER(MiniGameReadyPopup)
REGISTER(MiniGameTutorialPopup)
REGISTER(MiniGameExitPopup)
REGISTER(MiniGameFailPopup)
REGISTER(MiniGameClearPopup)

static void ShowPiece(const Mission* goal, const IGameController& game, const std::vector<Weak<Node>>& places)
{
    // Without a goal, a place or a picture the template keeps the images it has.
    const Ref<Sprite> piece = goal && !places.empty() ? PictureOf(*goal, game) : nullptr;
    if (!piece) return;
    for (const Weak<Node>& place : places)
        for (Image* image : place->GetAllBelow<Image>(true)) image->SetSprite(piece);
}

static void PictureGoals(const IGameController& game, const std::vector<std::vector<Weak<Node>>>& places)
{
    // Goals and places are paired by index, and the shorter list sets the end: three goals and two
    // places give two pictures.
    for (size_t i = 0; i < std::min(places.size(), game.Missions().size()); ++i) ShowPiece(game.Missions()[i].Get(), game, places[i]);
}

auto MiniGameReadyPopup::Samples() const -> std::vector<Sample> { return {PlayPageParam::Of(LevelPlayMode::MiniGame2, 2)}; }

void MiniGameReadyPopup::OnWillEnter()
{
    // A template without places for goals needs no board, so the level is not loaded for it.
    if (firstGoal.empty() || !Param() || !Param()->levelBytes) return;
    const auto board = New<EditGameController>(*New<CustomGameInitializer>(), nullptr);
    LevelDownloadHelper::LoadGameDataImmediate(*board, *Param()->levelBytes);
    PictureGoals(*board, {firstGoal, secondGoal});
}

void MiniGameTutorialPopup::OnWillEnter()
{
    if (const auto game = CurrentGameData::PlayController()) Guard([&] { PictureGoals(*game, {firstGoal, secondGoal}); });
    // Each living node gets the next number, so they keep their order among themselves: above a
    // popup at 20 they lie at 1020, 1021 and so on.
    int order = Canvas()->SortingOrder() + 1000;
    for (const Weak<Node>& node : Param())
        if (node) lifted.emplace_back(*node, SortingLayer::Front, order++);
}

auto MiniGameExitPopup::Samples() const -> std::vector<Sample>
{
    return {Sample(), Sample({}, [] { LevelLife::Begin(true); })};
}

void MiniGameExitPopup::OnWillEnter()
{
    coinCountText->SetText(std::to_string(MiniGame::Reward().count));
    coins->SetActive(!LevelLife::IsTrial());
    trial->SetActive(LevelLife::IsTrial());
}

void MiniGameFailPopup::OnWillEnter()
{
    const auto game = CurrentGameData::PlayController();
    if (!game) return;
    const auto isMissing = [&](const Ref<Mission>& goal) { return goal && goal->GetRemainCount(*game) > 0; };
    // Only the first goal that is not reached is pictured: with 0, 4 and 2 remaining, it is the
    // second.
    if (const auto goal = std::ranges::find_if(game->Missions(), isMissing); goal != game->Missions().end())
        ShowPiece(goal->Get(), *game, missing);
}

void MiniGameFailPopup::OnDidEnter() { SimpleSound::Play("fail"); }

// ---- the feast

void MiniGameClearPopup::OnWillEnter()
{
    // Sets back what an earlier showing leaves behind: the click that was taken and the button
    // that was faded out.
    clickedClaim = false;
    coinBarAlpha->SetAlpha(0);
    claimButtonAlpha->SetAlpha(1);
    rewardRoot->SetScale(1);
    coinCount->SetText(std::to_string(MiniGame::Reward().count));
    // The cache holds the coins that are still to be seen arriving; countUp lowers it as they come
    // in.
    GainAnimateHelper::CacheNeedAnimateReward(MiniGame::Reward(), GainWhere::Common);
}

void MiniGameClearPopup::OnDidEnter()
{
    for (const char* sound : {"daily_event_end", "applause", "Dailyevent_switch"}) SimpleSound::Play(sound);
}

void MiniGameClearPopup::HandleEscapeKey()
{
    if (CanEscape()) OnClickClaim();
}

void MiniGameClearPopup::OnClickClaim()
{
    // A second click finds the flag set and starts nothing, so the coins fly once and the way on
    // is taken once.
    if (!std::exchange(clickedClaim, true)) ClaimAndGoOn().Start();
}

Task<> MiniGameClearPopup::ClaimAndGoOn()
{
    {
        // The block ends the lock with the animation, before the game goes on.
        const Q7NModule::Core::ScreenMultiLock lock;
        co_await NameFailure(GetNode().Name() + ".ClaimAndCloseAsync : ", ShowCoinsComeHome());
    }
    // Clears whatever the flight has not counted down, so that none of it stays held back.
    GainAnimateHelper::ClearCachedRewardInfos(GainWhere::Common);
    LevelRoad::GoOn(*CurrentGameData::PlayParam(), {.news = {.isCleared = true}});
}

Task<> MiniGameClearPopup::ShowCoinsComeHome()
{
    // These two fades are not awaited and run beside the flight; the one after it is awaited, so
    // the bar is gone before the popup leads on.
    FadeTo(*coinBarAlpha, 1, 0.3f);
    FadeTo(*claimButtonAlpha, 0, 0.3f);
    const auto countUp = [](int count) { GainAnimateHelper::ReduceCachedReward(RewardInfo::Coin(count), GainWhere::Common); };
    co_await GainAnimateHelper::AnimateGainCoin(Weak<IGainAnimatable>(coinBar.IfAlive()), MiniGame::Reward().count, countUp, rewardRoot)
        .OrThrow();
    co_await FadeTo(*coinBarAlpha, 0, 0.3f).Ended(WhileInUse());
    co_await Frame.Delay(0.3, WhileInUse());
}
