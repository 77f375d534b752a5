/*
 * Declares a window that stands for one character and keeps whether it is selected. Each kind of
 * animation has a slot of its own, so the frame, the check mark and the lock can be stopped one by
 * one.
 */
#pragma once

#include "engine/animation/Tween.h"
#include "engine/drawing/Opacity.h"
#include "game/boosters/characters/CharacterBoosterData.h"

// BoosterIndex casts these by number, so reordering them changes which character a window stands
// for.
NAMED_ENUM(WindowCharacter, Red, Yellow, Blue, Green, Rainbow)

/// One character's small window, in the row below the carousel.
class CharacterWindowView : public Component
{
    DESCRIBE(CharacterWindowView, Component, character, selectLineCanvasGroup, recommendBadgeGo, checkTfm, openedGo, lockedGo, lockTfm)

public:
    struct Param
    {
        bool isSelected = false, isRecommended = false, isLocked = false, isUnavailable = false;
    };

    CharacterIndex BoosterIndex() const { return CharacterIndex(int(character)); }
    bool IsSelected() const { return isSelected; }

    void Initialize(const Param& param);
    void Show(bool isOn, bool instant);
    Task<> ShowLockedAsync(); // rattles its lock
    void StopAnimation();

private:
    void ShowImmediately(bool isOn);

    WindowCharacter character = WindowCharacter::Red;
    Weak<Opacity> selectLineCanvasGroup;
    Weak<Node> recommendBadgeGo, checkTfm, openedGo, lockedGo, lockTfm;

    // Set before the tweens start, so it tells the state aimed at, not what is seen yet.
    bool isSelected = false;
    AnimationSlot frameFade, checkPop, lockRattle;
};
