#pragma once

#include "engine/drawing/Renderer.h"

namespace Engine
{

/// Fades its node and all below, and says whether they can be touched.
class Opacity : public Component
{
    DESCRIBE(Opacity, Component, alpha, isTouchable)

public:
    float Alpha() const { return alpha; }
    void SetAlpha(float value) { alpha = value; }
    bool IsTouchable() const { return isTouchable; }
    void SetTouchable(bool value) { isTouchable = value; }

protected:
    void OnDraw(DrawList& list) override;

private:
    float alpha = 1;
    bool isTouchable = true;
};

}
