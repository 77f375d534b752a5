#pragma once

#include "engine/animation/Tween.h"
#include "engine/drawing/Lift.h"
#include "engine/drawing/Opacity.h"
#include "game/boosters/characters/CharacterAnimationHandler.h"
#include "game/boosters/characters/CharacterBoosterData.h"
#include "game/ui/ToastMessageAnim.h"

/// A character on his marshmallow, as the carousel moves him about.
class MarshSelector : public Q7NModule::VQPool::Recycler
{
    DESCRIBE(MarshSelector, Q7NModule::VQPool::Recycler, frontCharCanvasGroup, selectRoot, lockImages, unselectImages, toastMessageRoot,
             animationHandler, mainRoot)

public:
    void Initialize(CharacterIndex index, int levelIndex);

    /// To an anchor. The target of an instant move greets; after any other move the chosen one does.
    void MoveTo(Node& parent, bool instant, bool isTarget = false);
    void OnScroll(Node& target, float dist); // by this share of the way
    void OnSelectChanged(CharacterIndex selectedIndex, bool instant);
    void OnDragStart();
    void OnClickLock();

    void OnStartTutorial(int order); // over the tutorial's curtain, which is drawn above every popup
    void OnEndTutorial() { lift = {}; }

protected:
    void OnDisabled() override;

private:
    void OnSelected(bool instant);
    void Rest();

    Weak<Opacity> frontCharCanvasGroup; // what only the chosen one shows
    Weak<Node> selectRoot, toastMessageRoot, mainRoot;
    std::vector<Weak<Node>> lockImages, unselectImages;
    Weak<CharacterAnimationHandler> animationHandler;

    CharacterIndex index;
    bool isLocked = false, isSelected = false;
    AnimationSlot motion, fade;
    Lift lift;
    [[clang::no_destroy]] static inline Weak<ToastMessageAnim> toastMessage;
};
