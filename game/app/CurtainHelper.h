#pragma once

#include "engine/drawing/Canvas.h"
#include "engine/drawing/Image.h"
#include "engine/drawing/Lift.h"

/// The pooled veil of the CurtainHelper.
class CurtainHandler final : public Engine::Component
{
    DESCRIBE(CurtainHandler, Engine::Component, canvas, curtainImage)

public:
    Engine::Canvas& Canvas() const { return *canvas; }
    Engine::Image& CurtainImage() const { return *curtainImage; }

private:
    Engine::Weak<Engine::Canvas> canvas;
    Engine::Weak<Engine::Image> curtainImage;
};

/// Darkens the screen for an animation, but for a few nodes that stay bright in front. There is one curtain: a show while it hangs takes it
/// over.
class CurtainHelper
{
public:
    static Engine::Task<> ShowAsync(Engine::Ptr<Engine::Camera> cam, int sortingOrder, float dur,
                                    std::vector<Engine::Ref<Engine::Node>> frontObjects = {});
    static Engine::Task<> HideAsync(float dur);
    static bool IsShowing();

private:
    struct FrontObject
    {
        Engine::Weak<Engine::Node> node;
        Engine::Lift lift;
    };

    [[clang::no_destroy]] static inline Engine::Weak<CurtainHandler> curtainHandler;
    [[clang::no_destroy]] static inline std::vector<FrontObject> inFront;
};

/// Its node outlives every change of scenes.
class PreserveSceneObject final : public Engine::Component
{
    DESCRIBE(PreserveSceneObject, Engine::Component)

protected:
    void OnCreated() override;
};
