#pragma once

#include "engine/animation/Tween.h"
#include "engine/drawing/Canvas.h"
#include "engine/drawing/Image.h"
#include "engine/drawing/Opacity.h"
#include "engine/input/Pointers.h"
#include "ui_framework/pools/Recycler.h"

#include <functional>

/// A dark sheet right behind a popup: it swallows touches and tells its owner of them. Each owner, by the id of its node, has one.
class UIBlocker : public Q7NModule::VQPool::Recycler, public Engine::IPointerDown
{
    DESCRIBE(UIBlocker, Q7NModule::VQPool::Recycler, canvas, bgImage, lights, fade)

public:
    static void Setup(int ownerId, std::function<void()> onClick, Engine::SortingLayer sortingLayer, int sortingOrder, bool enableBgBlack,
                      float darkness = 0.7f, float fadeSeconds = 0);
    static void Hide(int ownerId);
    static bool HasBlocker(int ownerId);

    void OnPointerDown(Engine::PointerEvent& event) override
    {
        if (const auto call = onClick) call(); // it may hide this blocker
    }

private:
    Engine::Weak<Engine::Canvas> canvas;
    Engine::Weak<Engine::Image> bgImage;
    Engine::Weak<Engine::Node> lights; // beside the popup, on a wide screen
    Engine::Weak<Engine::Opacity> fade;
    Engine::AnimationSlot fading;
    std::function<void()> onClick;
};
