/*
 * Shows the pass as a scrolling list of doors under a folding head, where the player takes gifts,
 * buys the pass and sees new keys arrive. The popup makes one PassDoorView per door; taking a gift
 * changes PassEvent first, then the view, and then tells the popup. The head follows shownKeys and
 * showsPass, which may lag behind the event until ShowNews has played the difference: keys first,
 * then the golden doors, then the lesson. isBusy keeps ShowNews from overlapping itself, and
 * isClosing does the same for the closing.
 */
#include "game/events/season_pass/SeasonPassMainPopup.h"

#include "engine/animation/Tween.h"
#include "engine/drawing/Fades.h"
#include "engine/scene/Template.h"
#include "game/analytics/NamedFailure.h"
#include "game/data/GlobalDrawSpriteData.h"
#include "game/data/RegularEventInvoker.h"
#include "game/data/SimpleSound.h"
#include "game/economy/shop/store/StoreSystem.h"
#include "game/events/common/LadderGauge.h"
#include "game/events/season_pass/SeasonPassBuyPopup.h"
#include "game/lobby/side_bar/SideBarController.h"
#include "game/Prelude.h"
#include "game/rewards/HeartStatusBarHandler.h"
#include "game/ui/bubbles/MessageBubbleHelper.h"
#include "game/ui/PageSpeedHandler.h"
#include "game/ui/tutorial/UITutorialPopup.h"
#include "platform/store/MarrowbyInstance.h"
#include "ui_framework/input_locks/ScreenLock.h"

using Q7NModule::Core::ScreenMultiLock;
using RegularEventInvoker::Worker;
using Door = PassEvent::Door;

REGISTER(PassDoorView)
REGISTER(SeasonPassMainPopup)

/// Its particles burst once more.
static void Burst(Node& flare)
{
    // Switching on a node that is already active would change nothing, so it goes off first.
    flare.SetActive(false);
    flare.SetActive(true);
}

/// They rise out of the place. Testers see it when that fails.
static Task<> ShowGifts(const RewardInfos& gifts, Node& place, Cancellation::Token whileInUse, float distance = 0)
{
    const auto words = [](const std::exception& failure)
    { return fmt::format("{} | {} | {}", ShortName(typeid(failure)), failure.what(), CallStack(failure)); };
    return ReportFailure("SeasonPassRewardDrawer.Show",
                         ShowGained(gifts, PassEvent::Instance().Origin, Ref<Node>(&place), std::move(whileInUse), "PassGain", distance),
                         words);
}

// ---- a door

void PassDoorView::Draw(int doorIndex, Door state)
{
    door = doorIndex;
    if (number) number->SetText(std::to_string(door + 1));
    // Appear scales the prize from and back to this size, so it must be read before any such
    // motion has begun. Drawing again in the middle of one would keep a wrong size.
    prizeScale = prize->GetNode().Scale().x;
    // The pictures run on from door to door in a cycle of three. With two dens a door, door 0 gets
    // 1 and 2, door 1 gets 3 and 1, door 2 gets 2 and 3.
    for (size_t i = 0; i < dens.size(); ++i) dens[i]->SetSprite(fmt::format("PassDen{}", (2 * size_t(door) + i) % 3 + 1));
    Show(state);
}

/// The golden one once he has had the free one. False when there is none.
bool PassDoorView::DrawGifts()
{
    const PassEvent& pass = PassEvent::Instance();
    const RewardType type = pass.TypeShownAt(door);
    const RewardInfos& gifts = pass.GiftsBehind(door, type);
    for (const Weak<Node>& part : plain) part->SetActive(type == RewardType::Free && !gifts.empty());
    for (const Weak<Node>& part : golden) part->SetActive(type == RewardType::Premium);
    prize->GetNode().SetActive(!gifts.empty());
    if (gifts.empty()) return false;
    prize->Draw(gifts, door + 1 == pass.DoorCount());
    prize->ShowChest(type == RewardType::Free ? BoxType::Free : pass.BoxBehind(door));
    if (contents) contents->SetDrawers(gifts);
    return true;
}

void PassDoorView::Show(Door state)
{
    shown = state;
    const bool hasGifts = DrawGifts();
    // Each list belongs to one state and is switched on or off as a whole. A door without gifts
    // shows none of them.
    for (const auto& [parts, which] : {std::pair(&ahead, Door::Ahead), std::pair(&needsPass, Door::NeedsPass),
                                       std::pair(&ready, Door::Ready), std::pair(&taken, Door::Taken)})
        for (const Weak<Node>& part : *parts) part->SetActive(hasGifts && state == which);
    if (!number) return;
    using Sprites = GlobalDrawSpriteData;
    const std::string_view ahead = PassEvent::Instance().LookNow() == PassEvent::Look::Summer ? Sprites::SeasonPassRankViewBgSummer
                                                                                              : Sprites::SeasonPassRankViewBgPurple;
    Node& badge = *number->GetNode().Parent();
    // The number stands on its parent's picture, which is hidden while a button takes its place:
    // only doors ahead and doors done with show it.
    badge.SetActive(hasGifts && (state == Door::Ahead || state == Door::Taken));
    badge.Get<Image>()->SetSprite(state == Door::Taken ? Sprites::SeasonPassRankViewBgGreen : ahead);
}

void PassDoorView::Change(Door state)
{
    // Callers may pass every door through here after any change; those that stay as they are do
    // not move.
    if (state == shown) return;
    if (state == Door::Taken) return TickOff();
    if (!lock || shown != Door::NeedsPass) return Appear(state);
    // Only a door that loses its lock gets here. The old look stays until the lock has shrunk to
    // nothing; then its scale is put back to 1, or it would be invisible the next time it is
    // shown.
    const auto takeOff = [this, state]
    {
        lock->SetScale(1);
        Appear(state);
    };
    ScaleTo(*lock, 0, 0.3f).SetEase(EaseKind::InBack).SetTarget(*lock).OnComplete(takeOff);
}

void PassDoorView::Appear(Door state)
{
    Show(state);
    // Show comes first, as it switches on the parts that now grow. The prize starts at 70 percent
    // of its own size, not of 1.
    prize->GetNode().SetScale(0.7f * prizeScale);
    ScaleTo(prize->GetNode(), prizeScale, 0.4f).SetEase(EaseKind::OutBack).SetTarget(prize->GetNode());
    if (state == Door::Ahead) return;
    // Where the pass is still needed, buttons and flare wait 0.3 seconds, so that the prize is
    // seen first.
    const float pause = state == Door::NeedsPass ? 0.3f : 0;
    for (const Weak<Node>& button : buttons)
    {
        button->SetScale(0);
        ScaleTo(*button, 1, 0.4f).SetEase(EaseKind::OutBack).SetDelay(pause).SetTarget(*button);
    }
    if (flare) DelayedCall(pause, [this] { Burst(*flare); }).SetTarget(*this);
    constexpr float oneForAllDoors = 5;
    if (state == Door::Ready) SimpleSound::Play("claim_btn", false, oneForAllDoors);
}

/// Its button shrinks away before the tick comes.
void PassDoorView::TickOff()
{
    constexpr float time = 0.3f;
    // Set at once, though the tick is drawn only after 0.3 seconds: a second Change to Taken in
    // the meantime finds nothing to do.
    shown = Door::Taken;
    for (const Weak<Node>& button : buttons) ScaleTo(*button, 0, time).SetTarget(*button);
    DelayedCall(time, [this] { Show(Door::Taken); }).SetTarget(*this);
}

void PassDoorView::OnClickTake()
{
    PassEvent& pass = PassEvent::Instance();
    // The event decides what can be taken. An empty answer, as after a second tap, leaves the view
    // untouched.
    const RewardInfos taken = pass.Take({door});
    if (taken.empty()) return;
    // This need not be Taken: after the free gift the same door may go on to its golden one.
    Change(pass.StateOf(door));
    UITutorial::SetTrigger("SeasonPassClaim");
    const auto popup = PopupUtility::CurrentPopup().As<SeasonPassMainPopup>();
    if (popup) popup->OnTaken();
    // The treasure has a chest of its own, which the popup opens. Without the popup in front, its
    // gifts rise like those of any other door.
    if (popup && door + 1 == pass.DoorCount()) return popup->OpenTreasure();
    SimpleSound::Play("daily_reward");
    ShowGifts(taken, *gained, WhileInUse()).Start();
}

void PassDoorView::OnClickPass()
{
    if (const auto popup = PopupUtility::CurrentPopup().As<SeasonPassMainPopup>()) popup->OnClickBuy();
}

void PassDoorView::OnClickGift()
{
    const PassEvent& pass = PassEvent::Instance();
    const bool isTreasure = door + 1 == pass.DoorCount();
    const RewardType type = pass.TypeShownAt(door);
    if (door == 0 && type == RewardType::Premium && !pass.HasPass()) return OnClickPass(); // a season may begin with the offer
    // An ordinary door with several gifts, or a treasure already taken, leaves the tap to the
    // prize. A single gift, or a treasure still to come, gets a bubble with words instead.
    if (isTreasure ? shown == Door::Taken : pass.GiftsBehind(door, type).size() > 1) return prize->OnClick();
    const bool isTooLate = shown == Door::Ahead && pass.Phase() != SeasonPhase::Running;
    // The order matters: a door still ahead after the season tells of the end, even if it is the
    // treasure. A treasure tells of itself before its need of a pass is looked at.
    const std::string_view key = isTooLate                  ? "SeasonPassEnd"
                                 : isTreasure               ? "SeasonPassGuideTreasure"
                                 : shown == Door::NeedsPass ? "SeasonPassTutorial3"
                                                            : "SeasonPassGuideCollectKeys";
    if (const auto popup = PopupUtility::CurrentPopup().As<SeasonPassMainPopup>()) popup->TellOf(prize->GetNode(), pass.KeyOf(key));
}

// ---- the popup

/// In each of its looks; the summer's is over.
auto SeasonPassMainPopup::Samples() const -> std::vector<Sample>
{
    const auto of = [](int season, int keys, bool hasPass)
    { return Sample({}, [=] { PassEvent::Instance().Pretend(season, keys, hasPass); }); };
    const auto summerIsOver = []
    {
        PassEvent& pass = PassEvent::Instance();
        pass.Season.Reset(12);
        pass.ForgetGifts();
        pass.Record().ShownKeys = 7;
    };
    return {of(40, 6, false), of(25, 60, true), of(27, 180, false), of(29, 180, true), Sample({}, summerIsOver)};
}

void SeasonPassMainPopup::OnWillEnter()
{
    PassEvent& pass = PassEvent::Instance();
    // True only if the thanks for the pass have been seen. Otherwise the pass stays undrawn until
    // OpenGoldenDoors has run.
    showsPass = pass.HasPass() && pass.Record().HasSeenPass();
    // This has to happen before shownKeys is read from the record below.
    if (pass.HasPass() && !showsPass) pass.MarkKeysAsSeen(); // its buyer has come for the golden doors
    shownKeys = std::min(pass.Record().ShownKeys(), pass.Keys());
    if (const auto* item = Q7NPlatform::Store::MarrowbyInstance::Instance()->GetShopItemByID(PassEvent::ShopItemId))
        StoreSystem::ShowPrice(*price, *item);
    // The doors must exist before GoTo, which looks one up by its index.
    MakeDoors();
    DrawHead();
    scroll->Moved.Add(*this, &SeasonPassMainPopup::FoldHead);
    pass.OnPurchase.Add(*this, [this] { ShowPurchase().Start(); });
    GoTo(pass.Ladder().StepAt(shownKeys), 0).Start();
    Worker::DoEverySecond.Add(*this, &SeasonPassMainPopup::LookAtTheDate);
    // Called once by hand, so that a popup opened after the season does not look like a running
    // one for its first second. It comes after the subscription, which it removes once the season
    // is over.
    LookAtTheDate();
}

void SeasonPassMainPopup::MakeDoors()
{
    const int count = PassEvent::Instance().DoorCount();
    const Ref<Template> tier = Template::Named("SeasonPassDoor"), treasure = Template::Named("SeasonPassTreasure");
    const float height = tier->Prototype().Size().y;
    Node& list = scroll->Content();
    // Counts one row less than there are doors. The treasure has its own height and begins where
    // the last row ends, so roomBelow has to hold it.
    list.SetSize({list.Size().x, roomAbove + height * float(count - 1) + roomBelow});
    for (int door = 0; door < count; ++door)
    {
        const bool isLast = door + 1 == count;
        Node& made = *(isLast ? treasure : tier)->Make(&list);
        // Places the middle of the door; y falls on the way down. With rows of 200, door 3 has its
        // middle at roomAbove plus 700 below the top.
        made.SetAnchoredPosition({0, -roomAbove - height * float(door) - made.Size().y / 2, 0});
        doors.emplace_back(&*Ptr(made.Get<PassDoorView>()));
        doors.back()->Draw(door, StateOf(door));
    }
    lift->SetAsLast(); // in front of the doors
}

void SeasonPassMainPopup::DrawHead()
{
    const RewardLadder& ladder = PassEvent::Instance().Ladder();
    const int door = ladder.ShownStepAt(shownKeys);
    // The gauge counts from the last door opened, not from the season's start. With goals of 5 and
    // 10 and 8 keys shown, it reads 3 of 10 and the number beside it is 2.
    gauge->UpdateBarAsync(shownKeys - ladder.GoalBefore(door), ladder.GetTier(door).goal, 0).Start();
    nextDoor->SetText(std::to_string(door + 1));
    offer->SetActive(!PassEvent::Instance().HasPass() && !PassEvent::Instance().IsTooLateForPass());
    bought->SetActive(showsPass);
}

static constexpr float wayToFold = 200; // as much as the head gets lower

// The scrolled distance picks the moment of the animation: 50 gives a quarter folded, 200 and more
// fully folded. Pulling the list past its top stays at 0.
void SeasonPassMainPopup::FoldHead() { head->Play("folding", std::clamp(scroll->Content().AnchoredPosition().y / wayToFold, 0.f, 1.f)); }

void SeasonPassMainPopup::LookAtTheDate()
{
    if (PassEvent::Instance().Phase() == SeasonPhase::Running) return;
    // The switch is made once, so the check every second is no longer needed.
    Worker::DoEverySecond.Remove(*this);
    for (const Weak<Node>& part : whileOn) part->SetActive(false);
    for (const Weak<Node>& part : onceOver) part->SetActive(true);
    DrawHead(); // the pass may come too late now
}

/// With a flourish, but for the last two.
void SeasonPassMainPopup::TurnToNextDoor()
{
    DrawHead();
    const RewardLadder& ladder = PassEvent::Instance().Ladder();
    // With 10 steps, step 7 still gets the flourish, while steps 8 and 9 do not.
    if (ladder.StepAt(shownKeys) + 2 >= int(ladder.steps.size())) return;
    Burst(*doorFlare);
    SimpleSound::Play("star_progress");
    Node& pill = *nextDoor->GetNode().Parent();
    Sequence::Make()
        .Append(ScaleTo(pill, 0, 0.1f).SetEase(EaseKind::OutCirc))
        .Append(ScaleTo(pill, 1, 0.2f).SetEase(EaseKind::OutBack))
        .SetTarget(pill);
}

void SeasonPassMainPopup::OnWillLeave()
{
    Worker::DoEverySecond.Remove(*this);
    PassEvent& pass = PassEvent::Instance();
    pass.MarkKeysAsSeen();
    GainAnimateHelper::ClearCachedRewardInfos(pass.Origin);
    pass.Settle(); // what he leaves behind the doors flies into the lobby
    HeartStatusBarHandler::RefreshAll();
    // Redrawn last, so that the icons show the pass as it is after keys and gifts have been
    // settled.
    SideBarController::RedrawAll();
}

// ---- gifts that wait

bool SeasonPassMainPopup::IsAboveTheView(int door) const
{
    const float top = scroll->Content().AnchoredPosition().y, covered = head->GetNode().Size().y;
    // The head covers the top of the list. Scrolled by 200 under a head of 150, a door whose
    // middle lies at 300 counts as above, one at 400 does not.
    return -doors.at(size_t(door))->GetNode().AnchoredPosition().y < top + covered;
}

void SeasonPassMainPopup::ShowUnclaimed()
{
    int ready = 0, above = 0;
    for (int door = 0; door < int(doors.size()); ++door)
    {
        if (!doors[size_t(door)]->IsReady()) continue;
        ++ready;
        above += IsAboveTheView(door);
    }
    // One ready door is taken by its own button; taking all at once is offered from two on.
    claimAll->SetActive(ready > 1);
    unclaimed->SetActive(above > 0);
    if (above > 0) unclaimedCount->SetText(std::to_string(above));
}

void SeasonPassMainPopup::OnClickClaimAll()
{
    if (!isBusy) ClaimAll().Start();
}

/// The treasure comes last: its chest would hide what rises out of the doors.
Task<> SeasonPassMainPopup::ClaimAll()
{
    const Cancellation::Token token = WhileInUse();
    std::vector<int> ready;
    for (int door = 0; door + 1 < int(doors.size()); ++door)
        if (doors[size_t(door)]->IsReady()) ready.push_back(door);
    // Taken before anything moves, so that closing the popup during the show cannot undo it.
    const RewardInfos taken = PassEvent::Instance().Take(ready);
    if (taken.empty()) co_return;
    SimpleSound::Play("daily_reward");
    for (const int door : ready) doors[size_t(door)]->Change(StateOf(door));
    {
        const ScreenMultiLock lock;
        FadeTo(*dusk, 0.7f, 0.2f);
        co_await ShowGifts(taken, dusk->GetNode(), token, 120);
        token.ThrowIfCancelled();
        FadeTo(*dusk, 0, 0.5f).SetDelay(0.2f);
    }
    // The screen is free again by now, as the chest needs the player's taps. Taking it may already
    // start the closing through OnTaken; the call below then returns at once.
    if (doors.back()->IsReady()) doors.back()->OnClickTake();
    co_await CloseOnceAllIsSeen();
}

void SeasonPassMainPopup::OnTaken()
{
    const PassEvent& pass = PassEvent::Instance();
    if (pass.Phase() != SeasonPhase::Running && pass.Count(Door::Ready) == 0) CloseOnceAllIsSeen().Start();
}

/// The treasure's chest waits for the player.
Task<> SeasonPassMainPopup::CloseOnceAllIsSeen()
{
    if (std::exchange(isClosing, true)) co_return;
    const Cancellation::Token token = WhileInUse();
    {
        const ScreenMultiLock lock;
        // OnClickTake calls OnTaken before it opens the treasure. This pause lets the chest come
        // up before the wait below asks whether it is gone.
        co_await Frame.Delay(1.5, token);
    }
    co_await Frame.Until([this] { return !treasure->GetNode().IsActiveSelf(); }, token);
    Close();
}

void SeasonPassMainPopup::OpenTreasure()
{
    SimpleSound::Play("episode_reward");
    const PassEvent& pass = PassEvent::Instance();
    // Only shows the gifts; OnClickTake has already taken them from the event.
    treasure->GainRewardAsync(pass.GiftsBehind(pass.DoorCount() - 1, RewardType::Premium), {}, pass.Origin).Start();
}

void SeasonPassMainPopup::OnClickUnclaimed()
{
    // The first ready door from the top. The button is there only while one lies above the view,
    // so this one does.
    for (int door = 0; door < int(doors.size()); ++door)
        if (doors[size_t(door)]->IsReady()) return scroll->SetShare(ShareAt(door));
}

/// In front of the head, below which the gift may lie.
void SeasonPassMainPopup::TellOf(const Node& gift, const std::string& key)
{
    using namespace MessageBubble;
    Node& panel = *unclaimed->Parent();
    MessageBubbleHelper::ShowAsync(Localized(key), Location::Middle, 0, TailLocation::Below, BubbleLength::Tiny, panel,
                                   panel.ToLocal(gift.Position()) + Vector3(0, 150, 0))
        .Start();
}

// ---- what moves

/// At which it lies a little above the middle. Those at the top are seen below the open head, and not below a half folded one.
Vector2 SeasonPassMainPopup::ShareAt(int door) const
{
    const Node& row = doors.at(size_t(door))->GetNode();
    const float view = scroll->GetNode().Size().y, length = scroll->Content().Size().y, height = row.Size().y;
    // How far the list must scroll to leave 40 percent of the free room above the row. In a view
    // of 1000, a row of 200 with its middle at 1300 gives 1300 - 100 - 320 = 880.
    const float above = -row.AnchoredPosition().y - height / 2 - 0.4f * (view - height);
    if (above < wayToFold) return {0, 1};
    // A share of 1 is the top, 0 the end. The 880 in a list of 3000 give 1 - 880 / 2000 = 0.56.
    // The limits avoid dividing by zero in a short list and scrolling past the end.
    return {0, 1 - std::min(above / std::max(length - view, 1.f), 1.f)};
}

Task<> SeasonPassMainPopup::ScrollTo(int door, float duration)
{
    // A list still rolling from the player's finger would pull against the motion.
    scroll->Stop();
    return TweenTo<Vector2>(*scroll, [this] { return scroll->Share(); }, [this](const Vector2& share) { scroll->SetShare(share); },
                            ShareAt(door), duration)
        .SetEase(EaseKind::InOutSine)
        .Ended();
}

/// The lift hangs beside the door that is next, and the player looks at the one before it.
Task<> SeasonPassMainPopup::GoTo(int door, float duration)
{
    const int opened = std::max(door - 1, 0);
    const Vector3 place{lift->AnchoredPosition().x, doors.at(size_t(door))->GetNode().AnchoredPosition().y, 0};
    if (duration <= 0)
    {
        scroll->Stop();
        lift->SetAnchoredPosition(place);
        scroll->SetShare(ShareAt(opened));
        co_return;
    }
    MoveAnchoredTo(*lift, place, 0.7f * duration).SetTarget(*lift); // it is there before him
    co_await ScrollTo(opened, duration);
}

Task<> SeasonPassMainPopup::ShowNews()
{
    if (isBusy) co_return;
    isBusy = true;
    const Cancellation::Token token = WhileInUse();
    PassEvent& pass = PassEvent::Instance();
    co_await UseKeys();
    // The event has the pass but the popup has not shown it yet. Keys go first, so the golden
    // doors open with the count already up to date.
    if (!token.IsCancelled() && pass.HasPass() && !showsPass) co_await OpenGoldenDoors();
    isBusy = false;
    // The flag is cleared as it is read, so the lesson is given once. If the popup has closed, it
    // is not read and stays set.
    if (!token.IsCancelled() && std::exchange(pass.IsTeaching, false)) co_await GiveLesson();
}

/// The bar shows how many doors they open. Then the player goes down to the next, and they all open.
Task<> SeasonPassMainPopup::UseKeys()
{
    const Cancellation::Token token = WhileInUse();
    PassEvent& pass = PassEvent::Instance();
    const RewardLadder& ladder = pass.Ladder();
    const int keys = pass.Keys(), nextBefore = ladder.StepAt(shownKeys);
    // Noted before the show, so that leaving halfway does not play the same keys again.
    pass.MarkKeysAsSeen();
    const ScreenMultiLock lock;
    const PageSpeedHandler::Hurry hurry;
    while (shownKeys < keys && pass.Phase() == SeasonPhase::Running) // else the bar has gone
    {
        // One round fills the gauge for one door. From 3 to 8 keys with goals of 5 and 10: the
        // first round uses 5 of 5 and turns to the next door, the second shows 3 of 10 and ends
        // the loop.
        const int door = ladder.ShownStepAt(shownKeys), before = ladder.GoalBefore(door), goal = ladder.GetTier(door).goal;
        const int used = std::min(keys - before, goal);
        co_await gauge->UpdateBarAsync(used, goal, 0.5f);
        token.ThrowIfCancelled();
        shownKeys = before + used;
        if (used < goal) break;
        if (shownKeys < ladder.TotalGoal()) TurnToNextDoor();
    }
    // After the season the loop does not run, and this alone brings the count up to date.
    shownKeys = keys;
    const int next = ladder.StepAt(shownKeys);
    // No door was reached: no sound, and the list stays where the player has it.
    if (next == nextBefore) co_return;
    SimpleSound::Play("tier_up");
    co_await GoTo(next, 1);
    token.ThrowIfCancelled();
    for (int door = 0; door < int(doors.size()); ++door) doors[size_t(door)]->Change(StateOf(door));
}

/// They are still locked while he reads the thanks. Whoever is interrupted there begins again next time.
Task<> SeasonPassMainPopup::OpenGoldenDoors()
{
    const Cancellation::Token token = WhileInUse();
    const PassEvent& pass = PassEvent::Instance();
    offer->SetActive(false);
    co_await PopupUtility::ShowAsync<SeasonPassBuySuccessPopup>(SeasonPassBuyPopup::BringsMoves());
    token.ThrowIfCancelled();
    const ScreenMultiLock lock;
    const PageSpeedHandler::Hurry hurry;
    // OnWillEnter reads this to decide whether the golden doors still have to be shown.
    pass.Record().HasSeenPass = true;
    lockAnimation->SetTrigger("on");
    SimpleSound::Play("popup_gift");
    co_await Frame.Delay(1.6, token);
    showsPass = true;
    DrawHead();
    const float depth = scroll->Content().AnchoredPosition().y;
    // The way up takes 0.2 seconds if the list is hardly scrolled, else 1 to 1.5: a depth of 1500
    // gives 0.7, raised to 1, and 3000 gives 1.4.
    co_await ScrollTo(0, depth > 50 ? std::clamp(depth / 150 * 0.07f, 1.f, 1.5f) : 0.2f);
    token.ThrowIfCancelled();
    SimpleSound::Play("Yellow_clear_wand");
    chargedArea->SetTrigger("on");
    co_await Frame.Next(token);
    int unseen = 0;
    const auto openThoseInView = [&]
    {
        const float end = scroll->Content().AnchoredPosition().y + scroll->GetNode().Size().y;
        // Goes on from the first door not yet changed and stops at one whose middle is below the
        // view. Doors lie in order from the top, so each is changed once.
        for (; unseen < int(doors.size()) && -doors[size_t(unseen)]->GetNode().AnchoredPosition().y < end; ++unseen)
            doors[size_t(unseen)]->Change(StateOf(unseen));
    };
    openThoseInView();
    co_await Frame.Delay(0.4, token);
    const int next = pass.Ladder().StepAt(shownKeys);
    if (next < 1 || ShareAt(next - 1) == ShareAt(0)) co_return; // he sees them all
    // The time grows with the distance within limits: door 5 takes 1.8 seconds, door 10 takes 2.4,
    // door 30 takes 4.8.
    const Task<> wayDown = GoTo(next, std::clamp(float(next) * 0.2f, 1.5f, 4.f) * 1.2f);
    const auto hasArrived = [&]
    {
        // Runs each frame on the way down, and before the question whether it has ended, so that
        // doors that came into view in the last frame open, too.
        openThoseInView();
        return wayDown.IsDone();
    };
    co_await Frame.Until(hasArrived, token);
    co_await Frame.Delay(0.4, token);
}

Task<> SeasonPassMainPopup::Sell()
{
    const PassEvent& pass = PassEvent::Instance();
    if (!pass.IsPassOnSale()) co_return StoreSystem::onShopItemStatusChanged(""); // the season has ended since it was offered: it goes
    co_await PopupUtility::ShowAsync<SeasonPassBuyPopup>();
    // The buy popup returns no result, so the event is asked. The main popup then finds a pass
    // whose thanks are still due.
    if (pass.HasPass()) co_await PopupUtility::ShowAsync<SeasonPassMainPopup>();
}

void SeasonPassMainPopup::OnClickBuy() { PopupUtility::Show<SeasonPassBuyPopup>(); }

/// It may have come by itself, too: as a gift, or because somebody has approved of it.
Task<> SeasonPassMainPopup::ShowPurchase()
{
    const Cancellation::Token token = WhileInUse();
    // Waits for a show in progress and for any popup in front, such as the one that sold the pass.
    // If the golden doors have been opened meanwhile, ShowNews does not open them again.
    co_await Frame.Until([this] { return !isBusy && PopupUtility::CurrentPopup().Get() == this; }, token);
    co_await ShowNews();
}

static Task<> WaitASecond() { co_await Frame.Delay(1); }

/// It ends with the first gift in the player's hands, and shows him the next, which is golden.
Task<> SeasonPassMainPopup::GiveLesson()
{
    const Cancellation::Token token = WhileInUse();
    const PassEvent& pass = PassEvent::Instance();
    // The steps below take their places from where the doors lie now, so the list has to rest at
    // its top first.
    co_await GoTo(0, 0);
    {
        const ScreenMultiLock lock;
        co_await Frame.Delay(0.5, token);
    }
    token.ThrowIfCancelled();
    const auto besideDoor = [this](int door, float height)
    { return Vector2(0, GetNode().ToLocal(doors.at(size_t(door))->GetNode().Position()).y + height); };
    constexpr float fontSize = 32;
    if (StateOf(0) == Door::Ready) // else he has taken it already
    {
        // The tap goes through the mask to the door's own button. OnClickTake then sets the
        // trigger named here.
        const UITutorial::Step takeIt{.showCurtain = true,
                                      .showOnMask = &doors.at(0)->GetNode(),
                                      .showShineEffect = true,
                                      .enableTouchOnMask = true,
                                      .fingerPosition = doors.at(0)->GetNode().Find("Take")->Position(),
                                      .message = Localized(pass.KeyOf("SeasonPassTutorial1")),
                                      .messagePosition = besideDoor(0, -185),
                                      .fontSize = fontSize,
                                      .waitFor = WaitASecond(),
                                      .triggerKey = "SeasonPassClaim"};
        co_await PopupUtility::ShowAsync<UITutorial::UITutorialPopup>({takeIt});
        token.ThrowIfCancelled();
        const ScreenMultiLock lock; // he sees his gift come
        co_await Frame.Delay(1, token);
    }
    // Keeps its own copy of the node and looks whether it is there at the time of the call, since
    // the tutorial calls it later.
    const auto glow = [node = gaugeGlow](bool isOn)
    {
        return [=]
        {
            if (node) node->SetActive(isOn);
        };
    };
    const UITutorial::Step keys{.showCurtain = true,
                                .showTapToContinue = true,
                                .showOnMask = &gauge->GetNode(),
                                .callbackBefore = glow(true),
                                .callbackAfter = glow(false),
                                .message = Localized("SeasonPassTutorial2"),
                                .messagePosition = {0, 160},
                                .fontSize = fontSize};
    const UITutorial::Step goldenDoor{.showCurtain = true,
                                      .showTapToContinue = true,
                                      .showOnMask = &doors.at(1)->GetNode(),
                                      .showShineEffect = true,
                                      .message = Localized(pass.KeyOf("SeasonPassTutorial3")),
                                      .messagePosition = besideDoor(1, 170),
                                      .fontSize = fontSize};
    co_await PopupUtility::ShowAsync<UITutorial::UITutorialPopup>({keys, goldenDoor});
    token.ThrowIfCancelled();
    // Back from the first door to the one that is next for the player, without a motion.
    co_await GoTo(pass.Ladder().StepAt(shownKeys), 0);
}
