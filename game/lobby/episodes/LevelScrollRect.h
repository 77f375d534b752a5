#pragma once

#include "engine/interface/ScrollView.h"

/// A map of levels that a pinch does not scroll.
class LevelScrollRect : public Engine::ScrollView
{
    DESCRIBE(LevelScrollRect, Engine::ScrollView)

public:
    void OnBeginDrag(Engine::PointerEvent& event) override;
    void OnDrag(Engine::PointerEvent& event) override;
    void OnEndDrag(Engine::PointerEvent& event) override;
};
