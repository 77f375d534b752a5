#pragma once

#include "engine/drawing/Canvas.h"
#include "engine/drawing/Image.h"
#include "engine/drawing/Lift.h"
#include "game/Prelude.h"

/// The pooled veil of the CurtainHelper.
class CurtainHandler final : public Component
{
    DESCRIBE(CurtainHandler, Component, canvas, curtainImage)

public:
    Engine::Canvas& Canvas() const { return *canvas; }
    Image& CurtainImage() const { return *curtainImage; }

private:
    Weak<Engine::Canvas> canvas;
    Weak<Image> curtainImage;
};

/// Darkens the screen for an animation, but for a few nodes that stay bright in front. There is one curtain: a show while it hangs takes it
/// over.
class CurtainHelper
{
public:
    static Task<> ShowAsync(Ptr<Camera> cam, int sortingOrder, float dur, std::vector<Ref<Node>> frontObjects = {});
    static Task<> HideAsync(float dur);
    static bool IsShowing();

private:
    struct FrontObject
    {
        Weak<Node> node;
        Lift lift;
    };

    [[clang::no_destroy]] static inline Weak<CurtainHandler> curtainHandler;
    [[clang::no_destroy]] static inline std::vector<FrontObject> inFront;
};

/// Its node outlives every change of scenes.
class PreserveSceneObject final : public Component
{
    DESCRIBE(PreserveSceneObject, Component)

protected:
    void OnCreated() override;
};
