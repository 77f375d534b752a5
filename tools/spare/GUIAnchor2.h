#pragma once

#include "engine/drawing/Camera.h"

namespace Toolkit
{

/// What a thing of the world was laid out for: a screen of 3:2, or of 2:3. On another one it keeps its distance to these sides, and is
/// stretched. Screens and popups have a Canvas and anchors instead.
///     <GUIAnchor2 scale="ORTH_ALL"><anchor left="true" top="true"/></GUIAnchor2>
class GUIAnchor2 final : public Engine::Component
{
    DESCRIBE(GUIAnchor2, Engine::Component, viewCamera, range, anchor, scale, rate)

public:
    /// The shapes of screens, as width by height, for which it is laid out anew: between these two.
    struct Range
    {
        DESCRIBE_RECORD(Range, min, max)

        float min = 0, max = 2;
        std::string ToString() const { return fmt::format("min({0}), max({1})", min, max); }
    };
    struct Anchor
    {
        DESCRIBE_RECORD(Anchor, left, right, top, bottom)

        bool left = false, right = false, top = false, bottom = false;
    };
    NAMED_MEMBER_ENUM(eScaleType, NONE, ALL, HORIZON, ORTH_ALL, ORTH_HORIZON) // by the width, all or only x; by the height, all or only y

    static bool IsPortrate();
    void RecalcLayout();

protected:
    void OnCreated() override;

private:
    void RecalcLayoutNormal(float cameraAspect); // for a camera of fixed height
    void RecalcLayoutOrthgraphic(float cameraAspect); // of fixed width

    Engine::Weak<Engine::Camera> viewCamera;
    Range range;
    Anchor anchor;
    eScaleType scale = eScaleType::NONE;
    float rate = 1; // of the whole adjustment

    Engine::Vector3 position, localScale; // as it was laid out
    float aspect = 1.5f; // for which
};

}
