#pragma once

#include "game/Prelude.h"
#include "match3/blockers/CapturePiece.h"

namespace Custom
{

/// A baby marshmallow that is caught in candy floss. The second variant looks the other way.
class CustomCapturePiece : public CapturePiece
{
    ENTITY(CustomCapturePiece)

public:
    static constexpr int DisplayType1 = 1, DisplayType2 = 2;

    explicit CustomCapturePiece(int displayType) { SetDisplayType(displayType); }
    bool IsValidMission(const Tile* tile, const Entity& missionEntity) const override { return missionEntity.Index() == Index(); }
    std::array<float, 4> GetScoreColor() const override { return {1, 220 / 255.f, 50 / 255.f, 1}; }
};

}
