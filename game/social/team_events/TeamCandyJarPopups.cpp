/*
 * The three popups of the event: one to join, one for the running progress and the farewell, and
 * one that presents a reward and claims it. They hand their results on through Close: the start
 * popup says whether a start reward is due, and the rewarded popup whether the claim has
 * succeeded. The main popup loads first, and its farewell waits for that loading, collects the
 * remaining rewards and completes the event only if all were received. Their coroutines take a
 * token at the start and check it after waiting, because a popup may be closed in the meantime.
 */
#include "game/social/team_events/TeamCandyJarPopups.h"

#include "engine/core/Clock.h"
#include "engine/drawing/Fades.h"
#include "engine/text/AsWritten.h"
#include "game/analytics/LogHelper.h"
#include "game/app/ConstantText.h"
#include "game/data/SimpleSound.h"
#include "game/lobby/Lobby.h"
#include "game/lobby/side_bar/SideBarController.h"
#include "game/lobby/teams/TeamRequest.h"
#include "game/Prelude.h"
#include "game/rewards/CoinStatusBarHandler.h"
#include "game/rewards/EventStartRewardPopup.h"
#include "game/rewards/HeartStatusBarHandler.h"
#include "game/social/team_events/TeamEventMembers.h"
#include "game/ui/AlarmPopup.h"
#include "game/ui/EventLocks.h"
#include "game/ui/MessageBoxAnim.h"
#include "game/ui/TeamBadge.h"
#include "platform/band/TeamDBController.h"
#include "ui_framework/input_locks/ScreenLock.h"

namespace Custom
{

using namespace Q7NPlatform::BandChest;
using Helper = TeamCandyJarHelper;
using Q7NModule::Core::ScreenMultiLock;
using Q7NPlatform::Band::TeamDBController;

REGISTER(TeamCandyJarStartPopup)
REGISTER(TeamCandyJarMainPopup)
REGISTER(TeamCandyJarRewardedPopup)

// ---- joining

void TeamCandyJarStartPopup::OnWillEnter()
{
    // A missing parameter counts as false, as when the main popup opens this one for information.
    // Having once joined this event also removes the button, so the start reward is not offered
    // twice.
    canShowStartButton =
        Param().value_or(false) && !PopupUtility::IsOpening<TeamCandyJarMainPopup>() && !Helper::Manager().HasEverParticipatedInThisEvent();
    // Exactly one of the three buttons is shown: join, lock or play.
    const bool isLocked = !canShowStartButton && Helper::CanShowLock();
    startButton->GetNode().SetActive(canShowStartButton);
    if (canShowStartButton) startButton->SetText(Localized("Join"), Helper::StartRewardMinutes);
    lockButton->SetActive(isLocked, Helper::UnlockLevel);
    playButton->SetActive(!canShowStartButton && !isLocked);
}

void TeamCandyJarStartPopup::OnClickPlay()
{
    // Opened from the main popup it only informs, so there is nothing to join.
    if (PopupUtility::IsOpening<TeamCandyJarMainPopup>()) return Close();
    if (!Helper::IsRunning() || Helper::IsTimeOver()) // it has ended while he read about it
    {
        MessageBoxAnim::Show("TEAM_CANDY_JAR_CompletedWithoutContributed", 2500, 1);
        return Close();
    }
    // He joins in either case, but true is returned only if the join button was shown and the
    // start succeeded. ShowStartPopup goes on to the reward only then.
    if (TeamDBController::Instance().HasTeam()) return Close(Helper::StartTeamCandyJar(canShowStartButton) && canShowStartButton);
    Close();
    // Replaces the note that the popup was opened, so the invitation comes again once he has a
    // team.
    Helper::Manager().InviteOnceInATeam(); // since he wants to join
    MessageBoxAnim::Show("TOAST_MESSAGE_TEAM_CANDY_JAR_JOIN", 1000, 1);
    if (Lobby::Instance) Lobby::Instance->GoToTeamTab();
}

// ---- while it runs

void TeamCandyJarMainPopup::OnWillEnter()
{
    teamData = {};
    loadingUi->SetActive(true);
    contentsUI->SetActive(false);
    continueButton->SetActive(false);
    // Kept, because TakeLeave must wait for the loading before it judges what is on the screen.
    showing = Load();
}

Task<> TeamCandyJarMainPopup::Load()
{
    const Cancellation::Token token = WhileInUse();
    co_await Helper::Manager().CheckCachedRequest(); // or he misses what he has just won
    const auto result = co_await Helper::Manager().GetEventProgress();
    // The popup may have closed during the requests; going on would touch parts of one no longer
    // in use.
    token.ThrowIfCancelled();
    if (result.HasError())
    {
        LogHelper::SendAssertLog("TeamCandyPopup.OnCompleteUpdate()", result.ToString());
        Close();
        PopupUtility::Show<AlarmPopup>(Alarm{Const::Text::GetLocalizedString(Const::ConstantTextKey::AlarmPopupDescText), "TippedJar"});
        co_return;
    }
    auto& teams = TeamDBController::Instance();
    const std::string team = result.data.TeamId;
    // The progress can belong to an earlier team when a reward was left behind. His present team's
    // data would then show the wrong members, so that team is asked for by its id.
    if (teams.MyData().TeamId == team) teamData = teams.TeamData();
    else teamData = (co_await TeamRequest::AskOnTap(teams.GetTeamInfoAsync(team), {false, "", true})).data; // he has another by now
    token.ThrowIfCancelled();
    RefreshUI();
    co_await ShowProgress();
}

void TeamCandyJarMainPopup::RefreshUI()
{
    const BandChestProgress& progress = Helper::Manager().Progress();
    loadingUi->SetActive(false);
    contentsUI->SetActive(true);
    // The button appears only when there is something to end; otherwise closing just leaves the
    // popup.
    continueButton->SetActive(Helper::IsNeedEndEvent());
    teamBadge->SetSprite(TeamBadge::SpriteName(progress.BadgeIndex));
    teamName->SetText(AsWritten(progress.TeamName));
    teamCandyCount->SetText(fmt::format("{}/{}", progress.TotalPoints, progress.LargestGoalCount()));
    descText->SetText(Localized("TEAM_CANDY_JAR_" + NameOf(GetEventDescState())));
    progressUI->SetInitialProgress();
    ShowTeamEventMembers(*memberList, progress, teamData, viewProfileBubble, true);
}

auto TeamCandyJarMainPopup::GetEventDescState() -> EventDescState
{
    using enum EventDescState;
    // The order matters, since the first match wins. Someone who cannot claim the team's reward is
    // told so even if the jars are full. Someone without candies is told that before the full jars
    // are mentioned.
    if (!Helper::Manager().Progress().CanAccessPublicReward) return AlreadyClaimedAtOtherTeam;
    if (Helper::Manager().MyContributedPoint() < 1) return Helper::IsNeedEndEvent() ? CompletedWithoutContributed : NotContributed;
    if (Helper::IsCompleteEvent()) return CompletedEventNormally;
    return Helper::IsNeedEndEvent() ? FinishedEventNormally : JoinedEventNormally;
}

Task<> TeamCandyJarMainPopup::ShowProgress()
{
    // The shown total is saved only when the bar reports true, so an interrupted bar starts from
    // the old value the next time.
    if (co_await progressUI->ShowGaugeProgress()) Helper::Manager().UpdateTeamPointAtLocal();
}

void TeamCandyJarMainPopup::OnClickInfo() { PopupUtility::Show<TeamCandyJarStartPopup>(); }

// ---- its end

void TeamCandyJarMainPopup::OnClickClose()
{
    // Closing an event that is due to end means taking leave of it, so the remaining rewards are
    // not passed over.
    if (Helper::IsNeedEndEvent()) CompleteEvent();
    else Close();
}

void TeamCandyJarMainPopup::HandleEscapeKey()
{
    if (CanEscape()) OnClickClose();
}

void TeamCandyJarMainPopup::CompleteEvent()
{
    // Close, continue and escape may come in quick succession; only the first starts the farewell.
    if (leaving.IsDone()) leaving = TakeLeave();
}

/// The event ends only when all that it has for him is his. Otherwise it goes on from there the next time.
Task<> TeamCandyJarMainPopup::TakeLeave()
{
    const Cancellation::Token token = WhileInUse();
    co_await showing;
    token.ThrowIfCancelled();
    // Load makes the contents visible only after a successful answer, so hidden contents mean that
    // it has failed and is closing the popup itself.
    if (!contentsUI->IsActiveSelf()) co_return; // there was no answer, and it closes
    TeamCandyJarManager::DBResult<BandChestProgress> known;
    {
        const ScreenMultiLock lock({false, "", true});
        known = co_await Helper::Manager().GetEventProgress(); // it may have ended since the last answer, which then lacks his place
    }
    token.ThrowIfCancelled();
    if (known.HasError()) MessageBoxAnim::Show("Custom_Team_network_is_unstable", 1000, 1);
    const std::optional<PrivateReward> place = known.data.MyPrivateReward;
    // Evaluated from left to right: jars are opened only with a fresh answer and an event that is
    // really due to end. A jar not received makes hasAll false, and then neither the place's
    // reward nor the completion follows.
    bool hasAll = !known.HasError() && Helper::IsNeedEndEvent() && co_await progressUI->TakeTheRest();
    token.ThrowIfCancelled();
    // Without a place, or with its reward already claimed, this step is skipped and hasAll stays
    // as it is.
    if (hasAll && place && !place->DidClaim) hasAll = co_await PopupUtility::ShowAsync<TeamCandyJarRewardedPopup>({.reward = *place});
    if (hasAll)
        if (const auto ended = co_await Helper::CompleteEvent(); ended.HasError())
            LogHelper::SendAssertLog("TeamCandyJarMainPopup.OnCompleteEvent()", ended.ToString());
    // Closes after a failure as well. The event is then not completed and can be ended another
    // time.
    Close();
    SideBarController::RedrawAll();
}

// ---- a reward

auto TeamCandyJarRewardedPopup::Samples() const -> std::vector<Sample>
{
    PublicReward jar;
    for (const char* item : {"coin", "rainbow", "minibomb", "magic_glove", "heart_infinity"}) jar.Prizes[item] = 60;
    PrivateReward place;
    place.Prizes["heart_infinity"] = 60;
    place.Ranking = 2;
    return {TeamCandyJarReward{jar, 2, {200, 200, 0}}, TeamCandyJarReward{place}};
}

void TeamCandyJarRewardedPopup::OnWillEnter()
{
    constexpr float aboveTheJar = 110, belowTheWords = -90;
    RewardInfos prizes = TeamEventRewards::PrizesOf(Param().reward);
    if (!IsOfTeam() && prizes.size() > 1) prizes.erase(prizes.begin() + 1, prizes.end()); // the first stands for them all
    const auto flag = IsOfTeam() ? RewardDrawer::DrawFlag::None : RewardDrawer::DrawFlag::WithGlow;
    Prepare({.rewardInfos = prizes, .rewardDrawFlag = flag, .gainWhere = TeamEventRewards::Origin});
    // A tween still running on the bars would overwrite the alpha set in the next line.
    Tweens::KillTarget(*itemDestRoot); // the bars wait for the button
    itemDestRoot->SetAlpha(0);
    for (const Weak<RewardDrawer>& drawer : rewardDrawerHolder->GetDrawers()) drawer->GetNode().SetScale(1);
    publicRewardTitle->SetActive(false);
    privateRewardTitle->SetActive(false);
    rewardRoot->SetActive(false);
    rewardRoot->SetLocalPosition({0, IsOfTeam() ? aboveTheJar : belowTheWords, 0});
    claimButton->GetNode().SetActive(false);
    // Shows only the jar at the given index. A reward for a place shows none.
    for (size_t i = 0; i < jars.size(); ++i) jars[i]->GetNode().SetActive(IsOfTeam() && int(i) == Param().jar);
}

void TeamCandyJarRewardedPopup::OnDidEnter()
{
    if (IsOfTeam()) PlayPublicReward().Start();
    else PlayPrivateReward().Start();
}

/// The jar comes from where it stood, and opens.
Task<> TeamCandyJarRewardedPopup::PlayPublicReward()
{
    constexpr float jumping = 1, jumpPower = 250;
    constexpr double animDelay = 2.666;
    const Cancellation::Token token = WhileInUse();
    // Picks the opening by the number of prizes: up to 2 give 0, 3 or 4 give 1, and 5 or more give
    // 2. The same index chooses the place where the jar lands and the trigger that opens it, so
    // both lists must keep this order.
    const size_t count = param.rewardInfos.size(), opening = count <= 2 ? 0 : count <= 4 ? 1 : 2;
    Animation& jar = *jars.at(size_t(Param().jar));
    Node& node = jar.GetNode();
    node.SetParent(*candyJarDestParent.at(opening), false);
    // Goal and size are read after the change of parent, as they are local to the new one. Only
    // then is the jar moved back to where it stood, so that it can jump from there.
    const Vector3 goal = node.LocalPosition(), size = node.Scale();
    node.SetPosition(Param().from);
    node.SetScale(0.5f * size.x);
    co_await Sequence::Make()
        .Append(JumpLocalTo(node, goal, jumpPower, jumping).SetEase(EaseKind::OutSine))
        .Join(ScaleTo(node, size, jumping))
        .SetTarget(node)
        .Ended();
    token.ThrowIfCancelled();
    publicRewardTitle->SetActive(true);
    jar.SetTrigger(std::array{"02on", "04on", "06on"}.at(opening));
    SimpleSound::Play("candyjar_light");
    // The wait is split in two halves of 1.333 seconds: the prizes appear in the middle, and the
    // button comes when the opening is over.
    co_await Frame.DelayRealTime(animDelay / 2, token);
    SimpleSound::Play("open_chest");
    rewardRoot->SetActive(true);
    rewardRoot->SetScale(0);
    ScaleTo(*rewardRoot, 1, 0.3f).SetEase(EaseKind::OutBack);
    co_await Frame.DelayRealTime(animDelay / 2, token);
    OnFinishEffect();
}

Task<> TeamCandyJarRewardedPopup::PlayPrivateReward()
{
    constexpr int medals = 3;
    constexpr float growing = 0.3f;
    const Cancellation::Token token = WhileInUse();
    // The get throws for a jar's reward, so this may run only when IsOfTeam is false, as
    // OnDidEnter sees to.
    const int ranking = std::get<PrivateReward>(Param().reward).Ranking;
    const bool hasWords = ranking >= 1 && ranking <= medals;
    privateDescText->SetText(hasWords ? Localized(fmt::format("TEAM_CANDY_JAR_PLACE_{}", ranking)) : "");
    // The clamp keeps the index within the three names: a ranking of 0 gives the first and 5 the
    // last. For such rankings the medal is hidden by the next line, so the choice is not seen.
    medal->SetSprite(std::array{"MedalGold", "MedalSilver", "MedalBronze"}.at(size_t(std::clamp(ranking, 1, medals) - 1)));
    medal->GetNode().SetActive(hasWords);
    privateRewardTitle->SetActive(true);
    rewardRoot->SetActive(true);
    // Set to zero before the sequence, so that the title, the words and the prizes grow one after
    // another, 0.3 seconds each.
    for (Node* const part : {privateRewardTitle.IfAlive(), &privateDescText->GetNode(), rewardRoot.IfAlive()}) part->SetScale(0);
    co_await Sequence::Make()
        .Append(ScaleTo(*privateRewardTitle, 1, growing))
        .Append(ScaleTo(privateDescText->GetNode(), 1, growing))
        .Append(ScaleTo(*rewardRoot, 1, growing))
        .SetTarget(*privateRewardTitle)
        .Ended();
    token.ThrowIfCancelled();
    OnFinishEffect();
}

/// Now he sees to what his prizes will go, and may take them.
void TeamCandyJarRewardedPopup::OnFinishEffect()
{
    constexpr float seconds = 0.3f;
    claimButton->GetNode().SetActive(true);
    claimButton->SetInteractable(true);
    coinStatusBarHandler->GetNode().SetActive(true);
    heartStatusBarHandler->GetNode().SetActive(true);
    FadeTo(*itemDestRoot, 1, seconds);
}

void TeamCandyJarRewardedPopup::OnClickClaim()
{
    // Locked before the request starts, so a second tap cannot claim the same reward again.
    claimButton->SetInteractable(false);
    ReceiveReward().Start();
}

Task<> TeamCandyJarRewardedPopup::ReceiveReward()
{
    TeamEventRewards::Answer answer;
    {
        // This lock covers only the request and is released before the prizes fly, which take a
        // lock of their own.
        const ScreenMultiLock lock({false, "", true});
        answer = co_await Helper::Manager().ReceiveReward(Param().reward);
    }
    const bool isHis = TeamEventRewards::IsHis(answer);
    if (isHis)
    {
        const ScreenMultiLock lock;
        co_await GainRewardsWithAnimation();
        HeartStatusBarHandler::RefreshAll();
    }
    else
    {
        // No answer at all and an answer that is not his are logged apart, but both end with the
        // same message and with Close(false).
        if (!answer) LogHelper::SendAssertLog("TeamCandyJarRewardedPopup.ReceiveReward()", "Error at ReceiveReward");
        else LogHelper::SendAssertLog("TeamCandyJarRewardedPopup.OnReceiveReward()", "Error at OnReceiveReward : " + NameOf(answer->error));
        MessageBoxAnim::Show("Custom_Team_network_is_unstable", 1000, 1); // or it would close as if he had got it
    }
    // TakeLeave reads this result: with false the event is not completed, so the reward can still
    // be claimed later.
    Close(isHis);
}

/// Each from where it stands, coins too.
Task<> TeamCandyJarRewardedPopup::GainRewardsWithAnimation()
{
    constexpr double untilTheNext = 0.05;
    std::vector<Task<>> flights;
    for (size_t i = 0; i < param.rewardInfos.size(); ++i)
    {
        Node& prize = rewardDrawerHolder->GetDrawers().at(i)->GetNode();
        // The flights overlap: with three prizes they set off at about 0, 0.05 and 0.1 seconds.
        // All of them are awaited together at the end, so the popup does not close under a prize
        // in the air.
        flights.push_back(GainAnimateHelper::FlyReward(param.rewardInfos[i], prize, param.gainWhere, param.destinations));
        co_await Frame.Delay(untilTheNext, WhileInUse());
    }
    co_await All(std::move(flights));
}

void TeamCandyJarRewardedPopup::OnWillLeave()
{
    GainItemPopupBase::OnWillLeave();
    GainAnimateHelper::ClearCachedRewardInfos(TeamEventRewards::Origin); // whatever did not fly
}

}
