#pragma once

#include "game/views/pieces/CustomEntityView.h"
#include "ui_framework/pools/Recycler.h"

namespace Custom
{

/// Two special pieces that whirl into one another. Its animation moves the places that carry them.
class SpinCombineAnimationHandler : public Q7NModule::VQPool::Recycler
{
    DESCRIBE(SpinCombineAnimationHandler, Q7NModule::VQPool::Recycler, item1, item2, animator)

public:
    void Setup(Ptr<CustomEntityView> first, Ptr<CustomEntityView> second);

    /// Plays, and goes back to its pool. The pieces are spent then: they are on their tiles again, out of sight.
    Task<> DestroyAsync();

private:
    struct Carried
    {
        Weak<CustomEntityView> view;
        Weak<Node> home;
    };
    Carried Carry(CustomEntityView& view, Node& place);

    Weak<Node> item1, item2;
    Animator animator{"play"};
    std::vector<Carried> carried;
};

/// On the effect of two bombs that are merged: its animation calls the sounds.
class BombBombCombinationHandler : public Component
{
    DESCRIBE(BombBombCombinationHandler, Component, PlayStartSound, PlaySound)

public:
    void PlayStartSound();
    void PlaySound();
};

}
