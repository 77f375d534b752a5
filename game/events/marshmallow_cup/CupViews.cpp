/*
 * Puts the cup on the screen: the trophy bar in the lobby's banner, the icon that gives the map to
 * the cup or takes it back, the tile in the event tab and the pictures behind the loading screen.
 * The entries in the lists hook these pieces in, and they ask Cup() how the player stands instead
 * of keeping a copy. The longest path is the bar's: Fill pays what is due, ShowReached gathers the
 * steps in gained, and ShowRewardAnim opens one popup for them, at once for a single prize or at
 * the end for several.
 */
#include "game/events/marshmallow_cup/CupViews.h"

#include "engine/core/Clock.h"
#include "engine/core/Random.h"
#include "game/app/ConstantText.h"
#include "game/app/CurtainHelper.h"
#include "game/app/loading/LoadingScreens.h"
#include "game/app/SwitchSceneManager.h"
#include "game/badges/BadgeMediator.h"
#include "game/boosters/characters/CharacterBoosterHelper.h"
#include "game/events/common/EventPopups.h"
#include "game/events/marshmallow_cup/CupPopups.h"
#include "game/events/marshmallow_cup/MarshmallowCup.h"
#include "game/levels/LevelEpisodeData.h"
#include "game/lobby/event_tab/TabEvent.h"
#include "game/lobby/Lobby.h"
#include "game/lobby/side_bar/SideBarController.h"
#include "game/rewards/EventStartRewardPopup.h"
#include "game/ui/time/TextTimer.h"
#include "game/ui/tutorial/Step.h"
#include "ui_framework/input_locks/ScreenLock.h"

using Q7NModule::Core::ScreenMultiLock;

static const ListEntry countsToItsEnd(CountdownText::Ends, MarshmallowCup::Name, [](const std::string&) { return Cup().RemainTime(); });

// ---- its banner

REGISTER(MarshmallowCupProgressView)
REGISTER(MarshmallowCupBannerView)
static const ListEntry hasBanner(TopBannerController::Banners, 20, [] { return "MarshmallowCupBanner"; });

// The bar starts from what the player has already seen, and InitializeAsync then has Fill move it
// on. While the cup has not got the map, the banner is hidden and the bar left alone.
void MarshmallowCupBannerView::Initialize()
{
    GetNode().SetActive(Cup().NowPlaying());
    if (Cup().NowPlaying()) ProgressView->ShowSeen();
}

void MarshmallowCupBannerView::OnClick()
{
    UITutorial::SetTrigger(TriggerKey);
    PopupUtility::ShowByNameAsync("MarshmallowCupMainPopup").Start();
}

Task<> MarshmallowCupProgressView::Fill()
{
    Cup().BuyPrizes(); // a win has done so, unless the record is of a version that paid here, or the prizes have become cheaper
    // ShowReached fills this list anew, so the steps of an earlier run must go first. A single
    // step has had its popup by the time the bar is full, hence the popup below for two or more.
    gained.clear();
    co_await LadderGauge::Fill();
    if (gained.size() > 1) co_await ShowRewardAnim();
}

Task<> MarshmallowCupProgressView::ShowReached(int step)
{
    const RewardLadder& prizes = Climb().Ladder();
    gained.push_back(step);
    // EarnedCount holds all stored trophies, not just those that the bar has shown, so the first
    // step already tells whether another will follow. With goals of 10, 20 and 30, 12 trophies lie
    // in step 1 when step 0 is reached: a single prize. 35 lie in step 2, so nothing opens yet,
    // and Fill shows both prizes together.
    const bool isSingle = gained.size() == 1 && prizes.StepAt(Climb().EarnedCount()) == step + 1;
    if (isSingle)
    {
        co_await ShowRewardJumpAsync(step);
        EndHurry(); // the player claims it himself
        co_await ShowRewardAnim();
    }
    // After the last prize there is no further goal, and GetTier(step + 1) would ask for a step
    // that does not exist.
    if (size_t(step) + 1 >= prizes.steps.size()) co_return;
    // Locked only after the popup, in which the player has to tap; from here the lock holds until
    // the bar has its new goal and prize.
    const ScreenMultiLock lock;
    const int goal = prizes.GetTier(step + 1).goal;
    UpdateBarAsync(0, goal, 0).Start();
    co_await ChangePrize(step + 1);
    // After a claim the bar sounds once more, whether any trophies are left for it or not.
    if (isSingle && Climb().EarnedCount() == prizes.GoalBefore(step + 1)) co_await UpdateBarAsync(0, goal, 0.7f);
}

Task<> MarshmallowCupProgressView::FlyIn(int count)
{
    const ScreenMultiLock lock;
    co_await LadderGauge::FlyIn(count);
}

// Lets a second drawing of the prize take the place of the one in the bar, which is hidden at
// once, and jump to its landing place. It stays there after the jump, until ShowRewardAnim puts it
// away.
Task<> MarshmallowCupProgressView::ShowRewardJumpAsync(int step)
{
    constexpr float height = 250, time = 1;
    const ScreenMultiLock lock;
    const RewardLadder& prizes = Climb().Ladder();
    const bool isChest = prizes.steps[size_t(step)].rewards.size() > 1;
    Node& prize = jumping->GetNode();
    jumping->Draw(prizes, step);
    prize.SetPosition(RewardDrawerObject()->Position());
    prize.SetScale(1);
    prize.SetActive(true);
    HideRewardAsync(0).Start();
    CurtainHelper::ShowAsync(Camera::Main(), 0, time, {Ref<Node>(&prize)}).Start();
    // The target hangs elsewhere in the tree, so its position is converted to the space of the
    // prize's parent, in which the jump is made.
    const Vector3 target = prize.Parent()->ToLocal((isChest ? chestTargetTfm : rewardTargetTfm)->Position());
    co_await Sequence::Make()
        .Append(JumpLocalTo(prize, target, height, time).SetEase(EaseKind::OutSine))
        .Join(ScaleTo(prize, isChest ? 1.42f : 1.4f, time))
        .SetTarget(*this)
        .Ended();
}

/// Those of several steps together, each item once.
RewardInfos MarshmallowCupProgressView::Gained(bool isChest) const
{
    RewardInfos all;
    for (const int step : gained)
    {
        const RewardInfos& rewards = Climb().Ladder().steps[size_t(step)].rewards;
        // A step with more than one reward is a chest and goes whole to one side, so the two calls
        // in ShowRewardAnim share out the steps without overlap. Single steps with 3 and 2 of the
        // same item come out as one entry of 5.
        if ((rewards.size() > 1) != isChest) continue;
        for (const RewardInfo& reward : rewards)
            if (const auto same = std::ranges::find(all, reward.itemId, &RewardInfo::itemId); same != all.end())
                same->count += reward.count;
            else all.push_back(reward);
    }
    return all;
}

// Needs at least one step in gained, which both callers ensure. The prizes have been claimed by
// BuyPrizes before the bar moved; this shows them.
Task<> MarshmallowCupProgressView::ShowRewardAnim()
{
    const bool isChestFirst = Climb().Ladder().steps[size_t(gained.front())].rewards.size() > 1;
    const Task<> shown = EventStartRewardPopup::ShowBooked({.title = "Rewards",
                                                            .singleRewards = Gained(false),
                                                            .where = MarshmallowCup::Origin,
                                                            .chestRewards = Gained(true),
                                                            .isChestFirst = isChestFirst,
                                                            .isChestByCount = true,
                                                            .isChestCalm = true},
                                                           "MarshmallowCupRewardedPopup");
    // The popup is started first and awaited last, so that the prize which has jumped stays in
    // sight until the popup opens. IsDone is asked too, else a popup that ends without opening
    // would keep this waiting.
    co_await Frame.Until([&] { return shown.IsDone() || PopupUtility::IsOpening<EventStartRewardPopup>(); }, WhileInUse());
    jumping->GetNode().SetActive(false); // the popup covers it
    co_await shown;
}

// ---- the switch at the lobby's edge

/// Gives the map to the cup, or back to the road.
class MarshmallowCupSwitchIcon final : public SideBarIcon
{
    DESCRIBE(MarshmallowCupSwitchIcon, SideBarIcon, normalRoot, marshmallowCupRoot, alertBubble, OnClick)

public:
    bool CanShow() const override { return Cup().HasQualification(); }
    Order GetOrder() const override { return {Order::Bottom}; }

    void Initialize() override { RedrawAsync().Start(); }
    Task<> RedrawAsync() override
    {
        co_await SideBarIcon::RedrawAsync();
        // The icon may have gone while the base was redrawing.
        if (!IsAlive()) co_return;
        // The picture tells where a tap leads, not what is on now: while the cup has the map, it
        // is the way back to the road.
        normalRoot->SetActive(Cup().NowPlaying());
        marshmallowCupRoot->SetActive(!Cup().NowPlaying());
        alertBubble->SetActive(false);
    }

    /// In the first lobby since the start: that there are new levels on the map.
    void OnDidEnterTask() override
    {
        // Refresh raises this badge, and SetActivePlaying(false) takes it down. The flag is static
        // and falls at the first entry, with or without a bubble, so a new icon in a later lobby
        // of the same run stays quiet.
        if (activeFirstSession && BadgeMediator::HasBadge(BadgeTypeImpl::RedDot, BadgeMediator::BadgeType::MarshmallowCup)) ShowBubble();
        activeFirstSession = false;
    }

    void OnClick() { Cup().OnClickIcon(); }

private:
    void ShowBubble()
    {
        alertBubble->SetActive(true);
        // Grows from nothing, stays and shrinks again, 4 seconds in all (0.5 + 3 + 0.5). The node
        // remains active at scale 0 until RedrawAsync switches it off.
        alertBubble->SetScale(0);
        bubble = Sequence::Make()
                     .Append(ScaleTo(*alertBubble, 1, 0.5f).SetEase(EaseKind::OutBack))
                     .Wait(3)
                     .Append(ScaleTo(*alertBubble, 0, 0.5f).SetEase(EaseKind::InBack));
    }

    Weak<Node> normalRoot, marshmallowCupRoot, alertBubble; // where a tap leads, and what it says
    AnimationSlot bubble;
    static inline bool activeFirstSession = true;
};
REGISTER(MarshmallowCupSwitchIcon)
static const ListEntry hasSwitch(SideBarController::Icons, 92, [] { return "MarshmallowCupSwitchIcon"; });

// ---- in the event tab

/// While the cup has not got the map.
class MarshmallowCupEventWidget final : public TimedPlayableEventWidget
{
    DESCRIBE(MarshmallowCupEventWidget, TimedPlayableEventWidget)

public:
    // Until the map is cleared the tile is an outlook on the cup; during a cup it shows while the
    // player is back on the road. With the map cleared and no cup running, it goes.
    bool CanShow() const override { return !Cup().NowPlaying() && (Cup().HasQualification() || !LevelEpisodeData::IsAllClear()); }
    int UnlockLevel() const override { return LevelEpisodeData::MaxLevel(); }
    std::string EventName() const override { return "CUP_TITLE"; }
    // New levels raise UnlockLevel above what the player has cleared, yet a cup that still runs
    // must stay open to him.
    bool IsAvailableLevel() const override { return Cup().HasQualification() || TimedPlayableEventWidget::IsAvailableLevel(); }
    TimeSpan RemainTime() const override { return Cup().RemainTime(); }
    void OpenWhenUnlock() override { OpenWhenUnlockAsync().Start(); }
    void OpenWhenLock() override { PopupUtility::Show<MarshmallowCupStartPopup>(); }

private:
    static Task<> OpenWhenUnlockAsync()
    {
        Cup().OnClickIcon();
        co_await Frame.Next();
        if (Lobby::Instance) Lobby::Instance->GoToHome();
    }
};
REGISTER(MarshmallowCupEventWidget)
static const ListEntry hasTile(TabEvent::Widgets, 90, [] { return "MarshmallowCupTile"; });

// ---- behind the loading screen

/// The way to a stage, or home from a won one, with the friend who came along.
class MarshmallowCupLoadingRoot final : public Component
{
    DESCRIBE(MarshmallowCupLoadingRoot, Component, marshmallowCupRoot, marshmallowCupWinRoot, marshmallowCupCharList)

public:
    void ShowLoading(bool isWin)
    {
        marshmallowCupRoot->SetActive(!isWin);
        marshmallowCupWinRoot->SetActive(isWin);
        if (isWin) SetCharacter();
    }

private:
    void SetCharacter()
    {
        const int count = int(marshmallowCupCharList.size()), selected = CharacterBoosterHelper::SelectedBoosterIndex().Value;
        // The chosen friend, if the list has him, else a random one: of three, 1 shows the second,
        // while -1 or 3 leads to the draw.
        const int shown = selected >= 0 && selected < count ? selected : Random::Range(0, count);
        for (int i = 0; i < count; ++i) marshmallowCupCharList[size_t(i)]->SetActive(i == shown);
    }

    Weak<Node> marshmallowCupRoot, marshmallowCupWinRoot;
    std::vector<Weak<Node>> marshmallowCupCharList; // red, yellow, blue
};
REGISTER(MarshmallowCupLoadingRoot)

static const ListEntry hasLoadingScreen(LoadingScreens::Choices, LoadingScreens::Place::Event,
                                        [](LoadingScreens& screens, const LoadingScreens::Occasion& occasion)
{
    if (!Cup().NowPlaying()) return false;
    const Ptr<Node> screen = screens.Show("LoadingRoot/MarshmallowCupRoot", "CheckMarshmallowCupLoading");
    const auto& news = SwitchSceneManager::levelPageParameters; // those of the last win or loss, on any other way too
    // The last result outlives the change of page, so isCleared alone would show the win on the
    // way into the next stage as well. After a win, Play to Level gets the winning picture, Level
    // to Play the plain one.
    const bool isWayHome = occasion.to == PageType::Level && SwitchSceneManager::CurrentPage == PageType::Play;
    if (screen) screen->Get<MarshmallowCupLoadingRoot>()->ShowLoading(isWayHome && news && news->isCleared);
    return bool(screen);
});
