/*
 * Draws the trail of gifts and moves it on as they are received. The front of itemViews is the
 * gift that can be taken, and the others wait locked behind it. EndlessTreasure keeps the count of
 * received gifts, while the popup's own count, shown, says how far the screen has come. A claim or
 * a purchase raises the first, and GoOn() then plays MoveOn() once for each gift until the second
 * has caught up. The views are reused: the one that was taken returns at the far end with a new
 * gift.
 */
#include "game/events/endless_treasure/EndlessTreasurePopup.h"

#include "engine/animation/Tween.h"
#include "engine/core/Clock.h"
#include "engine/core/TellFailure.h"
#include "engine/drawing/Fades.h"
#include "engine/input/Input.h"
#include "engine/store/Folders.h"
#include "game/data/Define.h"
#include "game/data/RegularEventInvoker.h"
#include "game/data/SimpleSound.h"
#include "game/economy/shop/store/StoreSystem.h"
#include "game/events/common/EventViews.h"
#include "game/events/common/LadderGauge.h"
#include "game/lobby/side_bar/SideBarController.h"
#include "game/Prelude.h"
#include "game/rewards/RewardBubble.h"
#include "game/ui/CountBadge.h"
#include "game/ui/MessageBoxAnim.h"
#include "game/ui/ToastMessageAnim.h"
#include "platform/store/MarrowbyInstance.h"
#include "ui_framework/input_locks/ScreenLock.h"
#include "ui_framework/pools/Pool.h"

using Q7NModule::Core::ScreenMultiLock;
using Q7NModule::VQPool::Pool;
using RegularEventInvoker::Worker;

static EndlessTreasure& Trail() { return EndlessTreasure::Instance(); }

/// At the edge of the lobby, with the free gifts that wait.
class EndlessTreasureIcon final : public EventIcon
{
    DESCRIBE(EndlessTreasureIcon, EventIcon, alert)

public:
    Task<> RedrawAsync() override
    {
        co_await EventIcon::RedrawAsync();
        // The icon may have gone while the base was drawing, so this is asked again after the
        // wait.
        if (IsAlive() && CanShow()) alert->Show(Trail().CountOfNews());
    }

private:
    Weak<CountBadge> alert;
};

REGISTER(EndlessTreasureIcon)
REGISTER(EndlessTreasureItemView)
REGISTER(EndlessTreasurePopup, {"Cheat", "OnClickReset", "Lay the trail anew"}, {"Cheat", "OnClickImport", "Read endless.csv"})

static const ListEntry hasIcon(SideBarController::Icons, 90, [] { return "EndlessTreasureIcon"; });

// ---- a gift

/// Of the number on a reward that is one of so many in its place: three stand closer together.
static float CountSizeAmong(size_t rewards) { return rewards < 3 ? 42 : 36; }

// The same view is drawn again after it was taken, so all that ShowReceived(), Disappear() and
// OnClickReceive() changed is put back here: scale, position, check mark and button.
void EndlessTreasureItemView::Draw(int newIndex, bool isNext)
{
    index = newIndex;
    isLocked = !isNext;
    gift = Trail().GetReward(index);
    GetNode().SetScale(1);
    GetNode().SetLocalPosition({});
    highlight->SetAlpha(isNext ? 1 : 0);
    lock->Play(isNext ? "unlock_idle" : "lock");
    buttonRoot->SetScale(1);
    check->SetScale(0);
    checkParticle->SetActive(false);
    EnableButton(true);

    // A sold gift shows its contents even when it is marked as a box.
    const bool isClosed = gift.isBox && !gift.IsSold();
    box->SetActive(isClosed);
    contents->GetNode().SetActive(!isClosed);
    contents->SetDrawers(gift.rewards, 1, RewardDrawer::DrawFlag::TextBrown);
    for (const Weak<RewardDrawer>& drawer : contents->GetDrawers()) drawer->SetFontSize(CountSizeAmong(gift.rewards.size()));
    free->SetActive(!gift.IsSold());
    sold->SetActive(gift.IsSold());
    if (!gift.IsSold()) return;
    const auto* item = Q7NPlatform::Store::MarrowbyInstance::Instance()->GetShopItemByID(gift.shopItemId);
    if (Assertion::Check(item, "the catalogue has no gift " + gift.shopItemId)) StoreSystem::ShowPrice(*price, *item);
}

/// Its icon pops up, rises and fades.
static Task<> ShowReceiveEffect(RewardInfo reward, float countSize, Ref<Node> place, Vector3 start, float delay)
{
    // The icon comes from a pool, so position, scale and opacity are set before it is animated.
    // With a delay of 0.1 it has popped up at 0.3 seconds, rises from 0.5 to 1.5, and fades from
    // 0.4 on.
    const Ref<RewardDrawer> icon(Pool::GetItem<RewardDrawer>("EndlessTreasureRewardDrawer", place));
    icon->DrawReward(reward, RewardDrawer::DrawFlag::TextBrown);
    icon->SetFontSize(countSize);
    Node& node = icon->GetNode();
    Opacity& visible = *node.Get<Opacity>();
    node.SetLocalPosition(start);
    node.SetScale(0);
    visible.SetAlpha(1);
    FadeTo(visible, 0, 1).SetDelay(0.4f);
    co_await Sequence::Make()
        .Wait(delay)
        .Append(ScaleTo(node, 0.75f, 0.2f).SetEase(EaseKind::OutBack))
        .Wait(0.2f)
        .Append(MoveLocalTo(node, Axis::Y, start.y + 120, 1))
        .SetTarget(node)
        .Ended();
    // It may have been destroyed during the animation, and then there is nothing to give back.
    if (icon) Pool::AbandonImmediate(icon->GetNode());
}

/// What was seen rises from its place, and what was in a box from above it.
Task<> EndlessTreasureItemView::ShowReceived()
{
    ScaleTo(*buttonRoot, 0, 0.2f);
    SimpleSound::Play("check");
    ScaleTo(*check, 1, 0.2f).SetEase({EaseKind::OutBack, 5});
    checkParticle->SetActive(true);
    for (const char* sound : {"claim_reward", "daily_reward"}) SimpleSound::Play(sound);
    const bool isFromBox = box->IsActiveSelf();
    constexpr float apart = 100;
    // The icons stand 100 apart and are centred on the box: three start at -100, 0 and 100 from
    // its middle.
    const Vector3 aboveBox = box->LocalPosition() + Vector3(-apart / 2 * float(gift.rewards.size() - 1), box->Size().y / 2 + 25);
    for (size_t i = 0; i < gift.rewards.size(); ++i)
    {
        const Vector3 start = isFromBox ? aboveBox + Vector3(apart * float(i), 0) : Vector3(0, 25);
        Node& place = isFromBox ? GetNode() : contents->GetDrawers().at(i)->GetNode();
        // Not waited for: each icon starts a tenth of a second after the one before it and runs on
        // by itself while the trail moves.
        ShowReceiveEffect(gift.rewards[i], CountSizeAmong(isFromBox ? i + 1 : 1), Ref<Node>(&place), start, 0.1f * float(i + 1)).Start();
    }
    co_await Frame.Delay(1, WhileInUse());
    ShowInBars(gift.rewards, EndlessTreasure::Instance().Origin);
}

// Both tweens take 0.3 seconds, so whoever waits for the returned one has waited for the move as
// well.
Tween& EndlessTreasureItemView::Disappear()
{
    MoveLocalTo(GetNode(), Axis::Y, -160, 0.3f).SetEase(EaseKind::OutSine);
    return ScaleTo(GetNode(), 0, 0.3f).SetEase(EaseKind::OutSine);
}

Tween& EndlessTreasureItemView::Appear()
{
    GetNode().SetScale(0);
    return ScaleTo(GetNode(), 1, 0.3f).SetEase(EaseKind::OutBack);
}

// The view ends at scale 1 in the middle of the slot, so the slot's own scale decides how large
// the gift looks there.
void EndlessTreasureItemView::MoveInto(Node& slot)
{
    constexpr float seconds = 0.35f;
    GetNode().SetParent(slot);
    MoveLocalTo(GetNode(), {}, seconds).SetEase(EaseKind::OutBack);
    ScaleTo(GetNode(), 1, seconds);
}

void EndlessTreasureItemView::LightUp() { FadeTo(*highlight, 1, 0.5f); }

Task<> EndlessTreasureItemView::Unlock()
{
    // A view that is already unlocked has no animation to wait for, so the caller gets a finished
    // task.
    if (!Assertion::Check(isLocked, "(EndlessTreasureItemView.unlockAsync) Status is not Locked. Status : Unlock")) return Task<>::Done();
    isLocked = false;
    SimpleSound::Play("unlock");
    lock->Play("unlock");
    if (gift.IsSold()) LetLateTapsPass().Start();
    return lock->StateEnded();
}

/// There is a price now where "Free" was, and a tap that was meant for that one must not buy.
Task<> EndlessTreasureItemView::LetLateTapsPass()
{
    EnableButton(false);
    co_await lock->StateEnded();
    co_await Frame.Delay(0.5, WhileInUse());
    EnableButton(true);
}

/// Gifts are drawn the smaller the further away they lie, and what tells of them is not.
float EndlessTreasureItemView::PlaceScale() const { return GetNode().Parent()->Scale().x; }

void EndlessTreasureItemView::OnClickReceive()
{
    SimpleSound::Play(isLocked ? "locked" : "button_click");
    if (isLocked)
    {
        const auto toast = ToastMessageAnim::Show(Localized("Claim previous[newline]treat to unlock!"), 35, GetNode(),
                                                  ToastMessageAnim::TextColor::Purple, fmt::format("EndlessTreasureItemView_{}", index), 1);
        // Cancels the scale of the slot: at 0.8 the toast gets 1.25 and comes out at full size.
        // OnClickBox() does the same for its bubble.
        if (toast) toast->GetNode().SetScale(1 / PlaceScale());
        return;
    }
    EnableButton(false); // until it is drawn anew, or a purchase has come to nothing
    WhenClaimed();
}

void EndlessTreasureItemView::OnClickBox()
{
    RewardBubbleHelper::ShowAsync(
        gift.rewards, {0, 70}, GetNode(),
        {.localScale = 0.85f / PlaceScale(), .constraint = RewardBubbleLook::Constraint::FixedRowCount, .bubbleColor = BubbleColor::Purple})
        .Start();
}

// ---- the trail

auto EndlessTreasurePopup::Samples() const -> std::vector<Sample>
{
    // Pretend() comes first, because ResetReceived() and SetReceived() do nothing without a
    // current season. The reset also makes the popup count as never seen, so the samples show the
    // hand.
    const auto after = [](int received)
    {
        return Sample({}, [=]
        {
            Trail().Season.Pretend(0);
            Trail().TryResetSeasonIndex();
            Trail().ResetReceived();
            for (int gift = 0; gift < received; ++gift) Trail().SetReceived();
        });
    };
    return {after(0), after(3), after(10), after(15)};
}

void EndlessTreasurePopup::OnWillEnter()
{
    // A move that was cancelled leaves GoOn() by an exception and the flag set. Without this, the
    // trail would stand still when the popup is opened again.
    isMoving = false;
    Draw();
    // From here on CountOfNews() is 0 until another gift is received. The redraw of the side bar
    // at the end needs this to be stored already.
    Trail().LastShownRewardIndex = shown;
    tutorialHand->SetActive(false);
    if (!HaveEverSeen(GetName())) ShowHand().Start();
    // It may come from an earlier purchase too, while the trail is open.
    StoreSystem::onShopItemStatusChanged.Remove(*this);
    // Removed first, so that entering again does not leave two handlers.
    StoreSystem::onShopItemStatusChanged.Add(*this, [this](const std::string&) { GoOn().Start(); });
    Worker::DoEverySecond.Remove(*this);
    // Only for a trail that is running: one that is opened outside its time would otherwise be
    // closed within a second.
    if (Trail().Phase() == SeasonPhase::Running) Worker::DoEverySecond.Add(*this, &EndlessTreasurePopup::CloseAtTheEnd);
    SideBarController::RedrawAll();
}

/// Not under a purchase, or while a gift is on its way to the player.
void EndlessTreasurePopup::CloseAtTheEnd()
{
    if (Trail().Phase() != SeasonPhase::Running && CanEscape()) Close();
}

void EndlessTreasurePopup::Draw()
{
    // With 3 gifts received, the views show gifts 3, 4, 5 and so on, and only the first can be
    // taken. Slots are filled in the present order of itemViews, which MoveOn() changes.
    shown = Trail().GetReceivedCount();
    for (size_t i = 0; i < itemViews.size(); ++i)
    {
        itemViews[i]->GetNode().SetParent(*itemRoots[i], false);
        itemViews[i]->Draw(shown + int(i), i == 0);
        itemViews[i]->WhenClaimed = [this] { OnClaimed(); };
    }
}

/// Also false for a gift that the catalogue no longer has.
static Task<bool> Buy(EndlessTreasure::Gift gift)
{
    co_return co_await StoreSystem::BuyItem(gift.ShopItem(), {.where = "iap_EndlessTreasurePopup", .showGainAnimation = false});
}

Task<> EndlessTreasurePopup::Receive()
{
    // Kept before the wait, for MoveOn() may rotate itemViews during a purchase, and the front
    // would then be another gift. It is weak, since the popup may be gone by the time the shop
    // answers.
    const Weak<EndlessTreasureItemView> taken = itemViews.front();
    const bool isTaken = taken->Gift().IsSold() ? co_await Buy(taken->Gift()) : Trail().TakeFreeGift();
    if (isTaken) co_await GoOn();
    else if (taken) taken->EnableButton(true);
}

/// To wherever the player has come; what thanks him for a purchase closes first.
Task<> EndlessTreasurePopup::GoOn()
{
    // The shop's event and Receive() may both call this for one purchase. The second call returns
    // at once, and nothing is lost, because the running loop reads the count anew each time: with
    // 3 shown and 5 received it moves twice.
    if (std::exchange(isMoving, true)) co_return;
    const Cancellation::Token token = WhileInUse();
    while (!token.IsCancelled() && shown < Trail().GetReceivedCount())
    {
        co_await Frame.Until([this] { return PopupUtility::CurrentPopup().Get() == this; }, token);
        co_await MoveOn();
    }
    isMoving = false;
}

Task<> EndlessTreasurePopup::MoveOn()
{
    constexpr double step = 0.12;
    // Holds the screen locked until the function is left, also by an exception.
    const ScreenMultiLock lock;
    const Cancellation::Token token = WhileInUse();
    ++shown;
    const Weak<EndlessTreasureItemView> taken = itemViews.front();
    co_await taken->ShowReceived();
    token.ThrowIfCancelled();
    // Started here and waited for further down, so that the others move up while this one still
    // vanishes.
    const Task<> leaving = taken->Disappear().Ended();
    co_await Frame.Delay(step, token);
    token.ThrowIfCancelled();
    // The taken view goes to the back and the next gift to the front. The loop below leaves out
    // the last place, where the taken one is still shrinking.
    std::ranges::rotate(itemViews, itemViews.begin() + 1);
    itemViews.front()->LightUp();
    for (size_t i = 0; i + 1 < itemViews.size(); ++i)
    {
        itemViews[i]->MoveInto(*itemRoots[i]);
        co_await Frame.Delay(step, token);
    }
    const Task<> unlocking = itemViews.front()->Unlock();
    // Must be over before the view is drawn anew, or the old tween would go on shrinking the new
    // gift.
    co_await leaving;
    taken->GetNode().SetParent(*itemRoots.back(), false);
    // The far end follows the last view: with 5 views and shown now 4, it gets gift 8, after 4 to
    // 7.
    taken->Draw(shown + int(itemViews.size()) - 1, false);
    co_await taken->Appear().Ended();
    co_await unlocking;
}

Task<> EndlessTreasurePopup::ShowHand()
{
    tutorialHand->SetActive(true);
    co_await Frame.Until([] { return Input::IsAnyDown(); }, WhileInUse());
    tutorialHand->SetActive(false);
}

void EndlessTreasurePopup::OnClickReset()
{
    if (!Define::IsTesting()) return;
    Trail().ResetReceived();
    Draw();
}

/// The table lies in the game's data folder.
void EndlessTreasurePopup::OnClickImport()
{
    if (!Define::IsTesting()) return;
    const std::filesystem::path table = Folders::Works() / "endless.csv";
    const auto tell = [](const std::string& news) { MessageBoxAnim::ShowText(news, 4000, 1); };
    if (!std::filesystem::exists(table)) return tell("There is no " + table.string());
    tell(TellFailure([&] { return Trail().Import(table); }, [&](const std::exception& failure) { tell(failure.what()); }));
    // Each view keeps a copy of its gift from the last Draw(), so a new table is seen only after
    // drawing again.
    Draw();
}
