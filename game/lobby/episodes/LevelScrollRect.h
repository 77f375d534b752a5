#pragma once

#include "engine/interface/ScrollView.h"
#include "game/Prelude.h"

/// A map of levels that a pinch does not scroll.
class LevelScrollRect : public ScrollView
{
    DESCRIBE(LevelScrollRect, ScrollView)

public:
    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;
};
