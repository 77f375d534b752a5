#pragma once

#include "engine/core/Event.h"
#include "game/play/HintTimers.h"
#include "match3/abilities/Ability.h"
#include "match3/view/InputHandler.h"

namespace Custom
{

/// Pays for a booster and shows it. The board feels it when this ends.
class IUseBoosterListener
{
public:
    virtual Task<> UseBooster(PlayGameView& view, Ability& ability, std::vector<Tile*> tiles) = 0;

protected:
    ~IUseBoosterListener() = default;
};

class ITouchHandler : public Object
{
public:
    /// Once a frame, with the ability of the chosen booster.
    virtual void Update(IPlayGameController& controller, PlayGameView& view, Ptr<Ability> selectedAbility) = 0;
};

/// Turns taps and drags on the board into moves and booster targets, and lets the hints come when there are none.
class TouchHandler : public ITouchHandler
{
public:
    TouchHandler(Ptr<IUseBoosterListener> listener, int currentLevel); // of the map, or 0

    void Update(IPlayGameController& controller, PlayGameView& view, Ptr<Ability> selectedAbility) override;
    void ShowHintImmediate(IPlayGameController& controller, PlayGameView& view);
    void OnBoosterChanged() { ClearSwitchAbilityCache(); }
    void Dispose();

    Ptr<IUseBoosterListener> BoosterListener() const { return boosterListener; }
    View::InputHandler& InputHandler() { return inputHandler; }
    const std::vector<Ref<IHintTimer>>& HintTimers() const { return hintTimers; }
    const std::vector<Weak<EffectHandler>>& HighlightEffects() const { return highlightEffects; }
    int CurrentLevel() const { return currentLevel; }

protected:
    static bool CanTouch();
    /// The one object that was tapped, or the two of a drag; none while there is nothing for the board.
    std::vector<const Node*> NextTouch(IPlayGameController& controller);
    static Tile* TileOf(const Node* object, IPlayGameController& controller); // null outside the part of the board that is played
    void ClearSwitchAbilityCache();

private:
    enum class HighlightStyle { Light, Clamp };

    void ForgetLostTouch();
    void UpdateHintTimers(IPlayGameController& controller, PlayGameView& view);
    static bool TryConsumeTouchData(const View::TouchData& touchData, IPlayGameController& controller);
    void TouchWithAbility(IPlayGameController& controller, PlayGameView& view, Ability& ability, const Node* target);
    void OnTouchOneObject(const Node* object, IPlayGameController& controller, PlayGameView& view, Ptr<Ability> ability);
    void OnDragTwoObjects(const Node* from, const Node* to, IPlayGameController& controller, PlayGameView& view, Ptr<Ability> ability);
    void TouchTile(Tile& tile, IPlayGameController& controller, PlayGameView& view, Ptr<Ability> ability);
    void DragTiles(Tile& from, Tile& to, IPlayGameController& controller, PlayGameView& view, Ptr<Ability> ability);
    Task<> ApplyBoosterAbility(IPlayGameController& controller, PlayGameView& view, Ability& ability, std::vector<Tile*> tiles);
    void HighlightTile(IPlayGameController& controller, PlayGameView& view, Tile& tile, HighlightStyle style);

    Weak<IUseBoosterListener> boosterListener;
    View::EditorTouch inputHandler;
    std::vector<Ref<IHintTimer>> hintTimers;
    Weak<Tile> switchAbilityTargetTile; // the first of two
    std::vector<Weak<EffectHandler>> highlightEffects;
    int currentLevel;
};

}
