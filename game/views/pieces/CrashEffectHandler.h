#pragma once

#include "game/ui/EffectHandler.h"

namespace Custom
{

/// Something bursts, and a table in its template says how: a row for each colour or stage. The template "Crash" is the one to build on.
class CrashEffectHandler : public EffectHandler
{
    DESCRIBE(CrashEffectHandler, EffectHandler, glowParticle, pieceParticle, piece2Particle, ringParticle, flareParticle, cherryParticle,
             particleDatas)

public:
    /// What is left at 0 stays as it is.
    struct ParticleData
    {
        DESCRIBE_RECORD(ParticleData, glowStartColor, ringStartColor, flareStartColor, pieceSprites, pieceStartLifetime, pieceStartSpeed,
                        pieceStartSize, pieceStartRotation, piece2StartRotation, pieceShapeRadius, hasCherry)
        Color glowStartColor, ringStartColor, flareStartColor;
        std::vector<Ref<Sprite>> pieceSprites;
        Vector2 pieceStartLifetime, pieceStartSpeed, pieceStartSize, pieceStartRotation;
        Vector2 piece2StartRotation;
        float pieceShapeRadius = 0;
        bool hasCherry = false;
    };

    /// The effect of this name, as this row has it.
    static Ptr<EffectHandler> Create(std::string_view effectName, int row, Position position, Ptr<Node> parent = nullptr);

    /// Without activePiece, no pieces of it fly about. A row that the table lacks is reported, and changes nothing.
    void SetParticle(int row, bool activePiece = true);

private:
    void SetPieces(const ParticleData& data);

    Weak<Particles> glowParticle, pieceParticle, ringParticle, flareParticle;
    Weak<Particles> piece2Particle; // smaller pieces of the same kinds, where there are any
    Weak<Particles> cherryParticle; // what sat on top of it, where there is such a thing
    std::vector<ParticleData> particleDatas;
};

}
