/*
 * Shows a level and turns the player's touches into moves. Show pairs each sweet of the controller
 * with an object in the heap, and `objects` is the pairing that the rest relies on. A touch goes
 * from OnPointerDown through Focus to OnPointerUp and OnPointerClick, which hands the chosen sweet
 * to the controller. The controller then calls back into FlyToTray, MoveToSlot and Match, and
 * waits for their animations. Show begins with Clear, so that nothing of the former level still
 * acts on the new one's objects.
 */
#include "game/modes/match3d/PlayView.h"

#include "engine/core/Random.h"
#include "engine/drawing/Fades.h"
#include "engine/drawing/Lift.h"
#include "engine/input/Input.h"
#include "engine/scene/Layers.h"
#include "game/analytics/LogHelper.h"
#include "game/data/SettingsHandler.h"
#include "game/data/SimpleSound.h"
#include "game/data/VibrationHelper.h"
#include "game/modes/match3d/Match3DParameterManager.h"
#include "game/modes/match3d/SizeData.h"
#include "game/ui/EffectHandler.h"
#include "game/ui/PopupUtility.h"
#include "ui_framework/input_locks/ScreenLock.h"

namespace Custom::Match3D
{

REGISTER(PlayView)

static constexpr Color focusColor{1, 0.92156863f, 0.015686275f}, hintColor{0, 1, 0};

// ---- the level

void PlayView::Show(PlayController& newController, int levelNumber, bool isShuffled)
{
    Clear();
    controller = Ref<PlayController>(&newController);
    Scene().SetFloor(heap->Depth());
    // The keys are plain pointers. They hold because the controller owns its sweets for as long as
    // it lives, and Clear drops it and the pairing together.
    for (const Ref<Sweet>& sweet : controller->Sweets()) objects.emplace(sweet.Get(), &heap->Add(sweet->kind));
    if (isShuffled) heap->Stack();
    else heap->Spread();
    level->SetText(Localized("LEVEL_NUMBER", levelNumber));
    goals->InitArrangement(*controller);
    levelTimerView->Init(*controller);
    for (const Weak<CustomMemoryTileView>& tile : memoryTiles) tile->Init();
    clock->SetActive(false);
    curtain->GetNode().SetActive(false);
}

void PlayView::Clear()
{
    // Comes first: coroutines of the former controller that still wait will find State::Over and
    // stop before they ask for objects that are gone.
    if (controller) controller->Stop();
    played.Renew();
    if (auto* hint = GetNode().Get<Match3DHintHandler>()) hint->Init();
    taught.clear();
    if (heap) heap->SetTaught(false);
    controller = nullptr;
    objects.clear();
    if (heap) heap->Clear();
}

/// The light follows the finger, which may rest while the heap moves.
void PlayView::OnUpdate()
{
    if (controller && isHeld) Focus(Under(Input::Pointer()), false);
}

Sweet* PlayView::SweetOf(const HeapObject* object) const
{
    // The pairing is keyed by sweet, so the way back from an object is a search through all of it;
    // an object without a sweet yields null.
    const auto found = std::ranges::find_if(objects, [&](const auto& one) { return one.second.Get() == object; });
    return found == objects.end() ? nullptr : found->first;
}

// ---- help for the player

void PlayView::UpdateHint(float deltaSeconds)
{
    auto* const hint = GetNode().Get<Match3DHintHandler>();
    if (!hint || !controller || !SettingsHandler::IsHintOn()) return;
    // As long as a sweet is lit, the hint is told of input instead of passing time.
    if (focused) hint->OnUserInput();
    else if (controller->GetState() == PlayController::State::Running && !controller->InProcessingSteps())
        hint->UpdateTimer(deltaSeconds, *controller);
}

std::vector<Match3DHintHandler::Uncovered> PlayView::GetTopEntityViews() const
{
    LogHelper::SendVerboseLog("ZozirIrid.Match3DPlayView.GetTopEntityViews");
    std::vector<Match3DHintHandler::Uncovered> top;
    // Special sweets are left out: a tap sets them off instead of putting them into the tray, so
    // they make no three of a kind.
    for (const HeapObject* object : heap->Uncovered())
        if (Sweet* const sweet = SweetOf(object); sweet && sweet->state == Sweet::State::OnBoard && !sweet->IsSpecial())
            top.push_back({sweet, object->GetNode().LocalPosition().z});
    return top;
}

void PlayView::SetHint(Sweet& sweet, bool isOn)
{
    // Clear empties the pairing, so a hint that is switched off late may find no object any more.
    if (!objects.contains(&sweet)) return;
    if (isOn) ObjectOf(sweet).Look().SetOutline(hintColor, 6);
    else ObjectOf(sweet).Look().HideOutline();
}

void PlayView::SetTutorial(const std::vector<Ref<Sweet>>& sweets)
{
    // Works on whatever `taught` holds when it is called: first the former sweets return to their
    // layer, and after the assignment the new ones rise to the lesson's. An empty list therefore
    // just ends the lesson.
    const auto moveTo = [&](const std::string& layer)
    {
        for (const Ref<Sweet>& sweet : taught)
            if (objects.contains(sweet.Get())) ObjectOf(*sweet).GetNode().SetLayer(Layers::Number(layer));
    };
    moveTo(Match3DParameters().entityLayer);
    for (const Ref<Sweet>& sweet : taught)
        if (sweet->state == Sweet::State::OnBoard && objects.contains(sweet.Get())) // the lesson was cut short
        {
            SetHint(*sweet, false);
            ObjectOf(*sweet).Body().SetHeld(false);
        }
    taught = sweets;
    moveTo(Match3DParameters().tutorialLayer);
    for (const Ref<Sweet>& sweet : taught)
    {
        ObjectOf(*sweet).Look().SetOutline(focusColor, 5);
        ObjectOf(*sweet).Body().SetHeld(true); // they stay where the finger points
    }
    if (heap) heap->SetTaught(!taught.empty());
}

// ---- the tray

/// Its face to the player, as large as the slot allows, unless a maker has found something better.
Pose PlayView::InSlot(const HeapObject& object, int slot) const
{
    constexpr float height = 140; // the tray's sweets lie so far before the heap
    const std::string& kind = object.GetNode().Name();
    const EntitySizeData own = SizeDataLoader::Data().Find(kind);
    // The kind's own offset shifts the sweet within its tile. The slot is checked by at(), which
    // throws when the tray names one that has no tile.
    const Vector3 place = memoryTiles.at(size_t(slot))->GetNode().Position() + Vector3(own.slotPosX, own.slotPosY);
    return {Scene().PlaceSeenAt(place, -height), own.SlotRotation(),
            SizeDataLoader::Data().SlotScale(kind, object.Look().GetMesh()->Size())};
}

/// Where the item has to be; nowhere once it has left the tray.
Match3DFlyAnimator::Goal PlayView::SlotOf(Ref<Tray::Item> item) const
{
    // Asked again while the animation runs, so it reads the slot each time: when SlideAll sends a
    // flying item from slot 2 to slot 3, the next answer is already slot 3.
    return [this, item, object = Ref<HeapObject>(&ObjectOf(*item->sweet))]() -> std::optional<Pose>
    {
        if (item->hasLeft) return std::nullopt;
        return InSlot(*object, item->slot);
    };
}

Task<> PlayView::FlyToTray(Ref<Tray::Item> item)
{
    const Ref<HeapObject> object(&ObjectOf(*item->sweet));
    const int firstSlot = item->slot; // the one that gives way, wherever it is sent on the way
    object->SetInHeap(false);
    object->Look().HideOutline();
    if (controller->IsGoal(*item->sweet)) VibrationHelper::VibrateLevel2();
    else VibrationHelper::VibrateLevel1();
    co_await Match3DFlyAnimator::Fly(object, SlotOf(item)).OrThrow();
    memoryTiles.at(size_t(firstSlot))->Bounce();
}

/// Until it is there, or has to go to yet another one.
Task<> PlayView::MoveToSlot(Ref<Tray::Item> item)
{
    const Match3DFlyAnimator::Goal goal = SlotOf(item);
    // The slot is copied now and compared at each question. A slide begun for slot 4 has no goal
    // left once the item belongs in slot 3, and the slide that SlideAll starts for 3 takes over.
    return Match3DFlyAnimator::Slide(Ref<HeapObject>(&ObjectOf(*item->sweet)),
                                     [item, goal, slot = item->slot] { return item->slot == slot ? goal() : std::nullopt; });
}

/// They rise and part, and the outer two run into the one in the middle.
Task<> PlayView::Match(Tray::Items three)
{
    LogHelper::SendVerboseLog("ZozirIrid.Match3DPlayView.OnMatch");
    const Match3DParameterManager& parameters = Match3DParameters();
    std::vector<Ref<HeapObject>> sweets;
    for (const Ref<Tray::Item>& item : three)
    {
        sweets.emplace_back(&ObjectOf(*item->sweet));
        memoryTiles.at(size_t(item->slot))->Bounce();
    }
    const auto moveAll = [&](const std::function<Tween&(Node&, int)>& way) -> Task<>
    {
        Sequence& together = Sequence::Make();
        // The index gives the side: -1, 0 and 1. With an offset of 50 the sweets move by -50, 0
        // and 50 across, and all rise alike.
        for (int i = 0; i < int(sweets.size()); ++i) together.Insert(0, way(sweets[size_t(i)]->GetNode(), i - 1));
        // The middle sweet carries the sequence and its token, so this needs the full three.
        return together.SetTarget(*sweets[1]).Ended(sweets[1]->WhileInUse());
    };
    co_await moveAll([&](Node& node, int side) -> Tween&
    {
        const Vector3 way(float(side) * parameters.matchMoveOffsetX, parameters.matchMoveOffsetY);
        return MoveTo(node, node.Position() + way, parameters.matchFirstMoveDuration);
    }).OrThrow();

    VibrationHelper::VibrateLevel2();
    // Read only after the first move, so the outer two meet at the raised place and not in the
    // slot.
    const Vector3 middle = sweets[1]->GetNode().Position();
    co_await moveAll([&](Node& node, int side) -> Tween&
    {
        const float duration = parameters.matchSecondMoveDuration;
        return side == 0 ? ScaleTo(node, node.Scale() * parameters.matchScale, duration) : MoveTo(node, middle, duration);
    }).OrThrow();
    SimpleSound::Play(Random::Range(0, 2) == 0 ? "match_object" : "match_object2");
    // Only switched off: they stay in the pairing until Clear, so ObjectOf still finds them.
    for (const Ref<HeapObject>& sweet : sweets) sweet->GetNode().SetActive(false);
    Flash(middle);
}

void PlayView::Flash(Vector3 place)
{
    // The place lies in the depth of the heap's scene, while the flash is put where that point is
    // seen, at depth 0.
    const Vector3 seen = Scene().SeenAt(place);
    flash->GetNode().SetPosition({seen.x, seen.y, 0});
    flash->Play();
}

// ---- what abilities do

Task<> PlayView::ThrowBack(Ref<Tray::Item> item)
{
    LogHelper::SendVerboseLog("Match3DBoosterAnimUtility.AnimRevertToBoard");
    const Ref<HeapObject> object(&ObjectOf(*item->sweet));
    memoryTiles.at(size_t(item->slot))->Bounce();
    co_await Frame.Delay(0.25, object->WhileInUse());
    SimpleSound::Play("undo_bounce");
    VibrationHelper::VibrateLevel1();
    // ForceRemoveMany has left this shadow on; it goes only now, as the sweet lifts off.
    SetMemoryShadow(item->slot, false);
    co_await heap->TakeBack(object);
}

/// A clock pops up before all else, and flies into the countdown.
Task<> PlayView::BringTime(int seconds)
{
    LogHelper::SendVerboseLog("Match3DClockAbilityView.OnRun Start");
    // Taken before the first wait, so it belongs to the level in which this began. Read later, it
    // could be the token of the next one.
    const Cancellation::Token whilePlayed = played.GetToken();
    co_await Frame.Until(PopupUtility::IsNoPopup, whilePlayed);
    constexpr float fade = 0.5f;
    const Ref<Node> flying(clock.IfAlive());
    const Vector3 goal = levelTimerView->GetNode().Position();
    flying->SetActive(true);
    flying->SetLocalPosition({});
    flying->SetLocalRotation({});
    flying->SetScale(0);
    // Lasts until the coroutine ends, also when one of the waits below throws.
    const Lift inFront(*flying, Match3DParameters().frontOfUILayer, 0, false);
    curtain->GetNode().SetActive(true);
    // Not awaited. Its two fades take one second, as long as the clock's growing (0.3 + 0.1 + 0.1)
    // and the half second of rest after it, so the dark is gone when the clock sets off.
    Sequence::Make().Append(FadeTo(*curtain, 0.7f, fade)).Append(FadeTo(*curtain, 0, fade)).SetTarget(*curtain);
    {
        // Sweets cannot be taken while the clock pops up. The scope gives the input back before
        // the rest and the flight.
        const Underway lock = controller->LockInput();
        co_await Sequence::Make()
            .Append(ScaleTo(*flying, 1.2f, 0.3f))
            .Append(ScaleTo(*flying, 0.9f, 0.1f))
            .Append(ScaleTo(*flying, 1, 0.1f))
            .SetTarget(*flying)
            .Ended(whilePlayed)
            .OrThrow();
    }
    co_await Frame.Delay(0.5, whilePlayed);
    SimpleSound::Play("move_clock");
    VibrationHelper::VibrateLevel2();
    const auto tip = [&](float from, float to) -> Tween& // over, and upright again
    { return TweenValue(from, to, 0.2f, [flying](float degrees) { flying->SetLocalRotation(Quaternion::Euler({degrees, 0, 0})); }); };
    // The clock tips over in the first 0.2 seconds, stays at 60 degrees until 0.4, and is upright
    // again at 0.6, just as it arrives.
    co_await Sequence::Make()
        .Append(MoveTo(*flying, goal - Vector3(0, 10, 0), 0.6f))
        .Join(ScaleTo(*flying, 0.5f, 0.6f))
        .Insert(0, tip(0, 60))
        .Insert(0.4f, tip(60, 0))
        .SetTarget(*flying)
        .Ended(whilePlayed)
        .OrThrow();
    flying->SetActive(false);
    curtain->GetNode().SetActive(false);
    EffectHandler::CreateEffect("Match3DLevelTimerViewEffect", goal);
    SimpleSound::Play("timer_noise");
    // Only the display is told here: with 12 seconds left and 30 brought it gets 42, while the
    // controller's own time stays as it was.
    levelTimerView->OnElapseSecond(int(controller->TimeLeft()) + seconds);
    LogHelper::SendVerboseLog("Match3DClockAbilityView.OnRun End");
}

/// They leap at the player and are gone.
Task<> PlayView::TakeAway(std::vector<Ref<Sweet>> sweets)
{
    constexpr float leap = 0.35f, height = 200;
    for (const Ref<Sweet>& sweet : sweets)
    {
        HeapObject& object = ObjectOf(*sweet);
        object.SetInHeap(false);
        object.Look().HideOutline();
        // Going to the seen point and back to a place nearer the player keeps the sweet at the
        // same spot on the screen while it comes forward.
        const Vector3 seen = Scene().SeenAt(object.GetNode().Position());
        Sequence::Make()
            .Append(MoveTo(object.GetNode(), Scene().PlaceSeenAt(seen, -height), leap).SetEase(EaseKind::OutQuad))
            .Append(ScaleTo(object.GetNode(), 0, leap / 2).SetEase(EaseKind::InBack))
            .SetTarget(object);
    }
    // The leaps run side by side, and one takes 0.35 seconds plus half of that for shrinking,
    // which is 1.5 times `leap`.
    co_await Frame.Delay(leap * 1.5f, WhileInUse());
    for (const Ref<Sweet>& sweet : sweets)
    {
        // The level may have been cleared during the wait, and its objects with it.
        if (!objects.contains(sweet.Get())) continue;
        Flash(ObjectOf(*sweet).GetNode().Position());
        ObjectOf(*sweet).GetNode().SetActive(false);
    }
    if (!sweets.empty()) SimpleSound::Play("match_object");
}

void PlayView::DropOntoHeap(Sweet& sweet)
{
    HeapObject& object = heap->Add(sweet.kind);
    // Paired before it drops, so a tap on the falling sweet already finds it.
    objects.emplace(&sweet, &object);
    heap->DropMore(object);
}

// ---- the finger

HeapObject* PlayView::Under(Vector2 screen) const
{
    if (!controller || !heap || Q7NModule::Core::IsScreenLocked()) return nullptr;
    HeapObject* const found = heap->At(Scene(), screen);
    const Sweet* const sweet = SweetOf(found);
    return sweet && controller->CanInput() && sweet->state == Sweet::State::OnBoard ? found : nullptr;
}

void PlayView::Focus(Ptr<HeapObject> object, bool isNewTouch)
{
    // OnUpdate comes here in every frame of a held touch; when the same sweet is still under the
    // finger, nothing is lit or sounded again.
    const bool isOther = focused.IfAlive() != object.Get();
    if (focused && isOther)
    {
        focused->Look().HideOutline();
        // Once out of the heap, its size belongs to the flight or the slot and must not be set
        // back.
        if (focused->IsInHeap()) focused->GetNode().SetScale(focused->DefaultScale());
    }
    if (auto* hint = GetNode().Get<Match3DHintHandler>(); hint && object) hint->OnUserInput();
    if (object && (isOther || isNewTouch))
    {
        object->Look().SetOutline(focusColor, 5);
        object->GetNode().SetScale(object->DefaultScale() * Match3DParameters().scaleUp);
        // `focused` is still the former sweet here. So sliding straight from one sweet to another
        // is felt, but sliding in from an empty place is not.
        if (isNewTouch || focused) VibrationHelper::VibrateLevel1();
        if (isNewTouch) SimpleSound::Play("tier_up");
    }
    focused = object;
}

void PlayView::OnPointerDown(PointerEvent& event)
{
    isHeld = true;
    Focus(Under(event.position), true);
}

void PlayView::OnPointerUp(PointerEvent& event)
{
    // Looked up anew where the finger lifts, so sliding off to an empty place takes nothing. The
    // next line puts out the light but leaves `chosen`, which OnPointerClick still needs.
    chosen = focused ? Under(event.position) : nullptr;
    OnInputNotAvailable();
}

/// Only the player lifts his finger: a call that comes in ends the touch too, and takes nothing.
void PlayView::OnPointerClick(PointerEvent&)
{
    // A sweet is found only while the pairing has entries, and then there is a controller too.
    // Take checks once more whether it may go, so a tap with a full tray changes nothing.
    if (Sweet* const sweet = SweetOf(chosen.IfAlive())) controller->Take(*sweet);
}

void PlayView::OnInputNotAvailable()
{
    isHeld = false;
    Focus(nullptr, false);
}

}
