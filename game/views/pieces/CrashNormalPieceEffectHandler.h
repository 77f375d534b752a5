#pragma once

#include "game/ui/EffectHandler.h"
#include "match3/model/ColorIndex.h"

namespace Custom
{

/// A plain piece bursts, in its colour.
class CrashNormalPieceEffectHandler : public EffectHandler
{
    DESCRIBE(CrashNormalPieceEffectHandler, EffectHandler, glowParticle, pieceParticle, ringParticle, flareParticle, particleDatas)

public:
    struct ParticleData
    {
        DESCRIBE_RECORD(ParticleData, glowStartColor, ringStartColor, flareStartColor, pieceSprites)
        Engine::Color glowStartColor, ringStartColor, flareStartColor;
        std::vector<Engine::Ref<Engine::Sprite>> pieceSprites;
    };

    /// Without activePiece, no pieces of it fly about.
    void SetParticle(Gildrake::ColorIndex colorIndex, bool activePiece);

private:
    Engine::Weak<Engine::Particles> glowParticle, pieceParticle, ringParticle, flareParticle;
    std::vector<ParticleData> particleDatas; // by colour
};

}
