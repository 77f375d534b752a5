/*
 * Reads one finished touch per frame and turns it into a move, a booster use or the first half of
 * a switch. Update first lets the hint timers run, then NextTouch yields one object for a tap or
 * two for a drag, and the ability of the chosen booster decides which path they take. A switch can
 * span two taps, so its first tile and the highlights around it are kept between frames until they
 * are used, replaced or cleared. Boosters end in ApplyBoosterAbility, which waits for the listener
 * before the board is changed.
 */
#include "game/play/TouchHandler.h"

#include "game/boosters/buttons/PlayBoosterHandler.h"
#include "game/data/SettingsHandler.h"
#include "game/flow/tutorial/TutorialManager.h"
#include "game/flow/tutorial/TutorialPopup.h"
#include "game/play/save/GameSaveManager.h"
#include "game/rules/tactics/CustomTileExtension.h"
#include "game/ui/PopupUtility.h"
#include "match3/abilities/SwitchAbility.h"
#include "match3/matching/InteractionHelper.h"

namespace Custom
{

static bool IsSwitch(Ptr<Ability> ability) { return bool(ability.As<SwitchAbility>()); }

TouchHandler::TouchHandler(Ptr<IUseBoosterListener> listener, int currentLevel)
    : boosterListener(listener), hintTimers{New<SwapHintTimer>(), New<LayerHintTimer>()}, currentLevel(currentLevel)
{
    for (const Ref<IHintTimer>& timer : hintTimers) timer->Initialize();
}

void TouchHandler::Update(IPlayGameController& controller, PlayGameView& view, Ptr<Ability> selectedAbility)
{
    if (!CanTouch()) return;
    UpdateHintTimers(controller, view);
    const std::vector<const Node*> objects = NextTouch(controller);
    if (objects.empty()) return;

    // A booster other than the switch takes a single tile, so a drag with it counts as a tap on
    // the tile where the drag began.
    if (selectedAbility && !IsSwitch(selectedAbility)) TouchWithAbility(controller, view, *selectedAbility, objects[0]);
    else if (objects.size() == 1) OnTouchOneObject(objects[0], controller, view, selectedAbility);
    else OnDragTwoObjects(objects[0], objects[1], controller, view, selectedAbility);
}

std::vector<const Node*> TouchHandler::NextTouch(IPlayGameController& controller)
{
    // Must come before the input handler is updated, or a stale record would be taken for part of
    // the new touch.
    ForgetLostTouch();
    const std::optional<View::TouchData> touch = inputHandler.Update();
    if (!touch) return {};
    // Removed before the checks below, so that a touch that is refused is not reported again in
    // the next frame.
    inputHandler.RemoveTouchInfo(touch->TouchId);
    if (touch->SelectedObjects.empty() || TryConsumeTouchData(*touch, controller)) return {};
    std::vector<const Node*> objects;
    // An object that has died stays in the list as null, so the count still tells a tap from a
    // drag; TileOf sorts it out later.
    for (const Weak<Node>& object : touch->SelectedObjects) objects.push_back(object.IfAlive());
    return objects;
}

/// The end of a touch is not heard behind a popup, or while the board thinks. The next one begins afresh.
void TouchHandler::ForgetLostTouch()
{
    // Clears the record only in the frame in which the pointer goes down; doing so later would
    // lose the touch in progress.
    const auto pointer = std::ranges::find_if(Input::Touches(), [](const Touch& touch) { return touch.id >= -1; });
    if (pointer != Input::Touches().end() && pointer->phase == Touch::Phase::Began)
        inputHandler.RemoveTouchInfo(View::EditorTouch::TOUCH_ID);
}

// A lesson that lets the player play overrides the popup check, since the lesson may itself be a
// popup.
bool TouchHandler::CanTouch() { return TutorialPopup::CanPlay() || PopupUtility::IsNoPopup(); }

void TouchHandler::UpdateHintTimers(IPlayGameController& controller, PlayGameView& view)
{
    if (!SettingsHandler::IsHintOn()) return;
    for (const Ref<IHintTimer>& timer : hintTimers)
        Guard([&]
        {
            // Any press starts the wait afresh, and only frames without one advance it. The guard
            // is inside the loop so that a failure in one timer does not stop the other.
            if (Input::IsAnyDown()) timer->Reset();
            else timer->UpdateTimer(controller, view, currentLevel);
        });
}

void TouchHandler::ShowHintImmediate(IPlayGameController& controller, PlayGameView& view)
{
    // Only the swap timer can answer at once; the layer timer is passed over.
    for (const Ref<IHintTimer>& timer : hintTimers)
        if (auto* swap = dynamic_cast<SwapHintTimer*>(timer.Get())) return swap->ShowHintImmediate(controller, view);
}

void TouchHandler::Dispose()
{
    for (const Ref<IHintTimer>& timer : hintTimers) Guard([&] { timer->Reset(); });
}

// ---- which tile was meant

Tile* TouchHandler::TileOf(const Node* object, IPlayGameController& controller)
{
    // A tile scrolled out of the current camera counts as no tile, so callers need only the one
    // null test.
    Tile* const tile = controller.GetTile(CustomTileExtension::GetTileIndexByObject(object));
    return tile && controller.IsInsideCurrentCamera(*tile) ? tile : nullptr;
}

/// A booster's button hears of its touches itself, and a lesson may keep the player from a tile.
bool TouchHandler::TryConsumeTouchData(const View::TouchData& touchData, IPlayGameController& controller)
{
    const Node* const first = touchData.SelectedObjects[0].IfAlive();
    if (first && first->Get<PlayBoosterHandler>()) return true;
    if (!TutorialPopup::CanPlay()) return false;
    return std::ranges::any_of(touchData.SelectedObjects, [&](const Weak<Node>& object)
    {
        const int index = CustomTileExtension::GetTileIndexByObject(object.IfAlive());
        // Indices run row by row: on a board 9 wide, index 23 is column 23 % 9 = 5 of row 23 / 9 =
        // 2. One forbidden tile is enough to swallow the whole touch, even if the other end of the
        // drag is allowed.
        return index != CustomTileExtension::NoTile &&
               !TutorialManager::CanClickTile({index % controller.Width(), index / controller.Width()});
    });
}

// ---- moves

void TouchHandler::OnTouchOneObject(const Node* object, IPlayGameController& controller, PlayGameView& view, Ptr<Ability> ability)
{
    Tile* const tile = TileOf(object, controller);
    if (!tile) return;
    // The second tap completes a switch only if the first tile still exists, the switch is still
    // chosen and the two can be swapped. Failing any of these, the tap is handled as a fresh one
    // and may become the new first tile.
    const Ref<Tile> first(switchAbilityTargetTile.IfAlive());
    if (!first || !IsSwitch(ability) || !InteractionHelper::CanSwap(controller, *first, *tile))
        return TouchTile(*tile, controller, view, ability);
    ApplyBoosterAbility(controller, view, *ability, {first.Get(), tile}).Start();
    // Safe to forget the first tile here, because the started task has its own copy of the tile
    // list.
    ClearSwitchAbilityCache();
}

void TouchHandler::TouchTile(Tile& tile, IPlayGameController& controller, PlayGameView& view, Ptr<Ability> ability)
{
    // During a lesson the lesson alone decides which tile may be chosen; the tile's swap state
    // counts only outside it.
    if (!(TutorialPopup::IsProcessingTutorial() ? TutorialPopup::CanSelectTile(tile) : tile.GetSwapState() == Tile::SwapState::Possible))
        return;
    TutorialPopup::OnTouch(tile);
    if (IsSwitch(ability))
    {
        // Clearing has to precede the assignment, since it also resets the target tile.
        ClearSwitchAbilityCache();
        switchAbilityTargetTile = &tile;
        HighlightTile(controller, view, tile, HighlightStyle::Clamp);
        for (Tile* adjacent : tile.AdjacentTiles()) HighlightTile(controller, view, *adjacent, HighlightStyle::Light);
    }
    else if (!ability && tile.CanSingleTouchActivation()) controller.HandleUserInput({&tile});
}

void TouchHandler::OnDragTwoObjects(const Node* from, const Node* to, IPlayGameController& controller, PlayGameView& view,
                                    Ptr<Ability> ability)
{
    // A drag drops a half-made switch even when it turns out to lead nowhere.
    ClearSwitchAbilityCache();
    Tile *const first = TileOf(from, controller), *const second = TileOf(to, controller);
    if (first && second) DragTiles(*first, *second, controller, view, ability);
}

void TouchHandler::DragTiles(Tile& from, Tile& to, IPlayGameController& controller, PlayGameView& view, Ptr<Ability> ability)
{
    // Refused before OnSwap, so the lesson never hears of a swap it did not ask for.
    if (TutorialPopup::IsWaitingPlayerSwap() && !TutorialPopup::CanSwapTile(from, to)) return;
    TutorialPopup::OnSwap(from, to);
    if (!ability) controller.HandleUserInput({&from, &to});
    else if (IsSwitch(ability) && controller.CanUseAbility(*ability, {&from, &to}))
        ApplyBoosterAbility(controller, view, *ability, {&from, &to}).Start();
}

// ---- boosters

void TouchHandler::TouchWithAbility(IPlayGameController& controller, PlayGameView& view, Ability& ability, const Node* target)
{
    Tile* const tile = TileOf(target, controller);
    // The tests come before the lesson is told, so a target that is refused does not count as its
    // touch.
    if (!tile || !CustomTileExtension::CanUseBooster(tile) || !controller.CanUseAbility(ability, {tile})) return;
    TutorialPopup::OnTouch(*tile);
    ApplyBoosterAbility(controller, view, ability, {tile}).Start();
}

// Runs on after the frame that started it. The tiles are passed by value for that reason, while
// controller, view and ability are references and must outlive the wait.
Task<> TouchHandler::ApplyBoosterAbility(IPlayGameController& controller, PlayGameView& view, Ability& ability, std::vector<Tile*> tiles)
{
    if (const Ref<IUseBoosterListener> listener(boosterListener.IfAlive()); listener)
    {
        // Lives to the end of this block: GameSaveManager::Serialize does nothing during the wait,
        // and captures are possible again by the time the board uses the ability. A failure in the
        // listener is rethrown by OrThrow, so the board is then left unchanged.
        const GameSave::GameSaveManager::Delay delay;
        co_await listener->UseBooster(view, ability, tiles).OrThrow();
    }
    if (controller.GetCurrentStateIndex() == GameStateIndex::NONE) co_return; // the level has been left
    // The board receives a clone, so whatever it does to the ability does not touch the one held
    // by the chosen booster.
    controller.UseAbility(*ability.Clone(), tiles);
}

void TouchHandler::HighlightTile(IPlayGameController& controller, PlayGameView& view, Tile& tile, HighlightStyle style)
{
    // Also reached for the neighbours of the chosen tile, some of which may be out of view or
    // fixed; those get no mark.
    if (!controller.IsInsideCurrentCamera(tile) || !tile.CanMove()) return;
    const auto effect = EffectHandler::CreateEffect(style == HighlightStyle::Light ? "SwitchTarget" : "ClampEffect", view.GetNode());
    if (!effect) return;
    effect->GetNode().SetPosition(view.GetTileView(tile)->GetNode().Position());
    highlightEffects.emplace_back(effect);
}

void TouchHandler::ClearSwitchAbilityCache()
{
    switchAbilityTargetTile = nullptr;
    // The member list is emptied before the first effect is destroyed. Effects that have already
    // ended are null here and are skipped.
    for (const Weak<EffectHandler>& effect : std::exchange(highlightEffects, {}))
        if (effect) effect->DestroyEffect();
}

}
