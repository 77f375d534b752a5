/*
 * Fills the event's small popups and runs the one that hands out new dice. In that one OnWillEnter
 * hides the badge and darkens the curtain, ShowAndClose grows and shrinks the badge, and ShowDice
 * then scatters dice and flies them to the caller's destination. The caller learns of the landing
 * through onArrive, before the popup closes.
 */
#include "game/events/daily_dice_quest/SmallPopups.h"

#include "engine/core/Clock.h"
#include "engine/core/Random.h"
#include "engine/drawing/Fades.h"
#include "engine/scene/Layers.h"
#include "game/data/SimpleSound.h"
#include "game/events/daily_dice_quest/DailyDiceQuest.h"

namespace Custom::DailyDiceQuest
{

REGISTER(DailyDiceQuestLockPopup)
REGISTER(DiceWorthView)
REGISTER(DailyDiceQuestQuitPopup)
REGISTER(DailyDiceQuestRemainingDicePopup)
REGISTER(DailyDiceQuestChestRewardPopup)
REGISTER(DailyDiceQuestTutorialPopup)
REGISTER(DailyDiceQuestGainDicePopup)
REGISTER(SpinningDie)

void DailyDiceQuestLockPopup::OnWillEnter() { lockButton->SetActive(true, DailyDiceQuestController::AvailableLevel); }
void DailyDiceQuestLockPopup::OnClickInfo() { PopupUtility::Show<DailyDiceQuestTutorialPopup>(); }

// ---- what is left

void DiceWorthView::Draw()
{
    diceCount->SetText(std::to_string(TheEvent().RemainDiceCount()));
    reward->DrawReward(RewardInfo::Coin(TheEvent().RemainDiceToCoin()));
}

static void LeaveSomeDice() { TheEvent().Dices.OnGetDice(7); }

auto DailyDiceQuestQuitPopup::Samples() const -> std::vector<Sample> { return {Sample({}, LeaveSomeDice)}; }
auto DailyDiceQuestRemainingDicePopup::Samples() const -> std::vector<Sample> { return {Sample({}, LeaveSomeDice)}; }

void DailyDiceQuestRemainingDicePopup::OnClickOutside()
{
    // exchange returns the old value, so only the first tap changes the dice into coins and
    // closes.
    if (std::exchange(isChanged, true)) return;
    TheEvent().OnChangeRemainedDicesToCoin();
    Close();
}

// ---- the chest

void DailyDiceQuestChestRewardPopup::OnWillEnter()
{
    for (size_t i = 0; i < rewardDrawers.size(); ++i)
    {
        // Drawers without a reward are switched off: with two rewards a third drawer, at index 2,
        // is hidden.
        const bool isUsed = i < Param().size();
        rewardDrawers[i]->GetNode().SetActive(isUsed);
        if (isUsed) rewardDrawers[i]->DrawReward(Param()[i]);
    }
}

auto DailyDiceQuestChestRewardPopup::Samples() const -> std::vector<Sample>
{
    return {TheEvent().Board.Chest().Rewards(), RewardInfos{RewardInfo::Coin(50), RewardInfo::Hammer(1)}};
}

// ---- new dice

void SpinningDie::OnCreated()
{
    const auto part = [] { return Random::Range(-1.f, 1.f); };
    // The 0.01 keeps the axis from being a null vector when all three parts come out as zero.
    axis = {part(), part(), part() + 0.01f};
    GetNode().Add<MeshRenderer>().SetMesh(Mesh::Named(Random::Range(0, 2) == 0 ? "SugarDie_R" : "SugarDie_B"));
    GetNode().SetLocalRotation(Quaternion::AngleAxis(part() * 180, {part(), part(), 1}));
}

void SpinningDie::OnUpdate()
{
    constexpr float degreesPerSecond = 300;
    // Scaled by the frame's length: 5 degrees at 60 frames a second, a full turn in 1.2 seconds.
    GetNode().SetLocalRotation(Quaternion::AngleAxis(degreesPerSecond * Frame.Delta, axis) * GetNode().LocalRotation());
}

void DailyDiceQuestGainDicePopup::OnWillEnter()
{
    badge->SetScale(0);
    count->SetText(std::to_string(Param().count));
    curtain->SetColor({0, 0, 0, 0});
    FadeTo(*curtain, curtainAlpha, 0.3f);
}

Task<> DailyDiceQuestGainDicePopup::ShowAndClose()
{
    // 1.9 seconds in all, and the dice come only after that.
    co_await Sequence::Make()
        .Append(ScaleTo(*badge, 1, 0.7f).SetEase(EaseKind::OutElastic))
        .Wait(1)
        .Append(ScaleTo(*badge, 0, 0.2f))
        .SetTarget(*this)
        .Ended();
    co_await ShowDice();
    Close();
}

Task<> DailyDiceQuestGainDicePopup::ShowDice()
{
    if (!space) co_return; // a session that ends takes every screen with it
    constexpr float size = 0.9f, radius = 50; // of a die
    const Rect room = space->LocalRect();
    // Each die widens the circle by 50 until the room limits it: in 600 by 400, two dice give 100
    // and ten give 150. Taking radius off each half keeps whole dice inside.
    const float spread = std::min({radius * float(Param().count), room.width / 2 - radius, room.height / 2 - radius});
    SimpleSound::Play("loot_reward");
    std::vector<Ref<Node>> dice;
    for (int i = 0; i < Param().count; ++i)
    {
        const float angle = Random::Value() * 2 * Pi;
        // Without the root they would crowd in the middle: a value of 0.25 gives half the spread,
        // and that inner circle has a quarter of the area.
        const float far = std::sqrt(Random::Value()) * spread; // anywhere in the circle alike
        const Ref<Node> die = Node::Create("Die", space);
        die->SetLayer(Layers::Number("GainedDice"));
        // One close before the other: this scene's eye is so near that more would change their size.
        die->SetLocalPosition(Vector3(far * std::cos(angle), far * std::sin(angle), -radius * float(i + 1)));
        die->SetScale(0);
        die->Add<SpinningDie>();
        ScaleTo(*die, size, 0.3f);
        dice.push_back(die);
    }
    co_await Frame.Delay(0.8, WhileInUse());
    SimpleSound::Play("whistle_swoosh");
    FadeTo(*curtain, 0, 0.2f);
    Sequence& flight = Sequence::Make();
    for (const Ref<Node>& die : dice)
    {
        flight.Insert(0, ScaleTo(*die, size / 2, 0.8f));
        // X and Y alone are moved, so each die keeps its own depth; all are inserted at 0 and fly
        // together.
        flight.Insert(0, MoveTo(*die, Axis::X, Param().destination.x, 0.8f).SetEase(EaseKind::InBack));
        flight.Insert(0, MoveTo(*die, Axis::Y, Param().destination.y, 0.8f).SetEase(EaseKind::InBack));
    }
    flight.CallAt(0.76f, [] { SimpleSound::Play("sfx_reward_chest_get_item"); });
    co_await flight.SetTarget(*this).Ended();
    WhileInUse().ThrowIfCancelled();
    // Reached only while the popup is in use; the dice are removed after the caller has answered
    // their arrival.
    Param().onArrive();
    for (const Ref<Node>& die : dice) die->Destroy();
}

}
