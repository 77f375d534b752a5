#include "game/modes/match3d/PlayView.h"

#include "engine/core/Random.h"
#include "engine/drawing/Fades.h"
#include "engine/scene/Layers.h"
#include "game/data/SettingsHandler.h"
#include "game/data/SimpleSound.h"
#include "game/data/VibrationHelper.h"
#include "game/modes/match3d/SizeData.h"
#include "game/ui/EffectHandler.h"

namespace Custom::Match3D
{

REGISTER(PlayView)

namespace
{

constexpr float sizeInHeap = 1.1f, sizeUnderFinger = 1.15f;
constexpr float trayHeight = 140; // the tray's sweets lie so far before the heap
constexpr float flightSeconds = 0.42f, slideSeconds = 0.16f, meetSeconds = 0.2f;
constexpr float slotWidth = 80, slotHeight = 88;
constexpr Color focusColor{1, 0.92156863f, 0.015686275f};
constexpr Color hintColor{0, 1, 0};
constexpr int secondsInRed = 30, secondsOfWarning = 10;

float Smooth(float t) { return t * t * (3 - 2 * t); }
float SizeInHeap(std::string_view kind) { return sizeInHeap * SizeDataLoader::Data().PlayScale(kind); }
float SizeInHeap(const HeapObject& object) { return SizeInHeap(object.GetNode().Name()); }

}

// ---- the level

void PlayView::Show(PlayController& newController, int levelNumber, bool isShuffled)
{
    Clear();
    controller = Ref<PlayController>(&newController);
    for (const Ref<Sweet>& sweet : controller->Sweets()) objects.emplace(sweet.Get(), &heap->Add(sweet->kind, SizeInHeap(sweet->kind)));
    if (isShuffled) heap->Stack();
    else heap->Spread();
    level->SetText(Localized("LEVEL_NUMBER", levelNumber));
    for (int i = 0; i < int(goals.size()); ++i)
    {
        const bool isWanted = i < int(controller->Goals().size());
        goals[size_t(i)]->SetActive(isWanted);
        if (!isWanted) continue;
        goals[size_t(i)]->Find("Icon")->Get<Image>()->SetSprite(controller->Goals()[size_t(i)].Icon());
        DrawGoal(i);
        goals[size_t(i)]->SetScale(1);
    }
    for (int i = 0; i < int(goals.size()); ++i) goals[size_t(i)]->SetLocalPosition(PlaceOfGoal(i));
    warning.Stop();
    seconds->GetNode().Parent()->SetScale(1);
    clock->SetActive(false);
    curtain->GetNode().SetActive(false);
    ShowSeconds(controller->SecondsShown());
    controller->GoalChanged.Add(*this, &PlayView::ShowGoal);
    controller->SecondsChanged.Add(*this, &PlayView::ShowSeconds);
}

void PlayView::Clear()
{
    if (controller) controller->Stop();
    if (auto* hint = GetNode().Get<Match3DHintHandler>()) hint->Init();
    warning.Stop();
    taught.clear();
    if (heap) heap->SetTouchLayer();
    controller = nullptr;
    objects.clear();
    if (heap) heap->Clear();
}

// ---- the goals: one that is met leaves, and the others close up

void PlayView::DrawGoal(int number)
{
    const int left = controller->Goals()[size_t(number)].count;
    Node& goal = *goals[size_t(number)];
    goal.Find("Count")->SetActive(left > 0);
    goal.Find("Count")->Get<Text>()->SetText(std::to_string(left));
    goal.Find("Tick")->SetActive(left == 0);
}

void PlayView::ShowGoal(int number)
{
    Node& goal = *goals[size_t(number)];
    const bool isMet = controller->Goals()[size_t(number)].count == 0;
    DrawGoal(number);
    if (isMet) return CompleteGoal(number).Start();
    Tweens::KillTarget(goal);
    if (!goal.IsActiveSelf()) // sweets have gone back to the heap
    {
        goal.SetActive(true);
        goal.SetScale(0);
        ArrangeGoals().Start();
    }
    Sequence::Make().Append(ScaleTo(goal, 1.1f, 0.1f)).Append(ScaleTo(goal, 1, 0.1f)).SetTarget(goal);
}

Task<> PlayView::CompleteGoal(int number)
{
    const Ref<Node> goal(goals[size_t(number)].Get());
    const Ref<PlayController> ofLevel = controller;
    const Underway farewell(leaving);
    Tweens::KillTarget(*goal);
    EffectHandler::CreateEffect("Match3DMissionViewEffect", goal->Position());
    co_await Sequence::Make()
        .Append(ScaleTo(*goal, 1.2f, 0.1f))
        .Call([] { SimpleSound::Play("5moves2"); })
        .Wait(0.3f)
        .Append(ScaleTo(*goal, 1.25f, 0.1f))
        .Append(ScaleTo(*goal, 0, 0.1f))
        .SetTarget(*goal)
        .Ended();
    if (controller != ofLevel || controller->Goals()[size_t(number)].count > 0) co_return; // it is wanted again
    goal->SetActive(false);
    co_await ArrangeGoals();
}

Vector3 PlayView::PlaceOfGoal(int number) const
{
    constexpr float PosInterval = 118;
    const auto isSeen = [](const Weak<Node>& goal) { return goal->IsActiveSelf(); };
    const auto before = std::count_if(goals.begin(), goals.begin() + number, isSeen), all = std::ranges::count_if(goals, isSeen);
    return {(float(before) - float(all - 1) / 2) * PosInterval, 0, 0};
}

Task<> PlayView::ArrangeGoals()
{
    constexpr float duration = 0.15f;
    for (int i = 0; i < int(goals.size()); ++i)
        if (goals[size_t(i)]->IsActiveSelf()) MoveLocalTo(*goals[size_t(i)], PlaceOfGoal(i), duration).SetEase(EaseKind::InQuad);
    co_await Frame.Delay(duration, WhileInUse());
}

// ---- the time

void PlayView::ShowSeconds(int left)
{
    seconds->SetText(fmt::format("{:02}:{:02}", left / 60 % 60, left % 60));
    if (left > 0) seconds->SetStyle(left <= secondsInRed ? "TimeShort" : "TimeLeft");
    if (left > secondsOfWarning || left <= 0) return warning.Stop();
    if (warning.IsRunning()) return;
    Node& face = *seconds->GetNode().Parent();
    warning = Sequence::Make()
                  .Append(ScaleTo(face, 1.1f, 0.5f))
                  .Call([] { SimpleSound::Play("10sec_tick"); })
                  .Append(ScaleTo(face, 1, 0.5f))
                  .SetTarget(face)
                  .SetLoops(-1);
}

/// A clock pops up before all else, and flies into the countdown.
Task<> PlayView::BringTime(int secondsThen)
{
    constexpr float fade = 0.5f;
    const Ref<Node> flying(clock.Get());
    flying->SetActive(true);
    flying->SetLocalPosition({});
    flying->SetScale(0);
    curtain->GetNode().SetActive(true);
    Sequence::Make().Append(FadeTo(*curtain, 0.7f, fade)).Append(FadeTo(*curtain, 0, fade)).SetTarget(*curtain);
    co_await Sequence::Make()
        .Append(ScaleTo(*flying, 1.2f, 0.3f))
        .Append(ScaleTo(*flying, 0.9f, 0.1f))
        .Append(ScaleTo(*flying, 1, 0.1f))
        .SetTarget(*flying)
        .Ended();
    co_await Frame.Delay(0.5, WhileInUse());
    SimpleSound::Play("move_clock");
    VibrationHelper::VibrateLevel2();
    co_await Sequence::Make()
        .Append(MoveTo(*flying, seconds->GetNode().Position(), 0.6f))
        .Join(ScaleTo(*flying, 0.5f, 0.6f))
        .SetTarget(*flying)
        .Ended();
    flying->SetActive(false);
    curtain->GetNode().SetActive(false);
    EffectHandler::CreateEffect("Match3DLevelTimerViewEffect", seconds->GetNode().Position());
    SimpleSound::Play("timer_noise");
    ShowSeconds(secondsThen);
}

// ---- help for the player

void PlayView::UpdateHint(float deltaSeconds)
{
    auto* const hint = GetNode().Get<Match3DHintHandler>();
    if (!hint || !controller || !SettingsHandler::IsHintOn()) return;
    if (focused) hint->OnUserInput();
    else if (controller->GetState() == PlayController::State::Running && !controller->IsPaused(PlayController::Pause::Step))
        hint->UpdateTimer(deltaSeconds, *controller);
}

std::vector<Match3DHintHandler::Uncovered> PlayView::GetTopEntityViews() const
{
    std::vector<Match3DHintHandler::Uncovered> top;
    for (HeapObject* object : heap->Uncovered())
        for (const auto& [sweet, view] : objects)
            if (view.Get() == object && sweet->state == Sweet::State::OnBoard) top.push_back({sweet, object->GetNode().LocalPosition().z});
    return top;
}

void PlayView::SetHint(Sweet& sweet, bool isOn)
{
    const auto object = objects.find(&sweet);
    if (object == objects.end()) return;
    if (isOn) object->second->Look().SetOutline(hintColor, 6);
    else object->second->Look().HideOutline();
}

void PlayView::SetTutorial(const std::vector<Ref<Sweet>>& sweets)
{
    const auto moveTo = [&](const char* layer)
    {
        for (const Ref<Sweet>& sweet : taught)
            if (const auto object = objects.find(sweet.Get()); object != objects.end())
                object->second->GetNode().SetLayer(Layers::Number(layer));
    };
    moveTo(Heap::ObjectLayer);
    for (const Ref<Sweet>& sweet : taught)
        if (sweet->state == Sweet::State::OnBoard && objects.contains(sweet.Get())) // the lesson was cut short
        {
            SetHint(*sweet, false);
            objects.at(sweet.Get())->Body().SetHeld(false);
        }
    taught = sweets;
    moveTo(TutorialLayer);
    for (const Ref<Sweet>& sweet : taught)
    {
        objects.at(sweet.Get())->Look().SetOutline(focusColor, 5);
        objects.at(sweet.Get())->Body().SetHeld(true); // they stay where the finger points
    }
    if (heap) heap->SetTouchLayer(taught.empty() ? Heap::ObjectLayer : TutorialLayer);
}

// ---- poses

PlayView::Pose PlayView::PoseOf(const HeapObject& object)
{
    return {object.GetNode().Position(), object.GetNode().Rotation(), object.GetNode().Scale().x};
}

void PlayView::SetPose(HeapObject& object, const Pose& pose)
{
    object.GetNode().SetPosition(pose.position);
    object.GetNode().SetRotation(pose.rotation);
    object.GetNode().SetScale(pose.size);
}

PlayView::Pose PlayView::Between(const Pose& a, const Pose& b, float t)
{
    const Quaternion p = a.rotation, q = b.rotation;
    const float side = p.x * q.x + p.y * q.y + p.z * q.z + p.w * q.w < 0 ? -1.f : 1.f; // the shorter way round
    Quaternion turned{Lerp(p.x, q.x * side, t), Lerp(p.y, q.y * side, t), Lerp(p.z, q.z * side, t), Lerp(p.w, q.w * side, t)};
    const float length = std::sqrt(turned.x * turned.x + turned.y * turned.y + turned.z * turned.z + turned.w * turned.w);
    if (length < 1e-4f) turned = q;
    else turned = {turned.x / length, turned.y / length, turned.z / length, turned.w / length};
    return {Lerp(a.position, b.position, t), turned, Lerp(a.size, b.size, t)};
}

/// Its face to the player, as large as the slot allows, unless a maker has found something better.
PlayView::Pose PlayView::InSlot(const HeapObject& object, int slot) const
{
    const Vector3 size = object.Look().GetMesh()->Size();
    const std::string& kind = object.GetNode().Name();
    const EntitySizeData own = SizeDataLoader::Data().Find(kind);
    return {Scene().PlaceSeenAt(slots.at(size_t(slot))->Position() + Vector3(own.slotPosX, own.slotPosY), -trayHeight), own.SlotRotation(),
            std::min(slotWidth / size.x, slotHeight / size.y) * SizeDataLoader::Data().SlotScale(kind)};
}

HeapObject& PlayView::ObjectOf(const Tray::Item& item) const { return *objects.at(item.sweet.Get()); }

// ---- what the rules ask

/// Towards its slot, wherever that is meanwhile.
Task<> PlayView::FlyToTray(Ref<Tray::Item> item)
{
    const Ref<HeapObject> object(&ObjectOf(*item));
    object->SetInHeap(false);
    object->Look().HideOutline();
    if (controller->IsGoal(*item->sweet)) VibrationHelper::VibrateLevel2();
    else VibrationHelper::VibrateLevel1();
    const Pose from = PoseOf(*object);
    for (float t = 0; t < 1;)
    {
        co_await Frame.Next(object->WhileInUse());
        t = std::min(t + Frame.Delta / flightSeconds, 1.f);
        Pose pose = Between(from, InSlot(*object, item->slot), Smooth(t));
        pose.position.z -= 260 * std::sin(t * Pi); // over all that lies there
        SetPose(*object, pose);
    }
    Node& slot = *slots.at(size_t(item->slot));
    slot.SetScale({1.12f, 0.88f, 1});
    ScaleTo(slot, 1, 0.25f).SetEase(EaseKind::OutBack);
}

Task<> PlayView::MoveToSlot(Ref<Tray::Item> item)
{
    const Ref<HeapObject> object(&ObjectOf(*item));
    const Pose from = PoseOf(*object);
    for (float t = 0; t < 1;)
    {
        co_await Frame.Next(object->WhileInUse());
        t = std::min(t + Frame.Delta / slideSeconds, 1.f);
        SetPose(*object, Between(from, InSlot(*object, item->slot), Smooth(t)));
    }
}

/// They rise, and the outer two run into the one in the middle.
Task<> PlayView::Match(std::vector<Ref<Tray::Item>> three)
{
    std::vector<Ref<HeapObject>> sweets;
    std::vector<Pose> from;
    for (const Ref<Tray::Item>& item : three)
    {
        sweets.emplace_back(&ObjectOf(*item));
        from.push_back(PoseOf(*sweets.back()));
    }
    const Pose middle = from[1];
    for (float t = 0; t < 2;)
    {
        co_await Frame.Next(sweets[0]->WhileInUse());
        t = std::min(t + Frame.Delta / meetSeconds, 2.f);
        const float rise = Smooth(std::min(t, 1.f)), meet = Smooth(std::max(t - 1, 0.f));
        for (size_t i = 0; i < sweets.size(); ++i)
        {
            Pose pose = from[i];
            pose.position.x = Lerp(pose.position.x + (float(i) - 1) * 16 * rise, middle.position.x, meet);
            pose.position.y += 46 * rise;
            pose.size *= 1 + 0.25f * meet;
            SetPose(*sweets[i], pose);
        }
    }
    VibrationHelper::VibrateLevel2();
    SimpleSound::Play(Engine::Random::Range(0, 2) == 0 ? "match_object" : "match_object2");
    for (const Ref<HeapObject>& sweet : sweets) sweet->GetNode().SetActive(false);
    flash->GetNode().SetPosition({middle.position.x, middle.position.y + 46, 0});
    flash->Play();
}

Task<> PlayView::ReturnToHeap(std::vector<Ref<Tray::Item>> items)
{
    constexpr float apart = 0.12f;
    std::vector<Task<>> throws;
    for (const Ref<Tray::Item>& item : items) throws.push_back(ThrowBack(Ref<HeapObject>(&ObjectOf(*item)), apart * float(throws.size())));
    for (const Task<>& one : throws) co_await one;
}

/// Over the heap, from where it falls.
Task<> PlayView::ThrowBack(Ref<HeapObject> object, float delay)
{
    constexpr float seconds = 0.45f, room = 120;
    co_await Frame.Delay(delay, object->WhileInUse());
    SimpleSound::Play("undo_bounce");
    VibrationHelper::VibrateLevel1();
    const Rect area = heap->GetNode().LocalRect();
    const Vector3 goal = heap->GetNode().ToWorld(
        {Engine::Random::Range(area.x + room, area.Right() - room), Engine::Random::Range(area.y + room, area.Top() - room), -2 * room});
    const Pose from = PoseOf(*object);
    for (float t = 0; t < 1;)
    {
        co_await Frame.Next(object->WhileInUse());
        t = std::min(t + Frame.Delta / seconds, 1.f);
        SetPose(*object, Between(from, {goal, Quaternion::Euler({200 * t, 0, 140 * t}), SizeInHeap(*object)}, Smooth(t)));
    }
    object->SetInHeap(true);
    object->Body().SetHeld(false);
}

// ---- the finger

HeapObject* PlayView::Under(Vector2 screen) const
{
    if (!controller || !heap) return nullptr;
    HeapObject* const found = heap->At(Scene(), screen);
    const auto sweet = std::ranges::find_if(objects, [&](const auto& one) { return one.second.Get() == found; });
    return found && sweet != objects.end() && controller->CanTake(*sweet->first) ? found : nullptr;
}

void PlayView::Focus(Ptr<HeapObject> object, bool isNewTouch)
{
    const bool isOther = focused.Get() != object.Get();
    if (focused && isOther)
    {
        focused->Look().HideOutline();
        if (focused->Body().IsActive()) focused->GetNode().SetScale(SizeInHeap(*focused));
    }
    if (auto* hint = GetNode().Get<Match3DHintHandler>(); hint && object) hint->OnUserInput();
    if (object && (isOther || isNewTouch))
    {
        object->Look().SetOutline(focusColor, 5);
        object->GetNode().SetScale(SizeInHeap(*object) * sizeUnderFinger);
        if (isNewTouch || focused) VibrationHelper::VibrateLevel1();
        if (isNewTouch) SimpleSound::Play("tier_up");
    }
    focused = object;
}

void PlayView::OnPointerUp(PointerEvent& event)
{
    HeapObject* const object = focused ? Under(event.position) : nullptr;
    Focus(nullptr, false);
    if (!object) return;
    for (const auto& [sweet, view] : objects)
        if (view.Get() == object) return controller->Take(*sweet);
}

}
