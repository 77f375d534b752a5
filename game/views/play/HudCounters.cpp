/*
 * Draws three counters of the play screen: the moves left, the coins of the bonus time, and each
 * mission's icon with its count. Callers push numbers in and the components write them out as
 * text, a tween or a tick. The mission view has an order to keep: OnCreate resets its state, then
 * Initialize and the setters apply, then DrawGoal may be called for each new count.
 */
#include "game/views/play/HudCounters.h"

#include "game/rules/entities/ICheckEliminated.h"
#include "game/views/pieces/CustomEntityView.h"
#include "game/views/pieces/CustomViewFactory.h"
#include "match3/play/MissionKinds.h"

namespace Custom
{

REGISTER(MoveLeftHolder)
REGISTER(BonusTimeCoinHolder)
REGISTER(CustomMissionView)

// ---- moves

void MoveLeftHolder::Start5MoveWarning()
{
    // A pulse that runs is left alone, so repeated calls do not throw it back to its start.
    if (IsWarning()) return;
    const auto color = [this](Color to, EaseKind ease) -> Tween&
    {
        Text* const text = main.IfAlive();
        const auto set = [text](const Color& value) { text->SetColor(value); };
        return TweenTo<Color>(*text, [text] { return text->GetColor(); }, set, to, 0.7f).SetEase(ease);
    };
    // Each Join runs beside the Append before it, so colour and size change together. One round
    // lasts 0.7 + 0.7 + 0.1 = 1.5 seconds and repeats until StopMoveWarning.
    pulse = Sequence::Make()
                .Append(color({1, 0, 0}, EaseKind::InQuad))
                .Join(ScaleTo(GetNode(), 1.25f, 0.7f).SetEase(EaseKind::InQuad))
                .Append(color({1, 1, 1}, EaseKind::OutQuad))
                .Join(ScaleTo(GetNode(), 1, 0.7f).SetEase(EaseKind::OutQuad))
                .Wait(0.1f)
                .SetLoops(-1)
                .SetTarget(GetNode());
}

void MoveLeftHolder::StopMoveWarning()
{
    // The pulse has to end first, or its next step would write over the colour and scale that are
    // reset below.
    pulse.Stop();
    if (main) main->SetColor({});
    GetNode().SetScale(1);
}

// ---- coins

void BonusTimeCoinHolder::SetUp(int count, int maxCount)
{
    GetNode().SetActive(true);
    maxCoinCount = maxCount;
    SetCoinForce(count);
    // Must come after SetCoinForce, which sets the lock.
    lockUpdate = false;
}

// Shows the count as given, without the limit, and locks the text. SetUp is what unlocks it.
void BonusTimeCoinHolder::SetCoinForce(int count)
{
    coinCount = count;
    countText->SetText(std::to_string(count));
    lockUpdate = true;
}

void BonusTimeCoinHolder::AddCoin(int addCount)
{
    // With a limit of 40, 38 + 5 gives 40. The count goes on even while the text is locked, so
    // CoinCount() can differ from what is shown.
    coinCount = std::clamp(coinCount + addCount, 0, maxCoinCount);
    if (!lockUpdate) countText->SetText(std::to_string(coinCount));
}

// ---- missions

void CustomMissionView::OnCreate(Mission& mission, Ptr<View::EntityView> entityView, Ref<Entity> missionEntity)
{
    MissionView::OnCreate(mission, entityView, std::move(missionEntity));
    auto* const merging = dynamic_cast<MergeSpecialPieceMission*>(&mission);
    partner = merging ? merging->GetParameter().Entity : nullptr;
    if (partner && entityView) ShowPair(entityView->GetNode());
    // Cleared here, so Initialize has to be called after OnCreate. The same holds for SetTimesSign
    // and SetTick, whose values are reset below.
    controller = nullptr;
    hasTimesSign = false;
    tickState = "play";
    successIcon->SetActive(false);
    if (reached) reached->SetFill(0);
    GetNode().SetScale(1);
}

/// Side by side, where one icon has room.
void CustomMissionView::ShowPair(Node& firstIcon)
{
    constexpr float size = 0.65f, fromMiddle = 17;
    partnerIcon = CustomViewFactory::CreateMissionPlacementEntityView(nullptr, *partner);
    if (!partnerIcon) return;
    partnerIcon->ResetRenderers(SortingLayer::Default, "MaskSprite0");
    Node& secondIcon = partnerIcon->GetNode();
    secondIcon.SetParent(GetNode(), false);
    for (Node* const icon : {&firstIcon, &secondIcon})
    {
        icon->SetScale(size);
        icon->SetLocalPosition({icon == &firstIcon ? -fromMiddle : fromMiddle, 0});
    }
}

void CustomMissionView::DestroyIcon(View::EntityView& icon)
{
    if (auto* own = dynamic_cast<CustomEntityView*>(&icon)) own->DestroyWithoutPooling();
    else icon.DestroySelf();
    // The exchange empties partnerIcon before the nested call, which therefore finds no second
    // icon and ends.
    if (const Ptr<View::EntityView> second = std::exchange(partnerIcon, nullptr)) DestroyIcon(*second);
}

void CustomMissionView::DrawGoal(int missionCount)
{
    bool isMet = missionCount < 1;
    const Entity* const target = GetMission() ? GetMission()->MissionEntity() : nullptr;
    const auto* asked = dynamic_cast<const ICheckEliminated*>(target);
    // For such a mission a count of zero is not enough: the target itself is asked whether it is
    // gone. Without a controller the count alone decides.
    if (isMet && asked && controller && GetMission().As<EliminateEntityMission>()) isMet = asked->IsEliminated(*controller);
    ToggleSuccessIcons(isMet && tickState);
    MissionView::DrawGoal(missionCount);
    if (hasTimesSign) GoalCount().SetText(fmt::format("x{}", missionCount));
    if (reached && GetMission()) FillReached(missionCount);
}

void CustomMissionView::FillReached(int left)
{
    constexpr float seconds = 1;
    // At least 1, so the division below is never by zero. With 20 asked and 5 left the share is 1
    // - 0.25 = 0.75.
    const int asked = std::max(GetMission()->GetInitialGoalCount(), 1);
    const float share = 1 - std::clamp(float(left) / float(asked), 0.f, 1.f);
    filling = TweenValue(reached->Fill(), share, seconds, [this](float fill) { reached->SetFill(fill); })
                  .SetEase(EaseKind::InOutCubic)
                  .SetTarget(GetNode());
}

void CustomMissionView::ToggleSuccessIcons(bool success)
{
    // Has to be read before the icon is switched on in the next line, or the tick would never
    // count as new.
    const bool isNew = success && !successIcon->IsActiveSelf();
    successIcon->SetActive(success);
    ToggleGoalCount(!success);
    if (isNew && tick) tick->Play(tickState); // what plays already is not begun anew
}

}
