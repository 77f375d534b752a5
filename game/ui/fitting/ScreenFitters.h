#pragma once

#include "engine/scene/Node.h"
#include "game/Prelude.h"

/// Enlarges a picture by as much as the screen's shape differs from the one that it was drawn for.
class ScaleGrowerByAspectRatio : public Component
{
    DESCRIBE(ScaleGrowerByAspectRatio, Component, originImageSize)

public:
    static float AspectRatio(); // the screen's, measured once
    static float CalculateAspectRatio();

protected:
    void OnCreated() override;
    void OnEnabled() override;

private:
    Vector2 originImageSize;
    Vector3 originScale;
    float originAspectRatio = 1;
};

/// Enlarges a backdrop wherever its parent is wider or taller than it.
class ParentCoverer : public Component
{
    DESCRIBE(ParentCoverer, Component)

protected:
    void OnUpdate() override;
};

/// Stands in the corners of a screen that is wider than the upright middle, as large as there is room beside that. See the template of
/// this name.
class SideScenery : public Component
{
    DESCRIBE(SideScenery, Component, left, right, middle, largest)

protected:
    void OnEnabled() override { Fit(); }
    void OnUpdate() override { Fit(); }

private:
    void Fit();

    Weak<Node> left, right; // the same, drawn for the left
    float middle = 720, largest = 1.4f;
};

/// Gives the camera on its node black bars on a screen that is too tall or too wide. The first one decides for all.
class CameraLetterboxSetter : public Component
{
    DESCRIBE(CameraLetterboxSetter, Component, minScreenSize, maxScreenSize)

public:
    static std::optional<Rect> CameraArea() { return cameraArea; }

protected:
    void OnStarted() override;

private:
    Vector2 minScreenSize{720, 1280}, maxScreenSize{960, 1560};
    static inline std::optional<Rect> cameraArea;
};

/// Stretches a sprite mask over its parent's rectangle: <SpriteMask sprite="MaskPixel"/><SpriteMaskScaler/>
class SpriteMaskScaler : public Component
{
    DESCRIBE(SpriteMaskScaler, Component, maskSize)

protected:
    void OnCreated() override;

private:
    float maskSize = 100; // how many of its sprite make a unit
};
