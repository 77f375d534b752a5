/*
 * Bursts a plain piece with the sprites and colours of its row in the table. The colour's value is
 * the row's index, and one outside the table is logged and changes nothing.
 */
#include "game/views/pieces/CrashNormalPieceEffectHandler.h"

namespace Custom
{

REGISTER(CrashNormalPieceEffectHandler)

void CrashNormalPieceEffectHandler::SetParticle(Gildrake::ColorIndex colorIndex, bool activePiece)
{
    const int index = colorIndex.Value();
    if (index < 0 || size_t(index) >= particleDatas.size())
    {
        Q7NLogger::LogError("index out of range : {0}", index);
        return;
    }
    const ParticleData& data = particleDatas[size_t(index)];
    pieceParticle->GetNode().SetActive(activePiece);
    if (activePiece)
    {
        pieceParticle->SetSprites(data.pieceSprites); // those of its last use are in the air already
        pieceParticle->Clear();
        pieceParticle->Play();
    }
    // The light is coloured even when no pieces fly.
    glowParticle->SetColor(data.glowStartColor);
    ringParticle->SetColor(data.ringStartColor);
    flareParticle->SetColor(data.flareStartColor);
}

}
