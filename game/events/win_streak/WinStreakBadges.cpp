#include "game/events/win_streak/WinStreakBadges.h"

#include "engine/core/Clock.h"
#include "game/analytics/NamedFailure.h"
#include "game/data/SimpleSound.h"
#include "game/events/win_streak/WinStreakHelper.h"
#include "game/events/win_streak/WinStreakPopups.h"
#include "game/Prelude.h"
#include "game/ui/EffectHandler.h"
#include "game/ui/fitting/SimpleSafeArea.h"
#include "ui_framework/input_locks/ScreenLock.h"

using Q7NModule::Core::ScreenMultiLock;

REGISTER(WinStreakBadge)
REGISTER(WinStreakHangingBadge)

static const ListEntry hangsInPopups(PopupBadge::Badges, 10, [] { return "WinStreakHangingBadge"; });

// ---- the badge

void WinStreakBadge::ShowCurrent() { Show(WinStreakHelper::CurrentWinStreak(), WinStreakHelper::IsAvailableLevel()); }

void WinStreakBadge::Show(int streak, bool isOpen)
{
    winStreakCount->GetNode().SetActive(isOpen);
    winStreakCount->SetText(std::to_string(streak));
    lockBanner->SetActive(!isOpen, WinStreakHelper::UnlockLevel - 1);
    specialBg->SetActive(WinStreakHelper::IsSpecial(streak));
    const auto tier = size_t(WinStreakHelper::ToRewardTier(streak));
    for (size_t i = 0; i < tierRoots.size(); ++i) tierRoots[i]->SetActive(i == tier);
    currentRoot = tierRoots.at(tier);
}

static void PlaySound(bool isUpgrade) { SimpleSound::Play(isUpgrade ? "badge_tier_up" : "badge_tier_down"); }

void WinStreakBadge::ShowParticle(bool isUpgrade)
{
    EffectHandler::CreateEffect(isUpgrade ? "WinStreakUpgradeIcon" : "WinStreakFailIcon", &GetNode());
}

Task<> WinStreakBadge::ChangeFrom(int earlier)
{
    const int now = WinStreakHelper::CurrentWinStreak();
    if (WinStreakHelper::ToRewardTier(earlier) != WinStreakHelper::ToRewardTier(now)) return ChangeTier(earlier);
    ShowCurrent();
    PlaySound(earlier < now);
    if (earlier < now) ShowParticle(true);
    return Task<>::Done();
}

Tween& WinStreakBadge::ScaleFace(float root, float count, float duration, EaseKind ease)
{
    return Sequence::Make()
        .Append(ScaleTo(*currentRoot, root, duration).SetEase(ease))
        .Join(ScaleTo(winStreakCount->GetNode(), count, duration).SetEase(ease))
        .SetTarget(*this);
}

Task<> WinStreakBadge::ChangeTier(int earlier)
{
    const ScreenMultiLock lock;
    const bool isUpgrade = earlier < WinStreakHelper::CurrentWinStreak();
    Show(earlier);
    co_await ScaleFace(0.9f, 0.7f, 0.1f, EaseKind::OutQuad).Ended();
    currentRoot->SetScale(1);
    ShowParticle(isUpgrade);
    PlaySound(isUpgrade);
    ShowCurrent();
    currentRoot->SetScale(0.9f);
    co_await ScaleFace(1, 1, 0.3f, EaseKind::OutBack).Ended();
}

void WinStreakBadge::OnClick() { PopupUtility::Show<WinStreakPopup>(); }

// ---- how it hangs

/// To whom the streak was never explained, the badge has nothing to say.
bool WinStreakHangingBadge::IsAtStake() const { return WinStreakHelper::CanShowBadge() && WinStreakHelper::NeedShowWarning(); }

float WinStreakHangingBadge::GetRowLength() const { return rowLength + 0.75f * SimpleSafeArea::SizeDifferenceUp(); }

Task<> WinStreakHangingBadge::Appear(bool showsNews)
{
    bubbleRoot->SetActive(false);
    alert->SetActive(false);
    const bool isShown = WinStreakHelper::CanShowBadge();
    GetNode().SetActive(isShown);
    const bool hasNews = showsNews && WinStreakHelper::NeedShowUpdateBadge();
    if (isShown) co_await NameFailure("WinStreakhangingBadge.AppearIf : ", ComeDown(hasNews));
    WinStreakHelper::SyncCachedData(); // news are told once, whatever became of them
    if (!showsNews) WinStreakHelper::UpdateRetroActiveIfCan(); // it hangs beside the button that begins a level
}

Task<> WinStreakHangingBadge::ComeDown(bool hasNews)
{
    std::optional<ScreenMultiLock> lock;
    if (hasNews) lock.emplace();
    const int earlier = WinStreakHelper::LastProgressOnBadge();
    if (hasNews) badge->Show(earlier);
    else badge->ShowCurrent();
    co_await Drop(0.5f);
    if (!hasNews) co_return;
    co_await Frame.Delay(0.2, WhileEnabled());
    co_await badge->ChangeFrom(earlier);
}

Task<> WinStreakHangingBadge::Drop(float seconds)
{
    SimpleSound::Play("badge_down");
    row->SetAnchoredPosition({0, 100, 0});
    return MoveRow(-GetRowLength(), seconds, EaseKind::OutBounce);
}

Task<> WinStreakHangingBadge::AppearWithShowWarningIfCan()
{
    const bool isShown = WinStreakHelper::CanShowBadge() && WinStreakHelper::CurrentWinStreak() > 0;
    GetNode().SetActive(isShown);
    if (!isShown) co_return;
    badge->ShowCurrent();
    bubbleRoot->SetActive(false);
    const ScreenMultiLock lock;
    co_await Drop(0.6f);
    co_await Frame.Delay(0.1, WhileEnabled());
    co_await ShowWarning();
}

Task<> WinStreakHangingBadge::Disappear()
{
    constexpr float above = 250; // with its warning
    return MoveRow(above, 0.25f, EaseKind::OutQuad);
}

/// It may still be on its way to the other end.
Task<> WinStreakHangingBadge::MoveRow(float height, float seconds, EaseKind ease)
{
    Tweens::KillTarget(*row);
    return MoveAnchoredTo(*row, Axis::Y, height, seconds).SetEase(ease).Ended();
}

Task<> WinStreakHangingBadge::ShowWarning()
{
    warning->SetKey(WinStreakHelper::WinStreakProtectCount() > 0 ? "WIN_STREAK_WARNING_SHIELD" : "WIN_STREAK_WARNING");
    alert->SetActive(false);
    bubbleRoot->SetActive(true);
    bubbleRoot->SetScale(0);
    return ScaleTo(*bubbleRoot, 1, 0.3f).SetEase(EaseKind::OutBack).Ended();
}

void WinStreakHangingBadge::HandleWarningBubble()
{
    if (!bubbleRoot->IsActiveSelf()) return ShowWarning().Start();
    bubbleRoot->SetActive(false);
    alert->SetActive(true);
}
