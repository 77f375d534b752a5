#include "game/modes/minigame/MiniGamePopups.h"

#include "engine/drawing/Canvas.h"
#include "engine/drawing/Fades.h"
#include "game/data/SimpleSound.h"
#include "game/levels/CurrentGameData.h"
#include "game/modes/minigame/MiniGame.h"
#include "game/modes/minigame/MiniGameView.h"
#include "game/Prelude.h"
#include "game/rewards/GainAnimateHelper.h"
#include "match3/model/IPlayGameController.h"
#include "match3/play/Mission.h"
#include "ui_framework/input_locks/ScreenLock.h"

using namespace Engine;

REGISTER(MiniGameReadyPopup)
REGISTER(MiniGameTutorialPopup)
REGISTER(MiniGameExitPopup)
REGISTER(MiniGameFailPopup)
REGISTER(MiniGameClearPopup)

static void PictureGoals(const std::vector<std::vector<Weak<Node>>>& places)
{
    const auto game = Custom::CurrentGameData::PlayController();
    for (size_t i = 0; game && i < std::min(places.size(), game->Missions().size()); ++i)
    {
        const Ref<Gildrake::Mission>& goal = game->Missions()[i];
        const Ref<Sprite> piece = goal ? PictureOf(*goal, *game) : nullptr;
        if (!piece) continue;
        for (const Weak<Node>& place : places[i])
            for (Image* image : place->GetAllBelow<Image>(true)) image->SetSprite(piece);
    }
}

void MiniGameTutorialPopup::OnWillEnter()
{
    Guard([&] { PictureGoals({firstGoal, secondGoal}); });
    int order = Canvas()->SortingOrder() + 1000;
    for (const Weak<Node>& node : Param())
        if (node) lifted.emplace_back(*node, SortingLayer::Front, order++);
}

void MiniGameExitPopup::OnWillEnter()
{
    if (coinCountText) coinCountText->SetText(std::to_string(MiniGame::Reward().count));
}

void MiniGameFailPopup::OnDidEnter() { SimpleSound::Play("fail"); }

// ---- the feast

void MiniGameClearPopup::OnWillEnter()
{
    clickedClaim = false;
    coinBarAlpha->SetAlpha(0);
    claimButtonAlpha->SetAlpha(1);
    rewardRoot->SetScale(1);
    coinCount->SetText(std::to_string(MiniGame::Reward().count));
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
    if (!std::exchange(clickedClaim, true)) ClaimAndClose().Start();
}

Task<> MiniGameClearPopup::ClaimAndClose()
{
    {
        const Q7NModule::Core::ScreenMultiLock lock;
        FadeTo(*coinBarAlpha, 1, 0.3f);
        FadeTo(*claimButtonAlpha, 0, 0.3f);
        const auto countUp = [](int count) { GainAnimateHelper::ReduceCachedReward(RewardInfo::Coin(count), GainWhere::Common); };
        co_await GainAnimateHelper::AnimateGainCoin(Weak<IGainAnimatable>(coinBar.Get()), MiniGame::Reward().count, countUp, rewardRoot);
        co_await FadeTo(*coinBarAlpha, 0, 0.3f).Ended(WhileInUse());
        co_await Frame.Delay(0.3, WhileInUse());
    }
    GainAnimateHelper::ClearCachedRewardInfos(GainWhere::Common);
    Close();
}
