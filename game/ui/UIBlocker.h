#pragma once

#include "engine/animation/Tween.h"
#include "engine/drawing/Canvas.h"
#include "engine/drawing/Image.h"
#include "engine/drawing/Opacity.h"
#include "engine/input/Pointers.h"
#include "game/Prelude.h"
#include "ui_framework/pools/Recycler.h"

#include <functional>

/// A dark sheet right behind a popup: it swallows touches and tells its owner of them. Each owner, by the id of its node, has one.
class UIBlocker : public Q7NModule::VQPool::Recycler, public IPointerDown
{
    DESCRIBE(UIBlocker, Q7NModule::VQPool::Recycler, canvas, bgImage, lights, fade)

public:
    static void Setup(int ownerId, std::function<void()> onClick, SortingLayer sortingLayer, int sortingOrder, bool enableBgBlack,
                      float darkness = 0.7f, float fadeSeconds = 0);
    static void Hide(int ownerId);
    static bool HasBlocker(int ownerId);

    void OnPointerDown(PointerEvent& event) override
    {
        if (const auto call = onClick) call(); // it may hide this blocker
    }

private:
    Weak<Engine::Canvas> canvas;
    Weak<Image> bgImage;
    Weak<Node> lights; // beside the popup, on a wide screen
    Weak<Opacity> fade;
    AnimationSlot fading;
    std::function<void()> onClick;
};
