/*
 * Works in a loop around the count of watched videos that ContinueManager keeps. Opening draws the
 * state before the latest tick; AnimateCheck then changes the text, pops in that tick and lifts
 * the badge of the next video. An earned video raises the count, which has to happen before the
 * success callback plays the same animation again in the popup that is still open.
 */
#include "game/flow/level_popups/VideoContinuePopup.h"

#include "engine/animation/Tween.h"
#include "engine/drawing/Fades.h"
#include "game/analytics/LogHelper.h"
#include "game/app/ConstantText.h"
#include "game/data/SimpleSound.h"
#include "game/economy/ads/RewardAdButton.h"
#include "game/economy/ads/RewardAdHelper.h"
#include "ui_framework/input_locks/ScreenLock.h"

using namespace Custom;

REGISTER(VideoContinuePopup)

auto VideoContinuePopup::Samples() const -> std::vector<Sample>
{
    std::vector<Sample> samples;
    for (int videos = 1; videos <= 3; ++videos)
        samples.emplace_back(ParameterType(), [videos]
        {
            ContinueManager::OnLevelStart(1);
            while (ContinueManager::ShowVideoCountOnThisPlay() < videos) ContinueManager::OnShowVideo(); // it is opened again and again
        });
    return samples;
}

void VideoContinuePopup::OnWillEnter()
{
    RedrawBeforeAnimate(true);
    SetRewardExposed();
    descCanvasGroup->SetAlpha(1);
}

void VideoContinuePopup::OnDidLeave()
{
    if (!chanceInfoZone.empty()) LogHelper::RemoveChanceProcessIfExist(chanceInfoZone);
    LogHelper::AddUsedItemOnClearInfoLogger(ContinueManager::PlaceToLog() + "_ad");
}

/// The tick of the latest video is still to come.
void VideoContinuePopup::RedrawBeforeAnimate(bool changeDescImmediately)
{
    for (int i = 0; const Weak<Image>& check : checkIcons)
    {
        // The index is raised before it is compared, so it runs from 1: with a count of 2 the
        // first icon is drawn full, and the second, the latest, starts at scale 0 for AnimateCheck
        // to grow.
        const bool isEarlier = ++i < ContinueManager::ShowVideoCountOnThisPlay();
        check->GetNode().SetScale(isEarlier ? CheckOriginScale : 0);
        check->SetAlpha(isEarlier ? 1 : 0);
    }
    for (const Weak<Node>& badge : moveBadges) badge->SetScale(1);
    for (const Weak<Node>& shine : shineRotates) shine->SetActive(false);
    if (changeDescImmediately) desc->SetText(GetDescription());

    const bool hasMore = Guard(ContinueManager::CanShowVideo);
    showVideoRoot->SetActive(hasMore);
    showNonVideoRoot->SetActive(!hasMore);
    desc->GetNode().SetAnchoredPosition({0, hasMore ? 62.f : 15.f});
}

std::string VideoContinuePopup::GetDescription() const
{
    const int count = ContinueManager::ShowVideoCountOnThisPlay();
    // A count out of range keeps the text that is there, because the key below is worked out from
    // it: 1 gives VideoContinueDesc1 and 3 the key two places after it.
    if (!Assertion::Check(count >= 1 && count <= 3, fmt::format("(VideoContinuePopup.GetDescription) Invalid Show Count: {0}", count)))
        return desc->GetText();
    return Const::Text::GetLocalizedString(Const::ConstantTextKey(int(Const::ConstantTextKey::VideoContinueDesc1) + count - 1));
}

void VideoContinuePopup::SetRewardExposed()
{
    // The zone is kept because OnClickVideo asks for the ad with it and OnDidLeave clears its log
    // entry by it.
    chanceInfoZone = ContinueManager::GetChanceInfoZone();
    RewardAdHelper::OnExposedRewardAd(chanceInfoZone, How::EVENT_EXPOSURE);
}

Task<> VideoContinuePopup::AnimateCheck()
{
    RedrawBeforeAnimate(false);
    co_await FadeTo(*descCanvasGroup, 0, 0.2f).Ended();
    // The popup may have been switched off during the fade, and then neither text nor icons are
    // touched.
    if (!IsActive()) co_return;
    desc->SetText(GetDescription());
    FadeTo(*descCanvasGroup, 1, 0.3f);

    // The count is also the index of the next badge, and one less is that of the icon just earned:
    // with a count of 2, icon 1 gets its tick and badge 2 grows. When the count reaches the number
    // of badges, there is no next one to lift.
    const int next = ContinueManager::ShowVideoCountOnThisPlay(), latest = next - 1;
    if (!Assertion::Check(latest >= 0 && latest < std::ssize(checkIcons),
                          fmt::format("(VideoContinuePopup.AnimateCheck) Target Index out of Range: {0}", latest)))
        co_return;
    SimpleSound::Play("claim_btn");
    Image& check = *checkIcons[size_t(latest)];
    FadeTo(check, 1, 0.5f);
    ScaleTo(check.GetNode(), CheckOriginScale, 0.5f).SetEase(EaseKind::OutBack);
    if (next < std::ssize(moveBadges))
    {
        ScaleTo(*moveBadges[size_t(next)], 1.2f, 0.5f);
        shineRotates.at(size_t(next))->SetActive(true);
    }
    // The lock lasts until this coroutine ends, so it covers the half second in which the tick
    // grows.
    const Q7NModule::Core::ScreenMultiLock lock;
    co_await Frame.Delay(0.5, WhileInUse());
    SimpleSound::Play("tier_up");
}

void VideoContinuePopup::OnClickVideo()
{
    const Weak<VideoContinuePopup> self(this);
    const auto onEarned = [self]
    {
        ContinueManager::OnShowVideo();
        ContinueManager::LogVideoMoves(self->Param());
    };
    const auto onFailure = [button = rewardAdButton]
    {
        if (button) button->RefreshRewardButton();
    };
    RewardAdHelper::ShowVideoAd(chanceInfoZone, onEarned, [self] { self->OnRewardAdSuccess(); }, onFailure);
}

void VideoContinuePopup::OnRewardAdSuccess()
{
    AnimateCheck().Start();
    // An exposure is recorded again only while another video can be offered.
    if (ContinueManager::CanShowVideo()) SetRewardExposed();
}
